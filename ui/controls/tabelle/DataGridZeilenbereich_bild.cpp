/*
 * Paints what lies behind the cells of a grid: row backgrounds, selection, pointer highlight,
 * lines and the frame of the current cell. OnRender looks up the brushes once per pass and hands
 * them to the drawing of each row, then draws the column lines and last the frame. Later fills
 * cover earlier ones, so this order matters. Row positions come from karte_ and are moved by the
 * scroll offset.
 */
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/DataGridRow.h"
#include "ui/controls/tabelle/DataGridZeilenbereich.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

using Media::Brush;
using Media::SolidColorBrush;

struct DataGridZeilenbereich::Pinsel {
    Ref<Brush> Zeile, Abwechselnd, Gewaehlt, GewaehltUeber, Ueber, Linie;
};

namespace {

// Compares colours, not brush objects. A missing brush, or one that is not a solid colour, equals
// nothing, not even itself.
bool SindGleich(const Ref<Brush>& a, const Ref<Brush>& b) {
    auto *x = Als<SolidColorBrush>(a), *y = Als<SolidColorBrush>(b);
    return x && y && x->Color() == y->Color();
}

void Fuelle(Media::DrawingContext& zeichnung, const Ref<Brush>& pinsel, const Rect& flaeche) {
    // Callers rely on this test: they pass null brushes and rectangles of negative size to mean
    // that nothing is drawn.
    if (pinsel && flaeche.Width > 0 && flaeche.Height > 0)
        zeichnung.DrawRectangle(pinsel, nullptr, flaeche);
}

} // namespace

void DataGridZeilenbereich::OnRender(Media::DrawingContext& zeichnung) {
    static const Ref<Brush> gewaehlt = Neu<SolidColorBrush>(Media::Color{0xFF, 0xCC, 0xE4, 0xF7});
    auto suche = [&](const auto& schluessel, const Ref<Brush>& sonst = nullptr) {
        const auto pinsel = TryFindResource(schluessel);
        // A resource that is not found and one that is found but null both lead to the substitute.
        return pinsel && *pinsel ? *pinsel : sonst;
    };
    using enum DataGridGridLinesVisibility;
    const auto linien = grid_.GridLinesVisibility();
    Pinsel pinsel;
    pinsel.Zeile = grid_.RowBackground();
    // The grid's own brush goes before the theme's. If both are missing, odd rows get the normal
    // background.
    pinsel.Abwechselnd = grid_.AlternatingRowBackground();
    if (!pinsel.Abwechselnd)
        pinsel.Abwechselnd = suche(Themes::Tabelle::ZeileAbwechselnd);
    pinsel.Gewaehlt = suche(Themes::Farben::ZeileGewaehlt, gewaehlt);
    // Falls back to the plain selection brush, which itself has a fixed colour behind it, so a
    // selected row is visible under any theme.
    pinsel.GewaehltUeber = suche(Themes::Farben::ZeileGewaehltUeber, pinsel.Gewaehlt);
    pinsel.Ueber = suche(Themes::Farben::ZeileUeber);
    // Otherwise the line brush stays null and the rows draw no line.
    if (linien == Horizontal || linien == All)
        pinsel.Linie = grid_.LinienPinsel(true);

    for (const auto& zeile : zeilen_)
        ZeichneZeile(zeichnung, *zeile, pinsel);
    if (linien == Vertical || linien == All)
        ZeichneSpaltenlinien(zeichnung);
    ZeichneAktuelleZelle(zeichnung, pinsel.Gewaehlt);
}

void DataGridZeilenbereich::ZeichneZeile(Media::DrawingContext& zeichnung, const DataGridRow& zeile,
                                         const Pinsel& pinsel) const {
    const double breite = ActualWidth();
    // A row at 240 with the content scrolled by 200 is drawn at 40. Rows wholly above or below the
    // view are skipped, since a row with an open editor may be kept outside it.
    const double oben = karte_.Oben(zeile.Index()) - versatz_.Y, hoehe = karte_.Hoehe(zeile.Index());
    if (oben + hoehe <= 0 || oben >= ActualHeight())
        return;
    const Rect flaeche{0, oben, breite, hoehe};
    Fuelle(zeichnung, zeile.Index() % 2 && pinsel.Abwechselnd ? pinsel.Abwechselnd : pinsel.Zeile, flaeche);
    const bool ueber = zeile.IsPointerOver();
    // Where cells can be selected, only their areas are filled and the pointer does not highlight
    // the whole row.
    if (grid_.SelectionUnit() != DataGridSelectionUnit::FullRow)
        ZeichneZellen(zeichnung, zeile, ueber ? pinsel.GewaehltUeber : pinsel.Gewaehlt);
    else if (zeile.IsSelected())
        Fuelle(zeichnung, ueber ? pinsel.GewaehltUeber : pinsel.Gewaehlt, flaeche);
    else if (ueber)
        Fuelle(zeichnung, pinsel.Ueber, flaeche);
    // The line takes the last unit inside the row: for a top of 40 and a height of 24 it lies at
    // 63.
    Fuelle(zeichnung, pinsel.Linie, {0, oben + hoehe - 1, breite, 1});
}

/// The selected ones among the cells of a row.
void DataGridZeilenbereich::ZeichneZellen(Media::DrawingContext& zeichnung, const DataGridRow& zeile,
                                          const Ref<Brush>& pinsel) const {
    const double oben = karte_.Oben(zeile.Index()) - versatz_.Y + zeile.KopfHoehe();
    // Both ends of a range are exclusive: VonStelle 1 and BisStelle 3 cover places 1 and 2. Places
    // follow the display order and must be turned into column indexes before asking for position
    // or width.
    for (const DataGridCellRange& bereich : grid_.Zellen.Bereiche()) {
        if (zeile.Index() < bereich.VonZeile || zeile.Index() >= bereich.BisZeile)
            continue;
        for (int32_t stelle = bereich.VonStelle; stelle < bereich.BisStelle; stelle++) {
            const int32_t spalte = grid_.Anordnung.IndexBei(stelle);
            if (spalte < 0)
                break;
            // Cuts off the part left of the column's edge. With BildX 30, Kante 80 and width 100,
            // the fill runs from 80 to 130. A column wholly behind the edge gives a negative
            // width, which Fuelle skips.
            const double links = std::max(BildX(spalte), Kante(spalte));
            const double rechts = BildX(spalte) + grid_.Anordnung.SpaltenBreite(spalte);
            Fuelle(zeichnung, pinsel, {links, oben, rechts - links, zeile.ZellenHoehe()});
        }
    }
}

void DataGridZeilenbereich::ZeichneSpaltenlinien(Media::DrawingContext& zeichnung) const {
    const Ref<Brush> pinsel = grid_.LinienPinsel(false);
    for (int32_t i = 0; i < grid_.Columns().Count(); i++) {
        // The line is the last unit of its column: at 100 with width 80 it stands at 179. Columns
        // of width 0 have none.
        const double breite = grid_.Anordnung.SpaltenBreite(i), x = BildX(i) + breite - 1;
        if (breite > 0 && x >= Kante(i) && x < ActualWidth())
            Fuelle(zeichnung, pinsel, {x, 0, 1, ActualHeight()});
    }
}

/// A frame around the current cell, while the grid has the focus.
void DataGridZeilenbereich::ZeichneAktuelleZelle(Media::DrawingContext& zeichnung,
                                                 const Ref<Brush>& gewaehlt) const {
    static const Ref<Brush> rahmen = Neu<SolidColorBrush>(Media::Color{0xFF, 0x00, 0x78, 0xD7});
    const int32_t index = grid_.Auswahl.Aktuell();
    const DataGridColumn* aktuelle = grid_.AktuelleSpalte();
    const int32_t spalte = aktuelle ? grid_.Columns().IndexOf(aktuelle) : -1;
    const double breite = grid_.Anordnung.SpaltenBreite(spalte);
    // A width of 2 or less leaves no inside between two sides of thickness 1.
    if (index < 0 || index >= karte_.Anzahl() || spalte < 0 || breite <= 2 || !grid_.IsFocused())
        return;
    double oben = karte_.Oben(index) - versatz_.Y, hoehe = karte_.Hoehe(index);
    // With a row element at hand, the frame spans only the cells, below the row's header part.
    // Without one, the full height from karte_ has to do.
    if (const DataGridRow* zeile = ZeileMit(index)) {
        oben += zeile->KopfHoehe();
        hoehe = zeile->ZellenHoehe();
    }
    const double links = BildX(spalte);
    // The frame is not cut like the fills: a cell that begins left of its edge gets none at all.
    if (links < Kante(spalte) || oben + hoehe <= 0 || oben >= ActualHeight())
        return;

    Ref<Brush> pinsel = TryFindResource(Theme::FokusAussen).value_or(rahmen);
    const bool aufAuswahl = grid_.Zellen.IstZelleGewaehlt(index, *aktuelle) &&
                            SindGleich(gewaehlt, TryFindResource(Themes::Farben::Akzent).value_or(nullptr));
    if (aufAuswahl) // the frame would not be seen
        pinsel = TryFindResource(Themes::Farben::ZeileGewaehltText).value_or(pinsel);
    const double gewuenscht = TryFindResource(Theme::FokusDicke).value_or(1);
    // Infinite or NaN values must be sorted out before the limits apply. A wish of 5 becomes 2.
    double dicke = std::isfinite(gewuenscht) ? Begrenze(gewuenscht, 1.0, 2.0) : 1;
    // Two sides of 2 would fill a cell 4 wide completely, so the frame then goes back to 1.
    if (breite <= 2 * dicke || hoehe <= 2 * dicke)
        dicke = 1;
    Fuelle(zeichnung, pinsel, {links, oben, breite, dicke});
    Fuelle(zeichnung, pinsel, {links, oben + hoehe - dicke, breite, dicke});
    // The sides run only between top and bottom, so corners are not painted twice, which would
    // show with a translucent brush. For height 24 and thickness 2 they are 20 high.
    Fuelle(zeichnung, pinsel, {links, oben + dicke, dicke, hoehe - 2 * dicke});
    Fuelle(zeichnung, pinsel, {links + breite - dicke, oben + dicke, dicke, hoehe - 2 * dicke});
}

} // namespace Tervan::UI::Controls
