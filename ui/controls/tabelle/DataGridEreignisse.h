/*
 * Defines what the events of a data grid carry to their handlers. Facts such as the column, the
 * row or the items are const, while handlers answer through the writable fields Cancel and
 * NewItem. Events about one column share a base that refuses a missing column, so handlers can use
 * Column without a null test.
 */
#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/core/RoutedEvent.h"

namespace Tervan::UI::Controls {

struct DataGridSelectionChangedEventArgs : RoutedEventArgs {
    explicit DataGridSelectionChangedEventArgs(const UI::RoutedEvent<DataGridSelectionChangedEventArgs>& e)
        : RoutedEventArgs(e, Abgeleitet()) {}
    int32_t Hinzugekommen = 0, Weggefallen = 0; // numbers of rows
};

/// Of events about one column.
struct DataGridColumnEventArgs : RoutedEventArgs {
    DataGridColumnEventArgs(const UI::RoutedEvent<DataGridColumnEventArgs>& e, Ref<DataGridColumn> column)
        : DataGridColumnEventArgs(e, std::move(column), Abgeleitet()) {}
    const Ref<DataGridColumn> Column;

protected:
    // For derived types: their events are typed for their own arguments, so they arrive here as
    // the general RoutedEvent<>. The tag tells this constructor from the public one.
    DataGridColumnEventArgs(const UI::RoutedEvent<>& e, Ref<DataGridColumn> column, Abgeleitet)
        : RoutedEventArgs(e, Abgeleitet()), Column(std::move(column)) {
        // Tests the member, because the parameter has already been moved from.
        if (!Column)
            throw ArgumentNullException(u"column");
    }
};

/// Who handles it sorts, or doesn't.
struct DataGridSortingEventArgs : DataGridColumnEventArgs {
    DataGridSortingEventArgs(const UI::RoutedEvent<DataGridSortingEventArgs>& e, Ref<DataGridColumn> column)
        : DataGridColumnEventArgs(e, std::move(column), Abgeleitet()) {}
};

struct DataGridBeginningEditEventArgs : DataGridColumnEventArgs {
    DataGridBeginningEditEventArgs(const UI::RoutedEvent<DataGridBeginningEditEventArgs>& e,
                                   Ref<DataGridColumn> column, int32_t row)
        : DataGridColumnEventArgs(e, std::move(column), Abgeleitet()), Row(row) {}
    const int32_t Row;
    bool Cancel = false;
};

enum class DataGridEditAction : uint8_t { Cancel, Commit };
TERVAN_AUFZAEHLUNG(DataGridEditAction, Cancel, Commit)

struct DataGridCellEditEndingEventArgs : DataGridColumnEventArgs {
    DataGridCellEditEndingEventArgs(const UI::RoutedEvent<DataGridCellEditEndingEventArgs>& e,
                                    Ref<DataGridColumn> column, int32_t row, DataGridEditAction action)
        : DataGridColumnEventArgs(e, std::move(column), Abgeleitet()), Row(row), Action(action) {}
    const int32_t Row;
    // Tells how the edit is ending; the Cancel field below is the handler's answer and not the
    // same as DataGridEditAction::Cancel.
    const DataGridEditAction Action;
    bool Cancel = false; // the editor stays open; only a commit can be refused
};

struct DataGridRowsDeletingEventArgs : RoutedEventArgs {
    DataGridRowsDeletingEventArgs(const UI::RoutedEvent<DataGridRowsDeletingEventArgs>& e,
                                  std::vector<Ref<Objekt>> items)
        : RoutedEventArgs(e, Abgeleitet()), Items(std::move(items)) {}
    // Holds its own references, so the items live at least as long as these arguments. A handler
    // can refuse the deletion as a whole but cannot change the list.
    const std::vector<Ref<Objekt>> Items;
    bool Cancel = false;
};

struct DataGridAddingNewItemEventArgs : RoutedEventArgs {
    explicit DataGridAddingNewItemEventArgs(const UI::RoutedEvent<DataGridAddingNewItemEventArgs>& e)
        : RoutedEventArgs(e, Abgeleitet()) {}
    // Null until a handler supplies an item.
    Ref<Objekt> NewItem;
};

} // namespace Tervan::UI::Controls
