/*
 * Tests the navigation view in a probe window by clicking, typing and asking what can be hit or
 * read out. A shared fixture builds a view with four entries, the last a group of two, and notes
 * the entry that was invoked last. The tests then change the width, display mode, template or
 * linked frame. After such a change the window has to draw before the next click or check, as both
 * go by where the elements now lie.
 */
#include "ui/controls/navigation/NavigationView.h"

#include "basis/text/Text.h"
#include "ui/controls/navigation/Frame.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/Symbole.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum NavigationViewPaneDisplayMode;

/// Four areas, the last one with two parts.
struct NavigationViewTest : testing::Test {
    // Runs once the members exist, so the entries join a view that the window already holds. The
    // third area gets no icon, which leaves one entry that must do without.
    NavigationViewTest() {
        const Ref<Media::PathGeometry> symbole[] = {Symbole::Startseite(), Symbole::Suche(), nullptr,
                                                    Symbole::Ordner()};
        for (size_t i = 0; const char16_t* name : {u"Start", u"Suchen", u"Dokumente", u"Verwaltung"}) {
            bereiche.push_back(Eintrag(name));
            bereiche.back()->SetIcon(Ref<Objekt>(symbole[i++]));
            ansicht->MenuItems.Add(bereiche.back());
        }
        for (const char16_t* name : {u"Benutzer", u"Rechte"}) {
            teile.push_back(Eintrag(name));
            bereiche[3]->MenuItems.Add(teile.back());
        }
        ansicht->SetHeader(u"Überschrift");
        ansicht->ItemInvoked +=
            [this](NavigationView&, const NavigationViewEventArgs& e) { ausgeloest = e.Eintrag; };
    }
    static Ref<NavigationViewItem> Eintrag(const char16_t* name) {
        auto eintrag = Neu<NavigationViewItem>();
        eintrag->SetContent(name);
        return eintrag;
    }
    /// Where the sign of an entry stands; of its row, more may be covered.
    Point Ort(const UIElement& element) {
        // A wide row is hit 24 from its left edge, a narrow one in the middle: at a width of 300
        // the point moves left by 150 - 24 = 126, at 40 the difference is negative and counts as
        // 0.
        const Point mitte = fenster->Mitte(element);
        return {mitte.X - std::max(0.0, element.Lage().Width / 2 - 24), mitte.Y};
    }
    bool Erreichbar(const UIElement& element) {
        // Reachable means that the visual hit there is the element or something inside it. A hit
        // on nothing, or on something that covers the element, gives false.
        const Visual* getroffen = fenster.Wurzel().HitTest(Ort(element));
        return getroffen && element.Enthaelt(getroffen);
    }
    // Dereferences at once, so the name must be that of a part in the template now in use.
    UIElement& Teil(std::u16string_view name) { return *ansicht->GetTemplateChild<UIElement>(name); }
    void Breite(double breite) {
        fenster->SetzeGroesse({breite, 400});
        fenster->Bilder();
    }

    // Has to stand before fenster, which is built from it: members are initialised in the order of
    // their declaration.
    Ref<NavigationView> ansicht = Neu<NavigationView>();
    std::vector<Ref<NavigationViewItem>> bereiche, teile;
    Ref<NavigationViewItem> ausgeloest;
    Hosts::Probefenster fenster{ansicht, 1000, 400};
};

TEST_F(NavigationViewTest, InJederBreiteIstJederBereichErreichbar) {
    ansicht->SetIsBackEnabled(true);
    int zurueck = 0;
    ansicht->BackRequested += [&](NavigationView&) { zurueck++; };
    int wege = 0;
    // Goes from 300 to 900 in steps of 10, then to 2000 in steps of 100. The small steps try both
    // sides of each limit: 590 and 600, 830 and 840.
    for (double breite = 300; breite <= 2000; breite += breite < 900 ? 10 : 100, wege++) {
        Breite(breite);
        const auto modus = breite >= 840 ? Left : breite >= 600 ? LeftCompact : Bottom;
        ASSERT_EQ(ansicht->AktiverModus(), modus) << breite;
        for (const auto& bereich : bereiche) {
            ASSERT_TRUE(Erreichbar(*bereich)) << breite << " " << NachUtf8(bereich->Automation().Name());
            // A click would unfold the group or open its menu and so alter the state for the
            // widths that follow.
            if (bereich == bereiche[3])
                continue;
            ausgeloest = nullptr;
            fenster->Klicke(Ort(*bereich));
            ASSERT_EQ(ausgeloest, bereich) << breite;
        }
        // The bottom mode has its back button in another part. One click per width makes the count
        // wege + 1, as wege starts at 0.
        fenster->Klicke(Teil(modus == Bottom ? u"PART_ZurueckOben" : u"PART_Zurueck"));
        ASSERT_EQ(zurueck, wege + 1) << breite;
    }
    // One picture for each of the three modes: 320 is Bottom, 700 LeftCompact and 1000 Left.
    for (const auto& [breite, name] :
         {std::pair(320.0, u"NavigationView_320"), std::pair(700.0, u"NavigationView_700"),
          std::pair(1000.0, u"NavigationView_1000")}) {
        Breite(breite);
        fenster->BehalteBild(name);
    }
    ansicht->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Bilder();
    fenster->BehalteBild(u"NavigationView_1000_rtl");
    // The flow direction stays right to left, so the dark pictures are mirrored too.
    ansicht->SetTheme(&Themes::Fluent::Dunkel());
    for (const auto& [breite, name] :
         {std::pair(320.0, u"NavigationView_320_dunkel"), std::pair(1000.0, u"NavigationView_1000_dunkel")}) {
        Breite(breite);
        fenster->BehalteBild(name);
    }
}

TEST_F(NavigationViewTest, GruppenKlappenAufUndStehenInLeistenImMenue) {
    // At a width of 1000 the group unfolds in place, and its click raises no ItemInvoked.
    fenster->Klicke(Ort(*bereiche[3]));
    EXPECT_TRUE(bereiche[3]->IsExpanded());
    EXPECT_FALSE(ausgeloest);
    fenster->Klicke(Ort(*teile[1]));
    EXPECT_EQ(ansicht->SelectedItem(), teile[1].get());
    fenster->BehalteBild(u"NavigationView_gruppe");

    // In a narrow strip the group opens the pane, which goes when something was chosen.
    Breite(700);
    EXPECT_FALSE(ansicht->IsPaneOpen() || Erreichbar(*teile[0]));
    fenster->Klicke(Ort(*bereiche[3]));
    fenster->Bilder();
    EXPECT_TRUE(ansicht->IsPaneOpen() && Erreichbar(*teile[0]));
    fenster->BehalteBild(u"NavigationView_offen");
    fenster->Klicke(Ort(*teile[0]));
    EXPECT_FALSE(ansicht->IsPaneOpen());

    // An explicit mode wins over the width, which is still 700. Here the group is invoked itself
    // and offers its parts in a menu, where either part will do as the one that the keys reach.
    for (const auto modus : {Bottom, Top}) {
        ansicht->SetPaneDisplayMode(modus);
        fenster->Bilder();
        fenster->Klicke(Ort(*bereiche[3]));
        EXPECT_EQ(ausgeloest, bereiche[3]);
        fenster->Bilder();
        fenster->BehalteBild(modus == Top ? u"NavigationView_menue_oben" : u"NavigationView_menue_unten");
        fenster->Taste(Key::Down);
        fenster->Taste(Key::Enter);
        EXPECT_TRUE(ausgeloest == teile[0] || ausgeloest == teile[1]);
    }
    // In this mode no entry can be hit until the menu button has opened the pane.
    ansicht->SetPaneDisplayMode(LeftMinimal);
    fenster->Bilder();
    EXPECT_FALSE(Erreichbar(*bereiche[0]));
    fenster->Klicke(Teil(u"PART_MenueOben"));
    fenster->Bilder();
    EXPECT_TRUE(Erreichbar(*bereiche[0]));
}

TEST_F(NavigationViewTest, ZeigtWasDieVorlageHat) {
    // A template with a list and no other part: the view must manage without its buttons and its
    // bar.
    ansicht->SetTemplate(ControlTemplate::Fuer<NavigationView>([](NavigationView&, VorlagenKontext& kontext) {
        return kontext.Teil(u"PART_Liste", Neu<Layout::StackPanel>());
    }));
    fenster->Bilder();
    EXPECT_TRUE(Erreichbar(*bereiche[0]));
    ansicht->SetPaneDisplayMode(Top); // there is no place for them
    fenster->Bilder();
    EXPECT_FALSE(bereiche[0]->VisualParent());
}

TEST_F(NavigationViewTest, FolgtEinemRahmenUndSeinenEintraegen) {
    auto rahmen = Neu<Frame>();
    ansicht->SetIsBackEnabled(true);
    ansicht->SetZurueckFrame(rahmen);
    fenster->Bilder();
    // IsBackEnabled is true, so it is the empty history of the frame that disables the button.
    EXPECT_FALSE(Teil(u"PART_Zurueck").IsEnabled());
    // Two pages are needed, as the first has nothing behind it to go back to.
    rahmen->Navigate(Ref<Objekt>(Neu<TextBlock>()));
    rahmen->Navigate(Ref<Objekt>(Neu<TextBlock>()));
    fenster->Klicke(Teil(u"PART_Zurueck"));
    EXPECT_FALSE(rahmen->CanGoBack());

    // Such an entry can be invoked but does not take the selection: Enter reports the second one
    // while the first stays selected. The text read out must show the same split between selection
    // and focus.
    bereiche[1]->SetSelectsOnInvoked(false);
    fenster->Klicke(Ort(*bereiche[0]));
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(ausgeloest, bereiche[1]);
    EXPECT_EQ(ansicht->SelectedItem(), bereiche[0].get());
    EXPECT_NE(fenster->Vorgelesen().find(R"(
    Liste
      Listeneintrag "Start" Ausgewaehlt [Auswaehlen]
        Text "Start"
      Listeneintrag "Suchen" Fokussiert [Auswaehlen]
)"),
              std::string::npos);
    bool keiner = false;
    ansicht->SelectionChanged +=
        [&](NavigationView&, const NavigationViewEventArgs& e) { keiner = !e.Eintrag; };
    // Removing the selected entry must report a selection of null. The fixture still holds the
    // entry, so it can be asked whether it has let go of its view.
    ansicht->MenuItems.Remove(bereiche[0].get());
    EXPECT_TRUE(keiner);
    EXPECT_FALSE(bereiche[0]->NavigationsAnsicht());
}

} // namespace
} // namespace Tervan::UI::Controls
