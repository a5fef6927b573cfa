/*
 * Lays a pane beside or over some content and moves it open and shut. A change of IsPaneOpen
 * arrives in OffenGeaendert, which asks the handlers, looks after the focus and calls Bewege. Takt
 * then advances oeffnung_ until Fertig sets the final value and reports it. Stelle carries that
 * state to the template parts, and the inner panels work out their widths during layout. Keys,
 * swipes and presses on the veil only set IsPaneOpen, so they take the same way.
 */
#include "ui/controls/ansichten/SplitView.h"

#include "ui/core/animation/Uebergang.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/Panel.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(SplitView, ContentProperty, .Coerce = &SplitView::NimmInhalt);
TERVAN_DEFINIERE(SplitView, PaneProperty, .Coerce = &SplitView::NimmInhalt);
TERVAN_DEFINIERE(SplitView, IsPaneOpenProperty, .Changed = &SplitView::OffenGeaendert);
TERVAN_DEFINIERE(SplitView, DisplayModeProperty, .Changed = &SplitView::Stelle,
                 .Validate = IstMitglied<SplitViewDisplayMode>);
TERVAN_DEFINIERE(SplitView, PanePlacementProperty, .Changed = &SplitView::Stelle,
                 .Validate = IstMitglied<SplitViewPanePlacement>);
TERVAN_DEFINIERE(SplitView, OpenPaneLengthProperty, .DefaultValue = 320, .Changed = &SplitView::Stelle,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(SplitView, CompactPaneLengthProperty, .DefaultValue = 48, .Changed = &SplitView::Stelle,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(SplitView, PaneBackgroundProperty);
TERVAN_DEFINIERE(SplitView, LightDismissOverlayBrushProperty,
                 .DefaultValue = Neu<Media::SolidColorBrush>(Media::Color{0x52, 0, 0, 0}));

void SplitView::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &SplitView::BeiTaste);
    ZurueckEvent.RegisterClassHandler(Klasse(), &SplitView::BeiZurueck);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &SplitView::BeimDruck);
    GewischtEvent.RegisterClassHandler(Klasse(), &SplitView::BeimWischen);
}

// Where everything stands -----------------------------------------------------------------

bool SplitView::LiegtDarueber() const {
    return DisplayMode() == SplitViewDisplayMode::Overlay ||
           DisplayMode() == SplitViewDisplayMode::CompactOverlay;
}

double SplitView::Geschlossen() const {
    // Relies on the order of the enum, where both compact modes come last. With the default
    // lengths a closed pane keeps 48 in these and 0 in the others.
    return DisplayMode() >= SplitViewDisplayMode::CompactOverlay ? CompactPaneLength() : 0;
}

// Lying over the content, the pane takes only its strip from it, however far it is open. Inline,
// the content follows the movement: half open with the default lengths, it gives up 160, or 48 +
// 272 / 2 = 184 with a strip.
double SplitView::Platz() const { return LiegtDarueber() ? Geschlossen() : SichtbareBreite(); }

/// Shows as much of the pane as its width has room for. Without a strip, a left pane slides in from the edge.
class SplitView::Ausschnitt final : public Layout::Panel {
    TERVAN_KLASSE(Ausschnitt, Panel, u"Tervan.UI.Controls")

public:
    // Flaeche sets this before it measures the panel. The children get this full width even when
    // less is in view, so the pane isn't squeezed while it moves.
    double Breite = 0; // of the whole pane
    bool Schiebt = false;

protected:
    Size MeasureOverride(Size verfuegbar) override {
        double hoehe = 0;
        for (UIElement& kind : Kinder<UIElement>()) {
            kind.Measure({Breite, verfuegbar.Height});
            hoehe = std::max(hoehe, kind.DesiredSize().Height);
        }
        return {0, hoehe};
    }
    Size ArrangeOverride(Size endgueltig) override {
        // The final width is the part in view. Sliding with 80 of 320 in view, the children start
        // at -240, so their right edge shows first. Otherwise they start at 0 and are uncovered
        // from their left edge.
        for (UIElement& kind : Kinder<UIElement>())
            kind.Arrange({Schiebt ? endgueltig.Width - Breite : 0, 0, Breite, endgueltig.Height});
        return endgueltig;
    }
};

/// The content, the veil over it, and the pane.
class SplitView::Flaeche final : public Layout::Panel {
    TERVAN_KLASSE(Flaeche, Panel, u"Tervan.UI.Controls")

public:
    explicit Flaeche(SplitView& besitzer) : besitzer_(&besitzer) {}

protected:
    Size MeasureOverride(Size verfuegbar) override {
        const Ref<SplitView> besitzer = besitzer_.Hole();
        // The three children are known by position: content, veil, pane, in the order
        // StandardVorlage adds them.
        if (!besitzer || Children.Count() < 3)
            return {};
        const double platz = besitzer->Platz();
        Children[0].Measure({std::max(0.0, verfuegbar.Width - platz), verfuegbar.Height});
        Children[1].Measure(verfuegbar);
        const double offen = std::min(besitzer->Offen(), verfuegbar.Width); // no wider than the view
        // Has to come before the Measure below, which hands this width on to the children.
        static_cast<Ausschnitt&>(Children[2]).Breite = offen;
        Children[2].Measure({offen, verfuegbar.Height});
        const Size inhalt = Children[0].DesiredSize();
        return {inhalt.Width + platz, std::max(inhalt.Height, Children[2].DesiredSize().Height)};
    }
    Size ArrangeOverride(Size endgueltig) override {
        const Ref<SplitView> besitzer = besitzer_.Hole();
        if (!besitzer || Children.Count() < 3)
            return endgueltig;
        const auto [breite, hoehe] = endgueltig;
        const double platz = std::min(besitzer->Platz(), breite);
        const double sichtbar = std::min(besitzer->SichtbareBreite(), breite);
        const bool links = besitzer->PanePlacement() == SplitViewPanePlacement::Left;
        Children[0].Arrange({links ? platz : 0, 0, breite - platz, hoehe});
        Children[1].Arrange({0, 0, breite, hoehe});
        Children[2].Arrange({links ? 0 : breite - sichtbar, 0, sichtbar, hoehe});
        return endgueltig;
    }

private:
    const Schwach<SplitView> besitzer_;
};

ControlTemplate* SplitView::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<SplitView>([](SplitView& view, VorlagenKontext& kontext) {
            auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<ContentPresenter>());
            kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentProperty);
            auto schleier = kontext.Teil(u"PART_Schleier", Neu<Border>());
            kontext.Binde(*schleier, Border::BackgroundProperty, LightDismissOverlayBrushProperty);

            auto seite = Neu<ContentPresenter>();
            kontext.Binde(*seite, ContentPresenter::ContentProperty, PaneProperty);
            auto bereich = kontext.Teil(u"PART_Bereich", Neu<Border>());
            kontext.Binde(*bereich, Border::BackgroundProperty, PaneBackgroundProperty);
            bereich->SetChild(seite);
            auto ausschnitt = kontext.Teil(u"PART_Ausschnitt", Neu<Ausschnitt>());
            // The pane inside is wider than this panel until it is fully open; without the clip it
            // would show outside.
            ausschnitt->SetClipToBounds(true);
            Eingabe::FocusManager::SetIsFocusScope(*ausschnitt, true);
            ausschnitt->FuegeHinzu(bereich);

            auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Flaeche>(view));
            flaeche->FuegeHinzu(inhalt);
            flaeche->FuegeHinzu(schleier);
            flaeche->FuegeHinzu(ausschnitt);
            return flaeche;
        });
    return vorlage.get();
}

// A new template gets the final state at once. Fertig isn't called, so neither PaneOpened nor
// PaneClosed is raised here.
void SplitView::OnApplyTemplate() {
    ablauf_.Beende(*this);
    oeffnung_ = IsPaneOpen() ? 1 : 0;
    Stelle();
}

void SplitView::Stelle() {
    auto* flaeche = GetTemplateChild<Flaeche>(u"PART_Flaeche");
    auto* schleier = GetTemplateChild<UIElement>(u"PART_Schleier");
    auto* ausschnitt = GetTemplateChild<Ausschnitt>(u"PART_Ausschnitt");
    if (!flaeche || !schleier || !ausschnitt)
        return;
    auto zeige = [](UIElement& teil, bool sichtbar) {
        teil.SetVisibility(sichtbar ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    };
    zeige(*schleier, LiegtDarueber() && oeffnung_ > 0);
    schleier->SetOpacity(oeffnung_);
    // At the start of opening the width may still be 0. The pane has to be visible even so,
    // because VerdeckeInhalt below may send the focus into it.
    zeige(*ausschnitt, SichtbareBreite() > 0 || IsPaneOpen());
    ausschnitt->Schiebt = Geschlossen() == 0 && PanePlacement() == SplitViewPanePlacement::Left;
    ausschnitt->InvalidateMeasure();
    VerdeckeInhalt();
}

/// Under the veil, nobody can work.
void SplitView::VerdeckeInhalt() {
    auto* inhalt = GetTemplateChild<UIElement>(u"PART_Inhalt");
    // Follows IsPaneOpen, not oeffnung_: the content is released as soon as closing begins, while
    // the veil still fades.
    const bool verdeckt = IsPaneOpen() && LiegtDarueber();
    if (!inhalt || inhalt->GetValue(Eingabe::KeyboardNavigation::VerdecktProperty) == verdeckt)
        return;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (verdeckt && eingabe && inhalt->Enthaelt(eingabe->FokusElement()))
        eingabe->SucheFokus(*GetTemplateChild<UIElement>(u"PART_Ausschnitt"));
    inhalt->SetValue(Eingabe::KeyboardNavigation::VerdecktProperty, verdeckt);
}

// Opening and closing -----------------------------------------------------------------------

void SplitView::OffenGeaendert(bool, bool neu) {
    if (unterdrueckt_)
        return;
    if (neu) {
        PaneOpening(*this);
        if (!IsPaneOpen())
            return; // a handler has closed it again
        // Has to be noted before Stelle, which may move the focus into the pane.
        const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
        fokusVorher_ = eingabe ? eingabe->FokusElement() : nullptr;
    } else {
        CancelEventArgs e;
        PaneClosing(*this, e);
        // IsPaneOpen is already false here, so a cancel sets it back. That calls this method
        // again, and unterdrueckt_ keeps the second call from raising PaneOpening or starting a
        // movement.
        if (e.Cancel) {
            unterdrueckt_ = true;
            return Endlich([&] { SetIsPaneOpen(true); }, [&] { unterdrueckt_ = false; });
        }
        if (IsPaneOpen())
            return;
        // The content is uncovered before the focus goes back, since the element to get it may lie
        // there.
        VerdeckeInhalt();
        GibFokusZurueck();
    }
    Stelle();
    Bewege(neu ? 1 : 0);
}

/// Who has worked in the pane goes on where he was before. That may be the strip that stays, too.
void SplitView::GibFokusZurueck() {
    const Ref<UIElement> vorher = std::exchange(fokusVorher_, {}).Hole();
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    auto* ausschnitt = GetTemplateChild<UIElement>(u"PART_Ausschnitt");
    if (!eingabe || !ausschnitt)
        return;
    // Without a strip the whole pane goes away, so the focus must leave it. With one, an element
    // of the pane that had the focus before gets it again, but only if the focus is still in the
    // pane.
    if (Geschlossen() == 0 || (vorher && !ausschnitt->Enthaelt(vorher.get())))
        Eingabe::FocusManager::FokusZurueck(*ausschnitt);
    else if (vorher && ausschnitt->Enthaelt(eingabe->FokusElement()))
        vorher->Focus();
}

void SplitView::Bewege(double ziel) {
    constexpr double dauer = 200; // for the whole way
    von_ = oeffnung_;
    nach_ = ziel;
    // The time shrinks with the way left: turned round at 0.25, the pane closes in 200 * 0.25 =
    // 50. Where no movement is possible, Fertig follows at once and the events still come.
    if (Ablauf::Moeglich(*this) && GetTemplateChild<Flaeche>(u"PART_Flaeche"))
        ablauf_.Beginne(*this, dauer * std::abs(nach_ - von_));
    else
        Fertig();
}

bool SplitView::Takt(int64_t zeit) {
    if (!ablauf_.Laeuft())
        return false;
    const double t = ablauf_.Anteil(*this, zeit);
    if (t >= 1) {
        Fertig();
        return ablauf_.Laeuft(); // a handler may have turned it round
    }
    oeffnung_ = von_ + (nach_ - von_) * Animation::Beschleunigungen::Abbremsend(t);
    Stelle();
    return true;
}

void SplitView::Fertig() {
    // Everything is settled before the event goes out, as its handler may start the next movement.
    // nach_ is 0 or 1, which picks the event.
    ablauf_.Beende(*this);
    oeffnung_ = nach_;
    Stelle();
    (oeffnung_ > 0 ? PaneOpened : PaneClosed)(*this);
}

bool SplitView::Schliesse() {
    // The change handler runs within this call and may undo it, so the property is read back. The
    // pane may still be moving when this returns.
    SetIsPaneOpen(false);
    return !IsPaneOpen();
}

// What the user does ------------------------------------------------------------------------

void SplitView::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Key == Eingabe::Key::Escape && e.Modifikatoren == Eingabe::ModifierKeys::None)
        BeiZurueck(e);
}

void SplitView::BeiZurueck(RoutedEventArgs& e) {
    if (IsPaneOpen() && LiegtDarueber())
        e.Handled = Schliesse();
}

void SplitView::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (e.Source == GetTemplateChild<UIElement>(u"PART_Schleier"))
        e.Handled = Schliesse();
}

void SplitView::BeimWischen(Eingabe::GewischtEventArgs& e) {
    using enum Eingabe::Wischrichtung;
    if (!LiegtDarueber() || (e.Richtung != Links && e.Richtung != Rechts))
        return;
    // In a mirrored view left and right change places: a swipe to the left then counts as one to
    // the right, to be compared with PanePlacement.
    const bool nachLinks = (e.Richtung == Links) != AufSchirmGespiegelt();
    const bool seiteLinks = PanePlacement() == SplitViewPanePlacement::Left;
    if (IsPaneOpen()) {
        if (nachLinks == seiteLinks)
            e.Handled = Schliesse();
        return;
    }
    constexpr double rand = 20;
    const double x = Eingabe::VomFensterIn(*this, e.Start).X;
    // Opening needs a start near the pane's edge. With a pane at the right of a view 1000 wide, a
    // start at 940 is 60 away: within 48 + 20 = 68 in CompactOverlay, but beyond 20 in Overlay.
    const double vomRand = seiteLinks ? x : ActualWidth() - x;
    if (nachLinks != seiteLinks && vomRand <= Geschlossen() + rand) {
        SetIsPaneOpen(true);
        e.Handled = true;
    }
}

} // namespace Tervan::UI::Controls
