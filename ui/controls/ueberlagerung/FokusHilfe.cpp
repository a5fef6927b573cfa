#include "ui/controls/ueberlagerung/FokusHilfe.h"

#include "ui/core/UIElement.h"

namespace Tervan::UI::Controls {

UIElement* FokusHilfe::Suche(Visual& wurzel) {
    constexpr size_t maxBesuche = 10'000;
    std::vector<Visual*> stapel{&wurzel};
    for (size_t besuche = 0; !stapel.empty() && besuche < maxBesuche; besuche++) {
        Visual& v = *stapel.back();
        stapel.pop_back();
        if (v.Visibility() != Visibility::Visible)
            continue;
        if (auto* element = Als<UIElement>(&v); element && element->Focusable() && element->IsEnabled())
            return element;
        for (size_t i = v.VisualChildrenCount(); i-- > 0;)
            stapel.push_back(&v.GetVisualChild(i));
    }
    return nullptr;
}

} // namespace Tervan::UI::Controls
