#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

/// The tabs of a group in one row. Those without room are hidden: the last ones, and as many of the first as
/// stand in the way of the selected one.
class DockTabStrip : public Layout::Panel {
    TERVAN_KLASSE(DockTabStrip, Panel, u"Tervan.UI.Controls")

public:
    /// Told whenever it changes whether some tabs have no room.
    Rueckruf<bool> UeberlaufGeaendert;

    /// The width of those that are hidden in front of the others.
    double Verborgen() const { return verborgen_; }

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    size_t erster_ = 0; // that is seen
    double verborgen_ = 0;
    bool laeuftUeber_ = false;
};

} // namespace Tervan::UI::Controls
