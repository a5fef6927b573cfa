#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/RepeatButton.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using namespace Eingabe;

/// A button in the left half of a window, and what happens to it: "+" and "-" for IsPressed, "k" for a click.
template <typename T>
struct Probe {
    Probe() {
        knopf->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0}));
        knopf->SetWidth(100);
        knopf->SetHorizontalAlignment(HorizontalAlignment::Left);
        knopf->Abonniere(T::IsPressedProperty,
                         Rueckruf<>([this] { spur += knopf->IsPressed() ? '+' : '-'; }));
        knopf->AddHandler(T::ClickEvent, [this](UIElement&, RoutedEventArgs&) { spur += 'k'; });
        LayoutManager::Aktualisiere(*fenster, {200, 100});
    }
    void Zeiger(EingabeArt art, double x, ZeigerTasten taste = ZeigerTasten::Links, uint32_t id = 1) {
        const auto gehalten = art == EingabeArt::ZeigerLosgelassen ? ZeigerTasten::Keine : taste;
        eingabe.Verarbeite(EingabeEreignis::Zeiger(art, id, ZeigerArt::Maus, {x, 50}, gehalten, taste,
                                                   ModifierKeys::None, 0));
    }
    bool Taste(bool runter, Key key, ModifierKeys modifikatoren = ModifierKeys::None) {
        return eingabe.Verarbeite(EingabeEreignis::Taste(runter, key, modifikatoren, false, 0));
    }
    /// Letters for what a user does, as in the cases below.
    std::string Spiele(std::string_view handlungen) {
        double x = 50;
        for (const char c : handlungen)
            switch (c) {
            case 'd':
                Zeiger(EingabeArt::ZeigerGedrueckt, x);
                break;
            case 'r':
                Zeiger(EingabeArt::ZeigerGedrueckt, x, ZeigerTasten::Rechts);
                break;
            case '2':
                Zeiger(EingabeArt::ZeigerGedrueckt, x, ZeigerTasten::Links, 2);
                break;
            case 'o':
                Zeiger(EingabeArt::ZeigerBewegt, x = 150);
                break;
            case 'i':
                Zeiger(EingabeArt::ZeigerBewegt, x = 50);
                break;
            case 'u':
                Zeiger(EingabeArt::ZeigerLosgelassen, x);
                break;
            case 'S':
                Taste(true, Key::Space);
                break;
            case 's':
                Taste(false, Key::Space);
                break;
            case 'C':
                Taste(true, Key::Space, ModifierKeys::Control);
                break;
            case 'E':
                Taste(true, Key::Enter);
                break;
            case 'f':
                eingabe.Fokussiere(nullptr);
                break;
            }
        eingabe.Fokussiere(nullptr);
        return std::exchange(spur, "");
    }

    Ref<T> knopf = Neu<T>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*knopf);
    EingabeVerwaltung eingabe{*fenster};
    std::string spur;
};

TEST(ButtonBase, KlicktBeiDruckUndTaste) {
    Probe<Button> probe;
    auto spiele = [&](std::string_view handlungen) {
        probe.knopf->Focus();
        return probe.Spiele(handlungen);
    };
    EXPECT_EQ(spiele("du"), "+-k");
    EXPECT_EQ(spiele("dou"), "+-") << "released beside it";
    EXPECT_EQ(spiele("doiu"), "+-+-k") << "out and in again";
    EXPECT_EQ(spiele("r"), "") << "right button";
    probe.Zeiger(EingabeArt::ZeigerLosgelassen, 50, ZeigerTasten::Rechts);
    EXPECT_EQ(spiele("d2u"), "+-k") << "a second pointer";
    EXPECT_EQ(spiele("Ss"), "+-k");
    EXPECT_EQ(spiele("EE"), "kk") << "Enter held";
    EXPECT_EQ(spiele("Cs"), "") << "with a modifier";
    EXPECT_EQ(spiele("Sfs"), "+-") << "the focus leaves";
    EXPECT_EQ(spiele("df"), "+-") << "the focus leaves";
    EXPECT_EQ(spiele("udSsu"), "+k-k") << "Space while the pointer holds it";

    probe.knopf->SetClickMode(ClickMode::Press);
    EXPECT_EQ(spiele("du"), "+k-");
    EXPECT_EQ(spiele("Ss"), "+k-");
}

struct Befehl final : Befehle::ICommand {
    TERVAN_KLASSE(Befehl, Befehle::ICommand, u"Test")

public:
    void Execute(Objekt* parameter) override { letzter = parameter; }
    bool CanExecute(Objekt* parameter) const override { return darf && parameter; }
    void SetzeDarf(bool neu) {
        darf = neu;
        CanExecuteChanged();
    }
    Ref<Objekt> letzter;
    bool darf = true;
};

TEST(ButtonBase, FolgtSeinemBefehl) {
    auto befehl = Neu<Befehl>();
    {
        Probe<Button> probe;
        probe.knopf->SetCommand(Ref<Befehle::ICommand>(befehl));
        EXPECT_FALSE(probe.knopf->IsEnabled());
        const Ref<Objekt> parameter = Verpacke(7);
        probe.knopf->SetCommandParameter(parameter);
        EXPECT_TRUE(probe.knopf->IsEnabled());
        probe.Spiele("du");
        EXPECT_EQ(befehl->letzter, parameter);

        befehl->SetzeDarf(false);
        EXPECT_EQ(probe.Spiele("du"), "");
        auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*probe.knopf);
        auto* muster = dynamic_cast<Automation::Provider::IInvokeProvider*>(
            peer.GetPattern(Automation::PatternInterface::Invoke));
        ASSERT_TRUE(muster);
        EXPECT_EQ(Fehlertext([&] { muster->Invoke(); }),
                  "ElementNotEnabledException: Auslösen ist nicht möglich: Das Element ist nicht aktiv.");
        befehl->SetzeDarf(true);
        muster->Invoke();
        EXPECT_EQ(probe.spur, "k");
    }
    EXPECT_FALSE(befehl->CanExecuteChanged) << "commands outlive buttons and must not gather them";
}

TEST(Button, OeffnetSeinFlyout) {
    Probe<Button> probe;
    auto flyout = Neu<Flyout>();
    flyout->SetContent(Ref<UIElement>(Neu<Border>()));
    probe.knopf->SetFlyout(flyout);
    probe.Spiele("du");
    EXPECT_TRUE(flyout->IsOpen());
    flyout->Schliesse();
}

TEST(RepeatButton, WiederholtSichImTaktDerBilder) {
    Probe<RepeatButton> probe;
    auto takte = [&](std::initializer_list<int64_t> zeiten) {
        for (const int64_t zeit : zeiten) {
            probe.spur += ' ';
            probe.eingabe.Takt(zeit);
        }
        return std::exchange(probe.spur, "");
    };
    probe.Zeiger(EingabeArt::ZeigerGedrueckt, 50);
    EXPECT_EQ(takte({1000, 1399, 1400, 1449, 1450}), "+k   k  k");
    EXPECT_EQ(takte({2500, 2549, 2550}), " kkkk  k") << "most of a long gap is dropped";
    probe.Zeiger(EingabeArt::ZeigerBewegt, 150);
    EXPECT_EQ(takte({2600, 2700}), "-  ");
    probe.Zeiger(EingabeArt::ZeigerBewegt, 50);
    EXPECT_EQ(takte({3000, 3399, 3400}), "+   k");
    probe.knopf->SetMargin({60, 0, 0, 0}); // as beside a number that gets wider
    LayoutManager::Aktualisiere(*probe.fenster, {200, 100});
    EXPECT_EQ(takte({3450}), " k");
    probe.knopf->SetMargin({});
    probe.knopf->SetWidth(40); // as beside a thumb that comes nearer
    LayoutManager::Aktualisiere(*probe.fenster, {200, 100});
    EXPECT_EQ(takte({3500, 3550}), " - ") << "the pointer rests, but not on the button any more";
    probe.knopf->SetWidth(100);
    LayoutManager::Aktualisiere(*probe.fenster, {200, 100});
    probe.Zeiger(EingabeArt::ZeigerBewegt, 50);
    EXPECT_EQ(takte({4000}), "+ ");
    probe.knopf->AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) {
        probe.Zeiger(EingabeArt::ZeigerLosgelassen, 50);
    });
    EXPECT_EQ(takte({5000}), " k-") << "released by its own click";
}

TEST(RepeatButton, EndetMitDerTastaturDesFensters) {
    Probe<RepeatButton> probe;
    probe.knopf->Focus();
    probe.Taste(true, Key::Space);
    probe.eingabe.Takt(1000);
    EXPECT_EQ(std::exchange(probe.spur, ""), "+k");
    probe.eingabe.SetzeZurueck(); // nobody will see the release
    probe.eingabe.Takt(5000);
    EXPECT_EQ(probe.spur, "-");
}

} // namespace
} // namespace Tervan::UI::Controls
