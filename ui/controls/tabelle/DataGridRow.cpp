/*
 * Registers the state properties of cells and rows and defines their methods. A new cell keeps a
 * reference to its column; the calls for showing, editing and parking change nothing, and the
 * natural width of each column is 0.
 */
#include "ui/controls/tabelle/DataGridRow.h"

#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DataGridCell, IsSelectedPropertyKey);
TERVAN_DEFINIERE(DataGridCell, IsCurrentPropertyKey);
TERVAN_DEFINIERE(DataGridCell, IsEditingPropertyKey);
TERVAN_DEFINIERE(DataGridRow, IsSelectedPropertyKey);
TERVAN_DEFINIERE(DataGridRow, AlternationIndexPropertyKey);

DataGridCell::DataGridCell(DataGridRow&, DataGridColumn& spalte) : spalte_(&spalte) {}
void DataGridCell::ZeigeEditor(Ref<UIElement>) {}
void DataGridCell::EntferneEditor() {}
void DataGridCell::FokussiereNachLayout() {}

double DataGridRow::NatuerlicheBreite(int32_t) const { return 0; }
void DataGridRow::Zeige(int32_t, const Zeilenquelle::Zeile&, bool) {}
void DataGridRow::ZeigeZellen() {}
void DataGridRow::Parke() {}

} // namespace Tervan::UI::Controls
