#pragma once

#include "ui/core/animation/Animator.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// The properties of a control that a binding depends on: `{Control::BackgroundProperty, …}`.
using Abhaengigkeiten = std::initializer_list<std::reference_wrapper<const TervanProperty<>>>;

/// The class of control that a function in a binding is written for.
template <typename L, typename R, typename K>
std::type_identity<std::remove_const_t<K>> ControlVon(R (L::*)(K&) const);
template <typename F>
struct BindungsControl : decltype(EmpfaengerVon(std::declval<F>())) {};
template <typename F>
requires std::is_class_v<F>
struct BindungsControl<F> : decltype(ControlVon(&F::operator())) {
};

/// How a binding gets to a new value: at once, or by a transition, which must last as long as the template.
struct Bindungsweg {
    const void* Uebergang = nullptr;
    void (*Gehe)(const Bindungsweg&, UIElement& ziel, const TervanProperty<>&, const void* wert) = nullptr;
};
template <typename T>
struct BindungswegFuer : Bindungsweg {
    BindungswegFuer() = default;
    BindungswegFuer(const Animation::Uebergang<T>& uebergang) : Bindungsweg{&uebergang, Animiere} {}

private:
    static void Animiere(const Bindungsweg& weg, UIElement& ziel, const TervanProperty<>& eigenschaft,
                         const void* wert) {
        Animation::Animator::Animiere(
            ziel, static_cast<const TervanProperty<T>&>(eigenschaft), *static_cast<const T*>(wert),
            *static_cast<const Animation::Uebergang<T>*>(weg.Uebergang), Vorrang::Lokal);
    }
};

/// Ties the tree that a template has built to its control: names the parts that
/// the control looks for, and keeps properties of elements in step with the
/// control's state:
///
///     k.Binde(*rahmen, Border::BackgroundProperty, Control::BackgroundProperty);
///     k.Binde(*pfeil, Visual::OpacityProperty, [](Button& b) { return b.IsEnabled() ? 1 : 0.4; },
///             {UIElement::IsEnabledProperty});
///
/// The functions are called with the control and may capture little: pointers to
/// other parts, numbers. They run again when a property changes that they depend
/// on, or the theme. What they yield is a local value of the element. With the
/// next template all that ends.
class VorlagenKontext final : public Objekt {
    TERVAN_KLASSE(VorlagenKontext, Objekt, u"Tervan.UI.Controls")

public:
    explicit VorlagenKontext(Control& control) : control_(control) {}
    /// The control whose look is being built.
    Control& Ziel() const { return control_; }

    /// Gives an element of the tree a name, such as u"PART_Inhalt". The text must last: names are literals.
    template <typename T>
    Ref<T> Teil(std::u16string_view name, Ref<T> element) {
        MerkeTeil(name, element);
        return element;
    }
    UIElement* FindeTeil(std::u16string_view name) const;

    /// The element's property follows one of the control.
    template <typename T>
    void Binde(UIElement& ziel, const TervanProperty<T>& zielEigenschaft, const TervanProperty<T>& quelle,
               std::type_identity_t<BindungswegFuer<T>> weg = {}) {
        Nimm(ziel, zielEigenschaft, weg, {quelle},
             [q = &quelle](Control& control, const Bindung& b) { Schreibe<T>(b, control.GetValue(*q)); });
    }
    /// It follows what a function makes of the control. The first value is written at once, changes take the
    /// transition.
    template <typename T, typename F>
    void Binde(UIElement& ziel, const TervanProperty<T>& zielEigenschaft, F berechne,
               Abhaengigkeiten abhaengigkeiten = {}, std::type_identity_t<BindungswegFuer<T>> weg = {}) {
        PruefeControl(BindungsControl<F>::type::Klasse());
        Nimm(ziel, zielEigenschaft, weg, abhaengigkeiten,
             [berechne](Control& control, const Bindung& b) { Schreibe<T>(b, Rufe(berechne, control)); });
    }
    /// The same while a condition holds; else the element goes by its styles and defaults.
    template <typename T, typename W, typename F>
    void Binde(UIElement& ziel, const TervanProperty<T>& zielEigenschaft, W wann, F berechne,
               Abhaengigkeiten abhaengigkeiten = {}, std::type_identity_t<BindungswegFuer<T>> weg = {}) {
        PruefeControl(BindungsControl<W>::type::Klasse());
        PruefeControl(BindungsControl<F>::type::Klasse());
        Nimm(ziel, zielEigenschaft, weg, abhaengigkeiten,
             [wann, berechne](Control& control, const Bindung& b) {
                 if (Rufe(wann, control))
                     Schreibe<T>(b, Rufe(berechne, control));
                 else
                     b.Ziel->ClearValue(*b.Eigenschaft);
             });
    }

    /// Computes all bindings again, for state that is no property.
    void RechneNeu();
    /// The control tells of each change of its properties.
    void Geaendert(const TervanProperty<>& eigenschaft);
    /// Ends all bindings.
    void Loese();
    /// Whether the element stands in the template's tree, also while that is still being built.
    bool GehoertZurVorlage(const UIElement& element) const;

private:
    struct Bindung;
    /// Computes the value of a binding and writes it.
    struct Rechnung : Metadatenruf<void(Control&, const Bindung&)> {
        template <typename F>
        Rechnung(F rechne)
            : Metadatenruf(rechne, [](const Funktionsplatz& platz, Control& control, const Bindung& bindung) {
                  Metadatenruf::template Funktion<F>(platz)(control, bindung);
              }) {}
    };
    struct Bindung {
        Ref<UIElement> Ziel;
        const TervanProperty<>* Eigenschaft;
        Rechnung Rechne;
        Bindungsweg Weg;
    };
    template <typename F>
    static auto Rufe(const F& funktion, Control& control) {
        return std::invoke(funktion, static_cast<typename BindungsControl<F>::type&>(control));
    }
    // One for all bindings of a type: there are hundreds.
    template <typename T>
    [[gnu::noinline]] static void Schreibe(const Bindung& bindung, Gabe<T> wert) {
        if (!bindung.Weg.Gehe)
            return bindung.Ziel->SetValue(static_cast<const TervanProperty<T>&>(*bindung.Eigenschaft), wert);
        const T neu = wert;
        bindung.Weg.Gehe(bindung.Weg, *bindung.Ziel, *bindung.Eigenschaft, &neu);
    }

    void MerkeTeil(std::u16string_view name, Ref<UIElement> element);
    void PruefeControl(const Typ& erwartet) const;
    void Nimm(UIElement& ziel, const TervanProperty<>& eigenschaft, const Bindungsweg& weg,
              Abhaengigkeiten abhaengigkeiten, Rechnung rechne);
    void Rechne(size_t bindung, Sammler& fehler);

    Control& control_; // it holds this
    std::vector<std::pair<std::u16string_view, Ref<UIElement>>> teile_;
    std::vector<Bindung> bindungen_;
    struct Abhaengigkeit {
        const TervanProperty<>* Eigenschaft;
        size_t Bindung;
    };
    std::vector<Abhaengigkeit> abhaengigkeiten_;
    bool abgeloest_ = false;
};

} // namespace Tervan::UI::Controls
