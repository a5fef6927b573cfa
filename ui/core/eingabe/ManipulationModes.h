#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI::Eingabe {

/// What fingers may do with an element; Maus lets the mouse do the same.
enum class ManipulationModes : uint16_t {
    None = 0,
    TranslateX = 1,
    TranslateY = 2,
    Rotate = 4,
    Scale = 8,
    TranslateInertia = 16,
    RotateInertia = 32,
    ScaleInertia = 64,
    All = 127,
    Maus = 128,
};
TERVAN_FLAGGEN(ManipulationModes, None, TranslateX, TranslateY, Rotate, Scale, TranslateInertia,
               RotateInertia, ScaleInertia, All, Maus)

} // namespace Tervan::UI::Eingabe
