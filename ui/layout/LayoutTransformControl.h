#pragma once

#include "ui/layout/TransformTraeger.h"

namespace Tervan::UI::Layout {

/// Turns, scales or shears its child so that the layout around it knows: it sees
/// the size of the box around the result.
class LayoutTransformControl : public FrameworkElement {
    TERVAN_KLASSE(LayoutTransformControl, FrameworkElement, u"Tervan.UI.Layout")
    TERVAN_INHALT(Child)

public:
    /// Translations have no effect: the child stands in the middle. Nor has what can't be inverted.
    TERVAN_EIGENSCHAFT(Matrix, LayoutTransform)
    UIElement* Child() const { return traeger_->Kind(); }
    void SetChild(Ref<UIElement> kind) { traeger_->SetKind(std::move(kind)); }

    /// The largest size whose box after the transform fits the room.
    static Size GroessterPlatz(const Matrix& m, Size platz);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    void TransformGeaendert(Matrix alt, Matrix neu);

    const Ref<TransformTraeger> traeger_ = Neu<TransformTraeger>();
    Matrix wirksam_;
};

} // namespace Tervan::UI::Layout
