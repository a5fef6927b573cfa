/*
 * Keeps the selected rows as sorted half-open ranges that neither overlap nor touch, so that
 * selecting all rows takes a single entry. The operations that change something run through
 * Aktion, which checks the thread, lets the step work and then reports the rows gained and lost.
 * The steps rest on a few range functions, which must keep gewaehlte_ and ausstehend_ in line with
 * the ranges. There are at most maxBereiche_ ranges: what would need one more is refused by Nimm
 * and Lass, while Einfuegen widens a range instead.
 */
#include "ui/controls/tabellendaten/Bereichsauswahl.h"

#include "ui/controls/tabellendaten/Zeilenquelle.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

using Eingabe::ModifierKeys;
using enum SelectionMode;

namespace {

constexpr int32_t Letzte = std::numeric_limits<int32_t>::max();

bool MitStrg(ModifierKeys tasten) { return Hat(tasten, ModifierKeys::Control); }
bool MitUmschalt(ModifierKeys tasten) { return Hat(tasten, ModifierKeys::Shift); }

} // namespace

Bereichsauswahl::Bereichsauswahl(std::function<int32_t()> anzahl, int32_t maxBereiche)
    : anzahl_(std::move(anzahl)), maxBereiche_(size_t(maxBereiche)) {
    if (!anzahl_)
        throw ArgumentNullException(u"anzahl");
    if (maxBereiche < 1 || maxBereiche > 1'000'000)
        throw ArgumentOutOfRangeException(u"maxBereiche");
}

// Operations ---------------------------------------------------------------------------------------

void Bereichsauswahl::Pruefe() const {
    if (FadenId() != faden_)
        throw InvalidOperationException(u"Die Bereichsauswahl gehört dem Thread, der sie angelegt hat.");
}

template <typename F>
void Bereichsauswahl::Aktion(F&& schritt) {
    // The counts start from zero here, because a step that throws skips Schliesse and would
    // otherwise leave its counts to the next operation.
    Pruefe();
    ausstehend_ = {};
    schritt();
    Schliesse();
}

/// An operation that needs to know how many rows there are. When nobody can tell, nothing happens.
template <typename F>
void Bereichsauswahl::MitAnzahl(F&& schritt) {
    Aktion([&] {
        int32_t anzahl = 0;
        // A negative number counts as 0. If the function throws, the step is left out and there is
        // nothing to report.
        if (Anwendung::Versuche([&] { anzahl = std::max(anzahl_(), 0); }))
            schritt(anzahl);
    });
}

void Bereichsauswahl::Schliesse() {
    // Taken out before the handlers run, since one of them may start another operation, which
    // resets ausstehend_.
    const AuswahlAenderung aenderung = std::exchange(ausstehend_, {});
    if (aenderung == AuswahlAenderung())
        return;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    SignalArgs::RufeAlle(fehler, Geaendert, aenderung);
    SignalArgs::Wirf(fehler);
}

void Bereichsauswahl::SetModus(SelectionMode modus) {
    Aktion([&] {
        if (!IstMitglied(modus))
            throw ArgumentOutOfRangeException(u"value");
        modus_ = modus;
        // Several rows can't stay in this mode; all but the one from Erste() are reported as
        // dropped.
        if (modus == Single && gewaehlte_ > 1)
            NurNoch(Erste(), Erste() + 1);
    });
}

void Bereichsauswahl::Klicke(int32_t zeile, ModifierKeys tasten) {
    MitAnzahl([&](int32_t anzahl) {
        if (zeile < 0 || zeile >= anzahl)
            return;
        const bool strg = MitStrg(tasten),
                   bisAnker = modus_ == Extended && MitUmschalt(tasten) && anker_ >= 0;
        bool geht = true;
        // With Shift, the rows from the anchor to here. Otherwise the row is switched in Multiple,
        // and with Ctrl in Extended; in Single, Ctrl can only switch a selected row off. Anything
        // else selects the row alone.
        if (bisAnker)
            geht = NimmBisAnker(zeile, anzahl, strg);
        else if (modus_ == Multiple || (strg && (modus_ == Extended || IstAusgewaehlt(zeile))))
            geht = Schalte(zeile);
        else
            NurNoch(zeile, zeile + 1);
        // Refused because the ranges are full: the current row and the anchor stay where they
        // were, too.
        if (!geht)
            return;
        aktuell_ = zeile;
        // A click with Shift leaves the anchor in place, so that the next one starts from it
        // again: with the anchor at 3, clicks on 7 and then 5 select 3 to 7, then 3 to 5.
        if (!bisAnker)
            anker_ = zeile;
    });
}

void Bereichsauswahl::Navigiere(int32_t ziel, ModifierKeys tasten) {
    MitAnzahl([&](int32_t anzahl) {
        if (anzahl == 0)
            return;
        // Callers may aim beyond either end and land on the first or last row.
        ziel = std::clamp(ziel, 0, anzahl - 1);
        const bool strg = MitStrg(tasten), umschalt = MitUmschalt(tasten);
        // In Multiple, moving never changes the selection. In Extended with Ctrl alone, only the
        // current row moves, and the anchor stays for a later Shift.
        if (modus_ == Extended && umschalt && anker_ >= 0) {
            if (!NimmBisAnker(ziel, anzahl, strg))
                return;
        } else if (modus_ == Multiple) {
            if (!umschalt)
                anker_ = ziel;
        } else if (modus_ == Single || !strg) {
            NurNoch(ziel, ziel + 1);
            anker_ = ziel;
        }
        aktuell_ = ziel;
    });
}

void Bereichsauswahl::Leertaste(ModifierKeys tasten) {
    MitAnzahl([&](int32_t anzahl) {
        if (aktuell_ < 0 || aktuell_ >= anzahl)
            return;
        // Only Multiple, or Extended with Ctrl, switches the row; otherwise it becomes the only
        // one, even if it was selected before.
        if (modus_ == Single || (modus_ == Extended && !MitStrg(tasten)))
            NurNoch(aktuell_, aktuell_ + 1);
        else if (!Schalte(aktuell_))
            return;
        anker_ = aktuell_;
    });
}

void Bereichsauswahl::AlleAuswaehlen() {
    MitAnzahl([&](int32_t anzahl) {
        if (modus_ != Single && anzahl > 0)
            NurNoch(0, anzahl);
    });
}

void Bereichsauswahl::Leere() {
    // An empty range clears everything; the current row and the anchor remain.
    Aktion([&] { NurNoch(0, 0); });
}

void Bereichsauswahl::Waehle(int32_t zeile) {
    MitAnzahl([&](int32_t anzahl) {
        if (zeile < 0 || zeile >= anzahl)
            return;
        NurNoch(zeile, zeile + 1);
        aktuell_ = anker_ = zeile;
    });
}

void Bereichsauswahl::Fuege(int32_t von, int32_t bis) {
    MitAnzahl([&](int32_t anzahl) {
        // Clipped to the rows there are: -3 to 4 becomes 0 to 4. In Single, only the first row of
        // that is taken.
        von = std::max(von, 0);
        bis = std::min(bis, anzahl);
        if (von >= bis)
            return;
        if (modus_ == Single)
            NurNoch(von, von + 1);
        else
            Nimm(von, bis);
    });
}

void Bereichsauswahl::Entferne(int32_t von, int32_t bis) {
    Aktion([&] { Lass(std::max(von, 0), bis); });
}

void Bereichsauswahl::SetzeAktuell(int32_t zeile) {
    MitAnzahl([&](int32_t anzahl) { aktuell_ = zeile >= 0 && zeile < anzahl ? zeile : -1; });
}
void Bereichsauswahl::SetzeAnker(int32_t zeile) {
    MitAnzahl([&](int32_t anzahl) { anker_ = zeile >= 0 && zeile < anzahl ? zeile : -1; });
}

void Bereichsauswahl::Verschiebe(int32_t ab, int32_t um) {
    Aktion([&] {
        ab = std::max(ab, 0);
        // The smallest int32_t has no positive counterpart, so it is raised by one before -um is
        // formed.
        um = std::max(um, -Letzte);
        if (um > 0)
            Einfuegen(ab, um);
        else if (um < 0)
            Entfernen(ab, -um);
        for (int32_t* ort : {&aktuell_, &anker_}) {
            const int64_t neu = int64_t(*ort) + um;
            // A row that was itself removed hands over to the one in front. With ab 5 and um -3, a
            // current row 9 becomes 6, while 6 would become 3 and is set to 4; with ab 0 that
            // yields -1, no row.
            if (*ort >= ab)
                *ort = neu > Letzte ? -1 : neu < ab ? ab - 1 : int32_t(neu);
        }
    });
}

void Bereichsauswahl::Bewege(int32_t von, int32_t nach) {
    Aktion([&] {
        const int32_t vorher = gewaehlte_;
        const bool gewaehlt = IstAusgewaehlt(von);
        Entfernen(von, 1);
        Einfuegen(nach, 1);
        if (gewaehlt)
            Nimm(nach, nach + 1);
        // Taking the row out and putting it back would count as one lost and one gained. Only the
        // net difference is reported, for example when Einfuegen finds the ranges full and selects
        // the moved row as well.
        ausstehend_ = {std::max(0, gewaehlte_ - vorher), std::max(0, vorher - gewaehlte_)};
        for (int32_t* ort : {&aktuell_, &anker_})
            *ort = ZeilenAenderung{ZeilenAenderungsArt::Bewegt, von, 1, nach}.Danach(*ort);
    });
}

void Bereichsauswahl::Begrenze() {
    MitAnzahl([&](int32_t anzahl) {
        // Needed after the number of rows has shrunk. With no rows left, the current row and the
        // anchor become -1.
        Lass(anzahl, Letzte);
        aktuell_ = std::min(aktuell_, anzahl - 1);
        anker_ = std::min(anker_, anzahl - 1);
    });
}

// Ranges -------------------------------------------------------------------------------------------

size_t Bereichsauswahl::MitBisUeber(int64_t zeile) const {
    // Binary search, which relies on the order of the ranges. The result is the range that
    // contains the row or else the next one: with 2 to 5 and 8 to 9, row 5 gives index 1, as the
    // end is exclusive.
    return size_t(std::partition_point(bereiche_.begin(), bereiche_.end(),
                                       [&](const Zeilenbereich& b) { return b.Bis <= zeile; }) -
                  bereiche_.begin());
}

size_t Bereichsauswahl::MitVonAb(int64_t zeile) const {
    return size_t(std::partition_point(bereiche_.begin(), bereiche_.end(),
                                       [&](const Zeilenbereich& b) { return b.Von < zeile; }) -
                  bereiche_.begin());
}

bool Bereichsauswahl::IstAusgewaehlt(int32_t zeile) const {
    const size_t i = MitBisUeber(zeile);
    return i < bereiche_.size() && bereiche_[i].Von <= zeile;
}

/// How many of these rows are selected.
int32_t Bereichsauswahl::Schnitt(int32_t von, int32_t bis) const {
    int32_t anzahl = 0;
    // Starts at the first range that reaches into the rows and adds up the overlaps until one
    // begins behind them.
    for (size_t i = MitBisUeber(von); i < bereiche_.size() && bereiche_[i].Von < bis; i++)
        anzahl += std::min(bis, bereiche_[i].Bis) - std::max(von, bereiche_[i].Von);
    return anzahl;
}

void Bereichsauswahl::Tausche(size_t von, size_t bis, std::span<const Zeilenbereich> neue) {
    const auto ort = bereiche_.begin() + ptrdiff_t(von);
    // Overwrites as many entries as both sides have and then inserts or erases the rest, so the
    // tail moves only if the number changes. The new ranges must not lie in bereiche_ itself.
    const size_t gleiche = std::min(bis - von, neue.size());
    std::copy_n(neue.begin(), gleiche, ort);
    if (gleiche < neue.size())
        bereiche_.insert(ort + ptrdiff_t(gleiche), neue.begin() + ptrdiff_t(gleiche), neue.end());
    else
        bereiche_.erase(ort + ptrdiff_t(gleiche), bereiche_.begin() + ptrdiff_t(bis));
}

void Bereichsauswahl::NurNoch(int32_t von, int32_t bis) {
    // Counted before the ranges are cleared. If 2 to 5 was selected and 4 to 8 is wanted, one row
    // stays, two are lost and three gained.
    const int32_t behalten = Schnitt(von, bis);
    ausstehend_.Weggefallen += gewaehlte_ - behalten;
    ausstehend_.Hinzugekommen += bis - von - behalten;
    gewaehlte_ = bis - von;
    bereiche_.clear();
    if (von < bis)
        bereiche_.push_back({von, bis});
}

bool Bereichsauswahl::Nimm(int32_t von, int32_t bis) {
    // Searched one row wider on both sides, so that touching ranges merge: 5 to 8 next to 2 to 5
    // becomes 2 to 8. The sums are made in 64 bits, as bis + 1 could overflow.
    const size_t erster = MitBisUeber(int64_t(von) - 1), ende = MitVonAb(int64_t(bis) + 1);
    // Only a range that meets no other needs a new entry, so a full list still accepts what can be
    // merged. Nothing has been changed at this point.
    if (erster == ende && bereiche_.size() == maxBereiche_)
        return false;
    const int32_t neue = bis - von - Schnitt(von, bis);
    Zeilenbereich bereich{von, bis};
    if (erster < ende)
        bereich = {std::min(von, bereiche_[erster].Von), std::max(bis, bereiche_[ende - 1].Bis)};
    Tausche(erster, ende, {&bereich, 1});
    gewaehlte_ += neue;
    ausstehend_.Hinzugekommen += neue;
    return true;
}

bool Bereichsauswahl::Lass(int32_t von, int32_t bis) {
    const size_t erster = MitBisUeber(von), ende = MitVonAb(bis);
    if (von >= bis || erster >= ende)
        return true;
    // At most two pieces remain, one in front and one behind: 2 to 9 without 4 to 6 leaves 2 to 4
    // and 6 to 9.
    Zeilenbereich reste[2];
    size_t anzahl = 0;
    if (bereiche_[erster].Von < von)
        reste[anzahl++] = {bereiche_[erster].Von, von};
    if (bereiche_[ende - 1].Bis > bis)
        reste[anzahl++] = {bis, bereiche_[ende - 1].Bis};
    // Cutting a hole into a range needs one more entry; if there is no room for it, nothing is
    // deselected.
    if (bereiche_.size() - (ende - erster) + anzahl > maxBereiche_)
        return false;
    const int32_t weg = Schnitt(von, bis);
    Tausche(erster, ende, {reste, anzahl});
    gewaehlte_ -= weg;
    ausstehend_.Weggefallen += weg;
    return true;
}

bool Bereichsauswahl::Schalte(int32_t zeile) {
    return IstAusgewaehlt(zeile) ? Lass(zeile, zeile + 1) : Nimm(zeile, zeile + 1);
}

bool Bereichsauswahl::NimmBisAnker(int32_t zeile, int32_t anzahl, bool dazu) {
    // The anchor may lie behind the last row by now. The braces matter: for a list std::minmax
    // returns copies, for two arguments references, which could point to a temporary that is gone.
    const auto [von, bis] = std::minmax({zeile, std::min(anker_, anzahl - 1)});
    if (dazu)
        return Nimm(von, bis + 1);
    NurNoch(von, bis + 1);
    return true;
}

// Rows come and go ---------------------------------------------------------------------------------

void Bereichsauswahl::Einfuegen(int32_t ab, int32_t anzahl) {
    size_t i = MitBisUeber(ab);
    if (i < bereiche_.size() && bereiche_[i].Von < ab) {
        Zeilenbereich& bereich = bereiche_[i++];
        if (bereiche_.size() < maxBereiche_) {
            // The range is parted where the rows come in, and Rueck then moves the rear part.
            // Three rows inserted at 5 into 2 to 9 give 2 to 5 and 8 to 12. The reference bereich
            // is no longer valid after the insertion.
            const Zeilenbereich hinten{ab, std::exchange(bereich.Bis, ab)};
            bereiche_.insert(bereiche_.begin() + ptrdiff_t(i), hinten);
        } else { // too many to part it: the new rows are selected, too
            const int32_t neue = std::min(anzahl, Letzte - bereich.Bis);
            bereich.Bis += neue;
            gewaehlte_ += neue;
            ausstehend_.Hinzugekommen += neue;
        }
    }
    Rueck(i, anzahl);
}

void Bereichsauswahl::Entfernen(int32_t ab, int32_t anzahl) {
    // Summed in 64 bits and cut at Letzte, as ab + anzahl can exceed an int32_t.
    const auto bis = int32_t(std::min<int64_t>(int64_t(ab) + anzahl, Letzte));
    const size_t erster = MitBisUeber(ab), ende = MitVonAb(bis);
    const int32_t weg = Schnitt(ab, bis);
    gewaehlte_ -= weg;
    ausstehend_.Weggefallen += weg;

    // What is left in front and behind comes together.
    Zeilenbereich rest{ab, ab};
    // Taking three rows at 4 out of 2 to 9 leaves two in front and two behind, hence 2 to 6. The
    // rest already has its new position, so Rueck starts after it.
    if (erster < ende)
        rest = {std::min(ab, bereiche_[erster].Von), ab + std::max(0, bereiche_[ende - 1].Bis - bis)};
    const size_t reste = rest.Von < rest.Bis;
    Tausche(erster, ende, {&rest, reste});
    Rueck(erster + reste, -anzahl);
    // Ranges can touch once the rows between them are gone: 2 to 4 and 6 to 8 without rows 4 and 5
    // become 2 to 6. The seam lies before or behind the rest, but not on both sides, so one merge
    // is enough.
    for (size_t i : {erster, erster + 1})
        if (i > 0 && i < bereiche_.size() && bereiche_[i - 1].Bis == bereiche_[i].Von) {
            bereiche_[i - 1].Bis = bereiche_[i].Bis;
            bereiche_.erase(bereiche_.begin() + ptrdiff_t(i));
            break;
        }
}

/// Moves all ranges from one on. Rows beyond the last possible index are gone.
void Bereichsauswahl::Rueck(size_t abBereich, int32_t um) {
    for (size_t i = abBereich; i < bereiche_.size(); i++) {
        auto& [von, bis] = bereiche_[i];
        // A range pushed across Letzte is cut there or becomes empty, and the rows it loses count
        // as dropped.
        const auto neuesBis = int32_t(std::min<int64_t>(int64_t(bis) + um, Letzte));
        const auto neuesVon = int32_t(std::min<int64_t>(int64_t(von) + um, neuesBis));
        const int32_t weg = (bis - von) - (neuesBis - neuesVon);
        gewaehlte_ -= weg;
        ausstehend_.Weggefallen += weg;
        von = neuesVon;
        bis = neuesBis;
    }
    // The ranges are sorted, so those that became empty at the upper limit are at the end.
    while (!bereiche_.empty() && bereiche_.back().Von == bereiche_.back().Bis)
        bereiche_.pop_back();
}

} // namespace Tervan::UI::Controls
