/*
 * Checks categories, case mapping and cluster edges, the latter against a fixture with one text
 * per line. The cluster tests walk a text as callers do, adding GraphemLaenge to the offset until
 * the end is reached.
 */
#include "basis/text/Unicode.h"

#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"

#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace Tervan {

// The rows include a title-case letter that changes in both directions, half of a pair, and
// numbers beyond the last code point, which have to come back unchanged.
TEST(Unicode, KategorienUndSchreibung) {
    struct {
        char32_t c;
        Kategorie kategorie;
        char32_t gross, klein;
    } faelle[] = {
        {U'a', Kategorie::Ll, U'A', U'a'},
        {U'Ü', Kategorie::Lu, U'Ü', U'ü'},
        {U'ß', Kategorie::Ll, U'ß', U'ß'},
        {U'ÿ', Kategorie::Ll, U'Ÿ', U'ÿ'},
        {U'ǅ', Kategorie::Lt, U'Ǆ', U'ǆ'},
        {U'٣', Kategorie::Nd, U'٣', U'٣'},
        {U'\x10428', Kategorie::Ll, U'\x10400', U'\x10428'},
        {U'\xD800', Kategorie::Cs, U'\xD800', U'\xD800'},
        {U'\x10FFFF', Kategorie::Cn, U'\x10FFFF', U'\x10FFFF'},
        {U'\xFFFFFFFF', Kategorie::Cn, U'\xFFFFFFFF', U'\xFFFFFFFF'},
    };
    for (auto& f : faelle) {
        SCOPED_TRACE(static_cast<uint32_t>(f.c));
        EXPECT_EQ(KategorieVon(f.c), f.kategorie);
        EXPECT_EQ(NachGross(f.c), f.gross);
        EXPECT_EQ(NachKlein(f.c), f.klein);
    }
    EXPECT_TRUE(IstWhiteSpace(U'\xA0') && IstWhiteSpace(U'\x85') && IstWhiteSpace(U'\x3000'));
    EXPECT_FALSE(IstWhiteSpace(U'\x200B') || IstWhiteSpace(U'\xFEFF') || IstWhiteSpace(0));
}

// Each line of the fixture is a text with ÷ at every cluster's edge and × elsewhere.
TEST(Unicode, GraphemeWieInDerDatenbank) {
    std::ifstream datei(std::string(Testdaten) + "GraphemeBreakTest.txt");
    int zeilen = 0;
    for (std::string zeile; std::getline(datei, zeile); zeilen++) {
        std::u16string text;
        std::vector<size_t> erwartet, gefunden;
        std::istringstream worte(zeile);
        for (std::string wort; worte >> wort;) {
            // The edge is noted as the length so far, hence in units and not in characters: a
            // character above U+FFFF moves the next edge by 2.
            if (wort == "÷")
                erwartet.push_back(text.size());
            else if (wort != "×")
                HaengeSkalarAn(text, std::stoul(wort, nullptr, 16));
        }
        for (size_t ort = 0; ort < text.size(); ort += GraphemLaenge(text, ort))
            gefunden.push_back(ort);
        // The fixture marks the end of the text as an edge as well, but the loop stops before it.
        gefunden.push_back(text.size());
        EXPECT_EQ(gefunden, erwartet) << zeile;
    }
    // A fixture that can't be opened gives no lines, and the loop would pass without having
    // checked anything.
    EXPECT_GT(zeilen, 1000);
}

TEST(Unicode, GraphemeMitHalbenPaarenUndAmEnde) {
    std::u16string text{u'a', char16_t(0xDC00), u'\x301', char16_t(0xD83D), u'\r', u'\n'};
    // Indexed by offset, not by cluster. Offset 2 lies inside the cluster that begins at 1, so its
    // 0 is not read.
    size_t laengen[] = {1, 2, 0, 1, 2};
    for (size_t ort = 0; ort < text.size(); ort += GraphemLaenge(text, ort))
        EXPECT_EQ(GraphemLaenge(text, ort), laengen[ort]);
}

} // namespace Tervan
