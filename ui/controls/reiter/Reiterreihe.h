#pragma once

#include "ui/layout/StackPanel.h"

namespace Tervan::UI::Controls {

/// Headers beside each other that can share all the room they have.
class Reiterreihe : public Layout::HorizontalStackLayout {
    TERVAN_KLASSE(Reiterreihe, HorizontalStackLayout, u"Tervan.UI.Controls")

public:
    /// Read by each arrange.
    bool Geteilt = false;

protected:
    Size ArrangeOverride(Size endgueltig) override;
};

} // namespace Tervan::UI::Controls
