#pragma once

#include "ui/core/SignalArgs.h"
#include "ui/core/UIElement.h"
#include "ui/core/animation/Uebergang.h"

#include <unordered_map>

namespace Tervan::UI::Animation {

/// Moves properties of the elements of one window to new values, frame by frame.
/// For each element, property and level there is one run; a new target takes it
/// over where it is. Outside a window the target is there at once.
class Animator {
public:
    /// From the value that shows now.
    template <typename T>
    static void Animiere(UIElement& ziel, const TervanProperty<T>& eigenschaft, std::type_identity_t<T> nach,
                         const Uebergang<T>& uebergang, Vorrang stufe) {
        Starte(ziel, eigenschaft, T(ziel.GetValue(eigenschaft)), std::move(nach), uebergang, stufe, false);
    }
    /// Jumps to `von` first.
    template <typename T>
    static void Animiere(UIElement& ziel, const TervanProperty<T>& eigenschaft, std::type_identity_t<T> von,
                         std::type_identity_t<T> nach, const Uebergang<T>& uebergang, Vorrang stufe) {
        Starte(ziel, eigenschaft, std::move(von), std::move(nach), uebergang, stufe, true);
    }

    /// Stops a run where it is; its last value is its owner's business.
    static void HalteAn(const UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe);

    /// One frame; false when nothing moves any more.
    bool Takt(int64_t zeit);
    /// What leaves the window comes to its end at once.
    void Verlasse(const Visual& teilbaum, Sammler& fehler);

private:
    struct Schluessel {
        const UIElement* Element; // watched by the run: no other gets its address
        const TervanProperty<>* Eigenschaft;
        Vorrang Stufe;
        TERVAN_VERBUND(Schluessel, Element, Eigenschaft, Stufe)
    };
    struct Lauf : Objekt {
        virtual void Schreibe(UIElement& element, double anteil) = 0;
        virtual void Beende(UIElement& element) = 0;

        Schwach<UIElement> Element;
        Schluessel Ziel;
        double Dauer;
        Animation::Beschleunigung Beschleunigung;
        int64_t Start = -1; // the time of the first frame
        int Generation = 0; // so that a frame sees when the run has been given another target meanwhile
        bool Laeuft = false;
    };
    template <typename T>
    struct LaufVon;

    template <typename T>
    static void Starte(UIElement& ziel, const TervanProperty<T>& eigenschaft, T von, T nach,
                       const Uebergang<T>& uebergang, Vorrang stufe, bool sofort);

    static Animator* Von(const UIElement& ziel);
    static void Pruefe(const UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe);
    Ref<Lauf> Finde(const UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe) const;
    void Entferne(Lauf& lauf);
    void Beginne(UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe, Ref<Lauf> lauf);

    std::vector<Ref<Lauf>> laeufe_; // by their start; those that have ended go with the next frame
    std::unordered_map<Schluessel, Ref<Lauf>, WertHash, WertGleich> laufende_;
};

/// Whether there is nothing to move: brushes of one colour are alike.
template <typename T>
bool IstDasselbe(const T& a, const T& b) {
    return Gleich(a, b);
}
bool IstDasselbe(const Ref<Media::Brush>& a, const Ref<Media::Brush>& b);

template <typename T>
struct Animator::LaufVon final : Lauf {
    void Schreibe(UIElement& element, double anteil) override {
        element.SetValue(Typisierte(), Mische(Von, Nach, anteil), Ziel.Stufe);
    }
    void Beende(UIElement& element) override {
        if (Ziel.Stufe == Vorrang::Animation)
            element.ClearValue(*Ziel.Eigenschaft, Ziel.Stufe);
        else
            element.SetValue(Typisierte(), Nach, Ziel.Stufe);
    }
    const TervanProperty<T>& Typisierte() const {
        return static_cast<const TervanProperty<T>&>(*Ziel.Eigenschaft);
    }

    T Von, Nach;
    typename Uebergang<T>::Interpolation Mische;
};

template <typename T>
void Animator::Starte(UIElement& ziel, const TervanProperty<T>& eigenschaft, T von, T nach,
                      const Uebergang<T>& uebergang, Vorrang stufe, bool sofort) {
    Pruefe(ziel, eigenschaft, stufe);
    SignalArgs::Bereich bereich;
    const bool bewegt = uebergang.Dauer != TimeSpan();
    if (sofort && bewegt && Von(ziel))
        ziel.SetValue(eigenschaft, von, stufe); // callbacks may begin other runs, or close the window
    Animator* animator = Von(ziel);
    auto lauf = animator ? animator->Finde(ziel, eigenschaft, stufe) : nullptr;
    if (!animator || !bewegt) {
        if (lauf)
            animator->Entferne(*lauf);
        if (stufe == Vorrang::Animation)
            ziel.ClearValue(eigenschaft, stufe);
        else
            ziel.SetValue(eigenschaft, nach, stufe);
        return;
    }
    auto* laufend = static_cast<LaufVon<T>*>(lauf.get());
    if (!sofort && laufend && IstDasselbe(laufend->Nach, nach))
        return; // on its way there already
    if (!sofort && IstDasselbe(von, nach) && !(laufend && stufe == Vorrang::Animation)) {
        if (laufend)
            animator->Entferne(*laufend);
        if (stufe != Vorrang::Animation)
            ziel.SetValue(eigenschaft, nach, stufe);
        return;
    }
    Ref<LaufVon<T>> neu = laufend && laufend->Laeuft ? Ref<LaufVon<T>>(laufend) : Neu<LaufVon<T>>();
    neu->Von = std::move(von);
    neu->Nach = std::move(nach);
    neu->Mische = uebergang.Mische;
    neu->Dauer = std::chrono::duration<double, std::milli>(uebergang.Dauer).count();
    neu->Beschleunigung = uebergang.Beschleunigung;
    animator->Beginne(ziel, eigenschaft, stufe, std::move(neu));
}

/// What the user's wish for little motion means to elements; flows down the tree.
class Bewegung : public Objekt {
    TERVAN_KLASSE(Bewegung, Objekt, u"Tervan.UI.Animation")

public:
    static const TervanProperty<bool> ReduziertProperty;
    static bool GetReduziert(const UIElement& element) { return element.GetValue(ReduziertProperty); }
};

} // namespace Tervan::UI::Animation
