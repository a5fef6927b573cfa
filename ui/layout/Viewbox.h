#pragma once

#include "ui/layout/Streckung.h"
#include "ui/layout/TransformTraeger.h"

namespace Tervan::UI::Layout {

/// Scales its child to the room that there is.
class Viewbox : public FrameworkElement {
    TERVAN_KLASSE(Viewbox, FrameworkElement, u"Tervan.UI.Layout")
    TERVAN_INHALT(Child)
    TERVAN_ABLAGE(u"Width=\"100\" Height=\"100\"")

public:
    TERVAN_EIGENSCHAFT(Layout::Stretch, Stretch)
    TERVAN_EIGENSCHAFT(Layout::StretchDirection, StretchDirection)
    UIElement* Child() const { return traeger_->Kind(); }
    void SetChild(Ref<UIElement> kind) { traeger_->SetKind(std::move(kind)); }

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    Streckung Faktor(Size inhalt, Size verfuegbar) const;

    const Ref<TransformTraeger> traeger_ = Neu<TransformTraeger>();
};

} // namespace Tervan::UI::Layout
