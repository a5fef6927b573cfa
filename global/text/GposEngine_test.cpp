/*
 * Checks mark placement from font bytes to final offsets, with a small font built in memory that
 * has one mark-to-base lookup, in both text directions.
 */
#include "global/text/GposEngine.h"

#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Text {

using Fonts::Testschrift;

TEST(GposEngine, MarkenFindenIhrenBuchstaben) {
    // Glyph 1 is a letter with its anchor at (300, 700), glyph 2 a mark with its own at (50, 500).
    auto aufBasis = Testschrift::Worte({1, 12, 18, 1,   24, 36,  /* coverages */ 1, 1, 2, 1, 1, 1, //
                                        1, 0,  6,  1,   50, 500,                                   //
                                        1, 4,  1,  300, 700});
    Testschrift schrift(4);
    schrift.Tabellen["GPOS"] = Testschrift::Satztabelle("mark", {{4, aufBasis}});
    // Class format 1, starting at glyph 2 with one entry: class 3, a mark.
    schrift.Tabellen["GDEF"] = Testschrift::Worte({1, 0, 12, 0, 0, 0, /* classes */ 1, 2, 1, 3});
    auto font = schrift.Font();
    auto& gpos = font->Abgeleitet<GposEngine>();
    const Fonts::Tag features[] = {"mark"};
    auto folge = gpos.Folge(features);

    // The first mark has no letter before it and stays put; the last must pass over another mark
    // to find its letter.
    const std::vector<ShapedGlyph> text = {{2, 0}, {1, 600}, {2, 10}, {2, 0}};
    auto glyphen = text;
    gpos.Apply(glyphen, false, folge);
    EXPECT_EQ(glyphen,
              (std::vector<ShapedGlyph>{{2, 0}, {1, 600}, {2, 10, 250 - 600, 200}, {2, 0, 250 - 610, 200}}));
    glyphen = text;
    gpos.Apply(glyphen, true, folge);
    // Right to left, the advances after the letter are added: 10 and the mark's own 0.
    EXPECT_EQ(glyphen[3], (ShapedGlyph{2, 0, 250 + 10, 200}));
}

} // namespace Tervan::Global::Text
