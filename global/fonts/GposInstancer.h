#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// Marks stand elsewhere in a bolder or wider letter.
class GposInstancer {
public:
    /// The font's `GPOS` table with all anchors where they are at these coordinates; empty when it has none.
    static std::vector<uint8_t> Instantiate(const TrueTypeFont& font, std::span<const double> koordinaten);
};

} // namespace Tervan::Global::Fonts
