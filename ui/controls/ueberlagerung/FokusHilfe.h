#pragma once

namespace Tervan::UI {
class UIElement;
class Visual;
} // namespace Tervan::UI

namespace Tervan::UI::Controls {

struct FokusHilfe {
    /// The first element from there down that can have the focus; null when there is none, or none among the
    /// first 10,000.
    static UIElement* Suche(Visual& wurzel);
    /// What somebody is typing below the element counts, as if he had gone elsewhere.
    static void VollendeEingabe(const Visual& wurzel);
};

} // namespace Tervan::UI::Controls
