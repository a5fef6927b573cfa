/*
 * Keeps a grid's columns in the order of the list and takes a change through fixed steps: check,
 * change the list, bind or release the column, tell the grid, then raise CollectionChanged. A
 * column that is removed loses its grid, its header and its sort direction, and can then join
 * another grid.
 */
#include "ui/controls/tabelle/spalten/DataGridColumnCollection.h"

#include "basis/zahlen/Zahl.h"
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

// Columns may outlive the grid, and without this they would keep a pointer to it.
DataGridColumnCollection::~DataGridColumnCollection() {
    for (const auto& spalte : spalten_)
        spalte->Verlasse();
}

DataGridColumn& DataGridColumnCollection::operator[](int32_t index) const {
    if (index < 0 || index >= Count())
        throw ArgumentOutOfRangeException(u"index");
    return *spalten_[size_t(index)];
}

int32_t DataGridColumnCollection::IndexOf(const DataGridColumn* spalte) const {
    const auto ort = std::find(spalten_.begin(), spalten_.end(), spalte);
    return ort == spalten_.end() ? -1 : int32_t(ort - spalten_.begin());
}

// All checks come before the first change, so a refused column leaves the list as it was. The
// index may equal Count(), which appends.
void DataGridColumnCollection::Insert(int32_t index, Ref<DataGridColumn> spalte) {
    grid_.PruefeZugriff();
    if (index < 0 || index > Count())
        throw ArgumentOutOfRangeException(u"index");
    if (!spalte)
        throw ArgumentNullException(u"spalte");
    if (spalte->Grid())
        throw InvalidOperationException(
            u"Die Spalte gehört schon zu einem DataGrid und kann nicht zusätzlich in diesem stehen.");
    if (Count() == MaxSpalten)
        throw InvalidOperationException(u"Ein DataGrid nimmt höchstens " + ZahlText(MaxSpalten) +
                                        u" Spalten auf.");
    spalten_.insert(spalten_.begin() + index, spalte);
    spalte->Binde(&grid_);
    Melde({NotifyCollectionChangedAction::Add, {spalte}, index});
}

void DataGridColumnCollection::RemoveAt(int32_t index) {
    grid_.PruefeZugriff();
    // Holds the column past the erase, which drops the collection's own reference.
    const Ref<DataGridColumn> spalte = &(*this)[index];
    spalten_.erase(spalten_.begin() + index);
    Entlasse(*spalte);
    Melde({NotifyCollectionChangedAction::Remove, {}, -1, {spalte}, index});
}

void DataGridColumnCollection::Clear() {
    grid_.PruefeZugriff();
    if (spalten_.empty())
        return;
    // The list is emptied first, so code that runs while a column is released sees a Count() of 0.
    for (const auto& spalte : std::exchange(spalten_, {}))
        Entlasse(*spalte);
    Melde({});
}

// The order matters: once its grid is gone, the column can reset its sort direction without a
// report to the grid it has left.
void DataGridColumnCollection::Entlasse(DataGridColumn& spalte) {
    spalte.Binde(nullptr);
    spalte.SetSortDirection(std::nullopt);
}

void DataGridColumnCollection::Melde(const NotifyCollectionChangedEventArgs& e) {
    grid_.SpaltenStrukturGeaendert(e);
    CollectionChanged(e);
}

} // namespace Tervan::UI::Controls
