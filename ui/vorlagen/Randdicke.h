#pragma once

#include "ui/core/Thickness.h"
#include "ui/core/UIElement.h"

namespace Tervan::UI::Controls {

/// A border as thick as the element draws it: whole pixels look sharp.
Thickness InGanzenPixeln(const UIElement& element, Thickness rand);

} // namespace Tervan::UI::Controls
