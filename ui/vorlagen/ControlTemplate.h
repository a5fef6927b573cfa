#pragma once

#include "ui/vorlagen/VorlagenKontext.h"

#include <functional>

namespace Tervan::UI::Controls {

/// Builds the tree of elements that is the look of a control, a new one for each
/// control:
///
///     ControlTemplate::Fuer<Button>([](Button&, VorlagenKontext& k) {
///         auto rahmen = Neu<Border>();
///         k.Binde(*rahmen, Border::PaddingProperty, Control::PaddingProperty);
///         rahmen->SetChild(ContentControl::Darsteller(k));
///         return rahmen;
///     });
///
/// The function must not hold the control; it gets it again in every binding.
class ControlTemplate final : public Objekt {
    TERVAN_KLASSE(ControlTemplate, Objekt, u"Tervan.UI.Controls")

public:
    using Bauplan = std::function<Ref<UIElement>(Control&, VorlagenKontext&)>;
    ControlTemplate(const Typ& targetType, Bauplan baue);
    template <typename T>
    static Ref<ControlTemplate> Fuer(std::function<Ref<UIElement>(T&, VorlagenKontext&)> baue) {
        Bauplan plan;
        if (baue)
            plan = [baue = std::move(baue)](Control& control, VorlagenKontext& kontext) {
                return baue(static_cast<T&>(control), kontext);
            };
        return Neu<ControlTemplate>(T::Klasse(), std::move(plan));
    }

    const Typ& TargetType() const { return zieltyp_; }
    Ref<UIElement> Baue(Control& control, VorlagenKontext& kontext) const;
    const Bindungsplan Plan;

private:
    const Typ& zieltyp_;
    const Bauplan baue_;
};

} // namespace Tervan::UI::Controls
