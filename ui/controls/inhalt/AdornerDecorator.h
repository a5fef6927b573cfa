/*
 * Joins one replaceable child with one adorner layer that stays the same as long as the decorator
 * lives. The layer enters the visual children in Aufbau, and AdornerLayer::Von reaches it by
 * walking up to this class.
 */
#pragma once

#include "ui/controls/inhalt/AdornerLayer.h"

namespace Tervan::UI::Controls {

/// Shows its child, with a layer for adorners over it.
class AdornerDecorator : public FrameworkElement {
    TERVAN_KLASSE(AdornerDecorator, FrameworkElement, u"Tervan.UI.Controls")
    TERVAN_INHALT(Child)

public:
    UIElement* Child() const { return kind_.get(); }
    void SetChild(Ref<UIElement> kind) { TauscheKind(kind_, std::move(kind)); }
    AdornerLayer& Ebene() const { return *ebene_; }

protected:
    void Aufbau() override {
        FrameworkElement::Aufbau();
        AddVisualChild(ebene_);
    }

private:
    Ref<UIElement> kind_;
    const Ref<AdornerLayer> ebene_ = Neu<AdornerLayer>();
};

} // namespace Tervan::UI::Controls
