#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI {

/// Who set the value of a property. The highest level that holds one wins.
enum class Vorrang : uint8_t {
    Geerbt = 1, // kept by the tree alone
    Theme,
    Style,
    Trigger,
    Animation,
    Lokal,
};
TERVAN_AUFZAEHLUNG(Vorrang, Geerbt, Theme, Style, Trigger, Animation, Lokal)

} // namespace Tervan::UI
