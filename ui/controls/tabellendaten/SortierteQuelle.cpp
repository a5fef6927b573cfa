#include "ui/controls/tabellendaten/SortierteQuelle.h"

#include "basis/Ausnahme.h"

namespace Tervan::UI::Controls {

SortierteQuelle::SortierteQuelle(Ref<Zeilenquelle> basis, Vergleich vergleich, Filter filter,
                                 Sortierlauf* lauf)
    : basis_(std::move(basis)), vergleich_(std::move(vergleich)), filter_(std::move(filter)), lauf_(lauf) {
    if (!basis_)
        throw ArgumentNullException(u"basis");
}

void SortierteQuelle::Aufbau() {
    Zeilenquelle::Aufbau();
    Ordne();
    basis_->Geaendert += {this, &SortierteQuelle::BasisGeaendert};
}

void SortierteQuelle::Trenne() { basis_->Geaendert -= {this, &SortierteQuelle::BasisGeaendert}; }

int32_t SortierteQuelle::Anzahl() const {
    return positionen_ ? int32_t(positionen_->size()) : basis_->Anzahl();
}

Zeilenquelle::Zeile SortierteQuelle::Zustand(int32_t position) const {
    if (position < 0 || position >= Anzahl())
        return {};
    return basis_->Zustand(positionen_ ? (*positionen_)[size_t(position)] : position);
}

void SortierteQuelle::Fordere(int32_t von, int32_t anzahl) {
    if (!positionen_)
        basis_->Fordere(von, anzahl);
}

int32_t SortierteQuelle::Bilde(const Folge& positionen, int32_t position) const {
    const int32_t anzahl = positionen ? int32_t(positionen->size()) : basis_->Anzahl();
    if (position < 0 || position >= anzahl)
        return -1;
    return positionen ? (*positionen)[size_t(position)] : position;
}

void SortierteQuelle::BasisGeaendert(const ZeilenAenderung&) {}
void SortierteQuelle::Ordne() {}

} // namespace Tervan::UI::Controls
