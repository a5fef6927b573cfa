#pragma once

#include "ui/controls/rollen/RangeBase.h"

namespace Tervan::UI::Controls {

class Border;
class Button;

/// Two buttons that lower and raise a number. It shows no number itself.
class Stepper : public RangeBase {
    TERVAN_KLASSE(Stepper, RangeBase, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;
    void OnValueChanged(double alt, double neu) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;

private:
    static void RichteKlasseEin();
    Ref<Button> Knopf(const char16_t* zeichen, int richtung);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void Gehe(int richtung) { SetValue(Begrenze(Value() + richtung * SmallChange(), Minimum(), Maximum())); }
    void SperreAmEnde();

    Ref<Button> weniger_, mehr_;
    Ref<Border> fokus_;
    Ref<UIElement> teile_; // the only visual child
};

} // namespace Tervan::UI::Controls
