#pragma once

#include "ui/media/BlendMode.h"
#include "ui/media/raster/Farbwert.h"

namespace Tervan::UI::Raster {

/// Blends a colour onto a pixel, as the W3C's compositing rules say.
uint32_t Mische(uint32_t pixel, const Farbwert& farbe, Media::BlendMode modus);

} // namespace Tervan::UI::Raster
