#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI {

/// Higher ones run first.
enum class DispatcherPrioritaet : uint8_t { Hintergrund, Rendern, Layout, Normal, Eingabe };
TERVAN_AUFZAEHLUNG(DispatcherPrioritaet, Hintergrund, Rendern, Layout, Normal, Eingabe)

} // namespace Tervan::UI
