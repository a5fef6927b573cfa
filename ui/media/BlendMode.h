#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI::Media {

/// How a layer is laid over what lies below it.
enum class BlendMode : uint8_t {
    Normal,
    Multiply,
    Screen,
    Overlay,
    Darken,
    Lighten,
    ColorDodge,
    ColorBurn,
    HardLight,
    SoftLight,
    Difference,
    Exclusion,
    Hue,
    Saturation,
    Color,
    Luminosity
};
TERVAN_AUFZAEHLUNG(BlendMode, Normal, Multiply, Screen, Overlay, Darken, Lighten, ColorDodge, ColorBurn,
                   HardLight, SoftLight, Difference, Exclusion, Hue, Saturation, Color, Luminosity)

} // namespace Tervan::UI::Media
