#pragma once

#include "ui/core/UIElement.h"
#include "ui/core/animation/Animator.h"

namespace Tervan::UI::Controls {

class VorlagenKontext;
struct Bindungsart;

/// How a binding gets to a new value: at once, or by a transition, which it keeps.
struct Bindungsweg {
    void (*Gehe)(const Bindungsweg&, UIElement& ziel, const TervanProperty<>&, const void* wert) = nullptr;
    alignas(void*) std::byte Uebergang[3 * sizeof(void*)]{};
    bool operator==(const Bindungsweg&) const = default;
};
template <typename T>
struct BindungswegFuer : Bindungsweg {
    BindungswegFuer() = default;
    BindungswegFuer(const Animation::Uebergang<T>& uebergang) : Bindungsweg{Animiere} {
        static_assert(std::is_trivially_destructible_v<Animation::Uebergang<T>> &&
                      sizeof(uebergang) <= sizeof(Uebergang));
        ::new (Uebergang) Animation::Uebergang<T>(uebergang);
    }

private:
    static void Animiere(const Bindungsweg& weg, UIElement& ziel, const TervanProperty<>& eigenschaft,
                         const void* wert) {
        Animation::Animator::Animiere(
            ziel, static_cast<const TervanProperty<T>&>(eigenschaft), *static_cast<const T*>(wert),
            *std::launder(reinterpret_cast<const Animation::Uebergang<T>*>(weg.Uebergang)), Vorrang::Lokal);
    }
};

/// One computation of a binding, for one element.
struct Bindungsschritt {
    UIElement& Ziel;
    const Bindungsart& Art;
    const bool Sofort; // the first value takes no transition

    // One for all bindings of a type: there are hundreds.
    template <typename T>
    [[gnu::noinline]] void Schreibe(Gabe<T> wert) const;
    /// The element goes by its styles and defaults again.
    void GibFrei() const;
};

/// What a binding does, whatever the control: computes the value of a property and writes it.
struct Bindungsart {
    using Rechnung = Metadatenruf<void(VorlagenKontext&, const Bindungsschritt&)>;
    template <typename F>
    struct RechnungAus : Rechnung {
        explicit RechnungAus(F rechne)
            : Rechnung(rechne, [](const Funktionsplatz& platz, VorlagenKontext& kontext,
                                  const Bindungsschritt& schritt) {
                  Rechnung::template Funktion<F>(platz)(kontext, schritt);
              }) {}
    };
    template <typename F>
    Bindungsart(const TervanProperty<>& eigenschaft, const Bindungsweg& weg, F rechne)
        : Eigenschaft(eigenschaft), Weg(weg), Rechne(RechnungAus<F>(rechne)) {}
    Bindungsart(const Bindungsart& b) : Eigenschaft(b.Eigenschaft), Weg(b.Weg), Rechne(b.Rechne) {}
    ~Bindungsart();

    bool IstWie(const Bindungsart& b) const {
        return &Eigenschaft == &b.Eigenschaft && Rechne == b.Rechne && Weg == b.Weg;
    }
    /// Whether the binding has ever read the property of its control, here or in another tree.
    bool HaengtAb(const TervanProperty<>& eigenschaft) const {
        for (auto* a = gelesene_.load(std::memory_order_acquire); a; a = a->Naechste)
            if (&a->Eigenschaft == &eigenschaft)
                return true;
        return false;
    }
    void MerkeGelesene(const TervanProperty<>& eigenschaft) const;

    const TervanProperty<>& Eigenschaft;
    const Bindungsweg Weg;
    const Rechnung Rechne;

private:
    friend class Bindungsplan;
    struct Abhaengigkeit {
        const TervanProperty<>& Eigenschaft;
        Abhaengigkeit* Naechste;
    };
    mutable std::atomic<Abhaengigkeit*> gelesene_ = nullptr; // only grows; trees on all threads share it
    std::atomic<Bindungsart*> naechste_ = nullptr;
};

template <typename T>
void Bindungsschritt::Schreibe(Gabe<T> wert) const {
    if (Sofort || !Art.Weg.Gehe)
        return Ziel.SetValue(static_cast<const TervanProperty<T>&>(Art.Eigenschaft), wert);
    const T neu = wert;
    Art.Weg.Gehe(Art.Weg, Ziel, Art.Eigenschaft, &neu);
}

/// The bindings of a template in their order. The first tree that it builds writes
/// them down; all others, on any thread, find theirs in the same place and need no
/// memory for them. What one tree does differently it keeps to itself.
class Bindungsplan {
public:
    Bindungsplan() = default;
    ~Bindungsplan();

    /// How many bindings the last tree had when it stood.
    mutable std::atomic<size_t> Anzahl = 0;

    /// Goes along the plan while a tree is built.
    class Leser {
    public:
        explicit Leser(const Bindungsplan& plan) : stelle_(&plan.erste_) {}
        ~Leser();
        const Bindungsart& Naechste(const Bindungsart& art);

    private:
        std::atomic<Bindungsart*>* stelle_;
        std::vector<std::unique_ptr<Bindungsart>> eigene_;
    };

private:
    mutable std::atomic<Bindungsart*> erste_ = nullptr;
};

} // namespace Tervan::UI::Controls
