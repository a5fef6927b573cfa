/*
 * Holds the row source that the grid shows and moves the grid's change listener along when another
 * source is set. Rows keep the order and number of that source, and each of them shows its cells.
 */
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

SortierteQuelle* Zeilenansicht::Sicht() const { return Als<SortierteQuelle>(angezeigt_); }
void Zeilenansicht::SetzeQuelle(Ref<Zeilenquelle> quelle) {
    // Made from the same object and method each time, so that the removal matches what an earlier
    // call added. The old source must lose it before angezeigt_ is overwritten.
    const Rueckruf<const ZeilenAenderung&> hoerer{&grid_, &DataGrid::QuelleGeaendert};
    if (angezeigt_)
        angezeigt_->Geaendert -= hoerer;
    gebunden_ = quelle;
    angezeigt_ = std::move(quelle);
    if (angezeigt_)
        angezeigt_->Geaendert += hoerer;
}
void Zeilenansicht::KopfGeklickt(DataGridColumn&, bool) {}
void Zeilenansicht::VerwerfeSortierung() {}
bool Zeilenansicht::HatFilter() const { return false; }
void Zeilenansicht::WendeFilterAn() {}
void Zeilenansicht::Anheften(const Ref<Objekt>&) {}
ObservableCollection& Zeilenansicht::GroupColumns() {
    throw InvalidOperationException(u"Noch keine Gruppen.");
}
const Gruppierung* Zeilenansicht::Gruppen() { return nullptr; }
void Zeilenansicht::SchalteGruppe(int32_t, int32_t) {}
bool Zeilenansicht::ZeigtZellen(int32_t) { return true; }
int32_t Zeilenansicht::SichtbareZeile(int32_t ziel, int32_t, int32_t) { return ziel; }
void Zeilenansicht::ZeilenGeaendert() {}
void Zeilenansicht::SpaltenGeaendert() {}

} // namespace Tervan::UI::Controls
