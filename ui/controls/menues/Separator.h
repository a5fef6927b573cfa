#pragma once

#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// A thin line between the entries of a menu, a tool bar or a status bar.
class Separator : public Control {
    TERVAN_KLASSE(Separator, Control, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

} // namespace Tervan::UI::Controls
