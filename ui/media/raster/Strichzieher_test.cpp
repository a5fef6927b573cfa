/*
 * Strokes short paths on tiny surfaces and compares the alpha of the result, written as text, with
 * a picture in the test. The helper records the path with a pen, rasterizes the recording at scale
 * 1 and turns each pixel into one character. Lines lie so that their edges mostly meet pixel
 * borders, which makes a misplaced dash, cap or corner show as a wrong character.
 */
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/media/raster/Rasterisierer.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

/// A picture of the stroke, row by row: '#' for full pixels, '.' for free ones, 'o' for those between.
std::string Bild(std::u16string_view pfad, int32_t breite, int32_t hoehe, double dicke,
                 PenLineJoin verbindung, PenLineCap ende, double gehrung = 10,
                 std::vector<double> muster = {}, double versatz = 0) {
    auto stift = Neu<Pen>(Neu<SolidColorBrush>(Color{255, 0, 0, 0}), dicke, verbindung, ende, gehrung,
                          std::move(muster), versatz);
    DrawingContext aufnahme;
    aufnahme.DrawGeometry(nullptr, stift, PathGeometry::Parse(pfad));
    auto flaeche = Neu<PixelFlaeche>(breite, hoehe);
    Rasterisierer().Zeichne(*aufnahme.Close(), *flaeche, 1, flaeche->Gesamt());
    std::string bild;
    for (int32_t y = 0; y < hoehe; y++) {
        for (int32_t x = 0; x < breite; x++) {
            uint32_t alpha = flaeche->Zeile(y)[x] >> 24;
            // Just one step short of full already gives 'o', so '#' also proves that no seam runs
            // through the pixel.
            bild += alpha == 255 ? '#' : alpha == 0 ? '.' : 'o';
        }
        bild += y + 1 < hoehe ? "/" : "";
    }
    return bild;
}

constexpr auto Gehrung = PenLineJoin::Miter;
constexpr auto Flach = PenLineCap::Flat;

TEST(Strichzieher, MusterLaufenAufDerLinie) {
    // Thickness 1 around y = 0.5 fills the single row exactly.
    auto linie = [](std::vector<double> muster, double versatz, PenLineCap ende = Flach) {
        return Bild(u"M0 .5 H10", 10, 1, 1, Gehrung, ende, 10, std::move(muster), versatz);
    };
    EXPECT_EQ(linie({2, 1}, 0), "##.##.##.#");
    EXPECT_EQ(linie({2, 1}, 1), "#.##.##.##");
    // An offset of -1 wraps to 2 in the period of 3, which is where the gap begins.
    EXPECT_EQ(linie({2, 1}, -1), ".##.##.##.");
    EXPECT_EQ(linie({1}, 0), "#.#.#.#.#.");
    EXPECT_EQ(linie({1, 2, 1}, 0), "#..#.##.#.") << "an odd pattern changes places with its gaps";
    // A pattern whose sum is 0 is drawn as a solid line.
    EXPECT_EQ(linie({0, 0}, 0), "##########");
    EXPECT_EQ(linie({0, 3}, 0), "..........");
    // Dots of no length get their size from the square caps: half a unit into the gap of 3 leaves
    // 2.5, so they sit at 2.5, 5.5 and 8.5.
    EXPECT_EQ(linie({0, 3}, 0.5, PenLineCap::Square), "..#..#..#.");
    EXPECT_EQ(Bild(u"M.5 .5 H10", 10, 1, 1, Gehrung, PenLineCap::Square, 10, {0, 3}), "#..#..#..#");
    // A pattern goes round corners.
    EXPECT_EQ(Bild(u"M0 .5 H3.5 V4", 4, 4, 1, Gehrung, Flach, 10, {4, 1}), "####/..../...#/...#");
}

TEST(Strichzieher, EckenUndEnden) {
    // The inner ring shrinks to the point (2, 2), so no hole is left.
    EXPECT_EQ(Bild(u"M1 1 H3 V3 H1 Z", 4, 4, 2, Gehrung, Flach), "####/####/####/####");
    EXPECT_EQ(Bild(u"M2 2 H6 V6 H2 Z", 8, 8, 2, Gehrung, Flach),
              "......../.######./.######./.##..##./.##..##./.######./.######./........");
    EXPECT_EQ(Bild(u"M1 3 H4 V0", 5, 4, 2, Gehrung, Flach), "...##/...##/.####/.####");
    // A right angle needs a limit of about 1.41. With 1 the corner is cut from (4, 4) to (5, 3),
    // which halves the last pixel.
    EXPECT_EQ(Bild(u"M1 3 H4 V0", 5, 4, 2, Gehrung, Flach, 1), "...##/...##/.####/.###o")
        << "beyond the limit";
    // Turning straight back gives no spike: the stroke ends at 6.125 and covers an eighth of
    // column 6.
    EXPECT_EQ(Bild(u"M5 1 H6.125 H0", 8, 2, 2, Gehrung, Flach), "######o./######o.") << "there and back";
    EXPECT_EQ(Bild(u"M2 1 H4", 6, 2, 2, Gehrung, PenLineCap::Square), ".####./.####.");
    EXPECT_EQ(Bild(u"M2 1 H2", 4, 2, 2, Gehrung, PenLineCap::Square), ".##./.##.") << "a dot";
    EXPECT_EQ(Bild(u"M2 1 H2", 4, 2, 2, Gehrung, Flach), "..../....");
    EXPECT_EQ(Bild(u"M2 1 H2 Z", 4, 2, 2, Gehrung, PenLineCap::Square), "..../....");
    EXPECT_EQ(Bild(u"M0 1 H1 M5 1 H5.000000001 L5 1", 6, 2, 2, Gehrung, Flach), "#...../#.....");
}

TEST(Strichzieher, ZuVielWirdNichtGezeichnet) {
    // Three million dashes and gaps exceed the limit of one million pieces, and then even the
    // first dash is missing. The next line has 225,000 pieces and is drawn.
    EXPECT_EQ(Bild(u"M0 .5 H3000000", 3, 1, 1, Gehrung, Flach, 10, {1, 1}), "...");
    EXPECT_EQ(Bild(u"M0 .5 H900000", 3, 1, 1, Gehrung, Flach, 10, {4, 4}), "###");
}

} // namespace
} // namespace Tervan::UI::Raster
