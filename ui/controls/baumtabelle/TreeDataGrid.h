#pragma once

#include "ui/controls/baumtabelle/Baumfolge.h"
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

class DataGridExpanderCell;

/// A table whose rows are the expanded part of a tree. One of its columns is a DataGridExpanderColumn:
///
///     auto grid = Neu<TreeDataGrid>();
///     grid->SetBaum(Neu<BaumdatenVon<Variable>>([](Variable& v) { return v.Felder(); }));
///     grid->Columns().Add(Neu<DataGridExpanderColumn>(name));
///     grid->SetRoots(variablen);
///
/// Sorting sorts the children of each node.
class TreeDataGrid : public DataGrid {
    TERVAN_KLASSE(TreeDataGrid, DataGrid, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")

public:
    ~TreeDataGrid() override { folge_->Ordne = {}, folge_->Vergleiche = {}; } // others may hold the rows

    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, Roots)
    TERVAN_EIGENSCHAFT(Ref<Baumdaten>, Baum)
    /// Of each level.
    TERVAN_EIGENSCHAFT(double, Indent)

    void Expand(const Ref<Objekt>& knoten) { Klappe(knoten, true); }
    void Collapse(const Ref<Objekt>& knoten) { Klappe(knoten, false); }
    void Toggle(const Ref<Objekt>& knoten);
    /// With everything below it.
    void ExpandSubtree(const Ref<Objekt>& knoten);
    /// 0 for roots; -1 for a node that isn't shown.
    int32_t GetLevel(const Ref<Objekt>& knoten) const;

    const Baumfolge& Folge() const { return *folge_; }
    /// Where a row of the grid stands among the rows of the tree, of which filters hide some; -1 for none.
    int32_t OrtInFolge(int32_t zeile) const;
    /// For the expander column: where the node of a cell stands.
    void ZeigeKnoten(DataGridExpanderCell& zelle, Ref<Objekt> knoten, bool glyphe) const;

protected:
    void Aufbau() override;
    bool SortiereSelbst(DataGridColumn& spalte, bool additiv) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateRowPeer(DataGridRow& zeile) override;

private:
    static void RichteKlasseEin();
    void RootsGeaendert() { folge_->Lies(Roots()); }
    void BaumGeaendert();
    void EinzugGeaendert();

    void Klappe(const Ref<Objekt>& knoten, bool offen);
    bool BearbeitetUnter(const Objekt& knoten) const;
    void Ordne(Baumfolge::Knotenliste& geschwister);
    int Vergleiche(Objekt* a, Objekt* b);

    void VorTaste(Eingabe::KeyEventArgs& e);
    bool Taste(Eingabe::Key taste, int32_t ort);
    bool Waehle(int32_t ort);

    const Ref<Baumfolge> folge_ = Neu<Baumfolge>();
    std::vector<Ref<DataGridColumn>> sortierspalten_;
    Sortierlauf lauf_;
};

} // namespace Tervan::UI::Controls
