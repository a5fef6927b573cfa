#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace Tervan::Global {

/// The colours that have names. Their case does not count.
class Farbnamen {
public:
    /// As markup knows them: 0xAARRGGBB, or nothing for an unknown name.
    static std::optional<uint32_t> Versuche(std::u16string_view name);
    /// As CSS knows them, with "grey" for "gray": 0xRRGGBB.
    static std::optional<uint32_t> VersucheCss(std::u16string_view name);
    /// In the order of the alphabet.
    static std::vector<std::u16string_view> Alle();
};

/// 0xAARRGGBB of "#RGB", "#ARGB", "#RRGGBB" or "#AARRGGBB"; nothing for any other text.
std::optional<uint32_t> LiesHexfarbe(std::u16string_view text);

} // namespace Tervan::Global
