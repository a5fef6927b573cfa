#include "ui/controls/tabellendaten/SortierteQuelle.h"

#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/controls/tabellendaten/Zellwert.h"
#include "ui/core/Anwendung.h"

#include <numeric>

namespace Tervan::UI::Controls {

using Zellwert::StelleUm;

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
        Vereine(folge, mitte);
    }
    /// Both halves are sorted.
    void Vereine(std::span<int32_t> folge, size_t mitte) {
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
    basis_->Geaendert += {this, &SortierteQuelle::BasisGeaendert};
    Ordne();
}

void SortierteQuelle::Trenne() {
    basis_->Geaendert -= {this, &SortierteQuelle::BasisGeaendert};
    eingang_.Nimm();
}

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

/// While the order is made, or read on its own thread, a change waits.
void SortierteQuelle::BasisGeaendert(const ZeilenAenderung& aenderung) {
    const bool erste = eingang_.Lege(aenderung);
    if (FadenId() == faden_ && !ordnet_)
        VerarbeiteEingang();
    else if (erste && heimweg_)
        heimweg_->Post([selbst = Schwach(this)] {
            if (const auto quelle = selbst.Hole())
                quelle->VerarbeiteEingang();
        });
}

void SortierteQuelle::VerarbeiteEingang() {
    if (ordnet_)
        return;
    auto aenderungen = eingang_.Nimm();
    if (aenderungen.empty())
        return;
    const bool folgbar =
        std::ranges::none_of(aenderungen, [](const auto& a) { return a.Art == ZeilenAenderungsArt::Neu; });
    const auto davor =
        std::exchange(vorher_, Vorher{folgbar ? positionen_ : nullptr, std::move(aenderungen)});
    Endlich([&] { Ordne(); },
            [&] {
                MeldeAenderung({});
                vorher_ = davor;
            });
}

void SortierteQuelle::Ordne() {
    ordnet_ = true;
    Endlich([&] { OrdneAlle(); }, [&] { ordnet_ = false; });
}

void SortierteQuelle::OrdneAlle() {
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
    std::vector<int32_t> folge = Sortiere(std::move(zeilen), vergleich_, lauf_);

    std::vector<int32_t> umkehrung(size_t(anzahl), -1);
    for (size_t position = 0; position < folge.size(); position++) {
        folge[position] = orte[size_t(folge[position])];
        umkehrung[size_t(folge[position])] = int32_t(position);
    }
    positionen_ = std::make_shared<std::vector<int32_t>>(std::move(folge));
    umkehrung_ = std::make_shared<std::vector<int32_t>>(std::move(umkehrung));
}

std::vector<int32_t> SortierteQuelle::Sortiere(std::vector<Ref<Objekt>> zeilen, const Vergleich& vergleich,
                                               Sortierlauf* lauf) {
    constexpr size_t block = 32'768;
    const size_t anzahl = zeilen.size();
    std::vector<int32_t> folge(anzahl);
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
    std::vector<int32_t> orte; // from which the sorted blocks came
    try {
        Mischer mischer(vergleiche);
        auto teil = [&](size_t von, size_t laenge) {
            return std::span(folge).subspan(von, std::min(laenge, anzahl - von));
        };
        for (size_t von = 0; von < anzahl; von += block)
            mischer.Sortiere(teil(von, block));
        if (anzahl <= block)
            return folge;

        // What is compared from now on stands side by side: far apart, each row would be fetched from memory.
        StelleUm(zeilen, folge);
        if (bereich)
            bereich->StelleUm(zeilen, folge);
        orte = folge;
        std::iota(folge.begin(), folge.end(), 0);
        for (size_t breite = block; breite < anzahl; breite *= 2)
            for (size_t von = 0; von + breite < anzahl; von += 2 * breite)
                mischer.Vereine(teil(von, 2 * breite), breite);
    } catch (const Abbruch&) {
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
    }
    if (!orte.empty())
        for (int32_t& ort : folge)
            ort = orte[size_t(ort)];
    return folge;
}

} // namespace Tervan::UI::Controls
