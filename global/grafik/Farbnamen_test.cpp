/*
 * Checks the lookup of colour names for markup, with alpha, and for CSS, without it.
 */
#include "global/grafik/Farbnamen.h"

#include <gtest/gtest.h>

using Tervan::Global::Farbnamen;

TEST(Farbnamen, KenntFarbenInJederSchreibung) {
    EXPECT_EQ(Farbnamen::Versuche(u"RED"), 0xFFFF0000);
    EXPECT_EQ(Farbnamen::Versuche(u"aliceblue"), 0xFFF0F8FF);
    EXPECT_EQ(Farbnamen::Versuche(u"LightGoldenrodYellow"), 0xFFFAFAD2);
    EXPECT_EQ(Farbnamen::Versuche(u"yellowgreen"), 0xFF9ACD32);
    EXPECT_EQ(Farbnamen::Versuche(u"transparent"), 0x00FFFFFF);
    // "Grey" is a spelling for CSS alone. U+212A is the Kelvin sign, which full Unicode case
    // folding would turn into "k"; comparing by ASCII must keep it apart from Black.
    for (std::u16string_view name : {u"", u"Grey", u"Grün", u"Blac\u212A"})
        EXPECT_EQ(Farbnamen::Versuche(name), std::nullopt);
}

TEST(Farbnamen, KenntDieVonCss) {
    EXPECT_EQ(Farbnamen::VersucheCss(u"Red"), 0xFF0000);
    EXPECT_EQ(Farbnamen::VersucheCss(u"gray"), 0x808080);
    EXPECT_EQ(Farbnamen::VersucheCss(u"LightSlateGREY"), 0x778899);
    EXPECT_EQ(Farbnamen::VersucheCss(u"rebeccaPurple"), 0x663399);
    // Exchanging "grey" must not make a name of text that has more around it.
    for (std::u16string_view name : {u"", u"transparent", u"greyred", u"grey "})
        EXPECT_EQ(Farbnamen::VersucheCss(name), std::nullopt);
}
