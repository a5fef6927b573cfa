/*
 * Lays out the content of a window within its edges, puts the overlays over it and sends Escape
 * and the back gesture to the overlays first. New edges are split into a margin the root keeps
 * itself and a rest the content is told about. Measure and arrange work with that margin. After
 * the layout, Nachlauf may find that the focused text is hidden by the keyboard; it then changes
 * the lift of the content, and a further arrange applies it.
 */
#include "ui/core/Fensterwurzel.h"

#include "ui/core/Anwendung.h"
#include "ui/core/SichererBereich.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IEntwurf.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TexteingabeZustand.h"

namespace Tervan::UI {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::KeyEventArgs;
using Eingabe::ModifierKeys;
using Layout::SichererBereich;
using Layout::TastaturAnpassung;

namespace {

constexpr double Luft = 8; // between the caret or the focused element and the keyboard

} // namespace

// The window --------------------------------------------------------------------------------

void Fensterwurzel::Aufbau() {
    FrameworkElement::Aufbau();
    // Content without a parent that already has an input manager is the root of that manager and
    // can't be put below another root.
    if (!inhalt_->VisualParent() && EingabeVerwaltung::Von(*inhalt_))
        throw InvalidOperationException(u"Der Inhalt ist schon die Wurzel einer Eingabeverwaltung.");
    overlays_ = Neu<OverlayEbene>(); // first: what hangs in a window may ask for it
    // The constructor has only stored the content. The field is emptied and its value handed in as
    // the new child, so that the swap doesn't take it for a child that already hangs here.
    TauscheKind(inhalt_, std::exchange(inhalt_, nullptr));
    AddVisualChild(overlays_);
    // Set with the precedence of a theme, so that a direction set on the window itself can
    // prevail.
    SetValue(FlowDirectionProperty, Anwendung::WirksameFlowDirection(), Vorrang::Theme);
}

// Null if the topmost visual is something else, as in a subtree that hangs in no window.
Fensterwurzel* Fensterwurzel::Von(const Visual& v) { return Als<Fensterwurzel>(&v.Oberstes()); }

void Fensterwurzel::LoeseInhalt() {
    PruefeZugriff();
    if (!inhalt_)
        return;
    // The overlays go first, while their owners still hang in the window.
    Endlich([&] { overlays_->SchliesseAlle(); },
            [&] {
                // The field is empty before the child is removed, so whoever asks the window
                // meanwhile finds no content. The local reference keeps it alive until the end.
                const Ref<UIElement> inhalt = std::move(inhalt_);
                // The insets were worked out for this window and mean nothing outside it.
                inhalt->ClearValue(SichererBereich::EinzuegePropertyKey);
                RemoveVisualChild(inhalt.get());
            });
}

// Keys ----------------------------------------------------------------------------------------

void Fensterwurzel::RichteKlasseEin() {
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &Fensterwurzel::BeimTastendruckVorab);
    PreviewZurueckEvent.RegisterClassHandler(Klasse(), &Fensterwurzel::BeimZurueckVorab);
}

namespace {

/// Whether something is being typed in there that Escape is to take back.
bool HatEntwurf(const OverlayEintrag& eintrag, Visual* fokus) {
    bool entwurf = false;
    for (; fokus && fokus != &eintrag; fokus = fokus->VisualParent())
        if (const auto* feld = Als<Eingabe::IEntwurf>(static_cast<Objekt*>(fokus)))
            entwurf |= feld->HatEntwurf();
    // A null focus means that the climb passed the top without meeting the entry: the typing goes
    // on elsewhere and doesn't keep this overlay open.
    return entwurf && fokus;
}

/// Whether the mouse holds something in there. It doesn't go from under the hand.
bool WirdGezogen(const OverlayEintrag& eintrag) {
    const auto* eingabe = EingabeVerwaltung::Von(eintrag);
    return eingabe && eintrag.Enthaelt(eingabe->Mausfang());
}

} // namespace

void Fensterwurzel::BeimTastendruckVorab(KeyEventArgs& e) {
    if (e.Key != Key::Escape || e.Modifikatoren != ModifierKeys::None)
        return;
    const auto* oberstes = overlays_->Oberstes();
    // Closing comes last in the chain, so it happens only if nothing is being typed or dragged in
    // there. Otherwise the key travels on to the focused element.
    e.Handled = oberstes && !HatEntwurf(*oberstes, e.Source) && !WirdGezogen(*oberstes) &&
                overlays_->SchliesseOberstes();
}

// Unlike Escape, this asks neither for a draft nor for a drag.
void Fensterwurzel::BeimZurueckVorab(RoutedEventArgs& e) { e.Handled = overlays_->SchliesseOberstes(); }

// Edges ---------------------------------------------------------------------------------------

void Fensterwurzel::SetzeEinzuege(const Thickness& sicher, const Thickness& tastatur) {
    PruefeZugriff();
    const Thickness neuSicher = SichererBereich::Saubere(sicher),
                    neuTastatur = SichererBereich::Saubere(tastatur);
    // Compared after the cleaning, so that unusable numbers which come to the same edges cause no
    // layout.
    if (neuSicher == sicher_ && neuTastatur == tastatur_)
        return;
    // Also when only the bars change while the keyboard is open. A request that is still waiting
    // is kept.
    fokusZeigen_ |= neuTastatur != tastatur_ || neuTastatur.Bottom > 0;
    sicher_ = neuSicher;
    tastatur_ = neuTastatur;
    EinzuegeGeaendert();
}

void Fensterwurzel::EinzuegeGeaendert() {
    const Aufteilung teile = TeileAuf();
    // A changed margin changes the room for the content. If it is the same, as when the content is
    // shifted rather than shrunk, arranging is enough.
    if (teile.Inhalt != gemessenerRand_)
        InvalidateMeasure();
    else
        InvalidateArrange();
    if (inhalt_)
        inhalt_->SetValue(SichererBereich::EinzuegePropertyKey, teile.Rest);
}

// With bars of 24 above and 48 below and a keyboard of 300, shrinking gives a margin of 24 and 300
// and no rest. With no adjustment the margin is 24 and 48, and the content is told of the
// remaining 252 below. When shifting, the rest leaves the keyboard out, because the lift takes
// care of it.
auto Fensterwurzel::TeileAuf() const -> Aufteilung {
    if (!inhalt_)
        return {};
    const Thickness beides = SichererBereich::Groesser(sicher_, tastatur_);
    const TastaturAnpassung anpassung = Anpassung();
    Thickness rand = SichererBereich::GetRandZuRand(*inhalt_) ? Thickness() : sicher_;
    if (anpassung == TastaturAnpassung::Verkleinern)
        rand = SichererBereich::Groesser(rand, tastatur_);
    return {rand,
            SichererBereich::Abzug(anpassung == TastaturAnpassung::Verschieben ? sicher_ : beides, rand)};
}

TastaturAnpassung Fensterwurzel::Anpassung() const {
    return inhalt_ ? SichererBereich::GetTastaturAnpassung(*inhalt_) : TastaturAnpassung::Keine;
}

// Layout --------------------------------------------------------------------------------------

Size Fensterwurzel::MeasureOverride(Size verfuegbar) {
    // Remembered so that EinzuegeGeaendert can tell whether a new measure is needed.
    const Thickness rand = gemessenerRand_ = TeileAuf().Inhalt;
    overlays_->Measure(verfuegbar);
    const Ref<UIElement> inhalt = inhalt_; // may leave the window meanwhile
    if (!inhalt)
        return {};
    // Edges larger than the window leave a size of zero, not a negative one.
    inhalt->Measure({std::max(0.0, verfuegbar.Width - rand.Waagrecht()),
                     std::max(0.0, verfuegbar.Height - rand.Senkrecht())});
    return {inhalt->DesiredSize().Width + rand.Waagrecht(), inhalt->DesiredSize().Height + rand.Senkrecht()};
}

Size Fensterwurzel::ArrangeOverride(Size endgueltig) {
    const Thickness rand = TeileAuf().Inhalt;
    const bool verschiebt = Anpassung() == TastaturAnpassung::Verschieben;
    // Only lowers the lift, for instance when the keyboard shrinks or goes. It is raised in
    // ZeigeFokusJetzt alone.
    hub_ = verschiebt ? std::min(hub_, std::max(0.0, tastatur_.Bottom - rand.Bottom)) : 0;
    if (std::exchange(groesse_, endgueltig) != endgueltig && tastatur_.Bottom > 0)
        fokusZeigen_ = true;

    if (inhalt_)
        inhalt_->Arrange({rand.Left, rand.Top - hub_, std::max(0.0, endgueltig.Width - rand.Waagrecht()),
                          std::max(0.0, endgueltig.Height - rand.Senkrecht())});
    overlays_->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
    // Follows once the content and the layer have their places.
    overlays_->PlatziereAlle();
    return endgueltig;
}

void Fensterwurzel::ZeigeFokus() {
    if (tastatur_ == Thickness())
        return;
    fokusZeigen_ = true;
    // Asks for a pass even if nothing else has changed, because the request is met only in
    // Nachlauf.
    InvalidateArrange();
}

void Fensterwurzel::Nachlauf() {
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->NachLayout();
    NachLayout();
    // The request is cleared first. A lift that changes now asks for another pass, and that one
    // doesn't start the search again by itself.
    if (std::exchange(fokusZeigen_, false))
        ZeigeFokusJetzt();
}

/// Keeps the text that is being edited above the keyboard on the screen.
void Fensterwurzel::ZeigeFokusJetzt() {
    const auto* eingabe = EingabeVerwaltung::Von(*this);
    if (Anpassung() == TastaturAnpassung::Keine || tastatur_.Bottom <= 0 || !eingabe ||
        !eingabe->Texteingabe().Aktiv)
        return;
    auto* fokus = Als<FrameworkElement>(eingabe->FokusElement());
    // There is content here, because without it Anpassung gives Keine. Focus in an overlay is left
    // alone, as the lift moves only the content.
    if (!fokus || !inhalt_->Enthaelt(fokus))
        return;
    const Matrix zurWurzel = fokus->LokalZuWurzel();
    const auto vonWurzel = zurWurzel.TryInvert();
    if (!vonWurzel)
        return;

    const Rect caret = eingabe->Texteingabe().Caret;
    if (Anpassung() == TastaturAnpassung::Verkleinern) {
        const Point ecke = vonWurzel->Transform({caret.X, caret.Y});
        // First the whole element with some air, then the caret, so that the caret has the last
        // word if the element is too tall to fit.
        fokus->BringIntoView({0, -Luft, fokus->ActualWidth(), fokus->ActualHeight() + 2 * Luft});
        fokus->BringIntoView({ecke.X, ecke.Y - Luft, std::max(1.0, caret.Width), caret.Height + 2 * Luft});
        return;
    }
    const Thickness rand = TeileAuf().Inhalt;
    const double sichtbar = ActualHeight() - tastatur_.Bottom;
    // If the element fits between the upper margin and the keyboard, its lower edge counts,
    // otherwise only that of the caret.
    const bool passt = fokus->ActualHeight() <= sichtbar - rand.Top;
    const double unten =
        passt ? Transformiere({0, 0, fokus->ActualWidth(), fokus->ActualHeight()}, zurWurzel).Bottom()
              : caret.Bottom();
    // The position already contains the present lift, so hub_ is added back. In a window of 600
    // with a keyboard of 200, an element ending at 600 needs 600 + 8 + 0 - 400 = 208 and gets the
    // limit of 200.
    const double hub =
        Begrenze(unten + Luft + hub_ - sichtbar, 0.0, std::max(0.0, tastatur_.Bottom - rand.Bottom));
    // The same lift again starts no new pass, so the passes come to an end.
    if (std::isfinite(hub) && hub != hub_) {
        hub_ = hub;
        InvalidateArrange();
    }
}

} // namespace Tervan::UI
