#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Tervan::UI {
class UIElement;
}

namespace Tervan::UI::Controls {

/// The clipboard of an element's window. Its failures are reported and count as no clipboard.
struct Codeablage {
    static bool Schreibe(const UIElement& element, std::u16string_view text);
    static std::optional<std::u16string> Lies(const UIElement& element);

    /// The lines of a text, without an empty one behind the last break.
    static std::vector<std::u16string> Zeilen(std::u16string_view text);
};

} // namespace Tervan::UI::Controls
