#pragma once

#include "basis/objekte/Kiste.h"
#include "basis/objekte/Rueckruf.h"
#include "ui/core/stil/RessourcenSchluessel.h"

#include <unordered_map>
#include <unordered_set>

namespace Tervan::UI {

class ResourceDictionary;

/// The dictionaries that another one includes, in order. They may in turn include others, but not in a
/// circle.
class EingebundeneListe {
public:
    size_t Count() const { return liste_.size(); }
    ResourceDictionary& operator[](size_t index) const { return *liste_[index]; }

    void Add(Ref<ResourceDictionary> item) { Insert(Count(), std::move(item)); }
    void Insert(size_t index, Ref<ResourceDictionary> item);
    bool Remove(const ResourceDictionary* item);
    void RemoveAt(size_t index);
    void Clear();

private:
    friend class ResourceDictionary;
    explicit EingebundeneListe(ResourceDictionary& besitzer) : besitzer_(besitzer) {}

    ResourceDictionary& besitzer_;
    std::vector<Ref<ResourceDictionary>> liste_;
};

/// Values under typed keys: brushes, sizes, styles, texts. What a dictionary holds
/// itself comes before what it includes, and of that the last comes first.
///
/// A dictionary belongs to the thread that writes it first. Frozen, it can be
/// shared by all threads.
class ResourceDictionary final : public Objekt {
    TERVAN_KLASSE(ResourceDictionary, Objekt, u"Tervan.UI")

public:
    ResourceDictionary() = default;
    /// For somebody who looks things up here, and wants to hear when what was found since the last time, here
    /// or in what is included, may be another.
    ResourceDictionary(Rueckruf<> geaendert, int32_t besitzerThread)
        : geaendert_(std::move(geaendert)), besitzerThread_(besitzerThread) {}

    template <typename T>
    void Setze(const RessourcenSchluessel<T>& schluessel, std::type_identity_t<T> wert) {
        Schreibe(schluessel, Verpacke(wert), !IstRef<T>);
    }
    template <typename T>
    std::optional<T> TryGet(const RessourcenSchluessel<T>& schluessel) const {
        auto* wert = Suche(schluessel);
        return wert ? PackeAus<T>(*wert) : std::nullopt;
    }
    /// For code that does not know the type: the value in its box, valid until the next change. Null when
    /// there is no entry; an entry may itself be null.
    const Ref<Objekt>* Suche(const RessourcenSchluessel<>& schluessel) const;

    EingebundeneListe MergedDictionaries{*this};

    /// Ends all writing, here and in everything that is included. Answers how many dictionaries that were.
    int FriereEin();
    bool IstEingefroren() const { return eingefroren_.load(std::memory_order_acquire); }
    /// Fails where the calling thread may not write.
    void PruefeSchreiben(bool auchFrost = true);

private:
    friend class EingebundeneListe;
    void Schreibe(const RessourcenSchluessel<>& schluessel, Ref<Objekt> wert, bool gleichNachWert);
    const Ref<Objekt>* Suche(const RessourcenSchluessel<>& schluessel, int tiefe, int& besucht) const;

    class Suchgang;
    void TrageEin(ResourceDictionary& einbindendes);
    void TrageAus(const ResourceDictionary& einbindendes);
    std::vector<Ref<ResourceDictionary>> HoleEinbindende();
    /// What there is under a key, or with null under any, is another.
    void MeldeNeu(const RessourcenSchluessel<>* schluessel = nullptr);
    void RufeGeaendert(const RessourcenSchluessel<>* schluessel);

    /// Keys are told apart by identity. One that was made at run time may get the address of another that is
    /// gone: then the names differ.
    struct Eintrag {
        std::u16string Name;
        Ref<Objekt> Wert;
    };
    std::unordered_map<const RessourcenSchluessel<>*, Eintrag> eintraege_;
    Rueckruf<> geaendert_;
    // What was looked up here since `geaendert_` was last called. Before the first time that is not known:
    // others may have looked past this place when there was no dictionary yet.
    mutable std::unordered_set<const RessourcenSchluessel<>*> gefragt_;
    bool kenntGefragte_ = false;
    std::vector<Schwach<ResourceDictionary>> einbindende_; // under the lock that all dictionaries share
    std::atomic<int32_t> besitzerThread_ = 0;              // 0: nobody's yet
    std::atomic<bool> eingefroren_ = false;
};

} // namespace Tervan::UI
