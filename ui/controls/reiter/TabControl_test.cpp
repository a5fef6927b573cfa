/*
 * Tests TabControl from the outside: a Probefenster hosts it, takes simulated keys, pointer moves
 * and frames, and the tests then look at the selection, the focus, the Tab stop and what is in
 * view. The fixture supplies four text tabs, while the tests for data items and for half pixels
 * build a control of their own. Input and layout depend on frames, so Bilder has to run before a
 * position or a generated state is read.
 */
#include "ui/controls/reiter/TabControl.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

/// Four tabs, "0" to "3".
struct TabControlTest : testing::Test {
    // Keeps the tabs in a list of its own as well, so that a test can still reach one it has
    // removed from the control.
    TabControlTest() {
        for (const char16_t* name : {u"0", u"1", u"2", u"3"}) {
            auto tab = Neu<TabItem>();
            tab->SetHeader(name);
            tab->SetContent(std::u16string(u"Inhalt ") + name);
            reiter->Items().Add(tab);
            tabs.push_back(tab);
        }
        fenster->Bilder();
    }
    // Needs a selected tab with content, as the result is dereferenced without a check.
    std::string Gezeigt() {
        fenster->Bilder();
        return NachUtf8(reiter->SelectedContent()->ToString());
    }
    /// The header that Tab stops at; "!" if there are several.
    std::string TabHalt() {
        // Tabs 0 and 2 both being stops would give "0!", no stop at all gives an empty text.
        // Neither equals a single name.
        std::string text;
        for (const auto& tab : tabs)
            if (tab->IsTabStop())
                text += text.empty() ? NachUtf8(tab->Header()->ToString()) : "!";
        return text;
    }

    Ref<TabControl> reiter = Neu<TabControl>();
    std::vector<Ref<TabItem>> tabs;
    // Declared after reiter, since members are initialised in this order and the window takes the
    // control.
    Hosts::Probefenster fenster{reiter, 400, 200};
};

TEST_F(TabControlTest, TastenUndKlicksWechseln) {
    EXPECT_EQ(Gezeigt(), "Inhalt 0");
    // Disabled so that the first Right below has to skip it, from 1 to 3.
    tabs[2]->SetIsEnabled(false);
    fenster->Klicke(*tabs[1]);
    EXPECT_EQ(Gezeigt(), "Inhalt 1");
    struct Fall {
        Key Taste;
        ModifierKeys Modifikatoren;
        int32_t Erwartet;
    };
    // Each case starts where the one before ended, beginning at tab 1, so their order matters.
    // Shift+Left expects 3 again because arrows with a modifier are ignored.
    for (const Fall& fall : {Fall{Key::Right, ModifierKeys::None, 3}, Fall{Key::Right, ModifierKeys::None, 0},
                             Fall{Key::Up, ModifierKeys::None, 3}, Fall{Key::Home, ModifierKeys::None, 0},
                             Fall{Key::End, ModifierKeys::None, 3}, Fall{Key::Left, ModifierKeys::Shift, 3},
                             Fall{Key::Tab, ModifierKeys::Control, 0},
                             Fall{Key::Tab, ModifierKeys::Control | ModifierKeys::Shift, 3}}) {
        fenster->Taste(fall.Taste, fall.Modifikatoren);
        EXPECT_EQ(reiter->SelectedIndex(), fall.Erwartet);
        EXPECT_EQ(fenster.Fokus(), tabs[fall.Erwartet].get());
        EXPECT_EQ(TabHalt(), std::to_string(fall.Erwartet));
    }
    // Mirrored, Left means the next tab: from 3 it wraps to 0.
    reiter->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::Left);
    EXPECT_EQ(reiter->SelectedIndex(), 0);

    // The selected tab itself can no longer be the stop, so the next usable one takes over,
    // without waiting for a frame.
    tabs[0]->SetIsEnabled(false);
    EXPECT_EQ(TabHalt(), "1");
    fenster->Klicke(*tabs[1]);
    tabs[1]->SetVisibility(Visibility::Collapsed);
    // A change of visibility isn't handled by TabItem itself; the stop moves with the next
    // arrange. Tab 2 is still disabled, which leaves 3.
    fenster->Bilder();
    EXPECT_EQ(TabHalt(), "3");
}

TEST_F(TabControlTest, BehaeltAuswahlUndFokusWennReiterGehen) {
    // The click selects the tab and gives it the focus, and the removal then has to pass on both.
    fenster->Klicke(*tabs[1]);
    reiter->Items().Remove(tabs[1]);
    EXPECT_EQ(Gezeigt(), "Inhalt 0");
    EXPECT_EQ(fenster.Fokus(), tabs[0].get());
    // No selection changes here: the shown tab itself reports its new content.
    tabs[0]->SetContent(u"neu");
    EXPECT_EQ(Gezeigt(), "neu");
    reiter->Items().Clear();
    fenster->Bilder();
    EXPECT_EQ(reiter->SelectedIndex(), -1);
    EXPECT_FALSE(reiter->SelectedContent());
}

TEST_F(TabControlTest, WasGehaltenWirdOeffnetDenReiterDarunter) {
    reiter->SetWaehleBeimZiehen(true);
    // Lays out the window first, so that the middle of the header is known.
    fenster->Bild(1000);
    const Point ort = fenster->Mitte(*tabs[2]);
    fenster->Druecke(Point{200, 150});
    ASSERT_TRUE(
        Eingabe::DragDrop::DoDragDrop(*reiter, Neu<Eingabe::DataObject>(), Eingabe::DragDropEffects::Copy));
    fenster->Bewege(ort);
    auto nach = [&](int64_t zeit) {
        fenster->Bild(zeit);
        return reiter->SelectedIndex();
    };
    // This frame starts the time. The one at 2599 is 599 later and too early, the one at 2600
    // completes the 600.
    nach(2000);
    EXPECT_EQ(nach(2599), 0);
    EXPECT_EQ(nach(2600), 2);
    fenster->Lasse(ort);
}

TEST_F(TabControlTest, WasNichtHineinpasstErreichtAuchDieMaus) {
    // Thirty headers are far more than a width of 400 can hold.
    for (int i = 4; i < 30; i++) {
        auto tab = Neu<TabItem>();
        tab->SetHeader(Verbinde(i));
        reiter->Items().Add(tab);
        tabs.push_back(tab);
    }
    fenster->Bilder();
    // Asks what lies at the middle of the header: if it is scrolled away, the hit test finds
    // something else or nothing of that tab.
    auto sieht = [&](int i) {
        fenster->Bilder();
        return tabs[i]->Enthaelt(fenster.Wurzel().HitTest(fenster->Mitte(*tabs[i])));
    };
    EXPECT_TRUE(sieht(0) && !sieht(29));
    fenster->Rolle(fenster->Mitte(*tabs[0]), -40);
    ASSERT_TRUE(sieht(29));
    fenster->Klicke(*tabs[29]);
    EXPECT_EQ(reiter->SelectedIndex(), 29);
    fenster->BehalteBild(u"TabControl_viele");

    // Looks near the right end of the strip for the button that scrolls back.
    auto* zurueck = fenster.Wurzel().HitTest({360, 12})->Naechstes<DockSymbolKnopf>();
    ASSERT_TRUE(zurueck);
    // Limited to ten clicks, so that a button without effect fails the test rather than hanging
    // it.
    for (int i = 0; i < 10 && !sieht(0); i++)
        fenster->Klicke(*zurueck);
    EXPECT_TRUE(sieht(0) && !sieht(29));
    EXPECT_FALSE(zurueck->IsEnabled());

    // Selecting from code has to scroll as well, and changing the edge must keep the selected
    // header in view.
    reiter->SetSelectedIndex(20);
    EXPECT_TRUE(sieht(20));
    reiter->SetTabStripPlacement(TabStripPlacement::Right);
    EXPECT_TRUE(sieht(20) && !sieht(0));
    fenster->BehalteBild(u"TabControl_viele_rechts");
    reiter->SetHeight(2000);
    reiter->SetTabStripPlacement(TabStripPlacement::Bottom);
    while (tabs.size() > 4) {
        reiter->Items().Remove(tabs.back());
        tabs.pop_back();
    }
    fenster->Bilder();
    EXPECT_FALSE(Als<DockSymbolKnopf>(fenster.Wurzel().HitTest({360, 12})));
}

TEST(TabControl, ZeigtDatenUndElementeMitVorlagen) {
    auto reiter = Neu<TabControl>();
    // The angle brackets tell content that went through the template from the plain text in the
    // header.
    reiter->SetContentTemplate(Neu<DataTemplate>([](Objekt* inhalt) {
        auto text = Neu<TextBlock>();
        text->SetText(u"<" + inhalt->ToString() + u">");
        return text;
    }));
    reiter->Items().Add(u"Daten");
    auto element = Neu<Border>();
    // The header can't show the element itself, as that belongs in the content; it reads this name
    // instead.
    element->Automation().SetName(u"Bild");
    element->Automation().SetRolle(Automation::AutomationRolle::Bild);
    reiter->Items().Add(element);
    Hosts::Probefenster fenster(reiter, 300, 150);
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Registerliste
    Registerkarte "Daten" Ausgewaehlt [Auswaehlen]
      Text "Daten"
    Registerkarte "Bild" [Auswaehlen]
      Text "Bild"
    Text "<Daten>"
)");
    fenster->Taste(Key::Tab);
    fenster->BehalteBild(u"TabControl_hell");
    fenster->Taste(Key::Right);
    // With the template the element was just turned into text. Without one it stands in the tree
    // itself.
    reiter->SetContentTemplate(nullptr);
    fenster->Bilder();
    EXPECT_TRUE(reiter->Enthaelt(element.get()));

    reiter->SetTabStripPlacement(TabStripPlacement::Left);
    element->SetBackground(reiter->TryFindResource(Themes::Farben::Akzent).value());
    reiter->SetTheme(&Themes::Fluent::Dunkel());
    fenster->Bilder();
    fenster->BehalteBild(u"TabControl_links_dunkel");
    // The strip now takes its width on the left and pushes the content to the right.
    EXPECT_GT(element->LokalZuWurzel().OffsetX, 60);
}

// Layout must reach an end: rounding that asks for a new pass each time would leave it open for
// good.
TEST(TabControl, KommtAuchAufHalbenPixelnZurRuhe) {
    auto reiter = Neu<TabControl>();
    reiter->Items().Add(u"Eins");
    auto stapel = Neu<Layout::StackPanel>();
    stapel->FuegeHinzu(reiter);
    Hosts::Probefenster fenster(stapel, 300, 150);
    fenster->Bilder();
    EXPECT_FALSE(stapel->IstLayoutOffen());
}

} // namespace
} // namespace Tervan::UI::Controls
