#pragma once

#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class ContextMenu;
class Flyout;
class FlyoutBase;

/// What drops down from a button: a context menu, or any other element on a
/// surface.
class Klappteil final : public Objekt {
    TERVAN_KLASSE(Klappteil, Objekt, u"Tervan.UI.Controls")

public:
    /// `gewechselt` is called whenever something has opened or closed.
    Klappteil(Control& knopf, Rueckruf<> gewechselt) : knopf_(&knopf), gewechselt_(std::move(gewechselt)) {}

    /// Nothing opens at a button that is disabled, and nothing twice.
    void Oeffne(UIElement* flyout);
    void Schliesse();
    bool IstOffen() const;

    /// An element drops down from one button at a time.
    static void PruefeBesitz(const Control& knopf, const UIElement* neu);
    void FlyoutGewechselt(UIElement* alt, UIElement* neu);

private:
    static const TervanProperty<Schwach<UIElement>> KlappknopfBesitzerProperty;
    void OeffneMenue(ContextMenu& menue);
    void OeffneFlaeche(UIElement& inhalt);
    void MenueGeschlossen(ContextMenu& menue);
    void FlaecheGeschlossen(FlyoutBase&) { gewechselt_(); }

    const Schwach<Control> knopf_; // which holds this
    const Rueckruf<> gewechselt_;
    Ref<ContextMenu> menue_; // while open
    Ref<Flyout> flaeche_;    // since it was first needed
};

} // namespace Tervan::UI::Controls
