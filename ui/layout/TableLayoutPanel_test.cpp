#include "basis/proben/Testfehler.h"
#include "ui/layout/AnchorPanel.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/TableLayoutPanel.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Layout {
namespace {

std::function<void(Klotz&)> Zelle(int spalte, int zeile, int spalten = 1) {
    return [=](Klotz& k) {
        TableLayoutPanel::SetColumn(k, spalte);
        TableLayoutPanel::SetRow(k, zeile);
        TableLayoutPanel::SetColumnSpan(k, spalten);
    };
}

TEST(TableLayoutPanel, FuelltDerReiheNach) {
    struct {
        int Spalten, Zeilen;
        std::vector<Ref<UIElement>> Kinder;
        const char* Lagen;
    } const faelle[] = {
        {0, 0, {K(9, 5), K(9, 5)}, "0 0 9 5, 0 5 9 5"},
        {2, 0, {K(9, 5), K(9, 5), K(9, 5)}, "0 0 9 5, 9 0 9 5, 0 5 9 5"},
        {0, 2, {K(9, 5), K(9, 5), K(9, 5)}, "0 0 9 5, 0 5 9 5, 9 0 9 5"},
        {2, 0, {K(9, 5), K(9, 5, Zelle(0, 0)), K(9, 5, Zelle(0, 0))}, "9 0 9 5, 0 0 9 5, 0 0 9 5"},
        {2, 0, {K(9, 5, Zelle(-1, 1)), K(9, 5), K(9, 5), K(9, 5)}, "0 5 9 5, 0 0 9 5, 9 0 9 5, 9 5 9 5"},
        // What can never fit where it wants to stand goes where there is room.
        {2, 0, {K(9, 5, Zelle(7, -1)), K(9, 5, Zelle(1, -1, 2))}, "0 0 9 5, 0 5 9 5"},
    };
    for (const auto& [spalten, zeilen, kinder, lagen] : faelle) {
        auto tafel = Tafel<TableLayoutPanel>(kinder);
        tafel->SetColumnCount(spalten);
        tafel->SetRowCount(zeilen);
        EXPECT_EQ(Lagen(*tafel, 100, 100), lagen);
    }
}

TEST(TableLayoutPanel, Spaltenarten) {
    auto tafel =
        Tafel<TableLayoutPanel>({K(10, 5), K(60, 5), K(10, 5)}, [](auto& t) { t.SetColumnCount(3); });
    auto stil = [](SizeType art, double breite) {
        auto neu = Neu<ColumnStyle>();
        neu->SetSizeType(art);
        neu->SetWidth(breite);
        return neu;
    };
    tafel->ColumnStyles.Add(stil(SizeType::Absolute, 50));
    tafel->ColumnStyles.Add(stil(SizeType::Percent, 30));
    tafel->ColumnStyles.Add(stil(SizeType::Percent, 10));
    EXPECT_EQ(Lagen(*tafel, 250, 10), "0 0 10 5, 50 0 60 5, 200 0 10 5");
    EXPECT_EQ(Wunsch(*tafel, Unendlich, 10), "130 5");

    auto alter = Ref<ColumnStyle>(&tafel->ColumnStyles[0]), neuer = stil(SizeType::Absolute, 20);
    tafel->ColumnStyles.Replace(0, neuer);
    EXPECT_EQ(Wunsch(*tafel, Unendlich, 10), "100 5");
    neuer->SetWidth(30);
    EXPECT_EQ(Wunsch(*tafel, Unendlich, 10), "110 5");
    EXPECT_EQ(Fehlertext([&] { tafel->ColumnStyles.Replace(1, neuer); }),
              "InvalidOperationException: Der Stil gehört schon zu einem TableLayoutPanel.");
    EXPECT_EQ(Fehlertext([&] { tafel->ColumnStyles.Replace(1, nullptr); }).substr(0, 27),
              "ArgumentNullException item:");
    EXPECT_EQ(Fehlertext([&] { neuer->SetWidth(-1); }),
              "ArgumentOutOfRangeException wert: Eine Grösse ist endlich und nicht negativ.");
    tafel->ColumnStyles.Add(alter);
}

TEST(TableLayoutPanel, InDerZelle) {
    auto mitte = K(10, 4, [](auto& k) { AnchorPanel::SetAnchor(k, AnchorStyles::None); });
    auto rechts = K(10, 4, [](auto& k) { AnchorPanel::SetAnchor(k, AnchorStyles::Right); });
    auto unten = K(10, 4, [](auto& k) { AnchorPanel::SetDock(k, DockStyle::Bottom); });
    auto tafel = Tafel<TableLayoutPanel>({K(50, 20), mitte, rechts, unten});
    for (const auto& kind : {mitte, rechts, unten})
        Zelle(0, 0)(*kind);
    Zelle(0, 0)(static_cast<Klotz&>(tafel->Children[0]));
    EXPECT_EQ(Lagen(*tafel, 100, 100), "0 0 50 20, 20 8 10 4, 40 8 10 4, 0 16 50 4");
    AnchorPanel::SetDock(*mitte, DockStyle::Fill);
    EXPECT_EQ(Lagen(*tafel, 100, 100), "0 0 50 20, 0 0 50 20, 40 8 10 4, 0 16 50 4");
}

TEST(TableLayoutPanel, Linien) {
    auto tafel = Tafel<TableLayoutPanel>({K(40, 20), K(60, 20)}, [](auto& t) {
        t.SetColumnCount(2);
        t.SetCellBorderStyle(TableLayoutPanelCellBorderStyle::Single);
    });
    EXPECT_EQ(Wunsch(*tafel, 200, 200), "103 22");
    EXPECT_EQ(Lagen(*tafel, 200, 200), "1 1 40 20, 42 1 60 20");
    Media::DrawingContext dc;
    tafel->Zeichne(dc);
    std::string linien;
    const auto liste = dc.Close();
    for (const auto& befehl : liste->Commands())
        if (befehl.Brush) {
            const Rect r = befehl.Geometry->Grenzen();
            linien += Zahlen({r.X, r.Y, r.Width, r.Height}) + ", ";
        }
    EXPECT_EQ(linien, "0 0 1 22, 41 0 1 22, 102 0 1 22, 0 0 103 1, 0 21 103 1, ");
}

TEST(TableLayoutPanel, FesteGroesse) {
    auto tafel = Tafel<TableLayoutPanel>({K(1, 1), K(1, 1), K(1, 1)}, [](auto& t) {
        t.SetColumnCount(2);
        t.SetRowCount(2);
        t.SetGrowStyle(TableLayoutPanelGrowStyle::FixedSize);
    });
    tafel->Children.Add(K(1, 1, Zelle(0, 5)));
    EXPECT_EQ(Fehlertext([&] { tafel->Children.Add(K(1, 1)); }),
              "ArgumentException kind: Das TableLayoutPanel ist voll (2 × 2 Zellen, GrowStyle FixedSize).");
    EXPECT_EQ(tafel->Children.Count(), 4u);
}

} // namespace
} // namespace Tervan::UI::Layout
