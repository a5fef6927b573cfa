#include "global/text/GsubEngine.h"

#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Text {

using Fonts::Testschrift;

namespace {

/// Glyphs after all lookups of the table, each with its source.
std::vector<Zeichenglyphe> Ersetze(const std::vector<std::pair<int, std::vector<uint8_t>>>& lookups,
                                   std::vector<uint16_t> glyphen) {
    Testschrift schrift(100);
    schrift.Tabellen["GSUB"] = Testschrift::Satztabelle("test", lookups);
    auto font = schrift.Font();
    auto& gsub = font->Abgeleitet<GsubEngine>();
    Glyphenpuffer puffer;
    auto ziel = puffer.Beginne(glyphen.size());
    for (size_t i = 0; i < glyphen.size(); i++)
        ziel[i] = {glyphen[i], static_cast<int32_t>(i)};
    const Fonts::Tag features[] = {"test"};
    gsub.ApplyTracked(puffer, gsub.Folge(features));
    auto alle = puffer.Alle();
    return {alle.begin(), alle.end()};
}

std::vector<uint8_t> Einzeln(int glyphe, int neue) {
    return Testschrift::Worte({2, 8, 1, neue, 1, 1, glyphe});
}
std::vector<uint8_t> Mehrere(int glyphe, std::initializer_list<int> neue) {
    auto tabelle = Testschrift::Worte({1, 8, 1, 14, 1, 1, glyphe, static_cast<int>(neue.size())});
    auto folge = Testschrift::Worte(neue);
    tabelle.insert(tabelle.end(), folge.begin(), folge.end());
    return tabelle;
}
std::vector<uint8_t> Ligatur(int erste, int zweite, int neue) {
    return Testschrift::Worte({1, 8, 1, 14, 1, 1, erste, 1, 4, neue, 2, zweite});
}

} // namespace

TEST(GsubEngine, Ersetzungen) {
    using Glyphen = std::vector<Zeichenglyphe>;
    EXPECT_EQ(Ersetze({{1, Einzeln(1, 9)}}, {1, 2, 1}), (Glyphen{{9, 0}, {2, 1}, {9, 2}}));
    EXPECT_EQ(Ersetze({{2, Mehrere(1, {7, 8})}}, {1, 2, 1}),
              (Glyphen{{7, 0}, {8, 0}, {2, 1}, {7, 2}, {8, 2}}));
    // Removed glyphs in a row: each one that moves up has its turn.
    EXPECT_EQ(Ersetze({{2, Mehrere(1, {})}}, {1, 1, 1, 2, 1}), (Glyphen{{2, 3}}));
    // No glyph is skipped, and a ligature stands for its first.
    EXPECT_EQ(Ersetze({{4, Ligatur(1, 2, 9)}}, {1, 2, 3, 1, 3, 2}),
              (Glyphen{{9, 0}, {3, 2}, {1, 3}, {3, 4}, {2, 5}}));
    // In the order of the font: the first lookup feeds the second, not the other way round.
    EXPECT_EQ(Ersetze({{1, Einzeln(1, 2)}, {4, Ligatur(2, 2, 9)}}, {1, 1}), (Glyphen{{9, 0}}));
    EXPECT_EQ(Ersetze({{4, Ligatur(2, 2, 9)}, {1, Einzeln(1, 2)}}, {1, 1}), (Glyphen{{2, 0}, {2, 1}}));
}

TEST(GsubEngine, KontextUndSeineEnden) {
    // 3 between 2 and 4: lookup 1 joins 3 and 4, so 5 moves up and must not be passed over.
    auto kette = Testschrift::Worte(
        {3, 1, 24, 2, 30, 36, 0, 1, 0, 1, 0, 0, /* coverages */ 1, 1, 2, 1, 1, 3, 1, 1, 4});
    auto glyphen = Ersetze({{6, kette}, {4, Ligatur(3, 4, 9)}}, {3, 4, 2, 3, 4, 2, 3, 4});
    // The second lookup runs by itself as well: all pairs join in the end.
    ASSERT_EQ(glyphen.size(), 5u);
    EXPECT_EQ(glyphen[2], (Zeichenglyphe{9, 3}));
}

TEST(GsubEngine, BoesartigeSchriftHaeltNichtAuf) {
    // Each glyph becomes two of its kind; a context calls itself for ever.
    auto selbst = Testschrift::Worte({3, 0, 1, 16, 0, 1, 0, 0, 1, 1, 1});
    std::vector<std::pair<int, std::vector<uint8_t>>> lookups(40, {2, Mehrere(1, {1, 1})});
    lookups.push_back({6, selbst});
    EXPECT_LE(Ersetze(lookups, std::vector<uint16_t>(1000, 1)).size(), 17'000u);
    // A table that ends too early changes nothing.
    auto kaputt = Ligatur(1, 2, 9);
    kaputt.resize(kaputt.size() - 2);
    EXPECT_EQ(Ersetze({{4, kaputt}}, {1, 2}).size(), 2u);
}

} // namespace Tervan::Global::Text
