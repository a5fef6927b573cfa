#pragma once

namespace Tervan::UI {
class UIElement;
}

namespace Tervan::UI::Eingabe {

/// The content of a window that shows a page within itself. Keys without a focus go to the page.
class ISeitenhalter {
public:
    /// Null when it shows none.
    virtual UIElement* Seite() const = 0;

protected:
    ~ISeitenhalter() = default;
};

} // namespace Tervan::UI::Eingabe
