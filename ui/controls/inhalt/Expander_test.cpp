/*
 * Checks that header, keys and automation open and close an Expander, and how it and a GroupBox
 * are measured and read aloud. The fixture feeds raw input events to an EingabeVerwaltung and
 * collects the raised events in spur, so a test sees both whether input was handled and what it
 * caused. Layout runs only when Hoehe is called, which has to happen before a click relies on new
 * places.
 */
#include "ui/controls/inhalt/Expander.h"

#include "ui/controls/inhalt/GroupBox.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/hosts/Probefenster.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using namespace Eingabe;

Ref<Border> Kasten(double hoehe) {
    auto kasten = Neu<Border>();
    kasten->SetHeight(hoehe);
    // The background lets a press hit the box anywhere in its area.
    kasten->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{}));
    return kasten;
}

/// An expander with a header 20 high and content 50 high, at the top of a window.
class ExpanderTest : public testing::Test {
protected:
    ExpanderTest() {
        expander->SetHeader(Kasten(20));
        expander->SetContent(Kasten(50));
        // Otherwise the expander would be stretched to the window's height, and Hoehe would tell
        // nothing about its content.
        expander->SetVerticalAlignment(VerticalAlignment::Top);
        expander->AddHandler(Expander::ExpandedEvent, [&](UIElement&, RoutedEventArgs&) { spur += "auf "; });
        expander->AddHandler(Expander::CollapsedEvent, [&](UIElement&, RoutedEventArgs&) { spur += "zu "; });
    }
    double Hoehe() {
        LayoutManager::Aktualisiere(*fenster, {100, 200});
        return expander->ActualHeight();
    }
    // True when the press was handled, which for the expander means that it switched.
    bool Klicke(double y) {
        return eingabe.Verarbeite(EingabeEreignis::Zeiger(EingabeArt::ZeigerGedrueckt, 1, ZeigerArt::Maus,
                                                          {50, y}, ZeigerTasten::Links, ZeigerTasten::Links,
                                                          ModifierKeys::None, 0));
    }

    Ref<Expander> expander = Neu<Expander>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*expander);
    EingabeVerwaltung eingabe{*fenster};
    std::string spur;
};

TEST_F(ExpanderTest, DerKopfSchaltetUm) {
    EXPECT_EQ(Hoehe(), 48);
    EXPECT_TRUE(Klicke(10));
    // The closed height, the content's 50 with 16 on either side of it, and 1 more: 131.
    EXPECT_EQ(Hoehe(), 48 + 16 + 50 + 16 + 1);
    EXPECT_FALSE(Klicke(60)); // on the content
    EXPECT_EQ(spur, "auf ");

    expander->SetExpandDirection(ExpandDirection::Up);
    EXPECT_EQ(Hoehe(), 131);
    // The header is now at the lower end of the 131, where the content was while it opened
    // downwards.
    EXPECT_TRUE(Klicke(120));
    EXPECT_EQ(spur, "auf zu ");
}

TEST_F(ExpanderTest, TastaturUndHilfsprogrammeSchaltenUm) {
    Hoehe();
    expander->Focus();
    auto taste = [&](Key key) {
        return eingabe.Verarbeite(EingabeEreignis::Taste(true, key, ModifierKeys::None, false, 0));
    };
    EXPECT_TRUE(taste(Key::Space));
    // Other keys have to stay unhandled, so that they are left for someone else.
    EXPECT_FALSE(taste(Key::A));
    auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*expander);
    auto* muster = dynamic_cast<Automation::Provider::IExpandCollapseProvider*>(
        peer.GetPattern(Automation::PatternInterface::ExpandCollapse));
    ASSERT_TRUE(muster);
    EXPECT_EQ(muster->ExpandCollapseState(), Automation::ExpandCollapseState::Expanded);
    // Closing through automation leaves the same trace as a click would.
    muster->Collapse();
    EXPECT_EQ(spur, "auf zu ");

    expander->SetHeader(u"Mehr");
    // The same peer gives the new name, as it asks the element each time.
    EXPECT_EQ(peer.GetName(), u"Mehr");
}

TEST(Expander, WirdOhneSeinenPfeilVorgelesen) {
    auto expander = Neu<Expander>();
    expander->SetHeader(u"Mehr");
    auto gruppe = Neu<GroupBox>();
    gruppe->SetHeader(u"Schrift");
    gruppe->SetContent(expander);
    Hosts::Probefenster fenster(gruppe, 300, 200);
    fenster->Taste(Key::Tab);
    // The arrow must not turn up as a text of its own; whether it is open shows in the offered
    // action.
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Gruppe "Schrift"
    Text "Schrift"
    Gruppe "Mehr" Fokussiert [Aufklappen]
      Text "Mehr"
)");
    expander->SetContent(u"Inhalt");
    expander->SetIsExpanded(true);
    fenster->BehalteBild(u"Expander_hell");
    gruppe->SetTheme(&Themes::Fluent::Dunkel());
    fenster->BehalteBild(u"Expander_dunkel");
}

TEST(GroupBox, ZeigtDenKopfUeberDemInhalt) {
    auto gruppe = Neu<GroupBox>();
    gruppe->SetHeader(Kasten(20));
    gruppe->SetContent(Kasten(50));
    gruppe->SetBorderThickness({1, 1, 1, 1});
    gruppe->SetPadding({2, 2, 2, 2});
    gruppe->Measure({100, 200});
    // Added up from top to bottom: header 20, a gap of 4, border 1, padding 2, content 50, padding
    // 2 and border 1, which makes 80.
    EXPECT_EQ(gruppe->DesiredSize().Height, 20 + 4 + 1 + 2 + 50 + 2 + 1);
}

} // namespace
} // namespace Tervan::UI::Controls
