#pragma once

#include "ui/core/CornerRadius.h"
#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Themes {

/// The border of a raised control: its lower edge can fade into another colour.
/// Pointers reach what lies behind it.
class FluentRand : public FrameworkElement {
    TERVAN_KLASSE(FluentRand, FrameworkElement, u"Tervan.UI.Themes")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Rand)
    /// Of the lower edge, when both are plain colours.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Unten)
    TERVAN_EIGENSCHAFT(UI::CornerRadius, CornerRadius)
    TERVAN_EIGENSCHAFT(double, Dicke)

protected:
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point) override { return false; }

private:
    void FormGeaendert();
    Ref<Media::Brush> Pinsel();
    Ref<Media::PathGeometry> ring_; // made when needed, dropped when the border takes another shape
    double ringdicke_ = 0;
    Ref<Media::LinearGradientBrush> verlauf_;
};

} // namespace Tervan::UI::Themes
