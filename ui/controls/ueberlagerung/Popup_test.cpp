/*
 * Checks where popups and flyouts stand, when they open and close, and what becomes of focus and
 * clicks meanwhile. A shared fixture puts a canvas into a window root and feeds made-up pointer
 * and key events to an input manager. The derived fixtures add a Popup or a Flyout whose event
 * handlers write words into one string, and tests compare it to prove which events came and in
 * what order. Positions are right only after a layout pass, which Ort runs itself and the press
 * helper does not.
 */
#include "ui/controls/ueberlagerung/Popup.h"

#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/layout/Canvas.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using namespace Eingabe;

Ref<Border> Kasten(double breite, double hoehe) {
    auto kasten = Neu<Border>();
    kasten->SetWidth(breite);
    kasten->SetHeight(hoehe);
    kasten->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{}));
    kasten->SetFocusable(true);
    return kasten;
}

/// A window of 400 × 300 with an element of 40 × 20 in it.
class UeberlagerungTest : public testing::Test {
protected:
    UeberlagerungTest() {
        StelleZiel({180, 140});
        flaeche->Children.Add(ziel);
    }
    void StelleZiel(Point ort) {
        Layout::Canvas::SetLeft(*ziel, ort.X);
        Layout::Canvas::SetTop(*ziel, ort.Y);
    }
    void Ordne() { LayoutManager::Aktualisiere(*fenster, {400, 300}); }
    /// Where an element stands in the window.
    Point Ort(const UIElement& element) {
        Ordne();
        const Rect r = Popup::Huelle(element);
        return {r.X, r.Y};
    }
    // The result tells whether something handled the press, which is how the tests see that an
    // open popup swallowed it. Call Ordne first when something new has to be hit.
    bool Druecke(Point ort) {
        return eingabe.Verarbeite(EingabeEreignis::Zeiger(EingabeArt::ZeigerGedrueckt, 1, ZeigerArt::Maus,
                                                          ort, ZeigerTasten::Links, ZeigerTasten::Links,
                                                          ModifierKeys::None, 0));
    }
    bool Escape() {
        return eingabe.Verarbeite(EingabeEreignis::Taste(true, Key::Escape, ModifierKeys::None, false, 0));
    }

    // Declared in the order they need each other: the window root takes the canvas, the input
    // manager takes the root. Members are built in this order, so moving one up would hand out
    // something not yet built.
    Ref<Border> ziel = Kasten(40, 20), inhalt = Kasten(100, 50);
    Ref<Layout::Canvas> flaeche = Neu<Layout::Canvas>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*flaeche);
    EingabeVerwaltung eingabe{*fenster};
    std::string spur;
};

class PopupTest : public UeberlagerungTest {
protected:
    PopupTest() {
        popup->SetChild(inhalt);
        popup->SetPlacementTarget(ziel);
        popup->Opened += [&](Popup&) { spur += "auf "; };
        popup->Closed += [&](Popup&) { spur += "zu "; };
    }
    Ref<Popup> popup = Neu<Popup>();
};

// Each row gives the target, then the child's place from left to right and from right to left.
// Bottom at {180, 140} gives 180 + 2 and 140 + 20 + 3; mirrored, the right edges line up and the
// offset counts leftwards: 220 - 2 - 100 = 118. At Y 240 the child would end at 313, beyond 300,
// so it goes above: 240 - 3 - 50 = 187.
TEST_F(PopupTest, WeichtAufDieSeiteMitPlatzAus) {
    flaeche->Children.Add(popup);
    popup->SetHorizontalOffset(2);
    popup->SetVerticalOffset(3);
    const struct {
        PlacementMode modus;
        Point ziel, erwartet, gespiegelt;
    } faelle[]{
        {PlacementMode::Bottom, {180, 140}, {182, 163}, {118, 163}},
        {PlacementMode::Bottom, {180, 240}, {182, 187}, {118, 187}},
        {PlacementMode::Top, {180, 140}, {182, 87}, {118, 87}},
        {PlacementMode::Top, {180, 40}, {182, 63}, {118, 63}},
        {PlacementMode::Right, {180, 140}, {222, 143}, {78, 143}},
        {PlacementMode::Right, {280, 140}, {178, 143}, {178, 143}},
        {PlacementMode::Left, {180, 140}, {78, 143}, {222, 143}},
        {PlacementMode::Center, {180, 140}, {152, 128}, {152, 128}},
        {PlacementMode::Absolute, {180, 140}, {2, 3}, {2, 3}},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(int(fall.modus));
        popup->SetPlacement(fall.modus);
        StelleZiel(fall.ziel);
        for (const auto richtung : {FlowDirection::LeftToRight, FlowDirection::RightToLeft}) {
            ziel->SetFlowDirection(richtung);
            popup->SetIsOpen(true);
            EXPECT_EQ(Ort(*inhalt), richtung == FlowDirection::LeftToRight ? fall.erwartet : fall.gespiegelt);
            popup->SetIsOpen(false);
        }
    }
    // Left open this time, the popup has to follow changed properties: -5 is brought back to 0 at
    // the window's edge. NaN is refused, since comparisons with it are false and couldn't bound
    // it.
    popup->SetIsOpen(true);
    popup->SetPlacement(PlacementMode::Absolute);
    popup->SetHorizontalOffset(-5);
    EXPECT_EQ(Ort(*inhalt), (Point{0, 3}));
    EXPECT_THROW(popup->SetVerticalOffset(std::nan("")), ArgumentException);
}

TEST_F(PopupTest, OeffnetSichErstImFenster) {
    popup->SetIsOpen(true);
    EXPECT_EQ(spur, "");
    flaeche->Children.Add(popup);
    Ordne();
    popup->SetIsOpen(true);
    EXPECT_EQ(spur, "auf ");
    // Leaving the window closes the popup and also sets IsOpen back, so the later SetIsOpen(false)
    // finds nothing to close.
    flaeche->Children.Remove(popup.get());
    EXPECT_EQ(spur, "auf zu ");
    EXPECT_FALSE(popup->IsOpen());
    popup->SetIsOpen(false);
    EXPECT_EQ(spur, "auf zu ");
}

TEST_F(PopupTest, GibtDenFokusZurueckDenEsHatte) {
    flaeche->Children.Add(popup);
    Ordne();
    ziel->Focus();
    popup->SetIsOpen(true);
    EXPECT_TRUE(ziel->IsFocused());
    inhalt->Focus();
    popup->SetIsOpen(false);
    EXPECT_TRUE(ziel->IsFocused());

    popup->SetIsOpen(true);
    auto anderes = Kasten(10, 10);
    flaeche->Children.Add(anderes);
    // Now the focus sits outside the popup when it closes, and closing must not pull it back to
    // the target.
    anderes->Focus();
    popup->SetIsOpen(false);
    EXPECT_TRUE(anderes->IsFocused());
}

TEST_F(PopupTest, SchliesstBeimDruckDanebenNurWennEsNichtBleibt) {
    flaeche->Children.Add(popup);
    popup->SetIsOpen(true);
    Ordne();
    EXPECT_FALSE(Druecke({5, 5}));
    EXPECT_FALSE(Escape());
    EXPECT_TRUE(popup->IsOpen());
    // Set while the popup is open, it counts at once. The press that closes is also reported as
    // handled.
    popup->SetStaysOpen(false);
    EXPECT_TRUE(Druecke({5, 5}));
    EXPECT_FALSE(popup->IsOpen());
    popup->SetIsOpen(true);
    EXPECT_TRUE(Escape());
    EXPECT_FALSE(popup->IsOpen());
}

/// What comes to light below has nothing to do with the second click.
TEST_F(PopupTest, EinDoppelklickEndetMitDemWasErSchliesst) {
    popup->SetPlacement(PlacementMode::Absolute);
    flaeche->Children.Add(popup);
    flaeche->SetBackground(ziel->Background());
    flaeche->AddHandler(UIElement::PointerPressedEvent,
                        [&](UIElement&, PointerEventArgs&) { spur += "ab "; });
    flaeche->AddHandler(UIElement::PointerReleasedEvent,
                        [&](UIElement&, PointerEventArgs&) { spur += "los "; });
    inhalt->AddHandler(UIElement::PointerReleasedEvent,
                       [&](UIElement&, PointerEventArgs&) { popup->SetIsOpen(false); });
    auto klicke = [&](Point ort, int64_t zeit) {
        using enum ZeigerTasten;
        for (const auto art : {EingabeArt::ZeigerGedrueckt, EingabeArt::ZeigerLosgelassen})
            eingabe.Verarbeite(EingabeEreignis::Zeiger(art, 1, ZeigerArt::Maus, ort,
                                                       art == EingabeArt::ZeigerGedrueckt ? Links : Keine,
                                                       Links, ModifierKeys::None, zeit));
        return std::exchange(spur, "");
    };
    auto oeffne = [&] {
        popup->SetIsOpen(true);
        Ordne();
        spur = "";
    };
    // The first click closes at 1000. The one at 1200 follows closely enough to be its second half
    // and reaches nobody; the one at 1400 gets to the canvas. After 600 ms instead of 200, the
    // second click counts on its own.
    oeffne();
    EXPECT_EQ(klicke({20, 20}, 1000), "zu ");
    EXPECT_EQ(klicke({20, 20}, 1200), "");
    EXPECT_EQ(klicke({20, 20}, 1400), "ab los ");
    oeffne();
    EXPECT_EQ(klicke({20, 20}, 5000), "zu ");
    EXPECT_EQ(klicke({20, 20}, 5600), "ab los ") << "a click of its own";
    // Here the press closes the popup and is swallowed, but its release still reaches the canvas.
    // The click 200 ms later arrives whole, unlike after a close from within.
    popup->SetStaysOpen(false);
    oeffne();
    EXPECT_EQ(klicke({300, 200}, 9000), "zu los ") << "beside it";
    EXPECT_EQ(klicke({300, 200}, 9200), "ab los ");
}

class FlyoutTest : public UeberlagerungTest {
protected:
    FlyoutTest() {
        flyout->SetContent(inhalt);
        flyout->Opening += [&](FlyoutBase&) { spur += "öffnet "; };
        flyout->Opened += [&](FlyoutBase&) { spur += "auf "; };
        flyout->Closing += [&](FlyoutBase&, CancelEventArgs& e) {
            spur += "schliesst ";
            e.Cancel = bleibt;
        };
        flyout->Closed += [&](FlyoutBase&) { spur += "zu "; };
        Ordne();
    }
    std::string Spur() { return std::exchange(spur, ""); }

    Ref<Flyout> flyout = Neu<Flyout>();
    bool bleibt = false;
};

TEST_F(FlyoutTest, BleibtZuWennSeinElementBeimOeffnenGeht) {
    StelleZiel({180, 140});
    flyout->Opening += [&](FlyoutBase&) { flaeche->Children.Remove(ziel.get()); };
    flyout->ZeigeAn(*ziel);
    EXPECT_FALSE(flyout->IsOpen());
}

TEST_F(FlyoutTest, FolgtDemTheme) {
    StelleZiel({180, 140});
    flyout->ZeigeAn(*ziel);
    // The surface around the content hangs in an overlay entry, not below the canvas. A theme set
    // on the canvas has to reach it all the same.
    const auto* karte = inhalt->Naechstes<OverlayEintrag>()->Child();
    const auto hell = static_cast<const Border*>(karte)->Background();
    flaeche->SetTheme(&Themes::Fluent::Dunkel());
    EXPECT_NE(static_cast<const Border*>(karte)->Background(), hell);
}

// The gap to the target is 4. Below {180, 140} the surface starts at 140 + 20 + 4 = 164, the
// content at 173. At Y 240 it would leave the window and goes above: 240 - 4 - 69 = 167, content
// 176. Full centres it: (400 - 118) / 2 = 141, content 150; vertically 115.5 becomes 116, content
// 125.
TEST_F(FlyoutTest, FindetEinenPlatzNebenSeinemElement) {
    // The content stands 9 inside the surface, which measures 118 × 69.
    const struct {
        FlyoutPlacementMode modus;
        Point ziel, erwartet;
    } faelle[]{
        {FlyoutPlacementMode::Auto, {180, 140}, {189, 173}},
        {FlyoutPlacementMode::Auto, {180, 240}, {189, 176}},
        {FlyoutPlacementMode::Top, {180, 20}, {189, 53}},
        {FlyoutPlacementMode::Left, {180, 140}, {67, 149}},
        {FlyoutPlacementMode::Right, {300, 140}, {187, 149}},
        {FlyoutPlacementMode::Full, {180, 140}, {150, 125}},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(int(fall.modus));
        flyout->SetPlacement(fall.modus);
        StelleZiel(fall.ziel);
        flyout->ZeigeAn(*ziel);
        EXPECT_EQ(Ort(*inhalt), fall.erwartet);
        flyout->Schliesse();
    }
    // Neither below nor above: beside it.
    ziel->SetHeight(280);
    StelleZiel({180, 10});
    flyout->SetPlacement(FlyoutPlacementMode::Auto);
    flyout->ZeigeAn(*ziel);
    EXPECT_EQ(Ort(*inhalt), (Point{233, 19}));
    // A given point counts from the window's corner, not the target's, and moves a flyout that is
    // already open.
    flyout->ZeigeAn(*ziel, Point{10, 20});
    EXPECT_EQ(Ort(*inhalt), (Point{19, 29}));
    flyout->Schliesse();
}

TEST_F(FlyoutTest, FragtVorDemSchliessenUndGibtDenFokusZurueck) {
    flyout->ZeigeAn(*ziel);
    flyout->ZeigeAn(*ziel);
    EXPECT_TRUE(inhalt->IsFocused());
    EXPECT_EQ(Spur(), "öffnet auf ");
    Ordne();
    // A refused Closing keeps the flyout open, yet the press is still swallowed. Each try asks
    // again, hence two "schliesst " before the one "zu ".
    bleibt = true;
    EXPECT_TRUE(Druecke({5, 5}));
    EXPECT_TRUE(flyout->IsOpen());
    bleibt = false;
    EXPECT_TRUE(Escape());
    EXPECT_TRUE(ziel->IsFocused());
    EXPECT_EQ(Spur(), "schliesst schliesst zu ");

    auto anderes = Neu<Border>();
    anderes->SetFocusable(true);
    flaeche->Children.Add(anderes);
    anderes->Focus();
    flyout->ZeigeAn(*ziel);
    EXPECT_TRUE(inhalt->IsFocused());
    flyout->Schliesse();
    EXPECT_TRUE(anderes->IsFocused()) << "where it came from";
    Spur();

    flyout->ZeigeAn(*ziel);
    // A target that leaves takes the flyout along without asking: no "schliesst " is logged.
    flaeche->Children.Remove(ziel.get());
    EXPECT_EQ(Spur(), "öffnet auf zu ");
    // Neither of the next two showings can succeed: first the target is outside of the window,
    // then the content is missing. Only one of them gets as far as Opening.
    flyout->ZeigeAn(*ziel);
    flaeche->Children.Add(ziel);
    flyout->SetContent(nullptr);
    flyout->ZeigeAn(*ziel);
    EXPECT_FALSE(flyout->IsOpen());
    EXPECT_EQ(Spur(), "öffnet ");
}

TEST_F(FlyoutTest, EinFehlerBeimOeffnenLaesstNichtsZurueck) {
    // In the flyout the content takes on the target's data context, so the subscriber below throws
    // in the midst of opening.
    ziel->SetDataContext(u"Daten");
    auto griff = inhalt->Abonniere(FrameworkElement::DataContextProperty,
                                   Rueckruf<>([] { throw InvalidOperationException(u"nein"); }));
    EXPECT_THROW(flyout->ZeigeAn(*ziel), InvalidOperationException);
    EXPECT_FALSE(flyout->IsOpen());
    EXPECT_FALSE(Druecke({5, 5}));
    griff->Dispose();
    flyout->ZeigeAn(*ziel);
    EXPECT_TRUE(flyout->IsOpen());
}

TEST_F(FlyoutTest, WerDenFokusVerliertDarfEsWiederZeigen) {
    bool schon = false;
    // Closing takes the focus from the content, so this handler shows the flyout again while
    // Schliesse is still running. The flag allows that once; otherwise the second Schliesse
    // couldn't close it for good.
    inhalt->AddHandler(UIElement::LostFocusEvent, [&](UIElement&, RoutedEventArgs&) {
        if (!std::exchange(schon, true))
            flyout->ZeigeAn(*ziel);
    });
    flyout->ZeigeAn(*ziel);
    flyout->Schliesse();
    EXPECT_TRUE(flyout->IsOpen());
    EXPECT_EQ(OverlayEbene::Von(*inhalt), &fenster->Overlays());
    flyout->Schliesse();
    EXPECT_FALSE(flyout->IsOpen());
    EXPECT_FALSE(inhalt->VisualParent());
}

TEST_F(FlyoutTest, MitDemFensterGehtEinsUndKeinsKommt) {
    auto erstes = Neu<Popup>(), naechstes = Neu<Popup>();
    for (const auto& popup : {erstes, naechstes}) {
        popup->SetChild(Kasten(10, 10));
        flaeche->Children.Add(popup);
    }
    // Tries to open both a popup and a flyout while the window is being emptied. The log has to
    // stay without "offen " and "öffnet ".
    erstes->Closed += [&](Popup&) {
        naechstes->SetIsOpen(true);
        flyout->ZeigeAn(*ziel);
    };
    naechstes->Opened += [&](Popup&) { spur += "offen "; };
    erstes->SetIsOpen(true);
    fenster->LoeseInhalt();
    EXPECT_EQ(Spur(), "");
    EXPECT_FALSE(erstes->IsOpen() || naechstes->IsOpen() || flyout->IsOpen());
}

TEST_F(FlyoutTest, LebtSolangeEsOffenIst) {
    flyout->ZeigeAn(*ziel);
    const Schwach<Flyout> beobachtet(flyout);
    // Only a weak reference is left here, so being open is what has to keep the flyout alive.
    flyout = nullptr;
    Ordne();
    EXPECT_TRUE(beobachtet.Hole());
    EXPECT_TRUE(Escape());
    EXPECT_FALSE(beobachtet.Hole());
    EXPECT_FALSE(inhalt->VisualParent());
}

} // namespace
} // namespace Tervan::UI::Controls
