#pragma once

#include "ui/controls/rollen/RangeBase.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Tells assistive programs the number of a control with the properties of a range.
template <typename T>
class BereichAutomationPeer : public PeerFuer<T, Provider::IRangeValueProvider> {
public:
    using PeerFuer<T, Provider::IRangeValueProvider>::PeerFuer;

    double Value() const override { return this->Element().Value(); }
    double Minimum() const override { return this->Element().Minimum(); }
    double Maximum() const override { return this->Element().Maximum(); }
    double SmallChange() const override { return this->Element().SmallChange(); }
    double LargeChange() const override { return this->Element().LargeChange(); }
    bool IsReadOnly() const override { return !this->Element().IsEnabled(); }
};

class RangeBaseAutomationPeer : public BereichAutomationPeer<Controls::RangeBase> {
    TERVAN_KLASSE(RangeBaseAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using BereichAutomationPeer::BereichAutomationPeer;

    void SetValue(double wert) override;

    /// Fails for a number outside of the limits, as SetValue must.
    static void PruefeBereich(double wert, double minimum, double maximum);
};

} // namespace Tervan::UI::Automation::Peers
