#pragma once

#include "basis/objekte/Wert.h"

namespace Tervan::UI::Layout {

enum class GridUnitType : uint8_t { Auto, Pixel, Star };
TERVAN_AUFZAEHLUNG(GridUnitType, Auto, Pixel, Star)

/// How long a track of a grid is: as its content wants, fixed, or a share of what the others leave.
struct GridLength {
    double Value = 1; // the length of Pixel, the weight of Star
    Layout::GridUnitType GridUnitType = Layout::GridUnitType::Auto;
    TERVAN_VERBUND(GridLength, Value, GridUnitType)

    static GridLength Auto() { return {}; }
    static GridLength Pixel(double einheiten);
    static GridLength Star(double gewicht = 1);

    bool IsAbsolute() const { return GridUnitType == Layout::GridUnitType::Pixel; }
    bool IsAuto() const { return GridUnitType == Layout::GridUnitType::Auto; }
    bool IsStar() const { return GridUnitType == Layout::GridUnitType::Star; }
    std::u16string ToString() const;
};

} // namespace Tervan::UI::Layout
