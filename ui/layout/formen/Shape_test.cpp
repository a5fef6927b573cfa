/*
 * Builds shapes with fixed settings, lays them out in a given place and compares wanted sizes,
 * drawn bounds, hits and dirty areas with worked-out numbers. Form and Strich make a shape with a
 * fill or with an outline alone; Gezeichnet runs the layout, records the drawing and gives the
 * bounds of its first geometry as text. Those bounds are the geometry's own, so the outer half of
 * an outline lies beyond them. The later tests change point and dash lists, from other threads
 * too, and look at what reaches the shapes that follow them.
 */
#include "ui/core/Dispatcher.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/formen/Ellipse.h"
#include "ui/layout/formen/Line.h"
#include "ui/layout/formen/Path.h"
#include "ui/layout/formen/Polyline.h"
#include "ui/layout/formen/Rectangle.h"
#include "ui/media/DrawingContext.h"

#include <thread>

namespace Tervan::UI::Shapes {
namespace {

using namespace Media;
using Layout::Meldungen;
using Layout::Zahlen;

const auto schwarz = Neu<SolidColorBrush>(Color{255, 0, 0, 0});

// The caller has to name T: std::type_identity_t keeps it from being deduced from the argument,
// which lets a generic lambda turn into the std::function. `stelle` runs last and so may replace
// the settings made here.
template <typename T>
Ref<T> Form(std::function<void(std::type_identity_t<T>&)> stelle = {}) {
    auto form = Neu<T>();
    // Without rounding, the expected numbers follow from the geometry alone.
    form->SetUseLayoutRounding(false);
    form->SetFill(schwarz);
    if (stelle)
        stelle(*form);
    return form;
}
/// With an outline alone.
template <typename T>
Ref<T> Strich(double dicke, std::function<void(std::type_identity_t<T>&)> stelle = {}) {
    auto form = Form<T>();
    form->SetFill(nullptr);
    form->SetStroke(schwarz);
    form->SetStrokeThickness(dicke);
    if (stelle)
        stelle(*form);
    return form;
}
Ref<PointCollection> Punkte(std::u16string_view text) {
    std::u16string fehler;
    return PointCollection::Lies(text, 100, fehler);
}

/// The bounds of what is drawn in a place of that size, or "-".
std::string Gezeichnet(Shape& form, Size platz) {
    // Layout has to come before drawing, as the drawn geometry depends on the size that arranging
    // gives.
    EXPECT_TRUE(LayoutManager::Aktualisiere(form, platz));
    DrawingContext aufnahme;
    form.Zeichne(aufnahme);
    const auto liste = aufnahme.Close();
    for (const DrawingCommand& befehl : liste->Commands())
        if (befehl.Kind == DrawingCommandKind::DrawGeometry) {
            const Rect b = befehl.Geometry->EngeGrenzen();
            return Zahlen({b.X, b.Y, b.Width, b.Height});
        }
    return "-";
}

Ref<Shape> Mit(Ref<Shape> form, Stretch stretch) {
    form->SetStretch(stretch);
    return form;
}
Ref<Rectangle> Rund(double radiusX, double radiusY) {
    auto form = Form<Rectangle>();
    form->SetRadiusX(radiusX);
    form->SetRadiusY(radiusY);
    return form;
}

TEST(Shape, GroesseFlaecheUndTreffer) {
    using enum Stretch;
    // The line ends at x = 100, so with thickness 2 it wants 100 + 1 = 101. The corner ends at 30
    // and wants 31. The triangle is 20 by 10: Uniform in 110 by 110 with an outline of 10 leaves
    // 100 for it, which gives the factor 5, a drawing of 100 by 50 that starts at 5 5, and a size
    // of 110 by 60.
    auto linie = [](auto& l) { l.SetX2(100); };
    auto ecke = [](auto& p) { p.SetPoints(Punkte(u"10 10 30 10 30 30")); };
    auto dreieck = [](auto& p) { p.SetData(PathGeometry::Parse(u"M10 10 h20 v10 z")); };
    // `treffer` and `daneben` count from the shape's own corner. A `treffer` left at 0 0 means
    // that this point must miss as well, for shapes that paint nothing. Polyline and Polygon share
    // their points: 20 20 lies on the closing edge from 30 30 to 10 10, so it hits the polygon
    // alone.
    struct {
        Ref<Shape> form;
        Size platz;
        std::string masse; // the size that it wants, the bounds of what it draws, the size that it takes
        Point treffer, daneben;
    } faelle[] = {
        {Strich<Rectangle>(4), {100, 50}, "4 4, 2 2 96 46, 100 50", {98, 25}, {50, 25}},
        {Form<Rectangle>(), {100, 50}, "0 0, 0 0 100 50, 100 50", {99, 25}, {101, 25}},
        {Rund(90, 10), {100, 50}, "0 0, 0 0 100 50, 100 50", {50, 1}, {1, 1}},
        {Mit(Form<Ellipse>(), None), {100, 50}, "0 0, -, 100 50", {}, {50, 25}},
        {Mit(Form<Ellipse>(), Uniform), {100, 50}, "0 0, 0 0 50 50, 100 50", {25, 25}, {60, 25}},
        {Mit(Form<Ellipse>(), UniformToFill), {100, 50}, "100 50, 0 0 100 100, 100 50", {50, 9}, {9, 9}},
        {Strich<Line>(2, linie), {200, 50}, "101 1, 0 0 100 0, 200 50", {50, 0.5}, {101, 0.5}},
        {Mit(Form<Line>(linie), Uniform), {50, 50}, "50 0, 0 0 50 0, 50 0", {}, {10, 0}},
        {Strich<Polyline>(2, ecke), {50, 50}, "31 31, 10 10 20 20, 50 50", {20, 10}, {20, 20}},
        {Strich<Polygon>(2, ecke), {50, 50}, "31 31, 10 10 20 20, 50 50", {20, 20}, {25, 15}},
        {Mit(Form<Path>(dreieck), Fill), {90, 90}, "90 90, 0 0 90 90, 90 90", {60, 40}, {40, 60}},
        {Mit(Strich<Path>(10, dreieck), Uniform),
         {110, 110},
         "110 60, 5 5 100 50, 110 60",
         {50, 1},
         {20, 50}},
        {Mit(Form<Path>(dreieck), UniformToFill), {90, 90}, "90 90, 0 0 180 90, 90 90", {80, 30}, {30, 80}},
    };
    for (auto& [form, platz, masse, treffer, daneben] : faelle) {
        SCOPED_TRACE(masse);
        // Measured in a statement of its own, because the operands of the + below have no fixed
        // order and the actual sizes are there only after Gezeichnet has arranged the shape.
        const std::string wunsch = Layout::Wunsch(*form, platz.Width, platz.Height);
        const std::string gezeichnet = Gezeichnet(*form, platz);
        EXPECT_EQ(wunsch + ", " + gezeichnet + ", " + Zahlen({form->ActualWidth(), form->ActualHeight()}),
                  masse);
        // A shape smaller than its place need not lie at the origin, so the test points are moved
        // by its position.
        const Point ecke{form->Lage().X, form->Lage().Y};
        EXPECT_EQ(form->HitTest(ecke + treffer) == form.get(), treffer != Point());
        EXPECT_FALSE(form->HitTest(ecke + daneben));
    }
}

TEST(Shape, UnendlicheKoordinatenZaehlenAls0) {
    constexpr double unendlich = std::numeric_limits<double>::infinity();
    auto pfad = Form<Path>([](auto& p) {
        // The infinite y becomes 0, which leaves the points 20 0 and 50 30 and thus the bounds 20
        // 0 30 30.
        p.SetData(PathGeometry::Linie({20, unendlich}, {50, 30}));
        p.SetStroke(schwarz);
    });
    EXPECT_EQ(Gezeichnet(*pfad, {100, 100}), "20 0 30 30");
    // Both ends are finite, but their distance of 2e308 is beyond the largest double and becomes
    // infinite; then nothing is drawn.
    pfad->SetData(PathGeometry::Linie({-1e308, 0}, {1e308, 30})); // wider than any number
    EXPECT_EQ(Gezeichnet(*pfad, {100, 100}), "-");
}

/// What must be drawn anew covers what sticks out, before and after.
TEST(Shape, MeldetAuchWasHinausragt) {
    auto linie = Strich<Line>(2, [](auto& l) { l.SetX2(100); });
    LayoutManager::Aktualisiere(*linie, {100, 20});
    EXPECT_EQ(linie->Ausdehnung(), (Rect{-10, -10, 120, 30}));
    // Takes away what the first layout reported, so that the next area comes from the new join
    // alone.
    linie->NimmSchmutzBereich();
    linie->SetStrokeLineJoin(PenLineJoin::Round);
    // The new join reaches less far, yet the area still covers the old reach of 10 on each side,
    // or remains of the former drawing would stay. The next report has the new reach only: half
    // the thickness, 1, times the root of 2.
    EXPECT_EQ(linie->NimmSchmutzBereich(), (Rect{-10, -10, 120, 30}));
    linie->InvalidateVisual();
    EXPECT_NEAR(linie->NimmSchmutzBereich().X, -std::sqrt(2), 1e-9);
}

// The sign before each name tells whether the change must reopen the layout; a need to draw is
// expected either way. The cases build on one another: from "no brush" on the outline counts as 0
// thick, and a new thickness must reopen the layout all the same.
TEST(Shape, MisstNurWasDieGroesseAendert) {
    auto form = Strich<Polyline>(2, [](auto& p) { p.SetPoints(Punkte(u"0 0 10 10")); });
    const std::pair<const char*, std::function<void()>> faelle[] = {
        {"- another brush", [&] { form->SetStroke(Neu<SolidColorBrush>(Color{})); }},
        {"- caps", [&] { form->SetStrokeLineCap(PenLineCap::Round); }},
        {"+ no brush", [&] { form->SetStroke(nullptr); }},
        {"+ thickness", [&] { form->SetStrokeThickness(3); }},
        {"+ points", [&] { form->Points()->Add(Point()); }},
        {"+ stretch", [&] { form->SetStretch(Stretch::Fill); }},
    };
    for (auto& [was, aendere] : faelle) {
        // Settles layout and dirty area before each change, so that the flags below come from that
        // change alone.
        LayoutManager::Aktualisiere(*form, {100, 100});
        form->NimmSchmutzBereich();
        aendere();
        EXPECT_EQ(form->IstLayoutOffen(), was[0] == '+') << was;
        EXPECT_TRUE(form->HatSchmutz()) << was;
    }
}

// Lists -----------------------------------------------------------------------------------

TEST(Polyline, MachtSeineListeBeimErstenFragen) {
    auto linie = Form<Polyline>();
    EXPECT_EQ(Gezeichnet(*linie, {100, 100}), "-");
    // Drawing alone must not create the list; the first call of Points does, and later calls
    // return the same one. After an explicit null, Points stays null and makes no new list.
    EXPECT_FALSE(linie->HasLocalValue(Polyline::PointsProperty));
    auto* punkte = linie->Points();
    ASSERT_TRUE(punkte);
    punkte->Add({1, 2});
    punkte->Add({11, 12});
    EXPECT_EQ(linie->Points(), punkte);
    EXPECT_EQ(Gezeichnet(*linie, {100, 100}), "1 2 10 10");
    linie->SetPoints(nullptr);
    EXPECT_FALSE(linie->Points());
}

TEST(Shape, MehrereFolgenEinerListe) {
    auto punkte = Punkte(u"0 0 10 10"), andere = Punkte(u"0 0 1 1");
    auto muster = Neu<DoubleCollection>(10);
    Ref<Polyline> formen[] = {Form<Polyline>(), Form<Polygon>(), Strich<Polyline>(1)};
    for (auto& form : formen) {
        form->SetPoints(punkte);
        form->SetStrokeDashArray(muster);
    }
    // The first shape now follows another list, so the point added to the old one must leave its
    // bounds at 0 0 1 1 while the other two grow to 30.
    formen[0]->SetPoints(andere);
    punkte->Add({30, 0});
    EXPECT_EQ(Gezeichnet(*formen[0], {100, 100}), "0 0 1 1");
    EXPECT_EQ(Gezeichnet(*formen[1], {100, 100}), "0 0 30 10");
    EXPECT_EQ(Gezeichnet(*formen[2], {100, 100}), "0 0 30 10");
    // Drops the test's reference to a shape that had joined both lists; the dash list is changed
    // again after this.
    formen[1] = nullptr;

    Meldungen meldungen;
    muster->Add(2);
    Gezeichnet(*formen[2], {100, 100});
    EXPECT_TRUE(meldungen.Texte.empty());
    // A negative dash must lead to exactly one message, although the list belongs to several
    // shapes.
    muster->Add(-1);
    Gezeichnet(*formen[2], {100, 100});
    EXPECT_EQ(meldungen.Texte, std::vector<std::u16string>{
                                   u"Das Strichmuster (StrokeDashArray) enthält einen negativen Wert und "
                                   u"wird übergangen; die Kontur ist durchgezogen."});
}

/// Threads write and the owner draws, all at once; in the end every point is there.
TEST(Shape, ListenWachsenAufAnderenThreads) {
    // Has to exist before the shape, which keeps its dispatcher in a const member and cannot take
    // one later.
    Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    auto linie = Strich<Polyline>(1);
    Ref<PointCollection> punkte = linie->Points();
    auto muster = Neu<DoubleCollection>(10);
    linie->SetStrokeDashArray(muster);
    LayoutManager::Aktualisiere(*linie, {100, 100});

    // Once joined, the change is in the list, but the shape takes no notice until its owner works
    // off the one waiting call. Dashes ask for a new drawing and leave the layout closed, as they
    // do not change the size.
    std::thread(&DoubleCollection::Add, muster.get(), 1).join();
    EXPECT_FALSE(linie->IstLayoutOffen());
    EXPECT_EQ(dispatcher->Abarbeiten(), 1);
    EXPECT_TRUE(linie->HatSchmutz());
    EXPECT_FALSE(linie->IstLayoutOffen());

    // Writer i adds x from i * 500 to i * 500 + 499, so the four cover 0 to 1999 without
    // duplicates. The lambda copies the reference, and each thread keeps the list alive by itself.
    std::vector<std::thread> schreiber;
    for (int i = 0; i < 4; i++)
        schreiber.emplace_back([=] {
            for (int j = 0; j < 500; j++)
                punkte->Add({i * 500. + j, 0});
        });
    for (int i = 0; i < 20; i++) {
        dispatcher->Abarbeiten();
        Gezeichnet(*linie, {100, 100});
    }
    for (auto& thread : schreiber)
        thread.join();
    // Picks up what was written after the last round of the loop. The wanted width stays at the
    // 100 on offer, although the points reach 1999.
    dispatcher->Abarbeiten();
    LayoutManager::Aktualisiere(*linie, {100, 100});
    EXPECT_EQ(linie->DesiredSize().Width, 100);
    EXPECT_EQ(Gezeichnet(*linie, {100, 100}), "0 0 1999 0");

    dispatcher->Dispose(); // changes are found at the next measure
    std::thread([=] { punkte->Add({5000, 0}); }).join();
    // With the dispatcher gone no call reaches the owner, so the test asks for the measure that
    // collects the waiting point.
    linie->InvalidateMeasure();
    EXPECT_EQ(Gezeichnet(*linie, {100, 100}), "0 0 5000 0");
}

} // namespace
} // namespace Tervan::UI::Shapes
