#include "ui/layout/LayoutTransformControl.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/Viewbox.h"

namespace Tervan::UI::Layout {
namespace {

/// Where the content of a control stands in it.
std::string InhaltIn(UIElement& element, UIElement& inhalt) {
    const Rect r = Visual::Transformiere(
        {0, 0, inhalt.Lage().Width, inhalt.Lage().Height},
        inhalt.LokalZuEltern() * static_cast<UIElement&>(element.GetVisualChild(0)).LokalZuEltern());
    return Zahlen({r.X, r.Y, r.Width, r.Height});
}

TEST(Viewbox, Streckt) {
    using enum Media::Stretch;
    using enum StretchDirection;
    struct {
        Media::Stretch Stretch;
        StretchDirection Richtung;
        HorizontalAlignment Ausrichtung;
        double Breite, Hoehe;
        const char *Wunsch, *Inhalt;
    } const faelle[] = {
        {Uniform, Both, HorizontalAlignment::Stretch, 300, 300, "300 150", "0 0 300 150"},
        {Uniform, DownOnly, HorizontalAlignment::Stretch, 300, 300, "100 50", "0 0 100 50"},
        {Uniform, UpOnly, HorizontalAlignment::Stretch, 50, 50, "50 50", "0 0 100 50"},
        {Fill, Both, HorizontalAlignment::Stretch, 300, 25, "300 25", "0 0 300 25"},
        {UniformToFill, Both, HorizontalAlignment::Center, 200, 200, "200 200", "-100 0 400 200"},
        {UniformToFill, Both, HorizontalAlignment::Right, 200, 200, "200 200", "-200 0 400 200"},
        {None, Both, HorizontalAlignment::Left, 200, 200, "100 50", "0 0 100 50"},
    };
    for (const auto& fall : faelle) {
        auto inhalt = K(100, 50);
        auto box = Neu<Viewbox>();
        box->SetChild(inhalt);
        box->SetStretch(fall.Stretch);
        box->SetStretchDirection(fall.Richtung);
        box->SetHorizontalAlignment(fall.Ausrichtung);
        EXPECT_EQ(Wunsch(*box, fall.Breite, fall.Hoehe), fall.Wunsch);
        Lagen(*box, fall.Breite, fall.Hoehe);
        EXPECT_EQ(InhaltIn(*box, *inhalt), fall.Inhalt);
    }
    auto box = Neu<Viewbox>();
    box->SetChild(K(50, 20));
    EXPECT_EQ(Wunsch(*box, Unendlich, 100), "250 100");
}

TEST(LayoutTransformControl, PasstGedrehtesEin) {
    const Matrix drehung{0, 1, -1, 0, 0, 0};
    auto platz = [](const Matrix& m, double breite, double hoehe) {
        const Size s = LayoutTransformControl::GroessterPlatz(m, {breite, hoehe});
        return Zahlen({s.Width, s.Height});
    };
    EXPECT_EQ(platz({}, 200, 100), "200 100");
    EXPECT_EQ(platz({}, Unendlich, 40), "inf 40");
    EXPECT_EQ(platz(drehung, 100, 50), "50 100");
    EXPECT_EQ(platz(Matrix::CreateRotation(45), 100, 100), "70.71 70.71");

    Meldungen meldungen;
    auto inhalt = K(20, 60);
    auto dreher = Neu<LayoutTransformControl>();
    dreher->SetUseLayoutRounding(false);
    dreher->SetChild(inhalt);
    dreher->SetLayoutTransform(drehung);
    EXPECT_EQ(Wunsch(*dreher, 100, 50), "60 20");
    Lagen(*dreher, 100, 50);
    EXPECT_EQ(InhaltIn(*dreher, *inhalt), "0 0 100 50");
    Lagen(*dreher, 30, 50); // too small: it stays as it is, in the middle
    EXPECT_EQ(meldungen.Texte.size(), 0u);

    dreher->SetLayoutTransform({0, 0, 0, 0, 0, 0});
    EXPECT_EQ(Wunsch(*dreher, 100, 100), "20 60");
    EXPECT_EQ(meldungen.Texte.size(), 1u);
}

TEST(Viewbox, KindWechseln) {
    auto alt = K(1, 1), neu = K(2, 2);
    auto a = Neu<Viewbox>(), b = Neu<Viewbox>();
    a->SetChild(alt);
    b->SetChild(neu);
    EXPECT_THROW(a->SetChild(neu), InvalidOperationException);
    EXPECT_EQ(a->Child(), alt.get());
    b->SetChild(nullptr);
    a->SetChild(neu);
    EXPECT_EQ(a->Child(), neu.get());
    EXPECT_EQ(alt->VisualParent(), nullptr);
}

} // namespace
} // namespace Tervan::UI::Layout
