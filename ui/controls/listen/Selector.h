#pragma once

#include "ui/controls/listen/Auswahlmodell.h"
#include "ui/controls/listen/ItemsControl.h"

#include <unordered_map>

namespace Tervan::UI::Controls {

class SelectionChangedEventArgs;

/// Base of what shows items of which some are selected: lists, combo boxes, tabs.
/// All indexes are those of the items as they are displayed.
class Selector : public ItemsControl {
    TERVAN_KLASSE(Selector, ItemsControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    /// -1 for none.
    TERVAN_EIGENSCHAFT(int32_t, SelectedIndex)
    /// Of several, the one that was selected first.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, SelectedItem)
    /// On the containers of the items.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, IsSelected)
    /// Raised once for everything that changes together, when all properties say what holds.
    static const RoutedEvent<SelectionChangedEventArgs> SelectionChangedEvent;

    /// Selects the item of a container alone.
    void WaehleNur(const UIElement& container);

    Auswahlmodell Auswahl{[this] { return AnzeigeAnzahl(); }, [this](int32_t i) { return LiesElement(i); }};

protected:
    // What kinds of selectors decide ------------------------------------------------------

    /// The index to select when the items have changed and nothing is selected any more.
    virtual int32_t ErsatzStelle() const { return -1; }
    virtual void OnSelectionChanged(const SelectionChangedEventArgs&) {}

    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void ClearContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
    void Aufbau() override;

private:
    void IndexGesetzt();
    void ElementGesetzt();
    static void ContainerGesetzt(UIElement& container, bool alt, bool neu);
    void Waehle(int32_t index);

    void AuswahlGeaendert(const Auswahlliste& dazu, const Auswahlliste& weg);
    bool KuendigtAenderungenAn();
    void ElementeAendernSich();
    int32_t GewaehlterIndex() const;
    void Spiegle();
    template <typename F>
    void SchreibeSelbst(F&& schritt);
    void BereinigeAlles();
    void Zaehle(const NotifyCollectionChangedEventArgs& e);

    using Bestand = std::unordered_map<Ref<Objekt>, int32_t, WertHash, WertGleich>;
    std::optional<Bestand> bestand_; // how often the list has each item, while many are selected and some go
    Ref<ObservableCollection> angekuendigt_; // tells before it changes
    bool schreibtSelbst_ = false;            // what the properties say now comes from the model
};

class SelectionChangedEventArgs : public RoutedEventArgs {
public:
    using Elemente = Auswahlmodell::Elemente;
    SelectionChangedEventArgs(const UI::RoutedEvent<SelectionChangedEventArgs>& ereignis, Auswahlliste dazu,
                              Auswahlliste weg)
        : RoutedEventArgs(ereignis, Abgeleitet()), AddedItems(std::move(dazu)), RemovedItems(std::move(weg)) {
    }

    const Auswahlliste AddedItems, RemovedItems;
};

} // namespace Tervan::UI::Controls
