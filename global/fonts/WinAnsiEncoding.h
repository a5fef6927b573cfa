#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Tervan::Global::Fonts {

/// The characters that text in the standard fonts can have, one byte each.
struct WinAnsiEncoding {
    static std::optional<uint8_t> TryEncode(char16_t zeichen);
    static bool IsRepresentable(std::u16string_view text);
    /// The text with the nearest likeness of all that it can't have: "->" for an arrow, "?" for the rest.
    static std::u16string Substitute(std::u16string_view text);
};

} // namespace Tervan::Global::Fonts
