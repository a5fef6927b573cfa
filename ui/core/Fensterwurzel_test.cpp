/*
 * Tests the root of a window through real layout passes and events, without a window of the
 * system. The fixture builds content with a centered button, and its helpers open overlays, update
 * the layout and press keys. The tests cover where overlays stand, how they depend on their
 * owners, who gets Escape, and how the content gives way to bars and keyboard. After a change of
 * size or edges a test has to call Lege before it looks at positions.
 */
#include "ui/core/Fensterwurzel.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/SichererBereich.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IEntwurf.h"
#include "ui/core/eingabe/KeyEventArgs.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

using Eingabe::Key;
using Eingabe::KeyEventArgs;
using Eingabe::ModifierKeys;
using Layout::SichererBereich;
using Layout::TastaturAnpassung;

// Asks for a fixed size whatever room there is. The base still measures the children, which would
// otherwise have no size to be arranged with.
class Flaeche : public FrameworkElement {
    TERVAN_KLASSE(Flaeche, FrameworkElement, u"Test")
public:
    Flaeche() = default;
    Flaeche(double breite, double hoehe) : groesse_{breite, hoehe} {}

private:
    Size MeasureOverride(Size verfuegbar) override {
        FrameworkElement::MeasureOverride(verfuegbar);
        return groesse_;
    }
    Size groesse_;
};

class Eintrag : public OverlayEintrag {
    TERVAN_KLASSE(Eintrag, OverlayEintrag, u"Test")
public:
    using OverlayEintrag::OverlayEintrag;
    // Lets a test run code in the middle of closing, when the owner of the entry is lost.
    std::function<void()> BeiVerlust;

private:
    void OnBesitzerVerloren() override {
        if (BeiVerlust)
            BeiVerlust();
    }
};

/// A window of 800 to 600 with a button in its content.
class FensterTest : public testing::Test {
protected:
    FensterTest() {
        knopf->SetHorizontalAlignment(HorizontalAlignment::Center);
        knopf->SetVerticalAlignment(VerticalAlignment::Center);
        inhalt->AddVisualChild(knopf);
        fenster = Neu<Fensterwurzel>(*inhalt);
        Lege();
    }
    // A function of its own because ASSERT_TRUE returns from the function it stands in, which a
    // constructor doesn't allow. A failure ends only this call, not the test.
    void Lege() { ASSERT_TRUE(LayoutManager::Aktualisiere(*fenster, {800, 600})); }
    Ref<Eintrag> Oeffne(UIElement& besitzer) {
        auto eintrag = Neu<Eintrag>(besitzer);
        eintrag->SetChild(Neu<Flaeche>(100, 50));
        fenster->Overlays().Oeffne(eintrag);
        return eintrag;
    }
    // Raises only the preview event, which is where the window listens, and tells whether someone
    // took the key.
    bool Druecke(UIElement& ziel, Key taste, ModifierKeys modifikatoren = ModifierKeys::None) {
        KeyEventArgs e(UIElement::PreviewKeyDownEvent);
        e.Key = taste;
        e.Modifikatoren = modifikatoren;
        ziel.RaiseEvent(e);
        return e.Handled;
    }
    Ref<Flaeche> inhalt = Neu<Flaeche>(), knopf = Neu<Flaeche>(100, 30);
    Ref<Fensterwurzel> fenster;
};

// Overlays ------------------------------------------------------------------------------------

TEST_F(FensterTest, EinOverlayBleibtImFensterAuchGespiegeltAmSelbenOrt) {
    // The overlay is 100 by 50 in a window of 800 by 600. A wish for 5000 down therefore ends at
    // 600 - 50 = 550, and one for -20 across at 0. Numbers that aren't finite count as 0, even
    // infinity, which doesn't end at the far edge.
    auto eintrag = Oeffne(*knopf);
    struct {
        Point Wunsch, Ort;
    } const faelle[] = {
        {{10, 20}, {10, 20}},
        {{-20, 5000}, {0, 550}},
        {{std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}, {0, 0}},
    };
    for (const auto richtung : {FlowDirection::LeftToRight, FlowDirection::RightToLeft})
        for (const auto& fall : faelle) {
            fenster->SetFlowDirection(richtung);
            eintrag->Position = fall.Wunsch;
            // The position is a field of the entry, so the test asks for the new arrange itself.
            eintrag->InvalidateArrange();
            Lege();
            // On the screen the layout of the mirrored window puts it back to where it was meant to be.
            const Rect aufSchirm = Visual::Transformiere({0, 0, 100, 50}, eintrag->Child()->LokalZuWurzel());
            EXPECT_EQ(aufSchirm, (Rect{fall.Ort.X, fall.Ort.Y, 100, 50})) << NachUtf8(WertText(fall.Wunsch));
        }
}

TEST_F(FensterTest, EinOverlayGehoertZuSeinemBesitzer) {
    // The entry hangs in the layer of the window, not below the button. Data and events must reach
    // across to the owner all the same.
    auto eintrag = Oeffne(*knopf);
    const Ref<Objekt> daten = Verpacke(5);
    knopf->SetDataContext(daten);
    auto* anzeige = static_cast<FrameworkElement*>(eintrag->Child());
    EXPECT_EQ(anzeige->DataContext(), daten.get());
    int rufe = 0;
    knopf->AddHandler(UIElement::GotFocusEvent, [&](UIElement&, RoutedEventArgs&) { rufe++; });
    RoutedEventArgs e(UIElement::GotFocusEvent);
    anzeige->RaiseEvent(e);
    // Exactly once: the event that starts in the overlay climbs on into the owner.
    EXPECT_EQ(rufe, 1);

    fenster->Overlays().Schliesse(*eintrag);
    // The link lasts only while the entry is open; opening it again restores it.
    EXPECT_EQ(anzeige->DataContext(), nullptr);
    fenster->Overlays().Oeffne(eintrag);
    EXPECT_EQ(anzeige->DataContext(), daten.get());
}

TEST_F(FensterTest, MitDemBesitzerGehenSeineOverlays) {
    // A chain: the inner overlay belongs to the child of the outer one, which belongs to the
    // button. The third belongs to the content and has to outlive the button.
    auto aussen = Oeffne(*knopf), innen = Oeffne(*aussen->Child()), anderes = Oeffne(*inhalt);
    std::string geoeffnet;
    innen->BeiVerlust = [&] {
        // When the callback runs, the button has already left the window, so it can't own a new
        // overlay.
        geoeffnet = Fehlertext([&] { Oeffne(*knopf); });
        throw FormatException(u"Beim Schließen.");
    };
    // The exception reaches whoever removed the button, yet both overlays are closed afterwards.
    EXPECT_EQ(Fehlertext([&] { inhalt->RemoveVisualChild(knopf.get()); }),
              "FormatException: Beim Schließen.");
    EXPECT_EQ(geoeffnet, "InvalidOperationException: Der Besitzer hängt nicht in diesem Fenster.");
    EXPECT_FALSE(aussen->VisualParent() || innen->VisualParent());
    EXPECT_TRUE(anderes->VisualParent());

    // Here the owner isn't the obstacle: while the layer is being emptied, it takes nothing new,
    // or the emptying might never end.
    anderes->BeiVerlust = [&] { geoeffnet = Fehlertext([&] { Oeffne(*inhalt); }); };
    fenster->LoeseInhalt();
    EXPECT_EQ(geoeffnet, "InvalidOperationException: Die Ebene wird gerade geleert.");
    EXPECT_FALSE(anderes->VisualParent() || inhalt->VisualParent());
}

TEST_F(FensterTest, DasOverlayEinesTotenFenstersLaesstSichWiederOeffnen) {
    auto eintrag = Oeffne(*knopf);
    // The entry outlives the window because the test holds it. It must not keep a parent that is
    // gone.
    fenster = nullptr;
    EXPECT_FALSE(eintrag->VisualParent());
    fenster = Neu<Fensterwurzel>(*inhalt);
    fenster->Overlays().Oeffne(eintrag);
    int anzahl = 0;
    for ([[maybe_unused]] OverlayEintrag& offen : knopf->OffeneOverlays())
        anzahl++;
    // One and not two: the button must not still list the entry from the first window.
    EXPECT_EQ(anzahl, 1);
}

TEST_F(FensterTest, HoechstensZweihundertsechsundfuenfzigOverlays) {
    auto erstes = Oeffne(*knopf);
    EXPECT_EQ(Fehlertext([&] { fenster->Overlays().Oeffne(erstes); }),
              "InvalidOperationException: Der Eintrag ist schon offen.");
    // The first one is open already, so 255 more reach the limit of 256. The failed second opening
    // above doesn't count.
    for (int i = 1; i < 256; i++)
        Oeffne(*knopf);
    EXPECT_EQ(Fehlertext([&] { Oeffne(*knopf); }),
              "InvalidOperationException: Mehr als 256 Overlays sind gleichzeitig offen.");
}

TEST_F(FensterTest, EscapeUndDruckDanebenSchliessen) {
    auto menue = Oeffne(*knopf), tipp = Oeffne(*knopf);
    // Only the menu closes on a press outside. The tip, though opened later, doesn't, and that
    // decides who gets Escape below.
    menue->SetSchliesstAusserhalb(true);
    menue->SetDurchlass(knopf.get());
    Lege();
    // A point beside everything belongs to the menu, which can so notice the press. The button, at
    // 350 to 450 across and 285 to 315 down, is let through and still gets its own.
    EXPECT_EQ(fenster->HitTest({700, 500}), menue.get());
    EXPECT_EQ(fenster->HitTest({400, 300}), knopf.get());

    // With a modifier the key is a different one and closes nothing.
    EXPECT_FALSE(Druecke(*knopf, Key::Escape, ModifierKeys::Shift));
    EXPECT_TRUE(Druecke(*knopf, Key::Escape));
    EXPECT_FALSE(menue->VisualParent());
    // Only the tip is left, so the key stays free for others.
    EXPECT_FALSE(Druecke(*knopf, Key::Escape));
    EXPECT_TRUE(tipp->VisualParent());
}

TEST_F(FensterTest, EscapeGehoertZuerstDemWasGetipptWird) {
    class Feld : public Flaeche, public Eingabe::IEntwurf {
        TERVAN_KLASSE(Feld, Flaeche, u"Test")
    public:
        bool Getippt = true;
        bool HatEntwurf() const override { return Getippt; }
    };
    auto feld = Neu<Feld>();
    auto eintrag = Oeffne(*knopf);
    eintrag->SetSchliesstAusserhalb(true);
    eintrag->SetChild(feld);
    Lege();
    // The field is asked because it lies on the way from the source of the key up to the entry.
    // While it has a draft, the window leaves the key alone, and the field could take its text
    // back.
    EXPECT_FALSE(Druecke(*feld, Key::Escape));
    EXPECT_TRUE(eintrag->VisualParent());
    feld->Getippt = false;
    EXPECT_TRUE(Druecke(*feld, Key::Escape));
    EXPECT_FALSE(eintrag->VisualParent());
}

// Layout --------------------------------------------------------------------------------------

TEST_F(FensterTest, WerNachDemLayoutNurFragtLaesstEsWieEsWar) {
    int fragen = 0;
    fenster->NachLayout += [&] {
        fragen++;
        // A question with less room than the layout gave. The answer is cut to 50 wide, but it
        // must not stay behind as the result of the layout.
        knopf->Measure({50, 50});
        EXPECT_EQ(knopf->DesiredSize(), (Size{50, 30}));
    };
    inhalt->InvalidateMeasure();
    Lege();
    // One pass only: the question in the handler doesn't start another.
    EXPECT_EQ(fragen, 1);
    EXPECT_EQ(knopf->DesiredSize(), (Size{100, 30}));
    EXPECT_EQ(knopf->Lage().Width, 100);
}

// Edges ---------------------------------------------------------------------------------------

TEST_F(FensterTest, DerInhaltWeichtDenRaendernAus) {
    auto bereich = Neu<SichererBereich>();
    // The safe area takes only the upper edge on itself and passes the others on to its child.
    bereich->SetKanten(Layout::Kanten::Oben);
    bereich->SetChild(Neu<Flaeche>());
    inhalt->AddVisualChild(bereich);
    const Thickness leisten{0, 24, 0, 48}, tastatur{0, 0, 0, 300};
    struct {
        bool RandZuRand;
        TastaturAnpassung Anpassung;
        Rect Inhalt;
        Thickness Rest;  // what the content is told
        Thickness Innen; // what the safe area passes on
    } const faelle[] = {
        {false, TastaturAnpassung::Verkleinern, {0, 24, 800, 276}, {}, {}},
        {false, TastaturAnpassung::Keine, {0, 24, 800, 528}, {0, 0, 0, 252}, {0, 0, 0, 252}},
        {false, TastaturAnpassung::Verschieben, {0, 24, 800, 528}, {}, {}},
        {true, TastaturAnpassung::Verkleinern, {0, 0, 800, 300}, {0, 24, 0, 0}, {}},
        {true, TastaturAnpassung::Keine, {0, 0, 800, 600}, {0, 24, 0, 300}, {0, 0, 0, 300}},
    };
    // Set once for all cases, so each later case must take effect through the change of the two
    // properties alone.
    fenster->SetzeEinzuege(leisten, tastatur);
    for (const auto& fall : faelle) {
        SichererBereich::SetRandZuRand(*inhalt, fall.RandZuRand);
        SichererBereich::SetTastaturAnpassung(*inhalt, fall.Anpassung);
        Lege();
        EXPECT_EQ(WertText(inhalt->Lage()), WertText(fall.Inhalt));
        EXPECT_EQ(SichererBereich::GetEinzuege(*inhalt), fall.Rest);
        EXPECT_EQ(SichererBereich::GetEinzuege(*bereich->Child()), fall.Innen);
        // The upper inset that is left moves the child of the safe area down. In the last case the
        // content starts at 0, is told of 24 above, and the child stands at 24.
        EXPECT_EQ(bereich->Child()->Lage().Y, fall.Rest.Top);
    }
    fenster->NimmSchmutzBereich();
    fenster->SetzeEinzuege(leisten, {-1, std::numeric_limits<double>::quiet_NaN(), 0, 300});
    // The negative number and the one that is none count as 0, which gives the edges already set.
    // So no layout may be pending.
    EXPECT_FALSE(fenster->IstLayoutOffen());
}

TEST_F(FensterTest, EinVerschobenerInhaltHebtDenTextUeberDieTastatur) {
    SichererBereich::SetTastaturAnpassung(*inhalt, TastaturAnpassung::Verschieben);
    knopf->SetVerticalAlignment(VerticalAlignment::Bottom);
    Lege();
    Eingabe::EingabeVerwaltung eingabe(*fenster);
    knopf->SetFocusable(true);
    ASSERT_TRUE(knopf->Focus());
    // The content is lifted only while text is being edited. The button, 30 high, fits above the
    // keyboard, so its lower edge counts here and not the caret.
    eingabe.MeldeTexteingabe(*knopf, {.Caret = {5, 5, 1, 20}});
    fenster->SetzeEinzuege({}, {0, 0, 0, 200});
    Lege();
    EXPECT_EQ(inhalt->Lage(), (Rect{0, -200, 800, 600})); // 8 more would lift the content off the keyboard
    knopf->SetMargin({0, 0, 0, 100});
    fenster->SetzeEinzuege({}, {0, 0, 0, 201});
    Lege();
    // The button now ends at 500 in the content and, with the lift of 200, at 300 in the window.
    // Above the keyboard 600 - 201 = 399 are visible, so the new lift is 300 + 8 + 200 - 399 =
    // 109.
    EXPECT_EQ(inhalt->Lage().Y, -109);
    fenster->SetzeEinzuege({}, {});
    Lege();
    // Without a keyboard the limit of the lift is 0, so arranging alone brings the content back.
    EXPECT_EQ(inhalt->Lage().Y, 0);
}

} // namespace
} // namespace Tervan::UI
