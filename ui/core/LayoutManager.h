#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI {

class LayoutManager {
public:
    /// Brings the layout of a window up to date, once for each frame. False when it isn't settled after 16
    /// passes: then the next frame goes on.
    static bool Aktualisiere(UIElement& wurzel, Size groesse);
};

} // namespace Tervan::UI
