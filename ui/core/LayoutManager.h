#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI {

class LayoutManager {
public:
    /// Brings the layout of a window up to date, once for each frame. False when it isn't settled after 16
    /// passes: then the next frame goes on.
    static bool Aktualisiere(UIElement& wurzel, Size groesse);

private:
    /// Runs what follows a layout. Who only asks an element there how large it would like to be leaves it as
    /// it was, without another layout.
    static void LaufeNach(const std::function<void()>& schritt);
};

} // namespace Tervan::UI
