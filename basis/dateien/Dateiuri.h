#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Files as protocols name them: "file:///home/ich/a%20b.txt".
namespace Tervan::Dateiuri {

constexpr size_t Hoechstlaenge = 2048;
/// The path of a file on this computer; nothing for everything else, such as network shares.
std::optional<std::u16string> Pfad(std::u16string_view uri, size_t hoechstens = Hoechstlaenge);
/// Pfad gives the path back.
std::u16string Von(std::u16string_view pfad);

/// Resolves "%C3%A4". What is no UTF-8 becomes what it is in paths.
std::u16string Dekodiere(std::u16string_view text);

/// The same for all ways to write the URI of one file.
std::u16string Schluessel(std::u16string_view uri);
bool Gleich(std::u16string_view a, std::u16string_view b);

} // namespace Tervan::Dateiuri
