#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::UI {
class Fensterwurzel;
}

namespace Tervan::UI::Controls {

class AdornerLayer;

/// Base of what is drawn over another element and follows it: frames, handles,
/// marks of errors. It doesn't take part in the layout around that element.
///
///     if (auto* ebene = AdornerLayer::Von(*feld))
///         ebene->FuegeHinzu(Neu<Fehlerrahmen>(*feld));
class Adorner : public FrameworkElement {
    TERVAN_KLASSE(Adorner, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// What it lies over; null once that is gone.
    Ref<UIElement> Element() const { return element_.Hole(); }

protected:
    explicit Adorner(UIElement& element) : element_(&element) {}

private:
    friend class AdornerLayer;
    const Schwach<UIElement> element_;
    AdornerLayer* ebene_ = nullptr;
    Rect platz_; // in the layer
};

/// Lies over the content of an AdornerDecorator and puts each adorner over the
/// box around its element, as long as that is seen.
class AdornerLayer final : public FrameworkElement {
    TERVAN_KLASSE(AdornerLayer, FrameworkElement, u"Tervan.UI.Controls")

public:
    ~AdornerLayer() override;

    /// That of the nearest AdornerDecorator around the element, or null.
    static AdornerLayer* Von(const Visual& element);

    /// Later adorners stand in front.
    void FuegeHinzu(const Ref<Adorner>& adorner);
    /// Does nothing when the adorner isn't in this layer.
    void Entferne(Adorner& adorner);

    using FrameworkElement::Lage;
    /// The box around an element, in the layer's coordinates; empty while the element isn't seen in this
    /// window.
    Rect Lage(const UIElement* element) const;

protected:
    bool HitTestCore(Point) override { return false; }
    /// Wants no room. The adorners are measured when they are arranged: only then do their elements have
    /// their new places.
    Size MeasureOverride(Size) override { return {}; }
    Size ArrangeOverride(Size endgueltig) override;

private:
    Kinderfolge<Adorner> Alle() const { return Kinderfolge<Adorner>(adorner_); }
    void Melde();
    void MeldeAb();
    void FuehreNach();

    KinderStand adorner_;            // those that are seen are visual children, too
    Schwach<Fensterwurzel> fenster_; // whose layout passes the layer follows
};

} // namespace Tervan::UI::Controls
