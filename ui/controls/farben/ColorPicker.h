#pragma once

#include "ui/controls/farben/ColorView.h"

namespace Tervan::UI::Controls {

class DropDownButton;

/// A button that shows a colour and lets a ColorView drop down, to change it.
class ColorPicker : public ColorView {
    TERVAN_KLASSE(ColorPicker, ColorView, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Color=\"#0078D4\"")

protected:
    void Aufbau() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

} // namespace Tervan::UI::Controls
