#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

enum class FlowLayoutDirection : uint8_t { LeftToRight, TopDown, RightToLeft, BottomUp };
TERVAN_AUFZAEHLUNG(FlowLayoutDirection, LeftToRight, TopDown, RightToLeft, BottomUp)

/// Children in their own size, flowing in any direction, with breaks where they ask for them.
class FlowLayoutPanel : public Panel {
    TERVAN_KLASSE(FlowLayoutPanel, Panel, u"Tervan.UI.Layout")

public:
    TERVAN_EIGENSCHAFT(FlowLayoutDirection, Direction)
    TERVAN_EIGENSCHAFT(bool, WrapContents)
    /// The line ends behind this child.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, FlowBreak)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    bool Waagrecht() const;
    double Grenze(double laenge) const { return WrapContents() ? laenge : Unendlich; }
};

} // namespace Tervan::UI::Layout
