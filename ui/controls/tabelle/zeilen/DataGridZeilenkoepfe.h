#pragma once

#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/eingabe/Zeigerfang.h"

namespace Tervan::UI::Controls {

class DataGrid;
class DataGridRow;

/// The strip at the left of a grid's rows: their numbers, and where whole rows are selected by presses and
/// drags. It stands over the rows area, at its left edge and as high as that.
class DataGridZeilenkoepfe : public FrameworkElement {
    TERVAN_KLASSE(DataGridZeilenkoepfe, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DataGridZeilenkoepfe(DataGrid& grid) : grid_(grid) {}

    /// How wide the strip must be for the number of the last row.
    double Breite();
    /// The rows have moved, or others are selected.
    void ZeigeNeu();

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point lokal) override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    int32_t ZeileBei(const Eingabe::PointerEventArgs& e) const;
    struct Streifen {
        double Oben, Hoehe;
    };
    Streifen Neben(const DataGridRow& zeile) const;

    DataGrid& grid_; // holds the rows area that holds this
    struct Nummer {
        Ref<Zelltext> Schrift;
        Ref<DataGridRow> Zeile; // whose number it shows, if any
    };
    std::vector<Nummer> nummern_;
    const Ref<Zelltext> mass_ =
        Neu<Zelltext>(); // as many digits as the last row has, to see how wide they are
    Eingabe::Zeigerfang zeiger_{*this};
};

} // namespace Tervan::UI::Controls
