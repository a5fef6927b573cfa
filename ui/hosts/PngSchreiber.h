#pragma once

#include "ui/media/raster/PixelFlaeche.h"

#include <string_view>

namespace Tervan::UI::Hosts {

/// A picture as a PNG file, for frames that somebody wants to look at.
void SchreibePng(std::u16string_view pfad, const Raster::PixelFlaeche& flaeche);

} // namespace Tervan::UI::Hosts
