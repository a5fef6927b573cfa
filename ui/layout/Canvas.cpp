/*
 * Gives children their desired size at the coordinates set on them, without limiting them to the
 * panel. Arranging relies on the DesiredSize from the measuring pass, which offers unlimited room.
 */
#include "ui/layout/Canvas.h"

namespace Tervan::UI::Layout {

// Arranging again is enough after a change, because the measured size does not depend on these
// values. NaN has to pass the check, as it marks an unset side.
#define LAGE(Name)                                                                                           \
    TERVAN_DEFINIERE(                                                                                        \
        Canvas, Name##Property, .DefaultValue = Unbestimmt, .Changed = &Panel::ElternNeuAnordnen,            \
        .Validate = [](double wert) { return !std::isinf(wert); }, .Attached = true)
LAGE(Left);
LAGE(Top);
LAGE(Right);
LAGE(Bottom);

Size Canvas::MeasureOverride(Size) {
    for (UIElement& kind : Kinder<UIElement>())
        kind.Measure({Unendlich, Unendlich});
    return {};
}

Size Canvas::ArrangeOverride(Size endgueltig) {
    auto stelle = [](double anfang, double ende, double platz, double laenge) {
        // In a width of 200, a child of 50 with only Right set to 10 stands at 140.
        return !std::isnan(anfang) ? anfang : !std::isnan(ende) ? platz - ende - laenge : 0;
    };
    for (UIElement& kind : Kinder<UIElement>()) {
        const auto [breite, hoehe] = kind.DesiredSize();
        kind.Arrange({stelle(GetLeft(kind), GetRight(kind), endgueltig.Width, breite),
                      stelle(GetTop(kind), GetBottom(kind), endgueltig.Height, hoehe), breite, hoehe});
    }
    return endgueltig;
}

} // namespace Tervan::UI::Layout
