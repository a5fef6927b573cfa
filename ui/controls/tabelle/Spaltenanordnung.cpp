/*
 * Translates between the columns of a grid and their positions, working directly on the grid's own
 * column collection and keeping no copy of it.
 */
#include "ui/controls/tabelle/Spaltenanordnung.h"

#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

double Spaltenanordnung::SpaltenBreite(int32_t) const { return 0; }
double Spaltenanordnung::SpaltenLage(int32_t) const { return 0; }
bool Spaltenanordnung::IstEingefroren(int32_t) const { return false; }
double Spaltenanordnung::FrostBreite() const { return 0; }
// Checks the range and returns the position unchanged: with three columns, 2 gives 2, while 3 and
// -1 both give -1.
int32_t Spaltenanordnung::IndexBei(int32_t position) const {
    return position >= 0 && position < grid_.Columns().Count() ? position : -1;
}
// The result counts within Columns(). Tabellenausgabe keeps it for each column and compares it
// with the bounds of the selected cell ranges.
int32_t Spaltenanordnung::StelleVon(const DataGridColumn* spalte) const {
    return grid_.Columns().IndexOf(spalte);
}
const std::vector<Ref<DataGridColumn>>& Spaltenanordnung::SichtbareSpalten() const {
    // Static because the method returns a reference, which has to outlive the call.
    static const std::vector<Ref<DataGridColumn>> keine;
    return keine;
}
int32_t Spaltenanordnung::SichtbarePosition(const DataGridColumn&) const { return -1; }
void Spaltenanordnung::VerteileBreiten(double, std::span<const Ref<DataGridRow>>) {}
bool Spaltenanordnung::IstGemessen(int32_t) const { return false; }
void Spaltenanordnung::VergissGemessene() {}
void Spaltenanordnung::ZieheBreite(int32_t, double) {}
void Spaltenanordnung::MesseSpalteNeu(int32_t) {}
bool Spaltenanordnung::VerschiebeSpalte(DataGridColumn&, int32_t) { return false; }
void Spaltenanordnung::SpaltenGeaendert(const NotifyCollectionChangedEventArgs&) {}
void Spaltenanordnung::AnzeigeStelleGeaendert(DataGridColumn&) {}
void Spaltenanordnung::SichtbarkeitGeaendert() {}
void Spaltenanordnung::FrostGeaendert() {}
void Spaltenanordnung::Beschneide(UIElement&, double, double, double) {}

} // namespace Tervan::UI::Controls
