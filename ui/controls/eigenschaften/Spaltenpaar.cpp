/*
 * Lays children out side by side: the first gets the name width as bounded by Erste, the next one
 * the rest. Measuring and arranging divide the width by the same steps and must stay alike. With a
 * name width of 130, a total of 150 gives 110 and 40.
 */
#include "ui/controls/eigenschaften/Spaltenpaar.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(
    Spaltenpaar, NamensbreiteProperty, .DefaultValue = 130, .Changed = &Spaltenpaar::BreiteGeaendert,
    .Validate = [](double breite) { return breite >= 0 && std::isfinite(breite); }, .Inherits = true);

Size Spaltenpaar::MeasureOverride(Size verfuegbar) {
    double platz = Erste(verfuegbar.Width), hoehe = 0, breite = 0;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure({platz, verfuegbar.Height});
        hoehe = std::max(hoehe, kind.DesiredSize().Height);
        // Without a limit the rest is infinite, so the child's own width is added and the sum
        // stays finite.
        breite += std::isfinite(platz) ? platz : kind.DesiredSize().Width;
        platz = std::max(0.0, verfuegbar.Width - breite);
    }
    return {breite, hoehe};
}

Size Spaltenpaar::ArrangeOverride(Size endgueltig) {
    double x = 0, platz = Erste(endgueltig.Width);
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Arrange({x, 0, platz, endgueltig.Height});
        x += platz;
        platz = std::max(0.0, endgueltig.Width - x);
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
