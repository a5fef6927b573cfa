#include "ui/controls/listen/Selector.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationBeobachtung.h"

#include <unordered_set>

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(
    Selector, SelectedIndexProperty, .DefaultValue = -1, .Changed = &Selector::IndexGesetzt,
    .Validate = [](int32_t index) { return index >= -1; });
TERVAN_DEFINIERE(Selector, SelectedItemProperty, .Changed = &Selector::ElementGesetzt);
TERVAN_DEFINIERE(Selector, IsSelectedProperty, .Changed = Selector::ContainerGesetzt, .Attached = true);
const RoutedEvent<SelectionChangedEventArgs> Selector::SelectionChangedEvent{Klasse(), u"SelectionChanged",
                                                                             RoutingStrategy::Bubble};

void Selector::Aufbau() {
    ItemsControl::Aufbau();
    Auswahl.Geaendert += {this, &Selector::AuswahlGeaendert};
    Auswahl.DarfWarten = [this] { return KuendigtAenderungenAn(); };
}

Ref<Automation::Peers::AutomationPeer> Selector::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SelectorAutomationPeer>(*this);
}

// From the properties to the model ---------------------------------------------------------------

void Selector::Waehle(int32_t index) {
    if (index >= 0 && index < AnzeigeAnzahl())
        Auswahl.Waehle(LiesElement(index), index);
    else if (Auswahl.IstLeer())
        Spiegle(); // the properties take back what was written
    else
        Auswahl.Leere();
}

void Selector::IndexGesetzt() {
    if (SelectedIndex() != GewaehlterIndex())
        Waehle(SelectedIndex());
}

void Selector::ElementGesetzt() {
    if (SelectedItem() != Auswahl.Erstes())
        Waehle(SelectedItem() ? IndexInAnzeige(SelectedItem()) : -1);
}

void Selector::ContainerGesetzt(UIElement& container, bool, bool neu) {
    Automation::AutomationBeobachtung::Geaendert(&container);
    auto* auswaehler = Als<Selector>(ItemsControlFromItemContainer(container));
    if (!auswaehler || auswaehler->schreibtSelbst_ || !IstContainer(container))
        return;
    const Ref<Objekt> element = ElementDesContainers(container);
    if (neu)
        auswaehler->Auswahl.Fuege(element);
    else
        auswaehler->Auswahl.Entferne(element);
}

void Selector::WaehleNur(const UIElement& container) {
    const int32_t index = ItemContainerGenerator.IndexFromContainer(container);
    if (index < 0)
        throw InvalidOperationException(u"Der Container zeigt kein Element.");
    Auswahl.Waehle(LiesElement(index), index);
}

// From the model to the properties ------------------------------------------------------------------

template <typename F>
void Selector::SchreibeSelbst(F&& schritt) {
    const bool vorher = std::exchange(schreibtSelbst_, true);
    Endlich(schritt, [&] { schreibtSelbst_ = vorher; });
}

int32_t Selector::GewaehlterIndex() const {
    if (Auswahl.IstLeer())
        return -1;
    const Ref<Objekt> element = Auswahl.Erstes();
    const int32_t index = Auswahl.ZuletztGewaehlt();
    const bool stimmt = index >= 0 && index < AnzeigeAnzahl() && Gleich(LiesElement(index), element);
    return stimmt ? index : IndexInAnzeige(element);
}

/// Whoever hears of the item may change the items, so the index is looked up after that.
void Selector::Spiegle() {
    SetSelectedItem(Auswahl.Erstes().get());
    SetSelectedIndex(GewaehlterIndex());
}

void Selector::AuswahlGeaendert(const Auswahlliste& dazu, const Auswahlliste& weg) {
    SignalArgs::Bereich bereich;
    Spiegle();
    SchreibeSelbst([&] {
        FuerContainer([&](UIElement& c) { SetIsSelected(c, Auswahl.IstGewaehlt(ElementDesContainers(c))); });
    });
    SelectionChangedEventArgs e(SelectionChangedEvent, dazu, weg);
    Anwendung::Versuche([&] { OnSelectionChanged(e); });
    RaiseEvent(e);
}

void Selector::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    SchreibeSelbst([&] { SetIsSelected(container, Auswahl.IstGewaehlt(item)); });
}

void Selector::ClearContainerForItemOverride(UIElement& container, Objekt* item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    SchreibeSelbst([&] { SetIsSelected(container, false); });
}

/// Only for long lists: the others are read in no time.
bool Selector::KuendigtAenderungenAn() {
    constexpr int32_t Lang = 10'000;
    auto* quelle = ItemsSource() ? Als<ObservableCollection>(ItemsSource()) : &Items();
    if (AnzeigeAnzahl() < Lang || &Anzeige() != &Items() || !quelle)
        return false;
    if (!angekuendigt_) {
        angekuendigt_ = quelle;
        for (ObservableCollection* liste : {quelle, static_cast<ObservableCollection*>(&Items())})
            liste->VorAenderung += {this, &Selector::ElementeAendernSich};
    }
    return true;
}

void Selector::ElementeAendernSich() {
    if (const auto quelle = std::exchange(angekuendigt_, nullptr))
        for (ObservableCollection* liste : {quelle.get(), static_cast<ObservableCollection*>(&Items())})
            liste->VorAenderung -= {this, &Selector::ElementeAendernSich};
    Auswahl.LiesAusstehende();
}

// The items change -------------------------------------------------------------------------------------

namespace {
constexpr size_t Wenige = 16; // selected items: for each of them the whole list can be read
}

/// So that not each item that goes costs a look at all others.
void Selector::Zaehle(const NotifyCollectionChangedEventArgs& e) {
    if (!e.Passt() || Auswahl.Anzahl() <= Wenige)
        return bestand_.reset();
    if (bestand_) {
        for (const auto& element : e.NewItems)
            ++(*bestand_)[element];
        for (const auto& element : e.OldItems)
            if (--(*bestand_)[element] <= 0)
                bestand_->erase(element);
    } else if (e.Action == NotifyCollectionChangedAction::Remove) {
        bestand_.emplace();
        for (int32_t i = 0; i < AnzeigeAnzahl(); i++)
            ++(*bestand_)[LiesElement(i)];
    }
}

void Selector::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    using enum NotifyCollectionChangedAction;
    Zaehle(e);
    if (!e.Passt()) {
        BereinigeAlles();
    } else if (e.Action == Add) {
        Auswahl.Verschiebe(e.NewStartingIndex, int32_t(e.NewItems.size()));
    } else if (e.Action == Move) {
        Auswahl.Bewege(e.OldStartingIndex, e.NewStartingIndex);
    } else {
        if (e.Action == Remove)
            Auswahl.Verschiebe(e.OldStartingIndex, -int32_t(e.OldItems.size()));
        Auswahl.Bereinige(
            &e.OldItems,
            [&](const Ref<Objekt>& element) {
                return bestand_ ? bestand_->contains(element) : IndexInAnzeige(element) >= 0;
            },
            [&] { return ErsatzStelle(); });
    }
    Spiegle();
    if (!e.Passt() &&
        SelectedIndex() >= 0) // the keyboard goes on from the selected item, wherever that is now
        Auswahl.SetzeAktuell(SelectedIndex());
}

void Selector::BereinigeAlles() {
    std::unordered_set<Ref<Objekt>, WertHash, WertGleich> alle;
    const bool wenige = Auswahl.Anzahl() <= Wenige;
    for (int32_t i = 0; !wenige && i < AnzeigeAnzahl(); i++)
        alle.insert(LiesElement(i));
    auto nochDa = [&](const Ref<Objekt>& element) {
        return wenige ? IndexInAnzeige(element) >= 0 : alle.contains(element);
    };
    Auswahl.Bereinige(nullptr, nochDa, [&] { return ErsatzStelle(); });
}

} // namespace Tervan::UI::Controls
