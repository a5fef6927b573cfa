#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// What of a child's LayoutBounds is a share of the panel.
enum class AbsoluteLayoutFlags : uint8_t {
    None = 0,
    XProportional = 1,
    YProportional = 2,
    WidthProportional = 4,
    HeightProportional = 8,
    PositionProportional = 3,
    SizeProportional = 12,
    All = 15,
};
TERVAN_FLAGGEN(AbsoluteLayoutFlags, None, XProportional, YProportional, PositionProportional,
               WidthProportional, HeightProportional, SizeProportional, All)

/// Children in rectangles of their own, in units or in shares of the panel.
class AbsoluteLayout : public Panel {
    TERVAN_KLASSE(AbsoluteLayout, Panel, u"Tervan.UI.Layout")

public:
    /// A width or height of -1 is that of the child. A proportional X or Y of 1 puts the child at the far
    /// edge, not behind it.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Rect, LayoutBounds)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(AbsoluteLayoutFlags, LayoutFlags)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
};

} // namespace Tervan::UI::Layout
