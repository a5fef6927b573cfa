#pragma once

#include "ui/controls/knoepfe/Button.h"

namespace Tervan::UI::Controls {

/// A button of a dialog: the one that Enter presses has the accent colour.
class Dialogknopf final : public Button {
    TERVAN_KLASSE(Dialogknopf, Button, u"Tervan.UI.Controls")

public:
    bool IstHervorgehoben() const override { return IsDefault(); }
};

} // namespace Tervan::UI::Controls
