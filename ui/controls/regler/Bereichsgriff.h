#pragma once

#include "ui/controls/regler/RangeSlider.h"
#include "ui/controls/rollen/Thumb.h"

namespace Tervan::UI::Controls {

/// One end of a range slider. To assistive programs it is a slider of its own.
class Bereichsgriff final : public Thumb {
    TERVAN_KLASSE(Bereichsgriff, Thumb, u"Tervan.UI.Controls")

public:
    Bereichsgriff(RangeSlider& regler, RangeSlider::Ende ende) : Regler(&regler), Ende(ende) {}
    const Schwach<RangeSlider> Regler;
    const RangeSlider::Ende Ende;

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
};

} // namespace Tervan::UI::Controls
