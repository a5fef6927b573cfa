/*
 * Lays out a list in columns: a view holds the columns, one row of headers stands above, and each
 * item gets a row of cells. The view rebuilds its own column list from the public collection and
 * links each column back to itself, so a changed property reaches the view. Headers and cells both
 * take their widths from the same column objects, which keeps them aligned. A press in the header
 * row starts either a resize or a possible click, and the pointer capture decides how long that
 * lasts.
 */
#include "ui/controls/listenansicht/GridView.h"

#include "ui/controls/datum/Anzeigetext.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/TableLayoutPanel.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

namespace {
constexpr double Rand = 6; // at both sides of a cell
// The property accepts larger finite widths, so the limit is applied here. Headers, cells and the
// total width all go through this, or they would drift apart.
double Breite(const GridViewColumn& spalte) { return std::min(spalte.Width(), GridViewColumn::MaxBreite); }
} // namespace

// Columns --------------------------------------------------------------------------------------------

TERVAN_DEFINIERE(GridViewColumn, HeaderProperty, .Changed = &GridViewColumn::Geaendert);
TERVAN_DEFINIERE(
    GridViewColumn, WidthProperty, .DefaultValue = 100, .Changed = &GridViewColumn::Geaendert,
    .Validate = [](double wert) { return std::isfinite(wert) && wert >= 0; });
TERVAN_DEFINIERE(GridViewColumn, DisplayMemberBindingProperty, .Changed = &GridViewColumn::Geaendert);
TERVAN_DEFINIERE(GridViewColumn, CellTemplateProperty, .Changed = &GridViewColumn::Geaendert);

GridView* GridViewColumn::Ansicht() const { return ansicht_.Hole().get(); }

void GridViewColumn::Geaendert() {
    if (auto* ansicht = Ansicht())
        ansicht->Geaendert();
}

void GridView::Aufbau() {
    ViewBase::Aufbau();
    columns_->CollectionChanged += {this, &GridView::SpaltenGeaendert};
}

// `at` throws for an index out of range. A negative one becomes a huge `size_t` and throws as
// well.
GridViewColumn& GridView::Spalte(int32_t index) const { return *spalten_.at(size_t(index)); }

double GridView::Gesamtbreite() const {
    double breite = 0;
    for (const auto& spalte : spalten_)
        breite += Breite(*spalte);
    return breite;
}

void GridView::SpaltenGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) {
    // All back links are cut before the new ones are set. A column that was removed thus stops
    // reporting to this view, and one that stayed gets its link again below.
    for (const auto& spalte : std::exchange(spalten_, {}))
        spalte->ansicht_ = {};
    for (const Ref<Objekt>& element : *columns_)
        if (auto* spalte = Als<GridViewColumn>(element)) {
            spalte->ansicht_ = Schwach<GridView>(this);
            spalten_.push_back(spalte);
        }
    Geaendert();
}

// Headers ----------------------------------------------------------------------------------------------

void GridViewColumnHeader::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void GridViewColumnHeader::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Spaltenkopf);
}

void GridViewColumnHeader::Zeige(GridViewColumn& spalte) {
    spalte_ = &spalte;
    SetContent(spalte.Header());
}

void GridViewHeaderRowPresenter::RichteKlasseEin() {
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &GridViewHeaderRowPresenter::Gedrueckt);
    PreviewPointerMovedEvent.RegisterClassHandler(Klasse(), &GridViewHeaderRowPresenter::Bewegt);
    PreviewPointerReleasedEvent.RegisterClassHandler(Klasse(), &GridViewHeaderRowPresenter::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &GridViewHeaderRowPresenter::FangVerloren);
}

void GridViewHeaderRowPresenter::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    SetVisibility(UI::Visibility::Collapsed);
}

void GridViewHeaderRowPresenter::Verbinde(ListView& liste) {
    liste_ = Schwach<ListView>(&liste);
    auto* ansicht = Als<GridView>(liste.View());
    const size_t anzahl = ansicht ? size_t(ansicht->AnzahlSpalten()) : 0;
    while (koepfe_.size() > anzahl) {
        // This reference keeps the header alive between `pop_back` and its removal from the visual
        // tree.
        const Ref<GridViewColumnHeader> weg = koepfe_.back();
        koepfe_.pop_back();
        RemoveVisualChild(weg.get());
    }
    while (koepfe_.size() < anzahl)
        AddVisualChild(koepfe_.emplace_back(Neu<GridViewColumnHeader>()));
    for (size_t i = 0; i < anzahl; i++)
        koepfe_[i]->Zeige(ansicht->Spalte(int32_t(i)));
    SetVisibility(ansicht ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    InvalidateMeasure();
}

// The offset has no part in measuring, so a new arrangement is enough, and the same value again
// costs nothing.
void GridViewHeaderRowPresenter::SetzeVersatz(double x) {
    if (std::exchange(versatz_, x) != x)
        InvalidateArrange();
}

Size GridViewHeaderRowPresenter::MeasureOverride(Size verfuegbar) {
    double breite = 0, hoehe = 0;
    for (const auto& kopf : koepfe_) {
        kopf->Measure({Breite(*kopf->Spalte()), Unendlich});
        breite += Breite(*kopf->Spalte());
        hoehe = std::max(hoehe, kopf->DesiredSize().Height);
    }
    // Fills the width on offer even if the columns are narrower or wider. The sum of the columns
    // counts when the width is unlimited.
    return {std::isfinite(verfuegbar.Width) ? verfuegbar.Width : breite, hoehe};
}

Size GridViewHeaderRowPresenter::ArrangeOverride(Size endgueltig) {
    // An offset of 30 with columns of 100 and 80 puts the headers at -30 and 70. `KanteBei` has to
    // start from the same value.
    double x = -versatz_;
    for (const auto& kopf : koepfe_) {
        const double breite = Breite(*kopf->Spalte());
        kopf->Arrange({x, 0, breite, endgueltig.Height});
        x += breite;
    }
    return endgueltig;
}

/// Behind the headers and beyond the last one.
void GridViewHeaderRowPresenter::OnRender(Media::DrawingContext& zeichnung) {
    const double breite = Lage().Width, hoehe = Lage().Height;
    zeichnung.DrawRectangle(TryFindResource(Themes::Farben::GitterKopf).value_or(nullptr), nullptr,
                            {0, 0, breite, hoehe});
    zeichnung.DrawRectangle(TryFindResource(Layout::TableLayoutPanel::Gitterlinie).value_or(nullptr), nullptr,
                            {0, hoehe - 1, breite, 1});
}

/// The column whose right edge is there, or null. Right of the edge that is one that was drawn to nothing.
GridViewColumn* GridViewHeaderRowPresenter::KanteBei(double x) const {
    constexpr double Nah = 4;
    double kante = -versatz_;
    GridViewColumn* gefundene = nullptr;
    for (const auto& kopf : koepfe_) {
        kante += Breite(*kopf->Spalte());
        // With widths 100 and 0 both edges lie at 100. At 98 the first column is found and kept;
        // at 101 the second replaces it, so a column of no width can be pulled open again.
        if (std::abs(x - kante) <= Nah && (!gefundene || x >= kante))
            gefundene = kopf->Spalte().get();
    }
    return gefundene;
}

void GridViewHeaderRowPresenter::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (!fang_.Nimm(e))
        return;
    e.Handled = true;
    startpunkt_ = e.PositionIn(*this).X;
    // An edge wins over the header under it: if a column is found here, no header is remembered
    // and the release raises no click.
    ziehspalte_ = KanteBei(startpunkt_);
    gedrueckter_ = nullptr;
    if (ziehspalte_)
        startbreite_ = ziehspalte_->Width();
    for (const auto& kopf : koepfe_)
        if (!ziehspalte_ && kopf->Enthaelt(e.Source))
            gedrueckter_ = kopf;
}

void GridViewHeaderRowPresenter::Bewegt(Eingabe::PointerEventArgs& e) {
    const double x = e.PositionIn(*this).X;
    if (fang_ && ziehspalte_) {
        e.Handled = true;
        // Reckons from the values at the press, not from the last move, so going past a limit and
        // back loses nothing. Starting at 150 with width 100, x = 120 gives 70 and x = 30 gives
        // -20, which becomes 0.
        ziehspalte_->SetWidth(Begrenze(startbreite_ + x - startpunkt_, 0.0, GridViewColumn::MaxBreite));
    } else {
        SetCursor(KanteBei(x) ? &Eingabe::Cursor::Von(Eingabe::CursorArt::SizeWE) : nullptr);
        SetForceCursor(true);
    }
}

void GridViewHeaderRowPresenter::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!fang_.Endet(e))
        return;
    // Taken out before the capture is let go: should that lead to `FangVerloren`, which clears the
    // field, the header is still known here.
    const Ref<GridViewColumnHeader> kopf = std::exchange(gedrueckter_, nullptr);
    ziehspalte_ = nullptr;
    fang_.Lasse();
    e.Handled = true;
    const Ref<ListView> liste = liste_.Hole();
    const Point ort = kopf ? e.PositionIn(*kopf) : Point{-1, -1};
    // A click needs the release inside the header that was pressed. After a resize `kopf` is null
    // and it ends here.
    if (!kopf || !liste || !kopf->Kasten().Contains(ort))
        return;
    GridViewColumnHeaderClickEventArgs klick(*kopf->Spalte());
    liste->RaiseEvent(klick);
}

void GridViewHeaderRowPresenter::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!fang_.Haelt(e))
        return;
    // Losing the capture ends the gesture without a click. A width that was dragged so far stays.
    fang_.Lasse();
    ziehspalte_ = nullptr;
    gedrueckter_ = nullptr;
}

// Cells ------------------------------------------------------------------------------------------------

Ref<UIElement> GridViewRowPresenter::Fuelle(const Ref<UIElement>& bisher, const GridViewColumn& spalte,
                                            Objekt* element) {
    // A template takes precedence over the binding. In both cases a cell of the fitting type is
    // filled again; a column that switches between the two gets a new one.
    if (const Ref<DataTemplate> vorlage = spalte.CellTemplate()) {
        const Ref<ContentPresenter> alte = Als<ContentPresenter>(bisher);
        const auto zelle = alte ? alte : Neu<ContentPresenter>();
        zelle->SetContentTemplate(vorlage);
        zelle->SetContent(element);
        return zelle;
    }
    const Ref<TextBlock> alte = Als<TextBlock>(bisher);
    const auto zelle = alte ? alte : Neu<TextBlock>();
    const Ref<Elementwert> wert = spalte.DisplayMemberBinding();
    zelle->SetText(wert && element
                       ? Anwendung::Versuche([&] { return Anzeigetext(wert->Lies(element).get()); }, u"")
                       : u"");
    return zelle;
}

void GridViewRowPresenter::Zeige(GridView* ansicht, Objekt* element) {
    const size_t anzahl = ansicht ? size_t(ansicht->AnzahlSpalten()) : 0;
    // Without a view the count is 0, so this removes all cells.
    while (zellen_.size() > anzahl) {
        const Ref<UIElement> weg = zellen_.back().Element;
        zellen_.pop_back();
        RemoveVisualChild(weg.get());
    }
    for (size_t i = 0; i < anzahl; i++) {
        if (i == zellen_.size())
            zellen_.emplace_back();
        GridViewColumn& spalte = ansicht->Spalte(int32_t(i));
        const Ref<UIElement> alte = zellen_[i].Element, neue = Fuelle(alte, spalte, element);
        zellen_[i] = {neue, &spalte};
        // A reused cell stays in the visual tree untouched. Otherwise the old one leaves first, so
        // that the new one takes over its index and the children keep the order of the columns.
        if (neue == alte)
            continue;
        if (alte)
            RemoveVisualChild(alte.get());
        InsertVisualChild(i, neue);
    }
    InvalidateMeasure();
}

Size GridViewRowPresenter::MeasureOverride(Size verfuegbar) {
    double breite = 0, hoehe = 0;
    for (const auto& [zelle, spalte] : zellen_) {
        // The margin goes off both sides: a column of 100 leaves 88, and one of 5 leaves 0 rather
        // than a negative size. `ArrangeOverride` must use the same formula.
        zelle->Measure({std::max(0.0, Breite(*spalte) - 2 * Rand), verfuegbar.Height});
        breite += Breite(*spalte);
        hoehe = std::max(hoehe, zelle->DesiredSize().Height);
    }
    return {breite, hoehe};
}

Size GridViewRowPresenter::ArrangeOverride(Size endgueltig) {
    double x = 0;
    for (const auto& [zelle, spalte] : zellen_) {
        zelle->Arrange({x + Rand, 0, std::max(0.0, Breite(*spalte) - 2 * Rand), endgueltig.Height});
        x += Breite(*spalte);
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
