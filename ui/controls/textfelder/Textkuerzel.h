#pragma once

#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Controls {

/// What Ctrl with a letter does wherever text is edited: copy, cut, paste, undo, redo. False for other keys.
template <typename T>
bool Textkuerzel(T& feld, Eingabe::Key taste, bool umschalt) {
    using Eingabe::Key;
    if (umschalt && taste != Key::Z)
        return false;
    switch (taste) {
    case Key::C:
        feld.Copy();
        return true;
    case Key::V:
        feld.Paste();
        return true;
    case Key::X:
        feld.Cut();
        return true;
    case Key::Y:
        feld.Redo();
        return true;
    case Key::Z:
        umschalt ? feld.Redo() : feld.Undo();
        return true;
    default:
        return false;
    }
}

} // namespace Tervan::UI::Controls
