/*
 * Finds nodes by id and builds the next table from a list of changes. Both rest on one order:
 * leaves are sorted by their first id, and entries by id within a leaf. Mit walks leaves and
 * changes side by side, keeps the pointers to untouched leaves and gives merged ones to Haenge,
 * which cuts them to size. Leaves are const once stored, so several tables can share them.
 */
#include "ui/hosts/barriere/Knotentafel.h"

namespace Tervan::UI::Hosts {

const BarriereKnoten* Knotentafel::Finde(int32_t id) const {
    // Finds the first leaf that starts after the id, so only the one before it can hold the id.
    // With first ids 1, 70 and 140, the id 100 leads to 140 and one step back to 70.
    auto blatt = std::ranges::upper_bound(blaetter_, id, {}, &Ort::ErsteId);
    if (blatt == blaetter_.begin())
        return nullptr;
    const Blatt& eintraege = *std::prev(blatt)->Eintraege;
    auto eintrag = std::ranges::lower_bound(eintraege, id, {}, &Eintrag::Id);
    return eintrag != eintraege.end() && eintrag->Id == id ? eintrag->Knoten.get() : nullptr;
}

Knotentafel Knotentafel::Mit(std::span<const Eintrag> aenderungen) const {
    Knotentafel neu;
    neu.blaetter_.reserve(blaetter_.size() + 1);
    auto naechste = aenderungen.begin();
    for (size_t i = 0; i < blaetter_.size(); i++) {
        // What lies between two leaves belongs to the first of them, what lies before all to the first one.
        const auto start = naechste;
        naechste = i + 1 < blaetter_.size()
                       ? std::ranges::lower_bound(start, aenderungen.end(), blaetter_[i + 1].ErsteId, {},
                                                  &Eintrag::Id)
                       : aenderungen.end();
        if (start == naechste) {
            neu.blaetter_.push_back(blaetter_[i]);
            neu.anzahl_ += blaetter_[i].Eintraege->size();
            continue;
        }
        Blatt gemischt;
        // Of two equal ids set_union keeps the one from the first range, so the changes must come
        // first to replace old entries.
        std::ranges::set_union(start, naechste, blaetter_[i].Eintraege->begin(),
                               blaetter_[i].Eintraege->end(), std::back_inserter(gemischt), {}, &Eintrag::Id,
                               &Eintrag::Id);
        neu.Haenge(std::move(gemischt));
    }
    if (blaetter_.empty())
        neu.Haenge({aenderungen.begin(), aenderungen.end()});
    // Leaves only ever shrink or fall apart, so now and then all are made anew.
    if (neu.blaetter_.size() > 4 + 4 * neu.anzahl_ / Blattgroesse) {
        // With 640 nodes this happens above 44 leaves, where 10 full ones would do.
        Blatt alle;
        for (const Ort& ort : neu.blaetter_)
            alle.insert(alle.end(), ort.Eintraege->begin(), ort.Eintraege->end());
        neu = {};
        neu.Haenge(std::move(alle));
    }
    return neu;
}

void Knotentafel::Haenge(Blatt eintraege) {
    // A null has displaced the old entry in the union by now. It must go before the count and the
    // cutting; if nothing remains, no leaf is added, so none is ever empty.
    std::erase_if(eintraege, [](const Eintrag& eintrag) { return !eintrag.Knoten; });
    anzahl_ += eintraege.size();
    for (size_t start = 0; start < eintraege.size(); start += Blattgroesse) {
        const auto von = eintraege.begin() + start;
        const auto bis = eintraege.begin() + std::min(start + Blattgroesse, eintraege.size());
        blaetter_.push_back({von->Id, std::make_shared<const Blatt>(von, bis)});
    }
}

} // namespace Tervan::UI::Hosts
