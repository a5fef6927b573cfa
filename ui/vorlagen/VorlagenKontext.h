#pragma once

#include "ui/core/animation/Animator.h"
#include "ui/vorlagen/Bindungsplan.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// The class of control that a function in a binding is written for.
template <typename L, typename R, typename K>
std::type_identity<std::remove_const_t<K>> ControlVon(R (L::*)(K&) const);
template <typename F>
struct BindungsControl : decltype(EmpfaengerVon(std::declval<F>())) {};
template <typename F>
requires std::is_class_v<F>
struct BindungsControl<F> : decltype(ControlVon(&F::operator())) {
};

/// Ties the tree that a template has built to its control: names the parts that
/// the control looks for, and keeps properties of elements in step with the
/// control's state:
///
///     k.Binde(*rahmen, Border::BackgroundProperty, Control::BackgroundProperty);
///     k.Binde(*rahmen, Border::BorderBrushProperty, Farben::Rand);
///     k.Binde(*pfeil, Visual::OpacityProperty, [](const Button& b) { return b.IsEnabled() ? 1 : 0.4; });
///
/// The functions are called with the control and capture nothing that holds; a
/// template whose functions capture nothing at all costs each control least. They
/// run again when a property changes that they have read of the control, or the
/// theme. What they yield is a local value of the element. With the next template
/// all that ends.
class VorlagenKontext final : public Objekt {
    TERVAN_KLASSE(VorlagenKontext, Objekt, u"Tervan.UI.Controls")

public:
    VorlagenKontext(Control& control, const ControlTemplate& vorlage);
    ~VorlagenKontext() override;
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
        Nimm(ziel, {zielEigenschaft, weg, [q = &quelle](VorlagenKontext& k, const Bindungsschritt& b) {
                        b.Schreibe<T>(k.Rufe(b.Art, [q](const Control& c) { return T(c.GetValue(*q)); }));
                    }});
    }
    template <typename T, typename U>
    void Binde(UIElement&, const TervanProperty<T>&, const TervanProperty<U>&) = delete; // of two types
    /// It is what the control finds under a key, such as a colour of the theme.
    template <typename T>
    void Binde(UIElement& ziel, const TervanProperty<T>& zielEigenschaft,
               const RessourcenSchluessel<std::type_identity_t<T>>& schluessel,
               std::type_identity_t<BindungswegFuer<T>> weg = {}) {
        Nimm(ziel, {zielEigenschaft, weg, [s = &schluessel](VorlagenKontext& k, const Bindungsschritt& b) {
                        b.Schreibe<T>(k.Rufe(
                            b.Art, [s](const Control& c) { return c.TryFindResource(*s).value_or(T()); }));
                    }});
    }
    /// It follows what a function makes of the control. The first value is written at once, changes take the
    /// transition.
    template <typename T, typename F>
    requires(!std::is_base_of_v<RessourcenSchluessel<>, F>) void Binde(
        UIElement& ziel, const TervanProperty<T>& zielEigenschaft, F berechne,
        std::type_identity_t<BindungswegFuer<T>> weg = {}) {
        PruefeControl(BindungsControl<F>::type::Klasse());
        Nimm(ziel, {zielEigenschaft, weg, [berechne](VorlagenKontext& k, const Bindungsschritt& b) {
                        b.Schreibe<T>(k.Rufe(b.Art, berechne));
                    }});
    }
    /// The same while a condition holds; else the element goes by its styles and defaults.
    template <typename T, typename W, typename F>
    void BindeWenn(UIElement& ziel, const TervanProperty<T>& zielEigenschaft, W wann, F berechne,
                   std::type_identity_t<BindungswegFuer<T>> weg = {}) {
        PruefeControl(BindungsControl<W>::type::Klasse());
        PruefeControl(BindungsControl<F>::type::Klasse());
        Nimm(ziel, {zielEigenschaft, weg, [wann, berechne](VorlagenKontext& k, const Bindungsschritt& b) {
                        if (k.Rufe(b.Art, wann))
                            b.Schreibe<T>(k.Rufe(b.Art, berechne));
                        else
                            b.GibFrei();
                    }});
    }

    /// For parts that most controls never need, such as a frame around the focus: the function builds them
    /// when a property of the control first becomes true, and gives them their place in Wurzel().
    template <typename F>
    void Spaeter(const TervanProperty<bool>& wann, F baue) {
        aufgeschoben_.push_back({&wann, baue});
    }
    /// The root of the tree, once that is built.
    UIElement& Wurzel() const { return *control_.wurzel_; }

    /// Computes all bindings again, for state that is no property. With `sofort`, no transition runs: a new
    /// theme holds for the whole window at once.
    void RechneNeu(bool sofort = false);
    /// The control tells of each change of its properties.
    void Geaendert(const TervanProperty<>& eigenschaft);
    /// Ends all bindings.
    void Loese();
    /// Whether the element stands in the template's tree, also while that is still being built.
    bool GehoertZurVorlage(const UIElement& element) const;

private:
    friend class Control;
    /// Calls a function of a binding, which from then on depends on what it reads.
    template <typename F>
    auto Rufe(const Bindungsart& art, const F& funktion) const {
        auto& control = static_cast<typename BindungsControl<F>::type&>(control_);
        std::optional<std::decay_t<decltype(std::invoke(funktion, control))>> ergebnis;
        auto rufe = [&] { ergebnis.emplace(std::invoke(funktion, control)); };
        Verfolge(
            art, [](void* r) { (*static_cast<decltype(rufe)*>(r))(); }, &rufe);
        return *std::move(ergebnis);
    }
    void Verfolge(const Bindungsart& art, void (*rufe)(void*), void* was) const;

    void MerkeTeil(std::u16string_view name, Ref<UIElement> element);
    void PruefeControl(const Typ& erwartet) const;
    void Nimm(UIElement& ziel, const Bindungsart& art);
    void Rechne(UIElement& ziel, const Bindungsart& art, bool sofort);
    void Rechne(size_t bindung, bool sofort, Sammler& fehler);
    void SchliesseAb();
    void BaueAufgeschobenes();

    struct Bindung {
        Ref<UIElement> Ziel;
        const Bindungsart* Art;
    };
    struct Aufgeschobenes {
        const TervanProperty<bool>* Wann;
        void (*Baue)(VorlagenKontext&);
    };

    Control& control_; // it holds this
    const Ref<const ControlTemplate> vorlage_;
    Bindungsplan::Leser plan_;
    std::vector<std::pair<std::u16string_view, Ref<UIElement>>> teile_;
    std::vector<Bindung> bindungen_;
    std::vector<Aufgeschobenes> aufgeschoben_;
    bool abgeloest_ = false;
};

} // namespace Tervan::UI::Controls
