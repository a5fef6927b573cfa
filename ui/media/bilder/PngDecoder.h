#pragma once

#include "basis/speicher/Feld.h"

#include <cstdint>
#include <span>

namespace Tervan::UI::Media {

/// A picture of R, G, B, A bytes, not premultiplied, rows from the top without gaps.
class RgbaImage {
public:
    RgbaImage(int32_t width, int32_t height, Feld<uint8_t> rgba);

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    std::span<const uint8_t> Rgba() const { return rgba_; }

private:
    int32_t width_;
    int32_t height_;
    Feld<uint8_t> rgba_;
};

/// Still PNG pictures of every colour type and depth. Colour management, text
/// and animation are left aside, and 16-bit samples keep their high byte.
struct PngDecoder {
    static bool IsPng(std::span<const uint8_t> bytes);
    static RgbaImage Decode(std::span<const uint8_t> bytes);
};

} // namespace Tervan::UI::Media
