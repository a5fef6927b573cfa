/*
 * Checks the rules of the visual tree with a small element that counts its own recordings. The
 * tests build trees, change place, content or opacity, record through a helper, and compare
 * counts, command numbers, dirty areas and error texts. Counts add up within a test, so the order
 * of its steps matters.
 */
#include "ui/core/Visual.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

class Bild : public FrameworkElement {
    TERVAN_KLASSE(Bild, FrameworkElement, u"Test")

public:
    std::function<void(Media::DrawingContext&)> Male = [](Media::DrawingContext&) {};
    int Gemalt = 0;

private:
    // The count goes up before anything can throw, so a failed recording counts too.
    void OnRender(Media::DrawingContext& dc) override {
        Gemalt++;
        dc.DrawRectangle(Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0}), nullptr, {0, 0, 5, 5});
        Male(dc);
    }
};

// Each call starts a fresh context, yet OnRender runs only for visuals without a valid recording.
// Some tests call this just to bring recordings up to date.
size_t Befehle(Visual& v) {
    Media::DrawingContext dc;
    v.Zeichne(dc);
    return dc.Close()->Commands().size();
}

TEST(Visual, KinderHabenEinenElternteil) {
    auto a = Neu<Bild>(), b = Neu<Bild>(), c = Neu<Bild>();
    a->AddVisualChild(b);
    b->InsertVisualChild(0, c);
    EXPECT_EQ(Fehlertext([&] { a->InsertVisualChild(2, Neu<Bild>()); }),
              "ArgumentOutOfRangeException index: Erlaubt ist 0 bis 1.");
    EXPECT_EQ(Fehlertext([&] { a->AddVisualChild(c); }),
              "InvalidOperationException: Das Visual hat schon einen Elternteil; zuerst dort entfernen.");
    const std::string kreis =
        "InvalidOperationException: Ein Visual kann nicht unter sich selbst oder einem Nachkommen hängen.";
    // `a` has no parent, so only the check for cycles can refuse it here.
    EXPECT_EQ(Fehlertext([&] { c->AddVisualChild(a); }), kreis);
    EXPECT_EQ(Fehlertext([&] { a->AddVisualChild(a); }), kreis);
    EXPECT_EQ(Fehlertext([&] { a->RemoveVisualChild(c.get()); }),
              "InvalidOperationException: Das Visual ist kein Kind dieses Elternteils.");
}

// While a child is being attached, a callback takes it out again, puts its sibling in the same place, and
// fails.
TEST(Visual, EinMisslungenesEinfuegenNimmtKeinenAnderenHeraus) {
    auto eltern = Neu<Bild>(), kind = Neu<Bild>(), anderes = Neu<Bild>();
    eltern->SetDataContext(Verpacke(1));
    kind->Abonniere(FrameworkElement::DataContextProperty, [&] {
        // Without a parent there is nothing to undo, so calls outside the attachment pass quietly.
        if (kind->VisualParent()) {
            eltern->RemoveVisualChild(kind.get());
            eltern->AddVisualChild(anderes);
            throw FormatException(u"Nein.");
        }
    });
    EXPECT_EQ(Fehlertext([&] { eltern->AddVisualChild(kind); }), "FormatException: Nein.");
    // The one child left is `anderes`, now at index 0, where `kind` stood. Cleaning up by index
    // alone would take it out.
    EXPECT_EQ(eltern->VisualChildrenCount(), 1u);
    EXPECT_EQ(anderes->VisualParent(), eltern.get());
    EXPECT_FALSE(kind->VisualParent());
}

TEST(Visual, AufgenommenWirdNurWasSichGeaendertHat) {
    auto wurzel = Neu<Bild>(), kind = Neu<Bild>();
    wurzel->AddVisualChild(kind);
    kind->SetzeLage({10, 10, 20, 20});
    wurzel->SetzeLage({0, 0, 100, 100});
    Befehle(*wurzel);
    kind->SetzeLage({50, 10, 20, 20}); // only moved
    Befehle(*wurzel);
    EXPECT_EQ(kind->Gemalt, 1);
    // Empties what the earlier moves reported. The resize then yields x from 50 to 80, which
    // covers the old 50 to 70.
    wurzel->NimmSchmutzBereich();
    kind->SetzeLage({50, 10, 30, 20});
    EXPECT_EQ(wurzel->NimmSchmutzBereich(), (Rect{50, 10, 30, 20}));
    Befehle(*wurzel);
    EXPECT_EQ(kind->Gemalt, 2);

    kind->SetFlowDirection(FlowDirection::RightToLeft); // pictures and texts in it stand the other way now
    Befehle(*wurzel);
    EXPECT_EQ(kind->Gemalt, 3);
    EXPECT_EQ(wurzel->Gemalt, 1);

    kind->Male = [](Media::DrawingContext&) { throw FormatException(); };
    kind->InvalidateVisual();
    EXPECT_NE(Fehlertext([&] { Befehle(*wurzel); }), "");
    // No InvalidateVisual is needed, as the failed fourth recording was not kept. The nested
    // Zeichne must not run OnRender again, or the count would pass 5.
    kind->Male = [&](Media::DrawingContext& dc) { kind->Zeichne(dc); }; // sees what it last drew
    EXPECT_GT(Befehle(*wurzel), 3u);
    EXPECT_EQ(kind->Gemalt, 5);
}

TEST(Visual, DeckkraftLiegtZwischenNullUndEins) {
    auto bild = Neu<Bild>();
    for (auto [gesetzt, gilt] :
         {std::pair(2.0, 1.0), {-1.0, 0.0}, {std::numeric_limits<double>::quiet_NaN(), 0.0}, {0.3, 0.3}}) {
        bild->SetOpacity(gesetzt);
        EXPECT_EQ(bild->Opacity(), gilt);
        // At opacity 0 not even the rectangle of OnRender leaves a command.
        EXPECT_EQ(Befehle(*bild) > 0, gilt > 0);
    }
}

} // namespace
} // namespace Tervan::UI
