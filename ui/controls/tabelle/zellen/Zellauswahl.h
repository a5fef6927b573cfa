#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Controls {

/// A rectangle of cells; ends are exclusive. Columns are counted by their positions.
struct DataGridCellRange {
    int32_t VonZeile = 0, BisZeile = 0, VonStelle = 0, BisStelle = 0;
    TERVAN_VERBUND(DataGridCellRange, VonZeile, BisZeile, VonStelle, BisStelle)

    /// The one between two cells.
    static DataGridCellRange Aus(int32_t zeile1, int32_t stelle1, int32_t zeile2, int32_t stelle2);
    bool Enthaelt(int32_t zeile, int32_t stelle) const {
        return zeile >= VonZeile && zeile < BisZeile && stelle >= VonStelle && stelle < BisStelle;
    }
};

/// The selected cells of a grid whose SelectionUnit isn't FullRow. The rows that have such cells count as
/// selected, too.
class Zellauswahl {
public:
    using ModifierKeys = Eingabe::ModifierKeys;
    explicit Zellauswahl(DataGrid& grid) : grid_(grid) {}

    std::span<const DataGridCellRange> Bereiche() const { return bereiche_; }
    bool IstZelleGewaehlt(int32_t zeile, int32_t stelle) const;
    /// In every unit.
    bool IstZelleGewaehlt(int32_t zeile, const DataGridColumn& spalte) const;

    // What the user does
    void WaehleZellen(ModifierKeys tasten); // the current cell
    void WaehleAlleZellen();
    void ZieheZelle(int32_t zeile, int32_t spalte);
    void KlickeZeilenkopf(int32_t zeile, ModifierKeys tasten);
    void ZieheZeilenkopf(int32_t zeile);
    void KlickeEcke();

    /// Those rectangles alone.
    void Setze(std::vector<DataGridCellRange> bereiche);
    void Leere();
    void EinheitGeaendert();
    /// Of several cells, Single leaves the first.
    void ModusGeaendert();
    /// So many rows were inserted, or removed; or none, and columns have changed.
    void ZellenNachQuelle(int32_t ab, int32_t um);
    void BewegeZeile(int32_t von, int32_t nach);
    /// The same for a column, by the positions at which they are shown.
    void FolgeSpalte(const ZeilenAenderung& aenderung);
    void ZeilenAusZellen();
    /// The grid hears of it when that is done.
    bool BautZeilen() const { return bautZeilen_; }

    static constexpr size_t MaxBereiche = 1000;

private:
    void Nimm(const DataGridCellRange& neu, const DataGridCellRange& bisAnker, ModifierKeys tasten);
    void WaehleZeilenAlsZellen(int32_t zeile, ModifierKeys tasten);

    DataGrid& grid_;
    std::vector<DataGridCellRange> bereiche_;
    int32_t ankerZeile_ = -1, ankerStelle_ = -1;
    bool bautZeilen_ = false;
};

} // namespace Tervan::UI::Controls
