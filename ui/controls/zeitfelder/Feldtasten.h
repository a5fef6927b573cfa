#pragma once

#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Controls {

/// More than Shift is held: the key is a command, not for the field.
inline bool HatBefehlstaste(Eingabe::ModifierKeys tasten) {
    using Eingabe::ModifierKeys;
    return (tasten & ~ModifierKeys::Shift) != ModifierKeys::None;
}

} // namespace Tervan::UI::Controls
