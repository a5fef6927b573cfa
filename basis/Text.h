#pragma once

#include <string>
#include <string_view>

/// Texts are UTF-16 throughout; UTF-8 exists only at files, pipes and the display.
namespace Tervan {

/// Lone surrogates become U+FFFD.
std::string NachUtf8(std::u16string_view text);
/// Tolerant: every maximal ill-formed part becomes one U+FFFD.
std::u16string VonUtf8(std::string_view text);

} // namespace Tervan
