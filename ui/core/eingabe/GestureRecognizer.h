#pragma once

#include "basis/objekte/Objekt.h"
#include "ui/core/eingabe/ManipulationModes.h"

namespace Tervan::UI {
class UIElement;
}

namespace Tervan::UI::Eingabe {

/// Base for gestures that programs recognize themselves, beyond taps and manipulations.
class GestureRecognizer : public Objekt {
    TERVAN_KLASSE(GestureRecognizer, Objekt, u"Tervan.UI.Eingabe")

public:
    /// What fingers must be allowed to do with the element.
    virtual ManipulationModes Modi() const = 0;

protected:
    friend class Gestenerkennerliste;
    /// From now on the recognizer listens to the element. It must not keep it alive.
    virtual void Verbinde(UIElement& element) = 0;
    virtual void Trenne() = 0;
};

/// The recognizers of an element. What they need is added to its ManipulationMode.
class Gestenerkennerliste {
public:
    explicit Gestenerkennerliste(UIElement& element) : element_(element) {}

    size_t size() const { return erkenner_.size(); }
    GestureRecognizer& operator[](size_t ort) const { return *erkenner_[ort]; }
    void Add(Ref<GestureRecognizer> item) { Insert(size(), std::move(item)); }
    void Insert(size_t index, Ref<GestureRecognizer> item);
    void RemoveAt(size_t index);
    void Clear();

private:
    void Manipulation();

    UIElement& element_;
    std::vector<Ref<GestureRecognizer>> erkenner_;
    ManipulationModes beitrag_ = ManipulationModes::None; // what the element itself does not ask for
};

} // namespace Tervan::UI::Eingabe
