/*
 * Stores values under keys, finds them through a graph of included dictionaries, and tells
 * listeners when something they looked up may have changed. Lookups go down the graph through
 * MergedDictionaries; news goes up through einbindende_, weak references that are kept in step
 * with the lists. Writes first pass PruefeSchreiben, which ties a dictionary to one thread.
 * FriereEin ends writing for a dictionary and all it includes, after which other threads can read
 * and include it.
 */
#include "ui/core/stil/ResourceDictionary.h"

#include "basis/aufgaben/Faden.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

#include <mutex>

namespace Tervan::UI {

namespace {

constexpr int MaxTiefe = 16;
constexpr int MaxBesuche = 256;
constexpr size_t MaxEingebundene = 64;

std::mutex einbindendeSperre;

} // namespace

// Values ----------------------------------------------------------------------------

void ResourceDictionary::PruefeSchreiben(bool auchFrost) {
    if (auchFrost && IstEingefroren())
        throw InvalidOperationException(u"Das Wörterbuch ist eingefroren und kann nicht geändert werden.");
    int32_t besitzer = 0;
    // The first writer claims the dictionary by swapping 0 for its own thread. When the swap
    // fails, besitzer holds the present owner, so a further write by the same thread passes.
    if (!besitzerThread_.compare_exchange_strong(besitzer, FadenId()) && besitzer != FadenId())
        throw InvalidOperationException(
            u"Ein Wörterbuch darf nur von dem Thread geändert werden, dem es gehört.");
}

void ResourceDictionary::Schreibe(const RessourcenSchluessel<>& schluessel, Ref<Objekt> wert,
                                  bool gleichNachWert) {
    PruefeSchreiben();
    // A key seen for the first time gets an entry with an empty name. No key may have such a name,
    // so the comparison below fails and even a null value is stored and reported.
    Eintrag& eintrag = eintraege_[&schluessel];
    if (eintrag.Name == schluessel.Name() &&
        (gleichNachWert ? Gleich(eintrag.Wert, wert) : eintrag.Wert == wert))
        return;
    eintrag = {schluessel.ToString(), std::move(wert)};
    MeldeNeu(&schluessel);
}

const Ref<Objekt>* ResourceDictionary::Suche(const RessourcenSchluessel<>& schluessel) const {
    // Misses are noted too, since a later entry would change the answer. A frozen dictionary notes
    // nothing: it no longer changes, and threads that read it together must not write to the set.
    if (geaendert_ && !IstEingefroren())
        gefragt_.insert(&schluessel);
    int besucht = 1;
    return Suche(schluessel, 0, besucht);
}

const Ref<Objekt>* ResourceDictionary::Suche(const RessourcenSchluessel<>& schluessel, int tiefe,
                                             int& besucht) const {
    if (auto eintrag = eintraege_.find(&schluessel);
        eintrag != eintraege_.end() && eintrag->second.Name == schluessel.Name())
        return &eintrag->second.Wert;
    // A dictionary 16 levels down still answers from its own entries, but what it includes isn't
    // searched.
    if (tiefe >= MaxTiefe)
        return nullptr;
    for (size_t i = MergedDictionaries.Count(); i-- > 0;) {
        // The count runs through the whole walk, and a dictionary reached twice counts twice. Once
        // it passes 256, the levels above give up as well.
        if (++besucht > MaxBesuche)
            return nullptr;
        if (auto* wert = MergedDictionaries[i].Suche(schluessel, tiefe + 1, besucht))
            return wert;
    }
    return nullptr;
}

int ResourceDictionary::FriereEin() {
    // Checking this one is enough: TrageEin has already bound the unfrozen dictionaries below it
    // to the same thread.
    if (!IstEingefroren())
        PruefeSchreiben(false);
    std::unordered_set<const ResourceDictionary*> erreicht;
    std::vector<ResourceDictionary*> offen{this};
    while (!offen.empty()) {
        ResourceDictionary& d = *offen.back();
        offen.pop_back();
        if (!erreicht.insert(&d).second)
            continue;
        // Pairs with the acquire in IstEingefroren: a thread that sees the flag also sees the
        // entries written before it.
        d.eingefroren_.store(true, std::memory_order_release);
        for (const auto& eingebundenes : d.MergedDictionaries.liste_)
            offen.push_back(eingebundenes.get());
    }
    return int(erreicht.size());
}

// Included dictionaries -----------------------------------------------------------------

/// Looks for a dictionary among those that others include. What is too deep or too much to be searched counts
/// as a find.
class ResourceDictionary::Suchgang {
public:
    explicit Suchgang(const ResourceDictionary& ziel) : ziel_(&ziel) {}

    bool Erreicht(const ResourceDictionary& d, int tiefe = 0) {
        if (&d == ziel_)
            return true;
        // One that was visited before has been searched without a find, or the search would have
        // ended there.
        if (d.MergedDictionaries.liste_.empty() || !besucht_.insert(&d).second)
            return false;
        if (tiefe >= MaxTiefe)
            return true;
        for (const auto& eingebundenes : d.MergedDictionaries.liste_)
            if (schritte_++ >= MaxBesuche || Erreicht(*eingebundenes, tiefe + 1))
                return true;
        return false;
    }

private:
    const ResourceDictionary* ziel_;
    std::unordered_set<const ResourceDictionary*> besucht_;
    int schritte_ = 0;
};

void EingebundeneListe::Insert(size_t index, Ref<ResourceDictionary> item) {
    if (!item)
        throw ArgumentNullException(u"item");
    if (index > Count())
        throw ArgumentOutOfRangeException(u"index");
    besitzer_.PruefeSchreiben();
    if (ResourceDictionary::Suchgang(besitzer_).Erreicht(*item))
        throw InvalidOperationException(
            u"Das Wörterbuch enthält das einbindende schon (Kreis) oder ist zu tief verschachtelt.");
    if (Count() >= MaxEingebundene)
        throw InvalidOperationException(
            Formatiere(u"Ein Wörterbuch bindet höchstens {0} weitere ein.", MaxEingebundene));
    // TrageEin can still refuse a dictionary that belongs to another thread, so it comes before
    // the list changes.
    item->TrageEin(besitzer_);
    liste_.insert(liste_.begin() + index, std::move(item));
    besitzer_.MeldeNeu();
}

bool EingebundeneListe::Remove(const ResourceDictionary* item) {
    auto ort = std::find(liste_.begin(), liste_.end(), item);
    if (ort == liste_.end())
        return false;
    RemoveAt(ort - liste_.begin());
    return true;
}

void EingebundeneListe::RemoveAt(size_t index) {
    if (index >= Count())
        throw ArgumentOutOfRangeException(u"index");
    besitzer_.PruefeSchreiben();
    // This comes before erase, which may drop the last reference to the included dictionary.
    liste_[index]->TrageAus(besitzer_);
    liste_.erase(liste_.begin() + index);
    besitzer_.MeldeNeu();
}

void EingebundeneListe::Clear() {
    besitzer_.PruefeSchreiben();
    if (liste_.empty())
        return;
    for (const auto& eingebundenes : liste_)
        eingebundenes->TrageAus(besitzer_);
    liste_.clear();
    besitzer_.MeldeNeu();
}

void ResourceDictionary::TrageEin(ResourceDictionary& einbindendes) {
    if (IstEingefroren())
        return; // it has nothing to tell any more
    PruefeSchreiben(false);
    std::lock_guard wache(einbindendeSperre);
    einbindende_.emplace_back(&einbindendes);
}

void ResourceDictionary::TrageAus(const ResourceDictionary& einbindendes) {
    std::lock_guard wache(einbindendeSperre);
    // Takes out one entry only, because a dictionary included twice by the same one stands here
    // twice. There is none to find if this one was already frozen when it was included.
    for (size_t i = einbindende_.size(); i-- > 0;)
        if (einbindende_[i] == &einbindendes) {
            einbindende_.erase(einbindende_.begin() + i);
            return;
        }
}

// Forgets includers that are gone and returns the living as strong references, so that MeldeNeu
// can call them after the lock is released.
std::vector<Ref<ResourceDictionary>> ResourceDictionary::HoleEinbindende() {
    std::vector<Ref<ResourceDictionary>> lebende;
    std::lock_guard wache(einbindendeSperre);
    std::erase_if(einbindende_, [&](const Schwach<ResourceDictionary>& einbindendes) {
        Ref<ResourceDictionary> d = einbindendes.Hole();
        if (d)
            lebende.push_back(d);
        return !d;
    });
    return lebende;
}

// Changes -------------------------------------------------------------------------------

/// Tells everybody who can see this dictionary, the nearest first and each once.
void ResourceDictionary::MeldeNeu(const RessourcenSchluessel<>* schluessel) {
    struct Ort {
        Ref<ResourceDictionary> Woerterbuch;
        int Tiefe;
    };
    std::vector<Ort> reihe{{this, 0}};
    std::unordered_set<const ResourceDictionary*> gesehen{this};
    Sammler fehler;
    for (size_t i = 0; i < reihe.size(); i++) {
        // A copy, since push_back below may move the elements of reihe.
        const Ort ort = reihe[i];
        fehler.Versuche([&] { ort.Woerterbuch->RufeGeaendert(schluessel); });
        // Those further up can't see the change anyway: a lookup from there stops at the same
        // depth.
        if (ort.Tiefe >= MaxTiefe)
            continue;
        for (auto& einbindendes : ort.Woerterbuch->HoleEinbindende())
            if (gesehen.insert(einbindendes.get()).second)
                reihe.push_back({std::move(einbindendes), ort.Tiefe + 1});
    }
    fehler.Wirf();
}

/// Values that nobody has looked up can change without a word.
void ResourceDictionary::RufeGeaendert(const RessourcenSchluessel<>* schluessel) {
    if (!geaendert_ || (schluessel && kenntGefragte_ && !gefragt_.contains(schluessel)))
        return;
    // Both are set before the call, so that what the listener looks up while it runs is noted for
    // the next change.
    kenntGefragte_ = true;
    gefragt_.clear();
    geaendert_();
}

} // namespace Tervan::UI
