/*
 * Drives the tooltip service through a test window whose time the tests set themselves, so waits
 * of seconds cost nothing. Bewege moves the pointer; Nach advances the time, draws a frame and
 * reads the text of whatever stands in the overlay layer. Tips appear and time out with such a
 * frame, which is why Bewege draws one too.
 */
#include "ui/controls/ueberlagerung/ToolTip.h"

#include "ui/core/Baumlauf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Canvas.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

/// Two boxes of 50 beside each other, each with a tip, in a window of 400 × 120.
struct ToolTipTest : testing::Test {
    ToolTipTest() {
        for (auto* kasten : {&links, &rechts}) {
            (*kasten)->SetWidth(50);
            (*kasten)->SetHeight(50);
            (*kasten)->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 128, 128, 128}));
            flaeche->FuegeHinzu(*kasten);
        }
        Layout::Canvas::SetLeft(*rechts, 50);
        ToolTipService::SetToolTip(*links, u"Links");
        ToolTipService::SetToolTip(*rechts, u"Rechts");
        // The first frame lays out the boxes, so that the moves which follow can hit them.
        fenster->Bild(0);
    }
    void Bewege(double x, double y = 20) {
        fenster->Bewege({x, y});
        Nach(0);
    }
    /// What the tip shows after some time.
    std::u16string Nach(int64_t ms) {
        zeit += ms;
        fenster->Bild(zeit);
        auto& ebene = fenster.Wurzel().Overlays();
        // With an empty layer the member tip keeps its old value, so use it only after a text came
        // back.
        if (ebene.VisualChildrenCount() == 0)
            return u"";
        tip = Als<ToolTip>(static_cast<OverlayEintrag&>(ebene.GetVisualChild(0)).Child());
        std::u16string text;
        Baumlauf(*tip, [&](Visual& v) {
            if (auto* block = Als<TextBlock>(&v))
                text = block->Text();
            return true;
        });
        return text;
    }

    Ref<Layout::Canvas> flaeche = Neu<Layout::Canvas>();
    Ref<Border> links = Neu<Border>(), rechts = Neu<Border>();
    Hosts::Probefenster fenster{flaeche, 400, 120};
    int64_t zeit = 0;
    ToolTip* tip = nullptr;
};

TEST_F(ToolTipTest, KommtWennDerZeigerRuhtUndGehtVonSelbst) {
    Bewege(10);
    EXPECT_EQ(Nach(399), u"");
    // A move on the same box doesn't restart the wait: 399 + 1 reach the delay of 400. The tip
    // then stands at 20 + 20 = 40 and lasts from 400 to 5400, which 4998 + 2 reach.
    Bewege(12);
    EXPECT_EQ(Nach(1), u"Links");
    Nach(0);
    EXPECT_EQ(tip->Lage().Y, 40);
    EXPECT_EQ(Nach(4998), u"Links");
    EXPECT_EQ(Nach(2), u"");
    Bewege(14);
    EXPECT_EQ(Nach(1000), u"") << "not before the pointer has left";

    // Off both boxes and back on: the last tip went 1000 ms ago, so the full wait counts again.
    Bewege(60, 110);
    Bewege(60);
    EXPECT_EQ(Nach(400), u"Rechts");
    Bewege(40);
    EXPECT_EQ(Nach(1), u"Links") << "the next one comes at once";
    fenster->Taste(Eingabe::Key::A);
    EXPECT_EQ(Nach(500), u"");
}

TEST_F(ToolTipTest, OhneTextErscheintNichts) {
    for (const Ref<Objekt>& keiner : {Ref<Objekt>(), Verpacke(std::u16string())}) {
        Bewege(60);
        // Changed only once the wait is running, so the service has to look at the tip again when
        // the time is up.
        ToolTipService::SetToolTip(*rechts, keiner);
        Nach(1000);
        EXPECT_EQ(fenster.Wurzel().Overlays().VisualChildrenCount(), 0u);
        Bewege(300);
        ToolTipService::SetToolTip(*rechts, u"Rechts");
    }
}

TEST_F(ToolTipTest, GehoertZuDemWorueberDerZeigerIst) {
    links->AddHandler(UIElement::PointerPressedEvent, [&](UIElement&, Eingabe::PointerEventArgs& e) {
        Eingabe::EingabeVerwaltung::Von(*links)->Fange(*links, e.ZeigerId);
    });
    fenster->Druecke({10, 20});
    Bewege(300);
    Bewege(310);
    EXPECT_EQ(Nach(1000), u"") << "although the element hears of each move";
}

TEST_F(ToolTipTest, BleibtImFensterUndPasstZumInhalt) {
    auto eigener = Neu<ToolTip>();
    eigener->SetContent(u"Eigener");
    ToolTipService::SetToolTip(*links, eigener);
    ToolTipService::SetInitialShowDelay(*links, 0);
    Layout::Canvas::SetTop(*links, 60);
    // A tip below the pointer would start at 120, the window's lower edge, so it ends at 100 - 4
    // instead.
    Bewege(10, 100);
    EXPECT_EQ(Nach(1), u"Eigener");
    EXPECT_EQ(tip, eigener.get());
    Nach(0);
    EXPECT_EQ(tip->Lage().Bottom(), 96) << "above the pointer";

    flaeche->Entferne(links.get());
    EXPECT_EQ(Nach(1), u"");
    ToolTipService::SetToolTip(*rechts,
                               u"Ein langer Text, der in einer Zeile nicht genug Platz hat und daher in "
                               u"mehreren steht.");
    // The help text followed the new tip because it was still that of the old one.
    EXPECT_EQ(rechts->Automation().HelpText().substr(0, 10), u"Ein langer");
    flaeche->SetTheme(&Themes::Fluent::Dunkel());
    flaeche->SetBackground(flaeche->TryFindResource(Themes::Farben::FensterHintergrund).value());
    Bewege(60, 10);
    Nach(1000);
    fenster->BehalteBild(u"ToolTip_dunkel");
    EXPECT_GT(tip->ActualHeight(), 40);
}

} // namespace
} // namespace Tervan::UI::Controls
