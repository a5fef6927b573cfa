#pragma once

#include "ui/controls/listenansicht/Elementwert.h"
#include "ui/controls/listenansicht/ListView.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class GridView;
class TextBlock;

/// What a list shows of its items in one column.
class GridViewColumn : public TervanObject {
    TERVAN_KLASSE(GridViewColumn, TervanObject, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    TERVAN_EIGENSCHAFT(double, Width)
    /// The value whose text is shown.
    TERVAN_EIGENSCHAFT(Ref<Elementwert>, DisplayMemberBinding)
    /// Shows the whole item instead.
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, CellTemplate)

    GridView* Ansicht() const;
    static constexpr double MaxBreite = 100'000;

private:
    friend class GridView;
    void Geaendert();
    Schwach<GridView> ansicht_;
};

/// Shows each item as a row of cells below a row of headers:
///
///     auto spalten = Neu<GridView>();
///     spalten->Columns().Add(name);
///     liste->SetView(spalten);
class GridView : public ViewBase {
    TERVAN_KLASSE(GridView, ViewBase, u"Tervan.UI.Controls")
    TERVAN_INHALT(Columns)

public:
    ObservableCollection& Columns() const { return *columns_; }
    int32_t AnzahlSpalten() const { return int32_t(spalten_.size()); }
    GridViewColumn& Spalte(int32_t index) const;
    double Gesamtbreite() const;

protected:
    void Aufbau() override;

private:
    friend class GridViewColumn;
    void SpaltenGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e);
    const Ref<ObservableCollection> columns_ = Neu<ObservableCollection>();
    std::vector<Ref<GridViewColumn>> spalten_; // those of columns_ that are columns
};

class GridViewColumnHeaderClickEventArgs : public RoutedEventArgs {
public:
    explicit GridViewColumnHeaderClickEventArgs(GridViewColumn& spalte)
        : RoutedEventArgs(ListView::ColumnHeaderClickEvent, Abgeleitet()), Spalte(spalte) {}
    GridViewColumn& Spalte;
};

/// The header of a column.
class GridViewColumnHeader : public ContentControl {
    TERVAN_KLASSE(GridViewColumnHeader, ContentControl, u"Tervan.UI.Controls")

public:
    const Ref<GridViewColumn>& Spalte() const { return spalte_; }
    void Zeige(GridViewColumn& spalte);

protected:
    void Aufbau() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<GridViewColumn> spalte_;
};

/// The headers of all columns. Their edges can be dragged, and they can be clicked.
class GridViewHeaderRowPresenter : public FrameworkElement {
    TERVAN_KLASSE(GridViewHeaderRowPresenter, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Shows the columns of the list's view; without any, the row is hidden.
    void Verbinde(ListView& liste);
    /// The headers scroll with the rows.
    void SetzeVersatz(double x);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }

private:
    static void RichteKlasseEin();
    GridViewColumn* KanteBei(double x) const;
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);

    std::vector<Ref<GridViewColumnHeader>> koepfe_;
    Schwach<ListView> liste_;
    double versatz_ = 0;
    Eingabe::Zeigerfang fang_{*this};
    Ref<GridViewColumn> ziehspalte_; // being resized …
    double startpunkt_ = 0, startbreite_ = 0;
    Ref<GridViewColumnHeader> gedrueckter_; // … or else this one was pressed
};

/// The cells of one item.
class GridViewRowPresenter : public FrameworkElement {
    TERVAN_KLASSE(GridViewRowPresenter, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Without a view, none.
    void Zeige(GridView* ansicht, Objekt* element);

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Zelle {
        Ref<UIElement> Element;
        Ref<GridViewColumn> Spalte;
    };
    static Ref<UIElement> Fuelle(const Ref<UIElement>& bisher, const GridViewColumn& spalte, Objekt* element);
    std::vector<Zelle> zellen_;
};

} // namespace Tervan::UI::Controls
