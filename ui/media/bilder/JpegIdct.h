#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>

namespace Tervan::UI::Media {

/// Turns the coefficients of 8 x 8 blocks into samples: dequantization, inverse
/// cosine transform, level shift. Single precision throughout and every sum in a
/// fixed order, so that all machines see the same picture.
class JpegIdct {
public:
    /// The quantization table is in rows and columns, like the blocks.
    JpegIdct(std::span<const uint16_t, 64> tabelle, int precision);

    /// Makes 64 samples. Those of 12 bits keep their upper 8.
    void Transform(const int16_t* block, uint8_t* samples) const;

private:
    template <int N>
    void TransformMit(const int16_t* block, uint8_t* samples) const;

    std::array<float, 64> tabelle_;
    int precision_;
};

/// The integer nearest to x within the bounds, halves to the even one. The bounds lie below 2^22.
inline int32_t NaechsteGanze(float x, float unten, float oben) {
    x = x < unten ? unten : x;
    x = x > oben ? oben : x;
    // At 1.5 * 2^23 floats have no more fraction and their lowest bits count in ones. This is the one way of
    // rounding that compilers vectorize for every processor.
    constexpr float OhneBruch = 12582912.0f;
    return std::bit_cast<int32_t>(x + OhneBruch) - std::bit_cast<int32_t>(OhneBruch);
}

} // namespace Tervan::UI::Media
