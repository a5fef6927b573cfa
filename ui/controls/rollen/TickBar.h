#pragma once

#include "ui/layout/Richtung.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

/// Marks at even distances beside a track. They can't be hit.
class TickBar : public FrameworkElement {
    TERVAN_KLASSE(TickBar, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(double, Minimum)
    TERVAN_EIGENSCHAFT(double, Maximum)
    /// The distance from one to the next.
    TERVAN_EIGENSCHAFT(double, TickFrequency)
    /// What both ends leave free together: the length of the track's thumb.
    TERVAN_EIGENSCHAFT(double, ReservedSpace)
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    TERVAN_EIGENSCHAFT(bool, IsDirectionReversed)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Fill)

protected:
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point) override { return false; }
};

} // namespace Tervan::UI::Controls
