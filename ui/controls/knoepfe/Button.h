#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/controls/ueberlagerung/FlyoutBase.h"

namespace Tervan::UI::Controls {

/// A button with a text or other content.
class Button : public ButtonBase {
    TERVAN_KLASSE(Button, ButtonBase, u"Tervan.UI.Controls")

public:
    /// Enter presses it from anywhere in the window.
    TERVAN_EIGENSCHAFT(bool, IsDefault)
    /// Escape does, and a dialog closes with the answer "no".
    TERVAN_EIGENSCHAFT(bool, IsCancel)
    /// Enter would press it now.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsDefaulted)

    /// Opens beside the button with each click.
    TERVAN_EIGENSCHAFT(Ref<FlyoutBase>, Flyout)

    void OnClick() override;

protected:
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }

private:
    friend class Window; // which knows the one that is defaulted
    void StandardGewechselt();
};

} // namespace Tervan::UI::Controls
