#pragma once

#include "ui/core/daten/IList.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

class ItemsControl;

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

protected:
    /// Null while the panel is nobody's host.
    ItemsControl* Besitzer() const;
    /// The container for an item, ready and among the children: behind the one before it, or in front of all.
    /// So whoever walks the children meets the rows in the order in which they are read.
    Ref<UIElement> Realisiere(int32_t index, const UIElement* vorgaenger);
    /// Takes a container out of use. Those that the control has made stay as hidden children and are used
    /// again; an item that is its own container leaves the panel.
    void Gib(Ref<UIElement> container);
    /// Lets go of containers out of use until no more than that are left.
    void BeschneideVorrat(size_t max);
    /// For HostVerloren: they are no children any more.
    void VergissVorrat() { vorrat_.clear(); }

private:
    std::vector<Ref<UIElement>> vorrat_;
};

} // namespace Tervan::UI::Controls
