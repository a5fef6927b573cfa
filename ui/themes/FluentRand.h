#pragma once

#include "ui/core/CornerRadius.h"
#include "ui/layout/Panel.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Themes {

/// The surface of a raised control: its background, and a border whose lower edge
/// can fade into another colour. Pointers reach what lies behind an empty one.
class FluentRand : public Layout::Panel {
    TERVAN_KLASSE(FluentRand, Layout::Panel, u"Tervan.UI.Themes")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Rand)
    /// Of the lower edge, when both are plain colours.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Unten)
    TERVAN_EIGENSCHAFT(UI::CornerRadius, CornerRadius)
    TERVAN_EIGENSCHAFT(double, Dicke)

protected:
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point lokal) override { return VisualChildrenCount() > 0 && Panel::HitTestCore(lokal); }

private:
    void FormGeaendert();
    Ref<Media::Brush> Pinsel();
    void ZeichneRand(Media::DrawingContext& zeichnung);
    // Made when needed, dropped when the border takes another shape.
    Ref<Media::PathGeometry> flaeche_, ring_;
    double ringdicke_ = 0;
    Ref<Media::LinearGradientBrush> verlauf_;
};

} // namespace Tervan::UI::Themes
