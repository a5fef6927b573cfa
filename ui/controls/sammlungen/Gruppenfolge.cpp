/*
 * Flattens a sequence of groups into one list and keeps it in step with both levels. gruppen_
 * holds the length of each group in rows, elemente_ the rows themselves, and the two must agree
 * whenever a change is reported. Changes of the source exchange whole groups through Tausche,
 * while changes inside a group are shifted to their place in the row and passed on. A notice that
 * does not fit what is stored leads to LiesNeu, which reads everything again.
 */
#include "ui/controls/sammlungen/Gruppenfolge.h"

#include "ui/controls/sammlungen/CollectionViewItem.h"

namespace Tervan::UI::Controls {

using Aktion = NotifyCollectionChangedAction;

// Both callbacks must be set before LiesNeu, because Lies subscribes the second one to each group
// it reads.
void Gruppenfolge::Aufbau() {
    IList::Aufbau();
    quellenhorcher_ = {this, &Gruppenfolge::QuelleGeaendert};
    gruppenhorcher_ = {this, &Gruppenfolge::GruppeGeaendert};
    quelle_->CollectionChanged += quellenhorcher_;
    LiesNeu();
}

// The source and the groups may live longer than this list, so it takes its callbacks back from
// them.
Gruppenfolge::~Gruppenfolge() {
    quelle_->CollectionChanged -= quellenhorcher_;
    for (const Gruppe& gruppe : gruppen_)
        if (gruppe.Elemente)
            gruppe.Elemente->CollectionChanged -= gruppenhorcher_;
}

Ref<Objekt> Gruppenfolge::Item(int32_t index) const {
    PruefeIndex(index, Count());
    return elemente_[size_t(index)];
}

void Gruppenfolge::LiesNeu() {
    std::vector<Ref<Objekt>> alle;
    quelle_->Durchlaufe([&](const Ref<Objekt>& gruppe) { return alle.push_back(gruppe), true; });
    Tausche(0, gruppen_.size(), alle);
}

// Appends the rows of one group and subscribes to it. {Apfel, Birne} gives length 3, or 4 with a
// foot. Null gives a single null row without a foot, and an object that is no sequence has a head
// but no items.
Gruppenfolge::Gruppe Gruppenfolge::Lies(const Ref<Objekt>& gruppe, std::vector<Ref<Objekt>>& ziel) {
    const size_t vorher = ziel.size();
    const Ref<IEnumerable> elemente = Als<IEnumerable>(gruppe);
    ziel.push_back(gruppe ? Neu<Gruppenteil>(gruppe, true) : nullptr);
    if (elemente) {
        elemente->Durchlaufe([&](const Ref<Objekt>& element) { return ziel.push_back(element), true; });
        elemente->CollectionChanged += gruppenhorcher_;
    }
    if (gruppe && mitFuss_)
        ziel.push_back(Neu<Gruppenteil>(gruppe, false));
    return {elemente, int32_t(ziel.size() - vorher)};
}

// Adds up the lengths before the group: with lengths 3 and 2, group 1 starts at row 3. The number
// of groups is allowed too and gives the end, here 5.
int32_t Gruppenfolge::Anfang(size_t gruppe) const {
    int32_t anfang = 0;
    for (size_t i = 0; i < gruppe; i++)
        anfang += gruppen_[i].Laenge;
    return anfang;
}

// Changes only the rows. The caller has to adjust the lengths and report the change.
void Gruppenfolge::Ersetze(int32_t ab, size_t weg, const std::vector<Ref<Objekt>>& neue) {
    const auto ort = elemente_.begin() + ab;
    elemente_.insert(elemente_.erase(ort, ort + ptrdiff_t(weg)), neue.begin(), neue.end());
}

/// Others take the place of some groups.
void Gruppenfolge::Tausche(int32_t ab, size_t weg, const std::vector<Ref<Objekt>>& neue) {
    const auto erste = gruppen_.begin() + ab, ende = erste + ptrdiff_t(weg);
    const int32_t anfang = Anfang(size_t(ab)), bis = Anfang(size_t(ab) + weg);
    // The old groups are let go before Lies subscribes to the new ones, so a group that is in both
    // stays subscribed.
    for (auto gruppe = erste; gruppe != ende; ++gruppe)
        if (gruppe->Elemente)
            gruppe->Elemente->CollectionChanged -= gruppenhorcher_;
    Args dazu{Aktion::Add, {}, anfang};
    std::vector<Gruppe> gruppen;
    for (const auto& gruppe : neue)
        gruppen.push_back(Lies(gruppe, dazu.NewItems));
    gruppen_.insert(gruppen_.erase(erste, ende), gruppen.begin(), gruppen.end());
    // Copies the old rows before Ersetze overwrites them, since the notice has to name them.
    const Args fort{Aktion::Remove, {}, -1, {elemente_.begin() + anfang, elemente_.begin() + bis}, anfang};
    Ersetze(anfang, fort.OldItems.size(), dazu.NewItems);
    // Only a pure insertion or removal is described exactly. If rows both go and come, a notice
    // without details is sent.
    if (fort.OldItems.empty() || dazu.NewItems.empty())
        Melde(fort.OldItems.empty() ? dazu : fort);
    else
        Melde({});
}

void Gruppenfolge::QuelleGeaendert(IEnumerable&, const Args& e) {
    const bool zieht = e.Action == Aktion::Move;
    const int32_t ab = zieht || e.Action == Aktion::Remove ? e.OldStartingIndex : e.NewStartingIndex;
    const size_t weg = zieht ? 1 : e.Action == Aktion::Add ? 0 : e.OldItems.size();
    if (!e.Passt() || size_t(ab) + weg > gruppen_.size() ||
        (zieht && size_t(e.NewStartingIndex) >= gruppen_.size()))
        return LiesNeu();
    if (!zieht)
        return Tausche(ab, weg, e.NewItems);
    // It stands in both places for a moment: what is selected in it stays so.
    const int32_t nach = e.NewStartingIndex;
    // The insertion shifts what lies behind it. Moving 0 to 1 inserts at 2 and removes at 0;
    // moving 1 to 0 inserts at 0 and removes at 2.
    Tausche(nach + (nach > ab), 0, e.NewItems);
    Tausche(ab + (nach < ab), 1, {});
}

void Gruppenfolge::GruppeGeaendert(IEnumerable& elemente, const Args& e) {
    const auto gruppe =
        std::ranges::find(gruppen_, &elemente, [](const Gruppe& g) { return g.Elemente.get(); });
    if (gruppe == gruppen_.end())
        return;
    // Only a list can tell its count, so a change in any other sequence makes everything be read
    // again.
    const auto* liste = Als<IList>(&elemente);
    const auto neue = int32_t(e.NewItems.size()), alte = int32_t(e.OldItems.size());
    // The stored length without head and foot is the number of items before the change. If a group
    // of 2 is listed twice and gains one, a second notice would find 3 stored and expect 4, while
    // the list holds 3, and so read anew.
    const int32_t vorher = gruppe->Laenge - 1 - mitFuss_;
    const int32_t danach = e.Action == Aktion::Add      ? vorher + neue
                           : e.Action == Aktion::Remove ? vorher - alte
                                                        : vorher;
    // A group may stand in several places, or tell of a change when the next one has happened.
    if (!e.Passt() || !liste || liste->Count() != danach || e.NewStartingIndex + neue > danach ||
        e.OldStartingIndex + alte > vorher)
        return LiesNeu();
    Args hier = e;
    // Shifts the indices past the groups before and the own head: index 0 in a group starting at
    // row 3 becomes 4. A negative index means none and stays.
    for (int32_t* ort : {&hier.NewStartingIndex, &hier.OldStartingIndex})
        if (*ort >= 0)
            *ort += Anfang(size_t(gruppe - gruppen_.begin())) + 1;
    // A move takes the row out first, because its new index counts the list without it.
    if (e.Action == Aktion::Remove || e.Action == Aktion::Move)
        Ersetze(hier.OldStartingIndex, e.Action == Aktion::Move ? 1 : e.OldItems.size(), {});
    if (e.Action != Aktion::Remove)
        Ersetze(hier.NewStartingIndex, e.Action == Aktion::Replace ? e.OldItems.size() : 0, e.NewItems);
    // Done before the report, so that listeners find lengths and rows in agreement.
    gruppe->Laenge += danach - vorher;
    Melde(hier);
}

} // namespace Tervan::UI::Controls
