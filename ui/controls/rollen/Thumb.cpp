#include "ui/controls/rollen/Thumb.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/markup/Border.h"
#include "ui/markup/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::ZeigerTasten;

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

void Thumb::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != ZeigerTasten::Links || zeiger_)
        return;
    e.Handled = true;
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (!eingabe || !eingabe->Fange(*this, e.ZeigerId))
        return;
    zeiger_ = e.ZeigerId;
    anfang_ = e.Position;
    SetIsDragging(true);
    ZiehArgs args(DragStartedEvent);
    RaiseEvent(args);
}

void Thumb::Bewegt(Eingabe::PointerEventArgs& e) {
    if (zeiger_ != e.ZeigerId)
        return;
    e.Handled = true;
    const Point weg = e.Position - anfang_;
    if (!weg.IstEndlich())
        return;
    ZiehArgs args(DragDeltaEvent, weg);
    RaiseEvent(args);
}

void Thumb::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (zeiger_ != e.ZeigerId || e.GeaenderteTaste != ZeigerTasten::Links)
        return;
    e.Handled = true;
    const Point weg = e.Position - anfang_;
    Beende({std::isfinite(weg.X) ? weg.X : 0, std::isfinite(weg.Y) ? weg.Y : 0}, false);
}

void Thumb::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_ == e.ZeigerId)
        Beende({}, true);
}

void Thumb::CancelDrag() {
    if (zeiger_)
        Beende({}, true);
}

void Thumb::Beende(Point weg, bool abgebrochen) {
    const uint32_t zeiger = *std::exchange(zeiger_, std::nullopt);
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->GibFrei(*this, zeiger);
    SetIsDragging(false);
    ZiehArgs args(DragCompletedEvent, weg, abgebrochen);
    RaiseEvent(args);
}

} // namespace Tervan::UI::Controls
