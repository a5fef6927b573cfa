/*
 * Rounds each side of a border down to whole device pixels when the element rounds its layout.
 */
#include "ui/vorlagen/Randdicke.h"

namespace Tervan::UI::Controls {

Thickness InGanzenPixeln(const UIElement& element, Thickness rand) {
    const double skalierung = element.Skalierung();
    if (!element.UseLayoutRounding() || skalierung == 1)
        return rand;
    auto seite = [&](double dicke) {
        constexpr double Rechenfehler = 1e-9;
        // At scale 1.5 a side of 1 is 1.5 pixels and becomes 1 pixel, while 0.5 would become none
        // and so stays.
        const double pixel = std::floor(dicke * skalierung + Rechenfehler);
        return pixel >= 1 ? pixel / skalierung : dicke;
    };
    return {seite(rand.Left), seite(rand.Top), seite(rand.Right), seite(rand.Bottom)};
}

} // namespace Tervan::UI::Controls
