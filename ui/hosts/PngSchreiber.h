#pragma once

#include "ui/media/raster/PixelFlaeche.h"

#include <string_view>
#include <vector>

namespace Tervan::UI::Hosts {

/// A part of a picture as PNG data.
std::vector<uint8_t> PngAus(const Raster::PixelFlaeche& flaeche, const Raster::PixelRechteck& ausschnitt);
/// A picture as a PNG file, for frames that somebody wants to look at.
void SchreibePng(std::u16string_view pfad, const Raster::PixelFlaeche& flaeche);

} // namespace Tervan::UI::Hosts
