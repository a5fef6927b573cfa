#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/vorlagen/Kopfname.h"

namespace Tervan::UI::Automation::Peers {

/// Lets assistive programs click.
class ButtonBaseAutomationPeer : public PeerFuer<Controls::ButtonBase, Provider::IInvokeProvider> {
    TERVAN_KLASSE(ButtonBaseAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override { return Controls::Inhaltsname(Element()); }
    void Invoke() override { Aktives(u"Auslösen").OnClick(); }
};

} // namespace Tervan::UI::Automation::Peers
