#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Layout {

/// Stands between an element and its child, whose RenderTransform stays its own.
class TransformTraeger : public FrameworkElement {
    TERVAN_KLASSE(TransformTraeger, FrameworkElement, u"Tervan.UI.Layout")

public:
    UIElement* Kind() const { return kind_.get(); }
    void SetKind(Ref<UIElement> kind) { TauscheKind(kind_, std::move(kind)); }

protected:
    bool HitTestCore(Point) override { return false; }

private:
    Ref<UIElement> kind_;
};

} // namespace Tervan::UI::Layout
