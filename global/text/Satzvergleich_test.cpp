#include "global/text/Referent.h"
#include "global/text/TextShaper.h"
#include "global/text/Textproben.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Text {

/// Glyphs and where they are drawn, seen from the start of the line. An advance may stand at either of
/// two glyphs in one place.
static std::string Bild(const std::vector<ShapedGlyph>& glyphen) {
    std::string bild;
    int stift = 0;
    for (auto& g : glyphen) {
        bild += std::to_string(g.Glyph) + '@' + std::to_string(stift + g.XOffset) + ',' +
                std::to_string(g.YOffset) + ' ';
        stift += g.XAdvance;
    }
    return bild + std::to_string(stift);
}

TEST(Satzvergleich, AbsaetzeInVielenSchriften) {
    for (auto& probe : Textproben) {
        Referent referent(probe.Schrift, probe.Ohne);
        std::vector<ShapedGlyph> erwartet;
        referent.Forme(probe.Text, erwartet);
        auto glyphen = TextShaper::ShapeVisual(probe.Text, *referent.Font, -1, true);
        EXPECT_EQ(Bild(glyphen), Bild(erwartet)) << probe.Name;

        // Signs change places only within their cluster: carets move through the text in one direction.
        if (TextShaper::ResolveParagraphBaseDirection(probe.Text))
            std::reverse(glyphen.begin(), glyphen.end());
        auto vorher = [](auto& a, auto& b) { return a.Cluster < b.Cluster; };
        EXPECT_TRUE(std::is_sorted(glyphen.begin(), glyphen.end(), vorher)) << probe.Name;
    }
}

} // namespace Tervan::Global::Text
