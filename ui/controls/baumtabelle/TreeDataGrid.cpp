/*
 * Shows a tree as a table: the DataGrid gets the flat list folge_ as its source, and keys,
 * triangles and automation expand or collapse nodes in that list. Two kinds of row numbers meet
 * here, positions in the grid and places in folge_, and a view may lie between them. OrtInFolge
 * and Waehle translate; levels and parents can be asked only by place. Sorting works inside folge_
 * on one set of siblings at a time, so that children stay below their parent.
 */
#include "ui/controls/baumtabelle/TreeDataGrid.h"

#include "ui/controls/baumtabelle/DataGridExpanderColumn.h"
#include "ui/controls/listen/Zeilenfokus.h"
#include "ui/controls/tabelle/zeilen/DataGridRowAutomationPeer.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::UI::Automation::Peers {

using Controls::TreeDataGrid;

// Presents a row to automation with its level and whether it is expanded. It keeps no state of its
// own but asks the tree on each call, so it can't fall behind when a row gets another node.
class TreeDataGridRowAutomationPeer final : public DataGridRowAutomationPeer,
                                            public Provider::IExpandCollapseProvider {
    TERVAN_KLASSE(TreeDataGridRowAutomationPeer, DataGridRowAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using DataGridRowAutomationPeer::DataGridRowAutomationPeer;

    int32_t GetLevel() const override {
        const int32_t ort = Knoten() ? Baum().OrtInFolge(Element().Index()) : -1;
        // Automation counts levels from 1, the list from 0: a root has Tiefe 0 and reports 1. So 0
        // is left to mean a row without a node.
        return ort >= 0 ? Baum().Folge().An(ort).Tiefe + 1 : 0;
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = DataGridRowAutomationPeer::GetZustand();
        const bool offen = ExpandCollapseState() == Automation::ExpandCollapseState::Expanded;
        return offen ? zustand | AutomationZustand::Aufgeklappt : zustand;
    }
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::ExpandCollapse ? this
                                                          : DataGridRowAutomationPeer::GetPattern(muster);
    }

    Automation::ExpandCollapseState ExpandCollapseState() const override {
        const Ref<Objekt> knoten = Knoten();
        // Children are asked for first: a node still marked as open after it has lost its children
        // counts as a leaf, not as expanded.
        return !knoten || !Baum().Folge().HatKinder(knoten) ? Automation::ExpandCollapseState::LeafNode
               : Baum().Folge().IstOffen(knoten)            ? Automation::ExpandCollapseState::Expanded
                                                            : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override {
        Pruefe(u"Aufklappen");
        Baum().Expand(Knoten());
    }
    void Collapse() override {
        Pruefe(u"Zuklappen");
        Baum().Collapse(Knoten());
    }

private:
    TreeDataGrid& Baum() const { return static_cast<TreeDataGrid&>(Element().Grid()); }
    /// Null while the row shows none.
    Ref<Objekt> Knoten() const { return Baum().ZeileBei(Element().Index()); }
    void Pruefe(std::u16string_view aktion) const {
        Aktives(aktion);
        Index();
        // A row without a node is a leaf here too, so Expand and Collapse throw this instead of
        // passing null on.
        if (ExpandCollapseState() == Automation::ExpandCollapseState::LeafNode)
            throw InvalidOperationException(u"Der Knoten hat keine Kinder.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(TreeDataGrid, RootsProperty, .Changed = &TreeDataGrid::RootsGeaendert);
TERVAN_DEFINIERE(TreeDataGrid, BaumProperty, .Changed = &TreeDataGrid::BaumGeaendert);
TERVAN_DEFINIERE(
    TreeDataGrid, IndentProperty, .DefaultValue = 16, .Changed = &TreeDataGrid::EinzugGeaendert,
    .Validate = [](double wert) { return std::isfinite(wert) && wert >= 0; });

void TreeDataGrid::RichteKlasseEin() {
    // The preview event comes before the ordinary one, so the tree can take an arrow key before it
    // moves the current cell.
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &TreeDataGrid::VorTaste);
}

void TreeDataGrid::Aufbau() {
    DataGrid::Aufbau();
    SetItemsSource(folge_);
}

void TreeDataGrid::BaumGeaendert() {
    folge_->Baum = Baum();
    // Baum is a plain field of the list, which doesn't notice the assignment; the rows must be
    // read again by hand.
    folge_->LiesNeu();
}

void TreeDataGrid::EinzugGeaendert() {
    // Only rows that exist now need this; later ones get the indent when ZeigeKnoten fills their
    // cells.
    for (const auto& zeile : Flaeche().Zeilen())
        zeile->ZeigeZellen();
}

// Nodes --------------------------------------------------------------------------------------------

void TreeDataGrid::Klappe(const Ref<Objekt>& knoten, bool offen) {
    if (!knoten)
        throw ArgumentNullException(u"knoten");
    // Collapsing would take away a row below the node that is being edited, so its input is
    // committed first. If the editor has to stay open, the node stays expanded. Expanding removes
    // no rows and needs no such check.
    if (offen || !BearbeitetUnter(*knoten) || Bearbeitung.UebernimmOderBleibe())
        folge_->Klappe(knoten, offen);
}

bool TreeDataGrid::BearbeitetUnter(const Objekt& knoten) const {
    int32_t ort = Bearbeitung.IstOffen() ? OrtInFolge(Bearbeitung.Zeile()) : -1;
    // Climbs from the edited row and starts with its parent, so editing the node's own row doesn't
    // count. If the edited place is 5, its parent 3 and that one's parent 0, the nodes at 3 and 0
    // are compared; then -1 ends the loop.
    while (ort >= 0 && (ort = folge_->ElternZeile(ort)) >= 0)
        if (folge_->An(ort).Knoten == &knoten)
            return true;
    return false;
}

// For null the second argument is false without asking the list, and Klappe throws.
void TreeDataGrid::Toggle(const Ref<Objekt>& knoten) { Klappe(knoten, knoten && !folge_->IstOffen(knoten)); }

void TreeDataGrid::ExpandSubtree(const Ref<Objekt>& knoten) {
    if (!knoten)
        throw ArgumentNullException(u"knoten");
    folge_->KlappeGanzAuf(knoten);
}

int32_t TreeDataGrid::GetLevel(const Ref<Objekt>& knoten) const {
    // Roots have level 0; -1 stands for null and for nodes that aren't shown. A node in several
    // rows still gets a single answer here.
    const int32_t index = knoten ? folge_->IndexOf(knoten) : -1;
    return index < 0 ? -1 : folge_->An(index).Tiefe;
}

int32_t TreeDataGrid::OrtInFolge(int32_t zeile) const {
    if (const auto* sicht = Ansicht.Sicht())
        return sicht->Basisort(zeile);
    // Without a view both numbers are the same. With 5 nodes, 4 stays 4, while 5, a row beyond the
    // nodes, gives -1; a negative number passes through, so callers need only test for below 0.
    return zeile < folge_->Count() ? zeile : -1;
}

void TreeDataGrid::ZeigeKnoten(DataGridExpanderCell& zelle, Ref<Objekt> knoten, bool glyphe) const {
    // A node may stand in several rows; the cell knows its own.
    const auto* zeile = zelle.Naechstes<DataGridRow>();
    const int32_t ort = zeile ? OrtInFolge(zeile->Index()) : -1;
    // If a node stands at level 1 in one row and at level 3 in another, each cell gets the level
    // of its own row. Only when the cell has no row, or its row holds another node by now, does
    // the level come from a search by node, and at least 0.
    const bool dort = ort >= 0 && folge_->An(ort).Knoten == knoten;
    const int32_t stufe = dort ? folge_->An(ort).Tiefe : std::max(GetLevel(knoten), 0);
    // Both are read before the call, since knoten is moved away in it.
    const bool kinder = folge_->HatKinder(knoten), offen = folge_->IstOffen(knoten);
    zelle.Zeige(std::move(knoten), {stufe, kinder, offen, Indent(), glyphe});
}

Ref<Automation::Peers::AutomationPeer> TreeDataGrid::OnCreateRowPeer(DataGridRow& zeile) {
    return Neu<Automation::Peers::TreeDataGridRowAutomationPeer>(zeile);
}

// Sorting ------------------------------------------------------------------------------------------

bool TreeDataGrid::SortiereSelbst(DataGridColumn& spalte, bool additiv) {
    // A plain sort drops the other columns but leaves the direction of this one, so repeated calls
    // go from none to ascending, descending and ascending again.
    if (!additiv) {
        for (const auto& andere : Columns())
            if (andere.get() != &spalte)
                andere->SetSortDirection(std::nullopt);
        sortierspalten_.clear();
    }
    // A column that already takes part keeps its rank, and only its direction turns.
    if (std::find(sortierspalten_.begin(), sortierspalten_.end(), &spalte) == sortierspalten_.end())
        sortierspalten_.push_back(&spalte);
    spalte.SetSortDirection(spalte.SortDirection() == ListSortDirection::Ascending
                                ? ListSortDirection::Descending
                                : ListSortDirection::Ascending);
    // Set only with the first sort; until then siblings have the order of the data.
    folge_->Ordne = [this](Baumfolge::Knotenliste& geschwister) { Ordne(geschwister); };
    folge_->Vergleiche = [this](Objekt* a, Objekt* b) {
        // A single comparison has no surrounding sort, so it begins a run of its own; Ordne hands
        // lauf_ to Sortiere instead.
        lauf_.Beginne();
        return Vergleiche(a, b);
    };
    folge_->LiesNeu();
    return true;
}

void TreeDataGrid::Ordne(Baumfolge::Knotenliste& geschwister) {
    // Columns that have left this grid drop out here, before their comparison could be asked for.
    std::erase_if(sortierspalten_, [&](const auto& spalte) { return spalte->Grid() != this; });
    if (sortierspalten_.empty() || geschwister.size() < 2)
        return;
    Baumfolge::Knotenliste sortierte;
    // The sort yields indices, not nodes: for A, B, C and the indices 2, 0, 1 the siblings become
    // C, A, B.
    for (int32_t index : SortierteQuelle::Sortiere(
             geschwister, [this](Objekt*a, Objekt*b) { return Vergleiche(a, b); }, &lauf_))
        sortierte.push_back(geschwister[size_t(index)]);
    geschwister = std::move(sortierte);
}

int TreeDataGrid::Vergleiche(Objekt* a, Objekt* b) {
    for (const auto& spalte : sortierspalten_)
        if (const int ergebnis = spalte->Vergleiche(lauf_, a, b))
            return (ergebnis > 0) == (spalte->SortDirection() != ListSortDirection::Descending) ? 1 : -1;
    return 0;
}

// Keys ---------------------------------------------------------------------------------------------

void TreeDataGrid::VorTaste(Eingabe::KeyEventArgs& e) {
    // While a cell is edited, arrows and signs belong to its text, and with a modifier the keys
    // keep their usual meaning in the grid.
    if (e.Handled || Bearbeitung.IstOffen() || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        !Zeilenfokus::GehoertDerListe(*this, e))
        return;
    const int32_t aktuelle = CurrentCell().Zeile;
    // The current cell goes before the selection, which serves only when there is no current cell.
    const int32_t ort = OrtInFolge(aktuelle >= 0 ? aktuelle : SelectedIndex());
    if (ort < 0)
        return;
    Key taste = e.Key;
    if (taste == Key::Left || taste == Key::Right) {
        auto* spalte = AktuelleSpalte();
        // Where cells can be selected, left and right must still move between them, so the tree
        // takes these keys only in its own column.
        if (SelectionUnit() != DataGridSelectionUnit::FullRow && spalte &&
            !Als<DataGridExpanderColumn>(spalte))
            return;
        // From right to left the levels grow towards the left, so the arrows are swapped before
        // Taste gives them a meaning.
        if (FlowDirection() == UI::FlowDirection::RightToLeft)
            taste = taste == Key::Left ? Key::Right : Key::Left;
    }
    e.Handled = Taste(taste, ort);
}

bool TreeDataGrid::Taste(Key taste, int32_t ort) {
    // A copy, not a reference: expanding and collapsing change the rows, and the node must outlive
    // that.
    const auto [knoten, stufe, offen] = folge_->An(ort);
    switch (taste) {
    case Key::Left:
        if (!offen)
            return Waehle(folge_->ElternZeile(ort));
        Collapse(knoten);
        return true;
    case Key::Right:
        if (offen)
            return Waehle(ort + 1);
        if (!folge_->HatKinder(knoten))
            return false;
        Expand(knoten);
        return true;
    case Key::Add:
        Expand(knoten);
        // Unlike right, this counts as handled on a leaf too.
        return true;
    case Key::Subtract:
        Collapse(knoten);
        return true;
    case Key::Multiply:
        ExpandSubtree(knoten);
        return true;
    default:
        return false;
    }
}

/// False when there is no such row, or none to be seen.
bool TreeDataGrid::Waehle(int32_t ort) {
    const auto* sicht = Ansicht.Sicht();
    // The tree counts in places, the selection in grid positions, so a view has to translate back.
    const int32_t zeile = sicht ? sicht->Position(ort) : ort;
    if (zeile < 0 || zeile >= ZaehleZeilen())
        return false;
    WaehleZeile(zeile); // alone, also when it is the first of several
    Auffrischen();
    Flaeche().RolleInsBild(zeile, -1);
    return true;
}

} // namespace Tervan::UI::Controls
