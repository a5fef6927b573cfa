#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

/// Two children side by side, of which the first is as wide in all rows of a property grid.
class Spaltenpaar final : public Layout::Panel {
    TERVAN_KLASSE(Spaltenpaar, Layout::Panel, u"Tervan.UI.Controls")

public:
    /// Of the first column; flows down to all rows. The second one always keeps some room.
    TERVAN_EIGENSCHAFT(double, Namensbreite)

    static constexpr double Mindestbreite = 40;

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    bool HitTestCore(Point) override { return false; }

private:
    double Erste(double breite) const {
        return std::max(0.0, std::min(Namensbreite(), breite - Mindestbreite));
    }
    void BreiteGeaendert() { InvalidateMeasure(); }
};

} // namespace Tervan::UI::Controls
