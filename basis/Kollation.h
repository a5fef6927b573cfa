#pragma once

#include "basis/Kultur.h"

#include <string>

namespace Tervan {

/// Less than, equal to or greater than 0 in the order in which people look for words: "ä" beside "a", "B"
/// behind both.
int VergleicheWoerter(std::u16string_view a, std::u16string_view b, const Kultur& kultur = Kultur::Aktuell());

/// Appends bytes that stand in the same order as their texts. For long lists: they compare much faster.
void HaengeWortschluesselAn(std::string& ziel, std::u16string_view text,
                            const Kultur& kultur = Kultur::Aktuell());

} // namespace Tervan
