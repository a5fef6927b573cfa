#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Tervan {

/// The bytes that the text stands for; nothing if it is malformed. White space between the characters counts
/// for nothing, missing padding neither.
std::optional<std::string> VonBase64(std::u16string_view text);
/// With padding, without white space.
std::u16string NachBase64(std::span<const uint8_t> daten);

} // namespace Tervan
