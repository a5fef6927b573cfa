/*
 * Paints small pages and compares them with expected pictures, findings and glyph runs. All but
 * one measure 8 by 4 points and are rasterised at one pixel per point, so a picture can be written
 * as four rows of eight letters. Scenes count y from below while rows count from above, which is
 * why a shape at y 0 shows in the last row.
 */
#include "ui/media/seiten/SeitenZeichner.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/szenen/AufzeichnendeZeichenflaeche.h"
#include "ui/media/Pen.h"
#include "ui/media/raster/Rasterisierer.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

using namespace Global::Szenen;
using Global::Grafik::Farbraum;
using Global::Grafik::Verlauf;

Zahlen Farbe(double r, double g, double b) {
    return std::make_shared<const std::vector<double>>(std::vector{r, g, b});
}
Geteilt<Bytes> AlsDatei(std::string_view text) {
    return std::make_shared<const Bytes>(std::vector<uint8_t>(text.begin(), text.end()));
}

/// A page of 8 by 4 points as rows of letters, by colour; nothing is ".".
std::vector<std::string> Bild(const GezeichneteSeite& seite) {
    auto flaeche = Neu<Raster::PixelFlaeche>(8, 4);
    Raster::Rasterisierer().Zeichne(*seite.Zeichnung, *flaeche, 1, flaeche->Gesamt());
    std::vector<std::string> zeilen;
    for (int y = 0; y < 4; y++) {
        std::string& zeile = zeilen.emplace_back();
        for (uint32_t pixel : std::span(flaeche->Zeile(y), 8)) {
            const int r = pixel >> 16 & 255, g = pixel >> 8 & 255, b = pixel & 255;
            // Less than half opaque counts as nothing. A colour that is dark in all three channels
            // gives "x", which no expected picture contains.
            zeile += pixel >> 24 < 128 ? '.' : r > 200 ? 'r' : g > 200 ? 'g' : b > 200 ? 'b' : 'x';
        }
    }
    return zeilen;
}

using Zeichne = void (*)(AufzeichnendeZeichenflaeche&);

// Each case paints a page and must match its picture without findings. In the second, x 2 with
// width -1 covers 1 to 2, and y 4 with height -2 covers 2 to 4 from below, the two upper rows.
TEST(SeitenZeichner, LegtSeitenAufDenSchirm) {
    struct {
        const char* Was;
        Zeichne Tue;
        std::vector<std::string> Bild;
    } faelle[] = {
        {"a corner, seen from below",
         [](auto& f) { f.Szene()->Fuege(u"Hervorhebung", 0.0, 0.0, 2.0, 1.0, Farbe(1, 0, 0)); },
         {"........", "........", "........", "rr......"}},
        {"negative extents lead back",
         [](auto& f) { f.Szene()->Fuege(u"Hervorhebung", 2.0, 4.0, -1.0, -2.0, Farbe(1, 0, 0)); },
         {".r......", ".r......", "........", "........"}},
        {"matrix, clip and even-odd",
         [](auto& f) {
             // The matrix doubles x for clip and path alike: the clip reaches from 0 to 8 and
             // leaves out the lowest row.
             f.SetFillColor(Farbe(0, 1, 0)).ConcatMatrix(2, 0, 0, 1, 0, 0).ClipRectangle(0, 1, 4, 3);
             f.MoveTo(0, 0).LineTo(4, 0).LineTo(4, 4).LineTo(0, 4).ClosePath();
             // This inner figure lies on 2 to 4 after doubling; even-odd makes it a hole.
             f.MoveTo(1, 2).LineTo(2, 2).LineTo(2, 4).LineTo(1, 4).ClosePath().FillPathEvenOdd();
         },
         {"gg..gggg", "gg..gggg", "gggggggg", "........"}},
        {"a figure goes on where the last was closed",
         [](auto& f) {
             // Closing leaves the point at (0, 0), so the lines that follow enclose three columns
             // without a MoveTo of their own.
             f.SetFillColor(Farbe(0, 0, 1))
                 .MoveTo(0, 0)
                 .ClosePath()
                 .LineTo(3, 0)
                 .LineTo(3, 4)
                 .LineTo(0, 4)
                 .FillPath();
         },
         {"bbb.....", "bbb.....", "bbb.....", "bbb....."}},
        {"dashes count in points, whatever the width",
         [](auto& f) {
             // Of width 2 around y 3, the line covers the two upper rows. Pens count dashes in
             // widths, so 2 and 1 have to reach the pen as 1 and 0.5.
             f.SetLineWidth(2)
                 .SetStrokeColor(Farbe(1, 0, 0))
                 .SetDashPattern(std::make_shared<const std::vector<double>>(std::vector{2.0, 1.0}), 0);
             f.MoveTo(0, 3).LineTo(8, 3).StrokePath();
         },
         {"rr.rr.rr", "rr.rr.rr", "........", "........"}},
        {"a gradient in the clip",
         [](auto& f) {
             const auto& rgb = Farbraum::DeviceRGB();
             // Clipped before the matrix applies, columns 1 to 6 stay. The axis then spans 0 to 8,
             // and the two stops at 0.5 make a sharp change at x 4.
             f.ClipRectangle(1, 0, 6, 4).ConcatMatrix(8, 0, 0, 8, 0, 0);
             f.FillWithShading(
                 Verlauf::Achse(0, 0, 1, 0, rgb, {{0.5, {1, 0, 0}}, {0.5, {0, 0, 1}}}, true, true));
         },
         {".rrrbbb.", ".rrrbbb.", ".rrrbbb.", ".rrrbbb."}},
        {"a radius shrinks, and nothing goes on beyond it",
         [](auto& f) {
             const auto& rgb = Farbraum::DeviceRGB();
             // The second radius is 0, so the brush is built around the first circle. The centre
             // of the corner pixel is 2.12 from (2, 2), beyond 1.7; its neighbour's is 1.58.
             f.FillWithShading(
                 Verlauf::Kreis(2, 2, 1.7, 2, 2, 0, rgb, {{0, {1, 0, 0}}, {1, {1, 0, 0}}}, false, true));
         },
         {".rr.....", "rrrr....", "rrrr....", ".rr....."}},
        {"an SVG stands on the page that it is drawn on",
         [](auto& f) {
             // The picture of 4 by 4 is pressed into 4 by 2, so its red upper half is one row
             // high.
             f.Szene()->Fuege(
                 u"DrawSvg",
                 AlsDatei("<svg width='4' height='4'><rect width='4' height='2' fill='red'/></svg>"), 4.0,
                 0.0, 4.0, 2.0);
         },
         {"........", "........", "....rrrr", "........"}},
    };
    for (auto& f : faelle) {
        AufzeichnendeZeichenflaeche flaeche(PageSize{8, 4});
        f.Tue(flaeche);
        const auto seite = SeitenZeichner::Zeichne(*flaeche.Szene());
        EXPECT_EQ(Bild(seite), f.Bild) << f.Was;
        EXPECT_TRUE(seite.Funde.empty()) << f.Was;
    }
}

TEST(SeitenZeichner, ZeigtDenRestUndNenntWasFehlt) {
    AufzeichnendeZeichenflaeche flaeche(PageSize{8, 4});
    flaeche.DrawImage(*AlsDatei("nichts"), ImagePlacement::Frame(0, 0, 8, 4));
    flaeche.SetStrokeColor(Farbe(1, 0, 0));
    // The frame's outline runs through the centres of the outer pixels, so a width of 1 fills just
    // that ring.
    flaeche.Szene()->Fuege(u"DrawSvgInFrame", AlsDatei("<svg"), 0.5, 0.5, 7.0, 3.0);
    flaeche.Szene()->Fuege(u"DrawSvg", AlsDatei("<svg width='1' height='1'><image/></svg>"), 0.0, 0.0, 1.0,
                           1.0);
    const auto seite = SeitenZeichner::Zeichne(*flaeche.Szene());
    EXPECT_EQ(Bild(seite), (std::vector<std::string>{"rrrrrrrr", "r......r", "r......r", "rrrrrrrr"}));
    EXPECT_EQ(seite.Funde, (Funde{{u"Bild nicht lesbar, ausgelassen: InvalidDataException", 1},
                                  {u"SVG-Grafik nicht lesbar, nur ihr Rahmen gezeigt", 1},
                                  {u"SVG: SVG_IMAGE_SKIPPED", 1}}));
}

TEST(SeitenZeichner, KacheltUndMaskiert) {
    auto rechteck = [](double x, double y, double w, double h, AnzeigeFarbe farbe) {
        AnzeigeElement e{.Inhalt = AnzeigeForm{{AnzeigeFormArt::Rechteck, {x, y, w, h}}, true}};
        e.Stil.Fuellung = farbe;
        return e;
    };
    Anzeigeliste liste{8, 4};
    AnzeigeElement gemustert = rechteck(1, 0, 7, 3, {});
    AnzeigeMuster muster{{rechteck(0, 0, 1, 1, {255, 0, 0})}, 0, 0, 2, 2};
    gemustert.Stil.FuellMuster = std::make_shared<const AnzeigeMuster>(muster);
    liste.Elemente = {gemustert};
    // Cells begin at x 0, 2, 4, 6 and y 0, 2. The squares at x 0 are cut off, as the shape begins
    // at 1.
    EXPECT_EQ(Bild(SeitenZeichner::Zeichne(liste)),
              (std::vector<std::string>{"........", "..r.r.r.", "........", "..r.r.r."}));

    // No seams where cells meet within a pixel.
    liste.Elemente[0].Stil.FuellMuster = std::make_shared<const AnzeigeMuster>(
        AnzeigeMuster{{rechteck(0, 0, 2.5, 1.5, {255, 0, 0})}, 0, 0, 2.5, 1.5});
    // The rectangle fills its cell, so it is painted in one piece although cells meet at x 2.5.
    EXPECT_EQ(Bild(SeitenZeichner::Zeichne(liste)),
              (std::vector<std::string>{"........", ".rrrrrrr", ".rrrrrrr", ".rrrrrrr"}));

    // Seven points in steps of 0.0001 need about 70000 columns, over the limit of 20000 tiles.
    muster.SchrittX = 0.0001;
    liste.Elemente[0].Stil.FuellMuster = std::make_shared<const AnzeigeMuster>(muster);
    EXPECT_EQ(SeitenZeichner::Zeichne(liste).Funde,
              (Funde{{u"Kachelmuster mit zu vielen Kacheln in der Vorschau nicht gezeigt", 1}}));

    muster.SchrittX = 2;
    muster.X = -1e18; // one of them may begin anywhere
    liste.Elemente[0].Stil.FuellMuster = std::make_shared<const AnzeigeMuster>(muster);
    // The column numbers lie near 5e17, yet their difference is small, and that is what counts
    // against the limit.
    EXPECT_TRUE(SeitenZeichner::Zeichne(liste).Funde.empty());

    AnzeigeElement maskiert = rechteck(0, 0, 8, 4, {0, 0, 255});
    maskiert.Stil.Maske = std::make_shared<const AnzeigeMaske>(AnzeigeMaske{{rechteck(0, 0, 2, 4, {})}});
    // The mask lets two columns through. The group's end finds no clip open and changes nothing.
    liste.Elemente = {maskiert, {.Inhalt = AnzeigeGruppenEnde()}};
    EXPECT_EQ(Bild(SeitenZeichner::Zeichne(liste))[0], "bb......");
}

/// Bold and slanted text stands where the standard font has it.
TEST(SeitenZeichner, SetztStandardschriften) {
    using Global::Fonts::StandardFont;
    AufzeichnendeZeichenflaeche flaeche(PageSize{200, 20});
    flaeche.DrawText(u"Größe", 5, 5, StandardFont::HelveticaBoldOblique, 10, Farbe(0, 0, 0));
    const auto seite = SeitenZeichner::Zeichne(*flaeche.Szene());
    std::vector<const GlyphRun*> laeufe;
    for (const DrawingCommand& befehl : seite.Zeichnung->Commands())
        if (befehl.GlyphRun)
            laeufe.push_back(befehl.GlyphRun.get());
    // The first run alone says the text, so it is found once in the recording.
    ASSERT_EQ(laeufe.size(), 2u); // side by side
    EXPECT_EQ(laeufe[0]->Sagt().Text, u"Größe");
    EXPECT_EQ(laeufe[1]->Sagt().Text, u"");
    // G is 778 thousandths of the size wide in this font, times 10.
    EXPECT_NEAR(laeufe[0]->Positions()[1].X, 7.78, 1e-9);
}

} // namespace
} // namespace Tervan::UI::Media
