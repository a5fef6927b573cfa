/*
 * Shows a child on the overlay layer of the window while the popup itself takes no room in its
 * parent. Setting IsOpen leads to Zeige or Verberge, which put one lasting entry on the layer or
 * take it off. The layer measures and places that entry, and the entry asks the popup back for
 * height and position. The static Platz and Hoechsthoehe do the arithmetic from plain values;
 * changes of place while open merely arrange the entry again.
 */
#include "ui/controls/ueberlagerung/Popup.h"

#include "ui/controls/ueberlagerung/Nachbarplaetze.h"
#include "ui/controls/ueberlagerung/Nebeneintrag.h"
#include "ui/core/Anwendung.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Popup, IsOpenProperty, .Changed = &Popup::IsOpenGeaendert);
TERVAN_DEFINIERE(Popup, PlacementProperty, .Changed = &Popup::OrtGeaendert,
                 .Validate = IstMitglied<PlacementMode>);
TERVAN_DEFINIERE(Popup, PlacementTargetProperty, .Changed = &Popup::OrtGeaendert);
TERVAN_DEFINIERE(Popup, HorizontalOffsetProperty, .Changed = &Popup::OrtGeaendert, .Validate = IstEndlich);
TERVAN_DEFINIERE(Popup, VerticalOffsetProperty, .Changed = &Popup::OrtGeaendert, .Validate = IstEndlich);
TERVAN_DEFINIERE(Popup, StaysOpenProperty, .DefaultValue = true, .Changed = &Popup::StaysOpenGeaendert);

/// Carries the child on the layer of the window.
class Popup::PopupEintrag final : public Nebeneintrag {
    TERVAN_KLASSE(PopupEintrag, Nebeneintrag, u"Tervan.UI.Controls")

public:
    using Nebeneintrag::Nebeneintrag;

protected:
    Size MeasureOverride(Size ebene) override { return Nebeneintrag::MeasureOverride(Raum(ebene)); }
    Point Platziere(Size ebene, Size& kind) override {
        if (const Ref<UIElement> inhalt = Child(); Halter().Schrumpft) {
            inhalt->Measure(Raum(ebene)); // since the measure, the target may have moved
            kind = inhalt->DesiredSize();
        }
        return Halter().Lage(ebene, kind);
    }
    void OnSchliessenVerlangt() override { Halter().SetIsOpen(false); }
    void OnBesitzerVerloren() override { Halter().SetIsOpen(false); }

private:
    // The cast holds because Aufbau creates the entry with a popup as its owner; it needs that
    // owner to be alive.
    Popup& Halter() const { return static_cast<Popup&>(*Besitzer()); }
    Size Raum(Size ebene) const {
        const double hoehe = Halter().Schrumpft ? Halter().Hoechsthoehe(ebene) : ebene.Height;
        // A negative offset can make the computed height larger than the layer, hence the limit.
        return {ebene.Width, std::min(ebene.Height, hoehe)};
    }
};

void Popup::Aufbau() {
    // The entry holds the child even while closed, so it must exist before Child, SetChild or
    // StaysOpen are used.
    eintrag_ = Neu<PopupEintrag>(*this);
    FrameworkElement::Aufbau();
}

UIElement* Popup::Child() const { return eintrag_->Child(); }
void Popup::SetChild(Ref<UIElement> kind) { eintrag_->SetChild(std::move(kind)); }

void Popup::SetDurchlass(UIElement* element) { eintrag_->SetDurchlass(element); }

void Popup::StaysOpenGeaendert() { eintrag_->SetSchliesstAusserhalb(!StaysOpen()); }

// Opening and closing ---------------------------------------------------------------------

void Popup::IsOpenGeaendert(bool, bool neu) { neu ? Zeige() : Verberge(); }

Size Popup::MeasureOverride(Size) {
    // Catches up on an opening that came before the popup had a layer, for which Zeige asked for
    // this measure. If it already shows, Zeige returns at once.
    if (IsOpen())
        Zeige();
    return {};
}

void Popup::Zeige() {
    if (eintrag_->VisualParent())
        return;
    OverlayEbene* ebene = OverlayEbene::Von(*this);
    if (!ebene)
        return InvalidateMeasure(); // opens with the first layout in a window
    // The entry is not on the layer yet, so resetting IsOpen raises neither Opened nor Closed.
    if (!OverlayEbene::FuerNeues(*this))
        return SetIsOpen(false);
    try {
        ebene->Oeffne(eintrag_);
    } catch (...) {
        // Goes through Verberge, which takes the entry off again if it reached the layer before
        // the failure.
        SetIsOpen(false);
        if (!Anwendung::MeldeAusnahme(std::current_exception()))
            throw;
        return;
    }
    Opened(*this);
}

void Popup::Verberge() {
    auto* ebene = Als<OverlayEbene>(eintrag_->VisualParent());
    if (!ebene)
        return;
    SignalArgs::Bereich bereich;
    ebene->Schliesse(*eintrag_);
    Closed(*this);
}

// Place -------------------------------------------------------------------------------------

void Popup::OrtGeaendert() {
    if (eintrag_->VisualParent())
        eintrag_->InvalidateArrange();
}

Rect Popup::Huelle(const UIElement& element) {
    const Rect& lage = element.Lage();
    return Transformiere({0, 0, lage.Width, lage.Height}, element.LokalZuWurzel());
}

void Popup::SetAusschnitt(const Rect& ausschnitt) {
    // The first rectangle always counts as a change, since an empty optional differs from any
    // value.
    if (std::exchange(ausschnitt_, ausschnitt) != ausschnitt)
        OrtGeaendert();
}

// A living PlacementTarget comes first, then the visual parent, and the popup itself as the last
// resort.
const UIElement& Popup::Ziel() const {
    const Ref<UIElement> gesetzt = PlacementTarget().Hole();
    const auto* eltern = Als<UIElement>(VisualParent());
    return gesetzt ? *gesetzt : eltern ? *eltern : *this;
}

Rect Popup::Zielort() const {
    // The cutout is in the target's own coordinates, so it moves along with the target.
    return ausschnitt_ ? Transformiere(*ausschnitt_, Ziel().LokalZuWurzel()) : Huelle(Ziel());
}

Point Popup::Lage(Size ebene, Size& kind) const {
    const auto* gerichtet = Als<FrameworkElement>(&Ziel());
    const bool linkslaeufig =
        (gerichtet ? gerichtet : this)->FlowDirection() == UI::FlowDirection::RightToLeft;
    // Must precede the placing: above the target, the top edge is computed from this height, and
    // too large a value would leave a gap.
    if (Schrumpft)
        kind.Height = std::min(kind.Height, Hoechsthoehe(ebene));
    return Platz(Placement(), Zielort(), {HorizontalOffset(), VerticalOffset()}, linkslaeufig, ebene, kind);
}

double Popup::Hoechsthoehe() const {
    const auto* ebene = OverlayEbene::Von(*this);
    return ebene ? Hoechsthoehe({ebene->Lage().Width, ebene->Lage().Height}) : Unendlich;
}

double Popup::Hoechsthoehe(Size ebene) const {
    return Hoechsthoehe(Placement(), Zielort(), VerticalOffset(), ebene);
}

// Takes the larger of the spaces above and below. In a layer 600 high, a target from 400 to 430
// with a distance of 4 gives max(170, 400) - 4 = 396. A target from 40 to 580 leaves just 36,
// under the minimum, so the full 600 is returned, as for other modes.
double Popup::Hoechsthoehe(PlacementMode modus, const Rect& ziel, double abstand, Size ebene) {
    constexpr double mindestens = 60; // with less, it rather covers the target
    const double platz = std::max(ebene.Height - ziel.Bottom(), ziel.Y) - abstand;
    const bool darueberOderDarunter = modus == PlacementMode::Bottom || modus == PlacementMode::Top;
    return darueberOderDarunter && platz >= mindestens ? platz : ebene.Height;
}

Point Popup::Platz(PlacementMode modus, const Rect& ziel, Point versatz, bool linkslaeufig, Size ebene,
                   Size kind) {
    const auto [dx, dy] = versatz;
    const Nachbarplaetze plaetze(ziel, kind, ebene, dx, dy);
    // From right to left, the right edges are aligned and the offset points inward. A target from
    // X 300 to 400, a child 250 wide and an offset of 10 give 310 from left to right, but 400 -
    // 250 - 10 = 140 from right to left.
    const double buendig = linkslaeufig ? ziel.Right() - kind.Width - dx : ziel.X + dx;
    switch (modus) {
    case PlacementMode::Bottom:
        return {buendig, plaetze.UntenOderOben()};
    case PlacementMode::Top:
        return {buendig, plaetze.ObenOderUnten()};
    case PlacementMode::Right:
        // Right and Left swap their preferred side when the text runs from right to left.
        return {linkslaeufig ? plaetze.LinksOderRechts() : plaetze.RechtsOderLinks(), ziel.Y + dy};
    case PlacementMode::Left:
        return {linkslaeufig ? plaetze.RechtsOderLinks() : plaetze.LinksOderRechts(), ziel.Y + dy};
    case PlacementMode::Center:
        return {ziel.X + (ziel.Width - kind.Width) * 0.5 + dx,
                ziel.Y + (ziel.Height - kind.Height) * 0.5 + dy};
    default:
        // Other modes ignore the target and take the offset as the position on the layer.
        return versatz;
    }
}

} // namespace Tervan::UI::Controls
