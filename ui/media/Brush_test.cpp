/*
 * Checks how gradients mix and order their stops, which solid brushes may change colour, and which
 * values a pen refuses.
 */
#include "ui/media/Pen.h"

#include "basis/fehler/Ausnahme.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
constexpr Color Rot{255, 255, 0, 0}, Gruen{255, 0, 255, 0}, Blau{255, 0, 0, 255};

Ref<LinearGradientBrush> Verlauf(std::vector<GradientStop> stops) {
    return Neu<LinearGradientBrush>(std::move(stops), Point(), Point{1, 0});
}

// The stops are given in reverse to show the sorting. Halves go to the even neighbour: 0.5 gives
// 127.5 and thus 128, 0.1 gives 25.5 and thus 26. NaN counts as lying before the first stop.
TEST(GradientBrush, MischtZwischenSortiertenStopps) {
    auto grau = Verlauf({{1, {255, 255, 255, 255}}, {0, {255, 0, 0, 0}}});
    const std::pair<double, int> stufen[] = {{-1, 0}, {NaN, 0}, {0.5, 128}, {0.1, 26}, {1, 255}, {2, 255}};
    for (auto [t, stufe] : stufen)
        EXPECT_EQ(grau->ColorAt(t).R, stufe) << t;

    // Two stops at one offset make a hard edge. At 0.5 itself the later one wins, just below it
    // the earlier one still holds, and at the end the last of the equal stops counts.
    auto hart = Verlauf({{0, Rot}, {0.5, Rot}, {0.5, Gruen}, {1, Blau}, {1, Rot}});
    EXPECT_EQ(hart->ColorAt(0.5), Gruen);
    EXPECT_EQ(hart->ColorAt(std::nextafter(0.5, 0)), Rot);
    EXPECT_EQ(hart->ColorAt(1), Rot);
    EXPECT_EQ(Verlauf({{3, Blau}})->ColorAt(0), Blau);
    EXPECT_THROW(Verlauf({}), ArgumentException);
    EXPECT_THROW(Verlauf({{NaN, Rot}}), ArgumentException);
}

TEST(SolidColorBrush, NurVeraenderlicheWechselnDieFarbe) {
    auto fest = Neu<SolidColorBrush>(Rot), bewegt = SolidColorBrush::Veraenderlicher(Rot);
    bewegt->SetColor(Blau);
    EXPECT_EQ(bewegt->Color(), Blau);
    EXPECT_THROW(fest->SetColor(Blau), InvalidOperationException);
}

TEST(Pen, NimmtNurZeichenbareWerte) {
    auto pinsel = Neu<SolidColorBrush>(Rot);
    // Returns the name of the parameter the pen complains about, or an empty text if it accepts
    // them all.
    auto parameter = [&](Ref<Brush> brush, double dicke, double gehrung, double versatz,
                         std::vector<double> muster) -> std::u16string {
        try {
            Neu<Pen>(brush, dicke, PenLineJoin::Miter, PenLineCap::Flat, gehrung, muster, versatz);
        } catch (const ArgumentException& fehler) {
            return fehler.Parameter();
        }
        return u"";
    };
    EXPECT_EQ(parameter(pinsel, 0, 1, -5, {0, 2}), u"");
    // Several values are wrong at once in most of these calls, so the expected name also fixes the
    // order of the checks: brush, thickness, miter limit, dash offset, dash array.
    EXPECT_EQ(parameter(nullptr, -1, 1, 0, {}), u"brush");
    EXPECT_EQ(parameter(pinsel, -1, 0.5, 0, {}), u"thickness");
    EXPECT_EQ(parameter(pinsel, 1, 0.5, NaN, {}), u"miterLimit");
    EXPECT_EQ(parameter(pinsel, 1, 1, NaN, {NaN}), u"dashOffset");
    EXPECT_EQ(parameter(pinsel, 1, 1, 0, {1, NaN}), u"dashArray");
}

} // namespace
} // namespace Tervan::UI::Media
