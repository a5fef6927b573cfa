#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/// The program's own files in folders that may come from elsewhere: links in there could lead to any file of
/// the user's.
namespace Tervan {

/// Whether a link stands in the place of the file, or of the folder in which it lies.
bool IstUmgeleitet(std::u16string_view pfad);
/// As ErsetzeDatei, there and nowhere else. A link in the file's place goes; in that of its folder, it is an
/// UnauthorizedAccessException.
void ErsetzeDateiHier(std::u16string_view pfad, std::span<const uint8_t> inhalt);

} // namespace Tervan
