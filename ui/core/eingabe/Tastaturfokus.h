#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI {
class FrameworkElement;
class OverlayEintrag;
} // namespace Tervan::UI

namespace Tervan::UI::Eingabe {

/// The keyboard focus of a window: who has it, and how Tab and arrow keys move it.
class Tastaturfokus {
public:
    explicit Tastaturfokus(EingabeVerwaltung& eingabe) : eingabe_(eingabe) {}

    UIElement* Element() const { return element_.Hole().get(); }
    bool Fokussiere(UIElement* element);
    /// To the next tab stop of the window, or the previous one.
    bool Bewege(bool rueckwaerts, bool umlaufen);
    /// To the neighbour inside the container that asks for arrow keys.
    bool BewegeRichtung(bool vorwaerts);

    /// Whoever it belongs to has it, as long as he can; meanwhile the nearest element around him, or nobody.
    void Gleiche(Sammler& fehler);
    void Gleiche();
    void VerlasseEntferntes(Visual& teilbaum, Visual& eltern, Sammler& fehler);
    /// What is hidden there will show something else: nobody in it waits any more.
    void Vergiss(const Visual& teilbaum);
    /// Nothing in there has it any more, but who had it before. True when he can.
    bool GibZurueck(const UIElement& bereich);
    /// Once the layout is up to date, the first tab stop in there has it, or else the nearest one; without
    /// `ringsum`, nobody until there is one.
    void SucheBei(Visual& ort, bool ringsum = true);
    /// Where keys go while nobody has it, or null.
    UIElement* Suchort() const;
    void NachLayout();
    /// After a press: to the nearest element that can have it, at or above `ort`.
    void FolgeZeiger(Visual* ort, Sammler& fehler);
    /// That press has only closed something: who had it before has it again.
    void FolgeDochNicht();

    /// Keys reach the visual: it can be seen, and nothing lies over it that has to be closed first.
    bool Erreicht(const Visual& v) const;
    void Verdecke(UIElement& schleier);

    /// The focus was last moved by keyboard: elements show that they have it.
    bool PerTastatur = false;
    /// A key is being pressed: who gets the focus is brought into sight.
    bool Zeigt = false;

private:
    enum class Wem : uint8_t { Ihm, Erstem, Naechstem }; // himself, the first one in there, or also near it
    /// Who was given it last in the window, or in what gives it back: see BereichVon.
    struct Anspruch {
        Schwach<Visual> Bereich, Ort;
        Wem An;
    };

    void Vergib(Visual& bereich, Visual* ort, Wem wem = Wem::Ihm);
    const Anspruch* Geltender() const;
    Visual* Platz() const;
    void MerkeFuerDanach(UIElement& element);
    bool Wechsle(UIElement* neu, Sammler& fehler);
    bool KannFokus(const UIElement& element) const;
    bool IstVerdeckt(const Visual& v) const;
    UIElement* Ziel(Visual* ort) const;
    Visual* Tabbereich() const;
    UIElement* Tabziel(Visual& bereich, bool rueckwaerts, bool umlaufen) const;
    UIElement* Naechstes(Visual& ort, bool ringsum) const;
    OverlayEintrag* Modaler() const;
    void Zeige(FrameworkElement& element);
    void Melde(UIElement& element, const RoutedEvent<RoutedEventArgs>& ereignis, Sammler& fehler);

    EingabeVerwaltung& eingabe_;
    Schwach<UIElement> element_;
    std::vector<Anspruch> ansprueche_; // the last one counts that isn't covered
    std::vector<Anspruch> vorDruck_;   // as they were before the last press
    bool zeigtSpaeter_ = false;        // who has it is brought into sight after the next layout
    std::vector<Schwach<UIElement>> schleier_;
    int stand_ = 0; // counts the changes, so that an outer one sees that an inner one took its place
};

/// How arrow keys move the focus inside a container.
enum class KeyboardNavigationMode : uint8_t {
    Continue, // past the end to the next tab stop of the window
    Once,
    Cycle, // from the end to the beginning
    None,  // not at all
    Contained,
    Local,
};
TERVAN_AUFZAEHLUNG(KeyboardNavigationMode, Continue, Once, Cycle, None, Contained, Local)

class KeyboardNavigation : public Objekt {
    TERVAN_KLASSE(KeyboardNavigation, Objekt, u"Tervan.UI.Eingabe")

public:
    static const TervanProperty<KeyboardNavigationMode> DirectionalNavigationProperty;
    static void SetDirectionalNavigation(UIElement& element, KeyboardNavigationMode wert) {
        element.SetValue(DirectionalNavigationProperty, wert);
    }
    /// Covered by something, or on its way out: neither the element nor anything in it takes keys.
    static const TervanProperty<bool> VerdecktProperty;
};

/// Menus and tool bars give the focus back to who had it before.
class FocusManager : public Objekt {
    TERVAN_KLASSE(FocusManager, Objekt, u"Tervan.UI.Eingabe")

public:
    static const TervanProperty<bool> IsFocusScopeProperty;
    static void SetIsFocusScope(UIElement& element, bool wert) {
        element.SetValue(IsFocusScopeProperty, wert);
    }

    /// The nearest scope above the element, else the topmost element.
    static UIElement& GetFocusScope(UIElement& element);
    /// Gives the focus back to the element that had it before anything in `bereich`.
    static bool FokusZurueck(UIElement& bereich);
};

} // namespace Tervan::UI::Eingabe
