#pragma once

#include "ui/core/UIElement.h"
#include "ui/core/eingabe/TexteingabeZustand.h"

namespace Tervan::UI::Eingabe {

/// Turns the input of one window into events of its elements, and knows which of
/// them have the keyboard focus, the pointers and their captures.
///
/// Here stands how the element tree finds it and what the tree tells it; what it
/// makes of that is up to the class that derives from it.
class EingabeVerwaltung {
public:
    /// The topmost element of a tree, that of the window, has one for life.
    explicit EingabeVerwaltung(UIElement& wurzel);
    EingabeVerwaltung(const EingabeVerwaltung&) = delete;
    virtual ~EingabeVerwaltung();

    /// That of the window in which the element stands, or null.
    static EingabeVerwaltung* Von(const Visual& element);

    virtual UIElement* FokusElement() const = 0;
    /// Moves the keyboard focus, with null to nobody. True when the element has it afterwards.
    virtual bool Fokussiere(UIElement* element) = 0;
    /// Takes the focus from the element, if it has it, to the nearest one that can have it at or above
    /// `neuerOrt`.
    virtual void GibFokusAb(UIElement& element, Visual* neuerOrt) = 0;
    /// What the focused editor last said of itself.
    virtual const TexteingabeZustand& Texteingabe() const = 0;
    /// The element that has captured the pointer, or null.
    virtual UIElement* Fang(uint32_t zeiger) const = 0;
    /// A subtree is hidden, disabled or, with its former parent, removed: nothing in it can have focus,
    /// pointers or captures any more.
    virtual void TeilbaumVerliertEingabe(Visual& teilbaum, Visual* frueherUnter) = 0;
    /// Another cursor may be due.
    virtual void AktualisiereCursor() = 0;

protected:
    UIElement* Wurzel() const { return wurzel_.Hole().get(); }

private:
    Schwach<UIElement> wurzel_;
};

} // namespace Tervan::UI::Eingabe
