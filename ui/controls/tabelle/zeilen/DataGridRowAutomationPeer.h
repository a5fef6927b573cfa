#pragma once

#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Base of the peers of rows, also of those of trees.
class DataGridRowAutomationPeer : public PeerFuer<Controls::DataGridRow, Provider::ISelectionItemProvider,
                                                  Provider::IScrollItemProvider> {
    TERVAN_KLASSE(DataGridRowAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override;
    std::u16string GetHelpText() const override;
    AutomationZustand GetZustand() const override;
    int32_t GetPositionInSet() const override { return Element().Index() + 1; }
    int32_t GetSizeOfSet() const override;

    UIElement* SelectionContainer() const override;
    void Select() override;
    void AddToSelection() override;
    void RemoveFromSelection() override;
    void ScrollIntoView() override;

protected:
    /// Of a row that is in sight; fails for others.
    int32_t Index() const;
};

} // namespace Tervan::UI::Automation::Peers
