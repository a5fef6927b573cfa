#pragma once

#include "basis/objekte/Wert.h"

namespace Tervan::UI {

/// Margins, padding, widths of borders.
struct Thickness {
    double Left = 0, Top = 0, Right = 0, Bottom = 0;
    TERVAN_VERBUND(Thickness, Left, Top, Right, Bottom)

    constexpr double Waagrecht() const { return Left + Right; }
    constexpr double Senkrecht() const { return Top + Bottom; }
    /// Negative edges are fine.
    bool IstEndlich() const {
        return std::isfinite(Left) && std::isfinite(Top) && std::isfinite(Right) && std::isfinite(Bottom);
    }
    std::u16string ToString() const;
};

} // namespace Tervan::UI
