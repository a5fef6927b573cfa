/*
 * Collapses white space in one pass, looking only at the last character written.
 */
#include "larix/dokument/Textinhalt.h"

namespace Tervan::UI::Larix {

std::u16string Normalisiere(std::u16string_view text, bool amAnfang, bool amEnde) {
    std::u16string neu;
    for (char16_t c : text) {
        const bool leer = c == u' ' || c == u'\t' || c == u'\r' || c == u'\n';
        if (!leer)
            neu += c;
        else if (neu.empty() ? !amAnfang : neu.back() != u' ')
            neu += u' ';
    }
    // A lone space goes even in the middle: " " gives "" with both flags false, while "a " keeps
    // its space unless amEnde.
    if (neu.ends_with(u' ') && (amEnde || neu.size() == 1))
        neu.pop_back();
    return neu;
}

} // namespace Tervan::UI::Larix
