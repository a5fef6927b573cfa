#pragma once

#include "basis/speicher/Feld.h"

#include <cstdint>
#include <span>

namespace Tervan::UI::Media {

enum class JpegColorSpace : uint8_t {
    Gray,
    Rgb,
    Cmyk, // amounts of ink, 0 is none
};

/// A picture of one, three or four bytes a pixel, rows from the top without gaps.
class DecodedImage {
public:
    DecodedImage(int32_t width, int32_t height, JpegColorSpace colorSpace, Feld<uint8_t> pixels);

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    JpegColorSpace ColorSpace() const { return colorSpace_; }
    int Components() const { return Components(colorSpace_); }
    std::span<const uint8_t> Samples() const { return samples_; }

    static constexpr int Components(JpegColorSpace farbraum) {
        return farbraum == JpegColorSpace::Gray ? 1 : farbraum == JpegColorSpace::Rgb ? 3 : 4;
    }

private:
    int32_t width_;
    int32_t height_;
    JpegColorSpace colorSpace_;
    Feld<uint8_t> samples_;
};

} // namespace Tervan::UI::Media
