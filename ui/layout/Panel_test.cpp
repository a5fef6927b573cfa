/*
 * Lays out small trees of children with fixed wishes and compares the results as text: Wunsch
 * gives the wanted size as "width height", Lagen one "x y width height" for each child in order.
 * The first tests cover what panels share, such as changes during a pass and children that are no
 * UIElement; the others take one kind of panel each. Hidden children stay in the lists as "0 0 0
 * 0", so positions in the text match those in the panel.
 */
#include "basis/proben/Testfehler.h"
#include "ui/layout/AbsoluteLayout.h"
#include "ui/layout/AnchorPanel.h"
#include "ui/layout/Canvas.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/FlexLayout.h"
#include "ui/layout/FlowLayoutPanel.h"
#include "ui/layout/Grid.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/TableLayoutPanel.h"
#include "ui/layout/UniformGrid.h"
#include "ui/layout/WrapPanel.h"

namespace Tervan::UI::Layout {
namespace {

class Strich : public Visual {
    TERVAN_KLASSE(Strich, Visual, u"Test")
};

/// A child that has its panel measured while that gives it its place.
template <typename P>
void MissBeimOrdnen() {
    auto panel = Neu<P>();
    auto kind = K(10, 10);
    // Runs in the middle of the panel's Arrange. The flag lets it act once, or each further
    // placing of this child would add another 300.
    kind->Angeordnet += [&panel = *panel, schon = false]() mutable {
        if (std::exchange(schon, true))
            return;
        for (int i = 0; i < 300; i++)
            panel.FuegeHinzu(K(10, 10));
        panel.Measure({300, 300});
    };
    panel->FuegeHinzu(kind);
    panel->FuegeHinzu(K(10, 10));
    panel->Measure({200, 200});
    panel->Arrange({0, 0, 200, 200});
    // The children added on the way have not been arranged by the outer pass, so layout must still
    // be pending.
    EXPECT_TRUE(panel->IstLayoutOffen());
}

TEST(Panel, WirdAuchBeimOrdnenGemessen) {
    MissBeimOrdnen<Grid>();
    MissBeimOrdnen<FlexLayout>();
    MissBeimOrdnen<TableLayoutPanel>();
}

TEST(Panel, KinderUndReineVisuals) {
    auto a = K(1, 1), b = K(1, 1), c = K(1, 1);
    auto panel = Tafel<StackPanel>({a, b});
    // The plain visual sits between a and b: it counts and takes index 1, so b moves to 2, but it
    // cannot be handed out as a UIElement.
    panel->InsertVisualChild(1, Neu<Strich>());
    auto& kinder = panel->Children;
    EXPECT_EQ(kinder.Count(), 3u);
    EXPECT_EQ(kinder.IndexOf(b.get()), 2);
    EXPECT_EQ(Fehlertext([&] { kinder[1]; }), "InvalidOperationException: Das Kind an diesem Index ist ein "
                                              "reines Visual und kein UIElement.");
    std::vector<UIElement*> gesehen;
    for (UIElement& kind : kinder) {
        gesehen.push_back(&kind);
        if (gesehen.size() == 1)
            kinder.Add(c);
    }
    // The loop leaves out the plain visual and also c, which was added while it ran.
    EXPECT_EQ(gesehen, (std::vector<UIElement*>{a.get(), b.get()}));

    auto anderes = Tafel<StackPanel>({});
    EXPECT_FALSE(anderes->Children.Remove(a.get()));
    EXPECT_EQ(Fehlertext([&] { anderes->Children.Add(a); }),
              "InvalidOperationException: Das Visual hat schon einen Elternteil; zuerst dort entfernen.");
    // Clear takes out a, b and c; the plain visual stays and is the one left.
    kinder.Clear();
    EXPECT_EQ(kinder.Count(), 1u);
}

TEST(StackPanel, ReihtAufMitAbstand) {
    auto stapel =
        Tafel<StackPanel>({K(50, 10), Versteckt(90, 20), K(30, 30)}, [](auto& s) { s.SetSpacing(5); });
    // The height is 10 + 5 + 30 = 45: the hidden child adds neither its length nor a second gap.
    EXPECT_EQ(Wunsch(*stapel, 200, 200), "50 45");
    EXPECT_EQ(Lagen(*stapel, 200, 200), "0 0 200 10, 0 0 0 0, 0 15 200 30");
    EXPECT_EQ(Lagen(*Tafel<HorizontalStackLayout>({K(50, 10), K(30, 30)}), 200, 40), "0 0 50 40, 50 0 30 40");
}

TEST(WrapPanel, BrichtUm) {
    auto panel = Tafel<WrapPanel>({K(60, 10), K(60, 20), Versteckt(90, 90), K(30, 5), K(150, 5)});
    EXPECT_EQ(Wunsch(*panel, 100, 100), "100 35"); // the long one sticks out
    // 60 + 60 exceeds 100, so the second child starts a line at y 10. The fourth fits behind it,
    // as 60 + 30 = 90, and gets the line's height of 20. The last is wider than the panel and has
    // a line to itself.
    EXPECT_EQ(Lagen(*panel, 100, 100), "0 0 60 10, 0 10 60 20, 0 0 0 0, 60 10 30 20, 0 30 150 5");
    panel->SetOrientation(Orientation::Vertical);
    // In columns of 25, 10 + 20 is too much, but 20 + 5 fits exactly.
    EXPECT_EQ(Lagen(*panel, 300, 25), "0 0 60 10, 60 0 60 20, 0 0 0 0, 60 20 60 5, 120 0 150 5");
}

TEST(FlowLayoutPanel, FliesstInAlleRichtungen) {
    auto bricht = [](auto& k) { FlowLayoutPanel::SetFlowBreak(k, true); };
    auto panel = Tafel<FlowLayoutPanel>({K(40, 10), K(40, 20), K(40, 5, bricht), K(40, 5)});
    // The third child wraps because 80 + 40 exceeds 100. Its flow break then ends that line,
    // though the fourth would have fitted.
    EXPECT_EQ(Lagen(*panel, 100, 100), "0 0 40 10, 40 0 40 20, 0 20 40 5, 0 25 40 5");
    panel->SetDirection(FlowLayoutDirection::RightToLeft);
    // Each x is mirrored within the width: 100 - 0 - 40 = 60.
    EXPECT_EQ(Lagen(*panel, 100, 100), "60 0 40 10, 20 0 40 20, 60 20 40 5, 60 25 40 5");
    panel->SetDirection(FlowLayoutDirection::LeftToRight);
    panel->SetWrapContents(false);
    // Without wrapping the third child stays at x 80, yet its flow break still starts a new line.
    EXPECT_EQ(Lagen(*panel, 100, 100), "0 0 40 10, 40 0 40 20, 80 0 40 5, 0 20 40 5");
}

TEST(DockPanel, VergibtDieKanten) {
    auto an = [](Dock seite) { return [=](auto& k) { DockPanel::SetDock(k, seite); }; };
    auto panel = Tafel<DockPanel>({K(20, 10, an(Dock::Top)), K(30, 10, an(Dock::Left)),
                                   K(40, 10, an(Dock::Right)), K(5, 15, an(Dock::Bottom)), K(10, 10)});
    // Width is 30 + 40 + 10 = 80 for left, right and last child; height is 10 + 15 + 10 = 35 for
    // top, bottom and last.
    EXPECT_EQ(Wunsch(*panel, 200, 100), "80 35");
    // Each child takes its edge from what the earlier ones left over, so the order of the children
    // matters. The last gets the remaining 130 by 75.
    EXPECT_EQ(Lagen(*panel, 200, 100), "0 0 200 10, 0 10 30 90, 160 10 40 90, 30 85 130 15, 30 10 130 75");
    panel->SetLastChildFill(false);
    EXPECT_EQ(Lagen(*panel, 200, 100), "0 0 200 10, 0 10 30 90, 160 10 40 90, 30 85 130 15, 30 10 10 75");
    // The hidden child still counts as the last one, so the visible one is docked to the left and
    // not stretched to 100.
    EXPECT_EQ(Lagen(*Tafel<DockPanel>({K(50, 10), Versteckt(10, 10)}), 100, 100), "0 0 50 100, 0 0 0 0");
}

TEST(Canvas, StelltAnKoordinaten) {
    auto rechts = K(50, 20, [](auto& k) { Canvas::SetRight(k, 10); });
    auto beides = K(50, 20, [](auto& k) {
        Canvas::SetLeft(k, 5);
        Canvas::SetRight(k, 10);
        Canvas::SetBottom(k, 0);
    });
    auto panel = Tafel<Canvas>({rechts, beides});
    EXPECT_EQ(Wunsch(*panel, 200, 100), "0 0");
    // The first stands at 200 - 10 - 50 = 140. In the second, Left wins over Right, and Bottom
    // gives y = 100 - 0 - 20 = 80.
    EXPECT_EQ(Lagen(*panel, 200, 100), "140 0 50 20, 5 80 50 20");
    Canvas::SetRight(*rechts, 20);
    EXPECT_EQ(Lagen(*panel, 200, 100), "130 0 50 20, 5 80 50 20");
    // Moving the child arranged it again without a second measure.
    EXPECT_EQ(rechts->Messungen, 1);
}

TEST(UniformGrid, TeiltGleichmaessig) {
    auto panel = Tafel<UniformGrid>({K(10, 10), K(20, 5), Versteckt(99, 99), K(1, 1), K(1, 1), K(1, 1)});
    // Five visible children make a grid of 3 by 3, and each cell takes the largest wishes, 20 by
    // 10.
    EXPECT_EQ(Wunsch(*panel, 300, 300), "60 30");
    EXPECT_EQ(Lagen(*panel, 300, 300),
              "0 0 100 100, 100 0 100 100, 0 0 0 0, 200 0 100 100, 0 100 100 100, 100 100 100 100");
    panel->SetColumns(3);
    panel->SetFirstColumn(2);
    // The first row starts in column 2, so 2 + 5 = 7 cells are needed, which makes three rows.
    EXPECT_EQ(Lagen(*panel, 300, 300),
              "200 0 100 100, 0 100 100 100, 0 0 0 0, 100 100 100 100, 200 100 100 100, 0 200 100 100");

    Meldungen meldungen;
    // Both numbers together far exceed the limit; two layouts at different widths must still give
    // a single message.
    panel->SetRows(100'000);
    panel->SetColumns(100'000);
    Lagen(*panel, 300, 300);
    Lagen(*panel, 400, 300);
    EXPECT_EQ(meldungen.Texte,
              std::vector<std::u16string>{u"Das Raster hätte mehr als 1000000 Zellen (Rows × Columns); die "
                                          u"Zeilen werden begrenzt."});
}

TEST(AbsoluteLayout, RechnetAnteile) {
    auto in = [](Rect grenzen, AbsoluteLayoutFlags flags) {
        return [=](auto& k) {
            AbsoluteLayout::SetLayoutBounds(k, grenzen);
            AbsoluteLayout::SetLayoutFlags(k, flags);
        };
    };
    using enum AbsoluteLayoutFlags;
    auto panel = Tafel<AbsoluteLayout>({K(40, 20, in({0.5, 0.5, -1, -1}, PositionProportional)),
                                        K(40, 20, in({1, 10, 0.25, 30}, XProportional | WidthProportional))});
    EXPECT_EQ(Wunsch(*panel, 200, 100), "40 40");
    // A proportional position shares out the space left beside the child: 0.5 * (200 - 40) = 80.
    // The second is 0.25 * 200 = 50 wide and so stands at 1 * (200 - 50) = 150. A size of -1
    // leaves the child its own wish.
    EXPECT_EQ(Lagen(*panel, 200, 100), "80 40 40 20, 150 10 50 30");
    // Positions must be finite, and so must sizes; a negative size other than -1 is refused too.
    for (const Rect r : {Rect{Unendlich, 0, 1, 1}, Rect{0, 0, -2, 1}, Rect{0, 0, 1, Unendlich}})
        EXPECT_NE(Fehlertext([&] { AbsoluteLayout::SetLayoutBounds(*panel, r); }), "");
}

TEST(AnchorPanel, HaeltAbstandZuDenKanten) {
    using enum AnchorStyles;
    auto anker = [](AnchorStyles wert) {
        return [=](auto& k) {
            AnchorPanel::SetAnchor(k, wert);
            Canvas::SetLeft(k, 10);
        };
    };
    auto panel = Tafel<AnchorPanel>(
        {K(20, 10, anker(Left | Right | Top)), K(20, 10, anker(Right | Bottom)), K(20, 10, anker(None))});
    EXPECT_EQ(Lagen(*panel, 100, 100), "10 0 20 10, 10 0 20 10, 10 0 20 10");
    // The first layout at 100 by 100 serves as the reference, so the panel has grown by 50 and 20.
    // Left and Right together stretch the first child to 20 + 50 = 70, Right and Bottom move the
    // second by the full growth, and None moves the third by half, to 10 + 25 = 35.
    EXPECT_EQ(Lagen(*panel, 150, 120), "10 0 70 10, 60 20 20 10, 35 10 20 10");
    // With 150 as the reference width, a panel of 150 has not grown and all stand where they
    // began.
    panel->SetDesignWidth(150);
    EXPECT_EQ(Lagen(*panel, 150, 100), "10 0 20 10, 10 0 20 10, 10 0 20 10");

    auto an = [](DockStyle seite) { return [=](auto& k) { AnchorPanel::SetDock(k, seite); }; };
    auto gedockt = Tafel<AnchorPanel>(
        {K(5, 5, an(DockStyle::Fill)), K(20, 10, an(DockStyle::Top)), K(30, 10, an(DockStyle::Left))},
        [](auto& p) {
            p.SetPadding({1, 2, 3, 4});
        });
    EXPECT_EQ(Wunsch(*gedockt, 200, 100), "54 21");
    // Docking goes from the last child to the first: Left takes the full height inside the
    // padding, Top the width left over, and Fill the remainder.
    EXPECT_EQ(Lagen(*gedockt, 200, 100), "31 12 166 84, 31 2 166 10, 1 2 30 94");
}

} // namespace
} // namespace Tervan::UI::Layout
