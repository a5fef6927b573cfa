#include "ui/media/raster/Verlaufstabelle.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

std::vector<Color> Lies(const GradientBrush& pinsel, std::span<const double> positionen) {
    std::vector<Color> farben(positionen.size());
    pinsel.Abgeleitet<Verlaufstabelle>().Lies(positionen, farben.data());
    return farben;
}

TEST(Verlaufstabelle, HarteKantenStehenGenau) {
    const Color rot{255, 255, 0, 0}, gruen{200, 0, 255, 9}, blau{90, 3, 77, 255};
    auto pinsel = Neu<LinearGradientBrush>(
        std::vector<GradientStop>{{0, rot}, {0, gruen}, {0.3, blau}, {0.3, rot}, {1, gruen}, {1, blau}},
        Point{}, Point{1, 0});
    const double positionen[] = {Unbestimmt, -1,  0,   1e-9, 0.1499, 0.29999, 0.3, 0.300001,
                                 0.7777,     0.1, 0.9, 1,    7,      -0.0,    0.5, -Unendlich};
    const std::vector<Color> farben = Lies(*pinsel, positionen);
    for (size_t i = 0; i < farben.size(); i++)
        EXPECT_EQ(farben[i], pinsel->ColorAt(positionen[i])) << positionen[i];
}

/// Parts of a picture are drawn anew long after the whole.
TEST(Verlaufstabelle, SagtSpaeterDasselbe) {
    auto pinsel = Neu<LinearGradientBrush>(
        std::vector<GradientStop>{{-0.2, {255, 1, 200, 30}}, {0.6, {10, 250, 0, 31}}, {1.1, {99, 0, 9, 255}}},
        Point{}, Point{1, 0});
    std::vector<double> positionen;
    for (int i = 0; i < Verlaufstabelle::HoechsteAnzahl; i++)
        positionen.push_back(i * 0.0237 - 0.3);
    const std::vector<Color> anfangs = Lies(*pinsel, positionen);
    for (int i = 0; i < 100; i++)
        EXPECT_EQ(Lies(*pinsel, positionen), anfangs);
}

} // namespace
} // namespace Tervan::UI::Raster
