#pragma once

#include "basis/objekte/Aufzaehlung.h"
#include "ui/media/Color.h"

namespace Tervan::UI::Controls {

enum class ColorComponent : uint8_t { Hue, Saturation, Value, Alpha, Red, Green, Blue };
TERVAN_AUFZAEHLUNG(ColorComponent, Hue, Saturation, Value, Alpha, Red, Green, Blue)

struct ColorChangedEventArgs {
    const Media::Color OldColor, NewColor;
};

/// Reads and writes colours part by part. A colour travels in both of its forms: black has no hue, and grey
/// has none either, but the user's choice shall not be lost on the way through them.
class Farbrechnung {
public:
    struct Farbpaar {
        Media::Color Color;
        Media::HsvColor Hsv;
        TERVAN_VERBUND(Farbpaar, Color, Hsv)
    };
    struct Grenzen {
        double Minimum, Maximum;
        TERVAN_VERBUND(Grenzen, Minimum, Maximum)
    };

    /// Between what a part can be: hues in degrees, saturation and value in percent, all others as bytes.
    static Grenzen Bereich(ColorComponent teil);
    static double Lies(Media::Color farbe, const Media::HsvColor& hsv, ColorComponent teil);
    /// What lies outside of the range is cut to it; what is no number counts as 0.
    static Farbpaar Setze(Media::Color farbe, const Media::HsvColor& hsv, ColorComponent teil, double wert);
    /// Any numbers as a colour.
    static Media::HsvColor Begrenzt(const Media::HsvColor& hsv);
    /// A colour with the hue and the saturation of the one before it, where it has none itself.
    static Media::HsvColor Mitgenommen(Media::Color neue, const Media::HsvColor& alte);

    /// Writes "#AARRGGBB" or "#RRGGBB" and answers how long that is; 0 when there is no room.
    static size_t Hex(Media::Color farbe, std::span<char16_t> ziel, bool mitAlpha);
};

} // namespace Tervan::UI::Controls
