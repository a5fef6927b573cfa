#pragma once

#include "ui/controls/rollen/RangeBase.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Tells assistive programs the number of a range control, and lets them set it.
class RangeBaseAutomationPeer : public PeerFuer<Controls::RangeBase, Provider::IRangeValueProvider> {
    TERVAN_KLASSE(RangeBaseAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    double Value() const override { return Element().Value(); }
    double Minimum() const override { return Element().Minimum(); }
    double Maximum() const override { return Element().Maximum(); }
    double SmallChange() const override { return Element().SmallChange(); }
    double LargeChange() const override { return Element().LargeChange(); }
    bool IsReadOnly() const override { return !Element().IsEnabled(); }
    void SetValue(double wert) override;

    /// Fails for a number outside of the limits, as SetValue must.
    static void PruefeBereich(double wert, double minimum, double maximum);
};

} // namespace Tervan::UI::Automation::Peers
