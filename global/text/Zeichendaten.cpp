/*
 * Finds the properties of characters, singly or for a whole text, and their mirror images, in
 * tables that Zeichentabellen.h brings in.
 */
#include "global/text/Zeichendaten.h"

#include "global/text/Zeichentabellen.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

// Arten gives each character an index into merkmale, so the range is checked first.
Zeichenart Finde(char32_t zeichen) { return Zeichenart(zeichen <= 0x10FFFF ? merkmale[Arten[zeichen]] : 0); }

} // namespace

Zeichenart Zeichenart::Von(char32_t zeichen) { return Finde(zeichen); }

void Zeichenart::Lies(std::u32string_view text, std::vector<Zeichenart>& arten) {
    arten.resize(text.size());
    std::transform(text.begin(), text.end(), arten.begin(), Finde);
}

char32_t Spiegelbild(char32_t zeichen) {
    // The search needs spiegelbilder sorted by the first character of each pair.
    auto* stelle = std::lower_bound(std::begin(spiegelbilder), std::end(spiegelbilder), zeichen,
                                    [](auto& paar, char32_t c) { return paar[0] < c; });
    return stelle != std::end(spiegelbilder) && (*stelle)[0] == zeichen ? (*stelle)[1] : zeichen;
}

} // namespace Tervan::Global::Text
