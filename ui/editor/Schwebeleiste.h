#pragma once

#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

/// What the small bars over a code editor look like: a box with a border around their content.
struct Schwebeleiste {
    static ControlTemplate* Vorlage();
    /// Once the template stands.
    static void SetzeInhalt(const Control& leiste, const Ref<UIElement>& inhalt);
};

} // namespace Tervan::UI::Controls
