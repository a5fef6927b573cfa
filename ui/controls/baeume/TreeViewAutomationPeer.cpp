/*
 * Lets UI Automation clients read and operate a tree: one peer stands for the TreeView with its
 * selection, grid and scrolling, another for a single row with expanding, toggling, selecting and
 * scrolling into view. Neither peer has fields of its own; answers are read from the owning
 * control or from the tree its row belongs to at that moment. Actions other than scrolling check
 * first that the row is enabled, then that it has a tree, and then work through the row or the
 * tree. What can't be done is reported to the client as an exception.
 */
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

using Controls::SelectionMode;
using Controls::TreeView;
using Controls::TreeViewItem;

class TreeViewAutomationPeer final : public UIElementAutomationPeer,
                                     public Provider::ISelectionProvider,
                                     public Provider::IGridProvider {
    TERVAN_KLASSE(TreeViewAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    AutomationZustand GetZustand() const override {
        const auto zustand = UIElementAutomationPeer::GetZustand();
        return CanSelectMultiple() ? zustand | AutomationZustand::Mehrfachauswahl : zustand;
    }
    // Scrolling goes to the helper that list selectors use as well; selection and grid are
    // interfaces of this class, so the peer returns itself.
    Objekt* GetPattern(PatternInterface muster) override {
        switch (muster) {
        case PatternInterface::Selection:
        case PatternInterface::Grid:
            return this;
        case PatternInterface::Scroll:
            return SelectorAutomationPeer::Bildlauf(Baum());
        default:
            return UIElementAutomationPeer::GetPattern(muster);
        }
    }
    bool CanSelectMultiple() const override { return Baum().SelectionMode() != SelectionMode::Single; }
    bool IsSelectionRequired() const override { return false; }
    // Walks the row elements and not Auswahl. A selected node that has no element at the moment is
    // therefore not in the result: with three nodes selected and one of them scrolled away, the
    // client may get two.
    std::vector<UIElement*> GetSelection() const override {
        std::vector<UIElement*> gewaehlte;
        Baum().FuerContainer([&](UIElement& container) {
            if (auto* zeile = Als<TreeViewItem>(&container); zeile && zeile->IsSelected())
                gewaehlte.push_back(zeile);
        });
        return gewaehlte;
    }
    // Rows, not nodes of the whole tree: two roots, one of them expanded with three childless
    // nodes below it, make 5.
    int32_t RowCount() const override { return Baum().Zeilen().Count(); }
    int32_t ColumnCount() const override { return 1; }

private:
    // The cast holds because TreeView::OnCreateAutomationPeer passes the tree itself as owner.
    TreeView& Baum() const { return static_cast<TreeView&>(Owner()); }
};

class TreeViewItemAutomationPeer final : public UIElementAutomationPeer,
                                         public Provider::IExpandCollapseProvider,
                                         public Provider::IToggleProvider,
                                         public Provider::ISelectionItemProvider,
                                         public Provider::IGridItemProvider,
                                         public Provider::IScrollItemProvider {
    TERVAN_KLASSE(TreeViewItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    std::u16string GetName() const override { return SelectorItemAutomationPeer::Zeilenname(*this); }
    // ExpandCollapse is offered for childless nodes too; their state then says LeafNode. Toggle is
    // offered only while the tree shows check boxes.
    Objekt* GetPattern(PatternInterface muster) override {
        switch (muster) {
        case PatternInterface::ExpandCollapse:
        case PatternInterface::SelectionItem:
        case PatternInterface::GridItem:
        case PatternInterface::ScrollItem:
            return this;
        case PatternInterface::Toggle:
            return Zeile().HatHaken() ? this : nullptr;
        default:
            return UIElementAutomationPeer::GetPattern(muster);
        }
    }
    AutomationZustand GetZustand() const override {
        using enum AutomationZustand;
        auto zustand = UIElementAutomationPeer::GetZustand();
        // Adds a flag when its condition holds and otherwise leaves the state as it is, so the
        // order of the calls below doesn't matter.
        auto wenn = [&](bool gilt, AutomationZustand teil) { zustand = gilt ? zustand | teil : zustand; };
        const auto& zeile = Zeile();
        wenn(zeile.IsSelected(), Ausgewaehlt);
        // A node may be marked as expanded without having children; such a row isn't reported as
        // open.
        wenn(zeile.IsExpanded() && zeile.HatKinder(), Aufgeklappt);
        // IsChecked has three values: true sets Angekreuzt, an empty optional sets Unbestimmt, and
        // false sets neither. An empty optional doesn't equal true, so the two flags exclude each
        // other.
        wenn(zeile.HatHaken() && zeile.IsChecked() == true, Angekreuzt);
        wenn(zeile.HatHaken() && !zeile.IsChecked(), Unbestimmt);
        wenn(zeile.IsLocked(), Schreibgeschuetzt);
        return zustand;
    }
    // Clients count levels from 1, Tiefe from 0: a root answers 1, its child 2. A row without a
    // node answers 0.
    int32_t GetLevel() const override { return Zeile().Knoten() ? Zeile().Tiefe() + 1 : 0; }
    int32_t GetPositionInSet() const override {
        const auto* baum = Zeile().Baum();
        if (!baum || Row() < 0)
            return 0;
        // Stelle counts from 0, the answer from 1: the third child has Stelle 2 and answers 3. The
        // 0 above means that the place is unknown.
        return baum->Zeilen().PlatzVon(Row()).Stelle + 1;
    }
    int32_t GetSizeOfSet() const override {
        const auto* baum = Zeile().Baum();
        if (!baum || Row() < 0)
            return 0;
        // A negative parent row means a root, whose siblings are the items of the tree. Otherwise
        // the children of the parent node are counted.
        const int32_t eltern = baum->Zeilen().ElternZeile(Row());
        return eltern < 0 ? baum->Items().Count()
                          : baum->Zeilen().AnzahlKinder(baum->Zeilen().Item(eltern).get());
    }

    Automation::ExpandCollapseState ExpandCollapseState() const override {
        // Children are asked about first, so that a childless node is a leaf whatever IsExpanded
        // says.
        return !Zeile().HatKinder()   ? Automation::ExpandCollapseState::LeafNode
               : Zeile().IsExpanded() ? Automation::ExpandCollapseState::Expanded
                                      : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override { Klappe(true, u"Aufklappen"); }
    void Collapse() override { Klappe(false, u"Zuklappen"); }

    Automation::ToggleState ToggleState() const override {
        const auto haken = Zeile().IsChecked();
        return !haken   ? Automation::ToggleState::Indeterminate
               : *haken ? Automation::ToggleState::On
                        : Automation::ToggleState::Off;
    }
    void Toggle() override;

    UIElement* SelectionContainer() const override { return Zeile().Baum(); }
    // Aktiver runs before the arguments are evaluated, so a disabled row is reported before a
    // missing node.
    void Select() override { Aktiver(u"Wählen").Auswahl.Waehle(Knoten(), Row()); }
    void AddToSelection() override {
        auto& auswahl = Aktiver(u"Zur Auswahl hinzufügen").Auswahl;
        // In single mode adding must not replace what is selected. It passes when nothing is
        // selected yet or when this row already is.
        if (!Zeile().IsSelected() && auswahl.Modus() == SelectionMode::Single && !auswahl.Auswahl().empty())
            throw InvalidOperationException(u"Der Baum erlaubt nur eine Auswahl.");
        auswahl.Fuege(Knoten());
    }
    void RemoveFromSelection() override { Aktiver(u"Aus der Auswahl entfernen").Auswahl.Entferne(Knoten()); }

    // The row's index in the tree, or -1 for none. If collapsing leaves 5 rows, an element still
    // at index 7 answers -1, and its position and set size then answer 0.
    int32_t Row() const override {
        const auto* baum = Zeile().Baum();
        const int32_t index = baum ? baum->ItemContainerGenerator.IndexFromContainer(Owner()) : -1;
        // Until the next layout there may be fewer rows than elements.
        return baum && index < baum->Zeilen().Count() ? index : -1;
    }
    int32_t Column() const override { return 0; }
    UIElement* ContainingGrid() const override { return Zeile().Baum(); }
    void ScrollIntoView() override { Baum().BringIndexIntoView(Row()); }

private:
    TreeViewItem& Zeile() const { return static_cast<TreeViewItem&>(Owner()); }
    // For actions, which can't go on without a tree; the reading methods ask Zeile().Baum()
    // themselves and answer with 0, -1 or null instead.
    TreeView& Baum() const {
        if (auto* baum = Zeile().Baum())
            return *baum;
        throw InvalidOperationException(u"Die Zeile gehört zu keinem Baum.");
    }
    // Throws for a row that shows nothing, so that the selection and check functions aren't called
    // with a null node.
    const Ref<Objekt>& Knoten() const {
        if (!Zeile().Knoten())
            throw InvalidOperationException(u"Die Zeile zeigt keinen Knoten.");
        return Zeile().Knoten();
    }
    TreeView& Aktiver(std::u16string_view aktion) const {
        ElementNotEnabledException::WennInaktiv(Owner(), aktion);
        return Baum();
    }
    void Klappe(bool offen, std::u16string_view aktion) {
        // Called for its checks alone; the tree it returns isn't needed, because the row passes
        // the change of IsExpanded on to its tree.
        Aktiver(aktion);
        if (!Zeile().HatKinder())
            throw InvalidOperationException(u"Der Knoten hat keine Kinder.");
        Zeile().SetIsExpanded(offen);
    }
};

void TreeViewItemAutomationPeer::Toggle() {
    TreeView& baum = Aktiver(u"Umschalten");
    if (!Zeile().HatHaken())
        throw InvalidOperationException(u"Der Baum zeigt keine Kontrollkästchen.");
    // The lock is asked for before anything is switched, so that the client gets the reason in the
    // message.
    const std::u16string sperre = baum.LiesSperre(Knoten());
    if (!sperre.empty())
        throw InvalidOperationException(u"Umschalten ist nicht möglich: " + sperre);
    // With false only this node is switched, not the others selected with it. Both ways in which
    // rules can refuse become exceptions; other results count as done.
    switch (baum.SchalteHaken(Knoten(), false)) {
    case Controls::HakenErgebnis::Abgebrochen:
        throw InvalidOperationException(u"Eine Regel des Baums hat den Vorgang abgebrochen.");
    case Controls::HakenErgebnis::Verworfen:
        throw InvalidOperationException(u"Die Regeln des Baums haben den Vorgang verworfen.");
    default:
        break;
    }
}

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

Ref<Automation::Peers::AutomationPeer> TreeView::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::TreeViewAutomationPeer>(*this);
}

Ref<Automation::Peers::AutomationPeer> TreeViewItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::TreeViewItemAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
