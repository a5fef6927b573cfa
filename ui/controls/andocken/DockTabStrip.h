#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

/// The tabs of a group in one row. The first one is always seen, cut if need be; from the next that has no
/// room on, they are hidden.
class DockTabStrip : public Layout::Panel {
    TERVAN_KLASSE(DockTabStrip, Panel, u"Tervan.UI.Controls")

public:
    /// Told whenever it changes whether some tabs have no room.
    Rueckruf<bool> UeberlaufGeaendert;
    /// Told each time when some have no room.
    Rueckruf<> LaeuftUeber;

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    bool laeuftUeber_ = false;
};

} // namespace Tervan::UI::Controls
