#pragma once

#include "ui/controls/tabelle/DataGridColumn.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class DataGridRow;

class DataGridCell : public Control {
    TERVAN_KLASSE(DataGridCell, Control, u"Tervan.UI.Controls")

public:
    DataGridCell(DataGridRow& zeile, DataGridColumn& spalte);

    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsCurrent)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsEditing)

    DataGridColumn& Spalte() const { return *spalte_; }
    UIElement& Element() const { return *element_; }
    /// The editor takes the place of the value.
    void ZeigeEditor(Ref<UIElement> editor);
    void EntferneEditor();
    /// After the next layout, the grid gives the editor the focus.
    void FokussiereNachLayout();

private:
    friend class DataGridRow;
    Ref<DataGridColumn> spalte_;
    Ref<UIElement> element_;
};

/// One row of a grid. When it scrolls out of sight, it is used for another one.
class DataGridRow : public Control {
    TERVAN_KLASSE(DataGridRow, Control, u"Tervan.UI.Controls")

public:
    explicit DataGridRow(DataGrid& grid) : grid_(grid) {}

    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    TERVAN_LESBARE_EIGENSCHAFT(int32_t, AlternationIndex)

    DataGrid& Grid() const { return grid_; }
    int32_t Index() const { return index_; } // -1 while it shows none
    const Zeilenquelle::Zeile& Inhalt() const { return inhalt_; }
    std::span<const Ref<DataGridCell>> Zellen() const { return zellen_; }
    /// What the cells of a column want; 0 where it has none.
    double NatuerlicheBreite(int32_t spalte) const;

    void Zeige(int32_t index, const Zeilenquelle::Zeile& inhalt, bool erzwingen);
    void ZeigeZellen();
    void Parke();

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    DataGrid& grid_;
    int32_t index_ = -1;
    Zeilenquelle::Zeile inhalt_;
    std::vector<Ref<DataGridCell>> zellen_;
};

} // namespace Tervan::UI::Controls
