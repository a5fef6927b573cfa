#pragma once

#include "ui/core/daten/IList.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

/// An items host that has containers only for the items in sight, and uses those
/// again that have gone out of it. Its items control tells it what happens to the
/// items and asks it for containers; the panel has the control make them.
class VirtualizingPanel : public Layout::Panel {
    TERVAN_KLASSE(VirtualizingPanel, Layout::Panel, u"Tervan.UI.Controls")

public:
    /// The displayed items have changed, or the panel has become the host of a control.
    virtual void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) = 0;
    /// The control has taken all containers out and goes on without the panel.
    virtual void HostVerloren() = 0;

    virtual UIElement* ContainerFuerIndex(int32_t index) const = 0;
    /// -1 for what is no container in use.
    virtual int32_t IndexVonContainer(const UIElement& container) const = 0;
    virtual void BringIndexIntoView(int32_t index) = 0;
    /// How high a row is, for controls that page through the items; 0 where that says nothing.
    virtual double WirksameZeilenhoehe() const { return 0; }
};

} // namespace Tervan::UI::Controls
