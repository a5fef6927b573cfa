/*
 * Translates the settings into a new stack layout at each call. Values are copied, so a stack
 * already built keeps its own when they change later.
 */
#include "ui/controls/sammlungen/ItemsLayout.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(LinearItemsLayout, SenkrechtProperty, .DefaultValue = true);
TERVAN_DEFINIERE(LinearItemsLayout, AbstandProperty, .Validate = IstLaenge);

Ref<VirtualizingLayout> LinearItemsLayout::Baue() const {
    auto stapel = Neu<StackLayout>();
    stapel->SetOrientation(Senkrecht() ? Layout::Orientation::Vertical : Layout::Orientation::Horizontal);
    stapel->SetSpacing(Abstand());
    return stapel;
}

} // namespace Tervan::UI::Controls
