/*
 * Tells whether a name about to be typed is new, by comparing the words before it with lists, from
 * the last word backwards.
 */
#include "global/sprachen/Namensworte.h"

#include "global/sprachen/Zeichenmenge.h"

#include <ranges>

namespace Tervan::Global::Sprachen {
namespace {

bool EndetMit(std::u16string_view zeile, std::u16string_view worte, GrossKlein schreibung) {
    const bool vorn = worte.starts_with(u'^');
    for (const std::u16string_view wort : Teile(worte.substr(vorn), u' ') | std::views::reverse) {
        zeile = zeile.substr(0, zeile.find_last_not_of(u" \t") + 1);
        // Refuses a word that is only the end of a longer one: "class" in "subclass".
        const bool istLaenger = Laufanfang(zeile, zeile.size(), Zeichen::Wort) + wort.size() < zeile.size();
        if (istLaenger || !Endet(zeile, wort, schreibung))
            return false;
        zeile.remove_suffix(wort.size());
    }
    // Spaces before the first word are still there, so an indented line fails with "^".
    return !vorn || zeile.empty();
}

} // namespace

Namensworte::Neuheit Namensworte::Hinter(std::u16string_view zeile) const {
    // "namespace a.b." loses ".", "b", "." and "a" in turn, until "namespace " is left to compare.
    while (zeile.ends_with(u'.') || zeile.ends_with(u"::")) { // "namespace a.b"
        zeile.remove_suffix(zeile.ends_with(u'.') ? 1 : 2);
        zeile = zeile.substr(0, Laufanfang(zeile, zeile.size(), Zeichen::Wort));
    }
    auto passt = [&](const std::u16string& worte) { return EndetMit(zeile, worte, Schreibung); };
    return std::ranges::any_of(Sicher, passt)     ? Neuheit::Sicher
           : std::ranges::any_of(Moeglich, passt) ? Neuheit::Moeglich
                                                  : Neuheit::Bekannt;
}

} // namespace Tervan::Global::Sprachen
