#pragma once

#include <string>
#include <string_view>

/// Paths as texts. Nothing here looks at the disk; only Voll asks for the current folder.
namespace Tervan::Pfad {

/// Whether the path begins at the root and so means the same everywhere.
inline bool IstVoll(std::u16string_view pfad) { return pfad.starts_with(u'/'); }
/// From the root on, without ".", ".." and doubled separators. One at the end stays.
std::u16string Voll(std::u16string_view pfad);

/// `teil` as seen from `ordner`; a full `teil` stays what it is.
std::u16string Verbinde(std::u16string_view ordner, std::u16string_view teil);

/// What stands before the last separator; the root for what lies in it, nothing for the root itself.
std::u16string_view Ordner(std::u16string_view pfad);
/// What stands behind the last separator.
std::u16string_view Name(std::u16string_view pfad);
/// The last "." of the name and what follows; nothing when nothing follows.
std::u16string_view Endung(std::u16string_view pfad);
/// Without separators at the end; the root keeps its own.
std::u16string_view OhneEndtrenner(std::u16string_view pfad);

/// A path as the system gives it. Its bytes need be no UTF-8: one that is none becomes a lone surrogate,
/// which no other text has, and the same byte again.
std::u16string VonSystem(std::string_view pfad);
std::string NachSystem(std::u16string_view pfad);
/// The path for calls of the system. Empty paths and those with a NUL, which would end there, are an
/// ArgumentException.
std::string FuerSystem(std::u16string_view pfad);

} // namespace Tervan::Pfad
