#include "ui/controls/listen/ItemContainerGenerator.h"

#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/listen/VirtualizingPanel.h"

namespace Tervan::UI::Controls {

UIElement* ItemContainerGenerator::ContainerFromIndex(int32_t index) const {
    if (control_.virtuell_)
        return control_.virtuell_->ContainerFuerIndex(index);
    auto* host = control_.host_.get();
    return host && index >= 0 && size_t(index) < host->Children.Count() ? &host->Children[index] : nullptr;
}

int32_t ItemContainerGenerator::IndexFromContainer(const UIElement& container) const {
    if (control_.virtuell_)
        return control_.virtuell_->IndexVonContainer(container);
    return control_.host_ ? control_.host_->Children.IndexOf(&container) : -1;
}

Ref<Objekt> ItemContainerGenerator::ItemFromContainer(const UIElement& container) const {
    return control_.host_ && container.VisualParent() == control_.host_.get()
               ? ItemsControl::ElementDesContainers(container)
               : nullptr;
}

} // namespace Tervan::UI::Controls
