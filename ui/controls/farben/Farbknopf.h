#pragma once

#include "ui/controls/farben/ColorPicker.h"
#include "ui/controls/klappknoepfe/DropDownButton.h"

namespace Tervan::UI::Controls {

/// The button of a colour picker.
class Farbknopf final : public DropDownButton {
    TERVAN_KLASSE(Farbknopf, DropDownButton, u"Tervan.UI.Controls")

public:
    explicit Farbknopf(ColorPicker& besitzer) : besitzer_(besitzer) {}
    const ColorPicker& Besitzer() const { return besitzer_; }

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    ColorPicker& besitzer_; // in whose template this stands
};

} // namespace Tervan::UI::Controls
