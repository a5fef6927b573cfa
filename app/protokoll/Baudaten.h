#pragma once

#include "basis/json/Json.h"

#include <optional>

/// How the C and C++ in a folder is compiled, for language servers: a "compile_commands.json" outside of the
/// folder. The host writes what it guesses; the studio, what builds have shown, which counts for more. What
/// the folder's own files say, as far as it is safe, counts most.
namespace Tervan::Studio::Baudaten {

/// Where the file lies.
std::u16string Ablage(std::u16string_view ordner);

/// The words between the compiler's name and the source.
using Schalter = std::vector<std::u16string>;
Json Vermutet(std::u16string_view ordner, std::u16string_view quelle, const Schalter& schalter);
Json Gebaut(std::u16string_view ordner, std::u16string_view quelle, const Schalter& schalter);

/// What is safe in such a file of the folder's own; nothing if it can't be read. With a name, only of the
/// first source and of those that are called so, whatever their ending.
Json::Liste Kopiert(std::u16string_view datei, std::u16string_view stamm = {});
/// All that such a file says: only where the user trusts the folder.
Json::Liste Ganz(std::u16string_view datei);
/// The same of a "compile_flags.txt", which speaks of all sources in its folder. Nothing where it is too long
/// to be kept for each of them, or can't be read.
std::optional<Schalter> LiesSchalter(std::u16string_view datei);

/// A file that is open without a folder gets what the nearest of both says of it, or of its neighbour. All of
/// these share the place of the folder without a name.
void KopiereFuer(std::u16string_view quelle);

/// The nearest folders above a file in which somebody has left what clangd reads beside it: settings, and how
/// it is compiled. They may start programs. What lies in the user's home itself, or belongs to the system,
/// is no stranger's.
struct Umfeld {
    std::u16string Einstellungen, Bau; ///< mostly empty
};
Umfeld SucheUmfeld(std::u16string_view quelle);
/// Whether a file of this name can change that.
bool IstUmfeld(std::u16string_view name);

/// All that can be guessed and copied now, in place of what was.
void SetzeUngebaute(std::u16string_view ordner, const Json::Liste& eintraege);
/// False when that is known already, or can't be kept.
bool Ergaenze(std::u16string_view ordner, const Json::Liste& gebaute);
/// Whether some of it comes from there, and not from the project: nobody knows then which sources belong to
/// one program.
bool HatEigene(std::u16string_view ordner);

} // namespace Tervan::Studio::Baudaten
