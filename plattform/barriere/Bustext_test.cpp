/*
 * Checks Bustext by small texts with known results: counting with surrogate pairs, finding words
 * in code, and the smallest change between two texts.
 */
#include "plattform/barriere/Bustext.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Barriere {

TEST(BustextTest, ZaehltZeichen) {
    const Bustext text(u"a😀b😀😀c");
    EXPECT_EQ(text.Anzahl(), 6);
    // Each pair is tried in both directions. Character 5 is unit 8, as three characters of two
    // units stand before it.
    for (const auto& [zeichen, einheit] : {std::pair(0, 0), {1, 1}, {2, 3}, {3, 4}, {4, 6}, {5, 8}, {6, 9}}) {
        EXPECT_EQ(text.Einheit(zeichen), einheit);
        EXPECT_EQ(text.Zeichen(einheit), zeichen);
    }
    EXPECT_EQ(text.Einheit(-2), 0);
    EXPECT_EQ(text.Zeichen(99), 6);
    EXPECT_EQ(text.Teil(1, 3), "😀b");
    EXPECT_EQ(text.Teil(3, 1), "");
}

// Place 10 lies in the indentation, which is a piece of its own because a line starts anew. Place
// 99 is moved to the end, where nothing is left.
TEST(BustextTest, FindetWoerter) {
    const Bustext code(u"int x_1;\n    return zahl + 42;\n");
    auto wort = [&](int32_t ort) {
        const auto [von, bis] = code.WortBei(ort);
        return code.Teil(von, bis);
    };
    EXPECT_EQ(wort(0), "int ");
    EXPECT_EQ(wort(6), "x_1;\n");
    EXPECT_EQ(wort(10), "    ");
    EXPECT_EQ(wort(21), "zahl + ");
    EXPECT_EQ(wort(99), "");
}

TEST(BustextTest, SagtWasSichGeaendertHat) {
    struct Fall {
        const char16_t *Alt, *Neu;
        Bustext::Spanne Weg, Hinzu;
    };
    // "Hallo" to "Halo" shares "Hal" in front, which leaves one unit for the common end, the "o";
    // so only character 3 goes.
    for (const Fall& f : {Fall{u"Hallo", u"Hallo!", {5, 5}, {5, 6}},
                          {u"Hallo", u"Halo", {3, 4}, {3, 3}},
                          {u"aaa", u"aa", {2, 3}, {2, 2}},
                          {u"a😀b", u"a😁b", {1, 2}, {1, 2}}, // the first halves are equal
                          {u"a😀b", u"a🈀b", {1, 2}, {1, 2}}, // the second halves are
                          {u"", u"neu", {0, 0}, {0, 3}}}) {
        SCOPED_TRACE(NachUtf8(f.Neu));
        const auto [weg, hinzu] = Bustext(f.Alt).Nach(Bustext(f.Neu));
        EXPECT_EQ(weg, f.Weg);
        EXPECT_EQ(hinzu, f.Hinzu);
    }
}

} // namespace Tervan::Barriere
