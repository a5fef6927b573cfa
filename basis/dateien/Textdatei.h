#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace Tervan {

/// The text of a file that people write: UTF-8, or what its byte-order mark says, which is no part of the
/// text. Tolerant like VonUtf8.
std::u16string TextVon(std::span<const uint8_t> datei);

} // namespace Tervan
