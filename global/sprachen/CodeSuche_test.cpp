/*
 * Checks the search through its public methods: replacing with plain terms, whole words and
 * expressions, stepping round the ends of a range, and giving up on an expression that takes too
 * long. Each expected text or offset shows one rule of the hits.
 */
#include "global/sprachen/CodeSuche.h"

#include "basis/zahlen/Uhr.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Sprachen {
namespace {

// Applies the replacement to its own copy of the text, with a limit of 60 characters. The dash
// stands for "nothing replaced", whatever the reason.
std::u16string Ersetze(std::u16string text, std::u16string begriff, CodeSuchOptionen optionen,
                       std::u16string_view vorlage, int32_t von = 0, int32_t bis = 1000) {
    auto alle = CodeSuche(std::move(begriff), optionen).ErsetzeAlle(text, vorlage, von, bis, 60);
    if (!alle)
        return u"–";
    auto& [ab, ende, neu] = alle->Ersetzung;
    return text.replace(static_cast<size_t>(ab), static_cast<size_t>(ende - ab), neu);
}

} // namespace

TEST(CodeSuche, ErsetztAlles) {
    CodeSuchOptionen regex{.Regex = true}, wort{.GanzesWort = true};
    EXPECT_EQ(Ersetze(u"a=b; Cd=e", u"(\\w+)=(\\w+)", regex, u"$2=$1"), u"b=a; e=Cd");
    EXPECT_EQ(Ersetze(u"a=b", u"(\\w+)=(\\w+)", {}, u"x"), u"–");
    EXPECT_EQ(Ersetze(u"Wert_2 wert.Wert Wert2", u"WERT", wort, u"$1"), u"Wert_2 $1.$1 Wert2");
    // The lazy expression can't stop at "wert", since "2" follows and there is no word border, so
    // it runs on to the end.
    EXPECT_EQ(Ersetze(u"wert2 wert", u"w.*?t", {.GanzesWort = true, .Regex = true}, u"x"), u"x");
    EXPECT_EQ(Ersetze(u"baab", u"a*", regex, u"x"), u"bxb");
    EXPECT_EQ(Ersetze(u"foo\r\nfoo", u"o$", regex, u"x"), u"fox\r\nfox");
    EXPECT_EQ(Ersetze(u"aaaaaa", u"aa", {}, u"b", 1, 4), u"abaaa");
    // Six times 11 characters make 66, above the limit of 60.
    EXPECT_EQ(Ersetze(u"aaaaaa", u"a", {}, u"12345678901"), u"–"); // too long
    EXPECT_EQ(Ersetze(u"(", u"(", regex, u"x"), u"–");
}

TEST(CodeSuche, GehtRingsum) {
    std::u16string_view text = u"..ab..AB..";
    CodeSuche suche(u"ab", {});
    struct {
        int32_t ort;
        bool rueckwaerts;
        int32_t anfang;
    } faelle[] = {{0, false, 2}, {3, false, 6}, {8, false, 2}, {0, true, 6}, {6, true, 2}, {7, true, 6}};
    for (auto& fall : faelle)
        EXPECT_EQ(suche.Naechster(text, fall.ort, fall.rueckwaerts, 0, 10), (CodeTreffer{fall.anfang, 2}));
    // The hit at 2 begins before the range and the one at 6 ends at 8, behind it.
    EXPECT_EQ(suche.Naechster(text, 5, false, 3, 7), std::nullopt);

    CodeSuche vorausschau(u"(.)(?=b)", {.Regex = true});
    EXPECT_EQ(vorausschau.Ersatz(text, {2, 1}, u"$1$1"), u"aa");
}

TEST(CodeSuche, GibtEndlosesEinmalAuf) {
    // "aab" at the start is a hit, but the long run of "a" without a "b" makes the expression
    // backtrack without end. Even that first hit must not come back.
    std::u16string text = u"aab" + std::u16string(100'000, u'a');
    CodeSuche suche(u"(a+)+b", {.Regex = true});
    auto beginn = JetztMs();
    for (int i = 0; i < 100; i++)
        EXPECT_TRUE(suche.Alle(text, 0, 1'000'000).empty());
    EXPECT_EQ(suche.ErsetzeAlle(text, u"", 0, 1'000'000, 1'000'000), std::nullopt);
    EXPECT_LT(JetztMs() - beginn, 5000);
    suche.TextGeaendert();
    EXPECT_EQ(suche.Alle(u"aab", 0, 3).size(), 1u);
}

} // namespace Tervan::Global::Sprachen
