#pragma once

#include "ui/controls/listen/VirtualizingLayout.h"

namespace Tervan::UI::Controls {

/// How the rows of a collection view follow each other.
class ItemsLayout : public TervanObject {
    TERVAN_KLASSE(ItemsLayout, TervanObject, u"Tervan.UI.Controls")

public:
    virtual Ref<VirtualizingLayout> Baue() const = 0;
};

class LinearItemsLayout : public ItemsLayout {
    TERVAN_KLASSE(LinearItemsLayout, ItemsLayout, u"Tervan.UI.Controls")

public:
    /// Else they stand side by side.
    TERVAN_EIGENSCHAFT(bool, Senkrecht)
    /// Between two of them.
    TERVAN_EIGENSCHAFT(double, Abstand)

    Ref<VirtualizingLayout> Baue() const override;
};

} // namespace Tervan::UI::Controls
