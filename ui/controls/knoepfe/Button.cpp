#include "ui/controls/knoepfe/Button.h"

#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Button, IsDefaultProperty, .Changed = &Button::StandardGewechselt);
TERVAN_DEFINIERE(Button, IsCancelProperty);
TERVAN_DEFINIERE(Button, IsDefaultedPropertyKey);
TERVAN_DEFINIERE(Button, FlyoutProperty);

IKnopffenster* Button::Fenster() {
    Visual* v = this;
    for (int i = 0; v && i < MaxTiefe; i++, v = v->VisualParent())
        if (auto* fenster = Als<IKnopffenster>(static_cast<Objekt*>(v)))
            return fenster;
    return nullptr;
}

void Button::StandardGewechselt() {
    if (!IsDefault())
        SetIsDefaulted(false);
    if (auto* fenster = Fenster())
        fenster->AktualisiereStandard();
}

void Button::OnClick() {
    SignalArgs::Bereich bereich;
    ButtonBase::OnClick();
    if (auto* flyout = Flyout())
        flyout->ZeigeAn(*this);
    if (auto* fenster = IsCancel() ? Fenster() : nullptr)
        fenster->BrecheAb();
}

} // namespace Tervan::UI::Controls
