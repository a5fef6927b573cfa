/*
 * Keeps the entries twice: all of them as they arrived, and those that pass the filter in sorted
 * order, which is what readers see. A delivery is merged into the sorted ones where it can't have
 * changed their order. Another filter, another column or new values in the sorted column rebuild
 * them from the full list.
 */
#include "ui/controls/dateidialog/Dateiliste.h"

namespace Tervan::UI::Controls {

Ref<Objekt> Dateiliste::Item(int32_t index) const {
    PruefeIndex(index, Count());
    return sichtbare_[size_t(index)];
}

int32_t Dateiliste::IndexOf(const Objektgabe& wert) const {
    // Compares objects, not names: another entry with the same name isn't found.
    const auto ort = std::ranges::find(sichtbare_, static_cast<const Ref<Objekt>&>(wert).get(),
                                       [](const auto& e) -> Objekt* { return e.get(); });
    return ort == sichtbare_.end() ? -1 : int32_t(ort - sichtbare_.begin());
}

bool Dateiliste::StehtVor(const Ref<Dateieintrag>& a, const Ref<Dateieintrag>& b) const {
    // Decided before the direction comes in, so folders stay on top in descending order too.
    if (a->IstOrdner != b->IstOrdner)
        return a->IstOrdner;
    // Descending swaps the two sides: for sizes 9 and 5, the test becomes 5 < 9, and 9 comes
    // first. Equal values fall through to the key, which is then reversed as well.
    const auto& [erster, zweiter] = absteigend_ ? std::tie(b, a) : std::tie(a, b);
    if (spalte_ == Dateispalte::Groesse && erster->Groesse != zweiter->Groesse)
        return erster->Groesse < zweiter->Groesse;
    if (spalte_ == Dateispalte::Geaendert && erster->Geaendert != zweiter->Geaendert)
        return erster->Geaendert < zweiter->Geaendert;
    return erster->Schluessel < zweiter->Schluessel;
}

void Dateiliste::Nimm(const Ordnerlieferung& lieferung, bool neu) {
    if (neu) {
        alle_.clear();
        sichtbare_.clear();
    }
    for (const auto& angabe : lieferung.Angaben) {
        angabe.Eintrag->Groesse = angabe.Groesse;
        angabe.Eintrag->Geaendert = angabe.Geaendert;
    }
    // The values just written may have moved entries that were already sorted, and a merge needs
    // both halves in order.
    if (!lieferung.Angaben.empty() && spalte_ != Dateispalte::Name) {
        alle_.insert(alle_.end(), lieferung.Neue.begin(), lieferung.Neue.end());
        return Ordne();
    }
    if (lieferung.Neue.empty() && !neu)
        return; // the same entries in the same order
    const auto stehtVor = [this](const auto& a, const auto& b) { return StehtVor(a, b); };
    const auto vorher = std::ptrdiff_t(sichtbare_.size());
    for (const auto& eintrag : lieferung.Neue) {
        alle_.push_back(eintrag);
        if (zeigt_(*eintrag))
            sichtbare_.push_back(eintrag);
    }
    // Only the new tail is sorted, then merged with the old part: for 10,000 files after 90,000,
    // the 90,000 aren't sorted again.
    std::sort(sichtbare_.begin() + vorher, sichtbare_.end(), stehtVor);
    std::inplace_merge(sichtbare_.begin(), sichtbare_.begin() + vorher, sichtbare_.end(), stehtVor);
    Melde({});
}

void Dateiliste::Filtere(Frage zeigt) {
    zeigt_ = std::move(zeigt);
    Ordne();
}

void Dateiliste::OrdneNach(Dateispalte spalte) {
    // Another column starts ascending; the same one flips.
    absteigend_ = spalte == spalte_ && !absteigend_;
    spalte_ = spalte;
    Ordne();
}

void Dateiliste::Ordne() {
    sichtbare_.clear();
    std::ranges::copy_if(alle_, std::back_inserter(sichtbare_), [this](const auto& e) { return zeigt_(*e); });
    std::ranges::sort(sichtbare_, [this](const auto& a, const auto& b) { return StehtVor(a, b); });
    Melde({});
}

} // namespace Tervan::UI::Controls
