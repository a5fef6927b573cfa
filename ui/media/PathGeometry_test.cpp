/*
 * Tests geometries from the outside: tight bounds, hits on areas and outlines, round corners, and
 * buffers that are rewritten in place. Most shapes come from path text, so these tests lean on
 * Parse as well. The larger tests walk a table whose rows hold a path or point and the expected
 * results. Points sit just inside or just outside a border, so that a small shift in the geometry
 * shows.
 */
#include "ui/media/PathGeometry.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/Pen.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();

void ErwarteNahe(const Rect& a, const Rect& b, double abstand = 1e-9) {
    EXPECT_NEAR(a.X, b.X, abstand);
    EXPECT_NEAR(a.Y, b.Y, abstand);
    EXPECT_NEAR(a.Width, b.Width, abstand);
    EXPECT_NEAR(a.Height, b.Height, abstand);
}

// Bounds ------------------------------------------------------------------------

TEST(PathGeometry, EngeGrenzenFolgenDenKurven) {
    // The expected extremes lie on the curve and not on its control points: for Q10 20 the height
    // at t = 0.5 is 2 · 0.25 · 20 = 10, and for two control points at height 10 it is 0.75 · 10 =
    // 7.5. A lone MoveTo has bounds without size at its point.
    struct {
        std::u16string_view pfad;
        Rect grenzen;
    } faelle[] = {
        {u"M0 0Q10 20 20 0", {0, 0, 20, 10}},
        {u"M0 0C0 10 20 10 20 0", {0, 0, 20, 7.5}},
        {u"M0 0C40 10 -30 10 10 0", {-2.8335, 0, 15.6670, 7.5}},
        {u"M5 1a4 4 0 1 0 0 8 4 4 0 1 0 0-8z", {1, 1, 8, 8}},
        {u"M3 4", {3, 4, 0, 0}},
        {u"", {0, 0, 0, 0}},
    };
    // The third row is rounded to four decimals, so the default tolerance of 1e-9 would be too
    // strict here.
    for (auto& f : faelle)
        ErwarteNahe(PathGeometry::Parse(f.pfad)->EngeGrenzen(), f.grenzen, 1e-3);

    auto kreis = PathGeometry::Ellipse({5, 5}, 3, 2);
    ErwarteNahe(kreis->EngeGrenzen(), {2, 3, 6, 4});
    // The start is dropped as a whole because its X is NaN, although its Y is finite; the bounds
    // shrink to the end point.
    EXPECT_EQ(PathGeometry::Linie({NaN, 0}, {1, 2})->EngeGrenzen(), (Rect{1, 2, 0, 0}));
    // A quarter turn takes (x, y) to (-y, x): x from 2 to 8 and y from 3 to 7 become x from -7 to
    // -3 and y from 2 to 8.
    ErwarteNahe(kreis->Transformiert(Matrix::CreateRotation(90))->EngeGrenzen(), {-7, 2, 4, 6});
}

// Hits --------------------------------------------------------------------------

TEST(PathGeometry, TrifftFlaecheNachIhrerRegel) {
    // A lens with a handle; the inner circle runs the other way, the handle overlaps the ring.
    constexpr std::u16string_view Lupe =
        u"M7 1a6 6 0 1 0 0 12 6 6 0 1 0 0-12z M7 3a4 4 0 1 1 0 8 4 4 0 1 1 0-8z"
        u"M10 8l-2 2 6 6 2-2z";
    auto gefuellt = PathGeometry::Parse(Lupe);
    // Without a prefix the text is filled by Nonzero; the F0 in front turns the same shape into
    // EvenOdd.
    auto wechselnd = PathGeometry::Parse(u"F0" + std::u16string(Lupe));
    // The two rules part at {10, 10}, where ring and handle overlap: two layers in the same
    // direction count as filled for Nonzero and as empty for EvenOdd. {8.1, 9.9} is about 3.1 from
    // the centre, hence in the hole of radius 4, and is hit through the handle alone.
    struct {
        Point p;
        bool gefuellt, wechselnd;
    } faelle[] = {
        {{7, 7}, false, false},     {{7, 2}, true, true},   {{1.1, 7}, true, true},
        {{0.9, 7}, false, false},   {{14, 14}, true, true}, {{10, 10}, true, false},
        {{8.1, 9.9}, true, true},   {{2, 2}, false, false}, {{NaN, 7}, false, false},
        {{7, 1e300}, false, false},
    };
    for (auto& f : faelle) {
        EXPECT_EQ(gefuellt->Contains(f.p), f.gefuellt) << f.p.X << ' ' << f.p.Y;
        EXPECT_EQ(wechselnd->Contains(f.p), f.wechselnd) << f.p.X << ' ' << f.p.Y;
    }
    auto quadrat = PathGeometry::Rectangle({0, 0, 10, 10});
    // Left and top edges belong to the area, right and bottom edges do not, so of two rectangles
    // side by side just one is hit on their common edge.
    EXPECT_TRUE(quadrat->Contains({0, 5}) && quadrat->Contains({5, 0}));
    EXPECT_FALSE(quadrat->Contains({10, 5}) || quadrat->Contains({5, 10}));
    EXPECT_TRUE(PathGeometry::Parse(u"M0 0 10 0 10 10")->Contains({9, 1})); // open figures are closed
}

TEST(PathGeometry, TrifftEckenUndEndenDesStrichs) {
    auto pinsel = Neu<SolidColorBrush>(Color());
    auto stift = [&](PenLineJoin ecke, PenLineCap ende, double gehrung = 10) {
        return Neu<Pen>(pinsel, 2, ecke, ende, gehrung);
    };
    using enum PenLineCap;
    // The width is 2, so outlines reach 1 to each side. The limit of 1 is below the ratio of 1.414
    // that a right angle needs, so kurz falls back to the cut corner.
    auto spitz = stift(PenLineJoin::Miter, Flat), stumpf = stift(PenLineJoin::Bevel, Square),
         rund = stift(PenLineJoin::Round, Round), kurz = stift(PenLineJoin::Miter, Flat, 1);
    auto winkel = PathGeometry::Parse(u"M0 0H10V10"), bogen = PathGeometry::Parse(u"M0 0C0 10 10 10 10 0");
    // At the corner (10, 0) the bevel ends where the distances to the right and upwards add up to
    // 1: 0.4 + 0.4 is inside, 0.6 + 0.6 is not. The latter is still 0.85 from the corner and so
    // within the round join, while 0.9 and 0.9 is reached by the miter tip alone. The arc peaks at
    // y = 7.5, so its outline spans 6.5 to 8.5 there. H5 from 5 has no length but still gets caps;
    // a bare M gets none.
    struct {
        Ref<PathGeometry> pfad;
        Point p;
        bool spitz, stumpf, rund, kurz;
    } faelle[] = {
        {winkel, {5, 0.9}, true, true, true, true}, // on the way
        {winkel, {5, 1.1}, false, false, false, false},
        {winkel, {10.9, -0.9}, true, false, false, false}, // the tip of the corner
        {winkel, {10.6, -0.6}, true, false, true, false},
        {winkel, {10.4, -0.4}, true, true, true, true},
        {winkel, {-0.9, 0.9}, false, true, false, false}, // the start
        {winkel, {-0.6, 0.6}, false, true, true, false},
        {winkel, {9.1, 10.9}, false, true, false, false}, // the end
        {bogen, {5, 8.2}, true, true, true, true},
        {bogen, {5, 6.2}, false, false, false, false},
        {PathGeometry::Parse(u"M0 0H10V10H0z"), {-0.9, -0.9}, true, false, false, false},
        {PathGeometry::Parse(u"M0 0L1-2z"), {5, 0}, false, false, false, false}, // there and back
        {PathGeometry::Parse(u"M5 5H5"), {5.9, 5.9}, false, true, false, false},
        {PathGeometry::Parse(u"M5 5H5"), {5.6, 5.6}, false, true, true, false},
        {PathGeometry::Parse(u"M5 5"), {5, 5}, false, false, false, false},
    };
    for (auto& f : faelle) {
        SCOPED_TRACE(testing::Message() << f.p.X << ' ' << f.p.Y);
        EXPECT_EQ(f.pfad->StrokeContains(*spitz, f.p), f.spitz);
        EXPECT_EQ(f.pfad->StrokeContains(*stumpf, f.p), f.stumpf);
        EXPECT_EQ(f.pfad->StrokeContains(*rund, f.p), f.rund);
        EXPECT_EQ(f.pfad->StrokeContains(*kurz, f.p), f.kurz);
    }
    // The point lies right on the line, yet a pen without thickness covers nothing.
    EXPECT_FALSE(winkel->StrokeContains(*Neu<Pen>(pinsel, 0), {5, 0}));
}

// Shapes ------------------------------------------------------------------------

TEST(PathGeometry, RundeEckenPassenInsRechteck) {
    using enum PathGeometry::Form;
    // The radii are cut to 10 and 5. The point {1, 1} then misses the corner, as 0.9² + 0.8² =
    // 1.45 is more than 1.
    auto pille = PathGeometry::RoundedRectangle({0, 0, 20, 10}, 50, 50);
    EXPECT_TRUE(pille->IstForm(RundesRechteck));
    EXPECT_TRUE(pille->Contains({10, 0.1}));
    EXPECT_FALSE(pille->Contains({1, 1}));
    EXPECT_TRUE(PathGeometry::RoundedRectangle({0, 0, 20, 10}, 5, 0)->IstForm(Rechteck));
    EXPECT_TRUE(PathGeometry::RoundedRectangle({0, 0, 20, 10}, NaN, 5)->IstForm(Rechteck));
}

TEST(PathGeometry, EckeMitNurEinemRadiusIstEckig) {
    auto flaeche = PathGeometry::EigenerPuffer(true, 1, FillRule::EvenOdd);
    // Just the last corner, left bottom, has both radii. Its centre is (4, 6), and {0.5, 9.5} lies
    // 4.95 away, beyond the radius of 4.
    flaeche->SetzeRund(0, 0, 0, 20, 10, {Size{0, 4}, {4, 0}, {0, 4}, {4, 4}});
    flaeche->Fertig();
    for (Point p : {Point{0.1, 0.1}, {19.9, 0.1}, {19.9, 9.9}, {10, 9.9}, {19.9, 5}})
        EXPECT_TRUE(flaeche->Contains(p)) << p.X << ' ' << p.Y;
    EXPECT_FALSE(flaeche->Contains({0.5, 9.5}));
}

TEST(PathGeometry, NurPufferLassenSichNeuBeschreiben) {
    auto ring = PathGeometry::EigenerPuffer(false, 2, FillRule::EvenOdd);
    ring->SetzeRechteck(0, 0, 0, 10, 10);
    ring->SetzeRechteck(1, 2, 2, 8, 8);
    ring->Fertig();
    EXPECT_TRUE(ring->Contains({1, 5}));
    EXPECT_FALSE(ring->Contains({5, 5}));
    // Two figures were asked for, so the valid indices are 0 and 1.
    EXPECT_THROW(ring->SetzeRechteck(2, 0, 0, 1, 1), IndexOutOfRangeException);
    EXPECT_THROW(PathGeometry::EigenerPuffer(true, 3, FillRule::EvenOdd), ArgumentOutOfRangeException);

    // A buffer must hand out a copy even when the matrix changes nothing, since its owner may
    // rewrite the points later. The copy is no buffer any more and can return itself.
    auto kopie = ring->Transformiert({});
    EXPECT_NE(kopie, ring);
    EXPECT_EQ(kopie->Transformiert({}), kopie);
    EXPECT_THROW(kopie->AlsRechteck({}), InvalidOperationException);
    // Reading the bounds before the rewrite matters: if Fertig kept a value computed earlier, the
    // next check would still see the old rectangle.
    EXPECT_EQ(ring->EngeGrenzen(), (Rect{0, 0, 10, 10}));
    ring->SetzeRechteck(0, 1, 1, 9, 9);
    EXPECT_EQ(ring->Fertig().EngeGrenzen(), (Rect{1, 1, 8, 8}));
    EXPECT_EQ(kopie->EngeGrenzen(), (Rect{0, 0, 10, 10}));
}

TEST(PathGeometry, PunkteMuessenZuDenVerbenPassen) {
    // MoveTo takes one point and CubicTo three, so four are needed and three are given.
    EXPECT_THROW(Neu<PathGeometry>(std::vector{PathVerb::MoveTo, PathVerb::CubicTo}, std::vector<Point>(3),
                                   FillRule::Nonzero),
                 ArgumentException);
}

} // namespace
} // namespace Tervan::UI::Media
