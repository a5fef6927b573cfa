/*
 * Compares two rows through their binding and remembers the first failure; from then on the answer
 * is 0, without a value being read, until Beginne. While a Bereich lives, rows are known by the
 * numbers from Waehle, and ReiheVon reads the values of a binding once for all its comparisons.
 */
#include "ui/controls/tabellendaten/Sortierlauf.h"

#include "ui/controls/tabellendaten/Zellbindung.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

Sortierlauf::Sortierlauf() = default;
Sortierlauf::~Sortierlauf() = default;

int Sortierlauf::Vergleiche(const Zellbindung& bindung, Objekt* a, Objekt* b) {
    if (gescheitert_)
        return 0;
    try {
        // The objects must match the chosen numbers; others, or a call outside a Bereich, are
        // compared directly.
        if (!zeilen_.empty() && zeilen_[a_] == a && zeilen_[b_] == b)
            return ReiheVon(bindung).Vergleiche(int32_t(a_), int32_t(b_));
        return bindung.Vergleiche(a, b);
    } catch (...) {
        gescheitert_ = true;
        Anwendung::MeldeAusnahme(std::current_exception());
        return 0;
    }
}

const Zellwert::Reihe& Sortierlauf::ReiheVon(const Zellbindung& bindung) {
    for (const auto& gelesene : gelesene_)
        if (gelesene.Bindung == &bindung)
            return *gelesene.Reihe;
    gelesene_.push_back({&bindung, bindung.LiesReihe(zeilen_)});
    return *gelesene_.back().Reihe;
}

Sortierlauf::Bereich::Bereich(Sortierlauf& lauf, std::span<const Ref<Objekt>> zeilen) : lauf_(lauf) {
    lauf.Beginne();
    lauf.zeilen_ = zeilen;
}

void Sortierlauf::Bereich::StelleUm(std::span<const Ref<Objekt>> zeilen, std::span<const int32_t> folge) {
    lauf_.zeilen_ = zeilen;
    // Without this the new numbers would fetch the values of other rows.
    for (const auto& gelesene : lauf_.gelesene_)
        gelesene.Reihe->StelleUm(folge);
}

Sortierlauf::Bereich::~Bereich() {
    lauf_.zeilen_ = {};
    lauf_.gelesene_.clear();
}

} // namespace Tervan::UI::Controls
