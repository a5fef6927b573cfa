#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

/// The columns of a grid, in the order in which they were added; DisplayIndex tells where each is shown. A
/// column stands in one grid at most.
class DataGridColumnCollection {
public:
    explicit DataGridColumnCollection(DataGrid& grid) : grid_(grid) {}
    DataGridColumnCollection(const DataGridColumnCollection&) = delete;
    ~DataGridColumnCollection();

    int32_t Count() const { return int32_t(spalten_.size()); }
    DataGridColumn& operator[](int32_t index) const;
    int32_t IndexOf(const DataGridColumn* spalte) const;
    bool Contains(const DataGridColumn* spalte) const { return IndexOf(spalte) >= 0; }
    auto begin() const { return spalten_.begin(); }
    auto end() const { return spalten_.end(); }

    void Add(Ref<DataGridColumn> spalte) { Insert(Count(), std::move(spalte)); }
    void Insert(int32_t index, Ref<DataGridColumn> spalte);
    void RemoveAt(int32_t index);
    void Clear();

    /// Raised when the grid has taken the change over.
    Ereignis<const NotifyCollectionChangedEventArgs&> CollectionChanged;

    static constexpr int32_t MaxSpalten = 1000;

private:
    static void Entlasse(DataGridColumn& spalte);
    void Melde(const NotifyCollectionChangedEventArgs& e);

    DataGrid& grid_;
    std::vector<Ref<DataGridColumn>> spalten_;
};

} // namespace Tervan::UI::Controls
