#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI::Controls {

struct FokusHilfe {
    /// The first element from there down that can have the focus; null when there is none, or none among the
    /// first `budget` ones.
    static UIElement* Suche(Visual& wurzel, int32_t& budget);
};

} // namespace Tervan::UI::Controls
