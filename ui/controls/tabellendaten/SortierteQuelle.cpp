/*
 * Shows the rows of a base source filtered and sorted, by keeping for each visible position the
 * index of its row in the base. Aufbau subscribes and sorts everything; later changes arrive in
 * BasisGeaendert, where Reihe tries to place a single row and OrdneNach sorts anew when that
 * cannot be done. positionen_ is the truth, umkehrung_ its inverse made on demand, and stand_
 * counts the changes of positions. ordnet_ is set while filter and comparisons run, so that
 * changes raised meanwhile wait in eingang_. Beyond MaxZeilen the base is passed through unsorted
 * and unfiltered.
 */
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
        // When the seam is in order, so is the whole: four sorted rows cost three comparisons.
        // Equal rows count as in order and keep their places, which makes the sort stable.
        if (vergleiche_(folge[mitte - 1], folge[mitte]) > 0)
            Mische(folge, mitte);
    }

private:
    void Mische(std::span<int32_t> folge, size_t mitte) {
        // Only the left half is copied. The gap between ziel and rechts is always as long as the
        // rest of linke_, so no right row is overwritten before it was read, and the final copy
        // fits exactly, even after a throw.
        linke_.assign(folge.begin(), folge.begin() + ptrdiff_t(mitte));
        size_t links = 0, rechts = mitte, ziel = 0;
        Endlich(
            [&] {
                // An assignment evaluates its right side first: if the comparison throws, ziel has
                // not moved, and no place is skipped.
                while (links < mitte && rechts < folge.size())
                    folge[ziel++] =
                        vergleiche_(linke_[links], folge[rechts]) > 0 ? folge[rechts++] : linke_[links++];
            },
            [&] {
                std::copy(linke_.begin() + ptrdiff_t(links), linke_.end(), folge.begin() + ptrdiff_t(ziel));
            });
    }

    const F vergleiche_;
    // Shared by all merges, which works because both halves are finished before their merge
    // begins.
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
    // Subscribed before sorting, so a change that comes during the sort is kept in eingang_ and
    // not missed.
    basis_->Geaendert += {this, &SortierteQuelle::BasisGeaendert};
    Ordne();
}

void SortierteQuelle::Trenne() {
    basis_->Geaendert -= {this, &SortierteQuelle::BasisGeaendert};
    // A call already posted to VerarbeiteEingang then finds nothing to do.
    eingang_.Nimm();
}

int32_t SortierteQuelle::Anzahl() const { return zuLang_ ? basis_->Anzahl() : int32_t(positionen_.size()); }

Zeilenquelle::Zeile SortierteQuelle::Zustand(int32_t position) const {
    const int32_t ort = Basisort(position);
    return ort < 0 ? Zeile() : basis_->Zustand(ort);
}

void SortierteQuelle::Fordere(int32_t von, int32_t anzahl) {
    if (zuLang_)
        return basis_->Fordere(von, anzahl);
    // Neighbours on screen may lie far apart in the base. Their indices are sorted and joined into
    // runs: 4, 9, 5 become one request for two rows from 4 and one for row 9.
    std::vector<int32_t> orte; // of rows that have yet to come
    for (int32_t i = von; i < von + anzahl; i++)
        if (const int32_t ort = Basisort(i);
            ort >= 0 && basis_->Zustand(ort).Zustand == ZeilenZustand::Ausstehend)
            orte.push_back(ort);
    std::ranges::sort(orte);
    for (size_t erster = 0, ende; erster < orte.size(); erster = ende) {
        for (ende = erster + 1; ende < orte.size() && orte[ende] == orte[ende - 1] + 1;)
            ende++;
        basis_->Fordere(orte[erster], int32_t(ende - erster));
    }
}

int32_t SortierteQuelle::Basisort(int32_t position) const {
    if (position < 0 || position >= Anzahl())
        return -1;
    return zuLang_ ? position : positionen_[size_t(position)];
}

int32_t SortierteQuelle::Position(int32_t basisort) const {
    if (basisort < 0 || basisort >= basisanzahl_ || zuLang_)
        return zuLang_ ? basisort : -1;
    // Built on the first question after a change. With three base rows and positionen_ {2, 0} it
    // becomes {1, -1, 0}; the -1 is the row that the filter hides.
    if (umkehrung_.empty()) {
        umkehrung_.resize(size_t(basisanzahl_), -1);
        for (size_t i = 0; i < positionen_.size(); i++)
            umkehrung_[size_t(positionen_[i])] = int32_t(i);
    }
    return umkehrung_[size_t(basisort)];
}

Zeilenverbleib SortierteQuelle::Verbleib() const {
    // There is an answer only while OrdneNach reports, and only if each step is known. A former
    // position leads to its former base index, through the steps to the present one, and from
    // there to the new position. Without steps the base index has stayed the same.
    if (!vorher_ ||
        !std::ranges::all_of(vorher_->Schritte, [](const auto& schritt) { return bool(schritt); }))
        return {};
    return [this, davor = vorher_](int32_t vorher) {
        const auto& [positionen, schritte] = *davor;
        int32_t ort = vorher >= 0 && size_t(vorher) < positionen.size() ? positionen[size_t(vorher)] : -1;
        for (const auto& schritt : schritte)
            ort = ort < 0 ? -1 : schritt(ort);
        return Position(ort);
    };
}

// Changes ------------------------------------------------------------------------------------------

/// While the order is made, or read on its own thread, a change waits.
void SortierteQuelle::BasisGeaendert(const ZeilenAenderung& aenderung) {
    // Only the first waiting change posts a call; it takes all that have gathered by then. The
    // weak reference lets the source be destroyed in the meantime.
    const bool erste = eingang_.Lege(aenderung);
    if (FadenId() == faden_ && !ordnet_) {
        const auto aenderungen = eingang_.Nimm();
        if (aenderungen.size() > 1 || !Reihe(aenderung))
            OrdneNach(aenderungen, basis_->Verbleib());
    } else if (erste && heimweg_)
        heimweg_->Post([selbst = Schwach(this)] {
            if (const auto quelle = selbst.Hole())
                quelle->VerarbeiteEingang();
        });
}

void SortierteQuelle::VerarbeiteEingang() {
    if (ordnet_)
        return;
    // The report of the base is over by now, so its Verbleib is not asked, and former positions
    // cannot be followed across a Neu.
    if (const auto aenderungen = eingang_.Nimm(); !aenderungen.empty())
        OrdneNach(aenderungen, {});
}

/// Brings a single row to its place. False when all must be ordered.
bool SortierteQuelle::Reihe(const ZeilenAenderung& aenderung) {
    using enum ZeilenAenderungsArt;
    const auto [art, index, anzahl, ziel] = aenderung;
    const int32_t neueAnzahl = basisanzahl_ + (art == Eingefuegt) - (art == Entfernt);
    // A single step is valid only on an order that is sound and a base that has exactly the
    // expected count; a base that has moved on needs the full sort. The indices are checked
    // against the larger of the old and new counts, so that the last row can still be removed.
    if (art == Neu || anzahl != 1 || index < 0 || veraltet_ || zuLang_ || neueAnzahl > MaxZeilen ||
        basis_->Anzahl() != neueAnzahl || std::max(index, ziel) >= std::max(neueAnzahl, basisanzahl_) ||
        ziel < 0)
        return false;
    basisanzahl_ = neueAnzahl;
    try {
        return ReiheUm(aenderung);
    } catch (...) { // what the comparisons say now counts for nothing
        // The positions may be half changed at this point, so all of them are made anew.
        OrdneNach(std::array{ZeilenAenderung()}, {});
        return true;
    }
}

bool SortierteQuelle::ReiheUm(const ZeilenAenderung& aenderung) {
    using enum ZeilenAenderungsArt;
    const auto [art, index, anzahl, bewegtNach] = aenderung;
    const int32_t ziel = art == Bewegt ? bewegtNach : index;
    int32_t alte = -1;
    // -1 stands for a hidden or removed row, no value for an order that cannot be searched.
    std::optional<int32_t> platz = -1;
    if (art != Eingefuegt)
        alte = Entnimm(index);
    // The row is out already, so the gap closes first and the new place opens afterwards. A move
    // from 2 to 5 turns 3, 4, 5 into 2, 3, 4 and leaves 6 as it was, with 5 free.
    if (art == Entfernt || art == Bewegt)
        Ruecke(index, -1);
    if (art == Eingefuegt || art == Bewegt)
        Ruecke(ziel, 1);
    if (art != Entfernt) {
        ordnet_ = true;
        Endlich([&] { platz = Platz(ziel); }, [&] { ordnet_ = false; });
        // After a failed comparison the row still gets a place, but the next change sorts
        // everything.
        veraltet_ = lauf_ && lauf_->IstGescheitert();
    }
    if (!platz) {
        // OrdneNach takes positionen_ as what listeners know, so the row goes back to its old
        // position first. A replaced one gets -1, since its old content leads nowhere.
        if (alte >= 0) // so far, everybody has it there
            positionen_.insert(positionen_.begin() + alte, art == Ersetzt ? -1 : ziel);
        return OrdneNach({}, {}), true;
    }
    const int32_t neue = *platz;
    if (art == Ersetzt && alte >= 0 && neue >= 0 && alte != neue) { // one goes, and another one comes
        const int32_t stand = stand_;
        // Entnimm has already taken the row out, so the count fits this report. With alte now -1,
        // the report below becomes an insertion.
        MeldeAenderung({Entfernt, std::exchange(alte, -1), 1});
        // A listener has caused another change of the positions, so neue may be wrong by now.
        if (stand != stand_)
            return OrdneNach({}, {}), true;
    }
    if (neue >= 0)
        FuegeEin(neue, ziel);
    if (alte < 0 && neue < 0)
        return true;
    // A row that moves in the base but keeps its sorted position is told as Geladen: its place
    // here is the same, only the index behind it differs.
    MeldeAenderung(neue < 0        ? ZeilenAenderung{Entfernt, alte, 1}
                   : alte < 0      ? ZeilenAenderung{Eingefuegt, neue, 1}
                   : alte != neue  ? ZeilenAenderung{Bewegt, alte, 1, neue}
                   : art == Bewegt ? ZeilenAenderung{Geladen, neue, 1}
                                   : ZeilenAenderung{art, neue, 1});
    return true;
}

/// Answers its position; -1 when it was filtered out.
int32_t SortierteQuelle::Entnimm(int32_t basisort) {
    const auto ort = std::find(positionen_.begin(), positionen_.end(), basisort);
    if (ort == positionen_.end())
        return -1;
    const auto position = int32_t(ort - positionen_.begin());
    positionen_.erase(ort);
    stand_++;
    umkehrung_.clear();
    return position;
}

void SortierteQuelle::Ruecke(int32_t abBasisort, int32_t um) {
    // Needed even when no index shifts, because its length follows basisanzahl_, which may just
    // have changed. stand_ stays, as no position changes here.
    umkehrung_.clear();
    if (abBasisort >= basisanzahl_ - (um > 0)) // nothing stands behind it
        return;
    for (int32_t& ort : positionen_)
        ort += ort >= abBasisort ? um : 0;
}

/// Where a row belongs among the others; -1 when the filter hides it. Nothing when they are no longer in
/// order.
std::optional<int32_t> SortierteQuelle::Platz(int32_t basisort) const {
    const Ref<Objekt> element = basis_->Zustand(basisort).Element;
    if (filter_ && !filter_(element.get()))
        return -1;
    if (lauf_)
        lauf_->Beginne();
    auto stehtDavor = [&](int32_t andere) {
        const int ergebnis =
            vergleich_ ? vergleich_(basis_->Zustand(andere).Element.get(), element.get()) : 0;
        // Ties go by base index, as in the stable full sort, so both ways lead to the same order.
        // Without a comparison the base index alone decides.
        return ergebnis ? ergebnis < 0 : andere < basisort;
    };
    const auto ort = std::partition_point(positionen_.begin(), positionen_.end(), stehtDavor);
    // A row whose value has changed without a word leads the search astray; it ends beside that row then, and
    // the next one contradicts.
    if ((ort - positionen_.begin() > 1 && !stehtDavor(ort[-2])) ||
        (positionen_.end() - ort > 1 && stehtDavor(ort[1])))
        return std::nullopt;
    return int32_t(ort - positionen_.begin());
}

void SortierteQuelle::FuegeEin(int32_t position, int32_t basisort) {
    positionen_.insert(positionen_.begin() + position, basisort);
    stand_++;
    umkehrung_.clear();
}

/// `verbleib` of the base, for the last of the changes.
void SortierteQuelle::OrdneNach(std::span<const ZeilenAenderung> aenderungen,
                                const Zeilenverbleib& verbleib) {
    // The old positions move out before Ordne fills the member again; Verbleib needs them to trace
    // rows.
    Vorher vorher{std::move(positionen_), {}};
    for (const ZeilenAenderung& aenderung : aenderungen)
        if (aenderung.Art != ZeilenAenderungsArt::Neu)
            vorher.Schritte.push_back([aenderung](int32_t ort) { return aenderung.Danach(ort); });
        else
            vorher.Schritte.push_back(&aenderung == &aenderungen.back() ? verbleib : Zeilenverbleib());
    // No positions were kept while the base was passed through, so there is nothing to trace from.
    if (zuLang_)
        vorher.Schritte.emplace_back();
    const auto davor = std::exchange(vorher_, std::make_shared<Vorher>(std::move(vorher)));
    // The report goes out even if sorting throws, since the old order is gone already. The former
    // vorher_ returns afterwards because a listener may have started this call during an outer
    // report.
    Endlich([&] { Ordne(); },
            [&] {
                MeldeAenderung({});
                vorher_ = davor;
            });
}

void SortierteQuelle::Ordne() {
    // veraltet_ is set in advance, so it remains set when the filter or the base throws.
    ordnet_ = veraltet_ = true;
    Endlich([&] { veraltet_ = !OrdneAlle(); }, [&] { ordnet_ = false; });
}

/// False when a comparison failed.
bool SortierteQuelle::OrdneAlle() {
    positionen_.clear();
    umkehrung_.clear();
    stand_++;
    basisanzahl_ = basis_->Anzahl();
    zuLang_ = basisanzahl_ > MaxZeilen;
    if (zuLang_)
        return true;

    std::vector<Ref<Objekt>> zeilen; // those that stay
    std::vector<int32_t> orte;       // of them in the base
    for (int32_t i = 0; i < basisanzahl_; i++)
        if (auto element = basis_->Zustand(i).Element; !filter_ || filter_(element.get())) {
            zeilen.push_back(std::move(element));
            orte.push_back(i);
        }
    // Sortiere leaves this untouched on its early returns, so it must start as true.
    bool ganz = true;
    positionen_ = Sortiere(std::move(zeilen), vergleich_, lauf_, &ganz);
    // The sort numbers only the rows that stay. If the filter hides base row 1 of four, orte is
    // {0, 2, 3}, and a sorted {2, 0, 1} becomes {3, 0, 2}.
    for (int32_t& position : positionen_)
        position = orte[size_t(position)];
    return ganz;
}

std::vector<int32_t> SortierteQuelle::Sortiere(std::vector<Ref<Objekt>> zeilen, const Vergleich& vergleich,
                                               Sortierlauf* lauf, bool* ganz) {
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
        // A failed Sortierlauf would answer 0 from here on. It has told the application itself, so
        // Abbruch is caught below without a second message.
        if (lauf && lauf->IstGescheitert())
            throw Abbruch();
        return ergebnis;
    };
    std::vector<int32_t> orte; // from which the sorted blocks came
    bool fertig = false;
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
        // Values already read must follow the rows to their new numbers.
        if (bereich)
            bereich->StelleUm(zeilen, folge);
        orte = folge;
        std::iota(folge.begin(), folge.end(), 0);
        // The width doubles each round, and a part without a right half is left alone. 100,000
        // rows make four blocks: the first round joins them in pairs, the second joins the two
        // halves.
        for (size_t breite = block; breite < anzahl; breite *= 2)
            for (size_t von = 0; von + breite < anzahl; von += 2 * breite)
                mischer.Vereine(teil(von, 2 * breite), breite);
        fertig = true;
    } catch (const Abbruch&) {
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
    }
    if (ganz)
        *ganz = fertig;
    // Translates back to the numbers the caller knows: orte {2, 0, 1} turns {1, 2, 0} into {0, 1,
    // 2}. If the sort ended before the rows were rearranged, orte is empty and folge still has
    // those numbers.
    if (!orte.empty())
        for (int32_t& ort : folge)
            ort = orte[size_t(ort)];
    return folge;
}

} // namespace Tervan::UI::Controls
