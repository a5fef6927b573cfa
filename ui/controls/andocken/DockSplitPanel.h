#pragma once

#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/layout/GridLength.h"
#include "ui/layout/Panel.h"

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
    void ZeigeCursor(const Eingabe::PointerEventArgs& e);

    /// The two neighbours of a splitter as they stand before it moves.
    struct Paar {
        double Laenge[2];
        Layout::GridLength Mass[2];
        Schwach<UIElement> Element[2];
        double Summe() const { return Laenge[0] + Laenge[1]; }
    };
    Paar LiesPaar(int k) const;
    void Verschiebe(int k, const Paar& vorher, double wert);

    // As last laid out, index for index.
    std::vector<UIElement*> angezeigte_;
    std::vector<double> laengen_;

    Eingabe::Zeigerfang zeiger_{*this};
    int gezogener_ = -1; // the splitter
    double startPosition_ = 0;
    Paar start_{};
};

} // namespace Tervan::UI::Controls
