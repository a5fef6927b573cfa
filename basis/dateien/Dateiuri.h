#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Files as protocols name them: "file:///home/ich/a%20b.txt".
namespace Tervan::Dateiuri {

/// The path of a local file; nothing for everything else, such as network shares and paths with a colon.
std::optional<std::u16string> Pfad(std::u16string_view uri);
/// Pfad gives the path back.
std::u16string Von(std::u16string_view pfad);

/// The same for all ways to write the URI of one file.
std::u16string Schluessel(std::u16string_view uri);
bool Gleich(std::u16string_view a, std::u16string_view b);

} // namespace Tervan::Dateiuri
