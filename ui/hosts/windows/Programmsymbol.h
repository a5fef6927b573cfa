#pragma once

#include "plattform/win32/Win32.h"

namespace Tervan::UI::Hosts::Windows {

/// What taskbars show for the windows of the program.
Win32::HBITMAP Programmsymbol();

} // namespace Tervan::UI::Hosts::Windows
