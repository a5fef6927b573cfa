#pragma once

namespace Tervan::UI::Controls {

/// A form of its own: Enter and Escape press the buttons in it while the focus is there, and never otherwise.
class IFormular {
protected:
    ~IFormular() = default;
};

} // namespace Tervan::UI::Controls
