/*
 * Searches a visual tree depth first, each parent before its children, with one budget shared by
 * the whole recursion.
 */
#include "ui/controls/tabelle/FokusHilfe.h"

namespace Tervan::UI::Controls {

UIElement* FokusHilfe::Suche(Visual& wurzel, int32_t& budget) {
    if (budget <= 0)
        return nullptr;
    budget--;
    // A hidden node rules out its whole subtree, yet has already used one unit of budget.
    if (wurzel.Visibility() != Visibility::Visible)
        return nullptr;
    if (auto* element = Als<UIElement>(&wurzel); element && element->Focusable() && element->IsEnabled())
        return element;
    for (Visual& kind : wurzel.Kinder())
        if (auto* gefunden = Suche(kind, budget))
            return gefunden;
    return nullptr;
}

} // namespace Tervan::UI::Controls
