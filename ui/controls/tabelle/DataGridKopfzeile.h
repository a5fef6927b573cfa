#pragma once

#include "ui/controls/tabelle/DataGridColumn.h"
#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Controls {

/// The headers of a grid's columns, with the fields of the filter row. Here columns are sorted, moved and
/// made wider.
class DataGridKopfzeile : public FrameworkElement {
    TERVAN_KLASSE(DataGridKopfzeile, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Shows the headers of that grid as they are now.
    void Verbinde(DataGrid& grid);
    void ZeigeFilter(const DataGridColumn& spalte);
    /// As the rows have scrolled. `links`: the width of the row headers.
    void SetzeVersatz(double versatz, double links);
    /// What the header of a column wants; 0 where it has none.
    double NatuerlicheBreite(int32_t spalte) const;
};

} // namespace Tervan::UI::Controls
