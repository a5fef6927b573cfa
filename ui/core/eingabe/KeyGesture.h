#pragma once

#include "basis/objekte/Wert.h"
#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Eingabe {

/// A key with modifiers, such as Ctrl+S. Without a key there is no gesture.
struct KeyGesture {
    Eingabe::Key Key = Eingabe::Key::None;
    ModifierKeys Modifiers = ModifierKeys::None;
    TERVAN_VERBUND(KeyGesture, Key, Modifiers)

    /// Reads "Strg+Umschalt+S" as well as "ctrl + shift + s" and "⌘+⇧+S".
    static std::optional<KeyGesture> TryParse(std::u16string_view text);
    /// For example u"Ctrl+Shift+S".
    std::u16string ToString() const;
    /// The text of one key: u"5", u"Enter", u"OemPlus".
    static std::u16string Name(Eingabe::Key taste);
};

} // namespace Tervan::UI::Eingabe
