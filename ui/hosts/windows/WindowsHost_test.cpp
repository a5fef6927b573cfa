/*
 * Tests the windows, their input and the host's loop against a test display, and skips the
 * fixture's tests where there is none. Spiele opens a window and plays a list of steps inside the
 * running loop: each step acts once, then its condition is polled through the dispatcher until it
 * holds or a minute has passed. What the window reports collects in aenderungen and eingaben,
 * which the steps clear and the tests compare afterwards. Closing the window after the last step
 * ends the loop and lets Spiele return. Touch, pen and touchpad events are built by hand and fed
 * to the display's own event handling.
 */
#include "ui/hosts/windows/WindowsHost.h"

#include "basis/zahlen/Uhr.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/win32/Anzeige.h"
#include "plattform/win32/Testanzeige.h"
#include "plattform/win32/Testeingabemethode.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/windows/Systemdarstellung.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

#include <ctime>

#include <gtest/gtest.h>
#include <xcb/xinput.h>

namespace Tervan::UI::Hosts::Windows {
namespace {

using Eingabe::EingabeArt;
using Eingabe::EingabeEreignis;

/// A window with a picture, and somebody who does things with it one after the other.
class WindowsHostTest : public testing::Test {
protected:
    // The pointer is parked in the last corner of the 1280 by 800 screen, so no window gets mouse
    // events before a test wants them.
    void SetUp() override {
        if (!(anzeige = Testanzeige::Hier()))
            GTEST_SKIP() << Testanzeige::Fehlt;
        anzeige->Zeige(1279, 799); // where no window is
    }
    void TearDown() override {
        // TearDown also runs after a skip in SetUp, when anzeige is still null.
        if (anzeige)
            anzeige->SetzeVorgaben("");
    }

    void WriteWith(Testeingabemethode::Sprache sprache);

    // Tue runs once; Bis is asked again and again until it says true, so it may itself repeat a
    // request that got lost.
    struct Schritt {
        std::function<void()> Tue;
        std::function<bool()> Bis;
    };
    // Returns when the window is closed and the loop has ended. What the steps capture by
    // reference therefore has to live until then and no longer.
    void Spiele(std::vector<Schritt> schritte) {
        host->Starte([&] {
            fenster = host->ErzeugeFenster({u"Prüfung", 400, 300});
            fenster->Geaendert += [this](const FensterAenderung& a) { aenderungen.push_back(a); };
            fenster->Eingabe += [this](const EingabeEreignis& e) { eingaben.push_back(e); };
            fenster->BildTakt += [this](int64_t) { Zeichne(); };
            fenster->FordereBildAn();
            fenster->Zeige();
            // A manager that is still starting gives nobody the focus.
            schritte.insert(
                schritte.begin(),
                {[] {},
                 [this] { return Kam(FensterAenderungsArt::Aktiviert) || (fenster->Aktiviere(), false); }});
            Tue(std::move(schritte), 0);
        });
    }
    /// Goes on until both windows look the same, at three sizes and two resolutions.
    void Pruefe(Ref<Fensterbindung> bindung, Ref<Fensterbindung> anderes, Ref<HeadlessFenster> vorlage,
                int64_t ende, int schritt = 1) {
        vorlage->Bilder();
        flaeche = vorlage->Flaeche();
        // The pictures are compared at 400 x 300 and 497 x 239 with a scale of 1, then at 594 x
        // 178 with 1.5. The size set after the third match isn't compared any more, since schritt
        // is 4 by then and the windows close.
        if (IstZuSehen()) {
            const Size neue{400.0 + 97 * schritt, 300.0 - 61 * schritt};
            if (schritt == 2) {
                // Both windows must change their resolution in the same step, or the surfaces
                // would never match again.
                anzeige->SetzeVorgaben("Xft.dpi: 144");
                vorlage->SetzeSkalierung(1.5);
            }
            fenster->SetzeGroesse(neue);
            vorlage->SetzeGroesse(neue);
            schritt++;
        }
        // Running out of time is a failure, but the windows still close below, so the test ends
        // instead of hanging.
        if (JetztMs() > ende)
            ADD_FAILURE() << "the pictures differ at size " << schritt;
        if (schritt > 3 || JetztMs() > ende)
            return fenster->Dispose(), vorlage->Dispose();
        // Posting instead of calling lets the loop handle messages and frames between two tries.
        // The copies in the lambda also keep both bindings alive, which nothing else here does.
        Dispatcher::Aktuell()->Post(DispatcherPrioritaet::Hintergrund,
                                    [=, this] { Pruefe(bindung, anderes, vorlage, ende, schritt); });
    }
    bool Kam(FensterAenderungsArt art) const {
        return std::ranges::any_of(aenderungen, [&](const auto& a) { return a.Art == art; });
    }
    bool Kam(EingabeArt art) const {
        return std::ranges::any_of(eingaben, [&](const auto& e) { return e.Art == art; });
    }
    // Handles a frame: paints a new test picture, shows it and, while bewegt is above 0, asks for
    // another one.
    void Zeichne() {
        bilder++;
        const auto groesse = fenster->Groesse();
        flaeche = Neu<PixelFlaeche>(int32_t(groesse.Width), int32_t(groesse.Height));
        // Multiplying by an odd number gives each pixel of a picture this size a colour of its
        // own, and the frame number shifts them all by one. In frame 1 the first two pixels are
        // 0xFF000001 and 0xFF001EF0, so a shifted or outdated picture is noticed.
        for (size_t i = 0; i < flaeche->Pixel().size(); i++)
            flaeche->Pixel()[i] = 0xFF000000u | uint32_t(i * 7919 + uint32_t(bilder));
        const PixelRechteck alles = flaeche->Gesamt();
        fenster->ZeigeBereiche({&alles, 1}, flaeche);
        // Counts down as it asks: starting from 30, the thirtieth frame brings bewegt to 0 and
        // still asks for one more.
        if (bewegt > 0 && bewegt--)
            fenster->FordereBildAn();
    }
    /// Whether the screen shows the surface, pixel for pixel.
    bool IstZuSehen() {
        const Point lage = Lage();
        // Positions come in units and the screen is read in pixels: at a scale of 1.5, a window at
        // 100 is looked for at pixel 150.
        auto pixel = [&](double laenge) { return int(std::lround(laenge * fenster->Skalierung())); };
        const auto gesehen = anzeige->Bild(pixel(lage.X), pixel(lage.Y), flaeche->Breite(), flaeche->Hoehe());
        // The mask takes the alpha from the surface's pixels, since what is read from the screen
        // is compared without one.
        return std::ranges::equal(gesehen, flaeche->Pixel(), {}, {}, [](uint32_t p) { return p & 0xFFFFFF; });
    }

    Point Lage() const { return *dynamic_cast<IHostLage&>(*fenster).Lage(); }
    // Counted from the window's corner; negative values lie outside, to the left or above. Units
    // are taken for pixels, which holds at a scale of 1.
    void Zeige(int x, int y) { anzeige->Zeige(int(Lage().X) + x, int(Lage().Y) + y); }
    /// After this, `eingaben` begins with a move of the mouse to that place.
    Schritt MausNach(int x, int y) {
        return {[=, this] { Zeige(1, 1), Zeige(x, y); }, // the arrival itself is told twice
                [=, this] {
                    // Drops what came before the arrival. When nothing is left, the condition
                    // stays false and the next poll looks again, so the tests can count their
                    // events from index 0.
                    while (!eingaben.empty() && eingaben[0].Position != Point{double(x), double(y)})
                        eingaben.erase(eingaben.begin());
                    return !eingaben.empty();
                }};
    }
    /// There is no touch screen here, and no pen: what the display tells of them is made as it makes it.
    void Melde(uint16_t art, auto ereignis) {
        // This works for events that begin with the fields of a generic event, as those of XInput
        // do. The caller fills in the rest.
        auto& kopf = reinterpret_cast<xcb_ge_generic_event_t&>(ereignis);
        kopf.response_type = XCB_GE_GENERIC;
        // The server assigns the number of an extension when it starts, so it has to be asked for.
        kopf.extension = anzeige->Erweiterung("XInputExtension");
        kopf.event_type = art;
        // Handled directly in this call, without a trip through the display's connection.
        Win32::Anzeige::Hier()->Verarbeite(reinterpret_cast<const xcb_generic_event_t&>(ereignis));
    }
    struct Zeigerfall {
        EingabeArt Art;
        uint32_t Id; // the mouse is 1, a pen 2, fingers follow
        Point Ort;
        int Tasten, Geaendert;
        float Druck;
    };
    void Vergleiche(const std::vector<Zeigerfall>& faelle) {
        using Eingabe::ZeigerArt;
        constexpr ZeigerArt Arten[] = {ZeigerArt::Maus, ZeigerArt::Stift, ZeigerArt::Touch};
        // Has to stop here on a mismatch, because the loop uses the same index for both lists.
        ASSERT_EQ(eingaben.size(), faelle.size());
        for (size_t i = 0; i < faelle.size(); i++) {
            SCOPED_TRACE(i);
            const EingabeEreignis& e = eingaben[i];
            EXPECT_EQ(e.Art, faelle[i].Art);
            EXPECT_EQ(e.ZeigerId, faelle[i].Id);
            // 1 gives the mouse, 2 the pen, and from 3 on it is a finger: for Id 4, min(4, 3) - 1
            // = 2, which is Touch.
            EXPECT_EQ(e.ZeigerArt, Arten[std::min(faelle[i].Id, 3u) - 1]);
            EXPECT_EQ(e.Position, faelle[i].Ort);
            EXPECT_EQ(int(e.Tasten), faelle[i].Tasten);
            EXPECT_EQ(int(e.GeaenderteTaste), faelle[i].Geaendert);
            // Comparing exactly is fine, as the pressures expected here (0, 0.25, 0.5 and 1) have
            // exact binary values.
            EXPECT_EQ(e.Druck, faelle[i].Druck);
        }
    }

    // Stays null when the test is skipped.
    Testanzeige* anzeige = nullptr;
    Ref<WindowsHost> host = Neu<WindowsHost>();
    Ref<IHostWindow> fenster;
    Ref<PixelFlaeche> flaeche;
    // Grows through the whole run unless a step clears it, so Kam also finds events from earlier
    // steps.
    std::vector<FensterAenderung> aenderungen;
    std::vector<EingabeEreignis> eingaben;
    int bilder = 0;
    // Frames that Zeichne still has to ask for.
    int bewegt = 0;

private:
    void Tue(std::vector<Schritt> schritte, size_t stelle) {
        // Closing the window is what ends the loop, and with it Spiele.
        if (stelle == schritte.size())
            return fenster->Dispose();
        schritte[stelle].Tue();
        // Each step gets a deadline of its own, counted from after its action.
        Warte(std::move(schritte), stelle, JetztMs() + 60'000); // busy machines take their time
    }
    void Warte(std::vector<Schritt> schritte, size_t stelle, int64_t ende) {
        // Asked before the deadline is looked at, so a condition that comes true late still
        // counts.
        if (schritte[stelle].Bis())
            return Tue(std::move(schritte), stelle + 1);
        if (JetztMs() > ende) {
            ADD_FAILURE() << "step " << stelle << " doesn't end";
            // The remaining steps are dropped; closing the window lets the test finish with its
            // failure.
            return fenster->Dispose();
        }
        // Waiting in a loop here would keep the very messages away that the condition waits for.
        // The lambda is mutable so that it can move the steps on to the next round.
        Dispatcher::Aktuell()->Post(DispatcherPrioritaet::Hintergrund,
                                    [this, schritte = std::move(schritte), stelle, ende]() mutable {
                                        Warte(std::move(schritte), stelle, ende);
                                    });
    }
};

// Five changes of state give six reports, because the way from full screen to minimized passes
// through the normal state.
TEST_F(WindowsHostTest, StatesAreReportedOnceWithTheirSize) {
    std::vector<FensterAenderung> gemeldet;
    auto setze = [&](WindowState zustand, FensterAenderungsArt art) {
        // Cleared first, so Kam can't be satisfied by a report from an earlier state.
        return Schritt{[=, this] { aenderungen.clear(), fenster->SetzeZustand(zustand); },
                       [=, this, &gemeldet] {
                           if (!Kam(art))
                               return false;
                           // Moves and changes of focus are left out, as they are not reports of a
                           // state and may come in between.
                           std::ranges::copy_if(aenderungen, std::back_inserter(gemeldet), [](const auto& a) {
                               return a.Art != FensterAenderungsArt::Lage &&
                                      a.Art != FensterAenderungsArt::Aktiviert &&
                                      a.Art != FensterAenderungsArt::Deaktiviert;
                           });
                           return true;
                       }};
    };
    // After maximizing, frames are requested until the surface is 1280 wide. Without that step,
    // IstZuSehen could be content with the old picture.
    Spiele({
        {[] {}, [this] { return bilder > 0 && IstZuSehen(); }},
        setze(WindowState::Maximized, FensterAenderungsArt::Maximiert),
        {[] {}, [this] { return flaeche->Breite() == 1280 || (fenster->FordereBildAn(), false); }},
        {[] {}, [this] { return IstZuSehen(); }},
        setze(WindowState::Normal, FensterAenderungsArt::Wiederhergestellt),
        setze(WindowState::FullScreen, FensterAenderungsArt::Vollbild),
        setze(WindowState::Minimized, FensterAenderungsArt::Minimiert),
        setze(WindowState::Normal, FensterAenderungsArt::Wiederhergestellt),
    });
    const Size klein{400, 300}, gross{1280, 800};
    EXPECT_EQ(gemeldet, (std::vector<FensterAenderung>{{FensterAenderungsArt::Maximiert, gross, 1},
                                                       {FensterAenderungsArt::Wiederhergestellt, klein, 1},
                                                       {FensterAenderungsArt::Vollbild, gross, 1},
                                                       {FensterAenderungsArt::Wiederhergestellt, klein, 1},
                                                       {FensterAenderungsArt::Minimiert, klein, 1},
                                                       {FensterAenderungsArt::Wiederhergestellt, klein, 1}}));
    // The closing comes from the Dispose after the last step, after gemeldet has been filled.
    EXPECT_EQ(aenderungen.back().Art, FensterAenderungsArt::Geschlossen);
}

// Full screen is switched on from outside here, by way of the window manager, and the window has
// to notice it. The way back is tried from both sides, the last time through SetzeZustand. The
// manager must live until Spiele returns.
TEST_F(WindowsHostTest, FullScreenMayComeFromTheWindowManager) {
    Testanzeige::Verwalter verwalter(*anzeige);
    if (!anzeige->IstVerwaltet())
        GTEST_SKIP() << "needs openbox";
    constexpr Size Normal{400, 300}, Gross{1280, 800};
    auto bis = [&](FensterAenderungsArt art, Size groesse, std::function<void()> tue) {
        // The time of the last request lives in the lambda itself, hence mutable. A request is
        // repeated when more than a second has gone by, and the result is always false, so that
        // only the window's report ends the step.
        auto bitte = [=, seit = int64_t(0)]() mutable { // again where the manager was not ready
            constexpr int64_t Geduld = 1000;
            if (JetztMs() > seit + Geduld)
                seit = JetztMs(), tue();
            return false;
        };
        // The action just clears the old reports; the request itself is made while polling. Both
        // the report and the new size must have arrived.
        return Schritt{
            [&] { aenderungen.clear(); },
            [=, this]() mutable { return (Kam(art) && fenster->Groesse() == groesse) || bitte(); }};
    };
    auto schalte = [&](bool an) { return [=, this] { anzeige->SetzeVollbild(anzeige->Fokus(), an); }; };
    auto setze = [&](WindowState zustand) { return [=, this] { fenster->SetzeZustand(zustand); }; };
    Spiele({bis(FensterAenderungsArt::Vollbild, Gross, schalte(true)),
            bis(FensterAenderungsArt::Wiederhergestellt, Normal, schalte(false)),
            bis(FensterAenderungsArt::Vollbild, Gross, schalte(true)),
            bis(FensterAenderungsArt::Wiederhergestellt, Normal, setze(WindowState::Normal))});
}

/// Follows its own size with a few soft edges, and types what it gets.
class Blatt final : public FrameworkElement {
    TERVAN_KLASSE(Blatt, FrameworkElement, u"Test")

public:
    Blatt() = default;

protected:
    // Parts such as b / 7 mostly fall between pixels (400 / 7 is about 57.1), so the edges need
    // smoothing. The second shape is half transparent and overlaps the first, so mixing colours is
    // compared as well.
    void OnRender(Media::DrawingContext& zeichnung) override {
        const double b = ActualWidth(), h = ActualHeight();
        zeichnung.DrawRoundedRectangle(Neu<Media::SolidColorBrush>(Media::Color{255, 40, 90, 160}), nullptr,
                                       {b / 7, h / 7, b / 3, h / 2}, 20, 12);
        zeichnung.DrawRoundedRectangle(Neu<Media::SolidColorBrush>(Media::Color{120, 240, 90, 0}), nullptr,
                                       {b / 3, h / 3, b / 2, h / 2}, 50, 50);
    }
};

// The same element is drawn into a real window and into one without a screen, and the screen has
// to show exactly the surface of the latter. Each window gets its own Blatt and its own binding.
TEST_F(WindowsHostTest, ScreenShowsWhatTheHeadlessWindowDraws) {
    host->Starte([&] {
        const FensterOptionen optionen{u"Prüfung", 400, 300};
        fenster = host->ErzeugeFenster(optionen);
        auto vorlage = Neu<HeadlessFenster>(nullptr, optionen);
        auto bindung = Neu<Fensterbindung>(fenster, Neu<Blatt>());
        auto anderes = Neu<Fensterbindung>(vorlage, Neu<Blatt>());
        fenster->Zeige();

        Dienste::IZwischenablage* ablage = bindung->EingabeVerwaltung().Zwischenablage;
        // Letters beyond ASCII show that the text survives the clipboard in both directions.
        ASSERT_TRUE(ablage && ablage->SchreibeText(u"Grüße"));
        EXPECT_EQ(ablage->LeseText(), u"Grüße");
        // The 15 seconds are for all the sizes together.
        Pruefe(bindung, anderes, vorlage, JetztMs() + 15'000);
    });
}

TEST_F(WindowsHostTest, ResolutionAndLookFollowTheDesktop) {
    std::vector<SystemDarstellung> gesehen;
    host->DarstellungGeaendert += [&](const SystemDarstellung& neue) { gesehen.push_back(neue); };
    Spiele({
        {[&] { aenderungen.clear(), anzeige->SetzeVorgaben("Xft.dpi: 144"); },
         [&] { return Kam(FensterAenderungsArt::Groesse); }},
        {[&] {
             anzeige->VerwalteVorgaben({{"Net/ThemeName", "Adwaita-dark"}});
         },
         [&] { return !gesehen.empty(); }},
    });
    // The steps are done, but the display remains, so the managed settings are taken back here.
    anzeige->BeendeVerwaltung();
    // Whether the window moves along with the change is left open.
    std::erase_if(aenderungen, [](const auto& a) { return a.Art == FensterAenderungsArt::Lage; });
    ASSERT_GE(aenderungen.size(), 2u);
    const Size groesse{400, 300}; // the same, on more pixels
    // The scale is reported before the size, and the size report carries the new scale already. In
    // units the window stays 400 x 300, which is 600 x 450 pixels.
    EXPECT_EQ(aenderungen[0], (FensterAenderung{FensterAenderungsArt::Skalierung, groesse, 1.5}));
    EXPECT_EQ(aenderungen[1], (FensterAenderung{FensterAenderungsArt::Groesse, groesse, 1.5}));
    ASSERT_EQ(gesehen.size(), 1u); // nothing of the resolution
    EXPECT_TRUE(gesehen[0].Dunkel);
}

TEST(Systemdarstellung, ColoursComeAsTheSystemCountsThem) {
    // The lowest byte is red, the next green, the third blue: 0xFF8000 gives 0, 128 and 255. The
    // first 255 is the alpha.
    EXPECT_EQ(Systemdarstellung::AusColorref(0xFF8000), (Media::Color{255, 0, 128, 255}));
    // Handing back the index as the colour shows which one each field asked for, because a small
    // number ends up in R.
    const auto farben = Systemdarstellung::Kontrastfarben([](int index) { return uint32_t(index); });
    EXPECT_EQ(farben.Fenster.R, 5);
    EXPECT_EQ(farben.TextAus.R, 17);
}

// A button held down keeps the pointer with the window: the move to -30 is still reported, and
// ZeigerVerlassen waits until the button is up.
TEST_F(WindowsHostTest, KeysAndPointer) {
    // Sets the keyboard layout, so the test doesn't depend on the one the display had.
    ASSERT_EQ(std::system("setxkbmap de"), 0);
    Spiele({
        {[this] { anzeige->Tippe(40); }, [this] { return Kam(EingabeArt::TasteLosgelassen); }},
        {[this] { Zeige(10, 10), anzeige->Knopf(1, true); },
         [this] { return Kam(EingabeArt::ZeigerGedrueckt); }},
        {[this] { eingaben.clear(), Zeige(-30, 10), anzeige->Knopf(1, false); },
         [this] { return Kam(EingabeArt::ZeigerVerlassen); }},
    });
    std::vector<EingabeArt> arten;
    for (const auto& e : eingaben)
        arten.push_back(e.Art);
    // The list starts at the clear in the last step, so any further event in between would show up
    // here.
    EXPECT_EQ(arten, (std::vector{EingabeArt::ZeigerBewegt, EingabeArt::ZeigerLosgelassen,
                                  EingabeArt::ZeigerVerlassen}));
    EXPECT_EQ(eingaben[0].Position, (Point{-30, 10}));
}

// Enter is held until it repeats, then a second window takes the focus. Neither the repeats nor
// the release may show up there, so the first event it gets is the A.
TEST_F(WindowsHostTest, AKeyHeldSinceBeforeAWindowDoesNothingThere) {
    constexpr int Enter = 28, A = 30, Wiederholungen = 3;
    Ref<IHostWindow> frage;
    std::vector<EingabeEreignis> dort;
    bool aktiv = false;
    int64_t seit = 0;
    // The third step lets 3 * 40 = 120 ms go by with Enter still down, which gives repeats the
    // time to arrive wrongly. The second window is closed in a step of its own, because the loop
    // goes on while one is open.
    Spiele({{[&] { anzeige->Taste(Enter, true); },
             [&] { return std::ranges::count(eingaben, true, &EingabeEreignis::Wiederholung) > 1; }},
            {[&] {
                 frage = host->ErzeugeFenster({u"Frage", 100, 100});
                 frage->Eingabe += [&](const EingabeEreignis& e) { dort.push_back(e); };
                 frage->Geaendert +=
                     [&](const auto& a) { aktiv |= a.Art == FensterAenderungsArt::Aktiviert; };
                 frage->Zeige();
             },
             [&] { return aktiv; }},
            {[&] { seit = JetztMs(); }, [&] { return JetztMs() > seit + Wiederholungen * 40; }},
            {[&] { anzeige->Taste(Enter, false), anzeige->Tippe(A); }, [&] { return dort.size() >= 3; }},
            {[&] { frage->Dispose(); }, [] { return true; }}});
    EXPECT_EQ(dort[0].Key, Eingabe::Key::A);
}

// First the window is destroyed from outside, which must count as closing, or the loop would go
// on. The Dispose after the last step then meets a window that is already gone.
TEST_F(WindowsHostTest, ItEndsWithItsLastWindowWhoeverDestroysThat) {
    Spiele({{[&] { anzeige->Zerstoere(anzeige->Fokus()); },
             [&] { return Kam(FensterAenderungsArt::Geschlossen); }}});
    // A display that dies under something that moves; in a process of its own.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // In the threadsafe style the child process runs the test again from its start up to this
    // statement, so the display that dies is the child's.
    EXPECT_EXIT(
        {
            try {
                // So many frames that the window is sure to be drawing when the display goes. The
                // condition is never true: what should end the run is the exception.
                bewegt = 1'000'000;
                Spiele({{[&] { anzeige->Beende(); }, [] { return false; }}});
            } catch (const Win32Exception&) {
                // Leaves at once without running destructors, which would still want to talk to
                // the display. If no exception comes, the statement returns and the death test
                // fails.
                _exit(0);
            }
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(WindowsHostTest, IBusGetsTheKeysFirst) { WriteWith(Testeingabemethode::IBus); }
TEST_F(WindowsHostTest, FcitxGetsTheKeysFirst) { WriteWith(Testeingabemethode::Fcitx); }

// While the input method gives no answer, the key has to reach the program as plain text. Once it
// answers again, it gets the keys back.
TEST_F(WindowsHostTest, KeysGoOnWithoutAnInputMethodThatHangs) {
    // Atomic, because the method waits for it while the loop of this test goes on and changes it.
    std::atomic<bool> haengt = true;
    Testeingabemethode methode(Testeingabemethode::IBus, [&](uint32_t) -> Testeingabemethode::Antwort {
        while (haengt)
            usleep(1000);
        return {"に", "", true};
    });
    Spiele({{[&] {
                 Als<IHostTexteingabe>(fenster)->SetzeTexteingabe({.Aktiv = true, .ImeErlaubt = true});
                 anzeige->Tippe(30);
             },
             [&] { return Kam(EingabeArt::Text); }},
            {[&] { haengt = false; },
             [&] {
                 // Types anew on each poll, since it is open which key will be the first to find
                 // the method again.
                 anzeige->Tippe(30);
                 return Kam(EingabeArt::KompositionAenderung);
             }}});
}

TEST_F(WindowsHostTest, ADraftEndsWithItsInputMethod) {
    // In an optional, so that a step can destroy the input method while the window is still open.
    std::optional<Testeingabemethode> methode(std::in_place, Testeingabemethode::IBus,
                                              [](uint32_t) -> Testeingabemethode::Antwort {
                                                  return {"に", "", true};
                                              });
    // The key is repeated until a draft has appeared; without one there would be nothing for the
    // third step to end.
    Spiele({{[&] { Als<IHostTexteingabe>(fenster)->SetzeTexteingabe({.Aktiv = true, .ImeErlaubt = true}); },
             [&] {
                 anzeige->Tippe(30);
                 return Kam(EingabeArt::KompositionAenderung);
             }},
            {[&] { methode.reset(); }, [&] { return Kam(EingabeArt::KompositionEnde); }}});
}

TEST_F(WindowsHostTest, ABusThatAnswersLateHasAnInputMethodAllTheSame) {
    Testeingabemethode methode(Testeingabemethode::Fcitx, [](uint32_t) -> Testeingabemethode::Antwort {
        return {"に", "", true};
    });
    // Has to hang before the window exists, so that the very first request goes unanswered.
    methode.Haenge(true);
    Spiele({{[&] {
                 Als<IHostTexteingabe>(fenster)->SetzeTexteingabe({.Aktiv = true, .ImeErlaubt = true});
                 anzeige->Tippe(30);
             },
             [&] { return Kam(EingabeArt::Text); }},
            {[&] { methode.Haenge(false); },
             [&] {
                 anzeige->Tippe(30);
                 return Kam(EingabeArt::KompositionAenderung);
             }}});
}

// The keys A, S and D: a draft, the finished text, and one that the program gets as if nobody had been there.
void WindowsHostTest::WriteWith(Testeingabemethode::Sprache sprache) {
    // The three parts are the draft, the finished text and whether the key was taken. A gives a
    // draft, S gives the finished text, and D gives false, so the key goes on to the program.
    Testeingabemethode methode(sprache, [](uint32_t zeichen) -> Testeingabemethode::Antwort {
        return zeichen == 'a' ? Testeingabemethode::Antwort{"に🙂", "", true}
                              : Testeingabemethode::Antwort{"", zeichen == 's' ? "日" : "", zeichen == 's'};
    });
    auto tippe = [&](int scancode) { return [=, this] { anzeige->Tippe(scancode); }; };
    // Switching the text input off and on again makes a new field of it, and the A typed after
    // that starts afresh.
    auto beginne = [&] {
        eingaben.clear();
        Als<IHostTexteingabe>(fenster)->SetzeTexteingabe({});
        Als<IHostTexteingabe>(fenster)->SetzeTexteingabe({.Aktiv = true, .ImeErlaubt = true});
        anzeige->Tippe(30);
    };
    std::u16string geschehen;
    Spiele({{beginne,
             [&] {
                 if (Kam(EingabeArt::Text)) // the bus was too busy; the next field asks again
                     beginne();
                 return Kam(EingabeArt::KompositionAenderung);
             }},
            {tippe(31), [&] { return Kam(EingabeArt::KompositionEnde); }},
            {tippe(32), [&] { return Kam(EingabeArt::Text); }},
            {[&] { // passwords are nobody else's business
                 // Taking the events out leaves the list empty, so the text that ends this step
                 // must come from the password field.
                 for (const auto& e : std::exchange(eingaben, {}))
                     if (e.Art == EingabeArt::KompositionAenderung)
                         geschehen += e.KompositionsText + u"@" + ZahlText(e.KompositionsCursor);
                     else if (e.Art == EingabeArt::KompositionEnde)
                         geschehen += u" fertig " + e.KompositionsText;
                     else if (e.Art == EingabeArt::Text)
                         geschehen += char16_t(e.Zeichen);
                 // The input method isn't allowed here, so the same A that made a draft before has
                 // to arrive as text.
                 Als<IHostTexteingabe>(fenster)->SetzeTexteingabe({.Aktiv = true, .Kennwort = true});
                 anzeige->Tippe(30);
             },
             [&] { return Kam(EingabeArt::Text); }}});
    // The draft with its cursor at 1, then the text that S finished, then the d that the method
    // left alone.
    EXPECT_EQ(geschehen, u"に🙂@1 fertig 日d");
}

// Three touches overlap in time, and their large numbers must turn into small ids that are given
// out again after a finger has gone.
TEST_F(WindowsHostTest, FingersArriveAsFingers) {
    auto beruehre = [&](uint16_t art, uint32_t finger, int x, int y) {
        xcb_input_touch_begin_event_t e{};
        e.detail = finger;
        e.event = anzeige->Fokus();
        // Positions are fixed-point numbers with 16 bits after the point: 10 is sent as 10.5 and
        // has to arrive as 10.
        e.root_x = (int(Lage().X) + x) * 65536 + 32768; // in the middle of the pixel
        e.root_y = (int(Lage().Y) + y) * 65536;
        Melde(art, e);
    };
    // Waits for nine events, two of the mouse and seven of the fingers.
    Spiele({MausNach(10, 20),
            {[&] {
                 beruehre(XCB_INPUT_TOUCH_BEGIN, 71, 10, 20);
                 beruehre(XCB_INPUT_TOUCH_BEGIN, 72, 30, 40);
                 beruehre(XCB_INPUT_TOUCH_UPDATE, 71, -12, 20);
                 beruehre(XCB_INPUT_TOUCH_END, 71, -12, 20);
                 beruehre(XCB_INPUT_TOUCH_BEGIN, 73, 50, 60);
                 beruehre(XCB_INPUT_TOUCH_END, 73, 50, 60);
                 beruehre(XCB_INPUT_TOUCH_END, 72, 30, 40);
             },
             [&] { return eingaben.size() >= 9; }}});
    // Finger 71 becomes 3 and 72 becomes 4; 73 gets the 3 again, because 71 has been lifted by
    // then. A finger that slides out to -12 is still followed. The pressure is 0.5 while it
    // touches and 0 at the end.
    Vergleiche({{EingabeArt::ZeigerBewegt, 1, {10, 20}, 0, 0, 0},
                {EingabeArt::ZeigerVerlassen, 1, {}, 0, 0, 0}, // the display has taken it to the finger
                {EingabeArt::ZeigerGedrueckt, 3, {10, 20}, 1, 1, 0.5f},
                {EingabeArt::ZeigerGedrueckt, 4, {30, 40}, 1, 1, 0.5f},
                {EingabeArt::ZeigerBewegt, 3, {-12, 20}, 1, 0, 0.5f},
                {EingabeArt::ZeigerLosgelassen, 3, {-12, 20}, 0, 1, 0},
                {EingabeArt::ZeigerGedrueckt, 3, {50, 60}, 1, 1, 0.5f},
                {EingabeArt::ZeigerLosgelassen, 3, {50, 60}, 0, 1, 0},
                {EingabeArt::ZeigerLosgelassen, 4, {30, 40}, 0, 1, 0}});
}

// The kind of pointer follows from the axes of the device that last took over: one with pressure
// makes it a pen, and an ordinary one makes it the mouse again.
TEST_F(WindowsHostTest, PensArriveAsPens) {
    constexpr uint16_t Stift = 99, Druckachse = 2;
    auto uebernimmt = [&](const char* achse) {
        // The class has to lie directly behind the header, as it does in the real event.
        struct {
            xcb_input_device_changed_event_t Kopf;
            xcb_input_valuator_class_t Achse;
        } e{};
        e.Kopf.num_classes = 1;
        e.Achse.type = XCB_INPUT_DEVICE_CLASS_TYPE_VALUATOR;
        // Lengths are counted in units of four bytes.
        e.Achse.len = sizeof e.Achse / 4;
        e.Achse.sourceid = Stift;
        e.Achse.number = Druckachse;
        e.Achse.label = anzeige->Atom(achse);
        // Pressures are measured against this: 500 of 2000 gives 0.25, and 3000 is cut to 1.
        e.Achse.max.integral = 2000;
        Melde(XCB_INPUT_DEVICE_CHANGED, e);
    };
    auto druecke = [&](int32_t wie) {
        struct {
            xcb_input_motion_event_t Kopf;
            uint32_t Achsen;
            xcb_input_fp3232_t Werte[2];
        } e{};
        e.Kopf.deviceid = Stift;
        e.Kopf.valuators_len = 1;
        // Bits 0 and 2 give a mask of 5. Values are sent just for the bits that are set, in their
        // order, so the pressure of axis 2 is found at index 1 and not at 2.
        e.Achsen = 1 | 1 << Druckachse; // x has changed, too
        e.Werte[1].integral = wie;
        Melde(XCB_INPUT_MOTION, e);
    };
    auto sind = [&](size_t anzahl) { return [=, this] { return eingaben.size() >= anzahl; }; };
    constexpr int Spitze = 1, Seite = 3;
    // A new pressure gives no event of its own; it shows in the next press or move. That is why
    // druecke and the button together raise the count by one, from 5 to 6.
    Spiele({MausNach(10, 20),
            {[&] { uebernimmt("Abs Pressure"), Zeige(20, 30); }, sind(3)},
            {[&] { anzeige->Knopf(Seite, true), anzeige->Knopf(Seite, false); }, sind(5)},
            {[&] { druecke(500), anzeige->Knopf(Spitze, true); }, sind(6)},
            {[&] { druecke(3000), Zeige(-40, 30); }, sind(7)},
            {[&] { druecke(0), anzeige->Knopf(Spitze, false); }, sind(9)}});
    uebernimmt("Rel X"); // the mouse again
    // When the pen takes over, the mouse leaves first. The pen goes on reporting at -40 while its
    // tip is down, and leaves after the release.
    Vergleiche({{EingabeArt::ZeigerBewegt, 1, {10, 20}, 0, 0, 0},
                {EingabeArt::ZeigerVerlassen, 1, {}, 0, 0, 0},
                {EingabeArt::ZeigerBewegt, 2, {20, 30}, 0, 0, 0},
                {EingabeArt::ZeigerGedrueckt, 2, {20, 30}, 2, 2, 0},
                {EingabeArt::ZeigerLosgelassen, 2, {20, 30}, 0, 2, 0},
                {EingabeArt::ZeigerGedrueckt, 2, {20, 30}, 1, 1, 0.25f},
                {EingabeArt::ZeigerBewegt, 2, {-40, 30}, 1, 0, 1},
                {EingabeArt::ZeigerLosgelassen, 2, {-40, 30}, 0, 1, 0},
                {EingabeArt::ZeigerVerlassen, 2, {-40, 30}, 0, 0, 0}});
}

// The display tells scrolling twice, as a position on an axis and as clicks of a wheel button. The
// window must count each turn once and still accept real clicks.
TEST_F(WindowsHostTest, TouchpadsScrollInPartsOfANotch) {
    constexpr uint16_t Feld = 98, Achse = 3;
    constexpr int Raste = 15, RadRunter = 5;
    struct {
        xcb_input_device_changed_event_t Kopf;
        xcb_input_valuator_class_t Ort;
        xcb_input_scroll_class_t Rollen;
    } feld{};
    feld.Kopf.num_classes = 2;
    // Both classes name the same source device, and the second makes axis 3 a scrolling one with
    // 15 to a notch.
    feld.Ort = {.type = XCB_INPUT_DEVICE_CLASS_TYPE_VALUATOR, .len = sizeof feld.Ort / 4, .sourceid = Feld};
    feld.Rollen = {.type = XCB_INPUT_DEVICE_CLASS_TYPE_SCROLL,
                   .len = sizeof feld.Rollen / 4,
                   .sourceid = Feld,
                   .number = Achse,
                   .scroll_type = XCB_INPUT_SCROLL_TYPE_VERTICAL,
                   .increment = {Raste, 0}};
    // Takes the new position of the axis, not a distance; the window has to work out the
    // difference itself.
    auto rolle = [&](int32_t bis) {
        struct {
            xcb_input_motion_event_t Kopf;
            uint32_t Achsen;
            xcb_input_fp3232_t Wert;
        } e{};
        e.Kopf.deviceid = Feld;
        e.Kopf.event = anzeige->Fokus();
        e.Kopf.valuators_len = 1;
        // One bit is set, so there is a single value.
        e.Achsen = 1 << Achse;
        e.Wert.integral = bis;
        Melde(XCB_INPUT_MOTION, e);
    };
    auto klicke = [&] { anzeige->Knopf(RadRunter, true), anzeige->Knopf(RadRunter, false); };
    std::vector<double> wege;
    // Collects the distances anew on each poll, so nothing is counted twice.
    auto sind = [&](size_t anzahl) {
        return [=, this, &wege] {
            wege.clear();
            for (const auto& e : eingaben)
                if (e.Art == EingabeArt::ZeigerRad)
                    wege.push_back(e.RadY);
            return wege.size() >= anzahl;
        };
    };
    Spiele({MausNach(10, 20),
            {[&] { Melde(XCB_INPUT_DEVICE_CHANGED, feld), rolle(100), klicke(); }, sind(1)},
            {[&] { rolle(103), rolle(100 + Raste), klicke(), rolle(100); }, sind(4)}});
    // The first position, 100, is a mere starting point, so the click after it counts as -1. Then
    // 103 gives -3/15 = -0.2 and 115 gives -12/15 = -0.8. The click that follows adds nothing, as
    // the axis has already told it, and the way back to 100 gives 1.
    EXPECT_EQ(wege, (std::vector{-1.0, -0.2, -0.8, 1.0}));
}

// While a colour is being chosen, the click or key that ends the choice must not reach the window;
// the next click must. Right button, Escape, cancellation and closing the window end it without a
// colour.
TEST_F(WindowsHostTest, TheEyedropperTakesTheNextClickAndNoMore) {
    using Farbwahl = std::optional<Media::Color>;
    constexpr int Links = 1, Rechts = 3, Escape = 1;
    std::optional<Aufgabe<Farbwahl>> wahl;
    auto waehle = [&](CancellationToken abbruch = {}) {
        // Cleared with each new choice, so that merke sees just what slipped through during it.
        eingaben.clear();
        wahl = Als<Dienste::IPipette>(fenster)->WaehleAsync(abbruch);
    };
    auto klicke = [&](int knopf) { anzeige->Knopf(knopf, true), anzeige->Knopf(knopf, false); };
    auto fertig = [&] { return wahl->IstFertig(); };
    auto kamAn = [&] { return Kam(EingabeArt::ZeigerLosgelassen); };
    std::vector<Farbwahl> farben;
    auto merke = [&] {
        farben.push_back(wahl->Ergebnis());
        EXPECT_FALSE(Kam(EingabeArt::ZeigerGedrueckt) || Kam(EingabeArt::TasteGedrueckt));
    };
    const CancellationTokenSource abbruch;
    Ref<IHostWindow> anderes;
    // merke runs at the start of a step to look at the choice of the step before. It is called
    // after the left click, the right click and Escape, hence three results; the cancelled choice
    // isn't recorded.
    Spiele({{[] {}, [&] { return bilder > 0 && IstZuSehen(); }},
            {[&] {
                 waehle();
                 // A second choice while one is running is finished at once, without a colour.
                 EXPECT_EQ(Als<Dienste::IPipette>(fenster)->WaehleAsync({}).Ergebnis(), std::nullopt);
                 Zeige(20, 30), klicke(Links);
             },
             fertig},
            {[&] { merke(), klicke(Links); }, kamAn},
            {[&] { waehle(), klicke(Rechts); }, fertig},
            {[&] { merke(), waehle(), anzeige->Tippe(Escape); }, fertig},
            {[&] { merke(), waehle(abbruch.Token()), abbruch.BrichAb(); }, fertig},
            {[&] { klicke(Links); }, kamAn},
            // One that closes while the button is held leaves the mouse to the others.
            {[&] {
                 anderes = host->ErzeugeFenster({u"Anderes", 100, 100});
                 wahl = Als<Dienste::IPipette>(anderes)->WaehleAsync({});
                 anzeige->Knopf(Links, true);
             },
             fertig},
            {[&] {
                 // The window goes while the button it took is still down. The release and the
                 // whole click after it must not be lost with it, or this step would never end.
                 anderes->Dispose();
                 anzeige->Knopf(Links, false);
                 eingaben.clear(), klicke(Links);
             },
             [&] { return Kam(EingabeArt::ZeigerGedrueckt); }},
            {[&] { waehle(); }, [] { return true; }}});
    // The same place that was clicked, row 30 and column 20. The bytes from the top are alpha,
    // red, green and blue, and the colour chosen is opaque.
    const uint32_t pixel = flaeche->Zeile(30)[20];
    const Media::Color farbe{255, uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)};
    EXPECT_EQ(farben, (std::vector<Farbwahl>{farbe, std::nullopt, std::nullopt}));
    // The last step starts a choice and the window closes right after it, which has to finish the
    // task.
    EXPECT_TRUE(fertig()); // although nobody has chosen anything
}

// The panel has to live until the loop ends, and without its program the test is skipped.
TEST_F(WindowsHostTest, IconsStandInThePanel) {
    Testanzeige::Panel panel(*anzeige);
    if (!panel.Laeuft())
        GTEST_SKIP() << "needs trayer";
    const std::vector<uint32_t> gruen(64 * 64, 0xFF00C000);
    auto symbol = Neu<Dienste::TrayIcon>();
    symbol->Bild = Neu<Media::BitmapSource>(64, 64, std::span(gruen));
    bool gewaehlt = false;
    symbol->Gewaehlt += [&] { gewaehlt = true; };
    // Looks at one pixel inside the place where the panel puts the icon. It is compared without
    // alpha.
    auto siehtMan = [&] { return anzeige->Bild(16, 16, 1, 1)[0] == 0x00C000; };
    // The icon is shown and removed inside the loop, because Starte sets the tray service for the
    // time it runs.
    Spiele({{[&] { symbol->Zeige(); }, siehtMan},
            {[&] {
                 anzeige->Zeige(16, 16);
                 anzeige->Knopf(1, true);
                 anzeige->Knopf(1, false);
             },
             [&] { return gewaehlt; }},
            {[&] { symbol->Entferne(); }, [&] { return !siehtMan(); }}});
}

TEST_F(WindowsHostTest, FramesFollowTheDisplayAndIdlenessCostsNothing) {
    // Processor time of this thread in milliseconds; time spent asleep doesn't count.
    auto rechenzeit = [] {
        timespec t;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
        return t.tv_sec * 1000 + t.tv_nsec / 1'000'000;
    };
    int64_t beginn = 0, dauer = 0, vorher = 0;
    int anfang = 0;
    host->Starte([&] {
        fenster = host->ErzeugeFenster({u"Prüfung", 100, 100});
        Dispatcher* dispatcher = Dispatcher::Aktuell();
        fenster->BildTakt += [&, dispatcher](int64_t) {
            Zeichne();
            // dauer also serves as a mark that the measurement is done, so a late frame doesn't
            // start it again.
            if (bewegt > 0 || dauer)
                return;
            dauer = JetztMs() - beginn;
            anfang = bilder;
            vorher = rechenzeit();
            // Half a second of idleness is measured before the window closes.
            Zeitgeber::Einmal(500, [&, dispatcher] {
                dispatcher->Post(DispatcherPrioritaet::Normal, [&] { fenster->Dispose(); });
            });
        };
        beginn = JetztMs();
        bewegt = 30;
        fenster->FordereBildAn();
        fenster->Zeige();
    });
    // 30 frames take about 500 ms at that rate; 400 leaves some room, while frames drawn without
    // waiting would be far quicker.
    EXPECT_GE(dauer, 400); // 30 frames at 60 in a second
    // The one that is allowed is the frame which the thirtieth still asked for.
    EXPECT_LE(bilder - anfang, 1);
    // At most 50 ms of work in the 500 ms of waiting; a loop that polls instead of sleeping would
    // use far more.
    EXPECT_LE(rechenzeit() - vorher, 50);
}

// An exception from a handler has to come out of Starte after the message that caused it, with the
// dispatcher cleaned up but the window left open.
TEST_F(WindowsHostTest, FailuresLeaveTheLoopAfterTheirMessage) {
    bool beantwortet = false;
    auto starte = [&] {
        host->Starte([&] {
            fenster = host->ErzeugeFenster({u"Prüfung", 100, 100});
            fenster->SchliessenAngefragt +=
                [](CancelEventArgs&) { throw InvalidOperationException(u"nein"); };
            fenster->Geaendert += [&](const FensterAenderung& a) {
                beantwortet |= a.Art == FensterAenderungsArt::Geschlossen;
                if (a.Art == FensterAenderungsArt::Aktiviert)
                    throw InvalidOperationException(u"aktiviert");
            };
            fenster->Zeige();
        });
    };
    EXPECT_THROW(starte(), InvalidOperationException);
    // The failure alone doesn't close the window.
    EXPECT_FALSE(beantwortet);
    EXPECT_EQ(Dispatcher::Aktuell(), nullptr);
    // The window outlives the loop and can still be closed, and its closing is still reported.
    fenster->Dispose();
    EXPECT_TRUE(beantwortet);
}

} // namespace
} // namespace Tervan::UI::Hosts::Windows
