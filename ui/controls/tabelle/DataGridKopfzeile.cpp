/*
 * Accepts the grid's calls to its header row without acting on them, and reports 0 as the natural
 * width of each column.
 */
#include "ui/controls/tabelle/DataGridKopfzeile.h"

#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

void DataGridKopfzeile::Verbinde(DataGrid&) {}
void DataGridKopfzeile::ZeigeFilter(const DataGridColumn&) {}
void DataGridKopfzeile::SetzeVersatz(double, double) {}
double DataGridKopfzeile::NatuerlicheBreite(int32_t) const { return 0; }

} // namespace Tervan::UI::Controls
