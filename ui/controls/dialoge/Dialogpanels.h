#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

/// The buttons of a dialog: in a row at its right, or below each other where there
/// is too little room. The arrow keys lead from one to the next.
class Knopfreihe : public Layout::Panel {
    TERVAN_KLASSE(Knopfreihe, Panel, u"Tervan.UI.Controls")

public:
    /// Between the buttons.
    double Abstand() const;

    // How themes arrange dialogs. What a theme doesn't say is false.
    static constexpr RessourcenSchluessel<double> Knopfabstand{u"Theme.DialogKnopfAbstand"};
    /// The buttons are no more than their texts, each in its own width; else all are as wide as the widest.
    static constexpr RessourcenSchluessel<bool> Textknoepfe{u"Theme.DialogTextknoepfe"};
    /// More than two stand below each other.
    static constexpr RessourcenSchluessel<bool> Gestapelt{u"Theme.DialogKnoepfeGestapelt"};
    /// In a row, the last child stands first.
    static constexpr RessourcenSchluessel<bool> BestaetigenZuletzt{u"Theme.DialogBestaetigenZuletzt"};
    /// A row takes the whole width; in the content, the symbol stands above the text.
    static constexpr RessourcenSchluessel<bool> TextMittig{u"Theme.DialogTextMittig"};

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void RichteKlasseEin();
    void BeiTaste(Eingabe::KeyEventArgs& e);

    struct Masse {
        int Anzahl = 0;
        double Breiteste = 0, Hoechste = 0, Breiten = 0, Hoehen = 0;
    };
    Masse Miss() const;
    bool Gilt(const RessourcenSchluessel<bool>& schluessel) const;
    double Reihenbreite(const Masse& masse, double einheitlich) const;
    void Staple(Size platz);
    void Reihe(Size platz);

    bool gestapelt_ = false; // as last measured
};

/// A symbol and the text beside it: the last two children. Without a symbol, just
/// the text.
class Meldungsinhalt : public Layout::Panel {
    TERVAN_KLASSE(Meldungsinhalt, Panel, u"Tervan.UI.Controls")

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Teile {
        UIElement *Symbol, *Text;
    };
    Teile LiesTeile() const;
    bool Mittig() const;
};

} // namespace Tervan::UI::Controls
