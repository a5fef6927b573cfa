/*
 * Feeds Abschnitte with hand-made token numbers over a text of two lines, first well-formed, then
 * with extreme values.
 */
#include "app/kern/Farbtabelle.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

using Global::Sprachen::CodeArt;
using Global::Sprachen::CodeFarbAbschnitt;

TEST(Farbtabelle, JedesZeichenZaehltVomVorigen) {
    Global::Lsp::SemanticTokensLegend legende{{u"variable", u"event", u"class"}, {u"x", u"readonly"}};
    auto abschnitte = [&](std::vector<int32_t> daten) {
        return Farbtabelle::Abschnitte(u"abc def\r\nghi", daten, legende);
    };
    // The second token has no colour but still moves the column: 1 + 3 + 1 = 5 for the third. The
    // second line starts at 9, so the last begins at 10, and its 99 is cut to the 2 characters
    // left.
    EXPECT_EQ(
        abschnitte({0, 1, 2, 0, 0, /**/ 0, 3, 1, 1, 0, /**/ 0, 1, 1, 0, 2, /**/ 1, 1, 99, 2, 2, /**/ 0, 0}),
        (std::vector<CodeFarbAbschnitt>{
            {1, 2, CodeArt::Variable}, {5, 1, CodeArt::Konstante}, {10, 2, CodeArt::Typ}}));
    // What a server may send by mistake or on purpose.
    const int32_t viel = INT32_MAX;
    // Type -1 lies outside the legend; the next line sum, 1 + INT32_MAX, would overflow 32 bits.
    EXPECT_TRUE(abschnitte({1, 0, 1, -1, 0, viel, 0, 1, 0, 0, viel, 0, 1, 0, 0}).empty());
    EXPECT_EQ(abschnitte({0, viel, viel, 0, 0, 0, viel, viel, 0, 0}),
              (std::vector<CodeFarbAbschnitt>{{12, 0, CodeArt::Variable}, {12, 0, CodeArt::Variable}}));
    legende.TokenModifiers = std::vector<std::u16string>(31);
    legende.TokenModifiers.push_back(u"readonly");
    // All bits are set, but "readonly" at place 31 has no mask.
    EXPECT_EQ(abschnitte({0, 0, 1, 0, -1})[0].Art, CodeArt::Variable);
}

} // namespace Tervan::Studio
