#pragma once

#include "ui/controls/listen/Selector.h"

namespace Tervan::UI::Controls {

/// The way from one header to the next, for those that show the items of a selector in a row.
struct Reiterfolge {
    /// The next one that can be selected, -1 if there is none.
    static int32_t Naechster(const Selector& reiter, int32_t start, int32_t schritt, bool umlaufen);
    /// Tab stops at one header: the selected one, or else the first that can be selected.
    static void SetzeTabHalt(const Selector& reiter);
};

} // namespace Tervan::UI::Controls
