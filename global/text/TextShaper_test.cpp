#include "global/text/TextShaper.h"

#include "global/fonts/Testschrift.h"
#include "global/text/Referent.h"
#include "global/text/Textproben.h"

#include <gtest/gtest.h>

#include <thread>

namespace Tervan::Global::Text {

namespace {

using Fonts::Testschrift;

/// Every character from U+0020 to U+07FF has a glyph of its own: its code less 31.
constexpr int Glyphe(char32_t zeichen) { return static_cast<int>(zeichen) - 31; }

Testschrift Schrift() {
    Testschrift schrift(0x7E1);
    schrift.Setze("hhea", 34, 1);
    schrift.Tabellen["hmtx"] = Testschrift::Worte({500, 0});
    schrift.Tabellen["cmap"] = Testschrift::Worte({0,  1, 3, 10, 0, 12, //
                                                   12, 0, 0, 28, 0, 0,  0, 1, 0, 0x20, 0, 0x7FF, 0, 1});
    return schrift;
}

std::vector<int> Cluster(const std::vector<ShapedGlyph>& glyphen) {
    std::vector<int> cluster;
    for (auto& glyphe : glyphen)
        cluster.push_back(glyphe.Cluster);
    return cluster;
}

} // namespace

TEST(TextShaper, ReihenfolgeUndCluster) {
    auto font = Schrift().Font();
    struct Fall {
        std::u32string_view Text;
        int Richtung;
        std::vector<int> Cluster;
    };
    const Fall faelle[] = {
        {U"", -1, {}},
        {U"\u202A\u202C\u2066\u2069", -1, {}},
        {U"ab\u05D0\u05D1c", 0, {0, 1, 3, 2, 4}},
        {U"ab\u05D0\u05D1c", 1, {4, 3, 2, 0, 1}},
        // Controls have no glyphs, but the characters behind them keep their places.
        {U"a\u2067\u05D0b\u2069\u00E4", 0, {0, 3, 2, 5}},
        // Marks go with their letter, whatever the direction.
        {U"a\u0316\u0302b", 0, {0, 0, 3}}, // the font has "â"
        {U"x\u0301\u0302b", 0, {0, 0, 0, 3}},
        {U"\u05D0\u05B8\u05D1", 0, {2, 0, 0}},
        // The font has a sign for the soft hyphen, but only the end of a line would show it.
        {U"a\u00ADb\u200E", 0, {0, 2}},
        // The font lacks both; nobody would miss the variation selector.
        {U"a\uFE0Fb\u2603", 0, {0, 2, 3}},
    };
    for (auto& fall : faelle)
        EXPECT_EQ(Cluster(TextShaper::ShapeVisual(fall.Text, *font, fall.Richtung, true)), fall.Cluster)
            << fall.Text.size() << ", " << fall.Richtung;

    EXPECT_TRUE(TextShaper::ResolveParagraphBaseDirection(U"1. \u05D0 a"));
    EXPECT_FALSE(TextShaper::ResolveParagraphBaseDirection(U"1. \u2067\u05D0\u2069 a"));
}

TEST(TextShaper, KlammernSindGespiegelt) {
    auto glyphen = TextShaper::ShapeVisual(U"(\u05D0)", *Schrift().Font(), 1, true);
    ASSERT_EQ(glyphen.size(), 3u);
    EXPECT_EQ(glyphen[0].Glyph, Glyphe(U'('));
    EXPECT_EQ(glyphen[2].Glyph, Glyphe(U')'));
}

TEST(TextShaper, MerkmaleUndAltesKerning) {
    auto schrift = Schrift();
    // "f" and "i" join; "A" and "V" move together.
    schrift.Tabellen["GSUB"] = Testschrift::Satztabelle(
        "liga", {{4, Testschrift::Worte({1, 8, 1, 14, /* coverage */ 1, 1, Glyphe(U'f'), //
                                         1, 4, 2000, 2, Glyphe(U'i')})}});
    schrift.Tabellen["kern"] =
        Testschrift::Worte({0, 1, 0, 20, 1, 1, 0, 0, 0, Glyphe(U'A'), Glyphe(U'V'), -80});
    auto font = schrift.Font();
    auto mit = TextShaper::ShapeVisual(U"AVfi", *font, 0, true);
    EXPECT_EQ(mit, (std::vector<ShapedGlyph>{
                       {Glyphe(U'A'), 420, 0, 0, 0}, {Glyphe(U'V'), 500, 0, 0, 1}, {2000, 500, 0, 0, 2}}));
    auto ohne = TextShaper::ShapeVisual(U"AVfi", *font, 0, false);
    ASSERT_EQ(ohne.size(), 4u);
    EXPECT_EQ(ohne[0].XAdvance, 500);

    // A line of any length costs no more than its length.
    std::u32string lang;
    for (int i = 0; i < 200'000; i++)
        lang += U"fi";
    EXPECT_EQ(TextShaper::ShapeVisual(lang, *font, 0, true).size(), 200'000u);
}

TEST(TextShaper, ArabischInSchriftenOhneRegeln) {
    auto datei = Fonts::LiesDatei("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    std::vector<uint8_t> bytes(datei.begin(), datei.end());
    constexpr std::string_view gsub = "GSUB";
    *std::search(bytes.begin(), bytes.end(), gsub.begin(), gsub.end()) = 'X';
    auto font = Fonts::TrueTypeFont::Parse(Bytes(std::move(bytes)));
    std::vector<int> glyphen;
    for (auto& glyphe : TextShaper::ShapeVisual(U"سلام", *font, -1, true))
        glyphen.push_back(glyphe.Glyph);
    EXPECT_EQ(glyphen, font->GlyphIdsForText(u"\uFEE1\uFEFC\uFEB3"));
}

TEST(TextShaper, FaedenTeilenSchriften) {
    Referent referent("NotoSansDevanagari", "");
    std::vector<std::vector<ShapedGlyph>> ergebnisse(4);
    std::vector<std::thread> faeden;
    for (auto& ergebnis : ergebnisse)
        faeden.emplace_back([&] {
            for (auto& probe : Textproben)
                for (auto& glyphe : TextShaper::ShapeVisual(probe.Text, *referent.Font, -1, true))
                    ergebnis.push_back(glyphe);
        });
    for (auto& faden : faeden)
        faden.join();
    for (auto& ergebnis : ergebnisse)
        EXPECT_EQ(ergebnis, ergebnisse[0]);
    EXPECT_GT(ergebnisse[0].size(), 1000u);
}

} // namespace Tervan::Global::Text
