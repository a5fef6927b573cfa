#pragma once

#include "global/grafik/Rect.h"

/// Coordinates are device-independent units; the y axis points down.
namespace Tervan::UI::Media {

using Global::Grafik::Point;
using Global::Grafik::Rect;
using Global::Grafik::Size;

} // namespace Tervan::UI::Media
