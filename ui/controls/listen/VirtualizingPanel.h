#pragma once

#include "ui/core/daten/IList.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

class ItemsControl;

/// Where an item stands after a change of its list; -1 when it is gone. One that is replaced hands on its
/// place, and a Reset leaves all where they were.
int32_t Danach(const NotifyCollectionChangedEventArgs& e, int32_t index);

/// Tab and screen readers go through the rows as they stand among the children: puts these in that order.
void OrdneKinder(Layout::Panel& panel, std::span<UIElement* const> zeilen);

/// An items host that has containers only for the items in sight, and uses those
/// again that have gone out of it. Its items control tells it what happens to the
/// items and asks it for containers; the panel has the control make them. A container
/// goes along with its item: the user may be typing in it.
class VirtualizingPanel : public Layout::Panel {
    TERVAN_KLASSE(VirtualizingPanel, Layout::Panel, u"Tervan.UI.Controls")

public:
    /// The displayed items have changed, or the panel has become the host of a control.
    virtual void OnItemsChanged(const NotifyCollectionChangedEventArgs& e);
    /// The control has taken all containers out and goes on without the panel.
    virtual void HostVerloren();

    UIElement* ContainerFuerIndex(int32_t index) const;
    /// -1 for what is no container in use, or shows an item that has just gone.
    int32_t IndexVonContainer(const UIElement& container) const;
    virtual void BringIndexIntoView(int32_t index) = 0;
    /// Whether the user can scroll to an item.
    virtual bool IstErreichbar(int32_t /*index*/) const { return true; }
    /// How high a row is, for controls that page through the items; 0 where that says nothing.
    virtual double WirksameZeilenhoehe() const { return 0; }

protected:
    struct Eintrag {
        int32_t Index; // -1: its item is gone
        Ref<UIElement> Container;
    };
    using Eintraege = std::vector<Eintrag>;

    /// Null while the panel is nobody's host.
    ItemsControl* Besitzer() const;
    /// Of the displayed items.
    int32_t Anzahl() const;
    /// The containers that exist, in the order of their items.
    const Eintraege& Aktive() const { return aktive_; }

    Size MeasureOverride(Size verfuegbar) final;
    bool Misst() const { return misst_; }
    /// One measure. Runs again when the items have changed meanwhile.
    virtual Size Miss(Size verfuegbar) = 0;
    /// How high the first row wants to be.
    double MissErsteZeile(double breite);
    /// Has just those containers exist for which `schritte` asks Zeige, in the order of their items.
    void ZeigeNur(const std::function<void()>& schritte);
    UIElement& Zeige(int32_t index, Size vorgabe);
    /// Lets go of containers out of use until no more than that are left.
    void BeschneideVorrat(size_t max);
    /// Arranges the containers. Whoever hears of it may change the items.
    void Ordne(const std::function<Rect(int32_t index)>& lage);

private:
    void BindeNeu();
    bool Zeigt(const Eintrag& eintrag) const;
    Ref<UIElement> Realisiere(int32_t index, const UIElement* vorgaenger);
    void Gib(Ref<UIElement> container);

    Eintraege aktive_;
    Eintraege neue_;      // what becomes of them in a measure
    size_t naechste_ = 0; // of the old ones, while new ones are being made
    std::vector<Ref<UIElement>> vorrat_;
    bool neuBinden_ = false;
    bool misst_ = false;
};

} // namespace Tervan::UI::Controls
