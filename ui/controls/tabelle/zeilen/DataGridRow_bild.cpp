#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/DrawingContext.h"

// What lies behind the cells. Each row draws its own band, so that the pointer and the selection redraw only
// the rows that they touch.

namespace Tervan::UI::Controls {

using Media::Brush;
using Media::SolidColorBrush;

const DataGridZeilenbereich::Pinselsatz& DataGridZeilenbereich::Pinsel() const {
    static const Ref<Brush> gewaehlt = Neu<SolidColorBrush>(Media::Color{0xFF, 0xCC, 0xE4, 0xF7});
    static const Ref<Brush> rahmen = Neu<SolidColorBrush>(Media::Color{0xFF, 0x00, 0x78, 0xD7});
    if (pinsel_)
        return *pinsel_;
    auto suche = [&](const auto& schluessel, const Ref<Brush>& sonst = nullptr) {
        const auto pinsel = TryFindResource(schluessel);
        return pinsel && *pinsel ? *pinsel : sonst;
    };
    using enum DataGridGridLinesVisibility;
    const auto linien = grid_.GridLinesVisibility();
    Pinselsatz& p = pinsel_.emplace();
    p.Zeile = grid_.RowBackground();
    p.Abwechselnd = grid_.AlternatingRowBackground();
    if (!p.Abwechselnd)
        p.Abwechselnd = suche(Themes::Tabelle::ZeileAbwechselnd, p.Zeile);
    p.Gewaehlt = suche(Themes::Farben::ZeileGewaehlt, gewaehlt);
    p.GewaehltUeber = suche(Themes::Farben::ZeileGewaehltUeber, p.Gewaehlt);
    p.Ueber = suche(Themes::Farben::ZeileUeber);
    if (linien == Horizontal || linien == All)
        p.Linie = grid_.LinienPinsel(true);
    if (linien == Vertical || linien == All)
        p.Spaltenlinie = grid_.LinienPinsel(false);

    p.Rahmen = p.RahmenAufAuswahl = suche(Theme::FokusAussen, rahmen);
    auto *a = Als<SolidColorBrush>(p.Gewaehlt), *b = Als<SolidColorBrush>(suche(Themes::Farben::Akzent));
    if (a && b && a->Color() == b->Color()) // the frame would not be seen
        p.RahmenAufAuswahl = suche(Themes::Farben::ZeileGewaehltText, p.Rahmen);
    const double dicke = TryFindResource(Theme::FokusDicke).value_or(1);
    p.Rahmendicke = std::isfinite(dicke) ? Begrenze(dicke, 1.0, 2.0) : 1;
    return p;
}

namespace {

void Fuelle(Media::DrawingContext& zeichnung, const Ref<Brush>& pinsel, const Rect& flaeche) {
    if (pinsel && flaeche.Width > 0 && flaeche.Height > 0)
        zeichnung.DrawRectangle(pinsel, nullptr, flaeche);
}

} // namespace

void DataGridRow::OnRender(Media::DrawingContext& zeichnung) {
    if (index_ < 0)
        return;
    const auto& pinsel = grid_.Flaeche().Pinsel();
    const double breite = Lage().Width, hoehe = Lage().Height;
    const Rect ganze{0, kopfHoehe_, breite, hoehe - kopfHoehe_};
    // What is selected stands out from every second row, too, which a dark theme gives the same grey.
    Fuelle(zeichnung, AlternationIndex() || IsSelected() ? pinsel.Abwechselnd : pinsel.Zeile, ganze);
    const Ref<Brush>& gewaehlt = IsPointerOver() ? pinsel.GewaehltUeber : pinsel.Gewaehlt;
    if (grid_.SelectionUnit() != DataGridSelectionUnit::FullRow)
        ZeichneZellen(zeichnung, gewaehlt);
    else if (IsSelected())
        Fuelle(zeichnung, gewaehlt, ganze);
    else if (IsPointerOver())
        Fuelle(zeichnung, pinsel.Ueber, ganze);
    Fuelle(zeichnung, pinsel.Linie, {0, hoehe - 1, breite, 1});
    if (pinsel.Spaltenlinie)
        for (int32_t i = 0; i < grid_.Columns().Count(); i++)
            if (const auto streifen = SichtbarerStreifen(i); streifen.Width > 0)
                Fuelle(zeichnung, pinsel.Spaltenlinie, {streifen.Right() - 1, kopfHoehe_, 1, zellenHoehe_});
    ZeichneAktuelleZelle(zeichnung);
}

/// What can be seen of a column's cell beside the frozen ones.
Rect DataGridRow::SichtbarerStreifen(int32_t spalte) const {
    const Spaltenanordnung& anordnung = grid_.Anordnung;
    const double versatz = grid_.Flaeche().Offset().X;
    const bool fest = anordnung.IstEingefroren(spalte);
    const double links = anordnung.SpaltenLage(spalte) + (fest ? versatz : 0);
    const double rechts = links + anordnung.SpaltenBreite(spalte);
    const double kante = fest ? links : std::max(links, versatz + anordnung.FrostBreite());
    return {kante, kopfHoehe_, std::max(0.0, rechts - kante), zellenHoehe_};
}

/// The selected ones.
void DataGridRow::ZeichneZellen(Media::DrawingContext& zeichnung, const Ref<Brush>& pinsel) const {
    for (const DataGridCellRange& bereich : grid_.Zellen.Bereiche())
        if (index_ >= bereich.VonZeile && index_ < bereich.BisZeile)
            for (int32_t stelle = bereich.VonStelle; stelle < bereich.BisStelle; stelle++)
                if (const int32_t spalte = grid_.Anordnung.IndexBei(stelle); spalte >= 0) {
                    if (!AlternationIndex())
                        Fuelle(zeichnung, grid_.Flaeche().Pinsel().Abwechselnd, SichtbarerStreifen(spalte));
                    Fuelle(zeichnung, pinsel, SichtbarerStreifen(spalte));
                }
}

/// A frame, while the grid has the focus.
void DataGridRow::ZeichneAktuelleZelle(Media::DrawingContext& zeichnung) const {
    const DataGridColumn* aktuelle = grid_.AktuelleSpalte();
    if (!aktuelle || index_ != grid_.Auswahl.Aktuell() || !grid_.IsFocused() || !zeigtZellen_)
        return;
    const int32_t spalte = grid_.Columns().IndexOf(aktuelle);
    const Rect zelle = SichtbarerStreifen(spalte);
    if (zelle.Width <= 2 || zelle.Width < grid_.Anordnung.SpaltenBreite(spalte))
        return;
    const auto& p = grid_.Flaeche().Pinsel();
    const auto& pinsel = grid_.Zellen.IstZelleGewaehlt(index_, *aktuelle) ? p.RahmenAufAuswahl : p.Rahmen;
    const double d = std::min(zelle.Width, zelle.Height) > 2 * p.Rahmendicke ? p.Rahmendicke : 1;
    const auto [x, y, breite, hoehe] = zelle;
    Fuelle(zeichnung, pinsel, {x, y, breite, d});
    Fuelle(zeichnung, pinsel, {x, y + hoehe - d, breite, d});
    Fuelle(zeichnung, pinsel, {x, y + d, d, hoehe - 2 * d});
    Fuelle(zeichnung, pinsel, {x + breite - d, y + d, d, hoehe - 2 * d});
}

/// Column lines go on below the last row.
void DataGridZeilenbereich::OnRender(Media::DrawingContext& zeichnung) {
    const double oben = Gesamthoehe() - versatz_.Y;
    if (Pinsel().Spaltenlinie && oben < Lage().Height)
        for (int32_t i = 0; i < grid_.Columns().Count(); i++) {
            const double breite = grid_.Anordnung.SpaltenBreite(i), x = BildX(i) + breite - 1;
            if (breite > 0 && x >= Kante(i) && x < Lage().Width)
                Fuelle(zeichnung, Pinsel().Spaltenlinie, {x, oben, 1, Lage().Height - oben});
        }
}

} // namespace Tervan::UI::Controls
