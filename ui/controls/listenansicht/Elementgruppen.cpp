/*
 * Sorts the items of a list into groups by key and presents them as one flat list, group after
 * group. `gruppeVon_` keeps a group number for each item in source order, `elemente_` keeps the
 * items of each group, and `orte_` finds a number by key. Adding or removing an item changes these
 * together and then shifts the starts of later groups. If the first item of a group changes, the
 * group may have to move, and all stored numbers are rewritten.
 */
#include "ui/controls/listenansicht/Elementgruppen.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/datum/Anzeigetext.h"

namespace Tervan::UI::Controls {

void ListViewGruppe::SetzeAnzahl(int32_t anzahl) {
    Anzahl = anzahl;
    Text = Formatiere(u"{0} ({1})", Anzeigetext(Schluessel.get()), anzahl);
}

Elementgruppen::Elementgruppen(const IList& elemente,
                               const std::function<Ref<Objekt>(const Ref<Objekt>&)>& schluessel) {
    for (int32_t i = 0; i < elemente.Count(); i++) {
        const Ref<Objekt> element = elemente.Item(i);
        const size_t gruppe = Gruppe(schluessel(element));
        elemente_[gruppe].push_back(element);
        gruppeVon_.push_back(uint32_t(gruppe));
    }
    // The starts need the final sizes, hence a second pass: groups of 3, 2 and 4 items start at 0,
    // 3 and 5.
    for (size_t i = 0; i < gruppen_.size(); i++) {
        gruppen_[i].Start = anzahl_;
        gruppen_[i].SetzeAnzahl(int32_t(elemente_[i].size()));
        anzahl_ += gruppen_[i].Anzahl;
    }
}

/// Makes it when it is the first one with that key.
size_t Elementgruppen::Gruppe(const Ref<Objekt>& schluessel) {
    const auto [ort, neu] = orte_.try_emplace(schluessel, gruppen_.size());
    if (neu) {
        gruppen_.push_back({.Schluessel = schluessel, .Start = anzahl_});
        elemente_.emplace_back();
    }
    return ort->second;
}

Ref<Objekt> Elementgruppen::Item(int32_t index) const {
    PruefeIndex(index, anzahl_);
    // Finds the first group that starts after the index; the one before it holds the item. With
    // starts 0, 3 and 5, index 4 gives group 1, place 1.
    const auto danach = std::ranges::upper_bound(gruppen_, index, {}, &ListViewGruppe::Start);
    const size_t gruppe = size_t(danach - gruppen_.begin()) - 1;
    return elemente_[gruppe][size_t(index - gruppen_[gruppe].Start)];
}

int32_t Elementgruppen::PlatzInGruppe(int32_t index, size_t gruppe) const {
    return int32_t(std::count(gruppeVon_.begin(), gruppeVon_.begin() + index, uint32_t(gruppe)));
}

void Elementgruppen::Zaehle(size_t gruppe, int32_t um) {
    gruppen_[gruppe].SetzeAnzahl(gruppen_[gruppe].Anzahl + um);
    for (size_t i = gruppe + 1; i < gruppen_.size(); i++)
        gruppen_[i].Start += um;
    anzahl_ += um;
}

/// How many groups begin before an item. They have the order of the first item of each, so these are the
/// first ones.
size_t Elementgruppen::GruppenVor(int32_t index) const {
    const auto anfang = gruppeVon_.begin();
    return index == 0 ? 0 : *std::max_element(anfang, anfang + index) + 1;
}

/// Puts a group behind or before others.
void Elementgruppen::Ruecke(size_t gruppe, size_t ziel) {
    auto verschiebe = [&](auto& liste) {
        const auto von = liste.begin() + ptrdiff_t(gruppe), nach = liste.begin() + ptrdiff_t(ziel);
        if (gruppe < ziel)
            std::rotate(von, von + 1, nach + 1);
        else
            std::rotate(nach, von, von + 1);
    };
    verschiebe(gruppen_);
    verschiebe(elemente_);
    const size_t erste = std::min(gruppe, ziel), letzte = std::max(gruppe, ziel);
    // Maps an old group number to its new one. Moving 2 to 0 turns 2 into 0, 0 into 1 and 1 into
    // 2; numbers outside the range stay.
    auto neu = [&](size_t alt) {
        return alt < erste || alt > letzte ? alt : alt == gruppe ? ziel : gruppe < ziel ? alt - 1 : alt + 1;
    };
    for (uint32_t& g : gruppeVon_)
        g = uint32_t(neu(g));
    for (auto& [schluessel, g] : orte_)
        g = neu(g);
    for (size_t i = erste; i <= letzte; i++)
        gruppen_[i].Start = i == 0 ? 0 : gruppen_[i - 1].Start + gruppen_[i - 1].Anzahl;
}

std::optional<int32_t> Elementgruppen::Fuege(int32_t index, const Ref<Objekt>& element,
                                             const Ref<Objekt>& schluessel) {
    size_t gruppe = Gruppe(schluessel);
    const int32_t platz = PlatzInGruppe(index, gruppe);
    const bool neu = elemente_[gruppe].empty();
    // At place 0 the item becomes the first of its group, so the group belongs right behind those
    // that begin before `index`. This also brings a new group forward from the end.
    const size_t ziel = platz == 0 ? GruppenVor(index) : gruppe;
    // A new group is still empty when it moves, so no displayed item changes its place and one
    // index describes the whole change.
    const bool bleibt = neu || ziel == gruppe;
    if (ziel != gruppe)
        Ruecke(std::exchange(gruppe, ziel), ziel);
    elemente_[gruppe].insert(elemente_[gruppe].begin() + platz, element);
    gruppeVon_.insert(gruppeVon_.begin() + index, uint32_t(gruppe));
    Zaehle(gruppe, 1);
    return bleibt ? std::optional(gruppen_[gruppe].Start + platz) : std::nullopt;
}

std::optional<int32_t> Elementgruppen::Entferne(int32_t index) {
    const size_t gruppe = gruppeVon_[size_t(index)];
    const int32_t platz = PlatzInGruppe(index, gruppe), ort = gruppen_[gruppe].Start + platz;
    elemente_[gruppe].erase(elemente_[gruppe].begin() + platz);
    gruppeVon_.erase(gruppeVon_.begin() + index);
    Zaehle(gruppe, -1);
    if (platz > 0)
        return ort;
    if (elemente_[gruppe].empty()) {
        orte_.erase(gruppen_[gruppe].Schluessel);
        // Moving the empty group to the end closes the gap in the numbers before it is dropped.
        // Its key has to be erased first, while `gruppe` still points to it.
        Ruecke(gruppe, gruppen_.size() - 1);
        gruppen_.pop_back();
        elemente_.pop_back();
        return ort;
    }
    // Its next item is the first one now, and others may begin before it.
    const auto erstes = std::find(gruppeVon_.begin(), gruppeVon_.end(), uint32_t(gruppe));
    // With keys A, B, A and the first A removed, `gruppeVon_` is 1, 0. That gives `davor` 2, so
    // group 0 moves to place 1 behind B.
    const size_t davor = GruppenVor(int32_t(erstes - gruppeVon_.begin()));
    if (davor <= gruppe + 1)
        return ort;
    Ruecke(gruppe, davor - 1);
    return std::nullopt;
}

} // namespace Tervan::UI::Controls
