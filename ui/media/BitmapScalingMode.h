#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI::Media {

/// How a picture's pixels are read when it is drawn larger or smaller.
enum class BitmapScalingMode : uint8_t { Unspecified, NearestNeighbor, Linear, HighQuality };
TERVAN_AUFZAEHLUNG(BitmapScalingMode, Unspecified, NearestNeighbor, Linear, HighQuality)

} // namespace Tervan::UI::Media
