/*
 * Checks range controls against numbers worked out by hand: how a range holds its value within its
 * limits, how a track turns a value into places and back, how a bar follows a dragged thumb, and
 * how many strokes are drawn. The track is laid out alone, while the bars stand in the window of
 * Leistenprobe, which passes on the pointer.
 */
#include "ui/controls/rollen/ScrollBar.h"
#include "ui/controls/rollen/TickBar.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/DrawingList.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Layout;

TEST(RangeBase, MerktSichWasDieGrenzenVerbieten) {
    auto bereich = Neu<RangeBase>();
    std::string spur;
    bereich->ValueChanged += [&](RangeBase&, const WertGeaendertArgs& e) {
        spur += Zahlen({e.AlterWert, e.NeuerWert}) + "; ";
    };
    bereich->SetMaximum(10);
    bereich->SetValue(8);
    // The 8 is held back to 5 but not forgotten: once the maximum is 10 again, it returns.
    bereich->SetMaximum(5);
    bereich->SetMaximum(10);
    EXPECT_EQ(spur, "0 8; 8 5; 5 8; ");
    // A minimum above the maximum lifts both maximum and value to 20, until it falls again.
    bereich->SetMinimum(20);
    EXPECT_EQ(Zahlen({bereich->Maximum(), bereich->Value()}), "20 20");
    bereich->SetMinimum(0);
    EXPECT_EQ(Zahlen({bereich->Maximum(), bereich->Value()}), "10 8");

    auto frisch = Neu<RangeBase>();
    frisch->SetMinimum(3);
    EXPECT_EQ(Zahlen({frisch->Maximum(), frisch->Value()}), "3 3");

    auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*bereich);
    auto* muster = dynamic_cast<Automation::Provider::IRangeValueProvider*>(
        peer.GetPattern(Automation::PatternInterface::RangeValue));
    ASSERT_TRUE(muster);
    muster->SetValue(7);
    EXPECT_EQ(bereich->Value(), 7);
    // The property holds a value back at its limit, but the provider refuses 11 and NaN.
    for (const double falsch : {11.0, Unbestimmt})
        EXPECT_EQ(Fehlertext([&] { muster->SetValue(falsch); }),
                  "ArgumentOutOfRangeException value: Erlaubt ist 0 bis 10.");
}

TEST(Track, StelltDenGriffAnSeinenWert) {
    auto bahn = Neu<Track>();
    bahn->SetUseLayoutRounding(false);
    bahn->SetThumb(Neu<Thumb>());
    bahn->SetIncreaseRepeatButton(ScrollBar::Schaltflaeche());
    bahn->SetDecreaseRepeatButton(ScrollBar::Schaltflaeche());
    // The thumb is 200 * 10 / (90 + 10) = 20 long and leaves 180 free; 45 is half of 90, so it
    // starts at 90.
    bahn->SetMaximum(90);
    bahn->SetViewportSize(10);
    bahn->SetValue(45);
    // smaller, larger, thumb
    EXPECT_EQ(Lagen(*bahn, 16, 200), "0 0 16 90, 0 110 16 90, 0 90 16 20");
    EXPECT_EQ(bahn->WertBei({0, 100}), 45);
    EXPECT_EQ(bahn->WertFuerVerschiebung(7, 180), 90);
    bahn->SetOrientation(Orientation::Horizontal);
    bahn->SetIsDirectionReversed(true);
    // 1000 counts as the maximum of 90, which now lies at the left, so 18 of 180 to the right
    // means -9.
    bahn->SetValue(1000);
    EXPECT_EQ(Lagen(*bahn, 200, 16), "20 0 180 16, 0 0 0 16, 0 0 20 16");
    EXPECT_EQ(bahn->WertBei({200, 0}), 0);
    EXPECT_EQ(bahn->WertFuerVerschiebung(18, 7), -9);
    bahn->SetViewportSize(Unbestimmt);
    EXPECT_EQ(Lagen(*bahn, 5, 16), "5 0 0 16, 0 0 0 16, 0 0 5 16") << "no room for a thumb of 8";
}

/// A bar in a window of 200 x 16.
struct Leistenprobe {
    Leistenprobe() {
        leiste->SetOrientation(Orientation::Horizontal);
        leiste->SetMaximum(100);
        fenster->Bild();
    }
    // Stands before the window, whose initializer needs the bar.
    Ref<ScrollBar> leiste = Neu<ScrollBar>();
    Hosts::Probefenster fenster{leiste, 200, 16};
};

TEST(ScrollBar, FolgtDemZeigerAuchGespiegelt) {
    for (const auto richtung : {FlowDirection::LeftToRight, FlowDirection::RightToLeft}) {
        Leistenprobe probe;
        probe.leiste->SetFlowDirection(richtung);
        // The middle of the thumb at value 0; mirrored, it is 200 - 16.
        const double vorn = richtung == FlowDirection::LeftToRight ? 16 : 184;
        probe.fenster->Druecke({vorn, 8});
        probe.fenster->Bewege({100, 8}); // half of the 176 - 8 that are free
        EXPECT_EQ(probe.leiste->Value(), 50);
        probe.leiste->GetTemplateChild<Track>(u"PART_Track")->Thumb()->CancelDrag();
        probe.fenster->Bewege({vorn, 8});
        EXPECT_EQ(probe.leiste->Value(), 50);
    }
}

TEST(ScrollBar, BleibtStehenWoKeinOrtIst) {
    Leistenprobe probe;
    probe.leiste->SetValue(50);
    // NaN has no place on the track, so the track keeps the 50.
    probe.leiste->SetValue(Unbestimmt);
    EXPECT_EQ(probe.leiste->GetTemplateChild<Track>(u"PART_Track")->Value(), 50);
}

// Calls OnRender itself and counts the commands, after a layout at 100 x 4 has given the bar its
// size.
class Striche : public TickBar {
    TERVAN_KLASSE(Striche, TickBar, u"Test")
public:
    size_t Anzahl() {
        LayoutManager::Aktualisiere(*this, {100, 4});
        Media::DrawingContext zeichnung;
        OnRender(zeichnung);
        return zeichnung.Close()->Commands().size();
    }
};

TEST(TickBar, ZeichnetHoechstensTausendStriche) {
    auto striche = Neu<Striche>();
    striche->SetFill(Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0}));
    striche->SetMaximum(10);
    EXPECT_EQ(striche->Anzahl(), 11u);
    // 10 / 0.0101 has 990 whole steps, so 991 strokes; 0.01 would need 1001, and then none is
    // drawn.
    striche->SetTickFrequency(0.0101);
    EXPECT_EQ(striche->Anzahl(), 991u);
    striche->SetTickFrequency(0.01);
    EXPECT_EQ(striche->Anzahl(), 0u);
}

} // namespace
} // namespace Tervan::UI::Controls
