/*
 * Lays out the column headers with an optional row of filter fields below them and keeps both in
 * line with the scrolled rows. Verbinde collects headers, fields and the drop mark, and
 * SetzeKinder brings the visual children into that order with as few changes as it can. Filter
 * text flows both ways between field and column, with zeigtFilter_ stopping the echo.
 * MeasureOverride stores kopfhoehe_, which ArrangeOverride needs to place the fields, and
 * SetzeVersatz supplies the offsets that X and FrostKante work with.
 */
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

using namespace Themes;

void DataGridKopfzeile::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    // The mark lies over the headers and must not take the pointer from them.
    marke_->SetIsHitTestVisible(false);
    marke_->SetVisibility(UI::Visibility::Collapsed);
}

// Content --------------------------------------------------------------------------------------------

void DataGridKopfzeile::Verbinde(DataGrid& grid) {
    grid_ = Schwach<DataGrid>(&grid);
    Beende();
    std::vector<Ref<Visual>> kinder;
    for (const auto& spalte : grid.Columns())
        if (const Ref<DataGridColumnHeader> kopf = spalte->Kopf()) {
            // Hidden columns keep their header and field as collapsed children, so both are still
            // there when the column returns.
            kopf->SetVisibility(spalte->IstSichtbar() ? UI::Visibility::Visible : UI::Visibility::Collapsed);
            kinder.push_back(kopf);
        }

    // Built beside felder_, because Filterfeld looks there for the fields to keep. Columns that
    // are gone, or a filter row switched off, simply drop out of the new map.
    decltype(felder_) felder;
    if (grid.ShowFilterRow())
        for (const auto& spalte : grid.Columns()) {
            const Ref<TextBox> feld = felder.emplace(spalte, Filterfeld(spalte)).first->second;
            feld->Automation().SetName(u"Filter " + WertText(Ref<Objekt>(spalte->Header())));
            feld->SetVisibility(spalte->IstSichtbar() ? UI::Visibility::Visible : UI::Visibility::Collapsed);
            kinder.push_back(feld);
        }
    felder_ = std::move(felder);
    // Has to follow the move, since ZeigeFilter finds its field through felder_.
    for (const auto& [spalte, feld] : felder_)
        ZeigeFilter(*spalte);
    kinder.push_back(marke_);
    SetzeKinder(kinder);
    InvalidateMeasure();
}

/// What stays keeps the focus.
void DataGridKopfzeile::SetzeKinder(const std::vector<Ref<Visual>>& kinder) {
    // First removes what is no longer wanted, then settles the positions from the front. With
    // children A, B, C and C, A, D wanted, B goes, C moves to 0, A already stands at 1 and D is
    // inserted at 2.
    const std::unordered_set<Ref<Visual>> gewollte(kinder.begin(), kinder.end());
    // Runs backwards so that a removal does not shift the indexes still to be visited.
    for (size_t i = VisualChildrenCount(); i-- > 0;)
        if (Ref<Visual> kind = &GetVisualChild(i); !gewollte.contains(kind))
            RemoveVisualChild(kind.get());
    for (size_t i = 0; i < kinder.size(); i++) {
        if (i < VisualChildrenCount() && &GetVisualChild(i) == kinder[i])
            continue;
        // Positions before i are settled, so the search can start at i.
        size_t alt = i;
        while (alt < VisualChildrenCount() && &GetVisualChild(alt) != kinder[i])
            alt++;
        if (alt < VisualChildrenCount()) {
            MoveVisualChild(alt, i);
            continue;
        }
        if (auto* fruehere = Als<DataGridKopfzeile>(kinder[i]->VisualParent())) // in the grid's last template
            fruehere->RemoveVisualChild(kinder[i].get());
        InsertVisualChild(i, kinder[i]);
    }
}

/// The one that the column has already, or a new one.
Ref<TextBox> DataGridKopfzeile::Filterfeld(const Ref<DataGridColumn>& spalte) {
    if (const auto altes = felder_.find(spalte); altes != felder_.end())
        return altes->second;
    auto feld = Neu<TextBox>();
    feld->SetMinHeight(0);
    feld->SetMargin({4, 0, 4, 4});
    feld->SetPadding({8, 2, 8, 2}); // the text stands over that of the cells
    // The handler holds row and column weakly: the row owns the field and the field owns the
    // handler, so a strong reference would close a circle.
    auto uebernimm = [zeile = Schwach<DataGridKopfzeile>(this),
                      ziel = Schwach<DataGridColumn>(spalte)](UIElement& quelle, RoutedEventArgs&) {
        const Ref<DataGridColumn> s = ziel.Hole();
        if (const auto z = zeile.Hole(); z && s && !z->zeigtFilter_)
            s->SetFilterText(static_cast<TextBox&>(quelle).Text());
    };
    feld->AddHandler(TextBoxBase::TextChangedEvent, uebernimm);
    return feld;
}

void DataGridKopfzeile::ZeigeFilter(const DataGridColumn& spalte) {
    // The cast only serves the lookup, as the map's keys are Refs to non-const columns.
    const auto feld = felder_.find(const_cast<DataGridColumn*>(&spalte));
    // Equal texts are left alone, so a field whose typing has just set the filter is not written
    // again.
    if (feld == felder_.end() || feld->second->Text() == spalte.FilterText())
        return;
    // While this is set, the field's handler does not write the text back to the column. The
    // former value is restored rather than false, so nested calls stay covered. The copy f keeps
    // the field alive even if felder_ changes meanwhile.
    const bool vorher = std::exchange(zeigtFilter_, true);
    Endlich([&, f = feld->second] { f->SetText(spalte.FilterText()); }, [&] { zeigtFilter_ = vorher; });
}

Ref<DataGridColumn> DataGridKopfzeile::Spalte(int32_t index) const {
    const Ref<DataGrid> grid = grid_.Hole();
    return grid && index >= 0 && index < grid->Columns().Count() ? Ref(&grid->Columns()[index]) : nullptr;
}

/// Null for one that stands elsewhere, or not yet here.
DataGridColumnHeader* DataGridKopfzeile::Kopf(int32_t spalte) const {
    const auto gefunden = Spalte(spalte);
    auto* kopf = gefunden ? gefunden->Kopf() : nullptr;
    return kopf && kopf->VisualParent() == this ? kopf : nullptr;
}

// Layout -----------------------------------------------------------------------------------------------

void DataGridKopfzeile::SetzeVersatz(double versatz, double links) {
    if (versatz == versatz_ && links == links_)
        return;
    versatz_ = versatz;
    links_ = links;
    // Headers and fields move by arranging; the corner line depends on links_ and has to be drawn
    // anew.
    InvalidateArrange();
    InvalidateVisual();
}

/// Who comes to a filter field by keyboard sees it.
void DataGridKopfzeile::BringeInSicht(RequestBringIntoViewEventArgs& e) {
    const Ref<DataGrid> grid = grid_.Hole();
    for (const auto& [spalte, feld] : felder_)
        if (grid && feld->Enthaelt(&e.Ziel))
            return grid->Flaeche().RolleInsBild(grid->Columns().IndexOf(spalte.get()));
}

double DataGridKopfzeile::NatuerlicheBreite(int32_t spalte) const {
    auto* kopf = Kopf(spalte);
    if (!kopf)
        return 0;
    // Measured without limits, so the result does not depend on the column's present width.
    kopf->Measure({Unendlich, Unendlich});
    return kopf->DesiredSize().Width;
}

/// Where the frozen columns end and the others slide under them.
double DataGridKopfzeile::FrostKante() const {
    const Ref<DataGrid> grid = grid_.Hole();
    return links_ + (grid ? grid->Anordnung.FrostBreite() : 0);
}

// Needs a living grid. With links_ 40 and versatz_ 25, a column at 100 stands at 140 when frozen
// and at 75 otherwise; links_ plays no part in the second case.
double DataGridKopfzeile::X(int32_t spalte) const {
    const Ref<DataGrid> grid = grid_.Hole();
    const double lage = grid->Anordnung.SpaltenLage(spalte);
    return grid->Anordnung.IstEingefroren(spalte) ? lage + links_ : lage - versatz_;
}

Size DataGridKopfzeile::MeasureOverride(Size verfuegbar) {
    const Ref<DataGrid> grid = grid_.Hole();
    if (!grid)
        return {};
    kopfhoehe_ = 0;
    double feldhoehe = 0;
    for (const Ref<DataGridColumn>& spalte : grid->Columns())
        if (auto* kopf = spalte->Kopf(); kopf && kopf->VisualParent() == this) {
            kopf->Measure({Unendlich, Unendlich});
            kopfhoehe_ = std::max(kopfhoehe_, kopf->DesiredSize().Height);
        }
    // NaN means that no height was set. A set height replaces the measured one, but the headers
    // are measured either way. With headers of 24 and 30 and fields of 28 the row is 58 high; with
    // a set height of 40 it is 68.
    if (!std::isnan(grid->ColumnHeaderHeight()))
        kopfhoehe_ = grid->ColumnHeaderHeight();
    for (const auto& [spalte, feld] : felder_) {
        feld->Measure({Unendlich, Unendlich});
        feldhoehe = std::max(feldhoehe, feld->DesiredSize().Height);
    }
    marke_->Measure({2, kopfhoehe_});
    // Given endless width, the row takes the position just past the last column, which is the
    // width of all columns.
    const double breite = std::isfinite(verfuegbar.Width)
                              ? verfuegbar.Width
                              : grid->Anordnung.SpaltenLage(grid->Columns().Count());
    return {breite, kopfhoehe_ + feldhoehe};
}

Size DataGridKopfzeile::ArrangeOverride(Size endgueltig) {
    const Ref<DataGrid> grid = grid_.Hole();
    for (int32_t i = 0; grid && i < grid->Columns().Count(); i++) {
        const double x = X(i), breite = grid->Anordnung.SpaltenBreite(i);
        // How far the column reaches under the frozen ones. With the edge at 140, a column at x
        // 110 has 30 covered; one at 200 gets -60, so nothing of it is hidden.
        const double verdeckt = grid->Anordnung.IstEingefroren(i) ? 0 : FrostKante() - x;
        auto ordne = [&](UIElement& element, double oben, double hoehe) {
            element.Arrange({x, oben, breite, hoehe});
            Spaltenanordnung::Beschneide(element, verdeckt, breite, hoehe);
        };
        if (auto* kopf = Kopf(i))
            ordne(*kopf, 0, kopfhoehe_);
        // The fields share what is left below the headers, never less than 0.
        if (const auto feld = felder_.find(Spalte(i)); feld != felder_.end())
            ordne(*feld->second, kopfhoehe_, std::max(0.0, endgueltig.Height - kopfhoehe_));
    }
    // The mark is 2 wide and centred on markeX_: at 300 it covers 299 to 301. It ends with the
    // headers and leaves the fields free.
    marke_->Arrange({markeX_ - 1, 0, 2, kopfhoehe_});
    return endgueltig;
}

void DataGridKopfzeile::OnRender(Media::DrawingContext& zeichnung) {
    const double breite = Lage().Width, hoehe = Lage().Height;
    const Ref<Media::Brush> linie = TryFindResource(Tabelle::Linie).value_or(nullptr);
    // The background comes first, as the lines are drawn over it.
    zeichnung.DrawRectangle(TryFindResource(Tabelle::Kopf).value_or(nullptr), nullptr, {0, 0, breite, hoehe});
    zeichnung.DrawRectangle(linie, nullptr, {0, hoehe - 1, breite, 1});
    if (links_ > 0) // the corner over the row headers
        zeichnung.DrawRectangle(linie, nullptr, {links_ - 1, 0, 1, hoehe - 1});
}

} // namespace Tervan::UI::Controls
