/*
 * Checks the rasteriser by comparing pixels, either with values worked out by hand or with a
 * second drawing that must come out the same by another route. Test bodies record shapes into the
 * fixture's DrawingContext; Zeichne closes the recording, paints it on a white surface and hands
 * the pixels back. The expected values rely on a fresh recording starting after each Close. Random
 * cases use generators with fixed seeds, so a failing index or rectangle comes back on the next
 * run.
 */
#include "ui/media/raster/Rasterisierer.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/Pen.h"
#include "ui/media/raster/Musterschrift.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

constexpr Color Rot{255, 255, 0, 0}, Blau{255, 0, 0, 255}, Weiss{255, 255, 255, 255};

// GoogleTest builds a new fixture for each test, but within one test the same rasterisierer serves
// all drawings, so state kept from an earlier drawing would show in a later one.
struct RasterisiererTest : testing::Test {
    DrawingContext aufnahme;
    Rasterisierer rasterisierer;

    static Ref<SolidColorBrush> Pinsel(Color farbe) { return Neu<SolidColorBrush>(farbe); }
    void Rechteck(Color farbe, Rect r) { aufnahme.DrawRectangle(Pinsel(farbe), nullptr, r); }
    /// Draws the recording on white.
    Ref<PixelFlaeche> Zeichne(int32_t breite, int32_t hoehe, double skalierung = 1) {
        auto flaeche = Neu<PixelFlaeche>(breite, hoehe);
        std::ranges::fill(flaeche->Pixel(), 0xFFFF'FFFF);
        rasterisierer.Zeichne(*aufnahme.Close(), *flaeche, skalierung, flaeche->Gesamt());
        return flaeche;
    }
    std::vector<uint32_t> Zeile(int32_t breite, double skalierung = 1) {
        auto flaeche = Zeichne(breite, 1, skalierung);
        return {flaeche->Pixel().begin(), flaeche->Pixel().end()};
    }
};

using Pixel = std::vector<uint32_t>;

/// Something of everything, much of it across the edges of others.
Ref<DrawingList> BunteSeite() {
    // The scene is painted whole and in parts, so its shapes, text, clips, layers and pictures
    // have to cross the borders of the parts, which lie at multiples of 101 across and 37 down.
    // Each Push needs its Pop before Close.
    DrawingContext d;
    auto pinsel = [](uint8_t a, uint8_t r, uint8_t g, uint8_t b) {
        return Neu<SolidColorBrush>(Color{a, r, g, b});
    };
    const std::vector<GradientStop> bunt{
        {0, {255, 255, 60, 0}}, {0.5, {90, 0, 200, 90}}, {1, {255, 40, 60, 250}}};
    Musterschrift schrift;
    auto text = [&](double x, double y, double groesse, Ref<Brush> farbe) {
        d.DrawGlyphRun(farbe, schrift.Setze(u"Größe & Überhang: fjord", groesse, {x, y}));
    };

    d.DrawRectangle(Neu<LinearGradientBrush>(bunt, Point{0, 0}, Point{300, 200}), nullptr, {0, 0, 300, 200});
    d.DrawRoundedRectangle(pinsel(255, 250, 250, 250), Neu<Pen>(pinsel(255, 0, 90, 160), 1.5),
                           {8.3, 8.7, 180, 90}, 9, 9);
    d.DrawEllipse(
        Neu<RadialGradientBrush>(bunt, Point{230, 60}, 50, 40, Point{215, 50}),
        Neu<Pen>(pinsel(200, 0, 0, 0), 3, PenLineJoin::Round, PenLineCap::Round, 10, std::vector{0.5, 2.}),
        {230, 60}, 50, 40);
    text(12, 30, 13, pinsel(255, 20, 20, 20));
    text(12, 50, 13, pinsel(0xE4, 0, 0, 0));
    text(12, 90, 31, Neu<LinearGradientBrush>(bunt, Point{0, 0}, Point{200, 0}));

    // Wider than high, across the edges of parts.
    d.PushTransform(Matrix::CreateScale(8, 0.125));
    // Scaling turns the pen of 4 into a band 32 pixels wide: x runs from (12.5 - 2) * 8 = 84 to
    // 116 and y from 0 to 600 * 0.125 = 75, across the part border at x = 101.
    d.DrawLine(Neu<Pen>(pinsel(255, 0, 90, 160), 4, PenLineJoin::Miter, PenLineCap::Flat, 1), {12.5, 0},
               {12.5, 600});
    d.Pop();

    // These cover whole parts of the picture: what lies below may be left out only where it is not seen.
    d.DrawRectangle(pinsel(255, 230, 240, 250), nullptr, {0, 105, 110, 75});
    d.PushClip(PathGeometry::Ellipse({150, 150}, 60, 60));
    d.DrawRectangle(pinsel(255, 250, 230, 240), nullptr, {90, 105, 150, 75});
    d.Pop();

    d.PushClip(PathGeometry::Ellipse({100, 150}, 80, 40));
    d.PushClip({40.5, 100, 130.25, 90});
    // F0 asks for the even-odd rule, so the middle of the star, which the outline goes round
    // twice, stays open.
    d.DrawGeometry(pinsel(180, 200, 160, 0), nullptr,
                   PathGeometry::Parse(u"F0 M100 90 L130 190 L30 130 H170 L70 190 Z"));
    text(30, 155, 19, pinsel(255, 0, 60, 0));
    d.Pop();
    d.Pop();

    d.PushOpacity(0.6);
    d.PushBlendMode(BlendMode::Multiply);
    d.DrawRectangle(pinsel(255, 255, 200, 0), nullptr, {100, 80, 150, 70});
    d.PushTransform(Matrix::CreateRotation(-20) * Matrix::CreateTranslation(160, 160));
    text(0, 0, 17, pinsel(255, 90, 0, 90));
    d.Pop();
    d.Pop();
    d.Pop();

    DrawingContext maske;
    maske.DrawRectangle(Neu<LinearGradientBrush>(bunt, Point{200, 0}, Point{300, 0}), nullptr,
                        {200, 110, 90, 80});
    d.PushOpacityMask({maske.Close(), OpacityMaskKind::Luminosity});
    std::vector<uint32_t> pixel(20 * 30);
    // Every third pixel is half transparent and premultiplied, so none of its colour channels
    // exceeds its alpha of 0x80; the others are opaque with varying colours.
    for (size_t i = 0; i < pixel.size(); i++)
        pixel[i] = i % 3 ? 0xFF00'0000 | uint32_t(i * 0x01'0503 & 0xFF'FFFF) : 0x8040'2000;
    auto bild = Neu<BitmapSource>(20, 30, pixel);
    d.DrawImage(bild, {205, 120, 20, 30});
    d.DrawImage(bild, {230, 115, 55, 70});
    d.DrawImage(bild, {205, 160, 9, 13});
    d.Pop();
    return d.Close();
}

TEST_F(RasterisiererTest, InTeilenEntstehtDasselbeBild) {
    auto liste = BunteSeite();
    for (double skalierung : {1., 1.25}) {
        auto ganz = Neu<PixelFlaeche>(375, 250), geteilt = Neu<PixelFlaeche>(375, 250);
        rasterisierer.Zeichne(*liste, *ganz, skalierung, ganz->Gesamt());
        // Parts of 101 by 37 don't divide the surface evenly: the last column runs from 303 to 404
        // and the last row from 222 to 259, past the edges, so the rasteriser has to cut them
        // itself.
        for (int32_t y = 0; y < 250; y += 37)
            for (int32_t x = 0; x < 375; x += 101)
                rasterisierer.Zeichne(*liste, *geteilt, skalierung, {x, y, 101, 37});
        EXPECT_TRUE(std::ranges::equal(ganz->Pixel(), geteilt->Pixel())) << skalierung;
        EXPECT_NE(ganz->Zeile(60)[60], 0u);
    }
}

TEST_F(RasterisiererTest, KantenDeckenPixelTeilweise) {
    Rechteck({255, 0, 0, 0}, {0.5, 0, 2, 0.5});
    // The rectangle spans x from 0.5 to 2.5 and half the row. Pixel 0 is covered by 0.5 * 0.5 =
    // 0.25, which leaves 191 = BF; pixel 1 by 0.5, which leaves 127.5, rounded up to 128 = 80 hex.
    EXPECT_EQ(Zeile(4), (Pixel{0xFFBF'BFBF, 0xFF80'8080, 0xFFBF'BFBF, 0xFFFF'FFFF}));
    Rechteck({255, 0, 0, 0}, {0.5, 0, 1, 1});
    EXPECT_EQ(Zeile(3, 2), (Pixel{0xFFFF'FFFF, 0xFF00'0000, 0xFF00'0000}));
    // Nested clips multiply.
    aufnahme.PushClip({0.5, 0, 3, 1});
    aufnahme.PushClip({0, 0, 4, 0.5});
    Rechteck({255, 0, 0, 0}, {0, 0, 4, 1});
    aufnahme.Pop();
    aufnahme.Pop();
    // 7F here against 80 above agrees with a clip kept in bytes: 0.5 * 255 + 0.5 gives 128, and
    // 255 - 128 leaves 127.
    EXPECT_EQ(Zeile(4), (Pixel{0xFFBF'BFBF, 0xFF7F'7F7F, 0xFF7F'7F7F, 0xFFBF'BFBF}));
}

TEST_F(RasterisiererTest, StricheDehnenSichMitDerForm) {
    aufnahme.PushTransform(Matrix::CreateScale(4, 1));
    aufnahme.DrawLine(Neu<Pen>(Pinsel(Rot), 2), {2, 0}, {2, 8}); // 8 pixels wide
    aufnahme.DrawLine(Neu<Pen>(Pinsel(Blau), 2), {4, 4}, {8, 4});
    aufnahme.Pop();
    auto bild = Zeichne(32, 8);
    for (int32_t y = 0; y < 8; y++)
        for (int32_t x = 0; x < 32; x++) {
            const uint32_t farbe = x >= 4 && x < 12                ? 0xFFFF0000
                                   : x >= 16 && (y == 3 || y == 4) ? 0xFF0000FF
                                                                   : 0xFFFFFFFF;
            EXPECT_EQ(bild->Zeile(y)[x], farbe) << x << ", " << y;
        }
}

TEST_F(RasterisiererTest, AufrechteRechteckeWieJedeForm) {
    std::mt19937 zufall(5);
    auto zahl = [&](double bis) {
        // About one number in four is whole, so edges also fall right on pixel borders, and a
        // whole 0 makes an empty rectangle.
        return zufall() % 4 ? bis * zufall() / 4294967296. : double(zufall() % 30);
    };
    for (int i = 0; i < 300; i++) {
        Rect r{zahl(30) - 5, zahl(20) - 5, zahl(i % 2 ? 30 : 2), zahl(i % 3 ? 30 : 2)};
        Ref<Brush> pinsel = Pinsel({uint8_t(i % 7 ? zufall() : 255), 90, 160, 20});
        double skalierung = i % 5 ? 1 : 1.25;
        aufnahme.DrawRectangle(pinsel, nullptr, r);
        auto schnell = Zeichne(25, 20, skalierung);
        // A corner more changes nothing but the way that it takes.
        PathBuilder form;
        form.MoveTo(r.X, r.Y).LineTo(r.X + r.Width / 2, r.Y).LineTo(r.Right(), r.Y);
        form.LineTo(r.Right(), r.Bottom()).LineTo(r.X, r.Bottom()).Close();
        aufnahme.DrawGeometry(pinsel, nullptr, form.Build(FillRule::Nonzero));
        ASSERT_TRUE(std::ranges::equal(schnell->Pixel(), Zeichne(25, 20, skalierung)->Pixel()))
            << NachUtf8(r.ToString());
    }
}

/// Shapes of few corners, some of them crossing themselves, come out as with more points on their edges.
TEST_F(RasterisiererTest, WenigeEckenWieViele) {
    std::mt19937 zufall(8);
    // Corners are multiples of 1/16 from -10 to just under 90, so the quarter points on an edge
    // are exact in double and bend nothing, and shapes can stick out of the 80 by 80 surface.
    auto zahl = [&] { return (zufall() % 1600) / 16. - 10; };
    for (int i = 0; i < 400; i++) {
        std::vector<Point> ecken(i % 3 ? 4 : 3);
        for (Point& ecke : ecken)
            ecke = {zahl(), zahl()};
        auto zeichne = [&](int teile) {
            PathBuilder form;
            // Starting at the last corner lets the loop walk every edge, the closing one included,
            // without a special case.
            form.MoveTo(ecken.back().X, ecken.back().Y);
            for (Point von = ecken.back(); Point bis : ecken) {
                for (int k = 1; k <= teile; k++)
                    form.LineTo(von.X + (bis.X - von.X) * k / teile, von.Y + (bis.Y - von.Y) * k / teile);
                von = bis;
            }
            aufnahme.DrawGeometry(Pinsel({255, 0, 0, 0}), nullptr,
                                  form.Build(i % 2 ? FillRule::Nonzero : FillRule::EvenOdd));
            return Zeichne(80, 80);
        };
        auto wenige = zeichne(1), viele = zeichne(4);
        for (size_t k = 0; k < wenige->Pixel().size(); k++)
            ASSERT_NEAR(wenige->Pixel()[k] & 255, viele->Pixel()[k] & 255, 1) << i << " " << k;
    }
}

TEST_F(RasterisiererTest, GruppenWerdenAlsGanzesAufgelegt) {
    aufnahme.PushOpacity(0.5);
    Rechteck(Blau, {0, 0, 2, 1});
    Rechteck(Rot, {1, 0, 2, 1});
    aufnahme.Pop();
    // In pixel 1 red hides blue within the group before the half opacity applies, so only red over
    // white is left. Laid on one by one, blue would shine through there.
    EXPECT_EQ(Zeile(4), (Pixel{0xFF80'80FF, 0xFFFF'8080, 0xFFFF'8080, 0xFFFF'FFFF}));

    Rechteck(Blau, {0, 0, 2, 1});
    aufnahme.PushBlendMode(BlendMode::Multiply);
    Rechteck(Rot, {1, 0, 2, 1});
    aufnahme.Pop();
    EXPECT_EQ(Zeile(4), (Pixel{0xFF00'00FF, 0xFF00'0000, 0xFFFF'0000, 0xFFFF'FFFF}));

    DrawingContext maske;
    maske.DrawRectangle(Pinsel(Blau), nullptr, {1, 0, 1, 1});
    maske.DrawRectangle(Pinsel({51, 0, 0, 0}), nullptr, {2, 0, 1, 1});
    aufnahme.PushOpacityMask({maske.Close(), OpacityMaskKind::Alpha});
    Rechteck(Rot, {0, 0, 4, 1});
    aufnahme.Pop();
    // With Alpha the mask's blue plays no part. Its second rectangle lets through 51 / 255 = 0.2
    // of the red, so green and blue fall to 255 * 0.8 = 204 = CC; where the mask is empty, nothing
    // is drawn.
    EXPECT_EQ(Zeile(4), (Pixel{0xFFFF'FFFF, 0xFFFF'0000, 0xFFFF'CCCC, 0xFFFF'FFFF}));
}

TEST_F(RasterisiererTest, BilderKommenPixelFuerPixel) {
    auto bild = Neu<BitmapSource>(2, 2, Pixel{0xFF11'2233, 0xFF44'5566, 0xFF77'8899, 0xFFAA'BBCC});
    aufnahme.DrawImage(bild, {1, 0, 2, 2});
    auto flaeche = Zeichne(3, 2);
    EXPECT_EQ(Pixel(flaeche->Pixel().begin(), flaeche->Pixel().end()),
              (Pixel{0xFFFF'FFFF, 0xFF11'2233, 0xFF44'5566, 0xFFFF'FFFF, 0xFF77'8899, 0xFFAA'BBCC}));
    aufnahme.DrawImage(bild, {0, 0, 4, 4}, BitmapScalingMode::NearestNeighbor);
    EXPECT_EQ(Zeile(4), (Pixel{0xFF11'2233, 0xFF11'2233, 0xFF44'5566, 0xFF44'5566}));
    aufnahme.DrawImage(bild, {0, 0, 1, 1}); // half as large: the mean of all
    // For red, 11 + 44 + 77 + AA hex is 374, and a quarter of it, 93.5, rounds up to 94 = 5E.
    EXPECT_EQ(Zeile(1), Pixel{0xFF5E'6F80});
}

/// A picture of one colour looks like a rectangle, also where its edges run through pixels.
TEST_F(RasterisiererTest, BilderDeckenWieRechtecke) {
    std::mt19937 zufall(3);
    auto zahl = [&](double bis) { return bis * zufall() / 4294967296.; };
    for (int i = 0; i < 200; i++) {
        const Color farbe{uint8_t(i % 2 ? 255 : 130), 200, 60, 0};
        auto bild = Neu<BitmapSource>(24, 24, Pixel(24 * 24, PixelFlaeche::Vormultipliziert(farbe)));
        const Rect r{zahl(20) - 5, zahl(20) - 5, zahl(i % 5 ? 30 : 2), zahl(i % 7 ? 30 : 2)};
        aufnahme.DrawImage(bild, r);
        auto mitBild = Zeichne(30, 30);
        Rechteck(farbe, r);
        auto mitFarbe = Zeichne(30, 30);
        for (size_t k = 0; k < mitBild->Pixel().size(); k++)
            for (int kanal : {0, 8, 16, 24})
                ASSERT_NEAR(mitBild->Pixel()[k] >> kanal & 255, mitFarbe->Pixel()[k] >> kanal & 255, 1)
                    << NachUtf8(r.ToString()) << " " << k;
    }
}

TEST_F(RasterisiererTest, LeereGlyphenAmUnterenRand) {
    // The space comes first and lies just below the last row.
    aufnahme.DrawGlyphRun(Pinsel(Blau), Musterschrift().Setze(u" H", 12, {0, 10}));
    // ZeichneMaske reports a mask without pixels as done before it works out a place for it; the
    // space must not keep the H after it from marking row 9.
    EXPECT_NE(Zeichne(20, 10)->Zeile(9)[8], 0xFFFF'FFFF);
}

TEST_F(RasterisiererTest, LangeLaeufeWieViele) {
    Musterschrift schrift;
    auto ganz = schrift.Setze(std::u16string(70, u'g') + std::u16string(900, u'Ö'), 20, {5, 30});
    // Backwards, as in other scripts, and up and down.
    std::vector<Point> orte(ganz->Positions().rbegin(), ganz->Positions().rend());
    for (size_t i = 0; i < orte.size(); i++)
        orte[i].Y = double(i % 40);
    ganz = Neu<GlyphRun>(schrift.Schrift, 20, ganz->Origin(), ganz->GlyphIds(), orte);
    // The first matrix brings a stretch from around x = 5000 into view, the second turns the run
    // and so rules out masks, the third mirrors it.
    for (const Matrix& m :
         {Matrix::CreateTranslation(-5000, 0), Matrix::CreateRotation(80) * Matrix::CreateTranslation(60, 0),
          Matrix::CreateScale(-1, 1) * Matrix::CreateTranslation(11'700, 0)}) {
        aufnahme.PushTransform(m);
        aufnahme.DrawGlyphRun(Pinsel(Blau), ganz);
        aufnahme.Pop();
        auto einer = Zeichne(200, 90);
        aufnahme.PushTransform(m);
        // 70 + 900 = 970 glyphs split into exactly ten runs of 97. Glyph ids and places are cut at
        // the same index, so they stay in pairs.
        for (size_t i = 0; i < orte.size(); i += 97) {
            size_t anzahl = std::min<size_t>(97, orte.size() - i);
            aufnahme.DrawGlyphRun(Pinsel(Blau), Neu<GlyphRun>(schrift.Schrift, 20, ganz->Origin(),
                                                              ganz->GlyphIds().subspan(i, anzahl),
                                                              std::span(orte).subspan(i, anzahl)));
        }
        aufnahme.Pop();
        EXPECT_TRUE(std::ranges::equal(einer->Pixel(), Zeichne(200, 90)->Pixel())) << NachUtf8(m.ToString());
        // Without a fully blue pixel the comparison could pass on two white pictures.
        EXPECT_TRUE(std::ranges::count(einer->Pixel(), 0xFF00'00FF));
    }
}

TEST_F(RasterisiererTest, DasMassDerFlaechenUndDerSkalierung) {
    auto flaeche = Neu<PixelFlaeche>(4, 4);
    Rechteck(Rot, {-9, -9, 99, 99});
    auto liste = aufnahme.Close();
    rasterisierer.Zeichne(*liste, *flaeche, 1, {9, 0, 5, 5});
    EXPECT_EQ(flaeche->Zeile(0)[3], 0u);
    // 2 + INT32_MAX doesn't fit in int32_t, so the area must be cut without adding up its right
    // edge in 32 bits. What remains is row 0, columns 2 and 3.
    rasterisierer.Zeichne(*liste, *flaeche, 1, {2, -1, INT32_MAX, 2});
    EXPECT_EQ(Pixel(flaeche->Zeile(0), flaeche->Zeile(1) + 4),
              (Pixel{0, 0, 0xFFFF'0000, 0xFFFF'0000, 0, 0, 0, 0}));
    for (double skalierung : {0., -1., std::numeric_limits<double>::infinity(), std::nan("")})
        EXPECT_THROW(rasterisierer.Zeichne(*liste, *flaeche, skalierung, flaeche->Gesamt()),
                     ArgumentOutOfRangeException);

    EXPECT_TRUE(Neu<PixelFlaeche>(0, 0)->Gesamt().IstLeer());
    // 65'536 * 65'536 is 2^32, which would wrap to 0 in 32 bits; the size check has to refuse it
    // all the same.
    for (auto [breite, hoehe] : {std::pair(15'361, 8'640), {-1, 1}, {1, -1}, {65'536, 65'536}})
        EXPECT_THROW(Neu<PixelFlaeche>(breite, hoehe), ArgumentOutOfRangeException);
}

} // namespace
} // namespace Tervan::UI::Raster
