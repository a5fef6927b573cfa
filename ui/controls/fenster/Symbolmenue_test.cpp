/*
 * Runs a real program with a tray icon on a test display and checks the menu and the tip by the
 * colours of pixels. Symbolprogramm is an application whose timer works through a list of steps:
 * it does one, then looks every 10 milliseconds whether its condition holds before it goes on. A
 * deadline ends the program should a condition stay unmet. The test is skipped where the display
 * or the panel is missing.
 */
#include "ui/controls/fenster/Symbolmenue.h"

#include "basis/zahlen/Uhr.h"
#include "plattform/win32/Testanzeige.h"
#include "ui/controls/fenster/TervanApp.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/dienste/TrayIcon.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

/// A program with an icon in the panel, and somebody who does one thing after the other with it.
class Symbolprogramm final : public TervanAnwendung {
public:
    // Tue runs once; Bis is asked at each tick until it answers true.
    struct Schritt {
        std::function<void()> Tue;
        std::function<bool()> Bis;
    };
    explicit Symbolprogramm(std::vector<Schritt> schritte) : schritte_(std::move(schritte)) {}

    Ref<Window> ErzeugeHauptfenster() override {
        takt_->SetInterval(std::chrono::milliseconds(10));
        takt_->Tick += Rueckruf<DispatcherTimer&>([this](DispatcherTimer&) { Weiter(); });
        takt_->Start();
        return fenster_;
    }

private:
    void Weiter() {
        // At the first tick no step has begun, so there is nothing to wait for. Past the deadline
        // it goes on to the failure below.
        if (begonnen_ && !schritte_[stelle_].Bis() && JetztMs() < ende_)
            return;
        if (JetztMs() >= ende_) { // a menu that doesn't close would keep the program running
            ADD_FAILURE() << "step " << stelle_;
            throw std::runtime_error("the menu isn't there, or doesn't go");
        }
        // Adds 0 the first time, as begonnen_ was false, and 1 from then on: step 0 is done at the
        // first tick, and step 1 once step 0 has met its condition.
        stelle_ += std::exchange(begonnen_, true);
        if (stelle_ < schritte_.size())
            return schritte_[stelle_].Tue();
        takt_->Stop();
        fenster_->Close();
    }

    const std::vector<Schritt> schritte_;
    size_t stelle_ = 0;
    bool begonnen_ = false;
    const int64_t ende_ = JetztMs() + 8'000;
    const Ref<Window> fenster_ = Neu<Window>();
    const Ref<DispatcherTimer> takt_ = Neu<DispatcherTimer>();
};

TEST(SymbolmenueTest, OeffnetSichImPanel) {
    auto* anzeige = Testanzeige::Hier();
    if (!anzeige)
        GTEST_SKIP() << Testanzeige::Fehlt;
    Testanzeige::Panel panel(*anzeige);
    if (!panel.Laeuft())
        GTEST_SKIP() << "needs trayer";
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();

    std::string spur;
    const auto menue = Neu<ContextMenu>();
    auto eintrag = [&](ItemsControl& wo, const char16_t* text, char zeichen) {
        auto neuer = Neu<MenuItem>();
        neuer->SetHeader(text);
        neuer->AddHandler(MenuItem::ClickEvent,
                          [&spur, zeichen](UIElement&, RoutedEventArgs&) { spur += zeichen; });
        wo.Items().Add(neuer);
        return neuer;
    };
    eintrag(*menue, u"_Zeigen", 'z');
    // A click on Mehr would leave a '-' in spur. Its absence at the end shows that opening a
    // submenu is no click.
    eintrag(*eintrag(*menue, u"Mehr", '-'), u"Darunter", 'd');
    const std::vector<uint32_t> gruen(32 * 32, 0xFF00C000);
    auto symbol = Neu<Dienste::TrayIcon>();
    symbol->Bild = Neu<Media::BitmapSource>(32, 32, std::span(gruen));
    symbol->Menue = menue;
    symbol->Hinweis = u"Tervan";

    const auto farbe = [=](int x, int y) { return anzeige->Bild(x, y, 1, 1)[0]; };
    uint32_t vorher = 0;
    const auto oeffne = [&] {
        // Taken before the menu opens, from a spot it doesn't cover, to show later that the rest
        // of the window can't be seen.
        vorher = farbe(60, 200);
        anzeige->Zeige(16, 16);
        anzeige->Knopf(3, true);
        anzeige->Knopf(3, false);
    };
    // Colours are compared as RRGGBB: above 0xE00000 means that red is at least E0, as on the
    // light surface of a menu.
    const auto offen = [&] { return farbe(24, 30) != 0x00C000 && farbe(60, 24) > 0xE00000; };
    const auto zu = [&] { return farbe(24, 24) == 0x00C000; };
    enum { Enter = 28, Rechts = 106, Runter = 108 };
    Symbolprogramm programm({
        {[&] { symbol->Zeige(); }, [&] { return farbe(16, 16) == 0x00C000; }},
        {[&] { anzeige->Zeige(16, 16); }, [&] { return farbe(24, 42) > 0xE00000; }}, // the tip, below it
        {[&] { anzeige->Zeige(300, 300); }, [&] { return farbe(24, 42) < 0xE00000; }},
        {oeffne, offen},
        {[&] { EXPECT_EQ(farbe(60, 200), vorher) << "only the menu can be seen"; }, [] { return true; }},
        {[&] { anzeige->Tippe(44); }, [&] { return spur == "z" && zu(); }}, // by its letter: the key of the Z
        {oeffne, offen},
        {[&] {
             for (int taste : {Runter, Runter, Rechts})
                 anzeige->Tippe(taste);
         },
         [&] { return farbe(170, 60) > 0xE00000; }}, // the submenu
        {[&] { anzeige->Tippe(Enter); }, [&] { return spur == "zd" && zu(); }},
        {oeffne, offen},
        {[&] {
             // The press must close the menu without choosing from it: spur still reads "zd" at
             // the end.
             anzeige->Zeige(700, 500); // elsewhere
             anzeige->Knopf(1, true);
             anzeige->Knopf(1, false);
         },
         zu},
    });
    TervanApp::Starte(programm, HostArt::Windows);
    symbol->Entferne();
    EXPECT_EQ(spur, "zd");
    dispatcher->Dispose();
}

} // namespace
} // namespace Tervan::UI::Controls
