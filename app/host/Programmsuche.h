#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Finds what a build has made, and what runs.
namespace Tervan::Studio::Programmsuche {

/// The programs in a folder and below it, the likeliest to be meant first.
std::vector<std::u16string> InOrdner(std::u16string_view ordner);

/// Whether a debugger would find the program's lines and variables; nothing for what is no program.
std::optional<bool> HatDebugInformation(std::u16string_view pfad);

/// The process of that number, or the youngest of that name; of scripts, the name of the script counts, too.
/// One of the user's own goes before those of others.
std::optional<int32_t> Prozess(std::u16string_view nummerOderName);
/// No debugger may look into it.
bool IstFremd(int32_t prozess);

} // namespace Tervan::Studio::Programmsuche
