#include "ui/controls/rollen/RangeBase.h"

#include "ui/controls/rollen/RangeBaseAutomationPeer.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(RangeBase, MinimumProperty, .Changed = &RangeBase::GrenzenGeaendert);
TERVAN_DEFINIERE(RangeBase, MaximumProperty, .DefaultValue = 1, .Changed = &RangeBase::GrenzenGeaendert,
                 .Coerce = &RangeBase::BegrenzeMaximum);
TERVAN_DEFINIERE(RangeBase, ValueProperty, .Changed = &RangeBase::OnValueChanged,
                 .Coerce = &RangeBase::BegrenzeWert);
TERVAN_DEFINIERE(RangeBase, SmallChangeProperty, .DefaultValue = 0.1, .Validate = IstLaenge);
TERVAN_DEFINIERE(RangeBase, LargeChangeProperty, .DefaultValue = 1, .Validate = IstLaenge);

/// Only what is set can be kept within the limits, so the defaults are.
void RangeBase::Aufbau() {
    Control::Aufbau();
    SetValue(MaximumProperty, MaximumProperty.GetDefaultValue(GetType()), Vorrang::Theme);
    SetValue(ValueProperty, 0, Vorrang::Theme);
}

void RangeBase::GrenzenGeaendert() {
    CoerceValue(MaximumProperty);
    CoerceValue(ValueProperty);
    InvalidateArrange();
    InvalidateVisual();
}

Ref<Automation::Peers::AutomationPeer> RangeBase::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::RangeBaseAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
