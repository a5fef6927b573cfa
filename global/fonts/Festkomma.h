#pragma once

#include "basis/speicher/Bytes.h"

/// The fixed-point numbers of font files.
namespace Tervan::Global::Fonts {

/// 2.14 bits: scales, angles, normalised axis coordinates.
inline double F2Dot14(std::span<const uint8_t> daten, size_t ort) {
    return BigEndian::S16(daten, ort) / 16384.0;
}
/// 16.16 bits.
inline double Fixed(std::span<const uint8_t> daten, size_t ort) {
    return BigEndian::S32(daten, ort) / 65536.0;
}

} // namespace Tervan::Global::Fonts
