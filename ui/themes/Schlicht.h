#pragma once

#include "ui/core/stil/Theme.h"

namespace Tervan::UI::Themes {

/// A plain light look: dark text, borders that can be seen and answer the pointer.
/// `Theme::SetzeStandard(Themes::Schlicht)` makes it that of all windows.
Theme& Schlicht();

} // namespace Tervan::UI::Themes
