#pragma once

#include "ui/controls/listen/ItemsControl.h"

namespace Tervan::UI::Controls {

/// Items under a header of their own: menu items, nodes of a tree.
class HeaderedItemsControl : public ItemsControl {
    TERVAN_KLASSE(HeaderedItemsControl, ItemsControl, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, HeaderTemplate)

protected:
    /// A text becomes the control's accessible name.
    virtual void OnHeaderChanged(Objekt* neu);

private:
    Ref<Objekt> NimmKopf(Objekt* neu) { return PruefeInhalt(neu), neu; }
    void KopfGeaendert(Objekt*, Objekt* neu) { OnHeaderChanged(neu); }
};

} // namespace Tervan::UI::Controls
