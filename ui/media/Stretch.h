#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI::Media {

/// How content is scaled into a box.
enum class Stretch : uint8_t { None, Fill, Uniform, UniformToFill };
TERVAN_AUFZAEHLUNG(Stretch, None, Fill, Uniform, UniformToFill)

} // namespace Tervan::UI::Media
