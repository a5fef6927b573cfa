#pragma once

#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

struct WertGeaendertArgs {
    const double AlterWert, NeuerWert;
};

/// Base of controls that show or choose a number between two limits. What was
/// asked for is remembered while the limits forbid it.
class RangeBase : public Control {
    TERVAN_KLASSE(RangeBase, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ValueChanged)

public:
    TERVAN_EIGENSCHAFT(double, Minimum)
    /// Never below the minimum.
    TERVAN_EIGENSCHAFT(double, Maximum)
    TERVAN_EIGENSCHAFT(double, Value)
    using Control::SetValue;
    /// How far a small and a large step of the user goes.
    TERVAN_EIGENSCHAFT(double, SmallChange)
    TERVAN_EIGENSCHAFT(double, LargeChange)

    Ereignis<RangeBase&, const WertGeaendertArgs&> ValueChanged;

protected:
    virtual void OnValueChanged(double alt, double neu) { ValueChanged(*this, {alt, neu}); }

    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    double BegrenzeMaximum(double wert) const { return wert < Minimum() ? Minimum() : wert; }
    double BegrenzeWert(double wert) const { return Begrenze(wert, Minimum(), Maximum()); }
    void GrenzenGeaendert();
};

} // namespace Tervan::UI::Controls
