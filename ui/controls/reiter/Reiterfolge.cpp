#include "ui/controls/reiter/Reiterfolge.h"

namespace Tervan::UI::Controls {

static bool Waehlbar(const UIElement& kopf) {
    return kopf.IsEnabled() && kopf.Visibility() != UI::Visibility::Collapsed;
}

int32_t Reiterfolge::Naechster(const Selector& reiter, int32_t start, int32_t schritt, bool umlaufen) {
    const int32_t anzahl = reiter.AnzeigeAnzahl();
    for (int32_t i = 1; i <= anzahl; i++) {
        int32_t index = start + schritt * i;
        if (umlaufen)
            index = (anzahl + index % anzahl) % anzahl;
        else if (index < 0 || index >= anzahl)
            return -1;
        const Ref<UIElement> kopf = reiter.ItemContainerGenerator.ContainerFromIndex(index);
        if (!kopf || Waehlbar(*kopf))
            return index;
    }
    return -1;
}

void Reiterfolge::SetzeTabHalt(const Selector& reiter) {
    const UIElement* halt = nullptr;
    reiter.FuerContainer([&](UIElement& kopf) {
        if (Waehlbar(kopf) && (!halt || (Selector::GetIsSelected(kopf) && !Selector::GetIsSelected(*halt))))
            halt = &kopf;
    });
    reiter.FuerContainer(
        [&](UIElement& kopf) { kopf.SetValue(UIElement::IsTabStopProperty, &kopf == halt, Vorrang::Theme); });
}

} // namespace Tervan::UI::Controls
