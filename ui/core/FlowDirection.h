#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI {

enum class FlowDirection : uint8_t { LeftToRight, RightToLeft, MatchParent };
TERVAN_AUFZAEHLUNG(FlowDirection, LeftToRight, RightToLeft, MatchParent)

} // namespace Tervan::UI
