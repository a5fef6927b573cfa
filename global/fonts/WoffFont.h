#pragma once

#include "basis/speicher/Bytes.h"

namespace Tervan::Global::Fonts {

/// WOFF 1.0, a font whose tables are packed one by one.
class WoffFont {
public:
    static bool IsWoff(std::span<const uint8_t> daten);
    /// The plain font file. Damaged data raise an InvalidDataException.
    static Bytes Unpack(std::span<const uint8_t> daten);
};

/// WOFF2, a font packed as a whole, some of its tables in a form that packs better.
/// Collections are not read.
class Woff2Font {
public:
    static bool IsWoff2(std::span<const uint8_t> daten);
    static Bytes Unpack(std::span<const uint8_t> daten);
};

} // namespace Tervan::Global::Fonts
