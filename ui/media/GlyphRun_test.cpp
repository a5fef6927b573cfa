/*
 * Checks the bounds of a run that is refilled again and again, with a face whose one outline is a
 * rectangle.
 */
#include "ui/media/GlyphRun.h"

#include "ui/media/PathGeometry.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

/// Glyph 1 reaches from the baseline up and to the right; glyph 2 has colours, all others nothing.
class Musterschrift final : public IGlyphTypeface {
    TERVAN_KLASSE(Musterschrift, IGlyphTypeface, u"Test")
public:
    const PathGeometry* TryGetGlyphOutline(int32_t glyph) override {
        return glyph == 1 ? umriss_.get() : nullptr;
    }
    const std::vector<Farbebene>* TryGetFarbebenen(int32_t glyph) override {
        // Grenzen asks merely whether this is null; nothing may read layers through it.
        return glyph == 2 ? reinterpret_cast<const std::vector<Farbebene>*>(this) : nullptr;
    }

private:
    Ref<PathGeometry> umriss_ = PathGeometry::Rectangle({100, 0, 500, 800});
};

TEST(GlyphRun, GrenzenUmfassenDieUmrisse) {
    // Room for two glyphs, so the first filling with three also has to grow. The later ones show
    // that old bounds are forgotten.
    auto lauf = Neu<GlyphRun>(2);
    auto grenzen = [&](std::vector<int32_t> glyphen) {
        std::vector<Point> orte;
        for (size_t i = 0; i < glyphen.size(); i++)
            orte.push_back({10. * i, 0});
        lauf->Setze(Neu<Musterschrift>(), 10, {5, 20}, glyphen, orte);
        return lauf->Grenzen();
    };
    // The glyphs stand at x = 5, 15 and 25; the outlines reach from 6 to 11 and from 26 to 31,
    // together 25 wide.
    EXPECT_EQ(grenzen({1, 0, 1}), (Rect{6, 12, 25, 8}));
    EXPECT_EQ(grenzen({1}), (Rect{6, 12, 5, 8}));
    EXPECT_EQ(grenzen({0}), Rect());
    EXPECT_EQ(grenzen({1, 2}), std::nullopt);
}

} // namespace
} // namespace Tervan::UI::Media
