/*
 * Checks both directions against one text that holds each kind of line break, then tries places
 * outside it.
 */
#include "global/lsp/LspPositionen.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Lsp {

TEST(LspPositionen, ZeilenUndZeichen) {
    const std::u16string text = u"ab\r\ncd\re\nf";
    // One entry for each index from 0 to 10, the end included; index 3 shares {0, 2} with index 2.
    const Position stellen[] = {{0, 0}, {0, 1}, {0, 2}, {0, 2}, {1, 0}, {1, 1},
                                {1, 2}, {2, 0}, {2, 1}, {3, 0}, {3, 1}};
    for (size_t i = 0; i <= text.size(); i++) {
        EXPECT_EQ(LspPositionen::PositionVon(text, i), stellen[i]);
        size_t zurueck = i == 3 ? 2 : i; // between CR and LF there is no place
        EXPECT_EQ(LspPositionen::Index(text, stellen[i]), zurueck);
    }
    EXPECT_EQ(LspPositionen::PositionVon(text, 99), stellen[10]);
    EXPECT_EQ(LspPositionen::Index(text, {1, 9}), 6u);
    EXPECT_EQ(LspPositionen::Index(text, {5, 0}), 10u);
    EXPECT_EQ(LspPositionen::Index(text, {2, -1}), 7u);
    EXPECT_EQ(LspPositionen::Index(text, {-1, 5}), 0u);
}

} // namespace Tervan::Global::Lsp
