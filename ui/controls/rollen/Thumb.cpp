#include "ui/controls/rollen/Thumb.h"

#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Thumb, IsDraggingPropertyKey);
const RoutedEvent<ZiehArgs> Thumb::DragStartedEvent{Klasse(), u"DragStarted", RoutingStrategy::Bubble};
const RoutedEvent<ZiehArgs> Thumb::DragDeltaEvent{Klasse(), u"DragDelta", RoutingStrategy::Bubble};
const RoutedEvent<ZiehArgs> Thumb::DragCompletedEvent{Klasse(), u"DragCompleted", RoutingStrategy::Bubble};

void Thumb::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Thumb::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &Thumb::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &Thumb::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &Thumb::FangVerloren);
}

ControlTemplate* Thumb::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Thumb>([](Thumb&, VorlagenKontext& kontext) {
        auto rahmen = Neu<Border>();
        kontext.Binde(*rahmen, Border::BackgroundProperty, BackgroundProperty);
        kontext.Binde(*rahmen, Border::CornerRadiusProperty, CornerRadiusProperty);
        return rahmen;
    });
    return vorlage.get();
}

Point ZiehArgs::WegIn(const Visual& element) const {
    const Point weg = Eingabe::WegIn(element, {HorizontalChange, VerticalChange});
    return weg.IstEndlich() ? weg : Point();
}

void Thumb::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Nimm(e))
        return;
    anfang_ = e.Position;
    SetIsDragging(true);
    ZiehArgs args(DragStartedEvent);
    RaiseEvent(args);
}

void Thumb::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    const Point weg = e.Position - anfang_;
    if (!weg.IstEndlich())
        return;
    ZiehArgs args(DragDeltaEvent, weg);
    RaiseEvent(args);
}

void Thumb::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    const Point weg = e.Position - anfang_;
    Beende({std::isfinite(weg.X) ? weg.X : 0, std::isfinite(weg.Y) ? weg.Y : 0}, false);
}

void Thumb::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        CancelDrag();
}

void Thumb::CancelDrag() {
    if (zeiger_)
        Beende({}, true);
}

void Thumb::Beende(Point weg, bool abgebrochen) {
    zeiger_.Lasse();
    SetIsDragging(false);
    ZiehArgs args(DragCompletedEvent, weg, abgebrochen);
    RaiseEvent(args);
}

} // namespace Tervan::UI::Controls
