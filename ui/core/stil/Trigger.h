#pragma once

#include "ui/core/stil/Setter.h"
#include "ui/core/stil/VersiegelbareListe.h"

namespace Tervan::UI {

/// Holds as long as a property of the element has a value.
class Bedingung {
public:
    template <typename T>
    Bedingung(const TervanProperty<T>& eigenschaft, Gabe<T> wert)
        : Bedingung(eigenschaft, eigenschaft.Verpackt(wert)) {}
    /// For code that does not know the type: the value in its box.
    Bedingung(const TervanProperty<>& eigenschaft, Ref<Objekt> wert)
        : eigenschaft_(&eigenschaft), wert_(std::move(wert)) {}

    const TervanProperty<>& Property() const { return *eigenschaft_; }
    bool Gilt(const TervanObject& element) const { return eigenschaft_->Gilt(element, wert_); }

private:
    const TervanProperty<>* eigenschaft_;
    Ref<Objekt> wert_;
};

/// Further values of a style, for as long as conditions hold:
///
///     stil->Triggers.Add(Neu<Trigger>()
///                            ->Und(UIElement::IsPointerOverProperty, true)
///                            ->Setze(Control::BackgroundProperty, Fluent::FlaecheUeber));
class Trigger final : public Objekt {
    TERVAN_KLASSE(Trigger, Objekt, u"Tervan.UI")

public:
    VersiegelbareListe<Bedingung> Bedingungen;
    VersiegelbareListe<Setter> Setters;

    template <typename T>
    Ref<Trigger> Und(const TervanProperty<T>& eigenschaft, Gabe<T> wert) {
        Bedingungen.Add({eigenschaft, wert});
        return this;
    }
    /// The value may be a key of resources.
    template <typename T>
    Ref<Trigger> Setze(const TervanProperty<T>& eigenschaft,
                       const RessourcenSchluessel<std::type_identity_t<T>>& ressource) {
        Setters.Add({eigenschaft, ressource});
        return this;
    }

    /// Whether all conditions hold, and there are any.
    bool IstAktiv(const TervanObject& element) const;

private:
    friend class Style;
    void Versiegle() {
        Bedingungen.Versiegle();
        Setters.Versiegle();
    }
};

} // namespace Tervan::UI
