/*
 * Tests the three splitting controls through a sample window or direct layout calls: input goes
 * in, and column lengths, area sizes or recorded events are compared. The grid tests share a
 * fixture of three columns, the dock tests one with a docked neighbour, and the container tests
 * build their own object. Expected positions follow from bars that are 4 wide; in the container
 * and dock tests, also from a least area size of 25. Sizes are read after the window or the test
 * has run a layout.
 */
#include "ui/controls/teiler/SplitContainer.h"
#include "ui/controls/teiler/Splitter.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Layout;
using Eingabe::Key;

// The grey value tells neighbouring areas apart in the kept pictures.
Ref<Border> Flaeche(uint8_t grau) {
    auto flaeche = Neu<Border>();
    flaeche->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, grau, grau, grau}));
    return flaeche;
}

/// A splitter over the border between the first two of three columns, 400 wide.
struct GridSplitterTest : testing::Test {
    GridSplitterTest() {
        // Of the 500 in the window, 100 are fixed; the other 400 are shared 1 to 3, which gives
        // 100 and 300.
        for (const GridLength breite : {GridLength::Star(), GridLength::Star(3), GridLength::Pixel(100)}) {
            auto spalte = Neu<ColumnDefinition>();
            spalte->SetWidth(breite);
            raster->ColumnDefinitions.Add(spalte);
        }
        teiler->SetWidth(4);
        raster->FuegeHinzu(teiler);
    }
    /// The widths of the columns, then their lengths.
    std::string Spalten() {
        // Runs the pending layout first; without it, ActualSize would still be that of the
        // previous state.
        fenster->Bilder();
        std::string text;
        for (const auto& spalte : raster->ColumnDefinitions)
            text += Zahlen({spalte->ActualSize()}) + " ";
        for (const auto& spalte : raster->ColumnDefinitions)
            text += " " + Zahlen({spalte->Width().Value}) + (spalte->Width().IsStar() ? "*" : "");
        return text;
    }
    // Leaves the button down, so that a test can look at the state in mid-drag, move on, cancel or
    // release.
    void Ziehe(double weg) {
        const Point start = fenster->Mitte(*teiler);
        fenster->Druecke(start);
        fenster->Bewege({start.X + weg, start.Y});
    }
    void Lasse() { fenster->Lasse({0, 0}); }

    Ref<Grid> raster = Neu<Grid>();
    Ref<GridSplitter> teiler = Neu<GridSplitter>();
    // Has to come after raster, which its initializer uses.
    Hosts::Probefenster fenster{raster, 500, 100};
};

TEST_F(GridSplitterTest, TeiltAnteileNeuAufUndLaesstDieUebrigenSpalten) {
    EXPECT_EQ(Spalten(), "100 300 100  1* 3* 100");
    Ziehe(100);
    // One star is worth 100 here, so 200 and 200 become 2* and 2*; the sum of 4* is kept.
    EXPECT_EQ(Spalten(), "200 200 100  2* 2* 100");
    fenster->Taste(Key::Escape);
    EXPECT_EQ(Spalten(), "100 300 100  1* 3* 100");
    // Escape has already put the old lengths back; neither this move nor the release may bring the
    // drag to life again.
    fenster->Bewege({200, 50});
    Lasse();
    EXPECT_EQ(Spalten(), "100 300 100  1* 3* 100") << "the drag is over";

    teiler->Focus();
    fenster->Taste(Key::Right);
    fenster->Taste(Key::Right);
    // The bar moves sideways, so Up leaves it alone. The two steps to the right make 10 each: 100
    // becomes 120, or 1.2*.
    fenster->Taste(Key::Up);
    EXPECT_EQ(Spalten(), "120 280 100  1.2* 2.8* 100");
    // Mirrored, the first column lies to the right of the bar, so a step to the right now takes 10
    // from it.
    raster->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::Right);
    EXPECT_EQ(Spalten(), "110 290 100  1.1* 2.9* 100") << "the bar goes where the arrow points";
}

TEST_F(GridSplitterTest, GehtNurSoweitDieGrenzenReichen) {
    raster->ColumnDefinitions[0].SetWidth(GridLength::Pixel(100));
    raster->ColumnDefinitions[1].SetMinWidth(180);
    teiler->SetDragIncrement(25);
    Spalten();
    // With an increment of 25, a way of 60 counts as 50. The pixel column takes the new width,
    // while its star neighbour keeps 3* and fills what is left.
    Ziehe(60);
    EXPECT_EQ(Spalten(), "150 250 100  150 3* 100");
    // The limit wins over the increment: 400 for both columns less the minimum of 180 leaves 220,
    // although that is no multiple of 25 from the start.
    fenster->Bewege({400, 50});
    EXPECT_EQ(Spalten(), "220 180 100  220 3* 100");
    fenster->Bewege({-400, 50});
    EXPECT_EQ(Spalten(), "4 396 100  4 3* 100") << "its own column stays as wide as the splitter";
    Lasse();
    EXPECT_EQ(teiler->LiesBereich(), (GridSplitter::Bereich{4, 4, 220}));

    // The minimums of 300 and 180 need 480, but both columns together have only 400. The key must
    // then change neither widths nor lengths.
    raster->ColumnDefinitions[0].SetMinWidth(300);
    Spalten();
    teiler->Focus();
    fenster->Taste(Key::Left);
    EXPECT_EQ(Spalten(), "300 180 100  4 3* 100") << "no room for both: nothing moves";
    // Spanning two columns, the splitter no longer stands for one border, and there is no range to
    // report.
    Grid::SetColumnSpan(*teiler, 2);
    EXPECT_FALSE(teiler->LiesBereich());
}

// The first column is held at 100 by its maximum, so a star is worth 200 in the others. Measured
// by that, 60 and 240 become 0.3* and 1.2*, and the third stays 200 with 1*. Sharing the old 2*
// over the pair's 300 instead would give 0.4* and 1.6*, and the third column would shrink to about
// 167.
TEST_F(GridSplitterTest, LaesstDieUebrigenSpaltenAuchWennEineIhreGrenzeVerlaesst) {
    for (const int i : {1, 2})
        raster->ColumnDefinitions[i].SetWidth(GridLength::Star());
    raster->ColumnDefinitions[0].SetMaxWidth(100);
    EXPECT_EQ(Spalten(), "100 200 200  1* 1* 1*");
    Ziehe(-40);
    EXPECT_EQ(Spalten(), "60 240 200  0.3* 1.2* 1*");
    Lasse();
}

TEST_F(GridSplitterTest, ZeigtAufWunschNurWoEsHingeht) {
    teiler->SetShowsPreview(true);
    Spalten();
    Ziehe(100);
    EXPECT_EQ(Spalten(), "100 300 100  1* 3* 100");
    ASSERT_EQ(fenster.Wurzel().Overlays().VisualChildrenCount(), 1u);
    const auto& eintrag = static_cast<OverlayEintrag&>(fenster.Wurzel().Overlays().GetVisualChild(0));
    // The bar starts at 100 - 4 = 96, and the preview stands 100 further right, while the columns
    // have not changed yet.
    EXPECT_EQ(eintrag.Child()->Lage().X, 196);
    // The release must apply the last previewed position, not its own coordinates, and take the
    // preview away.
    Lasse(); // at the left edge: that counts, too, but only with a move
    EXPECT_EQ(Spalten(), "200 200 100  2* 2* 100");
    EXPECT_EQ(fenster.Wurzel().Overlays().VisualChildrenCount(), 0u);
}

TEST_F(GridSplitterTest, HilfsprogrammeVerschiebenIhn) {
    Spalten();
    auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*teiler);
    auto* wert = dynamic_cast<Automation::Provider::IRangeValueProvider*>(
        peer.GetPattern(Automation::PatternInterface::RangeValue));
    // Value, minimum and maximum: the first column can shrink to the splitter's 4 and grow to all
    // of the 400, as its neighbour has no minimum.
    EXPECT_EQ(Zahlen({wert->Value(), wert->Minimum(), wert->Maximum()}), "100 4 400");
    wert->SetValue(150);
    EXPECT_EQ(Spalten(), "150 250 100  1.5* 2.5* 100");
    auto* lage = dynamic_cast<Automation::Provider::ITransformProvider*>(
        peer.GetPattern(Automation::PatternInterface::Transform));
    // Move takes the left edge of the bar, so 96 plus its width of 4 puts the border back at 100.
    lage->Move(96, 0);
    EXPECT_EQ(Spalten(), "100 300 100  1* 3* 100");
    // The peer outlives the splitter's place in the grid; a call then has to fail with a clear
    // message instead of doing nothing.
    raster->Entferne(teiler.get());
    EXPECT_EQ(Fehlertext([&] { wert->SetValue(1); }),
              "InvalidOperationException: Wert setzen ist nicht möglich: Der Teiler hat keine Spuren zu "
              "verschieben.");
}

TEST(SplitContainer, HaeltSichAnGrenzenUndVerhaeltnis) {
    struct Fall {
        double Breite, Distanz;
        FixedPanel Fest;
        double Erwartet, BeiDoppelterBreite;
    };
    // Without a fixed panel the ratio is kept: 50 of 496 becomes 100.40 of 996. A distance of 480
    // is cut to 500 - 4 - 25 = 471. With the second panel fixed at 446, doubling gives 1000 - 4 -
    // 446 = 550. In the narrow case 31 of 56 becomes 64.21 of 116.
    for (const Fall& fall :
         {Fall{500, 50, FixedPanel::None, 50, 100.40}, Fall{500, 480, FixedPanel::Panel1, 471, 471},
          Fall{500, 50, FixedPanel::Panel2, 50, 550}, Fall{60, 50, FixedPanel::None, 31, 64.21}}) {
        auto container = Neu<SplitContainer>();
        // Rounding would hide the fractions that the ratio cases compare.
        container->SetUseLayoutRounding(false);
        container->SetSplitterDistance(fall.Distanz);
        container->SetFixedPanel(fall.Fest);
        auto ordne = [&](double breite) {
            // The second pass shows that the distance has settled and does not drift when layout
            // repeats.
            for (int i = 0; i < 2; i++) {
                container->Measure({breite, 100});
                container->Arrange({0, 0, breite, 100});
            }
            return container->SplitterDistance();
        };
        EXPECT_NEAR(ordne(fall.Breite), fall.Erwartet, 0.01);
        // Goes on from the state the first call left, since the ratio and the fixed sizes come
        // from there.
        EXPECT_NEAR(ordne(fall.Breite * 2), fall.BeiDoppelterBreite, 0.01);
    }
}

TEST(SplitContainer, FolgtDemBenutzerUndFragtVorher) {
    auto container = Neu<SplitContainer>();
    const auto links = Flaeche(200), rechts = Flaeche(100);
    container->SetPanel1(links);
    container->SetPanel2(rechts);
    container->SetSplitterDistance(100);
    container->SetFixedPanel(FixedPanel::Panel1);
    // The log marks a question with "?" and a finished move with "!", so it shows the order and
    // also what did not happen.
    std::string spur;
    bool erlaubt = true, fest = false;
    container->SplitterMoving += [&](SplitContainer& c, SplitterCancelEventArgs& e) {
        spur += Zahlen({e.SplitterDistance}) + "? ";
        e.Cancel = !erlaubt;
        c.SetIsSplitterFixed(fest);
    };
    container->SplitterMoved += [&](SplitContainer& c) { spur += Zahlen({c.SplitterDistance()}) + "! "; };
    Hosts::Probefenster fenster(container, 300, 100);
    fenster->Bilder();
    fenster->BehalteBild(u"SplitContainer_hell");
    auto ziehe = [&](double von, double bis) {
        fenster->Druecke(Point{von, 20});
        fenster->Bewege({bis, 20});
        fenster->Lasse({bis, 20});
        fenster->Bilder();
    };
    // The bar starts at 100 and is gripped 1 further in; that offset stays, so 151 means a
    // distance of 150.
    ziehe(101, 151);
    EXPECT_EQ(links->ActualWidth(), 150);
    erlaubt = false;
    ziehe(151, 101);
    EXPECT_EQ(links->ActualWidth(), 150);
    // The refused drag leaves a question but no finished move.
    EXPECT_EQ(spur, "150? 150! 100? ");

    // A fixed splitter does not even ask, so this drag adds nothing to the log.
    container->SetIsSplitterFixed(true);
    ziehe(151, 101);
    container->SetIsSplitterFixed(false);
    erlaubt = fest = true; // by who is asked: the drag ends there
    ziehe(151, 101);
    EXPECT_EQ(links->ActualWidth(), 100);

    container->SetOrientation(Orientation::Horizontal);
    fenster->Bilder();
    // Of the 100 in height, 4 go to the bar and 25 to the second area.
    EXPECT_EQ(links->ActualHeight(), 71) << "the second area keeps its 25";
    container->SetPanel2Collapsed(true);
    fenster->Bilder();
    EXPECT_EQ(links->ActualHeight(), 100);
    // The last drag was allowed and did move the panel, but fixing the splitter during the
    // question ended it, so no "!" follows.
    EXPECT_EQ(spur, "150? 150! 100? 100? ");
}

/// What is docked left, 200 wide, its splitter, and what fills the rest of 503.
struct SplitterTest : testing::Test {
    SplitterTest() {
        links->SetWidth(200);
        panel->FuegeHinzu(links);
        panel->FuegeHinzu(teiler);
        panel->FuegeHinzu(Flaeche(100));
        teiler->SplitterMoving +=
            [&](Splitter&, const SplitterEventArgs& e) { spur += Zahlen({e.SplitPosition}) + "? "; };
        teiler->SplitterMoved +=
            [&](Splitter&, const SplitterEventArgs& e) { spur += Zahlen({e.SplitPosition}) + "! "; };
        fenster->Bilder();
    }
    Ref<DockPanel> panel = Neu<DockPanel>();
    Ref<Border> links = Flaeche(200);
    Ref<Splitter> teiler = Neu<Splitter>();
    std::string spur;
    Hosts::Probefenster fenster{panel, 504, 100};
};

TEST_F(SplitterTest, VerstelltSeinenNachbarn) {
    // The window's 504 less 4 for the bar and 25 for what fills the rest.
    EXPECT_EQ(teiler->Grenzen(*links).Max, 475);
    teiler->Focus();
    fenster->Taste(Key::Right, Eingabe::ModifierKeys::Shift);
    EXPECT_EQ(spur, "210? 210! ");
    fenster->Druecke(Point{211, 50});
    fenster->Bewege({231, 50});
    EXPECT_EQ(links->Width(), 230);
    // The width goes back to 210 and the later release reports nothing, so "230?" stays without
    // its "!".
    fenster->Taste(Key::Escape);
    fenster->Lasse({231, 50});
    EXPECT_EQ(links->Width(), 210);
    EXPECT_EQ(spur, "210? 210! 230? ");
    // Positions set by code are held to the limits as well: 5 becomes the least size of 25. A
    // value that is not finite is an error instead.
    teiler->SetSplitPosition(5);
    EXPECT_EQ(links->Width(), 25);
    EXPECT_EQ(Fehlertext([&] { teiler->SetSplitPosition(Unbestimmt); }),
              "ArgumentOutOfRangeException value: Die Grösse muss endlich sein.");
    // Kept in a variable because the same callback is needed again to take it off.
    const Rueckruf<Splitter&, const SplitterEventArgs&> genug = [](auto& t, auto&) { t.CancelDrag(); };
    teiler->SplitterMoving += genug;
    fenster->Druecke(Point{26, 50});
    fenster->Bewege({66, 50});
    teiler->SplitterMoving -= genug;
    EXPECT_EQ(links->Width(), 25);

    // With both docked right, the neighbour lies to the right of the bar, so Left widens it from
    // 25 to 35.
    DockPanel::SetDock(*links, Dock::Right);
    DockPanel::SetDock(*teiler, Dock::Right);
    fenster->Taste(Key::Left);
    EXPECT_EQ(links->Width(), 35);
    // The bar and its neighbour now dock at different sides; with nothing to size, the position is
    // -1.
    DockPanel::SetDock(*teiler, Dock::Top);
    EXPECT_EQ(teiler->SplitPosition(), -1);
}

TEST_F(SplitterTest, SiehtHellUndDunkelNachEtwasAus) {
    // The bar covers 200 to 204, so the light picture shows it with the pointer over it.
    fenster->Bewege({201, 50});
    fenster->BehalteBild(u"Splitter_hell");
    panel->SetTheme(&Themes::Fluent::Dunkel());
    teiler->Focus();
    fenster->BehalteBild(u"Splitter_dunkel");
    EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n  Teiler \"Teiler\" = 200 Fokussiert [BereichSetzen]\n");
}

} // namespace
} // namespace Tervan::UI::Controls
