#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tervan {

/// The bytes that the text stands for; nothing if it is malformed. White space between the characters counts
/// for nothing, missing padding neither.
std::optional<std::string> VonBase64(std::u16string_view text);

} // namespace Tervan
