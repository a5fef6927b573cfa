/*
 * Checks FlexLayout with a table of cases, each with its children, settings for the panel, a size
 * and the expected rectangles. One loop runs them all, so a new case needs only a new row.
 */
#include "ui/layout/FlexLayout.h"
#include "ui/layout/Layoutprobe.h"

namespace Tervan::UI::Layout {
namespace {

using F = FlexLayout;

std::function<void(Klotz&)> Anteile(double grow, double shrink = 1) {
    return [=](Klotz& k) {
        F::SetGrow(k, grow);
        F::SetShrink(k, shrink);
    };
}

TEST(FlexLayout, Layouts) {
    auto nichts = [](F&) {};
    auto bricht = [](F& f) { f.SetWrap(FlexWrap::Wrap); };
    struct {
        std::vector<Ref<UIElement>> Kinder;
        std::function<void(F&)> Stelle;
        double Breite, Hoehe;
        // One "x y width height" for each child, in child order even where Order moves them; a
        // hidden one shows zeros.
        const char* Lagen;
    } const faelle[] = {
        {{K(50, 10, Anteile(1)), K(50, 10)}, nichts, 300, 20, "0 0 250 20, 250 0 50 20"},
        {{K(200, 10), K(100, 10)}, nichts, 150, 20, "0 0 200 20, 100 0 100 20"}, // drawn over the edge
        {{K(100, 10), K(100, 20), K(100, 30)}, bricht, 250, 50, "0 0 100 20, 100 0 100 20, 0 20 100 30"},
        {{K(100, 10), K(100, 10)},
         [](F& f) { f.SetWrap(FlexWrap::Reverse); },
         150,
         40,
         "0 20 100 20, 0 0 100 20"},
        {{K(50, 10), K(50, 10)},
         [](F& f) { f.SetDirection(FlexDirection::RowReverse); },
         200,
         10,
         "150 0 50 10, 100 0 50 10"},
        {{K(50, 10), K(50, 10)},
         [](F& f) {
             // Down 100 with 20 used, the 80 left go between the two, so the second starts at 90.
             // Across, (100 - 50) / 2 gives 25.
             f.SetDirection(FlexDirection::Column);
             f.SetJustifyContent(FlexJustify::SpaceBetween);
             f.SetAlignItems(FlexAlignItems::Center);
             f.SetAlignContent(FlexAlignContent::End); // says nothing to a single line
         },
         100,
         100,
         "25 0 50 10, 25 90 50 10"},
        {{K(10, 10), K(10, 10), K(10, 10)},
         [](F& f) {
             // Three of 10 don't fit into 25, so the third wraps. The first line has 5 left in
             // three gaps of 1.67; the third child alone gets 7.5. Across, 40 are left for two
             // lines: 10 before the first and 20 between, so they stand at 10 and 40.
             f.SetWrap(FlexWrap::Wrap);
             f.SetAlignContent(FlexAlignContent::SpaceAround);
             f.SetJustifyContent(FlexJustify::SpaceEvenly);
         },
         25,
         60,
         "1.67 10 10 10, 13.33 10 10 10, 7.5 40 10 10"},
        {{K(10, 10, [](auto& k) { F::SetOrder(k, 1); }), Versteckt(9, 9), K(20, 10), K(30, 10)},
         nichts,
         100,
         10,
         "50 0 10 10, 0 0 0 0, 0 0 20 10, 20 0 30 10"},
        {{K(10, 10,
            [](auto& k) {
                F::SetBasis(k, {0.5, true});
            }),
          K(10, 10,
            [](auto& k) {
                // A fixed basis of 20 replaces the wanted 10, and End puts it at 30 - 10 = 20.
                F::SetBasis(k, {20});
                F::SetAlignSelf(k, FlexAlignSelf::End);
            })},
         nichts,
         100,
         30,
         "0 0 50 30, 50 20 20 10"},
    };
    for (const auto& fall : faelle)
        EXPECT_EQ(Lagen(*Tafel<F>(fall.Kinder, fall.Stelle), fall.Breite, fall.Hoehe), fall.Lagen);
}

} // namespace
} // namespace Tervan::UI::Layout
