/*
 * Drives swipe view and refresh container with simulated fingers in a test window and checks
 * offsets, states and what was triggered. The fixture's content button and items write their names
 * into one trace, so a test sees both what ran and that nothing else did. The numbers expected
 * follow from the window sizes and the constants of the controls.
 */
#include "ui/controls/sammlungen/SwipeView.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/sammlungen/RefreshContainer.h"
#include "ui/hosts/Fingerzug.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Hosts::Fingerzug;

struct SwipeViewTest : testing::Test {
    SwipeViewTest() {
        knopf->SetContent(u"Nachricht");
        knopf->SetHorizontalAlignment(HorizontalAlignment::Stretch);
        knopf->AddHandler(ButtonBase::ClickEvent,
                          [this](UIElement&, RoutedEventArgs&) { spur += u"Nachricht "; });
        view->SetContent(Ref<Objekt>(knopf));
        view->SetVerticalAlignment(VerticalAlignment::Top);
        view->SetRightItems(Seite({u"Archivieren", u"Löschen"}));
    }
    Ref<SwipeItems> Seite(std::initializer_list<const char16_t*> namen) {
        auto seite = Neu<SwipeItems>();
        for (const char16_t* name : namen) {
            auto eintrag = Neu<SwipeItem>();
            eintrag->SetContent(name);
            eintrag->Invoked += [this](SwipeItem& e) { spur += e.Content()->ToString() + u" "; };
            seite->Items.Add(eintrag);
        }
        return seite;
    }
    // The finger starts at x 200, moves sideways and lets go; the result is the offset at which
    // the view comes to rest.
    double Ziehe(double weg, int64_t dauer = 2000) {
        Fingerzug(*fenster.operator->(), {200, 10}, {200 + weg, 10}, dauer).Lasse();
        fenster->Bilder();
        return view->Versatz();
    }
    // Hands the trace over and empties it, so each check sees only what happened since the last
    // one.
    std::u16string Spur() { return std::exchange(spur, {}); }

    std::u16string spur;
    Ref<Button> knopf = Neu<Button>();
    Ref<SwipeView> view = Neu<SwipeView>();
    // Built from the view, so it must be declared after it.
    Hosts::Probefenster fenster{view, 300, 100};
};

TEST_F(SwipeViewTest, DeckAufWasMitDemInhaltZuTunIst) {
    // Below the 8 that a swipe needs to begin.
    EXPECT_EQ(Ziehe(5, 100), 0);
    EXPECT_EQ(Spur(), u"Nachricht "); // no swipe, but a tap
    // Two buttons of 80 make 160; 70 falls short of half of that, while the 90 further down passes
    // it.
    EXPECT_EQ(Ziehe(-70), 0);
    EXPECT_EQ(Ziehe(150), 0); // there is nothing at that side
    EXPECT_EQ(Ziehe(-90), -160);
    fenster->BehalteBild(u"SwipeView_offen");
    // The open bar reaches from 140 to 300, so 280 lies on its second button.
    fenster->Klicke(Point{280, 10});
    EXPECT_EQ(Spur(), u"Löschen ");
    // Hits the pushed content, which closes the side without a click reaching the button.
    fenster->Klicke(Point{20, 10});
    EXPECT_EQ(view->Versatz(), 0);
    EXPECT_EQ(Spur(), u"");

    auto links = Seite({u"Gelesen"});
    links->SetMode(SwipeMode::Execute);
    view->SetLeftItems(links);
    // The threshold is 0, so half the width of 300 counts: 140 is too little, 152 is enough.
    EXPECT_EQ(Ziehe(140), 0);
    EXPECT_EQ(Spur(), u"");
    EXPECT_EQ(Ziehe(152), 0);
    EXPECT_EQ(Spur(), u"Gelesen ");
    const auto* menue = ContextMenuService::GetContextMenu(*view);
    // One item at the left and two at the right.
    EXPECT_EQ(menue->Items().Count(), 3);
    // The view keeps one menu and refills it, so the pointer taken above shows the change.
    links->Items[0].SetIsVisible(false);
    EXPECT_EQ(menue->Items().Count(), 2);
}

TEST_F(SwipeViewTest, LaesstEinerRollendenListeDenFinger) {
    auto stapel = Neu<Layout::StackPanel>();
    auto hoch = Neu<Border>();
    // Far higher than the window, so that there is something to scroll.
    hoch->SetHeight(500);
    auto rolle = Neu<Layout::ScrollViewer>();
    stapel->FuegeHinzu(hoch);
    rolle->SetContent(stapel);
    Hosts::Probefenster anderes(rolle, 300, 100);
    view->SetVerticalAlignment(VerticalAlignment::Stretch);
    // It still stands in the fixture's window and must leave it before it can enter the list.
    static_cast<Visual*>(view->VisualParent())->RemoveVisualChild(view.get());
    stapel->FuegeEin(0, view);
    auto ziehe = [&](Point weg) {
        Fingerzug(*anderes.operator->(), {200, 15}, {200 + weg.X, 15 + weg.Y}).Lasse();
        anderes->Bilder();
    };
    ziehe({-120, 5});
    EXPECT_EQ(view->Versatz(), -160);
    EXPECT_EQ(rolle->Offset().Y, 0);
    view->Schliesse();
    // Goes more than 8 to the side, but further upwards: the list gets the finger.
    ziehe({-10, -14});
    EXPECT_EQ(view->Versatz(), 0);
    EXPECT_GT(rolle->Offset().Y, 0);
    // Brings the view back under the point where the finger starts.
    rolle->ScrolleZu({0, 0});
    ziehe({-120, 5});
    EXPECT_EQ(view->Versatz(), -160);
}

TEST(RefreshContainer, ZiehenLiestNeu) {
    auto inhalt = Neu<Border>();
    inhalt->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 250, 250, 250}));
    auto container = Neu<RefreshContainer>();
    container->SetContent(Ref<Objekt>(inhalt));
    Ref<Griff> aufschub;
    int gelesen = 0;
    container->RefreshRequested += [&](RefreshContainer&, const RefreshRequestedEventArgs& e) {
        gelesen++;
        // Kept beyond the handler, so the refresh goes on until the test disposes of it.
        aufschub = e.Aufschub();
    };
    Hosts::Probefenster fenster(container, 200, 300);
    fenster->Bilder();
    auto kreis = [&] {
        auto* teil = container->GetTemplateChild<UIElement>(u"PART_Kreis");
        return std::pair(teil->RenderTransform().OffsetY, teil->Opacity());
    };
    Fingerzug kurz(*fenster.operator->(), {100, 50}, {100, 150});
    // The finger's 100 count as a pull of 50: 10 inside the edge, with an opacity of 50/64.
    EXPECT_EQ(kreis(), std::pair(10.0, 0.78125));
    EXPECT_EQ(container->State(), RefreshVisualizerState::Interacting);
    kurz.Lasse();
    fenster->Bilder();
    EXPECT_EQ(container->State(), RefreshVisualizerState::Idle);
    EXPECT_EQ(kreis().second, 0);

    // A pull of 100, well past the threshold of 64.
    Fingerzug lang(*fenster.operator->(), {100, 50}, {100, 250});
    EXPECT_EQ(container->State(), RefreshVisualizerState::Pending);
    lang.Lasse();
    EXPECT_EQ(container->State(), RefreshVisualizerState::Refreshing);
    // Back at the threshold: 64 less the circle's 40.
    EXPECT_EQ(kreis(), std::pair(24.0, 1.0));
    fenster->Bilder(5);
    fenster->BehalteBild(u"RefreshContainer");
    aufschub->Dispose();
    EXPECT_EQ(container->State(), RefreshVisualizerState::Idle);
    const int64_t beginn = fenster->Zeit() + 16;
    // The slide takes its start from this frame, so the next one, 100 later, is at half of its
    // 200.
    fenster->Bild(beginn);
    fenster->Bild(beginn + 100);
    EXPECT_EQ(kreis().first, 8 - 40);
    // The short pull has not raised the event.
    EXPECT_EQ(gelesen, 1);
}

} // namespace
} // namespace Tervan::UI::Controls
