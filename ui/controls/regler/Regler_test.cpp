/*
 * Drives the sliders, the stepper and the progress controls through a test window that sends
 * input, draws frames and reads out the accessibility tree. Most expected numbers follow from the
 * layout: a thumb takes 20 units, so the range is spread over what the width leaves. A frame has
 * to be drawn before positions or part sizes are used, as the layout and the template parts come
 * from it. Within a test the steps build on each other's values.
 */
#include "ui/controls/regler/ProgressBar.h"
#include "ui/controls/regler/RangeSlider.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/regler/Stepper.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

TEST(Slider, FolgtTastenAufSeinenTeilstrichen) {
    auto regler = Neu<Slider>();
    // Ticks lie at 0, 5, 10, 15 and 20, so the maximum can be reached only by a way that doesn't
    // snap to them.
    regler->SetMaximum(22); // not on a tick
    regler->SetTickFrequency(5);
    regler->SetIsSnapToTickEnabled(true);
    const Hosts::Probefenster fenster(regler, 200, 40);
    fenster->Bild();
    regler->Focus();
    struct Fall {
        Key taste;
        double wert;
    };
    // Each key starts from the value before it: up two ticks to 10, back to 5, then to the very
    // ends. End gives 22 and not 20.
    for (const Fall fall :
         {Fall{Key::Right, 5}, {Key::Up, 10}, {Key::Left, 5}, {Key::End, 22}, {Key::Home, 0}}) {
        fenster->Taste(fall.taste);
        EXPECT_EQ(regler->Value(), fall.wert) << int(fall.taste);
    }
    // From right to left, the left arrow raises the value, here from 0 to 5. With Control held the
    // key isn't the slider's, and the value stays.
    regler->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::Left);
    EXPECT_EQ(regler->Value(), 5);
    fenster->Taste(Key::Left, Eingabe::ModifierKeys::Control);
    EXPECT_EQ(regler->Value(), 5);
}

TEST(Slider, AmEndeBleibtNichtsVonDerSchiene) {
    auto regler = Neu<Slider>();
    regler->SetValue(regler->Maximum());
    // The margin ends the slider at x = 200. At the maximum the free half of the rail has no
    // length left, but its line is still at least 4 wide, so without clipping it would show at 200
    // to 203. The pixel at 215, 5 is plain background to compare with.
    regler->SetMargin({0, 0, 20, 0});
    const Hosts::Probefenster fenster(regler, 220, 40);
    fenster->Bilder();
    for (int x = 200; x < 204; x++)
        EXPECT_EQ(fenster->Farbe(x, 20), fenster->Farbe(215, 5)) << x;
}

TEST(Slider, FolgtDemZeigerAufSchieneUndGriff) {
    auto regler = Neu<Slider>();
    regler->SetMaximum(100);
    const Hosts::Probefenster fenster(regler, 220, 40);
    fenster->Bild();
    // The thumb's centre runs from 10 to 210, so x = 60 gives (60 - 10) / 200 * 100 = 25. In the
    // same way 110 gives 50, however far the pointer strays from the rail.
    fenster->Druecke({60, 20}); // the thumb is 20 wide, so 200 are free
    EXPECT_EQ(regler->Value(), 25);
    fenster->Bewege({110, 90});
    EXPECT_EQ(regler->Value(), 50);
    fenster->Lasse({110, 90});
    fenster->Bild();
    // The thumb lies from 100 to 120 now and is taken 2 right of its centre. Only the distance
    // counts: 20 of 200 adds 10 to the 50.
    fenster->Druecke({112, 20});
    fenster->Bewege({132, 20});
    EXPECT_EQ(regler->Value(), 60) << "wherever the thumb was taken";
    fenster->Lasse({132, 20});
    // Without moving to the point, a click on the rail goes one large step towards it: 60 - 7 =
    // 53.
    regler->SetIsMoveToPointEnabled(false);
    regler->SetLargeChange(7);
    fenster->Bild();
    fenster->Klicke({10, 20});
    EXPECT_EQ(regler->Value(), 53);
}

TEST(Slider, FolgtEinemFingerEntlangAuchWoDieSeiteRollt) {
    auto regler = Neu<Slider>();
    regler->SetMaximum(100);
    regler->SetHorizontalAlignment(HorizontalAlignment::Left);
    regler->SetWidth(220);
    auto seite = Neu<Layout::StackPanel>();
    // The page is larger than the window both ways, so a swipe in either direction could scroll it
    // as well.
    seite->SetWidth(1000);
    seite->SetHeight(1000);
    seite->FuegeHinzu(regler);
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rolle->SetContent(seite);
    const Hosts::Probefenster fenster(rolle, 300, 300);
    fenster->Bild();
    fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
    // Moves in ten small steps like a real finger, then draws 100 frames so that any scrolling can
    // run out.
    auto wische = [&](Point von, Point nach) {
        fenster->Druecke(von);
        for (int i = 1; i <= 10; i++)
            fenster->Bewege(von + 0.1 * i * (nach - von));
        fenster->Lasse(nach);
        fenster->Bilder(100);
    };
    // Along the rail the slider gets the finger, and the page stays where it was.
    wische({60, 16}, {110, 16});
    EXPECT_EQ(regler->Value(), 50);
    EXPECT_EQ(rolle->Offset(), Point());
    // Across the rail the page gets it. The value stays 50, though a press at x = 60 would mean
    // 25.
    wische({60, 16}, {60, -84});
    EXPECT_EQ(regler->Value(), 50);
    EXPECT_GE(rolle->Offset().Y, 100);
}

TEST(RangeSlider, DieEndenGehenNieAneinanderVorbei) {
    auto regler = Neu<RangeSlider>();
    regler->SetLowerValue(20);
    regler->SetUpperValue(80);
    const Hosts::Probefenster fenster(regler, 240, 40); // two thumbs of 20, so 200 are free
    fenster->Bild();
    fenster->BehalteBild(u"Bereich");
    regler->SetIsEnabled(false);
    EXPECT_EQ(fenster->Farbe(120, 20).R, 163) << "what lies below it must not shine through";
    fenster->BehalteBild(u"Bereich_aus");
    regler->SetIsEnabled(true);
    // At 20 the lower thumb lies from 40 to 60, so this takes its middle. Moving by 20 of the 200
    // free units adds 10.
    fenster->Druecke({50, 20});
    fenster->Bewege({70, 20});
    EXPECT_EQ(regler->LowerValue(), 30);
    // Dragged far beyond the other thumb, the lower end stops at its value.
    fenster->Bewege({239, 20});
    EXPECT_EQ(regler->LowerValue(), 80);
    fenster->Lasse({239, 20});
    // Set by the program, the lower end pushes the upper one along instead. That lasts only as
    // long as it is needed: after Home the upper end reads 80 again.
    regler->SetLowerValue(90);
    EXPECT_EQ(regler->UpperValue(), 90);
    fenster->Taste(Key::Home);
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Gruppe
    Schieberegler "Untergrenze" = 0 Fokussiert [BereichSetzen]
    Schieberegler "Obergrenze" = 80 [BereichSetzen]
)");
    // The press is on the line between the thumbs and nearer to the upper one, which gets the
    // focus.
    fenster->Klicke({150, 20});
    EXPECT_EQ(fenster.Fokus(), regler->GetTemplateChild<UIElement>(u"PART_Oben"));
    regler->SetMaximum(50);
    EXPECT_EQ(regler->UpperValue(), 50);
    fenster->Bild();
    // With an empty range there is nothing to divide by, and the upper thumb has to end up right
    // beside the lower one, at 20.
    regler->SetMaximum(0);
    fenster->Bild();
    EXPECT_EQ(regler->GetTemplateChild<FrameworkElement>(u"PART_Oben")->Lage().X, 20);
}

TEST(ProgressBar, ZeigtDenAnteilOderDassEsWeitergeht) {
    auto balken = Neu<ProgressBar>();
    const Hosts::Probefenster fenster(balken, 100, 20);
    balken->SetValue(25);
    // The frames get explicit times, so that the animation is at a known place when it is
    // measured.
    fenster->Bild(0);
    auto& anzeiger = *balken->GetTemplateChild<FrameworkElement>(u"PART_Indicator");
    EXPECT_EQ(anzeiger.ActualWidth(), 25);
    balken->SetIsIndeterminate(true);
    fenster->Bild(1000);
    fenster->Bild(1016);
    fenster->Bild(1516);
    // While the progress is unknown the indicator has a fixed share of the width, 40 of 100, and
    // moves by its transform. The offset of -5 puts it partly beyond the left edge.
    EXPECT_EQ(anzeiger.ActualWidth(), 40);
    EXPECT_NEAR(anzeiger.RenderTransform().OffsetX, -5, 0.01);
    balken->SetVisibility(Visibility::Collapsed);
    fenster->Bild(1532);
    // A frame that had nothing to do returns false.
    EXPECT_FALSE(fenster->Bild(1548)) << "nothing moves unseen";
    balken->SetVisibility(Visibility::Visible);
    balken->SetIsIndeterminate(false);
    fenster->Bild(1564);
    // Leaving the moving state has to take its offset away, or the bar would start at the wrong
    // place.
    EXPECT_EQ(anzeiger.RenderTransform(), Matrix());
}

TEST(Stepper, SperrtDenKnopfAmEnde) {
    auto seite = Neu<Layout::StackPanel>();
    auto schritte = Neu<Stepper>();
    schritte->SetMaximum(2);
    auto regler = Neu<Slider>();
    regler->SetValue(4);
    regler->SetTickPlacement(TickPlacement::BottomRight);
    auto ring = Neu<ProgressRing>();
    ring->SetIsIndeterminate(false);
    ring->SetValue(70);
    auto balken = Neu<ProgressBar>();
    balken->SetValue(40);
    for (const Ref<UIElement>& e :
         {Ref<UIElement>(schritte), Ref<UIElement>(regler), Ref<UIElement>(ring), Ref<UIElement>(balken)})
        seite->FuegeHinzu(e);
    // All four controls share one window, so that a single picture and a single reading cover
    // them.
    const Hosts::Probefenster fenster(seite, 200, 140);
    fenster->Bild();
    fenster->BehalteBild(u"Regler");
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Drehfeld = 0 [BereichSetzen]
    Schaltflaeche "−" Inaktiv
      Text "−" Inaktiv
    Schaltflaeche "+" [Aufrufen]
      Text "+"
  Schieberegler = 4 [BereichSetzen]
  Fortschritt = 70 Schreibgeschuetzt
  Fortschritt = 40 Schreibgeschuetzt
)");
    // Two clicks on the plus button reach the maximum of 2, and the third finds it locked.
    fenster->Klicke({60, 15});
    fenster->Klicke({60, 15});
    EXPECT_EQ(schritte->Value(), 2);
    fenster->Klicke({60, 15});
    EXPECT_EQ(schritte->Value(), 2);
    schritte->Focus();
    // Up at the maximum must not be remembered: raising the limit to 9 leaves 2, and Down then
    // gives 1.
    fenster->Taste(Key::Up);
    schritte->SetMaximum(9);
    EXPECT_EQ(schritte->Value(), 2) << "a step that had no room isn't made up for";
    fenster->Taste(Key::Down);
    EXPECT_EQ(schritte->Value(), 1);
}

TEST(ProgressBar, FolgtSeinenGrenzen) {
    auto balken = Neu<ProgressBar>();
    balken->SetValue(50);
    const Hosts::Probefenster fenster(balken, 200, 40);
    fenster->Bild();
    const auto& anzeiger = *balken->GetTemplateChild<FrameworkElement>(u"PART_Indicator");
    const double halb = anzeiger.ActualWidth();
    // 50 of 200 is a quarter where 50 of 100 was a half, so the indicator shrinks to half its
    // width.
    balken->SetMaximum(200);
    fenster->Bild();
    EXPECT_NEAR(anzeiger.ActualWidth(), halb / 2, 1);
    // Infinity of infinity is no share at all, and the indicator has to come out empty.
    balken->SetMaximum(std::numeric_limits<double>::infinity());
    balken->SetValue(balken->Maximum());
    fenster->Bild();
    EXPECT_EQ(anzeiger.ActualWidth(), 0);
}

TEST(ProgressBar, WillNichtSoLangSeinWieErWar) {
    auto balken = Neu<ProgressBar>();
    balken->SetValue(95);
    balken->SetWidth(200);
    auto zeile = Neu<Layout::StackPanel>();
    zeile->SetOrientation(Layout::Orientation::Horizontal);
    zeile->FuegeHinzu(balken);
    const Hosts::Probefenster fenster(zeile, 300, 40);
    fenster->Bild();
    // The horizontal panel lets its children choose their width. The bar must not ask for the
    // length its indicator had at a width of 200, and the last frame shows that the layout has
    // settled.
    balken->ClearValue(FrameworkElement::WidthProperty);
    fenster->Bild();
    EXPECT_EQ(balken->ActualWidth(), 0);
    EXPECT_FALSE(fenster->Bild());
}

} // namespace
} // namespace Tervan::UI::Controls
