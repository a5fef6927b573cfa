/*
 * Exercises the window layer from both ends: its own Win32-style calls on one side, and on the
 * other a test display that moves the pointer, types, reads pixels and reports the focus. Prozedur
 * logs what reaches the test windows in gemeldet, and the tests compare that log with what the
 * server says. Messages arrive only while the loop in BisWahr runs, so a test clears the log,
 * acts, waits with Bis or BisRuhe, and then counts. Some tests open a second connection or thread
 * to play another program. The plain TESTs near the end need no window and check how desktop
 * settings are read.
 */
#include "plattform/win32/Win32.h"

#include "basis/aufgaben/Warteereignis.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Uhr.h"
#include "plattform/win32/Anzeige.h"
#include "plattform/win32/Erscheinung.h"
#include "plattform/win32/Testanzeige.h"
#include "plattform/win32/Testeingabemethode.h"
#include "plattform/win32/Vorgaben.h"
#include "plattform/win32/Zwischenablage.h"

#include <atomic>
#include <functional>
#include <thread>

#include <fcntl.h>
#include <gtest/gtest.h>

namespace Tervan::Win32 {
namespace {

struct Meldung {
    uint32_t message;
    uintptr_t wParam;
    intptr_t lParam;
};

// One log for the windows of class "Test", dialogs included, with no note of which window got the
// message. A test that counts messages must clear it first and reckon with each open window.
std::vector<Meldung> gemeldet;
// Runs inside WM_DESTROY, while the window is still being taken down. A lambda that refers to a
// test's locals must be removed before these go, because TearDown destroys a window later still.
std::function<void(HWND)> beimEnde;

// Logs before it acts, so messages caused by the handling itself stand behind the one that caused
// them.
intptr_t Prozedur(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam) {
    gemeldet.push_back({message, wParam, lParam});
    if (message == WM_DESTROY && beimEnde)
        beimEnde(hwnd);
    // There is nothing to draw, but the pair answers the paint request. By Win32 rules a window
    // that never does this keeps asking, and the inner loop of BisWahr ends only when no message
    // is left.
    if (message == WM_PAINT) {
        PAINTSTRUCT paint;
        BeginPaint(hwnd, paint);
        EndPaint(hwnd);
    }
    return DefWindowProcW(hwnd, message, wParam, lParam);
}

class Win32Test : public testing::Test {
protected:
    // Skipping here leaves out the test body, but googletest still calls TearDown, which therefore
    // has to cope with a null hwnd.
    void SetUp() override {
        if (!(anzeige = Testanzeige::Hier()))
            GTEST_SKIP() << Testanzeige::Fehlt;
        RegisterClassExW({Prozedur, u"Test"});
        hwnd = CreateWindowExW(0, u"Test", u"Prüfung", WS_OVERLAPPEDWINDOW, nullptr);
        ASSERT_TRUE(hwnd);
        // Gives the rectangle {100, 50, 500, 350} that the tests calculate with: client point (10,
        // 10) is (110, 60) on the screen while no manager adds a frame.
        SetWindowPos(hwnd, 100, 50, 400, 300, SWP_NOZORDER | SWP_NOACTIVATE);
        // Messages from creating and placing the window would otherwise spoil the first counts,
        // such as the single WM_SIZE in StatesAndPlaces.
        gemeldet.clear();
    }
    void TearDown() override {
        if (hwnd)
            DestroyWindow(hwnd);
    }

    /// Runs the loop until something holds, for ten seconds at most.
    bool BisWahr(const std::function<bool()>& gilt) {
        // Empties the queue before each check, so the condition sees the effect of everything that
        // has arrived. The condition runs about once a millisecond and may act as well as ask:
        // several tests repeat SetForegroundWindow or a pointer move in it. The deadline is looked
        // at only between rounds.
        for (int64_t ende = JetztMs() + 10'000; JetztMs() < ende;) {
            for (MSG msg; PeekMessageW(msg);) {
                TranslateMessage(msg);
                DispatchMessageW(msg);
            }
            if (gilt())
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    // Is content with a message logged at any time since the last clear, so clear the log before
    // the action whose effect is awaited.
    bool Bis(uint32_t message) {
        return BisWahr([&] { return !Alle(message).empty(); });
    }
    /// Takes what the display has to say about everything asked of it so far.
    void BisRuhe() {
        // Asking for the pointer is a round trip. The server handles a connection's requests in
        // order, so its answer comes behind the events that earlier requests caused.
        POINT ort;
        GetCursorPos(ort);
        // Posted behind those events as a marker. If an older WM_APP is still in the log, BisWahr
        // has nevertheless emptied the queue once before it looks.
        PostMessageW(hwnd, WM_APP, 0, 0);
        Bis(WM_APP);
    }
    // Returns nothing because ASSERT_TRUE can only leave a void function. The log is empty
    // afterwards, so a test starts counting from a shown, focused and painted window.
    void ZeigeMitFokus() {
        ShowWindow(hwnd, SW_SHOW);
        ASSERT_TRUE(Bis(WM_SETFOCUS));
        ASSERT_TRUE(Bis(WM_PAINT));
        gemeldet.clear();
    }
    // right and bottom are edges, not sizes: a window 400 wide at x = 100 has right = 500.
    RECT Flaeche() {
        RECT flaeche{};
        GetWindowRect(hwnd, flaeche);
        return flaeche;
    }
    // Returns copies in order of arrival, so a result stays valid when the log is cleared or
    // grows. Check that it isn't empty before taking an element.
    std::vector<Meldung> Alle(uint32_t message) {
        std::vector<Meldung> alle;
        for (const Meldung& m : gemeldet)
            if (m.message == message)
                alle.push_back(m);
        return alle;
    }

    Testanzeige* anzeige = nullptr;
    // Null while there is no window; otherwise TearDown destroys it, so a test mustn't do so
    // without setting it to null.
    HWND hwnd = nullptr;
};

TEST_F(Win32Test, StatesAndPlaces) {
    EXPECT_FALSE(IsWindowVisible(hwnd));
    ShowWindow(hwnd, SW_SHOW);
    // No loop has run since ShowWindow, so the size must have been reported from within the call.
    ASSERT_EQ(Alle(WM_SIZE).size(), 1u);
    // Width in the low word, height in the high one: 300 * 65536 + 400 = 19661200.
    EXPECT_EQ(Alle(WM_SIZE)[0].lParam, 400 | 300 << 16);
    ASSERT_TRUE(Bis(WM_SETFOCUS));

    // The order matters, as each step starts from the state the last one left. Restoring a
    // minimized window leads back to maximized, and only the second restore leads to the old
    // rectangle. While minimized, the window keeps its maximized rectangle and still counts as
    // visible.
    struct {
        int Befehl;
        uintptr_t Art;
        RECT Flaeche;
    } const schritte[] = {
        {SW_SHOWMAXIMIZED, SIZE_MAXIMIZED, {0, 0, 1280, 800}},
        {SW_SHOWMINIMIZED, SIZE_MINIMIZED, {0, 0, 1280, 800}},
        {SW_RESTORE, SIZE_MAXIMIZED, {0, 0, 1280, 800}},
        {SW_RESTORE, SIZE_RESTORED, {100, 50, 500, 350}},
    };
    for (const auto& schritt : schritte) {
        SCOPED_TRACE(schritt.Befehl);
        gemeldet.clear();
        ShowWindow(hwnd, schritt.Befehl);
        // Also takes in what the display reports back, so that an echo of the change would show up
        // as a second WM_SIZE.
        BisRuhe();
        ASSERT_EQ(Alle(WM_SIZE).size(), 1u);
        EXPECT_EQ(Alle(WM_SIZE)[0].wParam, schritt.Art);
        EXPECT_EQ(Flaeche(), schritt.Flaeche);
        EXPECT_TRUE(IsWindowVisible(hwnd));
    }
}

// The same steps as in StatesAndPlaces, but here a window manager decides on size and focus, so
// results are awaited instead of read straight after the call.
TEST_F(Win32Test, StatesUnderAWindowManager) {
    Testanzeige::Verwalter verwalter(*anzeige);
    if (!anzeige->IstVerwaltet())
        GTEST_SKIP() << "needs openbox";
    constexpr RECT Anfang{100, 50, 500, 350};
    ShowWindow(hwnd, SW_SHOW);
    ASSERT_TRUE(BisWahr([&] {
        SetForegroundWindow(hwnd); // a manager that is still starting gives nobody the focus
        return !Alle(WM_SETFOCUS).empty();
    }));
    EXPECT_EQ(Flaeche(), Anfang);

    // The size comes later than the call, but state and size are one change.
    struct {
        int Befehl;
        uintptr_t Art;
        int Breite;
    } const schritte[] = {{SW_SHOWMAXIMIZED, SIZE_MAXIMIZED, 1280},
                          {SW_SHOWMINIMIZED, SIZE_MINIMIZED, 1280},
                          {SW_RESTORE, SIZE_MAXIMIZED, 1280},
                          {SW_RESTORE, SIZE_RESTORED, 400}};
    for (const auto& schritt : schritte) {
        SCOPED_TRACE(schritt.Befehl);
        gemeldet.clear();
        ShowWindow(hwnd, schritt.Befehl);
        // First waits for the change to arrive, then BisRuhe gives a surplus WM_SIZE the chance to
        // come before they are counted.
        ASSERT_TRUE(Bis(WM_SIZE));
        BisRuhe();
        ASSERT_EQ(Alle(WM_SIZE).size(), 1u);
        EXPECT_EQ(Alle(WM_SIZE)[0].wParam, schritt.Art);
        // The cast keeps the low 16 bits, the width. The height is left out of the comparison.
        EXPECT_EQ(int16_t(Alle(WM_SIZE)[0].lParam), schritt.Breite);
    }
    EXPECT_TRUE(BisWahr([&] { return Flaeche() == Anfang; }));

    // The user pulls at the window; the manager waits for the picture of each size before it goes on.
    constexpr int Alt = 56, Rechts = 3;
    // Takes hold 20 pixels inside the lower right corner, at (480, 330). The distance stays the
    // same, so the pointer at 490 must bring the right edge to 510, and so on up to 600.
    anzeige->Zeige(Anfang.right - 20, Anfang.bottom - 20);
    anzeige->Taste(Alt, true);
    anzeige->Knopf(Rechts, true);
    for (int weg = 10, zittern = 0; weg <= 100; weg += 10)
        EXPECT_TRUE(BisWahr([&] {
            // zittern switches between 0 and 1 with each try, so the pointer really moves even
            // when the horizontal target hasn't changed and a try has to be repeated.
            anzeige->Zeige(Anfang.right - 20 + weg, Anfang.bottom - 20 + (zittern ^= 1));
            return Flaeche().right == Anfang.right + weg;
        })) << weg;
    anzeige->Knopf(Rechts, false);
    anzeige->Taste(Alt, false);
    // Back to the starting rectangle, which the comparison with Anfang near the end of the test
    // relies on.
    SetWindowPos(hwnd, Anfang.left, Anfang.top, 400, 300, SWP_NOZORDER);
    EXPECT_TRUE(BisWahr([&] { return Flaeche() == Anfang; }));
    // An Alt that goes down and up alone means the menu in Win32. Here it served the manager, so
    // another key has to be the last one logged.
    const auto tasten = Alle(WM_KEYDOWN);
    ASSERT_FALSE(tasten.empty());
    EXPECT_NE(tasten.back().wParam, uintptr_t(VK_MENU)) << "Alt wasn't pressed alone";

    // A new window is no larger than its place on the screen, from its first picture on.
    HWND neues = CreateWindowExW(0, u"Test", u"Gross", WS_OVERLAPPEDWINDOW, nullptr);
    SetWindowPos(neues, 0, 0, 1200, 900, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    gemeldet.clear();
    ShowWindow(neues, SW_SHOWNOACTIVATE);
    // Without a loop in between, this is the size reported by ShowWindow itself. The width of 1200
    // fits the screen and stays; the height of 900 must come down to 800 or less.
    ASSERT_FALSE(Alle(WM_SIZE).empty());
    EXPECT_EQ(int16_t(Alle(WM_SIZE)[0].lParam), 1200);
    EXPECT_LE(Alle(WM_SIZE)[0].lParam >> 16, 800);
    DestroyWindow(neues);

    // What a click on the frame leads to is as new as the click.
    constexpr xcb_timestamp_t Klick = 0x70000000;
    // The handle's value is the X window's id, which is why the cast is enough to address the
    // window.
    anzeige->Schliesse(xcb_window_t(reinterpret_cast<uintptr_t>(hwnd)), Klick);
    ASSERT_TRUE(Bis(WM_CLOSE));
    HWND frage = CreateWindowExW(0, u"Test", u"Speichern?", WS_OVERLAPPEDWINDOW, nullptr);
    ShowWindow(frage, SW_SHOW);
    // The property is read from the server to see what the new window tells the manager: it must
    // carry the time of the close request, though no other input came in between.
    const auto zeit = LiesEigenschaft(anzeige->Verbindung(), xcb_window_t(reinterpret_cast<uintptr_t>(frage)),
                                      anzeige->Atom("_NET_WM_USER_TIME"));
    // One 32-bit value. A missing property would have length 0, and the next line would have
    // nothing to read.
    ASSERT_EQ(xcb_get_property_value_length(zeit.get()), 4);
    EXPECT_EQ(*static_cast<xcb_timestamp_t*>(xcb_get_property_value(zeit.get())), Klick);
    DestroyWindow(frage);

    WINDOWPLACEMENT lage;
    MONITORINFO monitor;
    // The placement has to be saved before the style changes, as it is the way back from full
    // screen.
    ASSERT_TRUE(GetWindowPlacement(hwnd, lage) && GetMonitorInfoW(MonitorFromWindow(hwnd), monitor));
    // Full screen is made of two steps: a window without a frame style, then the size of the whole
    // monitor. The way back goes in the same order, style first and then placement.
    SetWindowLongPtrW(hwnd, GWL_STYLE, 0);
    SetWindowPos(hwnd, 0, 0, 1280, 800, 0);
    BisRuhe();
    EXPECT_TRUE(BisWahr([&] { return Flaeche() == monitor.rcMonitor; }));
    SetWindowLongPtrW(hwnd, GWL_STYLE, WS_OVERLAPPEDWINDOW);
    SetWindowPlacement(hwnd, lage);
    BisRuhe();
    EXPECT_TRUE(BisWahr([&] { return Flaeche() == Anfang; }));
}

TEST_F(Win32Test, PixelsReachTheScreen) {
    ZeigeMitFokus();
    std::vector<uint32_t> bild(400 * 300);
    // Gives neighbouring pixels different colours, so a shifted row or column is noticed. The top
    // byte is full in the source and masked out in the comparison below.
    for (size_t i = 0; i < bild.size(); i++)
        bild[i] = 0xFF000000u | uint32_t(i * 7919);
    // Small ones go through the socket, large ones through shared memory; the last doesn't fit there at once.
    struct {
        int X, Y, Breite, Hoehe;
    } const teile[] = {{0, 0, 400, 300}, {10, 20, 30, 40}, {1, 1, 399, 299}, {0, 0, 400, 300}};
    HDC dc = GetDC(hwnd);
    // Each part lands where it came from, so the finished picture equals bild. For {10, 20, 30,
    // 40} the data starts at row 20, which is 8000 pixels in, and the source column is 10. The
    // negative height means rows run from top to bottom.
    for (const auto& t : teile)
        SetDIBitsToDevice(dc, t.X, t.Y, t.Breite, t.Hoehe, t.X, bild.data() + t.Y * 400, {400, -t.Hoehe});
    ReleaseDC(dc);
    POINT ort;
    GetCursorPos(ort); // answered behind the pictures
    // Reads the screen itself at the window's place. This fits only without a manager, whose frame
    // would shift the content.
    std::vector<uint32_t> gesehen = anzeige->Bild(100, 50, 400, 300);
    ASSERT_EQ(gesehen.size(), bild.size());
    for (size_t i = 0; i < bild.size(); i++)
        ASSERT_EQ(gesehen[i], bild[i] & 0xFFFFFF) << i;
}

TEST_F(Win32Test, GermanKeyboard) {
    ASSERT_EQ(std::system("setxkbmap de"), 0);
    ZeigeMitFokus();
    constexpr int Shift = 42, Strg = 29, AltGr = 100, Alt = 56, Ruhe = 0;
    // The keys in Tasten are struck one after the other while Halte is held. Text is what all of
    // them type together, so a dead accent followed by e gives a single letter, and one followed
    // by x leaves just the x.
    struct {
        const char* Was;
        int Halte;
        std::vector<int> Tasten; // scan codes
        uintptr_t Taste;         // of the last one
        std::u16string Text;
    } const faelle[] = {
        {"z where Americans have y", Ruhe, {21}, 'Z', u"z"},
        {"umlaut", Ruhe, {40}, 0xDE, u"ä"},
        {"capital", Shift, {26}, 0xBA, u"Ü"},
        {"euro", AltGr, {18}, 'E', u"€"},
        {"at", AltGr, {16}, 'Q', u"@"},
        {"accent and letter", Ruhe, {13, 18}, 'E', u"é"},
        {"accent without use", Ruhe, {13, 45}, 'X', u"x"},
        {"copy types nothing", Strg, {46}, 'C', u"\x03"},
        {"menu key types nothing", Alt, {33}, 'F', u""},
        {"menu key beyond the alphabet", Alt, {40}, 0xDE, u"ä"},
        {"digit", Ruhe, {3}, '2', u"2"},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(fall.Was);
        gemeldet.clear();
        if (fall.Halte)
            anzeige->Taste(fall.Halte, true);
        for (int taste : fall.Tasten)
            anzeige->Tippe(taste);
        if (fall.Halte)
            anzeige->Taste(fall.Halte, false);
        BisRuhe();
        std::u16string text;
        for (const Meldung& m : Alle(WM_CHAR))
            text += char16_t(m.wParam);
        EXPECT_EQ(NachUtf8(text), NachUtf8(fall.Text));
        std::vector<uintptr_t> gedrueckt;
        for (const Meldung& m : Alle(WM_KEYDOWN))
            gedrueckt.push_back(m.wParam);
        // The held key goes down first, so the last entry is the last key of the case.
        EXPECT_EQ(gedrueckt.back(), fall.Taste);
        // A held Shift, Strg or Alt is logged as a key of its own, AltGr is not: "capital" expects
        // two presses, "at" only one, and "accent and letter" two because the accent counts.
        EXPECT_EQ(gedrueckt.size(), fall.Tasten.size() + (fall.Halte && fall.Halte != AltGr));
    }
}

TEST_F(Win32Test, KeyboardsOnTheScreenLendLetters) {
    ZeigeMitFokus();
    constexpr int Freie = 191; // that no keyboard has
    std::u16string text;
    // X keysyms: Latin-1 letters are their own code, other characters are 0x1000000 plus the code
    // point, so 0x1000416 is U+0416. The 0 means no symbol and must type nothing: four strokes,
    // three letters.
    for (const uint32_t zeichen : {0xFCu, 0xDFu, 0u, 0x1000416u}) {
        anzeige->Belege(Freie, zeichen);
        anzeige->Tippe(Freie);
        // Lets each stroke be read while the key still has the meaning it was struck with, before
        // the next round gives it another.
        BisRuhe();
    }
    anzeige->Belege(Freie, 0);
    for (const Meldung& m : Alle(WM_CHAR))
        text += char16_t(m.wParam);
    EXPECT_EQ(NachUtf8(text), "üßЖ");
}

TEST_F(Win32Test, ShortcutsKeepTheirKeysOnOtherKeyboards) {
    ZeigeMitFokus();
    constexpr int Strg = 29, AltGr = 100;
    // Belegung goes to setxkbmap as it stands, so "il,us" is two layouts and "de neo" a layout
    // with its variant. Soll is the virtual key that the struck key must report while Halte is
    // held.
    struct {
        const char* Belegung;
        int Halte, Taste; // scan codes
        uintptr_t Soll;
    } const faelle[] = {
        {"il,us", Strg, 17, 'W'}, // where Hebrew has an apostrophe
        {"gr,us", Strg, 16, 'Q'}, // Greek a semicolon
        {"ru", Strg, 46, 'C'},       {"dvorak", Strg, 17, 0xBC},
        {"fr", Strg, 7, '6'},        // a minus without Shift
        {"cz", Strg, 2, '1'},        // a plus
        {"de neo", AltGr, 31, 0x25}, // arrow, Backspace and Return among the letters
        {"de neo", AltGr, 17, 0x08}, {"de neo", AltGr, 47, 0x0D},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(fall.Belegung);
        ASSERT_EQ(std::system((std::string("setxkbmap ") + fall.Belegung).c_str()), 0);
        gemeldet.clear();
        anzeige->Taste(fall.Halte, true);
        anzeige->Tippe(fall.Taste);
        anzeige->Taste(fall.Halte, false);
        // A release comes after its press, so the log holds the struck key by now, as the last
        // WM_KEYDOWN.
        ASSERT_TRUE(Bis(WM_KEYUP));
        EXPECT_EQ(Alle(WM_KEYDOWN).back().wParam, fall.Soll);
    }
    // The layout belongs to the display and not to the window, so it would outlast this test.
    ASSERT_EQ(std::system("setxkbmap us"), 0);
}

TEST_F(Win32Test, DragBeyondTheEdge) {
    ZeigeMitFokus();
    anzeige->Zeige(110, 60);
    ASSERT_TRUE(Bis(WM_MOUSEMOVE));
    EXPECT_EQ(Alle(WM_SETCURSOR).size(), Alle(WM_MOUSEMOVE).size());
    // Asks for a WM_MOUSELEAVE, which the rest of the test expects to be held back for as long as
    // the capture lasts.
    TrackMouseEvent(hwnd);
    anzeige->Knopf(1, true);
    ASSERT_TRUE(Bis(WM_LBUTTONDOWN));
    SetCapture(hwnd);
    gemeldet.clear();

    anzeige->Zeige(60, 40);
    ASSERT_TRUE(Bis(WM_MOUSEMOVE));
    // Screen point (60, 40) lies left of and above the window at (100, 50), which gives -40 and
    // -10. The 16-bit casts bring back the sign: -40 is packed as 0xFFD8 and would read as 65496.
    const Meldung weg = Alle(WM_MOUSEMOVE).back();
    EXPECT_EQ(int16_t(weg.lParam), -40);
    EXPECT_EQ(int16_t(weg.lParam >> 16), -10);
    EXPECT_EQ(weg.wParam, MK_LBUTTON);
    EXPECT_TRUE(Alle(WM_MOUSELEAVE).empty());

    anzeige->Knopf(1, false);
    ASSERT_TRUE(Bis(WM_LBUTTONUP));
    // wParam tells which buttons are down after the event, so the released one is no longer in it.
    EXPECT_EQ(Alle(WM_LBUTTONUP)[0].wParam, 0u);
    ReleaseCapture();
    EXPECT_EQ(Alle(WM_CAPTURECHANGED).size(), 1u);
    // The pointer has been outside since the drag, but only the end of the capture lets the window
    // learn that it left.
    EXPECT_TRUE(Bis(WM_MOUSELEAVE));
}

TEST_F(Win32Test, FocusOfADisabledWindowGoesToItsDialog) {
    ZeigeMitFokus();
    HWND dialog = CreateWindowExW(0, u"Test", u"Frage", WS_OVERLAPPEDWINDOW, nullptr);
    // Makes hwnd the owner of the dialog. This link is how a disabled window finds the one that
    // should have the keyboard in its place.
    SetWindowLongPtrW(dialog, GWLP_HWNDPARENT, reinterpret_cast<intptr_t>(hwnd));
    EnableWindow(hwnd, false);
    ShowWindow(dialog, SW_SHOW);
    ASSERT_TRUE(Bis(WM_SETFOCUS));
    gemeldet.clear();
    SetForegroundWindow(hwnd);
    // Both windows write to the same log. The focus goes to hwnd and from there back to the
    // dialog, which makes two WM_SETFOCUS and two WM_KILLFOCUS.
    EXPECT_TRUE(BisWahr([&] { return Alle(WM_SETFOCUS).size() == 2 && Alle(WM_KILLFOCUS).size() == 2; }));
    anzeige->Tippe(30);
    EXPECT_TRUE(Bis(WM_KEYDOWN)); // in the dialog

    HWND zweiter = CreateWindowExW(0, u"Test", u"Sicher?", WS_OVERLAPPEDWINDOW, nullptr);
    SetWindowLongPtrW(zweiter, GWLP_HWNDPARENT, reinterpret_cast<intptr_t>(dialog));
    EnableWindow(dialog, false);
    ShowWindow(zweiter, SW_SHOW);
    // The way leads through the whole chain of owners: from hwnd over the dialog, which is
    // disabled too, to the second one. The server is asked for the focus because the log doesn't
    // name the window.
    for (HWND gesperrtes : {hwnd, dialog}) {
        BisRuhe();
        SetForegroundWindow(gesperrtes);
        EXPECT_TRUE(BisWahr([&] { return AlsHwnd(anzeige->Fokus()) == zweiter; }));
    }
    BisRuhe();
    // The owner is enabled before its dialog goes, so that there is a window able to take the
    // focus. The same order follows for hwnd and dialog below.
    EnableWindow(dialog, true);
    DestroyWindow(zweiter);
    BisRuhe();

    gemeldet.clear();
    EnableWindow(hwnd, true);
    DestroyWindow(dialog);
    EXPECT_TRUE(Bis(WM_SETFOCUS));
}

TEST_F(Win32Test, WhoWaitedForADialogGetsTheKeyboardBack) {
    Testanzeige::Verwalter verwalter(*anzeige);
    if (!anzeige->IstVerwaltet())
        GTEST_SKIP() << "needs openbox";
    auto zeige = [&](HWND fenster, HWND besitzer) {
        SetWindowLongPtrW(fenster, GWLP_HWNDPARENT, reinterpret_cast<intptr_t>(besitzer));
        ShowWindow(fenster, SW_SHOW);
        // Asks again on each try, as a manager may not grant the focus the first time.
        EXPECT_TRUE(BisWahr([&] {
            SetForegroundWindow(fenster);
            return AlsHwnd(anzeige->Fokus()) == fenster;
        }));
        return fenster;
    };
    auto neues = [] { return CreateWindowExW(0, u"Test", u"Weiteres", WS_OVERLAPPEDWINDOW, nullptr); };
    zeige(hwnd, nullptr);
    // anderes had the focus after hwnd and just before the dialog, so it competes with hwnd for
    // the keyboard once the dialog is gone.
    HWND anderes = zeige(neues(), nullptr), dialog = zeige(neues(), hwnd);
    EnableWindow(hwnd, false);
    HWND daneben = zeige(neues(), dialog);
    // Does what a program may do while its dialog ends: closes a further window, then enables the
    // owner and calls it to the front. Destroying daneben enters this function a second time,
    // which the comparison with dialog ends at once.
    beimEnde = [&](HWND fenster) {
        if (fenster != dialog)
            return;
        DestroyWindow(daneben);
        EnableWindow(hwnd, true);
        SetForegroundWindow(hwnd);
    };
    DestroyWindow(dialog);
    // The lambda refers to locals of this test, and both DestroyWindow below and the one in
    // TearDown would call it again.
    beimEnde = nullptr;
    EXPECT_TRUE(BisWahr([&] { return AlsHwnd(anzeige->Fokus()) == hwnd; }));
    DestroyWindow(anderes);
}

TEST_F(Win32Test, AWindowCanAppearWithoutTheKeyboard) {
    for (const bool verwaltet : {false, true}) {
        SCOPED_TRACE(verwaltet);
        // Empty in the first round, and gone at the end of each, so the same steps run once
        // without and once with a manager.
        std::optional<Testanzeige::Verwalter> verwalter;
        if (verwaltet)
            verwalter.emplace(*anzeige);
        if (verwaltet && !anzeige->IstVerwaltet())
            GTEST_SKIP() << "needs openbox";
        ShowWindow(hwnd, SW_SHOW);
        ASSERT_TRUE(BisWahr([&] {
            SetForegroundWindow(hwnd);
            return AlsHwnd(anzeige->Fokus()) == hwnd;
        }));
        HWND frage = CreateWindowExW(0, u"Test", u"Frage", WS_OVERLAPPEDWINDOW, nullptr);
        SetWindowLongPtrW(frage, GWLP_HWNDPARENT, reinterpret_cast<intptr_t>(hwnd));
        BisRuhe();
        gemeldet.clear();
        ShowWindow(frage, SW_SHOWNOACTIVATE);
        // The paint shows that the window has appeared; BisRuhe then leaves time for a focus
        // change that must not come.
        ASSERT_TRUE(Bis(WM_PAINT));
        BisRuhe();
        EXPECT_TRUE(Alle(WM_SETFOCUS).empty());
        EXPECT_EQ(AlsHwnd(anzeige->Fokus()), hwnd);
        SetForegroundWindow(frage);
        EXPECT_TRUE(BisWahr([&] { return AlsHwnd(anzeige->Fokus()) == frage; }));
        DestroyWindow(frage);
        // The second round shows hwnd anew, so it has to start hidden.
        ShowWindow(hwnd, SW_HIDE);
        BisRuhe();
    }
}

TEST_F(Win32Test, DisabledWindowGetsNoInput) {
    ZeigeMitFokus();
    SetCapture(hwnd);
    EnableWindow(hwnd, false);
    // Disabling takes the capture away within the call; no loop has run yet.
    EXPECT_EQ(Alle(WM_CAPTURECHANGED).size(), 1u);
    anzeige->Zeige(110, 60);
    anzeige->Knopf(1, true);
    anzeige->Knopf(1, false);
    anzeige->Tippe(30);
    // Without this wait the empty lists below would prove nothing, as the input might still be on
    // its way.
    BisRuhe();
    EXPECT_TRUE(Alle(WM_MOUSEMOVE).empty());
    EXPECT_TRUE(Alle(WM_LBUTTONDOWN).empty());
    EXPECT_TRUE(Alle(WM_KEYDOWN).empty());
}

TEST_F(Win32Test, TheDesktopLearnsWhoseWindowItIsAndWhetherItAnswers) {
    ZeigeMitFokus();
    // A connection of its own stands in for the desktop. Window ids hold for the whole server, so
    // hwnd can be addressed from here too.
    xcb_connection_t* c = xcb_connect(nullptr, nullptr);
    const xcb_window_t wurzel = xcb_setup_roots_iterator(xcb_get_setup(c)).data->root;
    const auto fenster = xcb_window_t(reinterpret_cast<uintptr_t>(hwnd));
    const auto nummer = LiesEigenschaft(c, fenster, anzeige->Atom("_NET_WM_PID"));
    ASSERT_EQ(xcb_get_property_value_length(nummer.get()), 4);
    EXPECT_EQ(*static_cast<pid_t*>(xcb_get_property_value(nummer.get())), getpid());

    const uint32_t ereignisse = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    // The answer to a ping goes to the root window, and this mask lets the connection see it
    // there.
    xcb_change_window_attributes(c, wurzel, XCB_CW_EVENT_MASK, &ereignisse);
    xcb_client_message_event_t frage{.response_type = XCB_CLIENT_MESSAGE,
                                     .format = 32,
                                     .sequence = 0,
                                     .window = fenster,
                                     .type = anzeige->Atom("WM_PROTOCOLS"),
                                     .data = {.data32 = {anzeige->Atom("_NET_WM_PING"), 7, fenster}}};
    // With an empty event mask the server delivers to the client that made the window, whatever
    // that client has selected.
    xcb_send_event(c, false, fenster, 0, reinterpret_cast<const char*>(&frage));
    xcb_flush(c);
    // Running the loop is what lets hwnd answer. Other news about windows arrives here as well and
    // is dropped, one event per try, until a client message brings back the 7 sent above.
    EXPECT_TRUE(BisWahr([&] {
        const auto antwort = Besitze(xcb_poll_for_event(c));
        return antwort && ArtVon(*antwort) == XCB_CLIENT_MESSAGE &&
               Als<xcb_client_message_event_t>(*antwort).data.data32[1] == 7;
    }));
    xcb_disconnect(c);
}

TEST_F(Win32Test, WaitingEndsWithTheFirstNews) {
    ZeigeMitFokus();
    Warteereignis griff(Warteereignis::SelbstLoeschend);
    // Lets another thread act after 30 ms and checks that the wait lasted until then; 25 leaves
    // room for the clock's rounding. The return value is 0 whether an event, a message or a key
    // ended the wait. Remaining messages are taken out, or the next wait would return at once.
    auto danach = [&](auto tue) {
        const int64_t beginn = JetztMs();
        std::thread anderer([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
            tue();
        });
        EXPECT_EQ(MsgWaitForMultipleObjectsEx(griff), 0u);
        EXPECT_GE(JetztMs() - beginn, 25);
        anderer.join();
        for (MSG msg; PeekMessageW(msg);)
            DispatchMessageW(msg);
    };
    danach([&] { griff.Setze(); });
    // The wait has already used up the signal, since this event clears itself.
    EXPECT_FALSE(griff.Loesche()); // taken
    danach([&] { PostMessageW(hwnd, WM_APP, 0, 0); });
    danach([&] { anzeige->Tippe(30); });

    // Joins the wait through its descriptor: no call here hands rohr over, so being a Quelle is
    // enough. The read end must not block, because Lies goes on until a read fails on the empty
    // pipe.
    struct Rohr final : Quelle {
        int Enden[2];
        std::function<void()> BeiZeichen;
        Rohr() { EXPECT_EQ(pipe2(Enden, O_NONBLOCK), 0); }
        ~Rohr() override { close(Enden[0]), close(Enden[1]); }
        int Deskriptor() const override { return Enden[0]; }
        void Lies() override {
            for (char c; read(Enden[0], &c, 1) == 1;)
                BeiZeichen();
        }
    } rohr;
    // The byte alone doesn't end the wait in this test. It makes Lies run, which calls this, and
    // the event set here does. It has to be in place before the first byte, as calling an empty
    // function throws.
    rohr.BeiZeichen = [&] { griff.Setze(); };
    danach([&] { EXPECT_EQ(write(rohr.Enden[1], "x", 1), 1); });

    RedrawWindow(hwnd);
    MsgWaitForMultipleObjectsEx(griff); // returns for the paint
    MSG msg;
    ASSERT_TRUE(PeekMessageW(msg));
    EXPECT_EQ(msg.message, uint32_t(WM_PAINT));
}

TEST_F(Win32Test, WhatWasCopiedLastStays) {
    ASSERT_TRUE(SetClipboardData(u"eins"));
    xcb_connection_t* c = xcb_connect(nullptr, nullptr);
    std::deque<Antwort<xcb_generic_event_t>> vorrat;
    {
        // The block makes sure that this clipboard is gone before its connection is closed.
        Zwischenablage fremde(c, *xcb_setup_roots_iterator(xcb_get_setup(c)).data, vorrat);
        fremde.Schreibe(u"zwei"); // the program hasn't heard of it yet
        // The news that "zwei" replaced "eins" is still waiting at this point. When BisRuhe brings
        // it, it must not be taken for the loss of the newer "drei".
        ASSERT_TRUE(SetClipboardData(u"drei"));
        BisRuhe();
        EXPECT_EQ(GetClipboardData(), u"drei");
    }
    xcb_disconnect(c);
}

// Another program is another connection: a second process that pastes what this one copied, and copies on.
TEST_F(Win32Test, ClipboardBetweenPrograms) {
    for (size_t laenge : {5, 400'000}) { // the long one goes in pieces
        // In UTF-8 the long text has 399,999 * 2 + 1 = 799,999 bytes. The different last letter
        // shows whether the end arrived.
        std::u16string text(laenge, u'ä');
        text.back() = u'z';
        ASSERT_TRUE(SetClipboardData(text));
        EXPECT_EQ(GetClipboardData()->size(), laenge);

        // Goes both ways: the thread sets it once it has copied, and the test clears it to let the
        // thread finish. gelesen is written before it is set and read only afterwards.
        std::atomic<bool> fertig = false;
        std::optional<std::u16string> gelesen;
        std::thread anderer([&] {
            xcb_connection_t* c = xcb_connect(nullptr, nullptr);
            std::deque<Antwort<xcb_generic_event_t>> vorrat;
            {
                Zwischenablage fremde(c, *xcb_setup_roots_iterator(xcb_get_setup(c)).data, vorrat);
                // Waits for an answer from this program, which can only come while the main thread
                // runs its loop in BisWahr below.
                gelesen = fremde.Lies();
                fremde.Schreibe(*gelesen + u"!");
                fertig = true;
                // A copied text stays with its owner and is handed out on request, so the thread
                // has to keep answering while the test pastes.
                while (fertig)
                    while (auto e = Besitze(xcb_poll_for_event(c)))
                        fremde.Verarbeite(*e);
            }
            xcb_disconnect(c);
        });
        EXPECT_TRUE(BisWahr([&] { return fertig.load(); }));
        EXPECT_TRUE(gelesen == text);
        BisRuhe();
        EXPECT_TRUE(GetClipboardData() == text + u"!");
        fertig = false;
        anderer.join();
        EXPECT_EQ(GetClipboardData(), std::nullopt); // its program is gone
    }
}

TEST_F(Win32Test, OldProgramsOfferTheirOwnLetters) {
    std::atomic<bool> kopiert = false, fertig = false;
    std::thread anderer([&] {
        xcb_connection_t* c = xcb_connect(nullptr, nullptr);
        const xcb_window_t fenster = xcb_generate_id(c);
        xcb_create_window(c, 0, fenster, xcb_setup_roots_iterator(xcb_get_setup(c)).data->root, 0, 0, 1, 1, 0,
                          XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0, nullptr);
        // STRING is the only format on offer, so the read below has to manage without UTF8_STRING.
        Angebot angebot(c, fenster, anzeige->Atom("CLIPBOARD"));
        kopiert = angebot.Biete({{XCB_ATOM_STRING, std::make_shared<const std::string>("Grüße")}},
                                XCB_CURRENT_TIME);
        while (!fertig)
            while (auto e = Besitze(xcb_poll_for_event(c)))
                angebot.Verarbeite(*e);
        xcb_disconnect(c);
    });
    EXPECT_TRUE(BisWahr([&] { return kopiert.load(); }));
    EXPECT_EQ(GetClipboardData(), u"Grüße");
    fertig = true;
    anderer.join();
}

// How the desktop's clipboard manager takes a text over before its program ends.
TEST_F(Win32Test, ClipboardAnswersSeveralQuestionsAtOnce) {
    ASSERT_TRUE(SetClipboardData(u"Grüße"));
    xcb_connection_t* c = xcb_connect(nullptr, nullptr);
    const xcb_window_t fragender = xcb_generate_id(c);
    xcb_create_window(c, 0, fragender, xcb_setup_roots_iterator(xcb_get_setup(c)).data->root, 0, 0, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0, nullptr);
    auto atom = [&](const char* name) { return anzeige->Atom(name); };
    const xcb_atom_t mehrere = atom("MULTIPLE");
    // Pairs of a wanted format and the property that is to receive it. Format 32 with 8 elements
    // below means these four pairs.
    const xcb_atom_t paare[] = {atom("TIMESTAMP"), atom("A"), atom("UTF8_STRING"), atom("B"),
                                atom("image/png"), atom("C"), atom("STRING"),      atom("D")};
    xcb_change_property(c, XCB_PROP_MODE_REPLACE, fragender, mehrere, atom("ATOM_PAIR"), 32, 8, paare);
    xcb_convert_selection(c, fragender, atom("CLIPBOARD"), mehrere, mehrere, XCB_CURRENT_TIME);
    xcb_flush(c);
    auto antwort = Besitze<xcb_generic_event_t>(nullptr);
    ASSERT_TRUE(BisWahr([&] { return bool(antwort = Besitze(xcb_poll_for_event(c))); }));
    // A refused request would name no property here.
    EXPECT_EQ(Als<xcb_selection_notify_event_t>(*antwort).property, mehrere);
    EXPECT_EQ(Inhalt(*LiesEigenschaft(c, fragender, paare[1])).size(), 4u);
    EXPECT_EQ(Inhalt(*LiesEigenschaft(c, fragender, paare[3])), "Grüße");
    // STRING is Latin-1, one byte for each letter. The literal is split because the e would
    // otherwise count as part of the hexadecimal escape before it.
    EXPECT_EQ(Inhalt(*LiesEigenschaft(c, fragender, paare[7])), "Gr\xFC\xDF"
                                                                "e");
    const auto liste = LiesEigenschaft(c, fragender, mehrere);
    // Element 5 is the property of the third pair, image/png. The owner sets it to 0 to say that
    // this one conversion failed, while the others still count.
    EXPECT_EQ(static_cast<xcb_atom_t*>(xcb_get_property_value(liste.get()))[5], 0u) << "there is no picture";
    xcb_disconnect(c);
}

TEST_F(Win32Test, ResolutionAndLookFollowTheDesktop) {
    ZeigeMitFokus();
    auto hell = [] { return RegGetValueW(u"AppsUseLightTheme"); };
    // While the desktop says nothing, there is no value at all, which is different from 0 for
    // dark.
    EXPECT_EQ(hell(), std::nullopt);
    anzeige->SetzeVorgaben("Xcursor.size:\t24\nXft.dpi:\t192\n");
    ASSERT_TRUE(Bis(WM_SETTINGCHANGE));
    EXPECT_EQ(Alle(WM_DPICHANGED).at(0).wParam, 192u);
    EXPECT_EQ(Alle(WM_SIZE).size(), 1u); // the test's window doesn't follow, but what it sees is smaller now
    EXPECT_EQ(GetDpiForWindow(hwnd), 192u);

    gemeldet.clear();
    // Xft/DPI counts in 1024ths, so 120 * 1024 means 120 and takes precedence over the 192 set
    // before. The theme's name is what makes the look dark.
    anzeige->VerwalteVorgaben({{"Net/ThemeName", "Adwaita-dark"}, {"Xft/DPI", 120 * 1024}});
    ASSERT_TRUE(Bis(WM_SETTINGCHANGE));
    EXPECT_EQ(GetDpiForWindow(hwnd), 120u);
    EXPECT_EQ(hell(), 0u);
    EXPECT_EQ(GetMessageFontW(), u"");
    EXPECT_FALSE(SystemParametersInfoW(SPI_GETHIGHCONTRAST));
    EXPECT_TRUE(SystemParametersInfoW(SPI_GETCLIENTAREAANIMATION));

    gemeldet.clear();
    anzeige->VerwalteVorgaben({{"Gtk/EnableAnimations", 0}, {"Net/ThemeName", "HighContrast"}});
    ASSERT_TRUE(Bis(WM_SETTINGCHANGE));
    EXPECT_TRUE(SystemParametersInfoW(SPI_GETHIGHCONTRAST));
    EXPECT_FALSE(SystemParametersInfoW(SPI_GETCLIENTAREAANIMATION));
    EXPECT_EQ(GetSysColor(COLOR_WINDOW), 0xFFFFFFu);

    gemeldet.clear();
    anzeige->BeendeVerwaltung();
    anzeige->SetzeVorgaben("");
    // Waits for the value and not for a message, because two changes were made and the first
    // message might come before the second has taken effect.
    EXPECT_TRUE(BisWahr([&] { return GetDpiForWindow(hwnd) == 96; }));
    EXPECT_EQ(hell(), std::nullopt);
}

// Size and style words at the end are cut off, but a name that consists only of such a word stays
// whole. The general name Sans gives no family, just like an empty name.
TEST(Vorgaben, FontsAreNamedByTheirFamily) {
    for (const auto& [schrift, familie] :
         std::map<std::string, std::string>{{"Sans 10", ""},
                                            {"", ""},
                                            {"Cantarell 11", "Cantarell"},
                                            {"Noto Sans Bold 10.5", "Noto Sans"},
                                            {"DejaVu Serif,  12", "DejaVu Serif"},
                                            {"Bold", "Bold"}})
        EXPECT_EQ((Vorgaben::Stand{.Schrift = schrift}.Schriftfamilie()), familie) << schrift;
}

/// The look is told when asked for, and with each change.
TEST(Erscheinung, FollowsTheDesktop) {
    // Plays the desktop's settings service. Calls other than ReadAll get an empty answer.
    Testbus bus("DBUS_SESSION_BUS_ADDRESS", [](sd_bus_message* frage) {
        const std::string_view name = sd_bus_message_get_member(frage);
        if (name != "ReadAll")
            return sd_bus_reply_method_return(frage, "");
        sd_bus_message* signal = nullptr; // comes behind the answer
        sd_bus_message_new_signal(sd_bus_message_get_bus(frage), &signal, "/org/freedesktop/portal/desktop",
                                  "org.freedesktop.portal.Settings", "SettingChanged");
        sd_bus_message_append(signal, "ssv", "org.freedesktop.appearance", "color-scheme", "u", 2);
        // One group with three entries. "contrast" comes as a string and must not keep the entries
        // behind it from being read. The colour (1.0, 0.5, 0.0) becomes 0xFFFF8000: full alpha,
        // FF, half rounded to 80, and 00.
        const int antwort = sd_bus_reply_method_return(frage, "a{sa{sv}}", 1, "org.freedesktop.appearance", 3,
                                                       "contrast", "s", "?", "color-scheme", "u", 1,
                                                       "accent-color", "(ddd)", 1.0, 0.5, 0.0);
        // Sent only after the answer, so the change meets a reader that already has its first
        // state. Without a bus given, the one the message was made for is used.
        sd_bus_send(nullptr, signal, nullptr);
        sd_bus_message_unref(signal);
        return antwort;
    });
    int geaendert = 0;
    Erscheinung aussehen([&] { geaendert++; });
    // The first state is there as soon as the object is made and doesn't count as a change, since
    // geaendert is 1 at the end.
    EXPECT_EQ(aussehen.Aktuelle(), (Erscheinung::Stand{.Dunkel = true, .Akzent = 0xFFFF8000}));
    // Tries for about a second at most: 200 times 5 ms.
    for (int i = 0; i < 200 && !geaendert; i++) {
        aussehen.Lies();
        usleep(5000);
    }
    EXPECT_EQ(geaendert, 1);
    EXPECT_EQ(aussehen.Aktuelle().Dunkel, false);
}

TEST(Vorgaben, BrokenSettingsKeepTheirValues) {
    const char eine[] = "\1\0\0\0"
                        "\0\0\0\1"
                        "\0\0\0\2" // big-endian; two settings, of which one is there
                        "\0\0\0\7Xft/DPI\0"
                        "\0\0\0\0"
                        "\0\2\0\0"
                        "\1\0\xFF";
    // The length is given because the data contains zero bytes; the 1 taken off is the terminator
    // of the literal.
    const std::string_view daten(eine, sizeof eine - 1);
    // Cuts the data at each possible place. Up to 31 bytes the default of 96 must remain; from 32
    // on the first setting is complete and counts, even though the second is missing or broken.
    for (size_t laenge = 0; laenge <= daten.size(); laenge++) {
        Vorgaben::Stand stand;
        Vorgaben::Lies(daten.substr(0, laenge), stand);
        EXPECT_EQ(stand.Dpi, laenge < 32 ? 96u : 128u) << laenge;
    }
    Vorgaben::Stand stand;
    // Replaces the four bytes of the value, 28 to 31, with the largest signed number. 2147483647 /
    // 1024 rounds up to 2097152, which is 1 << 21, so the rounding must not overflow on the way.
    Vorgaben::Lies(std::string(daten.substr(0, 28)) + "\x7F\xFF\xFF\xFF", stand);
    EXPECT_EQ(stand.Dpi, 1u << 21);
}

TEST_F(Win32Test, TicksComeWithTheDisplay) {
    ZeigeMitFokus();
    // Waits for a tick first, so that the measured time starts at one and not somewhere in
    // between.
    DwmFlush();
    int64_t beginn = JetztMs();
    for (int i = 0; i < 12; i++)
        DwmFlush();
    // Twelve ticks in 100 ms would be 120 a second, so displays up to that rate pass. A DwmFlush
    // that returned at once would not.
    EXPECT_GE(JetztMs() - beginn, 100); // 60 in a second would take 200 ms
}

} // namespace
} // namespace Tervan::Win32
