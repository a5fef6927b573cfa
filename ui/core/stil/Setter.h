#pragma once

#include "ui/core/TervanProperty.h"
#include "ui/core/stil/RessourcenSchluessel.h"

namespace Tervan::UI {

class FrameworkElement;

/// What a style or trigger writes into a property: a fixed value, or what the
/// element finds under a key in its resources.
///
///     {Control::PaddingProperty, {8, 4, 8, 4}}
///     {Control::BackgroundProperty, Fluent::Flaeche}
class Setter {
public:
    template <typename T>
    Setter(const TervanProperty<T>& eigenschaft, Gabe<T> wert)
        : Setter(eigenschaft, eigenschaft.Verpackt(wert)) {}
    template <typename T>
    Setter(const TervanProperty<T>& eigenschaft,
           const RessourcenSchluessel<std::type_identity_t<T>>& ressource)
        : Setter(eigenschaft, &ressource) {}
    // For code that does not know the type: a value in its box, which must fit, or a key.
    Setter(const TervanProperty<>& eigenschaft, Ref<Objekt> wert);
    Setter(const TervanProperty<>& eigenschaft, const RessourcenSchluessel<>* ressource);

    const TervanProperty<>& Property() const { return *eigenschaft_; }
    /// The value for an element, valid until its resources change; null when it lacks the resource.
    const Ref<Objekt>* Lies(const FrameworkElement& element) const;

private:
    const TervanProperty<>* eigenschaft_;
    const RessourcenSchluessel<>* ressource_ = nullptr;
    Ref<Objekt> wert_;
};

} // namespace Tervan::UI
