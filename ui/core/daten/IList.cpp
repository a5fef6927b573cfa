/*
 * The parts shared by sequences and lists: telling of changes, searching, and loops that notice a
 * change. Each change raises a version number, which both the event and the enumerator compare
 * with the one they started from. Writing goes through PruefeSchreiben, which here throws, so a
 * list that overrides none of it is read-only.
 */
#include "ui/core/daten/IList.h"

namespace Tervan::UI {

bool NotifyCollectionChangedEventArgs::Passt() const {
    using enum NotifyCollectionChangedAction;
    switch (Action) {
    case Add:
        return NewStartingIndex >= 0 && !NewItems.empty();
    case Remove:
        return OldStartingIndex >= 0 && !OldItems.empty();
    // Old and new items are paired one to one, so their numbers must match; the old index isn't
    // asked for.
    case Replace:
        return NewStartingIndex >= 0 && !NewItems.empty() && OldItems.size() == NewItems.size();
    case Move:
        return OldStartingIndex >= 0 && NewStartingIndex >= 0 && NewItems.size() == 1;
    default:
        return false;
    }
}

void IEnumerable::Melde(const NotifyCollectionChangedEventArgs& e) {
    const uint32_t version = ++version_;
    CollectionChanged.FuerJeden([&](const auto& handler) {
        // A handler that changed the sequence has raised the version through a nested Melde. Those
        // after it get the default arguments, a Reset.
        if (Version() == version)
            handler(*this, e);
        else
            handler(*this, {});
    });
}

int32_t IList::IndexOf(const Objektgabe& wert) const {
    const int32_t anzahl = Count();
    for (int32_t i = 0; i < anzahl; i++)
        if (Gleich<Ref<Objekt>>(Item(i), wert))
            return i;
    return -1;
}

int32_t IList::Add(const Objektgabe& wert) {
    PruefeSchreiben();
    // The count before the insertion is the index of the new item.
    const int32_t index = Count();
    Insert(index, wert);
    return index;
}

void IList::Remove(const Objektgabe& wert) {
    PruefeSchreiben();
    if (const int32_t index = IndexOf(wert); index >= 0)
        RemoveAt(index);
}

void IList::Insert(int32_t, const Objektgabe&) { PruefeSchreiben(); }
void IList::RemoveAt(int32_t) { PruefeSchreiben(); }
void IList::Clear() { PruefeSchreiben(); }

void IList::PruefeSchreiben() const { throw NotSupportedException(u"Die Liste ist nur lesbar."); }

void IList::PruefeIndex(int32_t index, int32_t grenze) {
    // `grenze` itself is excluded; an insertion that may append passes the count plus one.
    if (index < 0 || index >= grenze)
        throw ArgumentOutOfRangeException(u"index");
}

void IList::Durchlaufe(const std::function<bool(const Ref<Objekt>&)>& nimm) const {
    for (const Ref<Objekt>& element : *this)
        if (!nimm(element))
            return;
}

Ref<Objekt> IList::Enumerator::operator*() const {
    // Checked before reading, as `index_` may point elsewhere or past the end after a change.
    if (liste_.Version() != version_)
        throw InvalidOperationException(u"Die Elemente wurden während der Aufzählung geändert.");
    return liste_.Item(index_);
}

} // namespace Tervan::UI
