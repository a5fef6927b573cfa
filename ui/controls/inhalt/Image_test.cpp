/*
 * Runs Image through measure, layout, drawing and hit testing for a table of stretch modes, and
 * checks how Bildquelle deals with a file that cannot be read. Each row measures with one size and
 * arranges with another, so that the wish and the target rectangle are tested apart.
 */
#include "ui/controls/inhalt/Image.h"

#include "ui/controls/inhalt/Bildquelle.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {
namespace {

using Layout::StretchDirection;
using Media::Stretch;

TEST(Image, SkaliertUndBeschneidet) {
    constexpr double unendlich = std::numeric_limits<double>::infinity();
    constexpr auto beide = StretchDirection::Both, kleiner = StretchDirection::DownOnly;
    // One value per pixel, 40 * 20 = 800; at 96 dpi the picture measures 40 x 20 units.
    const auto quelle = Media::BitmapSource::Create(40, 20, std::vector<uint32_t>(800), 96, 96);
    struct {
        Stretch stretch;
        StretchDirection richtung;
        Size verfuegbar, wunsch, platz;
        Rect ziel;
        // Row three as an example: 100 x 100 gives the factor 2.5 and the wish 100 x 50; arranged
        // in 80 x 80 the factor is 2, so the target is 80 x 40 and begins at Y = 20.
        bool beschnitten;
    } faelle[] = {
        {Stretch::None, beide, {100, 100}, {40, 20}, {30, 30}, {-5, 5, 40, 20}, true},
        {Stretch::Fill, beide, {100, 100}, {100, 100}, {60, 80}, {0, 0, 60, 80}, false},
        {Stretch::Uniform, beide, {100, 100}, {100, 50}, {80, 80}, {0, 20, 80, 40}, false},
        {Stretch::Uniform, beide, {80, unendlich}, {80, 40}, {80, 40}, {0, 0, 80, 40}, false},
        {Stretch::Uniform, kleiner, {100, 99}, {40, 20}, {80, 80}, {20, 30, 40, 20}, false},
        {Stretch::UniformToFill, beide, {50, 50}, {50, 50}, {50, 50}, {-25, 0, 100, 50}, true},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(testing::Message() << int(fall.stretch) << " " << fall.platz.Width);
        auto bild = Neu<Image>();
        bild->SetStretch(fall.stretch);
        bild->SetStretchDirection(fall.richtung);
        bild->Measure(fall.verfuegbar);
        // Without a source the wish is empty in every mode, even Fill.
        EXPECT_EQ(bild->DesiredSize(), Size());
        bild->SetSource(quelle);
        bild->Measure(fall.verfuegbar);
        EXPECT_EQ(bild->DesiredSize(), fall.wunsch);
        LayoutManager::Aktualisiere(*bild, fall.platz);

        Media::DrawingContext aufnahme;
        bild->Zeichne(aufnahme);
        const auto liste = aufnahme.Close();
        const auto befehle = liste->Commands();
        ASSERT_EQ(befehle.size(), fall.beschnitten ? 3u : 1u);
        // The flag serves as an index: a clipped picture is recorded as push, draw and pop, so the
        // drawing is command 1, otherwise command 0.
        EXPECT_EQ(befehle[fall.beschnitten].Geometry->Grenzen(), fall.ziel);

        const Rect& z = fall.ziel;
        EXPECT_EQ(bild->HitTest({z.X + z.Width / 2, z.Y + z.Height / 2}), bild.get());
        EXPECT_FALSE(bild->HitTest({z.X - 1, z.Y - 1}));
    }
}

TEST(Bildquelle, FragtDieAnwendungBeiFehlern) {
    EXPECT_THROW(Bildquelle::AusDatei(u"/gibt/es/nicht.png"), IOException);
    // While this object exists, the same call returns null and leaves one message instead of
    // throwing.
    Layout::Meldungen meldungen;
    EXPECT_FALSE(Bildquelle::AusDatei(u"/gibt/es/nicht.png"));
    EXPECT_EQ(meldungen.Texte.size(), 1u);
}

} // namespace
} // namespace Tervan::UI::Controls
