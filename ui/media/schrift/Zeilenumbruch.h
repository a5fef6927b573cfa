#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Tervan::UI::Media {

/// Finds where lines may end. No dictionaries: languages that write without spaces, other than
/// Chinese, Japanese and Korean, only break where they have some.
struct Zeilenumbruch {
    /// Says for each character of a paragraph whether a line may end behind it. Fills `erlaubt` anew.
    static void Bestimme(std::u32string_view absatz, std::vector<uint8_t>& erlaubt);

    /// White space that may hang over the end of a line; no-break spaces do not count.
    static bool IstLeerraum(char32_t c) {
        return c == U' ' || c == U'\t' || c == 0x1680 || (c >= 0x2000 && c <= 0x200A && c != 0x2007) ||
               c == 0x205F || c == 0x3000;
    }
    /// Ends a paragraph.
    static constexpr bool IstHarterUmbruch(char16_t c) {
        return c == u'\n' || c == u'\r' || c == 0x2028 || c == 0x2029;
    }
};

} // namespace Tervan::UI::Media
