#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Dotnet {

std::u16string MitSchraegstrichen(std::u16string_view pfad);

/// Whether a pattern such as `**/*.larix` fits a path; both are seen from the same folder. "*" and "?" stand
/// for characters of one name, "**" for any number of folders.
bool Passt(std::u16string_view muster, std::u16string_view pfad);

/// The files that a pattern names, by full path; a path without wildcards names itself, whether it exists or
/// not.
std::vector<std::u16string> SucheDateien(std::u16string_view ordner, std::u16string_view muster);

} // namespace Tervan::Dotnet
