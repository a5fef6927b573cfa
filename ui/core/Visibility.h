#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI {

/// Hidden and Collapsed are neither drawn nor hit; only Collapsed takes no room.
enum class Visibility : uint8_t { Visible, Hidden, Collapsed };
TERVAN_AUFZAEHLUNG(Visibility, Visible, Hidden, Collapsed)

} // namespace Tervan::UI
