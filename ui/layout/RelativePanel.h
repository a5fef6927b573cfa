#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// Children that say how they stand to each other and to the panel.
///
/// Alignments with an edge go before centring, and these before standing beside
/// another child. The panel wants to be as large as it takes to meet all of it.
/// Children whose relations form a circle are placed without them.
class RelativePanel : public Panel {
    TERVAN_KLASSE(RelativePanel, Panel, u"Tervan.UI.Layout")

public:
    // Relations to what is no child of the same panel count for nothing.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, LeftOf)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, RightOf)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, Above)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, Below)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, AlignLeftWith)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, AlignRightWith)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, AlignTopWith)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, AlignBottomWith)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, AlignHorizontalCenterWith)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Schwach<UIElement>, AlignVerticalCenterWith)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, AlignLeftWithPanel)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, AlignRightWithPanel)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, AlignTopWithPanel)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, AlignBottomWithPanel)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, AlignHorizontalCenterWithPanel)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, AlignVerticalCenterWithPanel)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    /// What an edge or the centre of a child is pinned to.
    struct Bezug {
        enum { Keiner = -1, Panel = -2 };
        int32_t Ziel = Keiner;   // or the number of a child
        bool Gegenueber = false; // its other edge
        bool IstKind() const { return Ziel >= 0; }
    };
    /// An edge as it depends on the size of the panel.
    struct Gerade {
        double Faktor = 0, Rest = 0;
    };
    /// A child along one axis.
    struct Achse {
        Bezug Nah, Fern, Mitte;
        double Wunsch = 0;
        double Stelle = 0, Laenge = 0;
        Gerade Anfang, Ende;
    };
    struct Satz {
        Achse X, Y;
        enum : uint8_t { Neu, AufDemWeg, Fertig } Stand = Neu;
        Bezug& operator[](int i);
    };
    /// Where the edges and the centre of a child are pinned; NaN where they aren't.
    struct Anker {
        double Nah, Fern, Mitte;
        double Rest(double panel) const;
    };
    struct Eigenschaften;
    class Betrieb;

    void Sammle(const Kinderfolge<UIElement>& kinder);
    template <typename F>
    static void Waehle(Achse& achse, const UIElement& kind, const Eigenschaften& e, F&& nummer);
    void Ordne();
    void Besuche(int32_t wurzel);
    void LoeseKreis(int32_t anfang);
    Anker AnkerVon(const Achse& achse, Achse Satz::*richtung, double panel) const;
    void Loese(Size panel, bool messen);
    static void Lege(Achse& achse, const Anker& anker, double panel, bool messen);
    double Noetig(Achse Satz::*richtung);
    void MeldeBefunde();

    std::vector<Satz> saetze_;         // of the last measure, one for each child
    std::vector<int32_t> reihenfolge_; // each child behind those that it refers to
    std::vector<UIElement*> kinder_;   // while a pass runs
    struct Schritt {
        int32_t Kind;
        int Naechster;
    };
    std::vector<Schritt> weg_; // while ordering
    // Circles are known by who is in them, so that each is reported once.
    uint64_t kreis_ = 0, gemeldeterKreis_ = 0;
    bool zuViele_ = false, zuVieleGemeldet_ = false;
    bool imGang_ = false;
};

} // namespace Tervan::UI::Layout
