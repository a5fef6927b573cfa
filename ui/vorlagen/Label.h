#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

/// Content that names or explains something: it never takes the focus.
class Label : public ContentControl {
    TERVAN_KLASSE(Label, ContentControl, u"Tervan.UI.Controls")

protected:
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }

private:
    static void RichteKlasseEin() {
        FocusableProperty.OverrideMetadata(Klasse(), false);
        IsTabStopProperty.OverrideMetadata(Klasse(), false);
    }
};

} // namespace Tervan::UI::Controls
