/*
 * Keeps containers for the items in sight and recycles the others. A measure first binds the
 * existing containers to the current items if these have changed, then calls the derived class's
 * Miss, which asks for rows through ZeigeNur and Zeige. Containers move between aktive_, neue_ and
 * the hidden vorrat_; Realisiere brings them into use and Gib takes them out. The control's code
 * runs in between and may report changes, so neuBinden_ asks for another round, and lists are put
 * in order before outside calls where possible.
 */
#include "ui/controls/listen/VirtualizingPanel.h"

#include "ui/controls/listen/ItemsControl.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

// Taking out is reckoned before putting in, so the new index of a Move counts in the list without
// the moved item. Removing two items at 1 turns index 2 into -1 and index 3 into 1; moving one
// item from 1 to 3 turns index 2 into 1 and leaves index 4 at 4.
int32_t Danach(const NotifyCollectionChangedEventArgs& e, int32_t index) {
    using enum NotifyCollectionChangedAction;
    if (!e.Passt() || e.Action == Replace)
        return index;
    if (e.Action == Move && index == e.OldStartingIndex)
        return e.NewStartingIndex;
    const auto neue = int32_t(e.NewItems.size()), alte = e.Action == Move ? 1 : int32_t(e.OldItems.size());
    if (e.Action != Add && index >= e.OldStartingIndex)
        index = index < e.OldStartingIndex + alte ? -1 : index - alte;
    return e.Action != Remove && index >= e.NewStartingIndex ? index + neue : index;
}

// The first pass counts how many rows already follow each other in the right order; if that is all
// of them, nothing is looked up or moved.
void OrdneKinder(Layout::Panel& panel, std::span<UIElement* const> zeilen) {
    size_t richtige = 0;
    for (const auto& kind : panel.NimmKinderStand())
        richtige += richtige < zeilen.size() && kind.get() == zeilen[richtige];
    for (size_t i = 1; richtige < zeilen.size() && i < zeilen.size(); i++) {
        const int32_t vorige = panel.Children.IndexOf(zeilen[i - 1]),
                      diese = panel.Children.IndexOf(zeilen[i]);
        // Taking the child out shifts its predecessor down by one, so the predecessor's old index
        // is the place right behind it: with 2 and 5, the predecessor slides to 4 and the child
        // goes to 5.
        if (diese >= 0 && diese < vorige)
            panel.MoveVisualChild(diese, vorige);
    }
}

ItemsControl* VirtualizingPanel::Besitzer() const { return ItemsControl::GetItemsOwner(*this); }

int32_t VirtualizingPanel::Anzahl() const {
    auto* besitzer = Besitzer();
    return besitzer ? besitzer->AnzeigeAnzahl() : 0;
}

// Items -------------------------------------------------------------------------------------------

void VirtualizingPanel::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    neuBinden_ = true;
    InvalidateMeasure();
    // During a measure the indices stay as they are; the flag set above makes MeasureOverride bind
    // the containers again in another round.
    if (misst_)
        return; // which sees to it itself
    for (Eintrag& eintrag : aktive_)
        eintrag.Index = Danach(e, eintrag.Index);
    // A Move can change the order, and ContainerFuerIndex searches by halves, which needs sorted
    // indices.
    std::ranges::sort(aktive_, {}, &Eintrag::Index);
    Eintraege weg; // elements that were items may be shown elsewhere next
    std::erase_if(aktive_, [&](const Eintrag& eintrag) {
        if (ItemsControl::ElementDesContainers(*eintrag.Container) != eintrag.Container.get() ||
            Zeigt(eintrag))
            return false;
        weg.push_back(eintrag);
        return true;
    });
    for (const Eintrag& eintrag : weg)
        Gib(eintrag.Container);
}

void VirtualizingPanel::HostVerloren() {
    aktive_.clear();
    neue_.clear();
    vorrat_.clear(); // they are no children any more
}

UIElement* VirtualizingPanel::ContainerFuerIndex(int32_t index) const {
    const auto ort = std::ranges::lower_bound(aktive_, index, {}, &Eintrag::Index);
    return index >= 0 && ort != aktive_.end() && ort->Index == index ? ort->Container.get() : nullptr;
}

int32_t VirtualizingPanel::IndexVonContainer(const UIElement& container) const {
    const auto ort =
        std::ranges::find(aktive_, &container, [](const Eintrag& e) { return e.Container.get(); });
    return ort != aktive_.end() && (!neuBinden_ || Zeigt(*ort)) ? ort->Index : -1;
}

/// Whether the item of a container stands at its place.
bool VirtualizingPanel::Zeigt(const Eintrag& eintrag) const {
    // Without a host Anzahl() is 0, so the range check also keeps Besitzer() from being used when
    // it is null.
    return eintrag.Index >= 0 && eintrag.Index < Anzahl() &&
           Gleich(Besitzer()->LiesElement(eintrag.Index),
                  ItemsControl::ElementDesContainers(*eintrag.Container));
}

// Containers --------------------------------------------------------------------------------------

/// The container for an item, ready and among the children: behind the one before it, or in front of all.
/// So whoever walks the children meets the rows in the order in which they are read.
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
        container->SetVisibility(UI::Visibility::Visible);
    } else if (!container) {
        container = besitzer->NeuerContainer();
    }
    // An absent predecessor gives -1 and so place 0. A container that already stands before the
    // target leaves a gap when it moves, hence the place one lower: from 2 to 6 means 5.
    const size_t stelle = Children.IndexOf(vorgaenger) + 1;
    if (const int32_t bisher = Children.IndexOf(container.get()); bisher < 0)
        FuegeEin(stelle, container);
    else
        MoveVisualChild(bisher, size_t(bisher) < stelle ? stelle - 1 : stelle);
    try {
        // The container is already a child but in no list yet, so on an exception it goes to Gib
        // before the exception goes on.
        besitzer->Bereite(*container, element, index);
    } catch (...) {
        Gib(container);
        throw;
    }
    return container;
}

/// Takes a container out of use. Those that the control has made stay as hidden children and are used again;
/// an item that is its own container leaves the panel.
void VirtualizingPanel::Gib(Ref<UIElement> container) {
    if (!ItemsControl::IstContainer(*container) ||
        (container->VisualParent() && container->VisualParent() != this))
        return; // the control has taken it out already, or it was the container of two items
    // Asked before the control clears the container, because the answer depends on the item it is
    // tied to.
    const bool eigener = ItemsControl::ElementDesContainers(*container) == container.get();
    if (auto* besitzer = Besitzer())
        besitzer->Raeume(*container);
    if (eigener) {
        Children.Remove(container.get());
        return;
    }
    container->SetVisibility(UI::Visibility::Collapsed);
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*container))
        eingabe->VergissFokus(*container);
    vorrat_.push_back(std::move(container));
}

void VirtualizingPanel::BeschneideVorrat(size_t max) {
    while (vorrat_.size() > max) {
        const Ref<UIElement> container = std::move(vorrat_.back());
        vorrat_.pop_back();
        Children.Remove(container.get());
    }
}

// Layout ------------------------------------------------------------------------------------------

Size VirtualizingPanel::MeasureOverride(Size verfuegbar) {
    constexpr int MaxWiederholungen = 8;
    Size wunsch;
    misst_ = true;
    Endlich(
        [&] {
            // Who makes or measures a container may change the items.
            for (int i = 0; i == 0 || (neuBinden_ && i <= MaxWiederholungen); i++) {
                // The flag is cleared before the work, so a change reported during BindeNeu or
                // Miss sets it again and leads to another round. After the first round at most
                // eight more follow; a flag still set then waits for the next measure.
                if (std::exchange(neuBinden_, false))
                    BindeNeu();
                wunsch = Miss(verfuegbar);
            }
            // Where rows were taken out while others were being made, those have found no neighbour.
            std::vector<UIElement*> folge;
            for (const Eintrag& eintrag : aktive_)
                folge.push_back(eintrag.Container.get());
            OrdneKinder(*this, folge);
        },
        [&] { misst_ = false; });
    return wunsch;
}

/// The containers show what the items are now.
void VirtualizingPanel::BindeNeu() {
    auto* besitzer = Besitzer();
    auto behalte = [&](const Eintrag& eintrag) {
        // All containers may have been taken out while this one was being made.
        const bool istKind = eintrag.Container->VisualParent() == this;
        if (!istKind || eintrag.Index < 0 || eintrag.Index >= Anzahl())
            return false;
        const Ref<Objekt> element = besitzer->LiesElement(eintrag.Index);
        if (element == eintrag.Container.get())
            return true;
        // A container made by the control cannot stand in for an item that is its own container,
        // nor the other way round, so such a pair is parted instead of bound again.
        if (besitzer->IstEigenerContainer(element) ||
            ItemsControl::ElementDesContainers(*eintrag.Container) == eintrag.Container.get())
            return false;
        besitzer->Bereite(*eintrag.Container, element, eintrag.Index);
        return true;
    };
    for (size_t i = 0; i < aktive_.size();) {
        // Works on a copy of the entry, since preparing a container runs the control's code, and
        // HostVerloren may empty the list meanwhile.
        if (behalte(Eintrag(aktive_[i]))) {
            i++;
            continue;
        }
        const Ref<UIElement> container = aktive_[i].Container;
        aktive_.erase(aktive_.begin() + i);
        Gib(container);
    }
}

// Row 0 joins the containers in use, so the ZeigeNur that follows can take it over or give it
// back. A row that wants no height counts as 1, so the result is always above zero.
double VirtualizingPanel::MissErsteZeile(double breite) {
    Ref<UIElement> zeile = ContainerFuerIndex(0);
    if (!zeile) {
        zeile = Realisiere(0, nullptr);
        aktive_.insert(aktive_.begin(), {0, zeile});
    }
    zeile->Measure({breite, Unendlich});
    const double hoehe = zeile->DesiredSize().Height;
    return hoehe > 0 ? hoehe : 1;
}

// Merges the old sorted list with the requested indices, which must come in ascending order. With
// 3, 4 and 5 in use and 4, 5 and 6 asked for, Zeige gives up 3, keeps 4 and 5, and can make 6 from
// the container of 3. What lies behind the last request is given up at the end.
void VirtualizingPanel::ZeigeNur(const std::function<void()>& schritte) {
    naechste_ = 0;
    neue_.clear();
    Endlich(schritte, [&] {
        while (naechste_ < aktive_.size())
            Gib(aktive_[naechste_++].Container);
        aktive_.swap(neue_);
        neue_.clear();
    });
}

UIElement& VirtualizingPanel::Zeige(int32_t index, Size vorgabe) {
    while (naechste_ < aktive_.size() && aktive_[naechste_].Index < index)
        Gib(aktive_[naechste_++].Container);
    const bool besteht = naechste_ < aktive_.size() && aktive_[naechste_].Index == index;
    const Ref<UIElement> vorige = neue_.empty() ? nullptr : neue_.back().Container;
    const Ref<UIElement> container =
        besteht ? aktive_[naechste_++].Container : Realisiere(index, vorige.get());
    neue_.push_back({index, container});
    container->Measure(vorgabe);
    return *container;
}

void VirtualizingPanel::Ordne(const std::function<Rect(int32_t)>& lage) {
    // Walks a copy, because arranging may change the list, and passes over containers that have
    // left the panel meanwhile.
    for (const Eintrag& eintrag : Eintraege(aktive_))
        if (eintrag.Container->VisualParent() == this)
            eintrag.Container->Arrange(lage(eintrag.Index));
}

} // namespace Tervan::UI::Controls
