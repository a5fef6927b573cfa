#include "ui/controls/tabellendaten/SortierteQuelle.h"

#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/core/Anwendung.h"

#include <numeric>

namespace Tervan::UI::Controls {

namespace {

/// Sorts stably, with few comparisons. When one of them throws, no row is lost.
template <typename F>
class Mischer {
public:
    explicit Mischer(F vergleiche) : vergleiche_(std::move(vergleiche)) {}

    void Sortiere(std::span<int32_t> folge) {
        if (folge.size() < 2)
            return;
        const size_t mitte = folge.size() / 2;
        Sortiere(folge.first(mitte));
        Sortiere(folge.subspan(mitte));
        if (vergleiche_(folge[mitte - 1], folge[mitte]) > 0)
            Mische(folge, mitte);
    }

private:
    void Mische(std::span<int32_t> folge, size_t mitte) {
        linke_.assign(folge.begin(), folge.begin() + ptrdiff_t(mitte));
        size_t links = 0, rechts = mitte, ziel = 0;
        Endlich(
            [&] {
                while (links < mitte && rechts < folge.size())
                    folge[ziel++] =
                        vergleiche_(linke_[links], folge[rechts]) > 0 ? folge[rechts++] : linke_[links++];
            },
            [&] {
                std::copy(linke_.begin() + ptrdiff_t(links), linke_.end(), folge.begin() + ptrdiff_t(ziel));
            });
    }

    const F vergleiche_;
    std::vector<int32_t> linke_;
};

/// Ends a sort whose comparisons no longer mean anything.
struct Abbruch {};

} // namespace

SortierteQuelle::SortierteQuelle(Ref<Zeilenquelle> basis, Vergleich vergleich, Filter filter,
                                 Sortierlauf* lauf)
    : basis_(std::move(basis)), vergleich_(std::move(vergleich)), filter_(std::move(filter)), lauf_(lauf),
      heimweg_(SynchronizationContext::Aktuell()) {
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

void SortierteQuelle::BasisGeaendert(const ZeilenAenderung& aenderung) {
    if (FadenId() != faden_) { // the order is being read on its own thread
        if (heimweg_)
            heimweg_->Post([selbst = Schwach(this), aenderung] {
                if (const auto quelle = selbst.Hole())
                    quelle->BasisGeaendert(aenderung);
            });
        return;
    }
    const bool folgbar = aenderung.Art != ZeilenAenderungsArt::Neu;
    const auto davor = std::exchange(vorher_, Vorher{folgbar ? positionen_ : nullptr, aenderung});
    Ordne();
    MeldeAenderung({});
    vorher_ = davor;
}

void SortierteQuelle::Ordne() {
    positionen_ = umkehrung_ = nullptr;
    const int32_t anzahl = basis_->Anzahl();
    if (anzahl > MaxZeilen)
        return;

    std::vector<Ref<Objekt>> zeilen; // those that stay
    std::vector<int32_t> orte;       // of them in the base
    for (int32_t i = 0; i < anzahl; i++)
        if (auto element = basis_->Zustand(i).Element; !filter_ || filter_(element.get())) {
            zeilen.push_back(std::move(element));
            orte.push_back(i);
        }
    std::vector<int32_t> folge = Sortiere(zeilen, vergleich_, lauf_);

    std::vector<int32_t> umkehrung(size_t(anzahl), -1);
    for (size_t position = 0; position < folge.size(); position++) {
        folge[position] = orte[size_t(folge[position])];
        umkehrung[size_t(folge[position])] = int32_t(position);
    }
    positionen_ = std::make_shared<std::vector<int32_t>>(std::move(folge));
    umkehrung_ = std::make_shared<std::vector<int32_t>>(std::move(umkehrung));
}

std::vector<int32_t> SortierteQuelle::Sortiere(std::span<const Ref<Objekt>> zeilen,
                                               const Vergleich& vergleich, Sortierlauf* lauf) {
    std::vector<int32_t> folge(zeilen.size());
    std::iota(folge.begin(), folge.end(), 0);
    if (!vergleich)
        return folge;
    std::optional<Sortierlauf::Bereich> bereich;
    if (lauf)
        bereich.emplace(*lauf, zeilen);
    auto vergleiche = [&](int32_t a, int32_t b) {
        if (bereich)
            bereich->Waehle(a, b);
        const int ergebnis = vergleich(zeilen[size_t(a)].get(), zeilen[size_t(b)].get());
        if (lauf && lauf->IstGescheitert())
            throw Abbruch();
        return ergebnis;
    };
    try {
        Mischer(vergleiche).Sortiere(folge);
    } catch (const Abbruch&) {
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
    }
    return folge;
}

} // namespace Tervan::UI::Controls
