#include "ui/vorlagen/Border.h"

#include "ui/media/DrawingContext.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

Ref<Media::Brush> Pinsel(uint8_t deckkraft) {
    return Neu<Media::SolidColorBrush>(Media::Color{deckkraft, 0, 0, 0});
}

TEST(Border, StelltSeinKindInRandUndAbstand) {
    auto rahmen = Neu<Border>(), kind = Neu<Border>();
    kind->SetPadding({10, 10, 10, 10});
    rahmen->SetBorderThickness({1, 2, 3, 4});
    rahmen->SetPadding({5, 5, 5, 5});
    rahmen->SetChild(Neu<Border>());
    rahmen->SetChild(kind);
    EXPECT_EQ(rahmen->VisualChildrenCount(), 1);
    rahmen->Measure({100, 100});
    EXPECT_EQ(rahmen->DesiredSize(), (Size{20 + 14, 20 + 16}));
    rahmen->Arrange({0, 0, 50, 60});
    EXPECT_EQ(kind->Lage(), (Rect{6, 7, 36, 44}));
}

TEST(Border, IstGanzePixelDick) {
    auto rahmen = Neu<Border>(), kind = Neu<Border>();
    rahmen->SetBorderThickness({1, 0, 2, 0});
    rahmen->SetChild(kind);
    for (const auto& [skalierung, links, rechts] :
         {std::tuple(1.25, 1, 2), {1.5, 1, 3}, {1.75, 1, 3}, {2.0, 2, 4}}) {
        rahmen->SetSkalierung(skalierung);
        rahmen->Arrange({0, 0, 40, 40});
        EXPECT_DOUBLE_EQ(kind->Lage().X * skalierung, links);
        EXPECT_DOUBLE_EQ((40 - kind->Lage().Right()) * skalierung, rechts);
        EXPECT_DOUBLE_EQ(rahmen->DesiredSize().Width * skalierung, links + rechts) << "not what it will take";
    }
}

/// Hit where something is painted, be it with a transparent brush.
TEST(Border, WirdGetroffenWoGemaltWird) {
    struct Fall {
        Ref<Media::Brush> flaeche, rand;
        std::string treffer; // in the middle, on the border, in the round corner
    };
    const Fall faelle[] = {
        {nullptr, nullptr, "---"}, {Pinsel(0), nullptr, "xx-"}, {nullptr, Pinsel(255), "-x-"}};
    for (const Fall& fall : faelle) {
        auto wurzel = Neu<Border>(), rahmen = Neu<Border>();
        wurzel->SetChild(rahmen);
        rahmen->SetBackground(fall.flaeche);
        rahmen->SetBorderBrush(fall.rand);
        rahmen->SetBorderThickness({4, 4, 4, 4});
        rahmen->SetCornerRadius({20, 20, 20, 20});
        wurzel->Arrange({0, 0, 100, 100});
        std::string treffer;
        for (Point p : {Point{50, 50}, Point{50, 2}, Point{2, 2}})
            treffer += wurzel->HitTest(p) == rahmen.get() ? 'x' : '-';
        EXPECT_EQ(treffer, fall.treffer);
    }
}

TEST(Border, SchneidetInhaltInRundenEckenAb) {
    auto rahmen = Neu<Border>(), bild = Neu<Border>();
    bild->SetBackground(Pinsel(255));
    rahmen->SetChild(bild);
    rahmen->SetCornerRadius({20, 0, 20, 0});
    rahmen->Arrange({0, 0, 100, 100});
    auto trifft = [&](double x, double y) { return rahmen->HitTest({x, y}) == bild.get(); };
    EXPECT_TRUE(trifft(50, 2));
    EXPECT_TRUE(trifft(98, 2));
    EXPECT_TRUE(trifft(2, 98));
    EXPECT_FALSE(trifft(2, 2) || trifft(98, 98));

    rahmen->SetPadding({10, 10, 10, 10});
    rahmen->Arrange({0, 0, 100, 100});
    EXPECT_FALSE(bild->Clip()) << "it doesn't reach there";
    rahmen->SetPadding({});
    bild->SetCornerRadius({20, 0, 20, 0});
    rahmen->Arrange({0, 0, 100, 100});
    EXPECT_FALSE(bild->Clip()) << "it is round itself";
    bild->SetCornerRadius({});
    rahmen->InvalidateArrange();
    rahmen->Arrange({0, 0, 100, 100});
    EXPECT_TRUE(bild->Clip());
    rahmen->SetChild(nullptr);
    EXPECT_FALSE(bild->Clip());
}

} // namespace
} // namespace Tervan::UI::Controls
