#pragma once

#include <cstdint>

namespace Tervan::UI::Controls {

class ItemsControl;

/// Keys and letters pass over what is disabled or put away, as far as that is known.
struct Waehlbar {
    static bool Ist(const ItemsControl& liste, int32_t index);
    /// The first one from there on, by steps of 1 or -1, or else the last one before; -1 for none.
    static int32_t Ab(const ItemsControl& liste, int32_t index, int32_t schritt);
};

} // namespace Tervan::UI::Controls
