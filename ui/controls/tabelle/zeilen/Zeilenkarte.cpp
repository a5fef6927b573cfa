/*
 * Turns row numbers into places and back, so that heights are kept for shown rows only. Verdecke
 * makes a fold of a hidden range; Platz and Zeile look up the last fold that begins at or before
 * their argument. With rows 3 to 5 hidden the fold is {3, 6, 3}: row 7 has place 4, and place 4 is
 * row 7 again.
 */
#include "ui/controls/tabelle/zeilen/Zeilenkarte.h"

#include <algorithm>

namespace Tervan::UI::Controls {

void Zeilenkarte::SetAnzahl(int32_t zeilen) {
    anzahl_ = zeilen;
    hoehen_.SetAnzahl(std::max(0, zeilen - verdeckte_));
}

void Zeilenkarte::Verdecke(std::span<const Zeilenbereich> zeilen) {
    falten_.clear();
    verdeckte_ = 0;
    for (const auto& [von, bis] : zeilen) {
        falten_.push_back({von, bis, von - verdeckte_});
        verdeckte_ += bis - von;
    }
    SetAnzahl(anzahl_);
    Leere();
}

void Zeilenkarte::Setze(int32_t zeile, double hoehe) {
    if (!IstVerdeckt(zeile))
        hoehen_.Setze(Platz(zeile), hoehe);
}

double Zeilenkarte::Oben(int32_t zeile) const {
    // A hidden row stands where the next shown one begins, one place behind the last shown one.
    return zeile >= anzahl_ ? Gesamthoehe() : hoehen_.Oben(Platz(zeile) + IstVerdeckt(zeile));
}

int32_t Zeilenkarte::IndexBei(double y) const {
    const int32_t platz = hoehen_.IndexBei(y);
    return platz < 0 ? -1 : Zeile(platz);
}

const Zeilenkarte::Falte* Zeilenkarte::Letzte(int32_t bis, int32_t Falte::*feld) const {
    // A binary search: the field must not decrease from fold to fold.
    const auto ort = std::upper_bound(falten_.begin(), falten_.end(), bis,
                                      [&](int32_t wert, const Falte& falte) { return wert < falte.*feld; });
    return ort == falten_.begin() ? nullptr : &*std::prev(ort);
}
int32_t Zeilenkarte::Platz(int32_t zeile) const {
    const Falte* falte = Letzte(zeile, &Falte::Von);
    if (!falte)
        return zeile;
    return falte->Platz + (zeile < falte->Bis ? -1 : zeile - falte->Bis);
}
int32_t Zeilenkarte::Zeile(int32_t platz) const {
    const Falte* falte = Letzte(platz, &Falte::Platz);
    return falte ? platz - falte->Platz + falte->Bis : platz;
}

} // namespace Tervan::UI::Controls
