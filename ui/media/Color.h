#pragma once

#include "basis/objekte/Wert.h"

namespace Tervan::UI::Media {

/// Straight alpha: the other channels are not multiplied by it.
struct Color {
    uint8_t A = 0, R = 0, G = 0, B = 0;
    TERVAN_VERBUND(Color, A, R, G, B)

    /// #RGB, #ARGB, #RRGGBB or #AARRGGBB. Names of colours are the markup's business.
    static std::optional<Color> TryParse(std::u16string_view text);
};

/// Alpha, saturation and value reach from 0 to 1, the hue from 0 to below 360 degrees.
struct HsvColor {
    double A = 0, H = 0, S = 0, V = 0;
    TERVAN_VERBUND(HsvColor, A, H, S, V)

    static HsvColor FromColor(Color farbe);
    Color ToColor() const;

    /// Brings any number into the range of the hue.
    static double Farbton(double grad);
    /// Brings any number into the range of the other parts.
    static double Anteil(double x);
};

} // namespace Tervan::UI::Media
