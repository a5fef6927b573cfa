#pragma once

#include "ui/layout/Panel.h"
#include "ui/layout/TableLayoutStyle.h"

namespace Tervan::UI::Layout {

/// Which way a table grows that has a number of columns as well as of rows; one that lacks either grows
/// there.
enum class TableLayoutPanelGrowStyle : uint8_t { FixedSize, AddRows, AddColumns };
TERVAN_AUFZAEHLUNG(TableLayoutPanelGrowStyle, FixedSize, AddRows, AddColumns)

enum class TableLayoutPanelCellBorderStyle : uint8_t { None, Single };
TERVAN_AUFZAEHLUNG(TableLayoutPanelCellBorderStyle, None, Single)

struct TableLayoutPanelCellPosition {
    int32_t Column = -1, Row = -1;
    TERVAN_VERBUND(TableLayoutPanelCellPosition, Column, Row)
};

/// A table whose children need not say where they stand: they fill the free cells
/// in order. Within its cell a child is placed by AnchorPanel's Anchor and Dock.
class TableLayoutPanel : public Panel {
    TERVAN_KLASSE(TableLayoutPanel, Panel, u"Tervan.UI.Layout")

public:
    /// Of lines between cells that have no brush of their own.
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Gitterlinie{u"Theme.GitterLinie"};

    TableLayoutStyleCollection<ColumnStyle> ColumnStyles{*this};
    TableLayoutStyleCollection<RowStyle> RowStyles{*this};

    // 0: as many as it takes.
    TERVAN_EIGENSCHAFT(int32_t, ColumnCount)
    TERVAN_EIGENSCHAFT(int32_t, RowCount)
    TERVAN_EIGENSCHAFT(TableLayoutPanelGrowStyle, GrowStyle)
    TERVAN_EIGENSCHAFT(TableLayoutPanelCellBorderStyle, CellBorderStyle)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, CellBorderBrush)

    // -1: anywhere. A child that says both gets that cell, whatever else is there.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, Column)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, Row)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, ColumnSpan)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, RowSpan)

protected:
    void PruefeNeuesKind(UIElement* kind) override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& dc) override;

private:
    bool IstFest() const;
    double Linie() const { return CellBorderStyle() == TableLayoutPanelCellBorderStyle::Single ? 1 : 0; }
    /// Nowhere for children that came since the last measure.
    TableLayoutPanelCellPosition Zelle(size_t kind) const {
        return kind < zellen_.size() ? zellen_[kind] : TableLayoutPanelCellPosition();
    }
    void Platziere(const Kinderfolge<UIElement>& kinder);
    std::vector<double> Breiten(const Kinderfolge<UIElement>& kinder, double verfuegbar) const;
    std::vector<double> Hoehen(const Kinderfolge<UIElement>& kinder, double verfuegbar) const;

    // Of the last measure; the cells are in the order of the children.
    std::vector<TableLayoutPanelCellPosition> zellen_;
    size_t spalten_ = 0, zeilen_ = 0;
    // Of the last arrange, for the lines.
    std::vector<double> breiten_, hoehen_;
};

} // namespace Tervan::UI::Layout
