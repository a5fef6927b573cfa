/*
 * Answers questions about the scrolling rows of a grid with fixed values and takes its commands
 * without effect. No cell or row is found at any place, and every column counts as inside the
 * window. Callers have to be ready for null from ZelleBei and -1 from ZeileBei.
 */
#include "ui/controls/tabelle/DataGridZeilenbereich.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/DataGridRow.h"

namespace Tervan::UI::Controls {

Size DataGridZeilenbereich::ExtentSize() const { return {}; }
Point DataGridZeilenbereich::Offset() const { return {}; }
void DataGridZeilenbereich::SetOffset(Point) {}
void DataGridZeilenbereich::RolleInsBild(int32_t, int32_t) {}
DataGridCell* DataGridZeilenbereich::ZelleBei(int32_t, const DataGridColumn&) const { return nullptr; }
int32_t DataGridZeilenbereich::ZeileBei(double) const { return -1; }
DataGridZeilenbereich::Streifen DataGridZeilenbereich::ZeileLage(int32_t) const { return {}; }
double DataGridZeilenbereich::DetailsBreite() const { return 0; }
bool DataGridZeilenbereich::ImFenster(int32_t) const { return true; }
int32_t DataGridZeilenbereich::GanzSichtbareZeilen() const { return -1; }
void DataGridZeilenbereich::Aendere(const ZeilenAenderung&) {}
void DataGridZeilenbereich::ZeigeZeileNeu(int32_t) {}
void DataGridZeilenbereich::AktualisiereAuswahl() {}
void DataGridZeilenbereich::SpaltenNeuAufbauen() {}

} // namespace Tervan::UI::Controls
