#include "ui/core/UIElement.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

class Element : public FrameworkElement {
    TERVAN_KLASSE(Element, FrameworkElement, u"Test")

public:
    void Erlaube(bool an) {
        erlaubt_ = an;
        AktualisiereIsEnabled();
    }
    void Tausche(Ref<UIElement> kind) { TauscheKind(Kind, std::move(kind)); }

    std::function<Size(Size)> Miss = [](Size) { return Size{10, 10}; };
    Ref<UIElement> Kind;
    int Gemessen = 0;

private:
    Size MeasureOverride(Size verfuegbar) override {
        Gemessen++;
        FrameworkElement::MeasureOverride(verfuegbar);
        return Miss(verfuegbar);
    }
    bool IsEnabledCore() const override { return erlaubt_; }
    bool erlaubt_ = true;
};

// Layout --------------------------------------------------------------------------------------

TEST(Layout, ReinUndUnveraendertWirdNichtsGetan) {
    auto element = Neu<Element>();
    Size gefragt;
    element->Miss = [&](Size verfuegbar) {
        gefragt = verfuegbar;
        return Size{Unbestimmt, Unendlich};
    };
    element->Measure({-5, Unbestimmt});
    EXPECT_EQ(gefragt, Size());
    element->Measure({Unbestimmt, 0}); // the same constraint
    EXPECT_EQ(element->Gemessen, 1);
    EXPECT_EQ(element->DesiredSize(), Size());
    element->Measure({Unendlich, Unendlich});
    EXPECT_EQ(gefragt, (Size{Unendlich, Unendlich}));
    element->InvalidateMeasure();
    element->Arrange({0, 0, 30, 30}); // measures with what it was last asked
    EXPECT_EQ(element->Gemessen, 3);
    EXPECT_EQ(gefragt, (Size{Unendlich, Unendlich}));
}

TEST(Layout, WerMitWenigAuskommtWirdNichtNeuGemessen) {
    class Text : public FrameworkElement {
        TERVAN_KLASSE(Text, FrameworkElement, u"Test")
    public:
        int Gemessen = 0;

    private:
        Size MeasureOverride(Size verfuegbar) override {
            Gemessen++;
            return Genuegt({std::min(40.0, verfuegbar.Width), 20}, verfuegbar.Width >= 40);
        }
        const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    };
    auto rahmen = Neu<FrameworkElement>();
    auto text = Neu<Text>();
    rahmen->AddVisualChild(text);
    rahmen->SetMargin({5, 5, 5, 5});
    auto miss = [&](Size platz) {
        rahmen->Measure(platz);
        return rahmen->DesiredSize();
    };
    const Size ganz{50, 30};
    EXPECT_EQ(miss({100, 100}), ganz);
    EXPECT_EQ(miss({Unendlich, 30}), ganz);
    EXPECT_EQ(text->Gemessen, 1);
    EXPECT_EQ(miss({45, 100}), (Size{45, 30}));
    EXPECT_EQ(miss({60, 100}), ganz);
    EXPECT_EQ(text->Gemessen, 3);
    rahmen->Arrange({0, 0, 45, 30}); // lays out the text for less
    EXPECT_EQ(miss({70, 100}), ganz);
    EXPECT_EQ(text->Gemessen, 5);

    // Who calls the base may look at the room, also where both have the same answer.
    auto ausWenigem = Neu<Element>();
    ausWenigem->Miss = [](Size verfuegbar) { return Size{verfuegbar.Width > 100 ? 50.0 : 0.0, 0}; };
    for (double breite : {100, 200}) {
        ausWenigem->Measure({breite, 100});
        EXPECT_EQ(ausWenigem->DesiredSize().Width, breite > 100 ? 50 : 0);
    }
}

TEST(Layout, WerWenigerBekommtFragtNichtOhneEnde) {
    auto rahmen = Neu<Element>(), leiste = Neu<Element>(), inhalt = Neu<Element>();
    rahmen->SetHorizontalAlignment(HorizontalAlignment::Left);
    rahmen->AddVisualChild(leiste);
    leiste->AddVisualChild(inhalt);
    Size zuletzt;
    leiste->Miss = [&](Size verfuegbar) {
        if (std::exchange(zuletzt, verfuegbar) != verfuegbar)
            inhalt->InvalidateMeasure(); // which shows as much as there is room for
        return Size{50, 10};
    };
    EXPECT_TRUE(LayoutManager::Aktualisiere(*rahmen, {100, 10}));
    EXPECT_EQ(zuletzt, (Size{10, 10}));
}

/// A list shows as many rows as there is room for; whoever compares sizes must not see one change that
/// didn't.
TEST(Layout, RechnetMitDemPlatzDenEsGibt) {
    auto rahmen = Neu<Element>(), liste = Neu<Element>();
    rahmen->SetSkalierung(1.25);
    rahmen->AddVisualChild(liste);
    Size zuletzt;
    liste->Miss = [&](Size verfuegbar) { return zuletzt = verfuegbar; };
    rahmen->Measure({100, 50.3});
    rahmen->Arrange({0, 0, 100, 60.7});
    EXPECT_EQ(zuletzt, (Size{100, 60.7}));
    EXPECT_EQ(liste->ActualHeight(), 60.7);
    EXPECT_DOUBLE_EQ(liste->Kasten().Height, 76 / 1.25);
}

TEST(Layout, WerNurFragtVerschiebtNichts) {
    auto wurzel = Neu<Element>(), text = Neu<Element>();
    wurzel->AddVisualChild(text);
    Size zuletzt;
    text->Miss = [&](Size verfuegbar) { return zuletzt = verfuegbar; };
    ASSERT_TRUE(LayoutManager::Aktualisiere(*wurzel, {100, 50}));
    text->Measure({1000, 10});
    EXPECT_EQ(text->DesiredSize(), (Size{1000, 10}));
    ASSERT_TRUE(LayoutManager::Aktualisiere(*wurzel, {100, 50}));
    EXPECT_EQ(zuletzt, (Size{100, 50}));
}

TEST(Layout, EinBildJeAenderung) {
    auto wurzel = Neu<Element>(), mitte = Neu<Element>(), blatt = Neu<Element>();
    wurzel->AddVisualChild(mitte);
    mitte->AddVisualChild(blatt);
    ASSERT_TRUE(LayoutManager::Aktualisiere(*wurzel, {100, 100}));
    wurzel->NimmSchmutzBereich();
    int bilder = 0;
    wurzel->BildAngefordert += [&] { bilder++; };
    blatt->InvalidateMeasure();
    blatt->InvalidateMeasure();
    mitte->InvalidateArrange();
    EXPECT_EQ(bilder, 1);
    EXPECT_TRUE(wurzel->IstLayoutOffen());
    ASSERT_TRUE(LayoutManager::Aktualisiere(*wurzel, {100, 100}));
    blatt->SetVisibility(Visibility::Hidden);
    EXPECT_FALSE(wurzel->IstLayoutOffen()); // it keeps its room
    EXPECT_EQ(bilder, 2);
    blatt->InvalidateVisual();
    EXPECT_EQ(bilder, 2);
}

TEST(Layout, WasNieZurRuheKommtEndetNachSechzehnDurchgaengen) {
    auto element = Neu<Element>();
    element->Miss = [&](Size) {
        element->InvalidateMeasure();
        return Size{};
    };
    // Marks made while measuring are cleared with it; an arrange that wants another measure goes on for ever.
    EXPECT_TRUE(LayoutManager::Aktualisiere(*element, {100, 100}));
    element->Angeordnet += [&] { element->InvalidateMeasure(); };
    const int vorher = element->Gemessen;
    element->InvalidateMeasure();
    EXPECT_FALSE(LayoutManager::Aktualisiere(*element, {100, 100}));
    EXPECT_EQ(element->Gemessen - vorher, 16);
}

TEST(Layout, KantenLiegenAufGeraetepixeln) {
    auto element = Neu<Element>();
    element->SetSkalierung(1.5);
    EXPECT_EQ(element->Runde({0.3, 0, 10.2, 5}), (Rect{0, 0, 16 / 1.5, 8 / 1.5}));
    element->SetUseLayoutRounding(false);
    EXPECT_EQ(element->Runde({0.3, 0, 10.2, 5}), (Rect{0.3, 0, 10.2, 5}));
    EXPECT_EQ(UIElement::AufPixel(0.5, 1), 1);
    EXPECT_EQ(UIElement::AufPixel(-0.5, 1), -1);
    EXPECT_EQ(UIElement::AufPixel(0.7, 0), 0.7);
    for (auto [gesetzt, gilt] : {std::pair(0.0, 1.0), {0.1, 0.25}, {100.0, 16.0}, {Unbestimmt, 1.0}}) {
        element->SetSkalierung(gesetzt);
        EXPECT_EQ(element->Skalierung(), gilt);
    }
}

// State ---------------------------------------------------------------------------------------

TEST(Elementzustand, NurAktivWasAuchDarueberAktivIst) {
    auto feld = Neu<Element>(), knopf = Neu<Element>();
    feld->AddVisualChild(knopf);
    feld->SetIsEnabled(false);
    knopf->SetIsEnabled(true);
    EXPECT_FALSE(knopf->IsEnabled());
    feld->SetIsEnabled(true);
    EXPECT_TRUE(knopf->IsEnabled());
    knopf->Erlaube(false);
    EXPECT_FALSE(knopf->IsEnabled());
    knopf->ClearValue(UIElement::IsEnabledProperty);
    EXPECT_FALSE(knopf->IsEnabled());
    knopf->Erlaube(true);
    EXPECT_TRUE(knopf->IsEnabled());
}

// Whatever takes an element out of play takes the focus from it.
TEST(Elementzustand, WasNichtMitspieltHatKeinenFokus) {
    auto feld = Neu<Element>(), gruppe = Neu<Element>(), knopf = Neu<Element>();
    feld->AddVisualChild(gruppe);
    gruppe->AddVisualChild(knopf);
    Eingabe::EingabeVerwaltung eingabe(*feld);
    feld->SetFocusable(true);
    const std::function<void()> faelle[] = {
        [&] { gruppe->SetIsEnabled(false); },
        [&] { gruppe->SetVisibility(Visibility::Hidden); },
        [&] { knopf->SetFocusable(false); },
        [&] { feld->RemoveVisualChild(gruppe.get()); },
    };
    for (const auto& nimm : faelle) {
        gruppe->SetIsEnabled(true);
        gruppe->SetVisibility(Visibility::Visible);
        knopf->SetFocusable(true);
        ASSERT_TRUE(knopf->Focus());
        nimm();
        EXPECT_EQ(eingabe.FokusElement(), feld.get());
        EXPECT_FALSE(knopf->IsFocused() || knopf->Focus());
    }
}

TEST(Elementzustand, EinGetauschtesKindHaengtAuchWennEsDabeiScheitert) {
    auto halter = Neu<Element>(), erstes = Neu<Element>(), zweites = Neu<Element>(), fremdes = Neu<Element>();
    halter->AddVisualChild(Neu<Element>());
    halter->Tausche(erstes);
    halter->InsertVisualChild(0, Neu<Element>());
    Ref<Griff> stoerer =
        zweites->Abonniere(FrameworkElement::DataContextProperty, [] { throw FormatException(u"Nein."); });
    halter->SetDataContext(Verpacke(1));
    EXPECT_EQ(Fehlertext([&] { halter->Tausche(zweites); }), "FormatException: Nein.");
    stoerer->Dispose();
    EXPECT_EQ(halter->Kind, zweites);
    EXPECT_EQ(&halter->GetVisualChild(1), zweites.get());
    EXPECT_FALSE(erstes->VisualParent());

    auto anderswo = Neu<Element>();
    anderswo->AddVisualChild(fremdes);
    EXPECT_EQ(Fehlertext([&] { halter->Tausche(fremdes); }),
              "InvalidOperationException: Das Visual hat schon einen Elternteil; zuerst dort entfernen.");
    EXPECT_EQ(halter->Kind, zweites);
    halter->Tausche(nullptr);
    EXPECT_EQ(halter->VisualChildrenCount(), 2u);
}

// Accessibility ---------------------------------------------------------------------------------

using namespace Automation;
using Peers::AutomationPeer;
using Peers::UIElementAutomationPeer;

TEST(Automation, EinElementSprichtDurchSeineDaten) {
    auto element = Neu<Element>();
    AutomationPeer& peer = UIElementAutomationPeer::CreatePeerForElement(*element);
    EXPECT_EQ(&UIElementAutomationPeer::CreatePeerForElement(*element), &peer);
    element->Automation().SetName(u"Suchen");
    element->Automation().SetAktionen(AutomationAktionen::Umschalten | AutomationAktionen::AufZuklappen);
    element->Automation().SetZustand(AutomationZustand::Angekreuzt | AutomationZustand::Fokussiert);
    EXPECT_EQ(peer.GetName(), u"Suchen");
    EXPECT_EQ(peer.GetZustand(), AutomationZustand::Angekreuzt | AutomationZustand::Aktiv);
    EXPECT_EQ(peer.GetPattern(PatternInterface::Toggle), nullptr); // nobody carries it out

    std::vector<AutomationAktionen> taten;
    element->Automation().Aktionshandler = [&](AutomationAktionen tat) { taten.push_back(tat); };
    EXPECT_EQ(peer.GetPattern(PatternInterface::Invoke), nullptr);
    auto* schalter = Als<Provider::IToggleProvider>(peer.GetPattern(PatternInterface::Toggle));
    auto* klappe = Als<Provider::IExpandCollapseProvider>(peer.GetPattern(PatternInterface::ExpandCollapse));
    schalter->Toggle();
    klappe->Collapse(); // it is
    EXPECT_EQ(taten, std::vector{AutomationAktionen::Umschalten});
    element->SetIsEnabled(false);
    EXPECT_EQ(Fehlertext([&] { klappe->Expand(); }),
              "ElementNotEnabledException: Aufklappen ist nicht möglich: Das Element ist nicht aktiv.");
    element->SetIsEnabled(true);
    element->Automation().SetAktionen(AutomationAktionen::Keine);
    EXPECT_EQ(Fehlertext([&] { schalter->Toggle(); }),
              "InvalidOperationException: Das Element bietet diese Aktion nicht mehr an.");

    Ref<AutomationPeer> ueberlebt(&peer);
    element = nullptr;
    EXPECT_EQ(Fehlertext([&] { ueberlebt->GetName(); }),
              "InvalidOperationException: Das Element gibt es nicht mehr.");
}

class Zuhoerer : public IAutomationsBeobachter {
public:
    void Geaendert(const Visual&, Anlass) override { Aenderungen++; }
    void NimmMeldung(UIElement&, std::u16string_view text, AutomationLiveSetting) override {
        Gehoert += text;
    }
    int Aenderungen = 0;
    std::u16string Gehoert;
};

TEST(Automation, NurWerZuhoertErfaehrtEtwas) {
    auto element = Neu<Element>();
    auto fenster = Neu<Fensterwurzel>(*element);
    Zuhoerer zuhoerer;
    int rufe = 0;
    element->Automation().Geaendert += [&](AutomationDaten&) { rufe++; };
    fenster->Beobachter = &zuhoerer;
    element->Automation().SetName(u"a");
    EXPECT_EQ(zuhoerer.Aenderungen, 0);

    AutomationBeobachtung::Zaehle(1);
    element->Automation().SetName(u"a");
    element->Automation().SetName(u"b");
    element->SetIsEnabled(false);
    element->Automation().Melde(u"Fertig.", AutomationLiveSetting::Off);
    element->Automation().Melde(u"Fehler.", AutomationLiveSetting::Assertive);
    AutomationBeobachtung::Zaehle(-1);
    EXPECT_EQ(zuhoerer.Aenderungen, 2);
    EXPECT_EQ(zuhoerer.Gehoert, u"Fehler.");
    EXPECT_EQ(rufe, 2);
    fenster->Beobachter = nullptr;
}

} // namespace
} // namespace Tervan::UI
