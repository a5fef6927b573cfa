#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI::Controls {

class ItemsControl;

/// Tells which container an items control has for which item. Indexes are those of
/// the items as they are displayed.
class ItemContainerGenerator {
public:
    explicit ItemContainerGenerator(const ItemsControl& control) : control_(control) {}
    ItemContainerGenerator(const ItemContainerGenerator&) = delete;

    /// Null when there is none: virtualizing panels only have those in sight.
    UIElement* ContainerFromIndex(int32_t index) const;
    /// -1 for what is no container of the control.
    int32_t IndexFromContainer(const UIElement& container) const;
    Ref<Objekt> ItemFromContainer(const UIElement& container) const;

private:
    const ItemsControl& control_;
};

} // namespace Tervan::UI::Controls
