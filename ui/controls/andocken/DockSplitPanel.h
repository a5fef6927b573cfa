#pragma once

#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/layout/GridLength.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI {
class Fensterwurzel;
}

namespace Tervan::UI::Controls {

/// An inner node of a docking layout: its children stand in a row or a column, with gaps that the user drags.
/// Each child says how long it is; collapsed ones take no room and have no gap.
class DockSplitPanel : public Layout::Panel {
    TERVAN_KLASSE(DockSplitPanel, Panel, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinHeight=\"120\"")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// Pixels, or a share of what those leave.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Layout::GridLength, Length)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, MinLength)

    // The splitters: number k lies between the visible children k and k + 1 ------------------

    int TrennerAnzahl() const { return std::max(0, int(laengen_.size()) - 1); }
    /// In the panel's coordinates.
    Rect TrennerLage(int k) const;
    /// How long the child before a splitter is, and can be.
    struct Trennerstand {
        double Wert, Minimum, Maximum;
        TERVAN_VERBUND(Trennerstand, Wert, Minimum, Maximum)
    };
    /// Nothing for a number that is no splitter.
    std::optional<Trennerstand> LiesTrenner(int k) const;
    /// Gives the child before the splitter a length, and the one behind it the rest.
    void SetzeTrenner(int k, double wert);

    static constexpr double Luecke = 4;

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void KindEntfernt(Visual& kind, Visual& wurzel) override;

private:
    static void RichteKlasseEin();
    Layout::Richtung Achse() const { return Layout::Richtung(Orientation()); }
    double Luecken() const { return TrennerAnzahl() * Luecke; }
    void Sammle();
    double Natuerlich() const;
    void Verteile(double verfuegbar);
    void TeileRestAuf(double rest);
    void NimmUeberhang(double platz);
    double Anfang(int k) const;
    int Trenner(Point punkt) const;

    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void Verlassen(Eingabe::PointerEventArgs& e);
    static void TasteImFenster(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e);
    void ZeigeCursor(const Eingabe::PointerEventArgs& e);

    /// A child as it stands before a splitter moves.
    struct Kind {
        Schwach<UIElement> Element;
        Layout::GridLength Mass;
        double Laenge;
    };
    using Stand = std::vector<Kind>;
    Stand LiesStand() const;
    static Layout::GridLength Anteil(const Stand& stand, const Kind& kind);
    void Verschiebe(int k, const Stand& vorher, double wert);
    static void StelleWiederHer(const Stand& vorher);

    // As last laid out, index for index.
    std::vector<UIElement*> angezeigte_;
    std::vector<double> laengen_;

    Eingabe::Zeigerfang zeiger_{*this};
    int gezogener_ = -1; // the splitter
    double startPosition_ = 0;
    Stand start_, vorher_; // what moves are reckoned from, and what Escape brings back
};

} // namespace Tervan::UI::Controls
