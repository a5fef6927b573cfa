#include "global/fonts/GlyphKerning.h"

#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

TEST(GlyphKerning, GposVorKernUndPaareVorKlassen) {
    Testschrift schrift(20);
    EXPECT_TRUE(schrift.Font()->Abgeleitet<GlyphKerning>().IsEmpty());

    // Pairs of glyph 3, with a placement in front of each advance: (3, 4) by -50.
    auto paare = Testschrift::Worte({1, 12, 5, 0, 1, 18, 1, 1, 3, 1, 4, 99, -50});
    // Glyphs 3 to 6, class 1 to the left, against class 1 to the right, which is glyph 4 and 7.
    auto klassen = Testschrift::Worte({2, 24, 4, 0, 34, 42, 2, 2, 0, 0, 0, -30, //
                                       2, 1,  3, 6, 0,                          // covered
                                       1, 3,  1, 1,                             // left: glyph 3
                                       2, 2,  4, 4, 1,  7,  7, 1});
    schrift.Tabellen["GPOS"] = Testschrift::Satztabelle("kern", {{2, paare}, {2, klassen}});
    schrift.Tabellen["kern"] = Testschrift::Worte({0, 1, 0, 32, 1, 3, 0, 0, 0, //
                                                   3, 4, -1, 8, 9, 70, 8, 9, 71});
    schrift.Tabellen["cmap"] = Testschrift::Worte({0, 1, 3, 1, 0, 12, 6, 0, 0, 'a', 4, 3, 4, 7, 8});
    schrift.Tabellen["hmtx"] = Testschrift::Worte({500, 0});
    schrift.Setze("hhea", 34, 1);
    auto font = schrift.Font();
    auto zwischen = [&](int a, int b) { return font->Abgeleitet<GlyphKerning>().Between(a, b); };
    EXPECT_EQ(zwischen(3, 4), -50);
    EXPECT_EQ(zwischen(3, 7), -30);
    EXPECT_EQ(zwischen(5, 7), 0); // covered, but of class 0
    EXPECT_EQ(zwischen(8, 9), 70);
    EXPECT_EQ(zwischen(9, 8), 0);
    EXPECT_DOUBLE_EQ(font->MeasureText(u"abac", 10), (4 * 500 - 50 - 30) / 100.0);
}

} // namespace Tervan::Global::Fonts
