#pragma once

#include "ui/layout/GridAchse.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// Children in the cells of rows and columns, which are fixed, as large as their
/// content, or shares of what is left.
class Grid : public Panel {
    TERVAN_KLASSE(Grid, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")

public:
    DefinitionCollection<RowDefinition> RowDefinitions{*this};
    DefinitionCollection<ColumnDefinition> ColumnDefinitions{*this};

    // Behind the last track they mean the last one.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, Row)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, Column)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, RowSpan)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, ColumnSpan)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    /// Which tracks of a child's cell are shares of the room: the size of these depends on other children.
    enum Gruppe { OhneAnteil, BreiteAnteilig, HoeheAnteilig, BeidesAnteilig };
    struct Bewohner {
        UIElement* Kind;
        Spurbereich Spalten, Zeilen;
        Grid::Gruppe Gruppe;
        bool Gemessen;
    };
    Spurbereich SpaltenVon(const UIElement& kind) const;
    Spurbereich ZeilenVon(const UIElement& kind) const;
    void Sammle(const Kinderfolge<UIElement>& kinder);
    bool Hat(Gruppe gruppe) const;
    static void Miss(Bewohner& bewohner, Size platz);
    void Miss(Gruppe gruppe);
    void MissAutomatischeSpalten();
    void ErweitereSpalten(Gruppe gruppe);
    void ErweitereZeilen(Gruppe gruppe);
    void Erweitere(GridAchse& achse, Gruppe gruppe, Spurbereich Bewohner::*bereich, double Size::*laenge);

    GridAchse spalten_, zeilen_;
    std::vector<Bewohner> bewohner_;        // while measuring
    std::vector<const Bewohner*> breitere_; // while tracks grow: those that take several
};

} // namespace Tervan::UI::Layout
