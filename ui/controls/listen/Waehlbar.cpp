#include "ui/controls/listen/Waehlbar.h"

#include "ui/controls/listen/ItemsControl.h"

namespace Tervan::UI::Controls {

bool Waehlbar::Ist(const ItemsControl& liste, int32_t index) {
    const Ref<Objekt> element = liste.LiesElement(index);
    const UIElement* container = liste.ItemContainerGenerator.ContainerFromIndex(index);
    if (!container)
        container = Als<UIElement>(element);
    return !container || container->IsEnabled();
}

int32_t Waehlbar::Ab(const ItemsControl& liste, int32_t index, int32_t schritt) {
    for (const int32_t richtung : {schritt, -schritt})
        for (int32_t i = index; i >= 0 && i < liste.AnzeigeAnzahl(); i += richtung)
            if (Ist(liste, i))
                return i;
    return -1;
}

} // namespace Tervan::UI::Controls
