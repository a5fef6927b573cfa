/*
 * Checks which items of a tool bar overflow into its menu, how that menu stands in for them, and
 * how a tray orders its bars and lets them be dragged. The tests run in a test window that they
 * resize, click and type into. After a change they call Bilder, directly or through a helper, so
 * that the layout has caught up before they read positions and visibility. Buttons made by the
 * fixture write their text into spur when clicked.
 */
#include "basis/text/Text.h"
#include "ui/controls/leisten/ToolBarTray.h"

#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/knoepfe/RadioButton.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Layout;
using Eingabe::Key;

/// A tool bar over the whole width of a window, with whatever a tool bar may hold.
struct ToolBarTest : testing::Test {
    ToolBarTest() {
        DockPanel::SetDock(*leiste, Dock::Top);
        wurzel->FuegeHinzu(leiste);
        wurzel->FuegeHinzu(Neu<TextBlock>());
    }
    template <typename T = Button>
    Ref<T> Knopf(const std::u16string& text, OverflowMode modus = OverflowMode::AsNeeded) {
        auto knopf = Neu<T>();
        knopf->SetContent(text);
        knopf->AddHandler(ButtonBase::ClickEvent,
                          [this, text](UIElement&, RoutedEventArgs&) { spur += NachUtf8(text) + " "; });
        ToolBar::SetOverflowMode(*knopf, modus);
        leiste->Items().Add(knopf);
        return knopf;
    }
    void Trenner(OverflowMode modus = OverflowMode::AsNeeded) {
        auto trenner = Neu<Separator>();
        ToolBar::SetOverflowMode(*trenner, modus);
        leiste->Items().Add(trenner);
    }
    void Breite(double breite) {
        fenster->SetzeGroesse({breite, 200});
        fenster->Bilder();
    }
    UIElement* Ueberlauf() const { return leiste->GetTemplateChild<UIElement>(u"PART_Ueberlauf"); }
    /// The headers in the menu, "|" for separators.
    std::string Menue() {
        // Both casts are unchecked, so every open overlay must be a context menu when this is
        // called. With no menu open the result is empty.
        std::string text;
        for (UIElement& eintrag : fenster.Wurzel().Overlays().Kinder<UIElement>())
            static_cast<ContextMenu*>(static_cast<OverlayEintrag&>(eintrag).Child())
                ->FuerContainer([&](UIElement& e) {
                    const auto* punkt = Als<MenuItem>(&e);
                    text += (punkt ? NachUtf8(punkt->AnzeigeKopf()->ToString()) : "|") + " ";
                });
        return text;
    }

    // The texts of the clicked buttons in order, each followed by a space. Below, wurzel must
    // stand before fenster: members are built in the order of declaration, and fenster takes it.
    std::string spur;
    Ref<ToolBar> leiste = Neu<ToolBar>();
    Ref<DockPanel> wurzel = Neu<DockPanel>();
    Hosts::Probefenster fenster{wurzel, 600, 200};
};

TEST_F(ToolBarTest, ZeigtBeiJederBreiteAllesGenauEinmal) {
    for (const char16_t* text : {u"Neu", u"Öffnen", u"Speichern", u"Alles speichern"})
        Knopf(text);
    Trenner();
    Knopf(u"Starten", OverflowMode::Never);
    auto feld = Neu<TextBlock>();
    feld->SetText(u"Ziel");
    leiste->Items().Add(feld);
    for (const char16_t* text : {u"Anhalten", u"Schritt", u"Hinein", u"Heraus", u"Haltepunkt"})
        Knopf(text);
    Knopf(u"Optionen", OverflowMode::Always);
    Trenner();
    for (const char16_t* text : {u"Suchen", u"Ersetzen", u"Kommentieren", u"Einrücken", u"Formatieren"})
        Knopf(text);

    auto panel = [&] { return leiste->GetTemplateChild<Panel>(u"PART_Leiste"); };
    Breite(1500);
    // Below this width the button may overlap the items, since those that never overflow cannot
    // make way.
    const double unverrueckbar = 150; // what never overflows, and "…"
    int vorher = -1;
    for (int breite = 1500; breite >= 0; breite--) {
        Breite(breite);
        const Rect knopf = Popup::Huelle(*Ueberlauf());
        // "…" shows even at full width because "Optionen" is always in the menu.
        ASSERT_EQ(Ueberlauf()->Visibility(), Visibility::Visible) << breite;
        double ende = 0;
        int gezeigte = 0;
        for (UIElement& element : panel()->Kinder<UIElement>()) {
            const bool imMenue = ToolBar::GetIsOverflowItem(element);
            ASSERT_EQ(element.Visibility(), imMenue ? Visibility::Hidden : Visibility::Visible) << breite;
            if (imMenue)
                continue;
            gezeigte++;
            const Rect lage = Popup::Huelle(element);
            // Each shown item must begin where the one before it ended or further on, so none
            // overlap and their order holds.
            ASSERT_GE(lage.X, ende) << breite;
            ende = lage.Right();
        }
        ASSERT_TRUE(ende <= knopf.X || breite <= unverrueckbar) << breite;
        ASSERT_TRUE(vorher < 0 || gezeigte <= vorher) << breite;
        vorher = gezeigte;
    }
    // At width 0 only "Starten", which never overflows, and the text block "Ziel", which is no
    // button, are left.
    EXPECT_EQ(vorher, 2);
    for (const int breite : {700, 1500, 300, 301, 1499}) {
        Breite(breite);
        std::string verlauf;
        for (UIElement& element : panel()->Kinder<UIElement>())
            verlauf += ToolBar::GetIsOverflowItem(element) ? "m" : "b";
        // Goes to another width and back, for instance from 300 to 1200 and again to 300. What
        // overflows must depend on the width alone, not on the widths before it.
        Breite(1500 - breite);
        Breite(breite);
        for (size_t i = 0; UIElement & element : panel()->Kinder<UIElement>())
            ASSERT_EQ(ToolBar::GetIsOverflowItem(element), verlauf[i++] == 'm') << breite;
    }
}

TEST_F(ToolBarTest, WasEinenSchalterZeigtBehaeltIhn) {
    const auto wahl = Knopf<RadioButton>(u"Links");
    const auto schalter = Knopf<ToggleSwitch>(u"WLAN");
    Breite(600);
    // The bar has its own style for toggle buttons; these two must still keep the template parts
    // that show their state.
    EXPECT_TRUE(wahl->GetTemplateChild<Border>(u"PART_Kaestchen"));
    EXPECT_TRUE(schalter->GetTemplateChild<Border>(u"PART_Pille"));
}

TEST_F(ToolBarTest, KommtOhneDenKnopfAusSobaldAllesPasst) {
    Knopf(u"Eins");
    Knopf(u"Zwei");
    Breite(600);
    EXPECT_FALSE(leiste->HasOverflowItems());
    // With nothing in the menu, opening it must be undone at once, without a layout in between.
    leiste->SetIsOverflowOpen(true);
    EXPECT_FALSE(leiste->IsOverflowOpen());
    // The narrowest width at which both buttons fit. The loop crosses this border both ways, since
    // the room for "…" must not be demanded once everything fits without it.
    const double genau = leiste->GetTemplateChild<UIElement>(u"PART_Leiste")->DesiredSize().Width + 4;
    for (const double breite : {genau, genau - 1, genau, genau + 40, genau - 1, genau - 30, genau}) {
        Breite(breite);
        EXPECT_EQ(leiste->HasOverflowItems(), breite < genau) << breite - genau;
        EXPECT_EQ(Ueberlauf()->Visibility() == Visibility::Visible, breite < genau);
    }
}

TEST_F(ToolBarTest, DasMenueStehtFuerDieKnoepfeDieFehlen) {
    Knopf<DropDownButton>(u"Neu");
    Trenner();
    const auto datei = Knopf(u"my_file.c", OverflowMode::Always);
    const auto aus = Knopf(u"Aus", OverflowMode::Always);
    aus->SetIsEnabled(false);
    for (int i = 0; i < 2; i++)
        Trenner(OverflowMode::Always);
    const auto bild = Knopf<ToggleButton>(u"", OverflowMode::Always);
    bild->SetContent(Neu<TextBlock>());
    bild->Automation().SetName(u"Bild");
    const auto weg = Knopf(u"Weg", OverflowMode::Always);
    Breite(600);
    weg->SetVisibility(Visibility::Collapsed);
    fenster->Bilder();

    fenster->Klicke(*Ueberlauf());
    fenster->Bilder();
    // "Neu" stays in the bar and "Weg" is collapsed, so neither appears. The two separators become
    // one, the disabled "Aus" is still listed, and "Bild" takes its header from the automation
    // name, as its content is no text.
    EXPECT_EQ(Menue(), "my_file.c Aus | Bild ");
    fenster->BehalteBild(u"ToolBar_hell");
    fenster->Klicke(*Ueberlauf());
    EXPECT_FALSE(leiste->IsOverflowOpen());
    fenster->Klicke(*Ueberlauf());
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(spur, "my_file.c ");
    fenster->Klicke(*Ueberlauf());
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(bild->IsChecked(), true);
    EXPECT_FALSE(leiste->IsOverflowOpen());
    EXPECT_EQ(fenster.Fokus(), Ueberlauf()) << "where it came from";

    wurzel->SetTheme(&Themes::Fluent::Dunkel());
    wurzel->SetBackground(wurzel->TryFindResource(Themes::Farben::FensterHintergrund).value());
    leiste->SetOrientation(Orientation::Vertical);
    DockPanel::SetDock(*leiste, Dock::Left);
    fenster->Bilder();
    fenster->BehalteBild(u"ToolBar_senkrecht_dunkel");
    // In a window 200 high, "…" must stand in the lower half, at the end of the vertical bar.
    EXPECT_GT(Popup::Huelle(*Ueberlauf()).Y, 100);
}

// Items in the menu are Hidden too, so a button that the program hides must not be mistaken for
// one of them. The tray makes the bar as long as its items, so a lost place would show in the
// width.
TEST(ToolBarTray, EinVerborgenerKnopfBehaeltSeinenPlatz) {
    auto ablage = Neu<ToolBarTray>();
    auto leiste = Neu<ToolBar>();
    ablage->ToolBars.Add(leiste);
    for (const char16_t* text : {u"Neu", u"Speichern", u"Starten"}) {
        auto knopf = Neu<Button>();
        knopf->SetContent(text);
        leiste->Items().Add(knopf);
    }
    Hosts::Probefenster fenster(ablage, 600, 100);
    fenster->Bilder();
    const double breite = leiste->ActualWidth();
    Als<Button>(leiste->Items().Item(1))->SetVisibility(Visibility::Hidden);
    fenster->Bilder();
    EXPECT_EQ(leiste->ActualWidth(), breite);
}

TEST(ToolBarTray, OrdnetLeistenInBaenderUndLaesstSieZiehen) {
    auto ablage = Neu<ToolBarTray>();
    std::vector<Ref<ToolBar>> leisten;
    Ref<Button> knopf;
    for (const auto& [text, band, stelle] :
         {std::tuple(u"aaa", 0, 1), std::tuple(u"bbb", 0, 0), std::tuple(u"ccc", 4, 0)}) {
        auto leiste = Neu<ToolBar>();
        leiste->SetBand(band);
        leiste->SetBandIndex(stelle);
        for (int i = 0; i < 3; i++) {
            knopf = Neu<Button>();
            knopf->SetContent(text);
            leiste->Items().Add(knopf);
        }
        leisten.push_back(leiste);
        ablage->ToolBars.Add(leiste);
    }
    auto wurzel = Neu<DockPanel>();
    DockPanel::SetDock(*ablage, Dock::Top);
    wurzel->FuegeHinzu(ablage);
    wurzel->FuegeHinzu(Neu<TextBlock>());
    Hosts::Probefenster fenster(wurzel, 500, 200);
    /// Band and index of each bar.
    auto plaetze = [&] {
        fenster->Bilder();
        std::string text;
        for (const auto& leiste : leisten)
            text += Zahlen({double(leiste->Band()), double(leiste->BandIndex())}) + ", ";
        return text;
    };
    auto ziehe = [&](ToolBar& leiste, double dx, double dy) {
        const Point start = fenster->Mitte(*leiste.Griff());
        fenster->Druecke(start);
        fenster->Bewege({start.X + dx, start.Y + dy});
        fenster->Lasse({start.X + dx, start.Y + dy});
        return plaetze();
    };
    plaetze();
    // The bar "bbb" comes first through its BandIndex 0, although it was added second, and "ccc"
    // with Band 4 follows directly as the second band.
    EXPECT_EQ(leisten[1]->Lage().X, 0);
    EXPECT_EQ(leisten[0]->Lage().X, leisten[1]->Lage().Width);
    EXPECT_EQ(leisten[2]->Lage().Y, leisten[0]->ActualHeight());
    fenster->BehalteBild(u"ToolBarTray_hell");

    // Five units pass no middle, so the order stays, but all bars are numbered anew and Band 4
    // becomes 1.
    EXPECT_EQ(ziehe(*leisten[1], 5, 0), "0 1, 0 0, 1 0, ");
    // This takes the corner past the middle of "aaa", which lies about one and a half widths
    // along, so the two change places.
    EXPECT_EQ(ziehe(*leisten[1], leisten[0]->Lage().Width * 1.6, 0), "0 0, 0 1, 1 0, ");
    // One band height up puts the corner of "ccc" at the start of the first band; the others move
    // back by one, and the emptied second band vanishes.
    EXPECT_EQ(ziehe(*leisten[2], 0, -leisten[0]->ActualHeight()), "0 1, 0 2, 0 0, ");
    // A way of 60 leads past the only band, so a new one begins for "aaa" and "bbb" moves up to
    // index 1.
    EXPECT_EQ(ziehe(*leisten[0], 0, 60), "1 0, 0 1, 0 0, ");

    // The first band holds "ccc" and "bbb", about two widths in a room of one and a half; "aaa"
    // has its band to itself and fits.
    fenster->SetzeGroesse({leisten[1]->Lage().Width * 1.5, 200});
    plaetze();
    EXPECT_TRUE(leisten[1]->HasOverflowItems()) << "the last bar of a band shrinks first";
    EXPECT_FALSE(leisten[2]->HasOverflowItems());
    EXPECT_FALSE(leisten[0]->HasOverflowItems());
    fenster->Klicke(*leisten[1]->GetTemplateChild<UIElement>(u"PART_Ueberlauf"));
    // knopf is the last button made, in "ccc". Its shorter text changes the layout of the band
    // while the menu of "bbb" is open.
    knopf->SetContent(u"c");
    plaetze();
    EXPECT_TRUE(leisten[1]->IsOverflowOpen()) << "another layout closes no menu";

    ablage->SetIsLocked(true);
    ablage->SetOrientation(Orientation::Vertical);
    plaetze();
    EXPECT_EQ(leisten[0]->Griff()->Visibility(), Visibility::Collapsed);
    EXPECT_EQ(leisten[0]->Orientation(), Orientation::Vertical);
    // The bands are columns now, so "aaa" in the second begins where the column of "ccc" ends.
    EXPECT_EQ(leisten[0]->Lage().X, leisten[2]->Lage().Width);
    ablage->ToolBars.Clear();
    EXPECT_EQ(ablage->VisualChildrenCount(), 0u);
}

} // namespace
} // namespace Tervan::UI::Controls
