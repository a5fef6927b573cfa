/*
 * Runs drags in both directions between a window of this program and a second client of the
 * display, all in one thread. The fixture is the drop target of its own window and notes what it
 * is told in its fields; Partner plays the other program and gathers the messages it gets. Neither
 * side moves by itself: BisWahr takes turns between the message loop and the partner's Diene until
 * a condition holds or ten seconds are over. The last test needs no display and checks how address
 * lists are read and written.
 */
#include "basis/objekte/Kiste.h"
#include "plattform/win32/Anzeige.h"
#include "plattform/win32/Testanzeige.h"
#include "plattform/win32/Uriliste.h"

#include <thread>

#include <gtest/gtest.h>

namespace Tervan::Win32 {
namespace {

/// Another program with a window, which does as the test says.
class Partner {
public:
    explicit Partner(POINT ort) {
        const uint32_t werte[] = {1, XCB_EVENT_MASK_PROPERTY_CHANGE};
        xcb_create_window(c, 0, Fenster, xcb_setup_roots_iterator(xcb_get_setup(c)).data->root,
                          int16_t(ort.x), int16_t(ort.y), 50, 50, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                          XCB_COPY_FROM_PARENT, XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK, werte);
        Setze(sprache.XdndAware, XCB_ATOM_ATOM, 32, 1, &Ziehsprache::Fassung);
        xcb_map_window(c, Fenster);
        xcb_set_selection_owner(c, Fenster, sprache.XdndSelection, XCB_CURRENT_TIME);
        BesitzerDer(c, sprache.XdndSelection);
    }
    ~Partner() {
        abholung.reset();
        xcb_disconnect(c);
    }

    // The partner's window goes into the first of the five words, so daten[0] here is word 1 for
    // whoever gets the message.
    void Sage(HWND wem, xcb_atom_t was, std::array<uint32_t, 4> daten = {}) {
        sprache.Sende(AlsFenster(wem), was, {Fenster, daten[0], daten[1], daten[2], daten[3]});
    }
    void Setze(xcb_atom_t name, xcb_atom_t art, uint8_t bits, uint32_t anzahl, const void* daten) {
        xcb_change_property(c, XCB_PROP_MODE_REPLACE, Fenster, name, art, bits, anzahl, daten);
    }
    /// The message with that name, once it has come.
    const uint32_t* Hoerte(xcb_atom_t was) {
        // The oldest match wins, and messages stay until a test clears the list. The pointer leads
        // into the vector, so it holds only until Diene takes in another message.
        for (const auto& e : gehoert)
            if (e.type == was)
                return e.data.data32;
        return nullptr;
    }
    void Diene() {
        // Polls without waiting. A running Abholung sees an event first, and the Angebot gets what
        // it declines; with Haengt set, requests for data stay unanswered while client messages
        // are still gathered.
        while (auto e = Besitze(xcb_poll_for_event(c)))
            if (ArtVon(*e) == XCB_CLIENT_MESSAGE)
                gehoert.push_back(Als<xcb_client_message_event_t>(*e));
            else if (!abholung || !abholung->Verarbeite(*e))
                if (!Haengt)
                    angebot.Verarbeite(*e);
    }

    xcb_connection_t* const c = xcb_connect(nullptr, nullptr);
    const Ziehsprache sprache{c};
    const xcb_window_t Fenster = xcb_generate_id(c);
    Angebot angebot{c, Fenster, sprache.XdndSelection};
    std::unique_ptr<Abholung> abholung;
    std::vector<xcb_client_message_event_t> gehoert;
    bool Haengt = false;
};

class ZiehenTest : public testing::Test, protected IDropTarget {
protected:
    void SetUp() override {
        if (!(anzeige = Testanzeige::Hier()))
            GTEST_SKIP() << Testanzeige::Fehlt;
        RegisterClassExW({DefWindowProcW, u"Ziehen"});
        hwnd = CreateWindowExW(0, u"Ziehen", u"Ziehen", WS_OVERLAPPEDWINDOW, nullptr);
        // Reaches from 100, 50 to 500, 350, so 200, 200 lies inside and a partner at 600, 400
        // outside.
        SetWindowPos(hwnd, 100, 50, 400, 300, SWP_NOZORDER | SWP_NOACTIVATE);
        ShowWindow(hwnd, SW_SHOW);
        RegisterDragDrop(hwnd, *this);
    }
    void TearDown() override {
        if (hwnd)
            DestroyWindow(hwnd);
    }

    uint32_t DragEnter(const Ziehgut& neues, uintptr_t gehalten, POINT ort, uint32_t erlaubt) override {
        gut = neues;
        tasten = gehalten;
        letzter = ort;
        // Adds the allowed effects as a number: copy 1 and move 2 give "Enter3 ".
        spur += "Enter" + std::to_string(erlaubt) + " ";
        return DROPEFFECT_MOVE;
    }
    uint32_t DragOver(uintptr_t, POINT, uint32_t) override { return spur += "Over ", DROPEFFECT_MOVE; }
    void DragLeave() override { spur += "Leave "; }
    uint32_t Drop(uintptr_t, POINT, uint32_t) override { return spur += "Drop ", DROPEFFECT_MOVE; }

    bool BisWahr(Partner& partner, const std::function<bool()>& gilt) {
        Warteereignis nichts(Warteereignis::SelbstLoeschend);
        for (const int64_t ende = JetztMs() + 10'000; JetztMs() < ende;) {
            const int64_t runde = JetztMs();
            for (MSG msg; PeekMessageW(msg); DispatchMessageW(msg)) {
                bewegt |= msg.message == WM_MOUSEMOVE;
                if (msg.message == WM_PAINT)
                    BeendeBild(msg.hwnd);
            }
            MsgWaitForMultipleObjectsEx(nichts, 0);
            // Taken before the partner's turn and the sleep, so it measures the program alone.
            laengste = std::max(laengste, JetztMs() - runde);
            partner.Diene();
            if (gilt())
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    static void BeendeBild(HWND fenster) {
        PAINTSTRUCT paint;
        BeginPaint(fenster, paint);
        EndPaint(fenster);
    }
    /// Drags from the window to a place and lets go there.
    void ZiehNach(Partner& partner, POINT ort, Ziehgut neues) {
        anzeige->Zeige(200, 200);
        anzeige->Knopf(1, true);
        // Cleared before the call, because a drag that can't start reports its end from within
        // DoDragDrop.
        ergebnis.reset();
        DoDragDrop(hwnd, std::move(neues), DROPEFFECT_COPY | DROPEFFECT_MOVE,
                   [this](uint32_t wirkung) { ergebnis = wirkung; });
        anzeige->Zeige(ort.x, ort.y);
        // The result isn't checked: a drag that stays in the own window sends the partner no
        // position. One heard in an earlier drag still counts, and then a single round is enough.
        BisWahr(partner, [&] { return partner.Hoerte(partner.sprache.XdndPosition); });
        anzeige->Knopf(1, false);
    }

    Testanzeige* anzeige = nullptr;
    HWND hwnd = nullptr;
    Ziehgut gut;
    POINT letzter{};
    uintptr_t tasten = 0;
    std::string spur;
    std::optional<uint32_t> ergebnis;
    bool bewegt = false;  // the mouse over the window
    int64_t laengste = 0; // that the loop stood still
};

TEST_F(ZiehenTest, OthersDropTheirThingsHere) {
    Partner partner({600, 400});
    const Ziehsprache& s = partner.sprache;
    auto daten = [](std::string text) { return std::make_shared<const std::string>(std::move(text)); };
    const std::string lang(700'000, 'x'); // comes in pieces
    partner.angebot.Biete(
        {{s.Utf8, daten(lang + "ß")}, {s.Uris, daten("file:///tmp/a%20b\r\nhttps://c/\r\n")}},
        XCB_CURRENT_TIME);
    // Three fillers push the real forms to places four and five, beyond the three that XdndEnter
    // can carry, so they are found only through XdndTypeList.
    const xcb_atom_t wirkungen[] = {s.XdndActionCopy, s.XdndActionMove}, formen[] = {9, 9, 9, s.Uris, s.Utf8};
    partner.Setze(s.XdndActionList, XCB_ATOM_ATOM, 32, 2, wirkungen);
    partner.Setze(s.XdndTypeList, XCB_ATOM_ATOM, 32, 5, formen);

    // Version 5 stands in the top byte, and the lowest bit says that there are more forms than fit
    // into the message.
    partner.Sage(hwnd, s.XdndEnter, {5u << 24 | 1});
    partner.Sage(hwnd, s.XdndPosition, {0, 150u << 16 | 70, XCB_CURRENT_TIME, s.XdndActionCopy});
    partner.Sage(hwnd, s.XdndDrop); // before its data are here
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.Hoerte(s.XdndFinished); }));
    EXPECT_EQ(spur, "Enter3 Drop ");
    EXPECT_EQ(letzter.x, 150);
    EXPECT_EQ(letzter.y, 70);
    EXPECT_EQ(tasten, MK_CONTROL) << "they propose a copy, which has this key here";
    EXPECT_TRUE(gut.Text == std::u16string(lang.begin(), lang.end()) + u"ß");
    EXPECT_EQ(gut.Dateien, std::vector<std::u16string>{u"/tmp/a b"});
    EXPECT_EQ(gut.Adresse, u"https://c/");
    // A copy was proposed, but the target's own answer, move, goes back in both messages: in word
    // 4 of the status and in word 2 of the finish.
    EXPECT_EQ(partner.Hoerte(s.XdndStatus)[4], s.XdndActionMove);
    EXPECT_EQ(partner.Hoerte(s.XdndFinished)[2], s.XdndActionMove);
}

TEST_F(ZiehenTest, OthersTakeWhatIsDraggedOut) {
    Partner partner({600, 400});
    const Ziehsprache& s = partner.sprache;
    const std::u16string lang(700'000, u'ä');
    ZiehNach(partner, {620, 420}, {.Text = lang});
    // The answer goes to the window named in the position, which is the drag's own and not hwnd.
    // The button has been let go by now, so this answer is what sets off the drop.
    partner.Sage(AlsHwnd(partner.Hoerte(s.XdndPosition)[0]), s.XdndStatus, {1, 0, 0, s.XdndActionCopy});
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.Hoerte(s.XdndDrop); }));
    partner.abholung =
        std::make_unique<Abholung>(partner.c, xcb_setup_roots_iterator(xcb_get_setup(partner.c)).data->root,
                                   s.XdndSelection, s.PlainUtf8, XCB_CURRENT_TIME, 1u << 24);
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.abholung->IstFertig(); }));
    // An ä takes two bytes in UTF-8, which makes 1,400,000.
    EXPECT_EQ(partner.abholung->Daten()->size(), 2 * lang.size());
    EXPECT_FALSE(ergebnis);
    partner.Sage(AlsHwnd(partner.Hoerte(s.XdndDrop)[0]), s.XdndFinished, {1, s.XdndActionCopy});
    ASSERT_TRUE(BisWahr(partner, [&] { return bool(ergebnis); }));
    EXPECT_EQ(ergebnis, DROPEFFECT_COPY);

    // Back in the window it is the very thing that left.
    const Ref<Objekt> eigenes = Verpacke(7);
    ZiehNach(partner, {300, 300}, {.Eigenes = eigenes});
    ASSERT_TRUE(BisWahr(partner, [&] { return bool(ergebnis); }));
    EXPECT_EQ(ergebnis, DROPEFFECT_MOVE);
    EXPECT_EQ(gut.Eigenes, eigenes);
}

TEST_F(ZiehenTest, APromisedFileGoesWhereOthersWantIt) {
    Partner partner({600, 400});
    const Ziehsprache& s = partner.sprache;
    std::u16string ordner;
    ZiehNach(partner, {620, 420}, {.Zielordner = [&](std::u16string_view ziel) { ordner = ziel; }});
    const uint32_t quelle = partner.Hoerte(s.XdndPosition)[0];
    partner.Sage(AlsHwnd(quelle), s.XdndStatus, {1, 0, 0, s.XdndActionCopy});
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.Hoerte(s.XdndDrop); }));
    constexpr std::string_view Ziel = "file:///tmp/mein%20Ordner/Bild.png";
    // Written to the drag's window, not the partner's, and before the request: the source reads
    // the place when it is asked for this form. Both go over one connection, so the server keeps
    // their order.
    xcb_change_property(partner.c, XCB_PROP_MODE_REPLACE, quelle, s.XdndDirectSave0, s.Plain, 8, Ziel.size(),
                        Ziel.data());
    partner.abholung =
        std::make_unique<Abholung>(partner.c, xcb_setup_roots_iterator(xcb_get_setup(partner.c)).data->root,
                                   s.XdndSelection, s.XdndDirectSave0, XCB_CURRENT_TIME, 9);
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.abholung->IstFertig(); }));
    EXPECT_EQ(partner.abholung->Daten(), "S");
    // Only the folder is passed on: Bild.png is cut off, and %20 has become a space.
    EXPECT_EQ(ordner, u"/tmp/mein Ordner");
    partner.Sage(AlsHwnd(quelle), s.XdndFinished, {1, s.XdndActionCopy});
    ASSERT_TRUE(BisWahr(partner, [&] { return bool(ergebnis); }));
}

TEST_F(ZiehenTest, EscapeEndsADrag) {
    Partner partner({600, 400});
    const Ziehsprache& s = partner.sprache;
    constexpr int Escape = 1;
    anzeige->Zeige(200, 200);
    anzeige->Knopf(1, true);
    DoDragDrop(hwnd, {.Text = u"Text"}, DROPEFFECT_COPY, [this](uint32_t wirkung) { ergebnis = wirkung; });
    anzeige->Zeige(620, 420);
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.Hoerte(s.XdndPosition); }));
    partner.Sage(AlsHwnd(partner.Hoerte(s.XdndPosition)[0]), s.XdndStatus, {1, 0, 0, s.XdndActionCopy});
    anzeige->Tippe(Escape);
    EXPECT_TRUE(BisWahr(partner, [&] { return ergebnis && partner.Hoerte(s.XdndLeave); }));
    EXPECT_EQ(ergebnis, DROPEFFECT_NONE);
    anzeige->Knopf(1, false);
    EXPECT_FALSE(partner.Hoerte(s.XdndDrop));
}

TEST_F(ZiehenTest, WhoHangsHoldsNobodyUp) {
    Partner partner({600, 400});
    partner.Haengt = true;
    const Ziehsprache& s = partner.sprache;
    ZiehNach(partner, {620, 420}, {.Text = u"Text"}); // it never says what it thinks of that
    // The drag out has made itself the owner; as a source the partner needs the selection back.
    xcb_set_selection_owner(partner.c, partner.Fenster, s.XdndSelection, XCB_CURRENT_TIME);
    partner.Sage(hwnd, s.XdndEnter, {5u << 24, s.Utf8, s.Uris});
    partner.Sage(hwnd, s.XdndPosition, {0, 150u << 16 | 70, XCB_CURRENT_TIME, s.XdndActionCopy});
    EXPECT_TRUE(BisWahr(partner, [&] { return ergebnis && partner.Hoerte(s.XdndStatus); }));
    // The source gives up two seconds after the button went up.
    EXPECT_EQ(ergebnis, DROPEFFECT_NONE);
    EXPECT_EQ(gut.Text, std::nullopt);
    EXPECT_LT(laengste, 500);
    xcb_destroy_window(partner.c, partner.Fenster);
    xcb_flush(partner.c);
    // Destroying the window ends its drag with a leave. Without a list of actions only the
    // proposed copy counts as allowed, hence the 1.
    EXPECT_TRUE(BisWahr(partner, [&] { return spur.ends_with("Enter1 Leave "); })) << spur;
}

TEST_F(ZiehenTest, ADialogEndsWhatWasOverTheWindow) {
    Partner partner({600, 400});
    const Ziehsprache& s = partner.sprache;
    auto zeige = [&] {
        // Old answers have to go, or the wait would end at once with the last one.
        partner.gehoert.clear();
        partner.Sage(hwnd, s.XdndPosition, {0, 150u << 16 | 70, XCB_CURRENT_TIME, s.XdndActionCopy});
        return BisWahr(partner, [&] { return partner.Hoerte(s.XdndStatus); });
    };
    partner.Sage(hwnd, s.XdndEnter, {5u << 24});
    ASSERT_TRUE(zeige());
    EnableWindow(hwnd, false);
    ASSERT_TRUE(zeige());
    // A disabled window still answers, but takes nothing, and the drop target is told that the
    // drag has left.
    EXPECT_EQ(partner.Hoerte(s.XdndStatus)[4], uint32_t(XCB_ATOM_NONE));
    EXPECT_EQ(spur, "Enter1 Leave ");
    EnableWindow(hwnd, true);
    ASSERT_TRUE(zeige());
    EnableWindow(hwnd, false);
    // A drop on the disabled window is still answered with XdndFinished, but the drop target hears
    // a leave and no Drop.
    partner.Sage(hwnd, s.XdndDrop);
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.Hoerte(s.XdndFinished); }));
    EXPECT_EQ(spur, "Enter1 Leave Enter1 Leave ");
}

// Whoever drags or asks for data names a window to answer to; it need not be its own.
TEST_F(ZiehenTest, NobodyMakesTheWindowDeaf) {
    Partner partner({600, 400});
    const Ziehsprache& s = partner.sprache;
    const xcb_atom_t ablage = anzeige->Atom("CLIPBOARD");
    ASSERT_TRUE(SetClipboardData(std::u16string(700'000, u'x')));
    // Names the program's window as the one that gets the clipboard. Following a transfer needs
    // events from the receiver's window, and a client's new event mask on a window replaces its
    // old one; on its own window that would cost the mouse messages.
    xcb_convert_selection(partner.c, AlsFenster(hwnd), ablage, s.Utf8, s.Utf8, XCB_CURRENT_TIME);
    s.Sende(AlsFenster(hwnd), s.XdndEnter, {AlsFenster(hwnd), 5u << 24, s.Utf8, 0, 0});
    partner.Sage(hwnd, s.XdndEnter, {5u << 24});
    partner.Sage(hwnd, s.XdndPosition, {0, 150u << 16 | 70, XCB_CURRENT_TIME, s.XdndActionCopy});
    ASSERT_TRUE(BisWahr(partner, [&] { return partner.Hoerte(s.XdndStatus); }));
    bewegt = false;
    anzeige->Zeige(210, 210);
    anzeige->Zeige(211, 211);
    EXPECT_TRUE(BisWahr(partner, [&] { return bewegt; }));
}

TEST(Uriliste, OnlyLocalFilesAreFiles) {
    Ziehgut gut;
    // Lines end in CRLF or in LF alone, and the note is skipped. An empty host and localhost are
    // local, %C3%A4%25 becomes ä%, /c/../d becomes /d, and %zz stays because it isn't hexadecimal.
    // The line with %00 and the relative one vanish, and the zero at the end doesn't get into the
    // last path.
    Uriliste::Lies(
        "# note\r\nfile:///a/%C3%A4%25.txt\nfile://localhost/x/b:c\r\nfile:///c/../d\nfile://server/e\r\n"
        "file:///x%00y\nrelativ\nfile:///%zz" +
            std::string(1, 0),
        gut);
    EXPECT_EQ(gut.Dateien, (std::vector<std::u16string>{u"/a/ä%.txt", u"/x/b:c", u"/d", u"/%zz"}));
    EXPECT_EQ(gut.Adresse, u"file://server/e");
    // On the way back the space, the ä and the percent sign are escaped, the slashes aren't, and
    // the line ends in CRLF.
    EXPECT_EQ(Uriliste::Von({.Dateien = {u"/a b/ä%"}}), "file:///a%20b/%C3%A4%25\r\n");
}

} // namespace
} // namespace Tervan::Win32
