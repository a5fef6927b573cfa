#pragma once

#include "ui/controls/listen/Selector.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Tells assistive programs which of its items a control has selected. Only those in sight exist for them.
class SelectorAutomationPeer : public UIElementAutomationPeer,
                               public Provider::ISelectionProvider,
                               public Provider::IGridProvider {
    TERVAN_KLASSE(SelectorAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit SelectorAutomationPeer(Controls::Selector& owner) : UIElementAutomationPeer(owner) {}

    AutomationZustand GetZustand() const override;
    Objekt* GetPattern(PatternInterface muster) override;

    bool CanSelectMultiple() const override {
        return Liste().Auswahl.Modus() != Controls::SelectionMode::Single;
    }
    bool IsSelectionRequired() const override { return false; }
    std::vector<UIElement*> GetSelection() const override;
    int32_t RowCount() const override { return Liste().AnzeigeAnzahl(); }
    int32_t ColumnCount() const override { return 1; }

    /// The Scroll pattern of the view in which the items of a control stand, or null.
    static Objekt* Bildlauf(const Controls::ItemsControl& liste);

protected:
    Controls::Selector& Liste() const { return static_cast<Controls::Selector&>(Owner()); }
};

/// For controls in which one item always is selected, such as tabs.
class PflichtauswahlAutomationPeer final : public SelectorAutomationPeer {
    TERVAN_KLASSE(PflichtauswahlAutomationPeer, SelectorAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorAutomationPeer::SelectorAutomationPeer;
    bool IsSelectionRequired() const override { return true; }
};

/// The container of an item.
class SelectorItemAutomationPeer : public UIElementAutomationPeer,
                                   public Provider::ISelectionItemProvider,
                                   public Provider::IGridItemProvider,
                                   public Provider::IScrollItemProvider {
    TERVAN_KLASSE(SelectorItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    std::u16string GetName() const override { return Zeilenname(*this); }
    AutomationZustand GetZustand() const override;
    Objekt* GetPattern(PatternInterface muster) override;
    int32_t GetPositionInSet() const override { return Row() + 1; }
    int32_t GetSizeOfSet() const override;

    UIElement* SelectionContainer() const override;
    void Select() override { Aktive(u"Wählen").WaehleNur(Owner()); }
    void AddToSelection() override;
    void RemoveFromSelection() override;

    int32_t Row() const override;
    int32_t Column() const override { return 0; }
    UIElement* ContainingGrid() const override { return SelectionContainer(); }
    void ScrollIntoView() override { Liste().BringIndexIntoView(Row()); }

    /// What was set as the name of a row, else the text that it shows.
    static std::u16string Zeilenname(const AutomationPeer& peer);

protected:
    Controls::Selector& Liste() const;
    Controls::Selector& Aktive(std::u16string_view aktion) const;
};

} // namespace Tervan::UI::Automation::Peers
