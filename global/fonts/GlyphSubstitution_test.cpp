/*
 * Builds a small font with three ligatures and checks that the longest match wins, that a ligature
 * can feed another, and that only the requested features count.
 */
#include "global/fonts/GlyphSubstitution.h"

#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

TEST(GlyphSubstitution, LaengsteLigaturUndVerkettung) {
    // 1 2 -> 10, 1 2 3 -> 11; and 10 4 -> 12, which needs the first.
    auto ligaturen = Testschrift::Worte({1,  10, 2,  18, 38, /* coverage */ 1,
                                         2,  1,  10, //
                                         2,  6,  12, 10, 2,  2,
                                         11, 3,  2,  3, //
                                         1,  4,  12, 2,  4});
    Testschrift schrift(20);
    schrift.Tabellen["GSUB"] = Testschrift::Satztabelle("rlig", {{4, ligaturen}});
    auto font = schrift.Font();
    // Without a list of features only liga is asked for, and this font has its ligatures under
    // rlig.
    EXPECT_TRUE(GlyphSubstitution(*font).IsEmpty());

    const Tag features[] = {"rlig"};
    GlyphSubstitution ersetzung(*font, features);
    using Run = GlyphSubstitution::Run;
    // In the second half 1 2 first becomes 10, then 10 4 becomes 12.
    EXPECT_EQ(ersetzung.Apply(std::vector{5, 1, 2, 3, 1, 2, 4}),
              (std::vector<Run>{{5, 0, 1}, {11, 1, 3}, {12, 4, 3}}));
    EXPECT_TRUE(ersetzung.Apply({}).empty());
}

} // namespace Tervan::Global::Fonts
