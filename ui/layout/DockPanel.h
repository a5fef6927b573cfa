#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

enum class Dock : uint8_t { Left, Top, Right, Bottom };
TERVAN_AUFZAEHLUNG(Dock, Left, Top, Right, Bottom)

/// Each child takes an edge of what the earlier ones have left.
class DockPanel : public Panel {
    TERVAN_KLASSE(DockPanel, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Layout::Dock, Dock)
    /// The last child takes all that is left, also when it is collapsed.
    TERVAN_EIGENSCHAFT(bool, LastChildFill)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
};

} // namespace Tervan::UI::Layout
