#pragma once

#include "ui/controls/tabellendaten/Zeilenquelle.h"
#include "ui/controls/tabellendaten/Zellbindung.h"
#include "ui/core/UIElement.h"
#include "ui/layout/GridLength.h"

namespace Tervan::UI::Controls {

class DataGrid;
class DataGridColumnHeader;

enum class ListSortDirection : uint8_t { Ascending, Descending };
TERVAN_AUFZAEHLUNG(ListSortDirection, Ascending, Descending)

/// What a change of a column asks of its grid.
enum class SpaltenAenderung : uint8_t {
    Abmessung,  // lay the columns out again
    Zellaufbau, // make the cells anew
    Kopfinhalt, // show the header again
};
TERVAN_AUFZAEHLUNG(SpaltenAenderung, Abmessung, Zellaufbau, Kopfinhalt)

/// A column of a data grid. It knows what its cells look like, and how their values are compared, copied and
/// edited. The grid calls it for one row after the other, so it keeps nothing of a row.
class DataGridColumn : public TervanObject {
    TERVAN_KLASSE(DataGridColumn, TervanObject, u"Tervan.UI.Controls")

public:
    DataGridColumn();
    ~DataGridColumn() override;

    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    TERVAN_EIGENSCHAFT(Layout::GridLength, Width)
    TERVAN_EIGENSCHAFT(double, MinWidth) // wins over MaxWidth
    TERVAN_EIGENSCHAFT(double, MaxWidth)
    TERVAN_EIGENSCHAFT(UI::Visibility, Visibility)
    TERVAN_EIGENSCHAFT(bool, IsReadOnly)
    TERVAN_EIGENSCHAFT(bool, CanUserSort)
    TERVAN_EIGENSCHAFT(bool, CanUserResize)
    TERVAN_EIGENSCHAFT(bool, CanUserReorder)
    TERVAN_EIGENSCHAFT(std::u16string, SortMemberPath)
    /// Which rows are shown, see Spaltenfilter.
    TERVAN_EIGENSCHAFT(std::u16string, FilterText)
    TERVAN_EIGENSCHAFT(std::optional<ListSortDirection>, SortDirection)
    /// The place among the columns as they are shown; -1 for the last.
    TERVAN_EIGENSCHAFT(int32_t, DisplayIndex)

    bool IstSichtbar() const { return Visibility() == UI::Visibility::Visible; }
    /// Null for a column that stands in no grid.
    DataGrid* Grid() const { return grid_; }
    DataGridColumnHeader* Kopf() const;
    /// Whether it is that column or shows its cells.
    virtual bool Zeigt(const DataGridColumn& spalte) const { return this == &spalte; }

    // The cells: what kinds of columns decide ------------------------------------------------

    /// Shows the value of one row after the other.
    virtual Ref<UIElement> ErzeugeElement() = 0;
    virtual void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) = 0;
    /// The values that it shows; the cells follow their changes.
    virtual std::vector<Ref<Zellbindung>> Bindungen() const { return {}; }
    virtual int Vergleiche(Sortierlauf& /*lauf*/, Objekt* /*a*/, Objekt* /*b*/) { return 0; }
    /// The text of the cell for copies and exports. Answers its length.
    virtual size_t FormatiereKopie(Objekt* /*item*/, std::span<char16_t> /*ziel*/, const Kultur& /*kultur*/) {
        return 0;
    }
    /// The same of what the cell shows, for those who have it read out.
    virtual size_t FormatiereAnzeige(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) {
        return FormatiereKopie(item, ziel, kultur);
    }
    virtual std::u16string SortierSchluessel() const { return SortMemberPath(); }
    /// Rows are at least as high as these cells want.
    virtual bool BestimmtZeilenhoehe() const { return false; }

    // Editing --------------------------------------------------------------------------------

    virtual bool IstBearbeitbar() const = 0;
    /// Null: it has none.
    virtual Ref<UIElement> ErzeugeEditor() { return nullptr; }
    /// `eingabe`: what the user typed to begin. False when there is nothing to edit.
    virtual bool ZeigeImEditor(UIElement& /*editor*/, Objekt* /*item*/,
                               const std::optional<std::u16string>& /*eingabe*/) {
        return true;
    }
    virtual void FokussiereEditor(UIElement& editor, bool allesWaehlen);
    /// Writes the editor's value into the row. False with an error for the user when that fails.
    virtual bool Uebernimm(UIElement& /*editor*/, Objekt* /*item*/, std::u16string& /*fehler*/) {
        return true;
    }
    virtual void GibEditorFrei(UIElement& /*editor*/) {}
    /// Cells that a click changes at once, without an editor.
    virtual bool IstSofortSchalter() const { return false; }
    virtual bool Schalte(Objekt* /*item*/, std::u16string& /*fehler*/) { return false; }

protected:
    /// It has joined a grid, or left its own: null.
    virtual void BesitzerGewechselt(DataGrid* /*grid*/) {}
    void Melde(SpaltenAenderung aenderung);
    /// For the metadata of properties.
    template <SpaltenAenderung Aenderung>
    void Melde() {
        Melde(Aenderung);
    }

private:
    friend class DataGridColumnCollection;
    friend class DataGridExpanderColumn; // owns a column that stands in no collection
    void SchreibschutzGeaendert();
    void FilterGeaendert();
    void StelleGeaendert();
    void Binde(DataGrid* grid);
    /// The grid is dying.
    virtual void Verlasse() { grid_ = nullptr, kopf_ = nullptr; }

    DataGrid* grid_ = nullptr;
    Ref<DataGridColumnHeader> kopf_;
};

/// A column that shows a value of its rows.
class DataGridBoundColumn : public DataGridColumn {
    TERVAN_KLASSE(DataGridBoundColumn, DataGridColumn, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Zellbindung>, Binding)

    std::vector<Ref<Zellbindung>> Bindungen() const override { return {Binding()}; }
    int Vergleiche(Sortierlauf& lauf, Objekt* a, Objekt* b) override;
    size_t FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) override;
    bool IstBearbeitbar() const override { return Binding() && Binding()->IstBearbeitbar(); }
    /// False, perhaps with an error for the user, when the text doesn't fit.
    virtual bool SchreibeEingefuegt(Objekt* item, std::u16string_view text, std::u16string& fehler);
};

} // namespace Tervan::UI::Controls
