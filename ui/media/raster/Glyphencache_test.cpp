/*
 * Checks where masks lie and what they hold, which ones give way when the budget is used up, and
 * how long a lent mask lasts. A made-up face of plain squares counts how often its outline is
 * asked for, which shows whether the cache had to draw. The last test uses real fonts to see that
 * horizontal bars come out sharp at several resolutions.
 */
#include "ui/media/raster/Glyphencache.h"

#include "ui/media/raster/Musterschrift.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Raster {
namespace {

/// Every glyph is a square of so many units as its number says; glyph 0 is empty.
class Quadrate final : public Media::IGlyphTypeface {
    TERVAN_KLASSE(Quadrate, Media::IGlyphTypeface, u"Test")
public:
    int Gefragt = 0;

    int32_t UnitsPerEm() const override { return 100; }
    const Media::PathGeometry* TryGetGlyphOutline(int32_t glyph) override {
        Gefragt++;
        // Held in a member, since the caller gets only a bare pointer. The next request replaces
        // it.
        umriss_ = Media::PathGeometry::Rectangle({0, 0, double(glyph), double(glyph)});
        return glyph > 0 ? umriss_.get() : nullptr;
    }

private:
    Ref<Media::PathGeometry> umriss_;
};

struct GlyphencacheTest : testing::Test {
    Ref<Quadrate> schrift = Neu<Quadrate>();

    const GlyphMaske& Hole(Glyphencache& cache, int32_t glyphe, int32_t viertel = 0, double sx = 1) {
        // The vertical scale is negative because outlines go up from the baseline while rows go
        // down. Each call also lets go of masks lent outside the cache.
        cache.Waehle(*schrift, sx, -1);
        return cache.Hole(glyphe, viertel);
    }
    /// Whether the mask had to be drawn.
    bool IstNeu(Glyphencache& cache, int32_t glyphe, int32_t viertel = 0, double sx = 1) {
        int vorher = schrift->Gefragt;
        Hole(cache, glyphe, viertel, sx);
        return schrift->Gefragt > vorher;
    }
};

TEST_F(GlyphencacheTest, MaskenLiegenAnIhrerStelle) {
    Glyphencache cache(1 << 20);
    const GlyphMaske& maske = Hole(cache, 2, 1);
    // The square reaches from 0.25 to 2.25 across and from -2 to 0 down. It thus touches three
    // columns, covered by 0.75, 1 and 0.25, and rows are padded to 8 bytes.
    EXPECT_EQ((std::array{maske.X, maske.Y, maske.Breite, maske.Hoehe, maske.Schritt}),
              (std::array{0, -2, 3, 2, 8}));
    EXPECT_EQ(std::vector(maske.Pixel.begin(), maske.Pixel.begin() + 4),
              (std::vector<uint8_t>{191, 255, 64, 0}));
    EXPECT_EQ(Hole(cache, 0).Breite, 0);
    EXPECT_EQ(Hole(cache, 512).Form, GlyphMaske::Form::Pixel);
    EXPECT_EQ(Hole(cache, 513).Form, GlyphMaske::Form::ZuGross);
    EXPECT_TRUE(Glyphencache::Fasst(*schrift, 2.56, -2.56));
    EXPECT_FALSE(Glyphencache::Fasst(*schrift, 2.57, -1));
    EXPECT_FALSE(Glyphencache::Fasst(*schrift, 1, NAN));
}

TEST_F(GlyphencacheTest, DieAmLaengstenUngenutztenGehen) {
    // Room for two masks of glyph 8: 64 bytes of pixels and 128 on top for each. Glyphs 6 and 7
    // cost 176 and 184, so any two of the three fit, but not all.
    Glyphencache cache(2 * (128 + 8 * 8));
    EXPECT_TRUE(IstNeu(cache, 7));
    EXPECT_TRUE(IstNeu(cache, 8));
    EXPECT_FALSE(IstNeu(cache, 7));
    // Glyph 8 has to go, as 7 was used after it.
    EXPECT_TRUE(IstNeu(cache, 6));
    EXPECT_FALSE(IstNeu(cache, 7));
    EXPECT_FALSE(IstNeu(cache, 6));
    // The old order still lists 7 with its former time, so that entry is skipped. A fresh order
    // then puts 7 before 6, and 7 goes.
    EXPECT_TRUE(IstNeu(cache, 8));
    EXPECT_TRUE(IstNeu(cache, 7)) << "the oldest of two that were used again since";
    // The quarter is part of the key, so the same glyph is drawn again.
    EXPECT_TRUE(IstNeu(cache, 7, 1));
    EXPECT_TRUE(IstNeu(cache, 7, 0, -1)) << "mirrored";

    cache.Leere();
    EXPECT_EQ(cache.Belegt(), 0);
    EXPECT_TRUE(IstNeu(cache, 7));
}

TEST_F(GlyphencacheTest, OhnePlatzBleibtDieMaskeBisSieGezeichnetIst) {
    Glyphencache cache(0);
    // Chosen once for both glyphs: the fixture's Hole would choose again and so free the first
    // mask before it is read.
    cache.Waehle(*schrift, 1, -1);
    const GlyphMaske &eine = cache.Hole(5, 0), &andere = cache.Hole(6, 0);
    // Both first pixels are fully covered, 255 each, so the first mask has outlived the making of
    // the second.
    EXPECT_EQ(eine.Pixel[0] + andere.Pixel[0], 510);
    EXPECT_TRUE(IstNeu(cache, 5));
}

/// Bars are as dark as letters, whatever the size of the pixels.
TEST(Glyphenmasken, BalkenFuellenGanzeZeilen) {
    for (const char* name : {"truetype/dejavu/DejaVuSansMono.ttf", "truetype/dejavu/DejaVuSans.ttf",
                             "truetype/dejavu/DejaVuSansMono-Bold.ttf", "truetype/noto/NotoSans-Italic.ttf",
                             "truetype/noto/NotoSerif-Regular.ttf",
                             "../texmf/fonts/opentype/public/tex-gyre/texgyrecursor-regular.otf"}) {
        const std::string datei = "/usr/share/fonts/" + std::string(name);
        const auto schrift = Media::Schrift::Laden(LiesDatei(VonUtf8(datei), 10'000'000));
        for (const int dpi : {96, 120, 144, 192}) {
            Glyphencache cache(1 << 20);
            // 13 pixels per em at 96 dpi, and 26 at 192.
            const double s = 13.0 * dpi / 96 / schrift->UnitsPerEm();
            cache.Waehle(*schrift, s, -s);
            auto dunkelstes = [&](char32_t zeichen) {
                const GlyphMaske& maske = cache.Hole(schrift->Font().GidForCodepoint(zeichen), 0);
                return int(std::ranges::max(maske.Pixel));
            };
            // Only a fully covered pixel gives 255. A bar one pixel high lying halfway between two
            // rows would give 128 in both.
            for (const char32_t zeichen : {U'_', U'-', U'='})
                EXPECT_EQ(dunkelstes(zeichen), 255) << name << " " << dpi << " " << char(zeichen);

            // Equal gaps are equally high.
            const GlyphMaske& drei = cache.Hole(schrift->Font().GidForCodepoint(U'≡'), 0);
            std::vector<int> anfaenge;
            for (int y = 0; y < drei.Hoehe; y++) {
                const auto dunkel = [&](int zeile) {
                    // Looks down the middle column. The row above the first counts as light, so a
                    // bar that begins at row 0 is found too.
                    return zeile >= 0 && drei.Pixel[size_t(zeile) * drei.Schritt + drei.Breite / 2] > 127;
                };
                if (dunkel(y) && !dunkel(y - 1))
                    anfaenge.push_back(y);
            }
            if (anfaenge.size() == 3) { // some fonts lack it
                EXPECT_EQ(anfaenge[1] - anfaenge[0], anfaenge[2] - anfaenge[1]) << name << " " << dpi;
            }
        }
    }
}

} // namespace
} // namespace Tervan::UI::Raster
