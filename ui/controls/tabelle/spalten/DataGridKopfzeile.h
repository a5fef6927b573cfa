#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

class TextBox;

/// The headers of a grid's columns, with the fields of the filter row. Here columns are sorted, moved and
/// made wider. It hears the pointer before the headers do.
class DataGridKopfzeile : public FrameworkElement {
    TERVAN_KLASSE(DataGridKopfzeile, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Shows the headers of that grid as they are now.
    void Verbinde(DataGrid& grid);
    void ZeigeFilter(const DataGridColumn& spalte);
    /// As the rows have scrolled. `links`: the width of the row headers.
    void SetzeVersatz(double versatz, double links);
    /// Gives up what the pointer drags here. False when that is nothing.
    bool BrichAb();
    /// What the header of a column wants; 0 where it has none.
    double NatuerlicheBreite(int32_t spalte) const;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    static void RichteKlasseEin();
    void BringeInSicht(RequestBringIntoViewEventArgs& e);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    bool PasstEin(int32_t kante, const Eingabe::PointerEventArgs& e);
    void Ziehe(Point ort);
    void ZeigeZiel(double x);
    void Beende();

    Ref<DataGridColumn> Spalte(int32_t index) const;
    DataGridColumnHeader* Kopf(int32_t spalte) const;
    Ref<TextBox> Filterfeld(const Ref<DataGridColumn>& spalte);
    void SetzeKinder(const std::vector<Ref<Visual>>& kinder);
    double X(int32_t spalte) const;
    double FrostKante() const;
    int32_t KanteBei(Point ort) const;
    int32_t KopfBei(double x) const;

    Schwach<DataGrid> grid_;
    std::unordered_map<Ref<DataGridColumn>, Ref<TextBox>> felder_; // empty without a filter row
    const Ref<Border> marke_ = Neu<Border>();                      // where a dragged column would be dropped
    bool zeigtFilter_ = false; // what the fields say comes from the columns
    double kopfhoehe_ = 0;     // without the fields
    double versatz_ = 0, links_ = 0;

    enum class Geste : uint8_t { Keine, Breite, Druck, Verschieben };
    Eingabe::Zeigerfang zeiger_{*this};
    Geste geste_ = Geste::Keine;
    int32_t spalte_ = -1, ziel_ = -1;
    double startX_ = 0, startBreite_ = 0, markeX_ = 0;
    Layout::GridLength vorher_; // the width that the column had
    bool umschalt_ = false;

    struct Kantendruck {
        int32_t Kante;
        int64_t Zeit;
        Point Ort;
    };
    std::optional<Kantendruck> letzter_; // may become a double click
};

} // namespace Tervan::UI::Controls
