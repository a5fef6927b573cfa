#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// Children in their own size, where they say. The panel itself wants no room.
class Canvas : public Panel {
    TERVAN_KLASSE(Canvas, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")

public:
    // NaN where nothing is said. Left goes before Right, Top before Bottom.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, Left)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, Top)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, Right)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, Bottom)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
};

} // namespace Tervan::UI::Layout
