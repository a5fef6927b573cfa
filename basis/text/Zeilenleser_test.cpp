/*
 * Checks that the lines don't depend on how the bytes are cut into pieces, and that a line is
 * shortened only beyond the limit.
 */
#include "basis/text/Zeilenleser.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Zeilenleser, TeiltWieAuchImmerEsKommt) {
    std::string text = "a\r\nb\rc\n\nsüß€\U0001F600\r\n\xFFx\r\r\nd\xE2\x82";
    std::vector<std::u16string> erwartet = {u"a",       u"b", u"c",      u"", u"süß€\U0001F600",
                                            u"\uFFFDx", u"",  u"d\uFFFD"};
    // From single bytes up to the whole text at once, so CR LF pairs and characters of several
    // bytes are split at each place.
    for (size_t stueck = 1; stueck <= text.size(); stueck++) {
        std::vector<std::u16string> zeilen;
        Zeilenleser leser([&](std::u16string_view zeile) { zeilen.emplace_back(zeile); });
        for (size_t ort = 0; ort < text.size(); ort += stueck)
            leser.Nimm(std::string_view(text).substr(ort, stueck));
        leser.Ende();
        EXPECT_EQ(zeilen, erwartet) << stueck;
    }
}

TEST(Zeilenleser, KuerztLangeZeilen) {
    std::vector<std::u16string> zeilen;
    Zeilenleser leser([&](std::u16string_view zeile) { zeilen.emplace_back(zeile); });
    leser.Nimm(std::string(10'000, 'x'));
    leser.Nimm(std::string(10'000, 'x'));
    leser.Nimm("\n");
    // Exactly the limit, so no "…" follows, while the 20,000 x above lose 3,616.
    leser.Nimm(std::string(16'384, 'y'));
    leser.Nimm("\n");
    EXPECT_EQ(zeilen, (std::vector{std::u16string(16'384, u'x') + u"…", std::u16string(16'384, u'y')}));
}

} // namespace Tervan
