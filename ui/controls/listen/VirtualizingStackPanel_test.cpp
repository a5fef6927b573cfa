/*
 * Checks that the virtualizing panel makes just the rows it needs, puts them in the right place
 * and keeps the view steady while items change. Most tests use a Probeliste, whose rows are as
 * high as the numbers they show, so that positions can be worked out by hand. A change or scroll
 * takes effect in the next layout, which Zeilen() runs before it reports the existing rows.
 * Fehler() then judges a whole laid out list, which lets the random test check states that nobody
 * computed beforehand.
 */
#include "ui/controls/listen/VirtualizingStackPanel.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <random>

namespace Tervan::UI::Controls {
namespace {

using Layout::ScrollViewer;

/// A row as high as the number that it shows.
class Zeile : public FrameworkElement {
    TERVAN_KLASSE(Zeile, FrameworkElement, u"Test")
public:
    double hoehe = 0;

protected:
    // Ignores the offered size, so the height depends on the item alone.
    Size MeasureOverride(Size) override { return {hoehe * 2, hoehe}; }
};

/// Shows numbers as rows of that height, in a panel 200 high.
class Probeliste : public ItemsControl {
    TERVAN_KLASSE(Probeliste, ItemsControl, u"Test")
public:
    // Counts containers made, not rows prepared; while it stands still, scrolling gets by with the
    // containers it has.
    int gemacht = 0;
    // Runs at the end of each preparation, so a test can change the list while the panel is still
    // making rows.
    std::function<void()> beimBereiten;

    VirtualizingStackPanel& Panel() { return *panel_; }
    /// Lays out and gives the rows that exist, as "3-12".
    std::string Zeilen() {
        EXPECT_TRUE(LayoutManager::Aktualisiere(*this, {100, 200}));
        int32_t erste = 0;
        // Finds the first run of existing rows without a gap. In a list without rows both indices
        // end up equal, which gives an empty string.
        while (erste < AnzeigeAnzahl() && !panel_->ContainerFuerIndex(erste))
            erste++;
        int32_t ende = erste;
        while (panel_->ContainerFuerIndex(ende))
            ende++;
        return ende == erste ? "" : std::to_string(erste) + "-" + std::to_string(ende - 1);
    }

protected:
    void Aufbau() override {
        ItemsControl::Aufbau();
        // Positions are compared exactly or to 1e-6, which rounding to pixels would upset.
        SetUseLayoutRounding(false);
        panel_ = Neu<VirtualizingStackPanel>();
        // The lambda holds a plain pointer; panel_ keeps the panel alive and lets tests reach it
        // before the first layout.
        SetItemsPanel(Neu<ItemsPanelTemplate>([panel = panel_.get()] { return panel; }));
    }
    Ref<UIElement> GetContainerForItemOverride() override {
        gemacht++;
        return Neu<Zeile>();
    }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override {
        // An item that is its own container has nothing to copy. Others may get a used container,
        // whose old measure must not survive the new height.
        if (&container != item) {
            static_cast<Zeile&>(container).hoehe = *Entpacke<double>(item);
            container.InvalidateMeasure();
        }
        if (beimBereiten)
            beimBereiten();
    }

private:
    Ref<VirtualizingStackPanel> panel_;
};

/// Many rows that need no memory.
class Rechenliste : public IList {
    TERVAN_KLASSE(Rechenliste, IList, u"Test")
public:
    explicit Rechenliste(
        int32_t anzahl, std::function<double(int32_t)> hoehe = [](int32_t) { return 20; })
        : anzahl_(anzahl), hoehe_(std::move(hoehe)) {}
    int32_t Count() const override { return anzahl_; }
    // The height is computed when asked for, so a million rows cost no more memory than ten.
    Ref<Objekt> Item(int32_t index) const override { return Verpacke(hoehe_(index)); }
    void Wachse() {
        anzahl_++;
        // Listeners aren't told which row is new, as the arguments are left at their defaults.
        Melde({});
    }

private:
    int32_t anzahl_;
    std::function<double(int32_t)> hoehe_;
};

TEST(VirtualizingStackPanel, HatNurDieZeilenInSicht) {
    auto liste = Neu<Probeliste>();
    auto& panel = liste->Panel();
    panel.SetZeilenhoehe(20);
    EXPECT_EQ(liste->Zeilen(), "");
    // Without items the panel still takes the full width, but has no height to scroll.
    EXPECT_EQ(panel.ExtentSize(), Size(100, 0));

    liste->SetItemsSource(Neu<Rechenliste>(100'000));
    // Ten rows of 20 fill the 200, row 10 touches the lower edge, and two more are the buffer.
    // There is nothing above row 0.
    EXPECT_EQ(liste->Zeilen(), "0-12");
    EXPECT_EQ(panel.ExtentSize(), Size(100, 2'000'000));
    panel.SetOffset({7, 1000});
    // 1000 / 20 = 50 is the top row and 60 touches the lower edge; two more on each side give 48
    // to 62. The 7 is dropped, since the panel scrolls only vertically.
    EXPECT_EQ(liste->Zeilen(), "48-62");
    EXPECT_EQ(panel.Offset(), Point(0, 1000));

    // Scrolling uses the same containers again.
    const int gemacht = liste->gemacht;
    // Fifty steps of one row lead from 1000 to 2000. At each step one row leaves and another
    // enters, so no new container is needed.
    for (int i = 0; i < 50; i++) {
        panel.SetOffset({0, panel.Offset().Y + 20});
        liste->Zeilen();
    }
    EXPECT_EQ(liste->gemacht, gemacht);
    EXPECT_EQ(panel.Offset().Y, 2000);

    panel.SetPuffer(0);
    EXPECT_EQ(liste->Zeilen(), "100-110");
    // Far beyond the end, the offset is held at 2'000'000 - 200, which puts row 99990 at the top.
    panel.SetOffset({0, 1e9});
    EXPECT_EQ(liste->Zeilen(), "99990-99999");
    EXPECT_LE(panel.Children.Count(), 10 + 4); // and a few in stock
}

TEST(VirtualizingStackPanel, BringtZeilenInSicht) {
    struct Fall {
        double von;
        int32_t zeile;
        double nach;
    };
    for (const bool fest : {true, false}) {
        auto liste = Neu<Probeliste>();
        auto& panel = liste->Panel();
        if (fest)
            panel.SetZeilenhoehe(40);
        liste->SetItemsSource(Neu<Rechenliste>(1000));
        liste->Zeilen();
        // Changing the height without a layout in between leaves the panel with positions that no
        // longer hold when row 500 is asked for.
        if (fest)
            panel.SetZeilenhoehe(20);
        liste->BringIndexIntoView(500); // where that is, only the next layout knows
        liste->Zeilen();
        // Fixed rows end with row 500 at the top, 500 * 20. Measured ones end with it at the
        // bottom, 10'020 - 200 = 9820.
        EXPECT_EQ(panel.Offset().Y, fest ? 10'000 : 9820);
        // The view moves no further than needed. From 0, row 5 is in sight already, and row 10
        // ends at 220, which takes 20. From 500, row 3 begins above at 60. Indices outside the
        // list, 1000 and -1, change nothing.
        for (const Fall& fall : {Fall{0, 5, 0}, Fall{0, 10, 20}, Fall{0, 999, 19'800}, Fall{500, 3, 60},
                                 Fall{500, 1000, 500}, Fall{500, -1, 500}}) {
            panel.SetOffset({0, fall.von});
            liste->Zeilen();
            liste->BringIndexIntoView(fall.zeile);
            liste->Zeilen();
            EXPECT_EQ(panel.Offset().Y, fall.nach) << "row " << fall.zeile << " from " << fall.von;
        }
    }
    auto hohe = Neu<Probeliste>(); // rows higher than the panel show their beginning
    hohe->SetItemsSource(Neu<Rechenliste>(100, [](int32_t) { return 300; }));
    hohe->BringIndexIntoView(50); // with the first layout
    hohe->Zeilen();
    // Row 50 begins at 50 * 300; showing its end instead would give 15'100.
    EXPECT_EQ(hohe->Panel().Offset().Y, 15'000);
}

/// What is wrong with the rows of a laid out list: they stand without gaps, in order, also among the
/// children, as high as their items say, and fill the view as far as there are items.
std::string Fehler(Probeliste& liste) {
    auto& panel = liste.Panel();
    const int32_t anzahl = liste.AnzeigeAnzahl();
    double unten = 0;
    // Both stay -1 until the first existing row is met, so the checks below can tell that row from
    // those that follow.
    int32_t naechste = -1, vorige = -1;
    for (int32_t i = 0; i < anzahl; i++) {
        auto* zeile = static_cast<Zeile*>(panel.ContainerFuerIndex(i));
        if (!zeile)
            continue;
        const std::string name = "row " + std::to_string(i);
        const double hoehe = *Entpacke<double>(liste.LiesElement(i));
        if (zeile->hoehe != hoehe || zeile->Visibility() != Visibility::Visible)
            return name + " shows something else";
        if (panel.IndexVonContainer(*zeile) != i || zeile->VisualParent() != &panel)
            return name + " is lost";
        // exchange stores the new position and yields the previous one, so positions among the
        // children must rise strictly with the index.
        if (const int32_t stelle = panel.Children.IndexOf(zeile); std::exchange(vorige, stelle) >= stelle)
            return name + " is read too late";
        const Rect lage = zeile->Lage();
        // After the first existing row, each one must have the next index and begin where the one
        // before ended.
        if (naechste >= 0 && (i != naechste || std::abs(lage.Y - unten) > 1e-6))
            return name + " stands apart";
        // Row 0 must lie exactly at minus the offset. Any other first row has to begin at or above
        // the upper edge, or there would be a hole over it.
        if (naechste < 0 && (i == 0 ? std::abs(lage.Y + panel.Offset().Y) > 1e-6 : lage.Y > 0))
            return name + " begins at " + std::to_string(lage.Y);
        if (std::abs(lage.Height - hoehe) > 1e-6)
            return name + " has another height";
        unten = lage.Y + lage.Height;
        naechste = i + 1;
    }
    if (naechste < 0)
        return anzahl ? "no rows" : "";
    // Rows may end before the lower edge only when the items end there too.
    if (naechste < anzahl && unten < 200)
        return "ends at " + std::to_string(unten);
    // A view with room left below must not be scrolled at all, since rows above could fill it.
    if (unten < 200 - 1e-6 && panel.Offset().Y > 0)
        return "scrolled too far: " + std::to_string(unten);
    return "";
}

TEST(VirtualizingStackPanel, FuelltDieSichtBeiAllemWasGeschieht) {
    for (uint32_t saat = 0; saat < 30; saat++) {
        SCOPED_TRACE(saat);
        // The seed alone fixes the whole run, and the trace names it, so a failure can be
        // repeated.
        std::mt19937 zufall(saat);
        // The limit must be above 0 because of the remainder; callers add 1 or check for an empty
        // list first.
        auto zahl = [&](int grenze) { return int(zufall() % grenze); };
        const bool fest = saat % 3 == 0;
        // Measured heights run from 4 to 4 + 2 * 29 = 62, so the average misjudges many rows.
        auto hoehe = [&] { return fest ? 20.0 : 4.0 + zahl(3) * zahl(30); };

        auto liste = Neu<Probeliste>();
        auto& panel = liste->Panel();
        if (fest)
            panel.SetZeilenhoehe(20);
        auto quelle = Neu<ObservableCollection>();
        for (int i = 0; i < 300; i++)
            quelle->Add(hoehe());
        liste->SetItemsSource(quelle);
        auto aendere = [&] {
            const int32_t anzahl = quelle->Count();
            // An empty list can only grow, which also keeps the limits below from being 0.
            if (anzahl == 0 || zahl(3) == 0)
                quelle->Insert(zahl(anzahl + 1), hoehe());
            else if (zahl(40) == 0)
                quelle->Clear();
            else if (zahl(3) == 0)
                quelle->Replace(zahl(anzahl), hoehe());
            else if (zahl(2) == 0)
                quelle->Move(zahl(anzahl), zahl(anzahl));
            else
                quelle->RemoveAt(zahl(anzahl));
        };
        int stoerungen = 0;
        liste->beimBereiten = [&] {
            if (stoerungen > 0 && zahl(5) == 0) {
                // Counted down before the change, so that one layout is disturbed twice at most
                // and can come to an end.
                stoerungen--;
                if (zahl(3))
                    aendere();
                else // all containers must go
                    liste->SetItemTemplate(Neu<DataTemplate>([](Objekt*) { return nullptr; }));
            }
        };
        for (int schritt = 0; schritt < 200; schritt++) {
            if (zahl(8) == 0 && quelle->Count() > 0) { // what is seen stays when another row is appended
                // A disturbance during these layouts could move the rows for good reason and spoil
                // the comparison.
                stoerungen = 0;
                liste->Zeilen();
                int32_t oberste = 0;
                auto* zeile = panel.ContainerFuerIndex(0);
                // Looks for the first row that reaches below the upper edge. Rows without a
                // container are passed over.
                while (!zeile || zeile->Lage().Bottom() <= 0)
                    zeile = panel.ContainerFuerIndex(++oberste);
                const double stelle = zeile->Lage().Y;
                quelle->Add(hoehe());
                liste->Zeilen();
                // Asked for by index again, since the container may stand for another row after
                // the layout.
                ASSERT_NEAR(panel.ContainerFuerIndex(oberste)->Lage().Y, stelle, 1e-6) << "step " << schritt;
            }
            stoerungen = zahl(20) == 0 ? 2 : 0;
            // Three of eight steps scroll by -150 to 149, one jumps, one brings a row into view,
            // which may be one past the end, and three change the items.
            const int was = zahl(8);
            if (was < 3)
                panel.SetOffset({0, panel.Offset().Y + zahl(300) - 150});
            else if (was == 3)
                panel.SetOffset({0, double(zahl(8000))});
            else if (was == 4)
                panel.BringIndexIntoView(zahl(quelle->Count() + 1));
            else
                aendere();
            liste->Zeilen();
            ASSERT_EQ(Fehler(*liste), "") << "step " << schritt;
        }
    }
}

TEST(VirtualizingStackPanel, ZeigtWasHinterLeerenZeilenKommt) {
    auto liste = Neu<Probeliste>();
    liste->SetItemsSource(Neu<Rechenliste>(2000, [](int32_t i) { return i < 300 ? 0 : 35; }));
    // Rows 300 to 305 are 210 high together and fill the view; the buffer adds two on each side.
    // The 300 rows without height must not use up the rows that are made.
    EXPECT_EQ(liste->Zeilen(), "298-307");
}

TEST(VirtualizingStackPanel, ElementeZeigenNurSichSelbst) {
    auto liste = Neu<ItemsControl>();
    liste->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
    const Ref<UIElement> element = Layout::K(10, 20);
    auto container = [&](int32_t index) {
        EXPECT_TRUE(LayoutManager::Aktualisiere(*liste, {100, 200}));
        return liste->ItemContainerGenerator.ContainerFromIndex(index);
    };
    liste->Items().Add(element);
    liste->Items().Add(element); // a mistake, but it must not reach other items
    EXPECT_EQ(container(0), element.get());
    liste->Items().Clear();
    // The panel may hide containers it isn't using, but this element's own visibility belongs to
    // the program and has to survive being taken out and put back.
    element->SetVisibility(Visibility::Collapsed);
    liste->Items().Add(element);
    EXPECT_EQ(container(0), element.get());
    EXPECT_EQ(element->Visibility(), Visibility::Collapsed) << "as the program wants it";
    liste->Items().Clear();
    liste->Items().Add(7);
    // An element that was its own container must not be reused for another item.
    EXPECT_NE(container(0), element.get());
}

TEST(VirtualizingStackPanel, WasManSiehtBleibtStehen) {
    auto liste = Neu<Probeliste>();
    auto& panel = liste->Panel();
    // The first row says little about the others.
    auto quelle = Neu<Rechenliste>(1'000'000, [](int32_t i) { return i ? 20 + i % 13 * 5 : 8; });
    liste->SetItemsSource(quelle);
    liste->Zeilen();
    // The offset rests on an estimated total: heights run from 20 to 80, except for the 8 of the
    // first row.
    panel.SetOffset({0, panel.ExtentSize().Height / 2});
    liste->Zeilen();
    EXPECT_EQ(Fehler(*liste), "");
    int32_t oberste = 400'000;
    while (!panel.ContainerFuerIndex(oberste))
        oberste++;
    // Half of the estimated height has to lead somewhere near the middle row.
    EXPECT_LT(oberste, 600'000);
    const double stelle = panel.ContainerFuerIndex(oberste)->Lage().Y;
    quelle->Wachse();
    liste->Zeilen();
    EXPECT_EQ(Fehler(*liste), "");
    ASSERT_NE(panel.ContainerFuerIndex(oberste), nullptr);
    EXPECT_NEAR(panel.ContainerFuerIndex(oberste)->Lage().Y, stelle, 1e-6);

    panel.SetOffset({0, panel.ExtentSize().Height});
    liste->Zeilen();
    EXPECT_EQ(Fehler(*liste), "");
    // After growing, the last index is 1'000'000. However rough the estimate, its row must end
    // exactly at the lower edge.
    EXPECT_EQ(panel.ContainerFuerIndex(1'000'000)->Lage().Bottom(), 200);
}

TEST(VirtualizingStackPanel, RolltImScrollViewerWieEinEinfachesPanel) {
    // The same numbers must hold without the virtualizing panel and with it.
    for (const bool virtuell : {false, true}) {
        auto liste = Neu<Probeliste>();
        if (!virtuell)
            liste->SetItemsPanel(nullptr);
        Ref<ScrollViewer> sicht;
        liste->SetTemplate(ControlTemplate::Fuer<ItemsControl>([&](ItemsControl&, VorlagenKontext& k) {
            sicht = Neu<ScrollViewer>();
            sicht->SetContent(ItemsControl::ElementPanel(k));
            return sicht;
        }));
        auto quelle = Neu<Rechenliste>(500, [](int32_t i) { return i % 2 ? 10 : 30; });
        liste->SetItemsSource(quelle);
        const Hosts::Probefenster fenster(liste, 100, 200);
        fenster->Bilder();

        auto stelle = [&](int32_t zeile) {
            // Draws first, so that a pending scroll has taken effect; -1 means that the row has no
            // container.
            fenster->Bilder();
            auto* container = liste->ItemContainerGenerator.ContainerFromIndex(zeile);
            return container ? container->LokalZuWurzel().Transform({0, 0}).Y : -1;
        };
        fenster->Rolle({50, 50}, -1);
        // Rows are 30 and 10 high in turn, so row 3 begins at 30 + 10 + 30 = 70, and one wheel
        // step moves the content by 48.
        EXPECT_EQ(stelle(3), 70 - 48);
        liste->BringIndexIntoView(301);
        EXPECT_NEAR(stelle(301), 180, 10); // all of it is seen
        liste->BringIndexIntoView(200);
        EXPECT_EQ(stelle(200), 0);
        sicht->ScrolleZu({0, 1e6});
        // The last row is 10 high and ends at 200; another wheel step cannot move it.
        EXPECT_EQ(stelle(499), 190);
        fenster->Rolle({50, 50}, -1);
        EXPECT_EQ(stelle(499), 190);
        quelle->Wachse();
        liste->BringIndexIntoView(500); // before the new row has a place
        // Row 500 has an even index and is 30 high, so it begins at 200 - 30.
        EXPECT_EQ(stelle(500), 170);
    }
}

} // namespace
} // namespace Tervan::UI::Controls
