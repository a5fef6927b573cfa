/*
 * Draws the strip of row headers and selects whole rows through it. The measure pass gives every
 * row that shows cells a text from `nummern_`, the arrange pass sets it beside the cells, and
 * OnRender paints background, selection and lines. Rows and their places come from the rows area,
 * so ZeigeNeu must be called when those change. Presses and drags find a row the same way and pass
 * its index on to the grid's cell selection.
 */
#include "ui/controls/tabelle/zeilen/DataGridZeilenkoepfe.h"

#include "basis/zahlen/Zahl.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/media/DrawingContext.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {
constexpr double Abstand = 4; // at both sides of the numbers
constexpr double MindestBreite = 20;
} // namespace

void DataGridZeilenkoepfe::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DataGridZeilenkoepfe::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &DataGridZeilenkoepfe::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &DataGridZeilenkoepfe::Losgelassen);
    // The press has already selected, so no click waits here and letting go is enough.
    PointerCaptureLostEvent.RegisterClassHandler(
        Klasse(), [](DataGridZeilenkoepfe& koepfe, RoutedEventArgs&) { koepfe.zeiger_.Lasse(); });
}

void DataGridZeilenkoepfe::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    // Hidden and not collapsed, since Breite needs its real size.
    mass_->SetVisibility(UI::Visibility::Hidden);
    AddVisualChild(mass_);
}

// Numbers --------------------------------------------------------------------------------------------

double DataGridZeilenkoepfe::Breite() {
    // NaN stands for an automatic width. A width that was set wins even when it is below the
    // minimum or numbers are off.
    if (!std::isnan(grid_.RowHeaderWidth()))
        return grid_.RowHeaderWidth();
    if (!grid_.ShowRowNumbers())
        return MindestBreite;
    // Only the count of digits matters: 250 rows are measured as "888". So the strip keeps its
    // width while scrolling and changes only when the row count gains or loses a digit.
    mass_->SetzeText(std::u16string(ZahlText(std::max(1, grid_.ZaehleZeilen())).size(), u'8'));
    mass_->Measure({Unendlich, Unendlich});
    // A text 17.3 wide gives 25.3 with both margins, rounded up to 26; one 7 wide gives 15 and
    // falls back to 20.
    return std::max(MindestBreite, std::ceil(mass_->DesiredSize().Width + 2 * Abstand));
}

void DataGridZeilenkoepfe::ZeigeNeu() {
    // Measuring hands the numbers to the rows that exist now; the selection marks exist only in
    // OnRender and need the second call.
    InvalidateMeasure();
    InvalidateVisual();
}

/// What of the strip belongs to a row: beside its cells and details, not beside headers of groups. 0 high
/// when a group hides them.
DataGridZeilenkoepfe::Streifen DataGridZeilenkoepfe::Neben(const DataGridRow& zeile) const {
    if (zeile.Index() < 0 || !grid_.Ansicht.ZeigtZellen(zeile.Index()))
        return {0, 0};
    const auto [oben, hoehe] = grid_.Flaeche().ZeileLage(zeile.Index());
    // A row at 100 that is 80 high with a group header of 24 yields 124 and 56.
    return {oben + zeile.KopfHoehe(), std::max(0.0, hoehe - zeile.KopfHoehe())};
}

Size DataGridZeilenkoepfe::MeasureOverride(Size verfuegbar) {
    size_t gezeigte = 0;
    for (const auto& zeile : grid_.Flaeche().Zeilen()) {
        if (!grid_.ShowRowNumbers() || zeile->Index() < 0 || !grid_.Ansicht.ZeigtZellen(zeile->Index()))
            continue;
        // The texts are a pool that grows and never shrinks; a new one is made only when all are
        // in use.
        if (gezeigte == nummern_.size()) {
            auto& neue = nummern_.emplace_back(Neu<Zelltext>());
            neue.Schrift->SetTextAlignment(Media::TextAusrichtung::Rechts);
            AddVisualChild(neue.Schrift);
        }
        nummern_[gezeigte].Zeile = zeile;
        Zelltext& schrift = *nummern_[gezeigte++].Schrift;
        schrift.SetVisibility(UI::Visibility::Visible);
        // Widened before adding, so the highest index can't overflow. Index 0 shows as 1.
        schrift.SetzeText(ZahlText(int64_t(zeile->Index()) + 1));
        schrift.Measure({std::max(0.0, verfuegbar.Width - 2 * Abstand), Unendlich});
    }
    // Left over from a pass with more rows. Without its row, ArrangeOverride skips the text, and
    // the row is no longer kept alive from here.
    for (; gezeigte < nummern_.size(); gezeigte++) {
        nummern_[gezeigte].Zeile = nullptr;
        nummern_[gezeigte].Schrift->SetVisibility(UI::Visibility::Collapsed);
    }
    // An unlimited size can't be returned as the wanted one, so finite values take its place.
    return {std::isfinite(verfuegbar.Width) ? verfuegbar.Width : MindestBreite,
            std::isfinite(verfuegbar.Height) ? verfuegbar.Height : 0};
}

Size DataGridZeilenkoepfe::ArrangeOverride(Size endgueltig) {
    for (const auto& [schrift, zeile] : nummern_) {
        if (!zeile)
            continue;
        const auto [oben, ganze] = Neben(*zeile);
        // Details are left out, so the number stays centred beside the cells: with cells 28 high
        // and a text of 16 it begins 6 below their top.
        const double hoehe = std::min(ganze, zeile->ZellenHoehe());
        const double schrifthoehe = std::min(schrift->DesiredSize().Height, hoehe);
        schrift->Arrange({Abstand, oben + (hoehe - schrifthoehe) / 2,
                          std::max(0.0, endgueltig.Width - 2 * Abstand), schrifthoehe});
    }
    return endgueltig;
}

void DataGridZeilenkoepfe::OnRender(Media::DrawingContext& zeichnung) {
    auto pinsel = [&](const Farbschluessel& schluessel) {
        return TryFindResource(schluessel).value_or(nullptr);
    };
    const double breite = Lage().Width, hoehe = Lage().Height;
    const Rect alles{0, 0, breite, hoehe};
    const Ref<Media::Brush> linie = pinsel(Tabelle::Linie);
    zeichnung.DrawRectangle(grid_.Background(), nullptr, alles); // cells slide under the strip
    zeichnung.DrawRectangle(pinsel(Tabelle::Kopf), nullptr, alles);
    for (const auto& zeile : grid_.Flaeche().Zeilen()) {
        const auto [oben, hoch] = Neben(*zeile);
        if (hoch <= 0)
            continue;
        if (grid_.Auswahl.IstAusgewaehlt(zeile->Index()))
            zeichnung.DrawRectangle(pinsel(Farben::ZeileGewaehlt), nullptr, {0, oben, breite, hoch});
        // At a width of 60 the bar covers 56 to 59 and leaves the last unit to the vertical line.
        if (grid_.Auswahl.Aktuell() == zeile->Index())
            zeichnung.DrawRectangle(pinsel(Farben::Akzent), nullptr, {breite - 4, oben, 3, hoch});
        zeichnung.DrawRectangle(linie, nullptr, {0, oben + hoch - 1, breite, 1});
    }
    // Drawn last, or the fill of selected rows would cover it.
    zeichnung.DrawRectangle(linie, nullptr, {breite - 1, 0, 1, hoehe});
}

// Pointers -------------------------------------------------------------------------------------------

bool DataGridZeilenkoepfe::HitTestCore(Point lokal) { return Kasten().Contains(lokal); }

/// -1 for none, also beside a collapsed group.
int32_t DataGridZeilenkoepfe::ZeileBei(const Eingabe::PointerEventArgs& e) const {
    // The position is taken in the rows area, because its rows are looked up in those coordinates.
    const int32_t zeile = grid_.Flaeche().ZeileBei(e.PositionIn(grid_.Flaeche()).Y);
    return grid_.Ansicht.ZeigtZellen(zeile) ? zeile : -1;
}

void DataGridZeilenkoepfe::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    // Set even where no row is hit: the strip is a child of the rows area, which would otherwise
    // take the press for one on its cells.
    e.Handled = true;
    const int32_t zeile = ZeileBei(e);
    if (zeile < 0)
        return;
    const bool finger = e.ZeigerArt == Eingabe::ZeigerArt::Touch; // scrolls when it moves on
    if (!finger)
        zeiger_.Nimm(e);
    grid_.Zellen.KlickeZeilenkopf(zeile, finger ? Eingabe::ModifierKeys::None : e.Modifikatoren);
}

void DataGridZeilenkoepfe::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    zeiger_.GeheWeiterAusserhalb(e, *this);
    // Over a group header or where no row is, the selection stays as the last row left it.
    if (const int32_t zeile = ZeileBei(e); zeile >= 0)
        grid_.Zellen.ZieheZeilenkopf(zeile);
}

void DataGridZeilenkoepfe::Losgelassen(Eingabe::PointerEventArgs& e) {
    // The selection was made by press and moves; the release only ends the capture.
    if (zeiger_.Endet(e)) {
        e.Handled = true;
        zeiger_.Lasse();
    }
}

} // namespace Tervan::UI::Controls
