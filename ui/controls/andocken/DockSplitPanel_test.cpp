/*
 * Lays out split panels of bordered children and checks the lengths that result, first through
 * Measure and Arrange directly, then in a probe window with pointer and key input. Teilung builds
 * a panel from lengths, minimums and visibility, and Laengen turns what was laid out into one text
 * to compare. Each gap takes 4, so a window of 1208 leaves three children 1200 to share. A gap is
 * grasped at its middle, 2 behind the end of the child before it. In a window, Bilder has to run
 * before lengths are read.
 */
#include "ui/controls/andocken/DockSplitPanel.h"

#include "ui/controls/andocken/Dockprobe.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using Layout::GridLength;

// Where a case names no minimum, 40 holds, which is where the 40s in the expected texts come from.
struct Teil {
    GridLength Laenge;
    double Min = 40;
    bool Sichtbar = true;
};

Ref<DockSplitPanel> Teilung(std::initializer_list<Teil> teile) {
    auto panel = Neu<DockSplitPanel>();
    // Without rounding to whole pixels, uneven shares such as 173.7 can be told apart.
    panel->SetUseLayoutRounding(false);
    for (const Teil& teil : teile) {
        auto kind = Neu<Border>();
        DockSplitPanel::SetLength(*kind, teil.Laenge);
        DockSplitPanel::SetMinLength(*kind, teil.Min);
        kind->SetVisibility(teil.Sichtbar ? Visibility::Visible : Visibility::Collapsed);
        panel->FuegeHinzu(kind);
    }
    return panel;
}

/// The lengths of the visible children.
std::string Laengen(const DockSplitPanel& panel) {
    // Width is the length here because Teilung leaves the orientation alone, and the children then
    // stand in a row.
    std::vector<double> laengen;
    for (const auto& kind : panel.Kinder<UIElement>())
        if (kind.Visibility() == Visibility::Visible)
            laengen.push_back(std::round(kind.Lage().Width * 10) / 10);
    std::string text;
    for (const double laenge : laengen)
        text += (text.empty() ? "" : " ") + NachUtf8(WertText(laenge));
    return text;
}

TEST(DockSplitPanel, VerteiltDenPlatz) {
    const auto stern = GridLength::Star(), fest = GridLength::Pixel(250);
    struct Fall {
        double Breite;
        std::initializer_list<Teil> Teile;
        std::string Erwartet;
    };
    // In the third case equal shares of 392 would give the last child about 131, so it gets its
    // 300 and the others halve the remaining 92. In the fourth, 500 has to fit into 296, and the
    // missing 204 is taken in proportion to what each has above its minimum, 260 and 160: 300 -
    // 204 * 260 / 420 = 173.7. In the fifth the minimums exceed the width and are kept all the
    // same.
    for (const Fall& fall : {
             Fall{1004, {{stern}, {stern}}, "500 500"},
             Fall{1000, {{fest}, {stern}}, "250 746"},
             Fall{400, {{stern}, {stern}, {stern, 300}}, "46 46 300"},
             Fall{300, {{GridLength::Pixel(300)}, {GridLength::Pixel(200)}}, "173,7 122,3"},
             Fall{100, {{fest, 60}, {stern, 80}}, "60 80"},
             Fall{504, {{stern}, {fest, 40, false}, {stern}}, "250 250"},
             Fall{500, {{fest, 40, false}}, ""},
             Fall{Unendlich, {{fest}, {stern}}, "250 40"},
         }) {
        auto panel = Teilung(fall.Teile);
        panel->Measure({fall.Breite, 100});
        panel->Arrange({0, 0, fall.Breite, 100});
        EXPECT_EQ(Laengen(*panel), fall.Erwartet) << fall.Breite;
    }
}

TEST(DockSplitPanel, ZiehenHaeltGrenzenUndVerhaeltnisse) {
    auto panel = Teilung({{GridLength::Star()}, {GridLength::Star()}, {GridLength::Pixel(200)}});
    Hosts::Probefenster fenster(panel, 1208, 100); // 500, 500, 200
    // Needs at least one target. The button is let go where the last move ended, so the release
    // adds no way of its own.
    auto ziehe = [&](double von, std::initializer_list<double> nach) {
        fenster->Druecke(Point{von, 50});
        for (const double x : nach)
            fenster->Bewege({x, 50});
        fenster->Lasse({*(nach.end() - 1), 50});
        fenster->Bilder();
        return Laengen(*panel);
    };
    EXPECT_EQ(ziehe(502, {552, 602}), "600 400 200");
    // The two stars still add up to 2 after the drag: 600 of 1000 makes 1.2.
    EXPECT_EQ(DockSplitPanel::GetLength(panel->Children[0]), GridLength::Star(1.2));
    EXPECT_EQ(ziehe(602, {5000, 602}), "600 400 200") << "reckoned from the start, however far it went";
    EXPECT_EQ(ziehe(602, {5000}), "960 40 200");
    // The middle child already stands at 40, and the first one is not made to give way in its
    // place.
    EXPECT_EQ(ziehe(1006, {906}), "960 40 200") << "no room";
    EXPECT_EQ(ziehe(962, {502}), "500 500 200");
    EXPECT_EQ(ziehe(1006, {906}), "500 400 300");
    EXPECT_EQ(ziehe(100, {300}), "500 400 300") << "on a child, not on a gap";
    fenster->Bewege({502, 50});
    EXPECT_EQ(fenster->Cursor()->Art(), Eingabe::CursorArt::SizeWE);
    fenster->Bewege({300, 50});
    EXPECT_EQ(fenster->Cursor()->Art(), Eingabe::CursorArt::Arrow);
    // The maximum is what both neighbours have less the minimum of the second: 500 + 400 - 40.
    EXPECT_EQ(panel->LiesTrenner(0), (DockSplitPanel::Trennerstand{500, 40, 860}));
    EXPECT_FALSE(panel->LiesTrenner(2));

    fenster->Druecke(Point{502, 50});
    // With the first child gone, number 0 means the gap between the other two, so the drag must
    // not go on with it.
    panel->Children[0].SetVisibility(Visibility::Collapsed);
    fenster->Bilder();
    const std::string vorher = Laengen(*panel);
    fenster->Bewege({600, 50});
    fenster->Bilder();
    EXPECT_EQ(Laengen(*panel), vorher) << "not the lengths of those that were dragged";
}

/// A window manager may do that, or a key.
TEST(DockSplitPanel, EinFensterWaechstWaehrendDesZiehens) {
    auto panel = Teilung({{GridLength::Star()}, {GridLength::Pixel(500)}, {GridLength::Pixel(200)}});
    Hosts::Probefenster fenster(panel, 1208, 100); // 500, 500, 200
    fenster->Druecke(Point{502, 50});
    fenster->SetzeGroesse({2208, 100});
    fenster->Bilder();
    // The pair now has 2000 to share. At 1202 the gap is under the pointer again, with 1200 before
    // it, and the pixel child behind the pair keeps its 200.
    for (const auto& [x, laengen] : {std::pair(5000, "1960 40 200"), {1202, "1200 800 200"}}) {
        fenster->Bewege({double(x), 50});
        fenster->Bilder();
        EXPECT_EQ(Laengen(*panel), laengen);
    }
}

TEST(DockSplitPanel, EscapeHoltDieLaengenZurueck) {
    auto panel = Teilung({{GridLength::Star()}, {GridLength::Star()}, {GridLength::Pixel(200)}});
    Hosts::Probefenster fenster(panel, 1208, 100); // 500, 500, 200
    fenster->Druecke(Point{502, 50});
    fenster->Bewege({602, 50});
    fenster->Bilder();
    // The button is still down after Escape, yet neither the next move nor the release may resume
    // the drag. The length must come back as a star too, not as 500 pixels.
    fenster->Taste(Eingabe::Key::Escape);
    fenster->Bewege({702, 50});
    fenster->Lasse({702, 50});
    fenster->Bilder();
    EXPECT_EQ(Laengen(*panel), "500 500 200");
    EXPECT_EQ(DockSplitPanel::GetLength(panel->Children[0]), GridLength::Star());
}

/// Tools at both sides of documents that can't get narrower.
TEST(DockSplitPanel, WasKeinenPlatzHatBleibtBeimZiehenWieEsIst) {
    auto panel = Teilung({{GridLength::Pixel(280)}, {GridLength::Star(), 320}, {GridLength::Pixel(300)}});
    Hosts::Probefenster fenster(panel, 708, 100);
    fenster->Bilder();
    // 900 has to fit into 700, and only the tools can give: 280 - 200 * 240 / 500 = 184 and 300 -
    // 200 * 260 / 500 = 196, around 320.
    const std::string vorher = Laengen(*panel);
    const double trenner = panel->TrennerLage(0).X + 2;
    fenster->Druecke({trenner, 50});
    for (const double weg : {60, -40, 60}) { // wider, narrower, and wider again
        fenster->Bewege({trenner + weg, 50});
        fenster->Bilder();
        EXPECT_EQ(Laengen(*panel) == vorher, weg > 0) << Laengen(*panel) << ", before " << vorher;
    }
}

TEST(DockSplitPanel, WerAmMinimumStehtBekommtWasManIhmGibt) {
    auto nach = [](std::initializer_list<Teil> teile, double breite, double wert) {
        auto panel = Teilung(teile);
        Hosts::Probefenster fenster(panel, breite, 100);
        fenster->Bilder();
        panel->SetzeTrenner(0, wert);
        fenster->Bilder();
        return Laengen(*panel);
    };
    // The weak star's share would be about 5, so it stands at 40 beside 460 before the splitter is
    // set.
    EXPECT_EQ(nach({{GridLength::Star(10)}, {GridLength::Star(0.1)}}, 504, 360), "360 140");
    const auto fest = GridLength::Pixel(420);
    // Starts as 330, 40 and 330. The first two have 370 together, so 230 leaves 140, and the third
    // is not touched.
    EXPECT_EQ(nach({{fest}, {GridLength::Star()}, {fest}}, 708, 230), "230 140 330");
}

} // namespace
} // namespace Tervan::UI::Controls
