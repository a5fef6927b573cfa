#pragma once

#include "global/grafik/Matrix.h"
#include "ui/media/Rect.h"

namespace Tervan::UI::Media {

using Global::Grafik::Matrix;

} // namespace Tervan::UI::Media
