/*
 * Lets one child lie over a window at a place that the entry chooses, and decides when a press
 * beside it closes the entry. Measuring only finds the child's wish; the child gets its place in
 * PlatziereKind, which needs the entry's own actual size. A press or turn of the wheel that hits
 * the entry itself ends in OnSchliessenVerlangt, where handlers, if there are any, take the place
 * of closing at once.
 */
#include "ui/core/OverlayEintrag.h"

#include "ui/core/Anwendung.h"
#include "ui/core/OverlayEbene.h"

namespace Tervan::UI {

void OverlayEintrag::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &OverlayEintrag::BeimDruckAusserhalb);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &OverlayEintrag::BeimDruckAusserhalb);
}

void OverlayEintrag::SetChild(Ref<UIElement> kind) { TauscheKind(kind_, std::move(kind)); }

void OverlayEintrag::Uebernimm(const Ref<UIElement>& kind) {
    // A closed entry may still hold the child and has to let go before this one takes it; an open
    // entry is left as it is.
    if (auto* alter = Als<OverlayEintrag>(kind->VisualParent()); alter && !alter->VisualParent())
        alter->SetChild(nullptr);
    SetChild(kind);
}

void OverlayEintrag::SetSchliesstAusserhalb(bool wert) {
    PruefeZugriff();
    schliesstAusserhalb_ = wert;
}

// Closing ---------------------------------------------------------------------------------

void OverlayEintrag::BeimDruckAusserhalb(RoutedEventArgs& e) {
    if (e.Source != this || !schliesstAusserhalb_)
        return;
    e.Handled = true;
    OnSchliessenVerlangt();
}

void OverlayEintrag::OnSchliessenVerlangt() {
    if (SchliessenVerlangt)
        SchliessenVerlangt();
    else if (auto* ebene = Als<OverlayEbene>(VisualParent()))
        ebene->Schliesse(*this);
}

// Place -------------------------------------------------------------------------------------

Size OverlayEintrag::MeasureOverride(Size verfuegbar) {
    if (kind_)
        kind_->Measure(verfuegbar);
    return {};
}

void OverlayEintrag::PlatziereKind() {
    if (!kind_ || !VisualParent())
        return;
    Anwendung::Versuche([&] {
        const Size ebene{ActualWidth(), ActualHeight()};
        Size kind = kind_->DesiredSize();
        const Point wunsch = Platziere(ebene, kind);
        if (!kind_) // taken out meanwhile
            return;
        auto imFenster = [](double wert, double spielraum) {
            return std::isfinite(wert) ? Begrenze(wert, 0.0, std::max(0.0, spielraum)) : 0.0;
        };
        // A child 200 wide in a window of 800 that wishes for 700 gets 600; mirrored, 800 - 600 -
        // 200 puts it at 0. One larger than the window starts at 0 before mirroring.
        double x = imFenster(wunsch.X, ebene.Width - kind.Width);
        const double y = imFenster(wunsch.Y, ebene.Height - kind.Height);
        if (AufSchirmGespiegelt())
            x = ebene.Width - x - kind.Width;
        kind_->Arrange({x, y, kind.Width, kind.Height});
    });
}

bool OverlayEintrag::HitTestCore(Point lokal) { return schliesstAusserhalb_ && !ImDurchlass(lokal); }

bool OverlayEintrag::ImDurchlass(Point lokal) const {
    const UIElement* durchlass = Durchlass();
    if (!durchlass || !durchlass->VisualParent())
        return false;
    const Rect& lage = durchlass->Lage();
    // The two stand in different branches of the tree, so they are compared in the coordinates of
    // the root.
    return Transformiere({0, 0, lage.Width, lage.Height}, durchlass->LokalZuWurzel())
        .Contains(LokalZuWurzel().Transform(lokal));
}

} // namespace Tervan::UI
