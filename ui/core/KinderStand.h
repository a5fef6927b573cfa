#pragma once

#include "basis/objekte/Objekt.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <memory>

namespace Tervan::UI {

class TervanObject;

/// A list of children that is cheap to copy: copies share it until one of them
/// changes. Who walks a copy sees the children as they stood when it was taken,
/// whatever is added or removed meanwhile.
class KinderStand {
public:
    KinderStand() = default;
    KinderStand(const KinderStand& anderer) noexcept : liste_(anderer.liste_) {
        if (liste_)
            liste_->Halter++;
    }
    KinderStand(KinderStand&& anderer) noexcept : liste_(std::exchange(anderer.liste_, nullptr)) {}
    KinderStand& operator=(KinderStand anderer) noexcept {
        std::swap(liste_, anderer.liste_);
        return *this;
    }
    ~KinderStand() {
        if (liste_ && --liste_->Halter == 0)
            Liste::Zerstoere(liste_);
    }

    size_t size() const { return liste_ ? liste_->Ende - liste_->Anfang : 0; }
    TervanObject& operator[](size_t index) const { return *begin()[index]; }
    const Ref<TervanObject>* begin() const { return liste_ ? liste_->Plaetze() + liste_->Anfang : nullptr; }
    const Ref<TervanObject>* end() const { return liste_ ? liste_->Plaetze() + liste_->Ende : nullptr; }

    /// The place of the child, or size(). Quick for the first and the last ones.
    size_t Finde(const TervanObject& kind) const {
        const Ref<TervanObject>* kinder = begin();
        const size_t anzahl = size();
        for (size_t i = 0; 2 * i < anzahl; i++) {
            if (kinder[anzahl - 1 - i].get() == &kind)
                return anzahl - 1 - i;
            if (kinder[i].get() == &kind)
                return i;
        }
        return anzahl;
    }

    void FuegeEin(size_t index, Ref<TervanObject> kind) {
        const bool vorn = 2 * index < size(); // the shorter part makes room
        Liste& eigene = Eigene(vorn, !vorn);
        Ref<TervanObject>*erstes = eigene.Plaetze() + eigene.Anfang, *ende = eigene.Plaetze() + eigene.Ende,
        *ort = erstes + index;
        if (vorn) {
            Versetze(erstes, ort, erstes - 1);
            ort--;
            eigene.Anfang--;
        } else {
            Versetze(ort, ende, ort + 1);
            eigene.Ende++;
        }
        std::construct_at(ort, std::move(kind));
    }
    void Entferne(size_t index) {
        Liste& eigene = Eigene(0, 0);
        Ref<TervanObject>*erstes = eigene.Plaetze() + eigene.Anfang, *ort = erstes + index;
        const Ref<TervanObject> weg = std::move(*ort); // dies when the list is whole again
        if (2 * index >= size()) {
            Versetze(ort + 1, eigene.Plaetze() + eigene.Ende, ort);
            std::construct_at(eigene.Plaetze() + --eigene.Ende);
        } else {
            Versetze(erstes, ort, erstes + 1);
            std::construct_at(eigene.Plaetze() + eigene.Anfang++);
        }
    }

private:
    /// One piece of memory: this, and behind it the places.
    struct Liste {
        std::atomic<uint32_t> Halter = 1;
        const uint32_t Platz;          // for so many
        uint32_t Anfang = 0, Ende = 0; // where the children stand

        Ref<TervanObject>* Plaetze() { return reinterpret_cast<Ref<TervanObject>*>(this + 1); }
        static Liste* Neue(size_t platz) {
            auto* liste = ::new (::operator new(sizeof(Liste) + platz * sizeof(Ref<TervanObject>)))
                Liste{.Platz = uint32_t(platz)};
            std::uninitialized_value_construct_n(liste->Plaetze(), platz);
            return liste;
        }
        static void Zerstoere(Liste* liste) {
            std::destroy_n(liste->Plaetze(), liste->Platz);
            ::operator delete(liste);
        }
    };
    /// As plain memory, which is several times as fast. What stood at the destination is overwritten without
    /// a word, and one place at the other end is left to be filled anew.
    static void Versetze(const Ref<TervanObject>* von, const Ref<TervanObject>* bis,
                         Ref<TervanObject>* nach) {
        std::memmove(static_cast<void*>(nach), von, size_t(bis - von) * sizeof(*von));
    }
    /// The list to be changed, with room for so many more in front and at the end.
    Liste& Eigene(size_t vorn, size_t hinten) {
        const bool allein = liste_ && liste_->Halter == 1;
        if (allein && liste_->Anfang >= vorn && liste_->Ende + hinten <= liste_->Platz)
            return *liste_;
        const size_t anzahl = size();
        KinderStand neu;
        neu.liste_ = Liste::Neue(std::bit_ceil(vorn + anzahl + hinten + anzahl / 2));
        // Most lists grow at the end; half of the room goes in front once somebody needs it there.
        const size_t anfang = vorn ? (neu.liste_->Platz - anzahl + 1) / 2 : 0;
        Ref<TervanObject>* ziel = neu.liste_->Plaetze() + anfang;
        if (allein)
            std::move(liste_->Plaetze() + liste_->Anfang, liste_->Plaetze() + liste_->Ende, ziel);
        else
            std::copy(begin(), end(), ziel);
        neu.liste_->Anfang = uint32_t(anfang);
        neu.liste_->Ende = uint32_t(anfang + anzahl);
        *this = std::move(neu);
        return *liste_;
    }
    Liste* liste_ = nullptr;
};

/// Those of a list of children that are of one class, as the list stood:
///
///     for (UIElement& kind : Kinder<UIElement>())
///         kind.Measure(verfuegbar);
template <typename T>
class Kinderfolge {
public:
    explicit Kinderfolge(KinderStand stand) : stand_(std::move(stand)) {}

    class Ort {
    public:
        Ort(const Ref<TervanObject>* hier, const Ref<TervanObject>* ende) : hier_(hier), ende_(ende) {
            Suche();
        }
        T& operator*() const { return *kind_; }
        Ort& operator++() {
            hier_++;
            Suche();
            return *this;
        }
        bool operator==(const Ort& anderer) const { return hier_ == anderer.hier_; }

    private:
        void Suche() {
            while (hier_ != ende_ && !(kind_ = Als<T>(*hier_)))
                hier_++;
            if (hier_ != ende_ && hier_ + 1 != ende_)
                HoleVoraus(hier_[1].get());
        }
        /// The next child comes from memory while this one is dealt with.
        static void HoleVoraus(const void* kind) {
            constexpr size_t zeile = 64;
            for (size_t ort = 0; ort < sizeof(T); ort += zeile)
                __builtin_prefetch(static_cast<const char*>(kind) + ort);
        }
        const Ref<TervanObject>* hier_;
        const Ref<TervanObject>* ende_;
        T* kind_ = nullptr;
    };
    Ort begin() const { return {stand_.begin(), stand_.end()}; }
    Ort end() const { return {stand_.end(), stand_.end()}; }

private:
    KinderStand stand_;
};

} // namespace Tervan::UI
