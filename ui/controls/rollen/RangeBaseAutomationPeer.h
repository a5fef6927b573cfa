#pragma once

#include "ui/controls/rollen/RangeBase.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Tells assistive programs the number of a range control, and lets them set it.
class RangeBaseAutomationPeer : public UIElementAutomationPeer, public Provider::IRangeValueProvider {
    TERVAN_KLASSE(RangeBaseAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit RangeBaseAutomationPeer(Controls::RangeBase& owner) : UIElementAutomationPeer(owner) {}

    Objekt* GetPattern(PatternInterface muster) override;
    double Value() const override { return Besitzer().Value(); }
    double Minimum() const override { return Besitzer().Minimum(); }
    double Maximum() const override { return Besitzer().Maximum(); }
    double SmallChange() const override { return Besitzer().SmallChange(); }
    double LargeChange() const override { return Besitzer().LargeChange(); }
    bool IsReadOnly() const override { return !Besitzer().IsEnabled(); }
    void SetValue(double wert) override;

    /// Fails for a number outside of the limits, as SetValue must.
    static void PruefeBereich(double wert, double minimum, double maximum);

private:
    Controls::RangeBase& Besitzer() const { return static_cast<Controls::RangeBase&>(Owner()); }
};

} // namespace Tervan::UI::Automation::Peers
