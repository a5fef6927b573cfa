#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// Children side by side, in as many lines as it takes.
class WrapPanel : public Panel {
    TERVAN_KLASSE(WrapPanel, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
};

} // namespace Tervan::UI::Layout
