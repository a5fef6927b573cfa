/*
 * Fills numbered places in a pattern in one pass, so inserted texts are not searched for places
 * again.
 */
#include "basis/fehler/Meldung.h"

#include "basis/zahlen/Zahl.h"

namespace Tervan {

std::u16string SetzeEin(std::u16string_view muster, std::span<const std::u16string> texte) {
    std::u16string aus;
    for (size_t i = 0; i < muster.size(); i++) {
        size_t ende = muster[i] == u'{' ? muster.find(u'}', i) : muster.npos;
        auto stelle =
            ende == muster.npos ? std::nullopt : LiesGanzzahl<size_t>(muster.substr(i + 1, ende - i - 1));
        // In "{{0}}" the first brace encloses "{0", which is no number, and stays; the second is
        // replaced.
        if (!stelle || *stelle >= texte.size()) {
            aus += muster[i];
            continue;
        }
        aus += texte[*stelle];
        i = ende;
    }
    return aus;
}

} // namespace Tervan
