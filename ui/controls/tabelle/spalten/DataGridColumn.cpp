/*
 * Passes changes of a column's properties on to its grid and supplies what bound columns share.
 * Changes of size, cells or header go through Melde with the matching SpaltenAenderung; write
 * protection, filter and display place go straight to the part of the grid that handles them.
 * Without a grid such a change is just stored, until Binde ties the column to one and makes its
 * header. Bound columns compare, format and write by their binding and give neutral answers while
 * they have none.
 */
#include "ui/controls/tabelle/spalten/DataGridColumn.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/controls/ueberlagerung/FokusHilfe.h"

namespace Tervan::UI::Controls {

// Properties ---------------------------------------------------------------------------------------

using enum SpaltenAenderung;

TERVAN_DEFINIERE(DataGridColumn, HeaderProperty, .Changed = &DataGridColumn::Melde<Kopfinhalt>);
TERVAN_DEFINIERE(DataGridColumn, WidthProperty, .Changed = &DataGridColumn::Melde<Abmessung>);
// The lower bound has to be finite, while MaxWidth may be infinite for no bound at all. NaN fails
// both checks, since comparisons with it are false.
TERVAN_DEFINIERE(
    DataGridColumn, MinWidthProperty, .DefaultValue = 20, .Changed = &DataGridColumn::Melde<Abmessung>,
    .Validate = [](double wert) { return std::isfinite(wert) && wert >= 0; });
TERVAN_DEFINIERE(
    DataGridColumn, MaxWidthProperty, .DefaultValue = std::numeric_limits<double>::infinity(),
    .Changed = &DataGridColumn::Melde<Abmessung>, .Validate = [](double wert) { return wert >= 0; });
TERVAN_DEFINIERE(DataGridColumn, VisibilityProperty, .Changed = &DataGridColumn::Melde<Zellaufbau>,
                 .Validate = IstMitglied<UI::Visibility>);
TERVAN_DEFINIERE(DataGridColumn, IsReadOnlyProperty, .Changed = &DataGridColumn::SchreibschutzGeaendert);
TERVAN_DEFINIERE(DataGridColumn, CanUserSortProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGridColumn, CanUserResizeProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGridColumn, CanUserReorderProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGridColumn, SortMemberPathProperty);
TERVAN_DEFINIERE(DataGridColumn, FilterTextProperty, .Changed = &DataGridColumn::FilterGeaendert);
TERVAN_DEFINIERE(DataGridColumn, SortDirectionProperty, .Changed = &DataGridColumn::Melde<Kopfinhalt>);
// A column may be given its place before it joins a grid, so the value isn't held against the
// number of columns here.
TERVAN_DEFINIERE(
    DataGridColumn, DisplayIndexProperty, .DefaultValue = -1, .Changed = &DataGridColumn::StelleGeaendert,
    .Validate = [](int32_t wert) { return wert >= -1; });

void DataGridColumn::SchreibschutzGeaendert() {
    if (grid_)
        grid_->Bearbeitung.SpalteSchreibschutz(*this);
}

void DataGridColumn::FilterGeaendert() {
    if (!grid_)
        return;
    // The grid can be without a header row; the rows are filtered all the same.
    if (auto* kopfzeile = grid_->Kopfzeile())
        kopfzeile->ZeigeFilter(*this);
    grid_->Ansicht.WendeFilterAn();
}

void DataGridColumn::StelleGeaendert() {
    if (grid_)
        grid_->Anordnung.AnzeigeStelleGeaendert(*this);
}

void DataGridColumn::Melde(SpaltenAenderung aenderung) {
    if (grid_)
        grid_->SpalteGeaendert(*this, aenderung);
}

// The grid -----------------------------------------------------------------------------------------

DataGridColumn::DataGridColumn() = default;
DataGridColumn::~DataGridColumn() = default;

DataGridColumnHeader* DataGridColumn::Kopf() const { return kopf_.get(); }

// Joins the grid, or leaves it with null. grid_ is set first, so BesitzerGewechselt can already
// use Grid(), while Kopf() still gives what it gave before. Each call with a grid makes a new
// header.
void DataGridColumn::Binde(DataGrid* grid) {
    grid_ = grid;
    BesitzerGewechselt(grid);
    kopf_ = grid ? Neu<DataGridColumnHeader>(*this) : nullptr;
    if (kopf_)
        kopf_->Aktualisiere();
}

// An editor in which nothing is found to focus is left alone. The flag has no effect here; a
// column that can select its text has to override this.
void DataGridColumn::FokussiereEditor(UIElement& editor, bool) {
    if (auto* element = FokusHilfe::Suche(editor))
        element->Focus();
}

// Bound columns --------------------------------------------------------------------------------------

TERVAN_DEFINIERE(DataGridBoundColumn, BindingProperty, .Changed = &DataGridBoundColumn::Melde<Zellaufbau>);

// Without a binding all rows count as equal, so the column gives them no order.
int DataGridBoundColumn::Vergleiche(Sortierlauf& lauf, Objekt* a, Objekt* b) {
    auto* bindung = Binding();
    return bindung ? lauf.Vergleiche(*bindung, a, b) : 0;
}

size_t DataGridBoundColumn::FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) {
    auto* bindung = Binding();
    return bindung ? bindung->Formatiere(item, ziel, {}, kultur) : 0;
}

// False with an empty error means that there is no binding to write to; a refused text comes with
// the binding's message. The text is read in the current culture, whereas FormatiereKopie gets its
// culture from the caller.
bool DataGridBoundColumn::SchreibeEingefuegt(Objekt* item, std::u16string_view text, std::u16string& fehler) {
    fehler.clear();
    auto* bindung = Binding();
    if (!bindung)
        return false;
    fehler = bindung->SchreibeText(item, text, Kultur::Aktuell());
    return fehler.empty();
}

} // namespace Tervan::UI::Controls
