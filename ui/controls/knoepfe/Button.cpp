/*
 * Adds to the plain click what a Button brings along: its flyout, and the default and cancel roles
 * in its window.
 */
#include "ui/controls/knoepfe/Button.h"

#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Button, IsDefaultProperty, .Changed = &Button::StandardGewechselt);
TERVAN_DEFINIERE(Button, IsCancelProperty);
TERVAN_DEFINIERE(Button, IsDefaultedPropertyKey);
TERVAN_DEFINIERE(Button, FlyoutProperty);

void Button::StandardGewechselt() {
    if (!IsDefault())
        SetIsDefaulted(false);
    if (auto* fenster = Naechstes<IKnopffenster>())
        fenster->AktualisiereStandard();
}

void Button::OnClick() {
    SignalArgs::Bereich bereich;
    ButtonBase::OnClick();
    // Flyout and IsCancel are read after the base has clicked, so changes made by click handlers
    // count.
    if (auto* flyout = Flyout())
        flyout->ZeigeAn(*this);
    if (auto* fenster = IsCancel() ? Naechstes<IKnopffenster>() : nullptr)
        fenster->BrecheAb();
}

} // namespace Tervan::UI::Controls
