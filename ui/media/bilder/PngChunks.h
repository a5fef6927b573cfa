#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Tervan::UI::Media {

/// What a PNG file says of its picture, with the parts of the file that hold the data.
struct PngChunks {
    int32_t Width = 0;
    int32_t Height = 0;
    int BitDepth = 0;
    int ColorType = 0;
    bool Interlaced = false;
    std::optional<std::span<const uint8_t>> Palette;
    std::optional<std::span<const uint8_t>> Transparency;
    std::vector<std::span<const uint8_t>> Idat;

    int Channels() const { return ColorType == 2 ? 3 : ColorType == 4 ? 2 : ColorType == 6 ? 4 : 1; }
    int64_t Zeilenbytes(int64_t breite) const { return (breite * Channels() * BitDepth + 7) / 8; }
};

/// Reads the file up to its end mark and refuses what no picture can be made of.
PngChunks ReadChunks(std::span<const uint8_t> bytes);

} // namespace Tervan::UI::Media
