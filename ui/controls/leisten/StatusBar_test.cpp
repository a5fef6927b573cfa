/*
 * Tests the status bar in two steps. The first checks the panel alone, by exact widths and
 * positions with and without springs. The second puts a whole bar with mixed items into a probe
 * window, keeps a picture in the light and the dark theme and compares the text of its automation
 * tree.
 */
#include "ui/controls/leisten/StatusBar.h"

#include "ui/controls/leisten/ToolStrip.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Layout;

Ref<StatusBarItem> Feld(double breite, bool feder = false, Visibility sichtbar = Visibility::Visible) {
    auto feld = Neu<StatusBarItem>();
    // The style would add 6 units of padding on each side. Without it a field is just as wide as
    // its content, and the expected numbers can be added up by hand.
    feld->SetPadding({});
    feld->SetContent(K(breite, 20));
    feld->SetSpring(feder);
    feld->SetVisibility(sichtbar);
    return feld;
}

TEST(StatusBarPanel, GibtFedernDenRestUndNimmtHintenWeg) {
    const std::vector<Ref<UIElement>> fest{Feld(50), Feld(60), Feld(70)};
    const auto feste = Tafel<StatusBarPanel>(fest);
    feste->Measure({500, 30});
    // 50 + 60 + 70: without a spring the panel doesn't take the 500 it was offered.
    EXPECT_EQ(feste->DesiredSize().Width, 180);
    EXPECT_EQ(Lagen(*feste, 180, 20), "0 0 50 20, 50 0 60 20, 110 0 70 20");
    EXPECT_EQ(Lagen(*feste, 80, 20), "0 0 50 20, 50 0 30 20, 80 0 0 20");

    // The collapsed field is a spring too, so this also checks that it gets no share.
    const auto gemischt = Tafel<StatusBarPanel>(
        {Feld(50), Feld(10, true), Feld(40, true, Visibility::Collapsed), Feld(60), Feld(10, true)});
    gemischt->Measure({500, 30});
    EXPECT_EQ(gemischt->DesiredSize().Width, 500);
    // The fixed fields take 50 + 60 = 110, which leaves 200 and so 100 for each visible spring.
    EXPECT_EQ(Lagen(*gemischt, 310, 20), "0 0 50 20, 50 0 100 20, 0 0 0 0, 150 0 60 20, 210 0 100 20");
    gemischt->Measure({Unendlich, 30});
    // Without a limit the springs count with their content: 50 + 10 + 60 + 10.
    EXPECT_EQ(gemischt->DesiredSize().Width, 130);
}

TEST(StatusBar, ZeigtTexteUndTrennerInFeldern) {
    auto leiste = Neu<StatusBar>();
    auto bereit = Neu<ToolStripStatusLabel>();
    EXPECT_EQ(bereit->Text(), u"");
    bereit->SetText(u"Bereit");
    leiste->Items().Add(bereit);
    auto feder = Neu<StatusBarItem>();
    feder->SetSpring(true);
    leiste->Items().Add(feder);
    leiste->Items().Add(u"Zeile 3");
    leiste->Items().Add(Neu<Separator>());
    leiste->Items().Add(u"UTF-8");
    DockPanel::SetDock(*leiste, Dock::Bottom);
    auto wurzel = Neu<DockPanel>();
    wurzel->FuegeHinzu(leiste);
    wurzel->FuegeHinzu(Neu<DockPanel>());
    Hosts::Probefenster fenster(wurzel, 400, 80);
    fenster->BehalteBild(u"StatusBar_hell");
    wurzel->SetTheme(&Themes::Fluent::Dunkel());
    // The lookup has to follow the change of theme, else it would yield the light background.
    wurzel->SetBackground(wurzel->TryFindResource(Themes::Farben::FensterHintergrund).value());
    fenster->BehalteBild(u"StatusBar_dunkel");
    // The spring has no content and leaves no line in the tree. The strings show up like the
    // label, since each got a field of its own.
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Statusleiste
    Text "Bereit"
    Text "Zeile 3"
    Trennlinie
    Text "UTF-8"
)");
}

} // namespace
} // namespace Tervan::UI::Controls
