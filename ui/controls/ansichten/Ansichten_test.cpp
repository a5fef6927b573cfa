/*
 * Checks two controls that move their content, by the frames of a test window whose time the tests
 * set themselves. SplitViewTest notes the pane's events in spur and gives, through Nach, the place
 * of the content and the seen width of the pane after so many milliseconds. The tests of
 * TransitioningContentControl look at where the old and the new content stand on the way, when the
 * end is reported, and what is left in the control afterwards.
 */
#include "ui/controls/ansichten/SplitView.h"
#include "ui/controls/ansichten/TransitioningContentControl.h"

#include "ui/core/animation/Animator.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Layout;

Ref<Border> Flaeche(uint8_t grau) {
    auto flaeche = Neu<Border>();
    flaeche->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, grau, grau, grau}));
    return flaeche;
}

/// A window of 600 × 100 with a pane of 320.
struct SplitViewTest : testing::Test {
    SplitViewTest() {
        view->SetContent(Ref<Objekt>(inhalt));
        view->SetPane(Ref<Objekt>(seite));
        view->PaneOpening += [this](SplitView&) { spur += "oeffnet "; };
        view->PaneOpened += [this](SplitView&) { spur += "offen "; };
        // PaneClosing can be refused: with bleibt set, the pane stays open and only the attempt
        // gets into spur.
        view->PaneClosing += [this](SplitView&, CancelEventArgs& e) {
            spur += "schliesst ";
            e.Cancel = bleibt;
        };
        view->PaneClosed += [this](SplitView&) { spur += "zu "; };
        fenster->Bild(0);
    }
    /// Where the content begins and how much of the pane is seen.
    std::string Nach(int64_t ms) {
        // Adds to the time, so calls follow on from each other, and draws one frame there. A
        // hidden cut-out counts as 0, whatever width it was given last.
        fenster->Bild(zeit += ms);
        const auto* schnitt = view->GetTemplateChild<UIElement>(u"PART_Ausschnitt");
        return Zahlen({inhalt->LokalZuWurzel().OffsetX,
                       schnitt->Visibility() == Visibility::Visible ? schnitt->Lage().Width : 0});
    }
    Ref<Border> inhalt = Flaeche(200), seite = Flaeche(100);
    Ref<SplitView> view = Neu<SplitView>();
    bool bleibt = false;
    std::string spur;
    int64_t zeit = 0;
    Hosts::Probefenster fenster{view, 600, 100};
};

TEST_F(SplitViewTest, OeffnetUndSchliesstMitDerZeit) {
    inhalt->SetFocusable(true);
    seite->SetFocusable(true);
    EXPECT_TRUE(inhalt->Focus());
    view->SetIsPaneOpen(true);
    // The first frame only sets the beginning. 100 later 280 of 320 are seen, seven eighths of the
    // way, since the movement slows down towards its end; after 200 it is over.
    Nach(16);
    EXPECT_EQ(Nach(100), "0 280");
    EXPECT_EQ(spur, "oeffnet ");
    EXPECT_EQ(Nach(100), "0 320");
    EXPECT_EQ(spur, "oeffnet offen ");
    EXPECT_TRUE(seite->Focus());
    bleibt = true;
    fenster->Klicke(Point{500, 50});
    EXPECT_TRUE(view->IsPaneOpen());
    bleibt = false;
    fenster->Klicke(Point{500, 50});
    EXPECT_FALSE(view->IsPaneOpen());
    EXPECT_EQ(fenster.Fokus(), inhalt.get());
    Nach(16);
    Nach(200);
    EXPECT_EQ(spur, "oeffnet offen schliesst schliesst zu ");
    // The handler closes the pane again while it is still opening. Nothing may be left half open.
    view->PaneOpening += [](SplitView& v) { v.SetIsPaneOpen(false); };
    view->SetIsPaneOpen(true);
    Nach(16);
    EXPECT_EQ(Nach(200), "0 0");
}

TEST_F(SplitViewTest, MachtPlatzOderLiegtDarueber) {
    // Without movement one frame is enough to reach the end, so each case needs just two.
    view->SetValue(Animation::Bewegung::ReduziertProperty, true);
    struct Fall {
        SplitViewDisplayMode Modus;
        std::string Zu, Offen;
    };
    for (const Fall& fall : {Fall{SplitViewDisplayMode::Overlay, "0 0", "0 320"},
                             Fall{SplitViewDisplayMode::Inline, "0 0", "320 320"},
                             Fall{SplitViewDisplayMode::CompactOverlay, "48 48", "48 320"},
                             Fall{SplitViewDisplayMode::CompactInline, "48 48", "320 320"}}) {
        view->SetDisplayMode(fall.Modus);
        EXPECT_EQ(Nach(16), fall.Zu);
        view->SetIsPaneOpen(true);
        EXPECT_EQ(Nach(16), fall.Offen);
        view->SetIsPaneOpen(false);
    }
    seite->SetFocusable(true);
    // The last case left CompactInline set, whose strip of 48 stays in sight when closed, so the
    // focus in it has no reason to go elsewhere.
    for (const bool offen : {true, false}) { // who switches it in the strip that stays can do so again
        EXPECT_TRUE(seite->Focus());
        view->SetIsPaneOpen(offen);
        EXPECT_EQ(fenster.Fokus(), seite.get());
    }
    fenster->SetzeGroesse({216, 100});
    view->SetDisplayMode(SplitViewDisplayMode::Overlay);
    view->SetIsPaneOpen(true);
    EXPECT_EQ(Nach(16), "0 216");
    EXPECT_EQ(seite->LokalZuWurzel().OffsetX, 0); // its beginning is in sight
}

TEST(TransitioningContentControl, FuehrtVomAltenZumNeuen) {
    auto control = Neu<TransitioningContentControl>();
    control->SetUebergang(UebergangsArt::Schieben);
    std::string spur;
    control->AddHandler(TransitioningContentControl::UebergangBeendetEvent,
                        [&](UIElement&, RoutedEventArgs&) { spur += "fertig "; });
    const auto alt = Flaeche(0), neu = Flaeche(255);
    control->SetContent(Ref<Objekt>(alt));
    Hosts::Probefenster fenster(control, 200, 100);
    fenster->Bild(0);
    control->SetContent(Ref<Objekt>(neu));
    fenster->Bild(16);
    fenster->Bild(116);
    // The old content has gone 175 of 200 to the left and the new one still has 25 to go, side by
    // side without a gap: -175 + 200 = 25.
    EXPECT_EQ(Zahlen({alt->LokalZuWurzel().OffsetX, neu->LokalZuWurzel().OffsetX}), "-175 25");
    fenster->Bild(216);
    EXPECT_EQ(spur, "fertig ");
    EXPECT_FALSE(control->Enthaelt(alt.get()));
    EXPECT_EQ(neu->LokalZuWurzel().OffsetX, 0);

    control->SetContent(Ref<Objekt>(alt));
    fenster->Bild(232);
    control->SetContent(Ref<Objekt>(neu));
    EXPECT_EQ(spur, "fertig fertig ") << "the first one is cut short";
    fenster->Bilder();
    EXPECT_TRUE(control->Enthaelt(neu.get()));
    EXPECT_FALSE(control->Enthaelt(alt.get()));

    // A handler may go on to the next one.
    const auto letzte = Flaeche(50);
    control->AddHandler(TransitioningContentControl::UebergangBeendetEvent,
                        [&](UIElement&, RoutedEventArgs&) { control->SetContent(Ref<Objekt>(letzte)); });
    control->SetContent(Ref<Objekt>(alt));
    fenster->Bild(fenster->Zeit() + 16);
    // Cuts the transition to alt short, so the handler runs, and sets the content itself, before
    // this call is back.
    control->SetContent(Ref<Objekt>(neu));
    fenster->Bilder();
    EXPECT_TRUE(control->Enthaelt(letzte.get()));
}

TEST(TransitioningContentControl, VerschwindetMitDemFokusDesAlten) {
    auto control = Neu<TransitioningContentControl>();
    auto stapel = Neu<Panel>();
    stapel->FuegeHinzu(control);
    const auto alt = Flaeche(0), neu = Flaeche(255);
    alt->SetFocusable(true);
    // Taking the focus from alt empties the panel, which removes the control from the window in
    // the midst of SetContent. Put back, the control must hold only the new content.
    alt->AddHandler(UIElement::LostFocusEvent,
                    [&](UIElement&, RoutedEventArgs&) { stapel->Children.Clear(); });
    control->SetContent(Ref<Objekt>(alt));
    Hosts::Probefenster fenster(stapel, 200, 100);
    fenster->Bild(0);
    EXPECT_TRUE(alt->Focus());
    control->SetContent(Ref<Objekt>(neu));
    stapel->FuegeHinzu(control);
    fenster->Bilder();
    EXPECT_TRUE(control->Enthaelt(neu.get()));
    EXPECT_FALSE(control->Enthaelt(alt.get()));
}

} // namespace
} // namespace Tervan::UI::Controls
