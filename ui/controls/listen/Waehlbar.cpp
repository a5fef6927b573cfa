/*
 * Tells which rows the keys may stop at. Ab asks Ist row by row, first in the wanted direction and
 * then the other way.
 */
#include "ui/controls/listen/Waehlbar.h"

#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/listen/VirtualizingPanel.h"

namespace Tervan::UI::Controls {

bool Waehlbar::Ist(const ItemsControl& liste, int32_t index) {
    if (const auto* panel = Als<VirtualizingPanel>(liste.Host()); panel && !panel->IstErreichbar(index))
        return false;
    const Ref<Objekt> element = liste.LiesElement(index);
    const UIElement* container = liste.ItemContainerGenerator.ContainerFromIndex(index);
    // Without a container the item itself is asked if it is an element; plain data count as
    // selectable.
    if (!container)
        container = Als<UIElement>(element);
    return !container || (container->IsEnabled() && container->Visibility() == Visibility::Visible);
}

int32_t Waehlbar::Ab(const ItemsControl& liste, int32_t index, int32_t schritt) {
    // From 5 by 1 it tries 5, 6 and on to the end, then 5, 4 and back to 0.
    for (const int32_t richtung : {schritt, -schritt})
        for (int32_t i = index; i >= 0 && i < liste.AnzeigeAnzahl(); i += richtung)
            if (Ist(liste, i))
                return i;
    return -1;
}

} // namespace Tervan::UI::Controls
