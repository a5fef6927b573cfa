/*
 * Stores words in a hash table with open addressing. Baue fills it once from a constructor, and
 * Art later follows the same path from place to place. This works as long as Streuwert gives one
 * value to all spellings that Gleicht calls equal.
 */
#include "global/sprachen/Wortliste.h"

#include "basis/text/Unicode.h"

#include <bit>

namespace Tervan::Global::Sprachen {

Wortliste::Wortliste(std::initializer_list<Gruppe> gruppen, GrossKlein schreibung) : schreibung_(schreibung) {
    std::vector<Eintrag> woerter;
    for (auto& gruppe : gruppen)
        for (auto wort : Teile(gruppe.Woerter, u' '))
            woerter.push_back({wort, gruppe.Art});
    Baue(std::move(woerter));
}

Wortliste::Wortliste(std::vector<Eintrag> woerter, GrossKlein schreibung) : schreibung_(schreibung) {
    Baue(std::move(woerter));
}

void Wortliste::Baue(std::vector<Eintrag> woerter) {
    // Three words get bit_ceil(7) = 8 places. A free place always remains, and there the search in
    // Art ends.
    tafel_.resize(std::bit_ceil(2 * woerter.size() + 1));
    for (auto& eintrag : woerter) {
        // Asking the list while it fills lets the first of equal words win. An empty word marks a
        // free place, so it can't be stored.
        if (eintrag.Wort.empty() || Enthaelt(eintrag.Wort))
            continue;
        size_t platz = Streuwert(eintrag.Wort);
        while (!tafel_[platz & (tafel_.size() - 1)].Wort.empty())
            platz++;
        tafel_[platz & (tafel_.size() - 1)] = eintrag;
        woerter_.push_back(eintrag);
        laengstes_ = std::max(laengstes_, eintrag.Wort.size());
    }
}

CodeArt Wortliste::Art(std::u16string_view wort) const {
    if (wort.size() > laengstes_)
        return CodeArt::Text;
    for (size_t platz = Streuwert(wort);; platz++) {
        auto& eintrag = tafel_[platz & (tafel_.size() - 1)];
        if (eintrag.Wort.empty() || Gleicht(eintrag.Wort, wort))
            return eintrag.Art;
    }
}

uint32_t Wortliste::Streuwert(std::u16string_view wort) const {
    uint32_t wert = 0;
    for (char16_t c : wort) {
        // Half of a surrogate pair can't be changed in case alone, so all halves hash alike and
        // Gleicht decides.
        if (schreibung_ != GrossKlein::Zaehlt)
            c = c < 128                                   ? (c >= u'a' && c <= u'z' ? c - 32 : c)
                : IstHoheHaelfte(c) || IstTiefeHaelfte(c) ? u'?'
                                                          : NachGross(c);
        wert = (wert ^ c) * 0x9E3779B1u;
    }
    return wert ^ wert >> 15;
}

bool Wortliste::Gleicht(std::u16string_view a, std::u16string_view b) const {
    return schreibung_ == GrossKlein::Zaehlt ? a == b : Gleich(a, b, schreibung_);
}

} // namespace Tervan::Global::Sprachen
