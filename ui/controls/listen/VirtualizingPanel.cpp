#include "ui/controls/listen/VirtualizingPanel.h"

#include "ui/controls/listen/ItemsControl.h"

namespace Tervan::UI::Controls {

ItemsControl* VirtualizingPanel::Besitzer() const { return ItemsControl::GetItemsOwner(*this); }

Ref<UIElement> VirtualizingPanel::Realisiere(int32_t index, const UIElement* vorgaenger) {
    auto* besitzer = Besitzer();
    if (!besitzer)
        throw InvalidOperationException(u"Das Panel gehört zu keinem ItemsControl.");
    const Ref<Objekt> element = besitzer->LiesElement(index);
    Ref<UIElement> container;
    if (besitzer->IstEigenerContainer(element))
        container = Als<UIElement>(element);
    if (container && container->VisualParent() && container->VisualParent() != this)
        container = nullptr; // it is shown elsewhere
    if (!container && !vorrat_.empty()) {
        container = std::move(vorrat_.back());
        vorrat_.pop_back();
    } else if (!container) {
        container = besitzer->NeuerContainer();
    }
    const size_t stelle = Children.IndexOf(vorgaenger) + 1;
    if (const int32_t bisher = Children.IndexOf(container.get()); bisher < 0)
        FuegeEin(stelle, container);
    else
        MoveVisualChild(bisher, size_t(bisher) < stelle ? stelle - 1 : stelle);
    container->SetVisibility(UI::Visibility::Visible);
    try {
        besitzer->Bereite(*container, element, index);
    } catch (...) {
        Gib(container);
        throw;
    }
    return container;
}

void VirtualizingPanel::Gib(Ref<UIElement> container) {
    if (!ItemsControl::IstContainer(*container))
        return; // the control has taken it out already, or it was the container of two items
    const bool eigener = ItemsControl::ElementDesContainers(*container) == container.get();
    if (auto* besitzer = Besitzer())
        besitzer->Raeume(*container);
    if (eigener) {
        Children.Remove(container.get());
        return;
    }
    container->SetVisibility(UI::Visibility::Collapsed);
    vorrat_.push_back(std::move(container));
}

void VirtualizingPanel::BeschneideVorrat(size_t max) {
    while (vorrat_.size() > max) {
        const Ref<UIElement> container = std::move(vorrat_.back());
        vorrat_.pop_back();
        Children.Remove(container.get());
    }
}

} // namespace Tervan::UI::Controls
