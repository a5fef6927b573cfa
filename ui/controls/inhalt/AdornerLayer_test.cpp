/*
 * Checks that adorners follow their elements, vanish and return with them, and leave no
 * subscription behind. The fixture lays out a real window by hand: a test changes something, calls
 * Ordne for a layout pass and then looks at the adorners' places and visual parents. An adorner
 * without a visual parent is one that isn't shown, though its layer may still hold it.
 */
#include "ui/controls/inhalt/AdornerDecorator.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/layout/Canvas.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Layout::Canvas;

class Rahmen : public Adorner {
    TERVAN_KLASSE(Rahmen, Adorner, u"Test")

public:
    explicit Rahmen(UIElement& element) : Adorner(element) {}
    Size Vorgabe; // with which it was measured last

protected:
    // Takes all that it is offered, so Vorgabe shows the size of the box that the layer measured
    // it with.
    Size MeasureOverride(Size verfuegbar) override { return Vorgabe = verfuegbar; }
};

Ref<FrameworkElement> Kasten(double x, double y, double breite, double hoehe) {
    auto kasten = Neu<Canvas>();
    kasten->SetWidth(breite);
    kasten->SetHeight(hoehe);
    Canvas::SetLeft(*kasten, x);
    Canvas::SetTop(*kasten, y);
    return kasten;
}

/// A window 200 by 100 with two elements and an adorner over each.
class AdornerLayerTest : public testing::Test {
protected:
    AdornerLayerTest() {
        flaeche->Children.Add(a);
        flaeche->Children.Add(b);
        traeger->SetChild(flaeche);
        ebene.FuegeHinzu(ueberA);
        ebene.FuegeHinzu(ueberB);
        Ordne();
    }
    void Ordne() { EXPECT_TRUE(LayoutManager::Aktualisiere(*fenster, {200, 100})); }
    Visual* Treffer(double x, double y) { return fenster->HitTest({x, y}); }

    // The order of these members counts: the window is built around traeger, ebene refers into it,
    // and the adorners need a and b.
    Ref<FrameworkElement> a = Kasten(10, 20, 30, 40), b = Kasten(100, 0, 50, 50);
    Ref<Canvas> flaeche = Neu<Canvas>();
    Ref<AdornerDecorator> traeger = Neu<AdornerDecorator>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*traeger);
    AdornerLayer& ebene = traeger->Ebene();
    Ref<Rahmen> ueberA = Neu<Rahmen>(*a), ueberB = Neu<Rahmen>(*b);
};

TEST_F(AdornerLayerTest, FolgtDenElementen) {
    EXPECT_EQ(AdornerLayer::Von(*a), &ebene);
    EXPECT_EQ(ueberA->Lage(), (Rect{10, 20, 30, 40}));
    EXPECT_EQ(Treffer(20, 30), ueberA.get());
    EXPECT_EQ(Treffer(5, 5), flaeche.get()); // the layer itself isn't in the way

    Canvas::SetLeft(*a, 60);
    Ordne();
    EXPECT_EQ(ueberA->Lage(), (Rect{60, 20, 30, 40}));

    // The box is the one around the turned corners: x from 60 to 90 and y from 20 to 60 become x
    // from -60 to -20 and y from 60 to 90.
    flaeche->SetRenderTransform(Matrix::CreateRotation(90)); // moves without a layout
    Ordne();
    EXPECT_EQ(ueberA->Lage(), (Rect{-60, 60, 40, 30}));
    flaeche->SetRenderTransform({});
    Ordne();

    flaeche->SetClipToBounds(true); // as where something scrolls
    // Of a, 30 wide, one unit still shows at the left edge; b, 50 wide, ends exactly at 0 and is
    // cut off whole.
    Canvas::SetLeft(*a, -29);
    Canvas::SetLeft(*b, -50);
    Ordne();
    EXPECT_TRUE(ueberA->VisualParent());
    EXPECT_FALSE(ueberB->VisualParent());

    // Nothing has moved since the last pass, so following the window must not cause another
    // arranging, or the layout would never come to rest.
    int durchgaenge = 0;
    traeger->Angeordnet += [&] { durchgaenge++; };
    Ordne();
    EXPECT_EQ(durchgaenge, 0);
}

TEST_F(AdornerLayerTest, MisstNachDerNeuenGroesse) {
    auto ueberAllem = Neu<Rahmen>(*flaeche);
    ebene.FuegeHinzu(ueberAllem);
    Ordne();
    // One call has to be enough: the adorner must get the new size of its element, not the one
    // from before this pass.
    EXPECT_TRUE(LayoutManager::Aktualisiere(*fenster, {300, 150}));
    EXPECT_EQ(ueberAllem->Vorgabe, (Size{300, 150}));
}

TEST_F(AdornerLayerTest, ZeigtNurWasZuSehenIst) {
    auto gezeigte = [&] {
        Ordne();
        return (ueberA->VisualParent() ? "a" : "") + std::string(ueberB->VisualParent() ? "b" : "");
    };
    a->SetVisibility(Visibility::Collapsed);
    EXPECT_EQ(gezeigte(), "b");
    a->SetVisibility(Visibility::Visible);
    EXPECT_EQ(gezeigte(), "ab");
    // Since a comes back while b is already shown, it has to be put before b and not at the end.
    EXPECT_EQ(&ebene.GetVisualChild(0), ueberA.get()); // in its old place
    flaeche->SetVisibility(Visibility::Hidden);
    EXPECT_EQ(gezeigte(), "");
    flaeche->SetVisibility(Visibility::Visible);
    EXPECT_EQ(gezeigte(), "ab");
    flaeche->Children.Remove(b.get());
    EXPECT_EQ(gezeigte(), "a");
    // Now b is visible again, but under another window's root, so it has no box in this layer.
    auto anderes = Neu<Fensterwurzel>(*b);
    EXPECT_EQ(gezeigte(), "a");
    EXPECT_EQ(ebene.Lage(b.get()), Rect());
}

TEST_F(AdornerLayerTest, EinAdornerEntferntSichBeimOrdnen) {
    b->SetVisibility(Visibility::Collapsed);
    Ordne();
    // The adorner takes itself out while the layer is going through its list, in the same pass
    // that brings b back.
    ueberA->Angeordnet += [&] { ebene.Entferne(*ueberA); };
    b->SetVisibility(Visibility::Visible);
    Canvas::SetLeft(*a, 60);
    Ordne();
    EXPECT_FALSE(ueberA->VisualParent());
    EXPECT_EQ(&ebene.GetVisualChild(0), ueberB.get());
}

TEST_F(AdornerLayerTest, GibtFreiWasFortIst) {
    const Schwach<Rahmen> toter = ueberB;
    // From here on the layer alone holds the adorner. It holds the element only weakly, so the
    // next arranging finds it gone and lets go of the adorner.
    ueberB = nullptr;
    flaeche->Children.Remove(b.get());
    b = nullptr;
    Ordne();
    EXPECT_FALSE(toter.Hole());

    auto zweiter = Neu<AdornerDecorator>();
    EXPECT_THROW(zweiter->Ebene().FuegeHinzu(ueberA), InvalidOperationException);
    // Has no effect, since the adorner belongs to the other layer.
    zweiter->Ebene().Entferne(*ueberA);
    EXPECT_TRUE(ueberA->VisualParent());
    ebene.Entferne(*ueberA);
    EXPECT_FALSE(ueberA->VisualParent());
    Ordne();
    // Without adorners the layer gave up its subscription in the pass before.
    EXPECT_FALSE(fenster->NachLayout);
    zweiter->Ebene().FuegeHinzu(ueberA);
}

TEST_F(AdornerLayerTest, ZiehtUmUndStirbt) {
    auto aussen = Neu<AdornerDecorator>();
    auto zweites = Neu<Fensterwurzel>(*aussen);
    // The layer loses its window but keeps its adorners. It unsubscribes in the next pass of the
    // old window and subscribes to the new one when it is arranged there.
    fenster->LoeseInhalt();
    Ordne();
    EXPECT_FALSE(fenster->NachLayout);
    aussen->SetChild(traeger);
    EXPECT_TRUE(LayoutManager::Aktualisiere(*zweites, {200, 100}));
    EXPECT_TRUE(zweites->NachLayout);
    aussen->SetChild(nullptr);
    // Gives up the last reference, so the layer's destructor has to unsubscribe. The fixture's
    // ebene must not be used after this.
    traeger = nullptr;
    EXPECT_FALSE(zweites->NachLayout);
}

TEST(AdornerDecorator, HaeltDieEbeneVorn) {
    auto traeger = Neu<AdornerDecorator>();
    auto erstes = Kasten(0, 0, 10, 10), zweites = Kasten(0, 0, 30, 20);
    traeger->SetChild(erstes);
    traeger->SetChild(zweites);
    EXPECT_EQ(&traeger->GetVisualChild(0), zweites.get());
    EXPECT_EQ(&traeger->GetVisualChild(1), &traeger->Ebene());

    auto fremdes = Kasten(0, 0, 1, 1);
    auto halter = Neu<Canvas>();
    halter->Children.Add(fremdes);
    // A child that already has a parent is refused, and the old one stays in place.
    EXPECT_THROW(traeger->SetChild(fremdes), InvalidOperationException);
    EXPECT_EQ(traeger->Child(), zweites.get());
    traeger->Measure({100, 100});
    // The layer asks for no room, so this is the child's size alone.
    EXPECT_EQ(traeger->DesiredSize(), (Size{30, 20}));
    traeger->SetChild(nullptr);
    EXPECT_EQ(traeger->VisualChildrenCount(), 1u);
}

} // namespace
} // namespace Tervan::UI::Controls
