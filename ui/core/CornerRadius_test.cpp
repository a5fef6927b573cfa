/*
 * Checks the fitting of radii, the two outlines of a border, and the text and equality of the
 * value types, with sizes small enough to work out by hand.
 */
#include "ui/core/CornerRadius.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

using Media::PathGeometry;
using Media::Rect;
using Media::Size;

TEST(CornerRadius, PasstInsFeld) {
    struct {
        CornerRadius Gewollt;
        Size Feld;
        CornerRadius Passt;
    } const faelle[] = {
        {{5, 6, 7, 8}, {100, 100}, {5, 6, 7, 8}},   {{50, 50, 50, 50}, {60, 200}, {30, 30, 30, 30}},
        {{10, 30, 0, 0}, {20, 100}, {5, 15, 0, 0}}, {{-3, Unbestimmt, 4, Unendlich}, {20, 20}, {0, 0, 4, 0}},
        {{5, 5, 5, 5}, {0, 10}, {0, 0, 0, 0}},
    };
    // The second case has 50 + 50 on a width of 60, so the factor is 0.6 and each radius becomes
    // 30. In the last one the width of 0 makes the factor 0 and all corners sharp.
    for (const auto& fall : faelle)
        EXPECT_EQ(fall.Gewollt.Aussen({3, 4, fall.Feld.Width, fall.Feld.Height}), fall.Passt)
            << NachUtf8(fall.Gewollt.ToString());
}

TEST(CornerRadius, EinRandLiegtZwischenZweiUmrissen) {
    const Rect feld{0, 0, 100, 60};
    const CornerRadius radien{8, 8, 8, 8};
    EXPECT_EQ(radien.Innen(feld, {2, 4, 2, 4})[0], (Size{6, 4}));
    EXPECT_EQ(radien.Innen(feld, {10, 10, 10, 10})[2], Size());
    EXPECT_EQ(CornerRadius::Eingerueckt({0, 0, 10, 10}, {6, 0, 6, 0}), (Rect{6, 0, 0, 10}));

    for (const bool rund : {true, false}) {
        auto ring = PathGeometry::EigenerPuffer(rund, 2, Media::FillRule::EvenOdd);
        // The undefined top and the negative bottom count as no border, so (50, 0.5) lies in the
        // hole. The right border of 5 begins at x = 95, between the points 94 and 96.
        radien.FuelleRing(*ring, feld, {2, Unbestimmt, 5, -3}, rund);
        EXPECT_EQ(ring->Grenzen(), feld);
        EXPECT_TRUE(ring->Contains({1, 30}) && ring->Contains({96, 30}));
        EXPECT_FALSE(ring->Contains({3, 30}) || ring->Contains({50, 0.5}) || ring->Contains({94, 30}));
        // This point lies outside the arc of radius 8, but inside the left border once the corners
        // are sharp.
        EXPECT_EQ(ring->Contains({0.5, 0.5}), !rund);
    }
}

TEST(CornerRadius, TextUndGleichheit) {
    EXPECT_EQ(
        (Thickness{1, 2, 3, 4}.ToString()),
        u"Thickness { Left = 1, Top = 2, Right = 3, Bottom = 4, Waagrecht = 4, Senkrecht = 6, IstEndlich = "
        u"True }");
    EXPECT_EQ(
        (CornerRadius{0, -0.0, 0, 0}.ToString()),
        u"CornerRadius { TopLeft = 0, TopRight = -0, BottomRight = 0, BottomLeft = 0, IstGueltig = True, "
        u"IstEckig = True }");
    // Equality here differs from that of double: two undefined values are equal.
    EXPECT_EQ((Thickness{Unbestimmt, 0, 0, 0}), (Thickness{Unbestimmt, -0.0, 0, 0}));
    EXPECT_FALSE(
        (CornerRadius{0, 0, 0, Unendlich}.IstGueltig() || CornerRadius{Unbestimmt, 0, 0, 0}.IstEckig()));
    EXPECT_TRUE((Thickness{-5, 0, 0, 0}.IstEndlich()));
}

} // namespace
} // namespace Tervan::UI
