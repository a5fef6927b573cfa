/*
 * Marks pointer and tap events from inside the entry as handled, so they do not count for its
 * owner; those on the entry itself stay unhandled.
 */
#include "ui/controls/ueberlagerung/Nebeneintrag.h"

namespace Tervan::UI::Controls {

void Nebeneintrag::RichteKlasseEin() {
    auto behalte = [](const auto&... ereignisse) {
        auto nimm = [](Nebeneintrag& eintrag, RoutedEventArgs& e) { e.Handled = e.Source != &eintrag; };
        (ereignisse.RegisterClassHandler(Klasse(), nimm), ...);
    };
    behalte(PointerPressedEvent, PointerReleasedEvent, PointerWheelChangedEvent, TappedEvent,
            DoubleTappedEvent);
}

} // namespace Tervan::UI::Controls
