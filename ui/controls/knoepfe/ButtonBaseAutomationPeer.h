#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Lets assistive programs click.
class ButtonBaseAutomationPeer : public UIElementAutomationPeer, public Provider::IInvokeProvider {
    TERVAN_KLASSE(ButtonBaseAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit ButtonBaseAutomationPeer(Controls::ButtonBase& owner) : UIElementAutomationPeer(owner) {}

    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Invoke ? this : UIElementAutomationPeer::GetPattern(muster);
    }
    void Invoke() override {
        ElementNotEnabledException::WennInaktiv(Owner(), u"Auslösen");
        static_cast<Controls::ButtonBase&>(Owner()).OnClick();
    }
};

} // namespace Tervan::UI::Automation::Peers
