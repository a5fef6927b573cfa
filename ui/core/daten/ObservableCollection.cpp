/*
 * Keeps the items in a vector and tells of each change. Every write runs in the same order: check
 * access and indexes, raise VorAenderung while the old items are still there, change the vector,
 * then Melde. A failed check therefore leaves both list and listeners untouched.
 */
#include "ui/core/daten/ObservableCollection.h"

namespace Tervan::UI {

using Aktion = NotifyCollectionChangedAction;

Ref<Objekt> ObservableCollection::Item(int32_t index) const {
    PruefeIndex(index, Count());
    return elemente_[index];
}

void ObservableCollection::Insert(int32_t index, const Objektgabe& wert) {
    PruefeSchreiben();
    // One more than the count, so that with three items index 3 appends.
    PruefeIndex(index, Count() + 1);
    VorAenderung();
    elemente_.insert(elemente_.begin() + index, wert);
    Melde({.Action = Aktion::Add, .NewItems = {wert}, .NewStartingIndex = index});
}

void ObservableCollection::RemoveAt(int32_t index) {
    PruefeSchreiben();
    // Holds the item beyond its removal, for the event.
    const Ref<Objekt> alt = Item(index);
    VorAenderung();
    elemente_.erase(elemente_.begin() + index);
    Melde({.Action = Aktion::Remove, .OldItems = {alt}, .OldStartingIndex = index});
}

void ObservableCollection::Clear() {
    PruefeSchreiben();
    if (elemente_.empty())
        return;
    VorAenderung();
    elemente_.clear();
    Melde({});
}

void ObservableCollection::Replace(int32_t index, const Objektgabe& wert) {
    PruefeSchreiben();
    const Ref<Objekt> alt = Item(index);
    VorAenderung();
    elemente_[index] = wert;
    Melde({.Action = Aktion::Replace,
           .NewItems = {wert},
           .NewStartingIndex = index,
           .OldItems = {alt},
           .OldStartingIndex = index});
}

void ObservableCollection::Move(int32_t alt, int32_t neu) {
    PruefeSchreiben();
    const Ref<Objekt> element = Item(alt);
    PruefeIndex(neu, Count());
    VorAenderung();
    elemente_.erase(elemente_.begin() + alt);
    // `neu` counts in the list without the item, which is also its final place: moving 0 to 2 in
    // a, b, c gives b, c, a.
    elemente_.insert(elemente_.begin() + neu, element);
    Melde({.Action = Aktion::Move,
           .NewItems = {element},
           .NewStartingIndex = neu,
           .OldItems = {element},
           .OldStartingIndex = alt});
}

} // namespace Tervan::UI
