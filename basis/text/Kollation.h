#pragma once

#include "basis/zahlen/Kultur.h"

#include <string>

namespace Tervan {

/// Less than, equal to or greater than 0 in the order in which people look for words: "ä" beside "a", "B"
/// behind both.
int VergleicheWoerter(std::u16string_view a, std::u16string_view b, const Kultur& kultur = Kultur::Aktuell());

/// Whatever the case of the letters, and however their accents are written.
bool EnthaeltWort(std::u16string_view text, std::u16string_view wort,
                  const Kultur& kultur = Kultur::Aktuell());

/// For sorting many words: the keys compare like bytes as the words do.
std::string Wortschluessel(std::u16string_view wort, const Kultur& kultur = Kultur::Aktuell());
/// The same for names, with "Bild 9" before "Bild 10".
std::string Namensschluessel(std::u16string_view name, const Kultur& kultur = Kultur::Aktuell());

} // namespace Tervan
