/*
 * Checks relations through the resulting places and wanted sizes, then how often circles and an
 * excess of children are reported. Wishes are small, so each expected number can be added up from
 * the relations set above it.
 */
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/RelativePanel.h"

namespace Tervan::UI::Layout {
namespace {

using R = RelativePanel;

TEST(RelativePanel, BezuegeUndGroesse) {
    auto a = K(50, 40), b = K(30, 20), c = K(100, 10), d = K(10, 10), e = K(5, 5);
    R::SetBelow(*b, a);
    R::SetAlignRightWithPanel(*b, true);
    R::SetAlignHorizontalCenterWithPanel(*c, true);
    R::SetAlignBottomWithPanel(*c, true);
    R::SetRightOf(*d, a);
    R::SetAlignLeftWithPanel(*e, true);
    R::SetAlignRightWith(*e, d);
    R::SetBelow(*e, b);
    // Declared the wrong way round: each child is placed behind those that it refers to.
    auto panel = Tafel<R>({e, d, c, b, a});
    // The centred c needs 100 in width; a, b and e below one another need 40 + 20 + 5 = 65.
    EXPECT_EQ(Wunsch(*panel, 300, 200), "100 65");
    // Both edges of e are pinned, to 0 and to the right edge of d at 50 + 10, so it is 60 wide
    // though it wants 5.
    EXPECT_EQ(Lagen(*panel, 300, 200), "0 60 60 5, 50 0 10 10, 100 190 100 10, 270 40 30 20, 0 0 50 40");
    EXPECT_EQ(a->Messungen, 1);

    R::SetAlignHorizontalCenterWith(*d, a); // goes before RightOf
    // The centre of a is 25, so d moves to 25 - 5 = 20, and e now ends at 30.
    EXPECT_EQ(Lagen(*panel, 300, 200), "0 60 30 5, 20 0 10 10, 100 190 100 10, 270 40 30 20, 0 0 50 40");
}

TEST(RelativePanel, KreiseWerdenEinmalGemeldet) {
    Meldungen meldungen;
    auto a = K(50, 10), b = K(50, 10), c = K(20, 10);
    R::SetRightOf(*a, b);
    R::SetRightOf(*b, a);
    R::SetAlignBottomWithPanel(*b, true);
    R::SetRightOf(*c, b);
    auto panel = Tafel<R>({a, b, c});
    // Both in the circle lose RightOf, but b keeps its hold on the bottom. c only points into the
    // circle and still stands right of b.
    EXPECT_EQ(Lagen(*panel, 200, 100), "0 0 50 10, 0 90 50 10, 50 0 20 10");
    Lagen(*panel, 210, 100);
    EXPECT_EQ(meldungen.Texte.size(), 1u);
    R::SetRightOf(*a, nullptr);
    Lagen(*panel, 200, 100);
    // A child left of itself is a new circle of one.
    R::SetLeftOf(*a, a);
    Lagen(*panel, 200, 100);
    EXPECT_EQ(meldungen.Texte.size(), 2u);
}

TEST(RelativePanel, LangeKettenUndZuVieleKinder) {
    Meldungen meldungen;
    auto panel = Tafel<R>({});
    Ref<Klotz> letztes;
    for (int i = 0; i <= 10'000; i++) {
        auto kind = K(1, 1);
        // Each child refers to the one added after it, so the first visit follows the whole chain.
        if (letztes)
            R::SetRightOf(*letztes, kind);
        panel->Children.Add(kind);
        letztes = kind;
    }
    // The last child is one over the limit, so the relation of its predecessor to it counts for
    // nothing.
    EXPECT_TRUE(LayoutManager::Aktualisiere(*panel, {20'000, 100}));
    // The first stands right of the second and so on; the last of these stands free.
    EXPECT_EQ(panel->Children[9'999].Lage(), (Rect{0, 0, 1, 1}));
    EXPECT_EQ(panel->Children[9'998].Lage(), (Rect{1, 0, 1, 1}));
    EXPECT_EQ(panel->Children[0].Lage(), (Rect{9'999, 0, 1, 1}));
    EXPECT_EQ(letztes->Lage(), (Rect{0, 0, 1, 1}));
    EXPECT_EQ(
        meldungen.Texte,
        std::vector<std::u16string>{
            u"Das RelativePanel hat mehr als 10000 Kinder; die weiteren liegen ohne Bezüge links oben."});
}

} // namespace
} // namespace Tervan::UI::Layout
