#pragma once

#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

extern const Themes::Mass<double> FokuslinieDicke;

/// How thick the line is at the bottom of a field that has the focus; 0 if the theme wants none.
inline double Fokuslinie(const Control& feld) {
    return std::min(AlsLaenge(feld.TryFindResource(FokuslinieDicke).value_or(FokuslinieDicke.Wert())),
                    1000.0);
}

} // namespace Tervan::UI::Controls
