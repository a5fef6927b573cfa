/*
 * Presents a DropDownButton to assistive programs as something that can be opened and closed. The
 * state is read from the button's IsFlyoutOpen, while opening and closing go through its Klappe.
 * Nothing is cached here, so the answers follow the button.
 */
#pragma once

#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Lets assistive programs click, open and close.
class DropDownButtonAutomationPeer : public ButtonBaseAutomationPeer,
                                     public Provider::IExpandCollapseProvider {
    TERVAN_KLASSE(DropDownButtonAutomationPeer, ButtonBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using ButtonBaseAutomationPeer::ButtonBaseAutomationPeer;
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::ExpandCollapse ? this
                                                          : ButtonBaseAutomationPeer::GetPattern(muster);
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = ButtonBaseAutomationPeer::GetZustand();
        return Knopf().IsFlyoutOpen() ? zustand | AutomationZustand::Aufgeklappt : zustand;
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Knopf().IsFlyoutOpen() ? Automation::ExpandCollapseState::Expanded
                                      : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override {
        // This check comes first because Oeffne returns silently at a disabled button, which would
        // leave the caller without an answer.
        ElementNotEnabledException::WennInaktiv(Owner(), u"Aufklappen");
        Knopf().Klappe->Oeffne(Knopf().Flyout());
    }
    void Collapse() override { Knopf().Klappe->Schliesse(); }

private:
    // The cast is unchecked, so this peer must be created for a DropDownButton.
    Controls::DropDownButton& Knopf() const { return static_cast<Controls::DropDownButton&>(Owner()); }
};

} // namespace Tervan::UI::Automation::Peers
