/*
 * Builds cell ranges and answers whether a cell is selected. Asked by position, it looks through
 * the stored rectangles; asked by column, it goes by the selection of the whole row.
 */
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

// Takes two opposite corners in any order; the ends lie one past the last cell. Aus(3, 2, 1, 2)
// gives rows 1 to 4 and places 2 to 3, ends excluded: three cells.
DataGridCellRange DataGridCellRange::Aus(int32_t zeile1, int32_t stelle1, int32_t zeile2, int32_t stelle2) {
    return {std::min(zeile1, zeile2), std::max(zeile1, zeile2) + 1, std::min(stelle1, stelle2),
            std::max(stelle1, stelle2) + 1};
}

bool Zellauswahl::IstZelleGewaehlt(int32_t zeile, int32_t stelle) const {
    return std::any_of(bereiche_.begin(), bereiche_.end(),
                       [&](const DataGridCellRange& bereich) { return bereich.Enthaelt(zeile, stelle); });
}
bool Zellauswahl::IstZelleGewaehlt(int32_t zeile, const DataGridColumn&) const {
    return grid_.Auswahl.IstAusgewaehlt(zeile);
}
void Zellauswahl::WaehleZellen(ModifierKeys) {}
void Zellauswahl::WaehleAlleZellen() {}
void Zellauswahl::ZieheZelle(int32_t, int32_t) {}
void Zellauswahl::KlickeZeilenkopf(int32_t, ModifierKeys) {}
void Zellauswahl::ZieheZeilenkopf(int32_t) {}
void Zellauswahl::KlickeEcke() {}
void Zellauswahl::Setze(const DataGridCellRange&) {}
void Zellauswahl::Leere() {}
void Zellauswahl::EinheitGeaendert() {}
void Zellauswahl::ZellenNachQuelle(int32_t, int32_t) {}
void Zellauswahl::ZeilenAusZellen() {}

} // namespace Tervan::UI::Controls
