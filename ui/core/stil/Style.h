#pragma once

#include "ui/core/stil/Trigger.h"

namespace Tervan::UI {

/// Which triggers of a style hold, in their order.
using Aktive = std::vector<uint8_t>;

/// What a sealed style says of one property.
class Stilwert {
public:
    explicit Stilwert(const TervanProperty<>& eigenschaft) : eigenschaft_(&eigenschaft) {}

    const TervanProperty<>& Property() const { return *eigenschaft_; }
    bool HatTrigger() const { return !trigger_.empty(); }

    void Uebernimm(const Setter& setter) { grund_ = &setter; }
    void NimmTrigger(size_t trigger, const Setter& setter) { trigger_.push_back({trigger, &setter}); }

    /// Writes what the style says itself at the level `basis` and what the active triggers say at `trigger`;
    /// where the two are one, only what counts.
    void Wende(FrameworkElement& element, const Aktive& aktiv, Vorrang basis, Vorrang trigger) const;
    void Entferne(FrameworkElement& element, Vorrang basis, Vorrang trigger) const;

private:
    struct Triggerwert {
        size_t Trigger;
        const Setter* Wert;
    };
    const Ref<Objekt>* LiesTrigger(const FrameworkElement& element, const Aktive& aktiv) const;

    const TervanProperty<>* eigenschaft_;
    const Setter* grund_ = nullptr; // the setters rest in the lists of the sealed styles
    std::vector<Triggerwert> trigger_;
};

/// Values for the properties of all elements of a class, perhaps built on another
/// style:
///
///     auto knopf = Neu<Style>(Button::Klasse(), grund)
///                      ->Setze(Control::BackgroundProperty, Fluent::Flaeche)
///                      ->Setze(Control::PaddingProperty, {8, 4, 8, 4});
///
/// With its first use a style is sealed, and those that it is built on with it.
/// Then any number of elements share it, on all threads.
class Style final : public Objekt {
    TERVAN_KLASSE(Style, Objekt, u"Tervan.UI")

public:
    explicit Style(const Typ& targetType, Ref<Style> basedOn = nullptr);

    const Typ& TargetType() const { return zieltyp_; }
    Style* BasedOn() const { return grund_.get(); }
    VersiegelbareListe<Setter> Setters;
    VersiegelbareListe<Ref<Trigger>> Triggers;

    template <typename T>
    Ref<Style> Setze(const TervanProperty<T>& eigenschaft, Gabe<T> wert) {
        Setters.Add({eigenschaft, wert});
        return this;
    }
    template <typename T>
    Ref<Style> Setze(const TervanProperty<T>& eigenschaft,
                     const RessourcenSchluessel<std::type_identity_t<T>>& ressource) {
        Setters.Add({eigenschaft, ressource});
        return this;
    }

    /// Fails, and the style stays open, when it sets a property that elements of its class don't have.
    void Versiegle();
    /// Whether the style or one of its triggers sets the property.
    bool Setzt(const TervanProperty<>& eigenschaft);
    /// Whether a trigger of the sealed style has a condition on the property.
    bool HaengtAb(const TervanProperty<>& eigenschaft) const;
    bool HatTrigger() const { return !trigger_.empty(); }

private:
    friend class StilZustand;
    void Sammle(const Style& stil, std::vector<Stilwert>& werte, std::vector<const Trigger*>& trigger) const;
    void Pruefe(const TervanProperty<>& eigenschaft) const;

    const Typ& zieltyp_;
    const Ref<Style> grund_;
    std::atomic<bool> versiegelt_ = false;
    // What all styles of the chain say together, the deepest first. Never changes once the style is sealed.
    std::vector<Stilwert> werte_;
    std::vector<const Trigger*> trigger_;
};

/// A style as a table:
///
///     Stil<Button>({{Control::BackgroundProperty, Farben::Flaeche}, {Control::PaddingProperty, {8, 4, 8,
///     4}}})
template <typename T>
Ref<Style> Stil(std::initializer_list<Setter> setter, Ref<Style> grund = nullptr) {
    auto stil = Neu<Style>(T::Klasse(), std::move(grund));
    for (const Setter& s : setter)
        stil->Setters.Add(s);
    return stil;
}

} // namespace Tervan::UI
