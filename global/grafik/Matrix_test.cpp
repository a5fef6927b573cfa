/*
 * Checks how rectangles unite and print, and in which order matrices act when multiplied and
 * inverted.
 */
#include "global/grafik/Matrix.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Grafik {
namespace {

TEST(Rect, VereinigtNurWasFlaecheHat) {
    // One extent of 0 is enough to be empty. If leer counted, its corner at (9, 9) would stretch
    // the union.
    constexpr Rect a{1, 2, 3, 4}, leer{9, 9, 0, 5};
    EXPECT_EQ(leer.Union(a), a);
    EXPECT_EQ(a.Union(leer), a);
    EXPECT_EQ(a.Union({0, 3, 1, 10}), (Rect{0, 2, 4, 11}));
    EXPECT_TRUE((Rect{0, 0, 1, std::nan("")}).IsEmpty());
    EXPECT_EQ(WertText(a), u"Rect { X = 1, Y = 2, Width = 3, Height = 4, Left = 1, Top = 2, Right = 4, "
                           u"Bottom = 6, IsEmpty = False }");
}

TEST(Matrix, WendetDieErsteZuerstAn) {
    // Traced for (1, 0): the shift gives (11, 0), the quarter turn (0, 11), the scale (0, 33).
    // Another order would end elsewhere.
    Matrix m = Matrix::CreateTranslation(10, 0) * Matrix::CreateRotation(90) * Matrix::CreateScale(2, 3);
    Point p = m.Transform({1, 0});
    EXPECT_NEAR(p.X, 0, 1e-12);
    EXPECT_NEAR(p.Y, 33, 1e-12);
    Point zurueck = m.TryInvert()->Transform(p);
    EXPECT_NEAR(zurueck.X, 1, 1e-12);
    EXPECT_NEAR(zurueck.Y, 0, 1e-12);
    EXPECT_TRUE(Matrix().IsIdentity());
    EXPECT_FALSE((Matrix{2, 0, 0, 0, 5, 5}).TryInvert());
    EXPECT_FALSE((Matrix{std::nan(""), 0, 0, 1, 0, 0}).TryInvert());
}

} // namespace
} // namespace Tervan::Global::Grafik
