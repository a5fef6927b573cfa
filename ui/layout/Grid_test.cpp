/*
 * Checks how a grid sizes its tracks, where it puts children and how often it measures them.
 * Gitter builds a grid from column and row lengths, and In makes a child with its cell already
 * set. Wunsch only measures, while Lagen runs a full layout, so Spalten gives meaningful widths
 * only after Lagen.
 */
#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/layout/Grid.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/WrapPanel.h"

namespace Tervan::UI::Layout {
namespace {

const auto Auto = GridLength::Auto();
GridLength Px(double laenge) { return GridLength::Pixel(laenge); }
GridLength Stern(double gewicht = 1) { return GridLength::Star(gewicht); }

// The definitions go in before the children, as Tafel calls the function first. An empty list
// leaves that axis without definitions.
Ref<Grid> Gitter(const std::vector<GridLength>& spalten, const std::vector<GridLength>& zeilen,
                 const std::vector<Ref<UIElement>>& kinder) {
    return Tafel<Grid>(kinder, [&](Grid& gitter) {
        for (const auto breite : spalten) {
            auto spalte = Neu<ColumnDefinition>();
            spalte->SetWidth(breite);
            gitter.ColumnDefinitions.Add(spalte);
        }
        for (const auto hoehe : zeilen) {
            auto zeile = Neu<RowDefinition>();
            zeile->SetHeight(hoehe);
            gitter.RowDefinitions.Add(zeile);
        }
    });
}

// The cell is captured by value and set before the child joins a grid. Spans default to one track.
template <typename T = Klotz>
Ref<T> In(int spalte, int zeile, double breite, double hoehe, int spalten = 1, int zeilen = 1) {
    return K<T>(breite, hoehe, [=](auto& k) {
        Grid::SetColumn(k, spalte);
        Grid::SetRow(k, zeile);
        Grid::SetColumnSpan(k, spalten);
        Grid::SetRowSpan(k, zeilen);
    });
}

// Each width is followed by a space, the last one too, so the expected texts end in one.
std::string Spalten(const Grid& gitter) {
    std::string text;
    for (const auto& spalte : gitter.ColumnDefinitions)
        text += Zahlen({spalte->ActualSize()}) + " ";
    return text;
}

TEST(Grid, Spaltenbreiten) {
    // Shares of the rest: 300 less 60 leaves 240, split 80 to 160. No weight at all: the content
    // wants 50 beside the fixed 10, but the tracks only come to 10, so the grid wants no more.
    // Fixed tracks: a span of 5 is cut to 2, and the automatic column takes the 80 that 20 leaves
    // of 100. Without row definitions the height comes from a single star row.
    struct {
        const char* Was;
        std::vector<GridLength> Breiten;
        std::vector<Ref<UIElement>> Kinder;
        const char *Wunsch, *Spalten;
    } const faelle[] = {
        {"shares of the rest", {Auto, Stern(1), Stern(2)}, {In(0, 0, 60, 1)}, "60 1", "60 80 160 "},
        {"shares want what their content wants", {Stern()}, {In(0, 0, 50, 1)}, "50 1", "300 "},
        {"no weight at all", {Stern(0), Px(10)}, {In(0, 0, 50, 1)}, "10 1", "0 10 "},
        {"beyond the last track", {Px(10), Px(20), Px(30)}, {In(7, 0, 5, 1)}, "60 1", "10 20 30 "},
        {"two share the excess",
         {Auto, Auto},
         {In(0, 0, 100, 1, 2), In(0, 0, 40, 1), In(1, 0, 10, 1)},
         "100 1",
         "65 35 "},
        {"overlapping shares want no more than there is",
         {Stern(), Stern(), Stern()},
         {In(0, 0, 100, 1), In(0, 0, 200, 1, 2), In(1, 0, 200, 1, 2)},
         "300 1",
         "100 100 100 "},
        {"fixed tracks don't grow", {Px(20), Auto}, {In(0, 0, 100, 1, 5)}, "100 1", "20 80 "},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(fall.Was);
        // A new grid for each case, so that no sizes from the last one carry over.
        auto gitter = Gitter(fall.Breiten, {}, fall.Kinder);
        EXPECT_EQ(Wunsch(*gitter, 300, 300), fall.Wunsch);
        Lagen(*gitter, 300, 300);
        EXPECT_EQ(Spalten(*gitter), fall.Spalten);
    }
}

TEST(Grid, GrenzenDerAnteile) {
    auto gitter = Gitter({Stern(), Stern(), Stern()}, {}, {In(1, 0, 5, 5, 2)});
    gitter->ColumnDefinitions[0].SetMinWidth(200);
    gitter->ColumnDefinitions[1].SetMaxWidth(20);
    EXPECT_EQ(Lagen(*gitter, 300, 10), "200 0 100 10");
    EXPECT_EQ(Spalten(*gitter), "200 20 80 ");
    // The maximum is raised to 200. Of 600 each share gets 200 and the second is cut to 20; of the
    // remaining 580 the first may take only 200 of its 290, which leaves 380 for the third.
    gitter->ColumnDefinitions[0].SetMaxWidth(50); // below the minimum: without effect
    Lagen(*gitter, 600, 10);
    EXPECT_EQ(Spalten(*gitter), "200 20 380 ");
}

TEST(Grid, OhneEndeZaehltDerInhalt) {
    auto gitter = Gitter({Stern(), Stern()}, {}, {In(0, 0, 40, 5), In(1, 0, 10, 5)});
    // The horizontal stack measures the grid without an end to the width, so the star columns take
    // the size of their content.
    auto stapel = Tafel<HorizontalStackLayout>({gitter});
    Lagen(*stapel, 300, 10);
    EXPECT_EQ(Spalten(*gitter), "40 10 ");
    // Now there is more room than the content needs. Half of 60 would be too little for the first
    // column, so it keeps 40 and the second gets the other 20.
    gitter->SetMinWidth(60);
    Lagen(*stapel, 300, 10);
    EXPECT_EQ(Spalten(*gitter), "40 20 ");
}

TEST(Grid, AnteileWachsenMitDemWasUeberIhnenLiegt) {
    auto gitter =
        Gitter({Auto, Stern()}, {Auto, Auto}, {In(0, 0, 200, 20, 2), In(0, 1, 50, 20), In(1, 1, 60, 20)});
    // The automatic column needs 50 and the share 60, so the child over both lacks 90. The share
    // notes it and wants 150, which makes 200; the two rows add up to 40.
    EXPECT_EQ(Wunsch(*gitter, 400, 100), "200 40");
}

// The text gets what the button leaves, wherever the two stand.
TEST(Grid, TextNebenAutomatischerSpalte) {
    // Row lengths decide in which order cells can be measured, so the same pair is tried with
    // several of them. The empty list stands for a grid without row definitions.
    const std::vector<std::vector<GridLength>> zeilen{{}, {Auto}, {Stern()}, {Px(50)}, {Auto, Stern()}};
    for (const auto& hoehen : zeilen)
        for (int zeile = 0; zeile < std::max(1, int(hoehen.size())); zeile++) {
            SCOPED_TRACE(testing::Message() << hoehen.size() << " rows, row " << zeile);
            // The text comes first among the children though its width depends on the button after
            // it. Measuring in child order would offer it the wrong width or take a second
            // measure.
            auto text = In<Absatz>(1, 0, 400, 10);
            auto knopf = In(0, zeile, 100, 10);
            Lagen(*Gitter({Auto, Stern()}, hoehen, {text, knopf}), 300, 100);
            // What the button's 100 leaves of 300.
            EXPECT_EQ(text->Vorgabe.Width, 200);
            EXPECT_EQ(text->Messungen, 1);
            EXPECT_EQ(knopf->Messungen, 1);
        }
    // Over both columns it wraps at the edge of the grid.
    auto ueberschrift = In<Absatz>(0, 0, 400, 10, 2);
    EXPECT_EQ(Lagen(*Gitter({Auto, Stern()}, {Auto, Stern()}, {ueberschrift, In(0, 1, 100, 10)}), 200, 100),
              "0 0 200 20, 0 20 100 80");
}

TEST(Grid, TextBrichtUmWoSeineSpalteEndet) {
    for (const auto breite : {Auto, Stern()})
        for (const auto hoehe : {Auto, Stern()}) {
            auto gitter = Gitter({breite}, {hoehe, Auto}, {In<Absatz>(0, 0, 400, 10), In(0, 1, 50, 10)});
            // The stack sets no end to the width, so this maximum is the only thing that makes the
            // text wrap: 4000 of area at 100 is 40 high, and the row below adds 10.
            gitter->ColumnDefinitions[0].SetMaxWidth(100);
            auto stapel = Tafel<HorizontalStackLayout>({gitter});
            EXPECT_EQ(Wunsch(*stapel, 300, 300), "100 50");
        }
}

// A side bar whose width depends on its height, which depends on a header whose height depends on the width.
TEST(Grid, SpalteHaengtVonZeileAb) {
    auto leiste = Tafel<WrapPanel>({K(50, 40), K(50, 40)}, [](auto& w) {
        w.SetOrientation(Orientation::Vertical);
        Grid::SetRow(w, 1);
    });
    auto kopf = In<Absatz>(1, 0, 150, 30);
    auto inhalt = In(1, 1, 10, 10);
    // The header gets 100 of the width and is 4500 / 100 = 45 high, which leaves 55 for the side
    // bar. Its two blocks would need 80 on top of each other, so they stand side by side and take
    // the 100 that the header was reckoned with.
    EXPECT_EQ(Lagen(*Gitter({Auto, Stern()}, {Auto, Stern()}, {leiste, kopf, inhalt}), 200, 100),
              "0 45 100 55, 100 0 100 45, 100 45 100 55");
    // The content lies in shares on both axes, so it can wait until the side bar and the header
    // have settled.
    EXPECT_EQ(inhalt->Messungen, 1);
}

TEST(Grid, UnveraendertKostetNichts) {
    auto a = In(0, 0, 10, 10), b = In(1, 0, 10, 10);
    auto gitter = Gitter({Auto, Stern()}, {}, {a, b});
    Lagen(*gitter, 100, 100);
    Lagen(*gitter, 100, 100);
    // Both setters get the value that is already there, which must not open the layout again.
    Grid::SetColumn(*a, 0);
    gitter->ColumnDefinitions[0].SetWidth(Auto);
    EXPECT_FALSE(gitter->IstLayoutOffen());
    // Only the child that asked for it is measured again; its neighbour stays at one measure.
    b->InvalidateMeasure();
    Lagen(*gitter, 100, 100);
    EXPECT_EQ(a->Messungen, 1);
    EXPECT_EQ(b->Messungen, 2);
}

TEST(Grid, Definitionen) {
    auto spalte = Neu<ColumnDefinition>();
    {
        // The inner block ends the grid's life while the definition lives on outside it.
        auto gitter = Gitter({}, {}, {In(0, 0, 10, 10)});
        gitter->ColumnDefinitions.Add(spalte);
        // A definition can belong to one grid at a time, since it holds the size and offset of its
        // track.
        EXPECT_EQ(
            Fehlertext([&] { Gitter({}, {}, {})->ColumnDefinitions.Add(spalte); }),
            "InvalidOperationException: Die Definition gehört schon zu einem Grid; zuerst dort entfernen.");
        Lagen(*gitter, 100, 100);
        EXPECT_EQ(spalte->ActualSize(), 100);
    }
    EXPECT_EQ(spalte->ActualSize(), 0); // the grid is gone
    spalte->SetWidth(Px(7));
    // Doesn't throw, as the first grid let go of the definition when it died.
    Gitter({}, {}, {})->ColumnDefinitions.Add(spalte);

    EXPECT_EQ(Fehlertext([&] { spalte->SetMinWidth(-1); }),
              "ArgumentException value: Das Minimum -1 muss endlich und ≥ 0 sein.");
    // Compares only the kind of error and the parameter, the first 24 characters, and leaves the
    // wording open.
    EXPECT_EQ(Fehlertext([&] { spalte->SetMaxWidth(Unbestimmt); }).substr(0, 24), "ArgumentException value:");
    EXPECT_EQ(Fehlertext([] { Px(-2); }),
              "ArgumentException einheiten: Der Wert -2 ist keine gültige Länge (endlich, ≥ 0).");
    EXPECT_EQ(
        NachUtf8(WertText(Stern(2))),
        "GridLength { Value = 2, GridUnitType = Star, IsAbsolute = False, IsAuto = False, IsStar = True }");
}

} // namespace
} // namespace Tervan::UI::Layout
