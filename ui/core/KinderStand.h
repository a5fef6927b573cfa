#pragma once

#include "basis/Objekt.h"

#include <memory>
#include <vector>

namespace Tervan::UI {

class TervanObject;

/// A list of children that is cheap to copy: copies share it until one of them
/// changes. Who walks a copy sees the children as they stood when it was taken,
/// whatever is added or removed meanwhile.
class KinderStand {
public:
    size_t size() const { return liste_ ? liste_->Eintraege.size() - liste_->Luecke : 0; }
    TervanObject& operator[](size_t index) const { return *begin()[index]; }
    const Ref<TervanObject>* begin() const {
        return liste_ ? liste_->Eintraege.data() + liste_->Luecke : nullptr;
    }
    const Ref<TervanObject>* end() const { return begin() + size(); }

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
        Liste& eigene = Eigene();
        eigene.Eintraege.insert(eigene.Eintraege.begin() + eigene.Luecke + index, std::move(kind));
    }
    void Entferne(size_t index) {
        Liste& eigene = Eigene();
        const auto erstes = eigene.Eintraege.begin() + eigene.Luecke, ort = erstes + index;
        if (2 * index >= size()) {
            eigene.Eintraege.erase(ort);
            return;
        }
        std::move_backward(erstes, ort, ort + 1);
        *erstes = nullptr;
        eigene.Luecke++;
        if (2 * eigene.Luecke > eigene.Eintraege.size())
            eigene.Eintraege.erase(eigene.Eintraege.begin(),
                                   eigene.Eintraege.begin() + std::exchange(eigene.Luecke, 0));
    }

private:
    struct Liste {
        std::vector<Ref<TervanObject>> Eintraege;
        size_t Luecke = 0; // empty places in front: a long list may lose its children from the first on
    };
    Liste& Eigene() {
        if (!liste_)
            liste_ = std::make_shared<Liste>();
        else if (liste_.use_count() > 1)
            liste_ = std::make_shared<Liste>(*liste_);
        return *liste_;
    }
    std::shared_ptr<Liste> liste_;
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
