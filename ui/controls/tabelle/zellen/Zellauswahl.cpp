/*
 * Keeps the selected cells of a grid as a list of half-open rectangles, together with an anchor
 * cell from which Shift and dragging stretch the last rectangle. Clicks and drags change that
 * list, and ZeilenAusZellen then derives the selected rows from it and reports to the grid. When
 * rows or columns are inserted, removed or moved, the rectangles and the anchor are only
 * recalculated, and the row selection is not rebuilt here. In the FullRow unit, the grid's row
 * selection alone decides, and the rectangles are not consulted.
 */
#include "ui/controls/tabelle/zellen/Zellauswahl.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

// The corners may come in any order, and both cells lie inside the result. Aus(5, 2, 3, 4) gives
// rows 3 to 6 and positions 2 to 5, with exclusive ends.
DataGridCellRange DataGridCellRange::Aus(int32_t zeile1, int32_t stelle1, int32_t zeile2, int32_t stelle2) {
    return {std::min(zeile1, zeile2), std::max(zeile1, zeile2) + 1, std::min(stelle1, stelle2),
            std::max(stelle1, stelle2) + 1};
}

bool Zellauswahl::IstZelleGewaehlt(int32_t zeile, int32_t stelle) const {
    return std::any_of(bereiche_.begin(), bereiche_.end(),
                       [&](const DataGridCellRange& bereich) { return bereich.Enthaelt(zeile, stelle); });
}

bool Zellauswahl::IstZelleGewaehlt(int32_t zeile, const DataGridColumn& spalte) const {
    return grid_.SelectionUnit() == DataGridSelectionUnit::FullRow
               ? grid_.Auswahl.IstAusgewaehlt(zeile)
               : IstZelleGewaehlt(zeile, grid_.Anordnung.StelleVon(&spalte));
}

// Cells --------------------------------------------------------------------------------------------------

/// `neu` becomes the anchor of what follows. With Shift, the last rectangle grows instead.
void Zellauswahl::Nimm(const DataGridCellRange& neu, const DataGridCellRange& bisAnker, ModifierKeys tasten) {
    const bool mehrere = grid_.SelectionMode() != SelectionMode::Single;
    // Growing needs both an anchor and a rectangle to replace. Without either, a Shift click
    // counts as a fresh selection and sets the anchor itself.
    if (mehrere && Hat(tasten, ModifierKeys::Shift) && ankerZeile_ >= 0 && !bereiche_.empty()) {
        bereiche_.back() = bisAnker;
        return ZeilenAusZellen();
    }
    ankerZeile_ = neu.VonZeile;
    ankerStelle_ = neu.VonStelle;
    if (!mehrere || !Hat(tasten, ModifierKeys::Control))
        bereiche_.clear();
    // At the limit, the most recent rectangle gives way to the new one, and the older ones stay.
    if (bereiche_.size() == MaxBereiche)
        bereiche_.pop_back();
    bereiche_.push_back(neu);
    ZeilenAusZellen();
}

void Zellauswahl::WaehleZellen(ModifierKeys tasten) {
    const int32_t zeile = grid_.Auswahl.Aktuell(), stelle = grid_.Anordnung.StelleVon(grid_.AktuelleSpalte());
    // With no anchor, the second rectangle starts at -1. That does no harm, because Nimm uses it
    // only once the anchor row is 0 or more.
    if (zeile >= 0 && stelle >= 0)
        Nimm(DataGridCellRange::Aus(zeile, stelle, zeile, stelle),
             DataGridCellRange::Aus(ankerZeile_, ankerStelle_, zeile, stelle), tasten);
}

void Zellauswahl::WaehleAlleZellen() {
    if (grid_.SelectionMode() == SelectionMode::Single)
        return;
    const int32_t zeilen = grid_.ZaehleZeilen(), spalten = grid_.Columns().Count();
    // The anchor stays as it was. If there is one, a later Shift click replaces the whole
    // rectangle by one that reaches from the old anchor.
    bereiche_.clear();
    if (zeilen > 0 && spalten > 0)
        bereiche_.push_back({0, zeilen, 0, spalten});
    ZeilenAusZellen();
}

void Zellauswahl::ZieheZelle(int32_t zeile, int32_t spalte) {
    // The column comes in as an index into Columns(), whereas rectangles count display positions,
    // hence the conversion with StelleVon below.
    if (grid_.SelectionUnit() == DataGridSelectionUnit::FullRow || ankerZeile_ < 0 || bereiche_.empty() ||
        zeile < 0 || zeile >= grid_.ZaehleZeilen() || spalte < 0 || spalte >= grid_.Columns().Count())
        return;
    DataGridColumn& ziel = grid_.Columns()[spalte];
    const auto neuer =
        DataGridCellRange::Aus(ankerZeile_, ankerStelle_, zeile, grid_.Anordnung.StelleVon(&ziel));
    // While the pointer stays within the same cell, nothing is rebuilt, reported or scrolled.
    if (neuer == bereiche_.back())
        return;
    bereiche_.back() = neuer;
    grid_.SetzeAktuelleSpalte(&ziel);
    grid_.Auswahl.SetzeAktuell(zeile);
    Endlich([&] { ZeilenAusZellen(); }, [&] { grid_.Auffrischen(); });
    grid_.ScrolleZurAktuellen(true);
}

// Row headers --------------------------------------------------------------------------------------------

void Zellauswahl::WaehleZeilenAlsZellen(int32_t zeile, ModifierKeys tasten) {
    // A row counts as a rectangle over all columns, so a grid without columns has nothing to take.
    // With four columns and the anchor in row 2, Shift on row 5 gives rows 2 to 6 and positions 0
    // to 4, ends exclusive.
    if (const int32_t spalten = grid_.Columns().Count())
        Nimm({zeile, zeile + 1, 0, spalten}, DataGridCellRange::Aus(ankerZeile_, 0, zeile, spalten - 1),
             tasten);
}

void Zellauswahl::KlickeZeilenkopf(int32_t zeile, ModifierKeys tasten) {
    SignalArgs::Bereich bereich;
    grid_.VerarbeiteEingang();
    if (zeile < 0 || zeile >= grid_.ZaehleZeilen() || grid_.SelectionUnit() == DataGridSelectionUnit::Cell)
        return;
    if (grid_.SelectionUnit() == DataGridSelectionUnit::FullRow)
        return grid_.KlickeZelle(zeile, -1, false, tasten, false);
    // Committing runs handlers that may remove rows, so the row is checked a second time before it
    // is used.
    if (!grid_.Bearbeitung.UebernimmOderBleibe() || zeile >= grid_.ZaehleZeilen())
        return;
    grid_.SichereSpalte();
    grid_.Auswahl.SetzeAktuell(zeile);
    Endlich([&] { WaehleZeilenAlsZellen(zeile, tasten); }, [&] { grid_.Auffrischen(); });
    grid_.ScrolleZurAktuellen(false);
}

void Zellauswahl::ZieheZeilenkopf(int32_t zeile) {
    SignalArgs::Bereich bereich;
    grid_.VerarbeiteEingang();
    const int32_t anzahl = grid_.ZaehleZeilen();
    // An open editor stops the drag, whereas a click on the header tries to commit it. The check
    // for zero rows must also come before the clamp, whose upper bound would otherwise be -1.
    if (anzahl == 0 || grid_.SelectionUnit() == DataGridSelectionUnit::Cell || grid_.Bearbeitung.IstOffen())
        return;
    // Dragging past the ends holds on to the first or last row: of 10 rows, 14 becomes 9.
    zeile = std::clamp(zeile, 0, anzahl - 1);
    if (zeile == grid_.Auswahl.Aktuell())
        return;
    auto waehle = [&] {
        if (grid_.SelectionUnit() == DataGridSelectionUnit::FullRow)
            return grid_.Auswahl.Klicke(zeile, ModifierKeys::Shift);
        grid_.Auswahl.SetzeAktuell(zeile);
        WaehleZeilenAlsZellen(zeile, ModifierKeys::Shift);
    };
    Endlich(waehle, [&] { grid_.Auffrischen(); });
    grid_.ScrolleZurAktuellen(false);
}

void Zellauswahl::KlickeEcke() {
    SignalArgs::Bereich bereich;
    if (!grid_.Bearbeitung.UebernimmOderBleibe())
        return;
    grid_.SelectAll();
    grid_.Auffrischen();
}

// What becomes of them -----------------------------------------------------------------------------------

void Zellauswahl::Setze(std::vector<DataGridCellRange> bereiche) {
    if (bereiche.size() > MaxBereiche)
        bereiche.resize(MaxBereiche);
    bereiche_ = std::move(bereiche);
    // The anchor is the upper left corner of the first rectangle given, or -1 when there is none.
    ankerZeile_ = bereiche_.empty() ? -1 : bereiche_.front().VonZeile;
    ankerStelle_ = bereiche_.empty() ? -1 : bereiche_.front().VonStelle;
    ZeilenAusZellen();
}

// Neither touches the selected rows nor tells the grid; EinheitGeaendert does both itself.
void Zellauswahl::Leere() {
    bereiche_.clear();
    ankerZeile_ = ankerStelle_ = -1;
}

void Zellauswahl::EinheitGeaendert() {
    Leere();
    grid_.Auswahl.Leere();
    grid_.Auffrischen();
}

void Zellauswahl::ModusGeaendert() {
    if (grid_.SelectionMode() != SelectionMode::Single || bereiche_.empty())
        return;
    // The first is the one that starts in the topmost row, not the one selected earliest. If
    // several start there, the earliest in the list wins, and its upper left cell is what remains.
    const auto erster = *std::ranges::min_element(bereiche_, {}, &DataGridCellRange::VonZeile);
    Setze({{erster.VonZeile, erster.VonZeile + 1, erster.VonStelle, erster.VonStelle + 1}});
}

/// The rows that have selected cells become the selected rows, in one step.
void Zellauswahl::ZeilenAusZellen() {
    const int32_t vorher = grid_.Auswahl.AnzahlGewaehlte();
    // The previous value is put back afterwards, so a nested call doesn't switch the flag off too
    // early.
    const bool davor = std::exchange(bautZeilen_, true);
    Endlich(
        [&] {
            grid_.Auswahl.Leere();
            for (const DataGridCellRange& bereich : bereiche_)
                grid_.Auswahl.Fuege(bereich.VonZeile, bereich.BisZeile);
        },
        [&] { bautZeilen_ = davor; });
    // Comes after the flag is restored, so BautZeilen() no longer holds the grid back. It is sent
    // even if the count stays the same, since other rows may be selected.
    grid_.AuswahlGeaendert({grid_.Auswahl.AnzahlGewaehlte(), vorher});
}

void Zellauswahl::BewegeZeile(int32_t von, int32_t nach) {
    // A move is done as a removal and an insertion. The removal would lose the anchor and the
    // cells of the moved row, so both are worked out beforehand and put back at the end. Moving
    // row 3 to 6 turns rows 2 to 5 into 2 to 4 and 6 to 7.
    const int32_t anker = ZeilenAenderung{ZeilenAenderungsArt::Bewegt, von, 1, nach}.Danach(ankerZeile_);
    const int32_t ankerStelle = ankerStelle_;
    std::vector<DataGridCellRange> bewegte;
    for (const DataGridCellRange& bereich : bereiche_)
        if (von >= bereich.VonZeile && von < bereich.BisZeile)
            bewegte.push_back({nach, nach + 1, bereich.VonStelle, bereich.BisStelle});
    ZellenNachQuelle(von, -1);
    ZellenNachQuelle(nach, 1);
    bereiche_.insert(bereiche_.end(), bewegte.begin(), bewegte.end());
    ankerZeile_ = anker;
    ankerStelle_ = ankerStelle;
}

void Zellauswahl::FolgeSpalte(const ZeilenAenderung& aenderung) {
    std::vector<DataGridCellRange> neue;
    for (const auto& [vonZeile, bisZeile, vonStelle, bisStelle] : bereiche_) {
        std::vector<int32_t> stellen;
        // Each position is followed singly, because a move can tear a rectangle apart; a negative
        // result means that the column is gone. Positions 1, 2, 3 that become 1, 2, 5 end up as 1
        // to 3 and 5 to 6.
        for (int32_t i = vonStelle; i < bisStelle; i++)
            if (const int32_t stelle = aenderung.Danach(i); stelle >= 0)
                stellen.push_back(stelle);
        std::ranges::sort(stellen);
        for (size_t i = 0; i < stellen.size(); i++)
            if (i > 0 && stellen[i] == stellen[i - 1] + 1)
                neue.back().BisStelle++;
            else
                neue.push_back({vonZeile, bisZeile, stellen[i], stellen[i] + 1});
    }
    bereiche_ = std::move(neue);
    if (ankerStelle_ >= 0)
        ankerStelle_ = aenderung.Danach(ankerStelle_);
    if (ankerStelle_ < 0)
        ankerZeile_ = -1;
}

void Zellauswahl::ZellenNachQuelle(int32_t ab, int32_t um) {
    const int32_t zeilen = grid_.ZaehleZeilen(), spalten = grid_.Columns().Count();
    auto verschiebe = [&](int32_t zeile, bool ende) {
        // A start moves from `ab` on, an exclusive end only beyond it. Two rows inserted at 5
        // leave rows 2 to 5 alone, at 3 they make them 2 to 7, at 2 they make them 4 to 7. Four
        // rows removed from 3 on leave 2 to 3, since nothing falls below `ab`. The 64-bit sum
        // can't overflow before it is capped.
        if (um != 0 && zeile >= ab + ende)
            zeile =
                um > 0 ? int32_t(std::min<int64_t>(int64_t(zeile) + um, zeilen)) : std::max(ab, zeile + um);
        return std::clamp(zeile, 0, zeilen);
    };
    std::erase_if(bereiche_, [&](DataGridCellRange& bereich) {
        bereich.VonZeile = verschiebe(bereich.VonZeile, false);
        bereich.BisZeile = verschiebe(bereich.BisZeile, true);
        bereich.BisStelle = std::min(bereich.BisStelle, spalten);
        return bereich.VonZeile >= bereich.BisZeile || bereich.VonStelle >= bereich.BisStelle;
    });
    if (um != 0)
        ankerZeile_ =
            ZeilenAenderung{um > 0 ? ZeilenAenderungsArt::Eingefuegt : ZeilenAenderungsArt::Entfernt, ab,
                            std::abs(um)}
                .Danach(ankerZeile_);
    // Both halves of the anchor go together, so that no position is left without a row.
    if (ankerZeile_ < 0 || ankerZeile_ >= zeilen)
        ankerZeile_ = ankerStelle_ = -1;
}

} // namespace Tervan::UI::Controls
