/*
 * Lays children out in a grid of columns and rows. Measuring asks the children for their sizes,
 * gives each a cell through Tabellenplaetze and works out the track lengths from the styles and
 * the wishes. Arranging keeps those cells, works the lengths out again for the final size and
 * turns them into rectangles. It also stores the lengths, from which OnRender draws the lines. So
 * the cells and the numbers of tracks are as old as the last measure, and the drawn lines as old
 * as the last arrange.
 */
#include "ui/layout/TableLayoutPanel.h"

#include "basis/fehler/Meldung.h"
#include "ui/layout/AnchorPanel.h"
#include "ui/layout/Tabellenplaetze.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

#include <numeric>

namespace Tervan::UI::Layout {

// The default is also the smallest value allowed: -1, for anywhere, with the positions, and 1 with
// the spans. These values sit on the child, but it is the parent table that has to measure again
// when they change.
#define ANGEHAENGT(Name, vorgabe)                                                                            \
    TERVAN_DEFINIERE(                                                                                        \
        TableLayoutPanel, Name##Property, .DefaultValue = vorgabe,                                           \
        .Changed = &Panel::ElternNeuMessen<TableLayoutPanel>,                                                \
        .Validate = [](int32_t wert) { return wert >= vorgabe && wert <= 10'000; }, .Attached = true)
ANGEHAENGT(Column, -1);
ANGEHAENGT(Row, -1);
ANGEHAENGT(ColumnSpan, 1);
ANGEHAENGT(RowSpan, 1);

#define ANZAHL(Name)                                                                                         \
    TERVAN_DEFINIERE(                                                                                        \
        TableLayoutPanel, Name##Property, .Changed = &TableLayoutPanel::InvalidateMeasure,                   \
        .Validate = [](int32_t wert) { return wert >= 0 && wert <= 10'000; })
ANZAHL(ColumnCount);
ANZAHL(RowCount);
TERVAN_DEFINIERE(TableLayoutPanel, GrowStyleProperty, .DefaultValue = TableLayoutPanelGrowStyle::AddRows,
                 .Changed = &TableLayoutPanel::InvalidateMeasure,
                 .Validate = IstMitglied<TableLayoutPanelGrowStyle>);
// The lines take up room between the tracks and are drawn as well, so both the sizes and the
// picture are out of date. The brush below changes the picture only.
TERVAN_DEFINIERE(
    TableLayoutPanel, CellBorderStyleProperty,
    .Changed =
        [](TableLayoutPanel& panel) {
            panel.InvalidateMeasure();
            panel.InvalidateVisual();
        },
    .Validate = IstMitglied<TableLayoutPanelCellBorderStyle>);
TERVAN_DEFINIERE(TableLayoutPanel, CellBorderBrushProperty, .Changed = &TableLayoutPanel::InvalidateVisual);

// Places ------------------------------------------------------------------------------------

bool TableLayoutPanel::IstFest() const {
    // FixedSize alone is not enough: a count of 0 leaves that direction open, so there is no
    // number of cells to hold on to.
    return GrowStyle() == TableLayoutPanelGrowStyle::FixedSize && ColumnCount() > 0 && RowCount() > 0;
}

// Refuses a child once the spans of all children need more cells than the table has: in a table of
// 2 by 2, a fifth child of one cell makes 5 and throws. Only cells are counted, not where they
// lie, so a child can pass here and still find no place in Platziere.
void TableLayoutPanel::PruefeNeuesKind(UIElement* kind) {
    if (!IstFest())
        return;
    if (!kind)
        throw ArgumentNullException(u"e");
    // In 64 bits, because 22 children of 10,000 by 10,000 cells would already exceed 32.
    auto zellen = [](const UIElement& e) { return int64_t(GetColumnSpan(e)) * GetRowSpan(e); };
    int64_t noetig = zellen(*kind);
    for (UIElement& vorhandenes : Kinder<UIElement>())
        noetig += zellen(vorhandenes);
    if (int64_t(ColumnCount()) * RowCount() < noetig)
        throw ArgumentException(Verbinde(u"Das TableLayoutPanel ist voll (", ColumnCount(), u" × ",
                                         RowCount(), u" Zellen, GrowStyle FixedSize)."),
                                u"kind");
}

/// First those that say where they stand, then the others around them.
void TableLayoutPanel::Platziere(const Kinderfolge<UIElement>& kinder) {
    zellen_.clear();
    zeilen_ = RowCount();
    // With neither count given, the table is a single column that grows downwards. With rows only,
    // spalten_ stays 0 here and the columns become the lines that are filled.
    spalten_ = ColumnCount() == 0 && zeilen_ == 0 ? 1 : ColumnCount();
    const bool zeilenweise = spalten_ > 0;
    // A fixed table has a column count, so its lines are rows and zeilen_ is their number.
    // Otherwise the search has no last line.
    Tabellenplaetze plaetze(zeilenweise ? spalten_ : zeilen_,
                            IstFest() ? std::optional(zeilen_) : std::nullopt);

    // Turns columns and rows into places and lines. Column 2, row 0 with spans 3 and 1 becomes {2,
    // 0, 3, 1} when filling by rows and {0, 2, 1, 3} when filling by columns.
    auto block = [&](const UIElement& kind) {
        const int32_t spalte = GetColumn(kind), zeile = GetRow(kind);
        const int32_t breite = GetColumnSpan(kind), hoehe = GetRowSpan(kind);
        return zeilenweise ? Tabellenplaetze::Block{spalte, zeile, breite, hoehe}
                           : Tabellenplaetze::Block{zeile, spalte, hoehe, breite};
    };
    // Notes the cell and widens the table to hold the whole span: column 3 with span 2 makes 5
    // columns, even if ColumnCount is 2. The length of a line in plaetze stays as it was.
    auto merke = [&](const UIElement& kind, TableLayoutPanelCellPosition& zelle, int64_t spalte,
                     int64_t zeile) {
        zelle = {int32_t(spalte), int32_t(zeile)};
        spalten_ = std::max(spalten_, size_t(spalte + GetColumnSpan(kind)));
        zeilen_ = std::max(zeilen_, size_t(zeile + GetRowSpan(kind)));
    };
    // Each child gets an entry, placed or not, because Zelle looks cells up by the child's index.
    // Visibility is not asked, so a collapsed child holds its cell too.
    for (UIElement& kind : kinder) {
        auto& zelle = zellen_.emplace_back();
        if (GetColumn(kind) < 0 || GetRow(kind) < 0)
            continue;
        const auto b = block(kind);
        plaetze.Belege({b.Entlang, b.Linie}, b);
        merke(kind, zelle, GetColumn(kind), GetRow(kind));
    }
    size_t i = 0;
    for (UIElement& kind : kinder) {
        auto& zelle = zellen_[i++];
        // Set by the first pass. A child that names only a column or only a row still has -1 here
        // and brings its wish to the search.
        if (zelle.Column >= 0)
            continue;
        // Without a place the entry stays at -1; such a child adds nothing to the track lengths
        // and is arranged with an empty rectangle.
        if (const auto stelle = plaetze.Platziere(block(kind)))
            zeilenweise ? merke(kind, zelle, stelle->Entlang, stelle->Linie)
                        : merke(kind, zelle, stelle->Linie, stelle->Entlang);
    }
}

// Sizes -------------------------------------------------------------------------------------

namespace {

/// The columns or the rows, as they get their lengths.
struct Spuren {
    // The defaults are what a track without a style gets: as long as its content.
    struct Angabe {
        SizeType Art = SizeType::AutoSize;
        double Groesse = 0;
    };
    std::vector<Angabe> Angaben;
    std::vector<double> Laengen;

    explicit Spuren(size_t anzahl) : Angaben(anzahl), Laengen(anzahl) {}

    // An absolute track has its length from here on; none of the later steps changes it.
    void Setze(size_t spur, Angabe angabe) {
        Angaben[spur] = angabe;
        if (angabe.Art == SizeType::Absolute)
            Laengen[spur] = angabe.Groesse;
    }
    // For children within one track. A percent track listens to its content only when the room is
    // endless, as otherwise it gets a share of what the others leave.
    void Fasse(size_t spur, double wunsch, bool offen) {
        const SizeType art = Angaben[spur].Art;
        if (art == SizeType::AutoSize || (art == SizeType::Percent && offen))
            Laengen[spur] = std::max(Laengen[spur], wunsch);
    }
    /// What several tracks lack for a child, the last automatic one gets.
    void Fasse(size_t anfang, size_t ende, double wunsch) {
        // The end is written as one past the last element because ende may equal the size, which
        // must not be used as an index. ende has to be greater than anfang.
        const double fehlt = wunsch - std::accumulate(&Laengen[anfang], &Laengen[ende - 1] + 1, 0.0);
        if (fehlt <= 0)
            return;
        // Two tracks, automatic with 30 and absolute with 50, lack 20 for a child of 100, so the
        // automatic one becomes 50. If none of the tracks is automatic, nothing grows and the
        // child has to do with less.
        for (size_t i = ende; i-- > anfang;)
            if (Angaben[i].Art == SizeType::AutoSize) {
                Laengen[i] = Endliche(Laengen[i] + fehlt);
                return;
            }
    }
    /// Without an end to the room, tracks keep their proportions, and none is smaller than its content.
    void Verteile(double verfuegbar, bool offen) {
        // With room for 300, of which other tracks take 100, percentages 25 and 75 get 50 and 150.
        // They are divided by their sum, so they need not add up to 100. In endless room with
        // contents of 50 and 60, the factors are 2 and 0.8; the larger one counts and gives 50 and
        // 150.
        double prozente = 0, andere = 0, faktor = 0;
        for (size_t i = 0; i < Angaben.size(); i++)
            if (Angaben[i].Art != SizeType::Percent)
                andere += Laengen[i];
            else if (Angaben[i].Groesse > 0) {
                prozente = Endliche(prozente + Angaben[i].Groesse);
                faktor = std::max(faktor, Laengen[i] / Angaben[i].Groesse);
            }
        // Guards the division below. Percent tracks that are all 0 keep the length they have.
        if (prozente <= 0)
            return;
        for (size_t i = 0; i < Angaben.size(); i++)
            if (Angaben[i].Art == SizeType::Percent)
                Laengen[i] = offen ? Endliche(faktor * Angaben[i].Groesse)
                                   : std::max(0.0, verfuegbar - andere) * (Angaben[i].Groesse / prozente);
    }
};

/// A child along one axis.
struct Ausschnitt {
    // An Anfang below 0 stands for a child without a cell, which is passed over.
    int32_t Anfang, Anzahl;
    double Wunsch;
};

// The order matters: children in a single track come first, so that those across several ask only
// for what is still lacking, and percent tracks come last because they share what the others
// leave.
template <typename F>
std::vector<double> Verteile(Spuren spuren, double verfuegbar, const Kinderfolge<UIElement>& kinder,
                             F&& ausschnitt) {
    const bool offen = !std::isfinite(verfuegbar);
    // Calls nimm with the tracks of each placed child. The index counts children without a cell
    // too, to stay in step with zellen_. The end is cut to the tracks there are, since spans are
    // read now while the number of tracks is from the last measure.
    auto jedes = [&](auto&& nimm) {
        size_t i = 0;
        for (UIElement& kind : kinder)
            if (const Ausschnitt a = ausschnitt(kind, i++); a.Anfang >= 0)
                nimm(a, std::min(spuren.Laengen.size(), size_t(a.Anfang) + a.Anzahl));
    };
    jedes([&](const Ausschnitt& a, size_t ende) {
        if (ende == size_t(a.Anfang) + 1)
            spuren.Fasse(a.Anfang, a.Wunsch, offen);
    });
    jedes([&](const Ausschnitt& a, size_t ende) {
        if (ende > size_t(a.Anfang) + 1)
            spuren.Fasse(a.Anfang, ende, a.Wunsch);
    });
    spuren.Verteile(verfuegbar, offen);
    return std::move(spuren.Laengen);
}

double Summe(const std::vector<double>& laengen) {
    return Endliche(std::accumulate(laengen.begin(), laengen.end(), 0.0));
}

} // namespace

// Serves measuring and arranging alike, so both follow the same rules. Styles beyond the last
// column are ignored. The lines, one more than there are columns, come off the room first: three
// columns with lines of 1 lose 4. Endless room stays endless after that.
std::vector<double> TableLayoutPanel::Breiten(const Kinderfolge<UIElement>& kinder, double verfuegbar) const {
    Spuren spuren(spalten_);
    for (size_t i = 0; i < std::min(spalten_, ColumnStyles.Count()); i++)
        spuren.Setze(i, {ColumnStyles[i].SizeType(), ColumnStyles[i].Width()});
    return Verteile(std::move(spuren), verfuegbar - double(spalten_ + 1) * Linie(), kinder,
                    [&](const UIElement& kind, size_t i) -> Ausschnitt {
                        return {Zelle(i).Column, GetColumnSpan(kind), kind.DesiredSize().Width};
                    });
}

std::vector<double> TableLayoutPanel::Hoehen(const Kinderfolge<UIElement>& kinder, double verfuegbar) const {
    Spuren spuren(zeilen_);
    for (size_t i = 0; i < std::min(zeilen_, RowStyles.Count()); i++)
        spuren.Setze(i, {RowStyles[i].SizeType(), RowStyles[i].Height()});
    return Verteile(std::move(spuren), verfuegbar - double(zeilen_ + 1) * Linie(), kinder,
                    [&](const UIElement& kind, size_t i) -> Ausschnitt {
                        return {Zelle(i).Row, GetRowSpan(kind), kind.DesiredSize().Height};
                    });
}

// Children are asked for their size without limits, whatever cell they get. Platziere must run
// before the lengths are worked out, as it sets the number of tracks. In limited room percent
// tracks already take up the rest here, so a table that has them tends to wish for all of it.
Size TableLayoutPanel::MeasureOverride(Size verfuegbar) {
    const auto kinder = Kinder<UIElement>();
    for (UIElement& kind : kinder)
        kind.Measure({Unendlich, Unendlich});
    Platziere(kinder);
    return {Endliche(double(spalten_ + 1) * Linie() + Summe(Breiten(kinder, verfuegbar.Width))),
            Endliche(double(zeilen_ + 1) * Linie() + Summe(Hoehen(kinder, verfuegbar.Height)))};
}

namespace {

/// Where tracks begin; one more than there are.
std::vector<double> Anfaenge(const std::vector<double>& laengen, double linie) {
    // Lengths 20 and 30 with lines of 1 begin at 1 and 22, and the extra entry is 53. The length
    // of a span is the difference of two entries less one line: 53 - 22 - 1 = 30 for the second
    // track, 53 - 1 - 1 = 51 for both with the line between them.
    std::vector<double> anfaenge{linie};
    for (const double laenge : laengen)
        anfaenge.push_back(Endliche(anfaenge.back() + laenge + linie));
    return anfaenge;
}

/// The side of a cell that a child keeps to.
struct Bindung {
    // Nah is the left or upper side, Fern the one opposite. Held at both, the child fills the
    // cell; held at neither, it is centred. A child of 40 in a cell of 100 moves by 60 if only
    // Fern holds it, and by 30 if nothing does. A child larger than the cell is cut to it.
    bool Nah, Fern;
    void Lege(double& stelle, double& laenge, double wunsch) const {
        if (Nah && Fern)
            return;
        const double groesse = std::min(wunsch, laenge);
        if (!Nah)
            stelle += (laenge - groesse) * (Fern ? 1 : 0.5);
        laenge = groesse;
    }
};

Rect InDerZelle(const UIElement& kind, Rect zelle) {
    const DockStyle dock = AnchorPanel::GetDock(kind);
    const AnchorStyles anker = AnchorPanel::GetAnchor(kind);
    // Any Dock other than None overrides the anchors. A side is held unless the child is docked to
    // the opposite one: Left holds left, top and bottom, so the child keeps its width and takes
    // the full height, while Fill holds all four.
    auto gebunden = [&](AnchorStyles seite, DockStyle gegenueber) {
        return dock == DockStyle::None ? Hat(anker, seite) : dock != gegenueber;
    };
    const Bindung waagrecht{gebunden(AnchorStyles::Left, DockStyle::Right),
                            gebunden(AnchorStyles::Right, DockStyle::Left)};
    const Bindung senkrecht{gebunden(AnchorStyles::Top, DockStyle::Bottom),
                            gebunden(AnchorStyles::Bottom, DockStyle::Top)};
    waagrecht.Lege(zelle.X, zelle.Width, kind.DesiredSize().Width);
    senkrecht.Lege(zelle.Y, zelle.Height, kind.DesiredSize().Height);
    return zelle;
}

} // namespace

Size TableLayoutPanel::ArrangeOverride(Size endgueltig) {
    const auto kinder = Kinder<UIElement>();
    const double linie = Linie();
    breiten_ = Breiten(kinder, endgueltig.Width);
    hoehen_ = Hoehen(kinder, endgueltig.Height);
    const auto x = Anfaenge(breiten_, linie), y = Anfaenge(hoehen_, linie);
    std::vector<Rect> plaetze; // of all, before one of them has the table measured again
    for (UIElement& kind : kinder) {
        // The number of rectangles so far is the index of the child, so each pass must add exactly
        // one, even for a child without a cell.
        const auto [spalte, zeile] = Zelle(plaetze.size());
        if (spalte < 0) {
            plaetze.emplace_back();
            continue;
        }
        // The span may have grown since the measure. Cut to the number of tracks, it indexes at
        // most the extra last entry of x.
        const size_t rechts = std::min(spalten_, size_t(spalte) + GetColumnSpan(kind));
        const size_t unten = std::min(zeilen_, size_t(zeile) + GetRowSpan(kind));
        plaetze.push_back(InDerZelle(kind, {x[spalte], y[zeile], std::max(0.0, x[rechts] - x[spalte] - linie),
                                            std::max(0.0, y[unten] - y[zeile] - linie)}));
    }
    auto platz = plaetze.begin();
    for (UIElement& kind : kinder)
        kind.Arrange(*platz++);
    return endgueltig;
}

// Lines -------------------------------------------------------------------------------------

void TableLayoutPanel::OnRender(Media::DrawingContext& dc) {
    Panel::OnRender(dc);
    // Before the first arrange there are no lengths to draw from.
    if (CellBorderStyle() != TableLayoutPanelCellBorderStyle::Single || (breiten_.empty() && hoehen_.empty()))
        return;
    static const Ref<Media::Brush> grau = Neu<Media::SolidColorBrush>(Media::Color{255, 128, 128, 128});
    // The panel's own brush goes first, then the one from the theme, then a grey that all tables
    // share.
    const Ref<Media::Brush> pinsel = CellBorderBrush() ? Ref<Media::Brush>(CellBorderBrush())
                                                       : TryFindResource(Gitterlinie).value_or(grau);
    // The 1 must match what Linie() returns for Single, or the lines would not meet the gaps left
    // by arranging. Tracks beginning at 1 and 22 with the end at 53 get lines at 0, 21 and 52,
    // each across the whole table, spanned cells included.
    const auto x = Anfaenge(breiten_, 1), y = Anfaenge(hoehen_, 1);
    for (const double links : x)
        dc.DrawRectangle(pinsel, nullptr, {links - 1, 0, 1, y.back()});
    for (const double oben : y)
        dc.DrawRectangle(pinsel, nullptr, {0, oben - 1, x.back(), 1});
}

} // namespace Tervan::UI::Layout
