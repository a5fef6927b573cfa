/*
 * Makes foreign names fit to be shown: each disturbing character is replaced first, then a name
 * that is too long loses its middle, without cutting a surrogate pair.
 */
#include "basis/text/Anzeigename.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <algorithm>

namespace Tervan {

std::u16string Anzeigename(std::u16string_view name, size_t hoechstens) {
    const auto stoert = [](char32_t c) {
        const Kategorie art = KategorieVon(c);
        return art == Kategorie::Cc || art == Kategorie::Zl || art == Kategorie::Zp || c == 0x061C ||
               c == 0x200E || c == 0x200F || (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
    };
    std::u16string zeile;
    for (const char32_t c : Skalare(name))
        HaengeSkalarAn(zeile, stoert(c) ? 0xFFFD : c);
    if (zeile.size() <= hoechstens)
        return zeile;
    const size_t anfang = hoechstens / 4; // names of files differ most at their end
    // One place is for the ellipsis: of 50, 12 go to the start and 37 to the end.
    size_t ende = zeile.size() - (hoechstens - anfang - 1);
    ende += IstImPaar(zeile, ende);
    return std::u16string(Kuerze(zeile, anfang)) + u'…' + zeile.substr(ende);
}

std::u16string Namenszeile(std::u16string_view name) {
    constexpr size_t Laengste = 50;
    std::u16string zeile = Anzeigename(name, Laengste);
    // No-break spaces, so that the line isn't wrapped at a space in the name.
    std::ranges::replace(zeile, u' ', u'\u00A0');
    return zeile;
}

} // namespace Tervan
