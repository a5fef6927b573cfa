/*
 * Tests GlyphBoundsReader on small fonts that are put together byte by byte. Glyf and Cff build a
 * font from glyph entries or charstrings, and the outlines are compared as text, where "nichts"
 * stands for a glyph that gave none. Besides the drawing rules, the tests cover glyphs and
 * subroutines whose nesting would take far too long, and `CFF ` tables that Create must refuse.
 */
#include "global/fonts/GlyphBoundsReader.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

namespace {

/// A font with these `glyf` entries.
GlyphBoundsReader Glyf(const std::vector<std::vector<uint8_t>>& glyphen) {
    Testschrift schrift(static_cast<int>(glyphen.size()));
    // Selects the long form of `loca`, whose 32-bit entries are plain byte offsets, so glyphs of
    // odd length need no padding.
    schrift.Setze("head", 50, 1);
    auto& loca = schrift.Tabellen["loca"];
    auto& glyf = schrift.Tabellen["glyf"];
    for (auto& glyphe : glyphen) {
        BigEndian::Haenge<uint32_t>(loca, static_cast<uint32_t>(glyf.size()));
        glyf.insert(glyf.end(), glyphe.begin(), glyphe.end());
    }
    // `loca` has one entry more than there are glyphs; it marks the end of the last one.
    BigEndian::Haenge<uint32_t>(loca, static_cast<uint32_t>(glyf.size()));
    return GlyphBoundsReader::Create(schrift.Font());
}

/// One contour; coordinates are differences.
std::vector<uint8_t> Einfach(std::initializer_list<std::tuple<bool, int, int>> punkte) {
    auto glyphe = Testschrift::Worte({1, 0, 0, 0, 0, int(punkte.size()) - 1, 0});
    // The flag byte holds only the on-curve bit, so each difference is stored as a full 16-bit
    // number, even a 0. All flags come first, then all x, then all y.
    for (auto [aufKurve, x, y] : punkte)
        glyphe.push_back(aufKurve);
    for (auto [aufKurve, x, y] : punkte)
        BigEndian::Haenge<int16_t>(glyphe, static_cast<int16_t>(x));
    for (auto [aufKurve, x, y] : punkte)
        BigEndian::Haenge<int16_t>(glyphe, static_cast<int16_t>(y));
    return glyphe;
}

constexpr int Worte = 1, Versatz = 2, Weitere = 0x20;

} // namespace

TEST(GlyphBoundsReader, Konturen) {
    auto leser = Glyf({
        Einfach({{true, 0, 0}, {false, 10, 0}, {false, 0, 10}, {true, -10, 0}}),
        Einfach({{false, 0, 0}, {false, 10, 0}, {false, 0, 10}, {false, -10, 0}}),
        Einfach({{true, 5, 5}}),
        {},
    });
    EXPECT_EQ(UmrissText(leser, 0), "M 0 0 Q 10 0 10 5 Q 10 10 0 10 L 0 0 ");
    // No point lies on the curve, so it starts at (0, 5), between the first and last point, and
    // each further end is such a midpoint.
    EXPECT_EQ(UmrissText(leser, 1), "M 0 5 Q 0 0 5 0 Q 10 0 10 5 Q 10 10 5 10 Q 0 10 0 5 ");
    EXPECT_EQ(UmrissText(leser, 2), "M 5 5 L 5 5 ");
    EXPECT_EQ(UmrissText(leser, 3), "nichts");
    EXPECT_FALSE(leser.TryGetBounds(3));
    EXPECT_EQ(UmrissText(leser, 4), "nichts");
}

TEST(GlyphBoundsReader, KomponentenAnPunkten) {
    auto strich = Einfach({{true, 0, 0}, {true, 10, 20}});
    // The second component's point 0 goes to the first one's point 1; the third names no point.
    auto leser = Glyf({strich, Testschrift::Worte({-1, 0, 0, 0, 0, Worte | Versatz | Weitere, 0, 100, 0, //
                                                   Worte | Weitere, 0, 1, 0, Worte, 0, 9, 0})});
    // Point 1 of the first component lies at (110, 20), which is where the second begins. The
    // third asks for point 9 when only four exist, and stays at the origin.
    EXPECT_EQ(UmrissText(leser, 1),
              "M 100 0 L 110 20 L 100 0 M 110 20 L 120 40 L 110 20 M 0 0 L 10 20 L 0 0 ");
}

TEST(GlyphBoundsReader, SelbstbezugEndetBald) {
    // Each of 100 components is the glyph itself: 100^10 visits, were they all made.
    auto glyphe = Testschrift::Worte({-1, 0, 0, 0, 0});
    for (int i = 0; i < 100; i++)
        for (int wort : {Worte | Versatz | (i < 99 ? Weitere : 0), 1, 0, 0})
            BigEndian::Haenge<uint16_t>(glyphe, static_cast<uint16_t>(wort));
    // One pass over the glyph costs 100 components of 5 steps, 500 in all, so 50,000 steps last
    // for 100 passes. The depth limit alone would not end this in time.
    EXPECT_EQ(UmrissText(Glyf({{}, glyphe}), 1), "nichts");
}

namespace {

// An INDEX holds a count, the offset size, one offset more than entries, and the data. Offsets
// count from 1: entries of 2 and 3 bytes give 1, 3, 6. An empty one is just its count.
std::vector<uint8_t> Index(const std::vector<std::vector<uint8_t>>& eintraege) {
    std::vector<uint8_t> index = Testschrift::Worte({int(eintraege.size())});
    if (eintraege.empty())
        return index;
    index.push_back(4);
    uint32_t ort = 1;
    BigEndian::Haenge<uint32_t>(index, ort);
    for (auto& eintrag : eintraege)
        BigEndian::Haenge<uint32_t>(index, ort += static_cast<uint32_t>(eintrag.size()));
    for (auto& eintrag : eintraege)
        index.insert(index.end(), eintrag.begin(), eintrag.end());
    return index;
}

/// A font with these charstrings and global subroutines.
GlyphBoundsReader Cff(const std::vector<std::vector<uint8_t>>& charStrings,
                      const std::vector<std::vector<uint8_t>>& subrs = {}) {
    std::vector<uint8_t> cff = {1, 0, 4, 4};
    auto haenge = [&](const std::vector<uint8_t>& teil) { cff.insert(cff.end(), teil.begin(), teil.end()); };
    auto globale = Index(subrs);
    // 29 introduces a number of fixed four-byte width, and 17 makes it the offset of the
    // charstrings. The size is thus the same for each `ort`, which lets the next line measure it
    // with 0.
    auto topDict = [](size_t ort) { return Index({{29, 0, 0, uint8_t(ort >> 8), uint8_t(ort), 17}}); };
    // Header, name, Top DICT, empty string INDEX (2 bytes) and global subroutines precede the
    // charstrings. Without subroutines that is 4 + 12 + 17 + 2 + 2 = 37.
    size_t ort = 4 + Index({{'T'}}).size() + topDict(0).size() + 2 + globale.size();
    haenge(Index({{'T'}}));
    haenge(topDict(ort));
    haenge(Index({}));
    haenge(globale);
    haenge(Index(charStrings));
    Testschrift schrift(static_cast<int>(charStrings.size()));
    schrift.Tabellen["CFF "] = cff;
    return GlyphBoundsReader::Create(schrift.Font());
}

// The one-byte form of a charstring number, good for -107 to 107.
constexpr uint8_t Zahl(int wert) { return static_cast<uint8_t>(wert + 139); }

} // namespace

TEST(GlyphBoundsReader, Charstrings) {
    constexpr uint8_t hstem = 1, hlineto = 6, hintmask = 19, rmoveto = 21, hvcurveto = 31, endchar = 14;
    auto leser = Cff({
        // A width in front of the move, and a mask of two bytes behind nine stems.
        {Zahl(1),  Zahl(2), hstem,   Zahl(0),  Zahl(1),  Zahl(0),  Zahl(1), Zahl(0),
         Zahl(1),  Zahl(0), Zahl(1), Zahl(0),  Zahl(1),  Zahl(0),  Zahl(1), Zahl(0),
         Zahl(1),  Zahl(0), Zahl(1), hintmask, endchar,  endchar, //
         Zahl(50), Zahl(3), Zahl(4), rmoveto,  Zahl(10), Zahl(20), hlineto, endchar},
        {Zahl(0), Zahl(0), rmoveto, Zahl(10), Zahl(0), Zahl(10), Zahl(10), Zahl(-20), hvcurveto, endchar},
        {rmoveto},
    });
    // Nine stems need nine mask bits, hence two bytes. Both have the value of `endchar`, so taking
    // either for an operator would end the glyph before its move.
    EXPECT_EQ(UmrissText(leser, 0), "M 3 4 L 13 4 L 13 24 ");
    // The fifth number of the curve shifts its end sideways: 10 - 20 = -10.
    EXPECT_EQ(UmrissText(leser, 1), "M 0 0 C 10 0 10 10 -10 20 ");
    // The curve turns back at x = 6.6 before it reaches its end.
    EXPECT_EQ(leser.TryGetBounds(1), (GlyphBounds{-10, 0, 7, 20}));
    EXPECT_EQ(UmrissText(leser, 2), "nichts");
}

TEST(GlyphBoundsReader, SubroutinenEndenBald) {
    constexpr uint8_t callgsubr = 29, rmoveto = 21;
    // With so few subroutines, 107 is added to the number in a call, so -107 calls subroutine 0
    // and the next byte value calls subroutine 1.
    constexpr uint8_t erste = Zahl(-107);
    // A chain of calls may be ten deep.
    auto kette = [&](int tiefe) {
        std::vector<std::vector<uint8_t>> subrs;
        for (int i = 0; i < tiefe - 1; i++)
            subrs.push_back({static_cast<uint8_t>(erste + i + 1), callgsubr});
        subrs.push_back({Zahl(1), Zahl(2), rmoveto});
        return UmrissText(Cff({{erste, callgsubr}}, subrs), 0);
    };
    EXPECT_EQ(kette(10), "M 1 2 ");
    EXPECT_EQ(kette(11), "nichts");
    // Ten levels that each call the next one forty times.
    std::vector<std::vector<uint8_t>> subrs(10);
    // The last subroutine stays empty and would be called 40^9 times. The nesting is no deeper
    // than in the chain of ten that was drawn, so a limit on depth alone would not stop it.
    for (size_t i = 0; i + 1 < subrs.size(); i++)
        for (int k = 0; k < 40; k++)
            subrs[i].insert(subrs[i].end(), {static_cast<uint8_t>(erste + i + 1), callgsubr});
    EXPECT_EQ(UmrissText(Cff({{Zahl(1), Zahl(2), rmoveto, erste, callgsubr}}, subrs), 0), "nichts");
}

// Most tables get a little further than the one before: header, name INDEX, then the Top DICT and
// its contents. The message shows which check refused the table, so a case that fails too early is
// noticed.
TEST(GlyphBoundsReader, UnbrauchbareCffTabelle) {
    Testschrift schrift;
    struct {
        std::vector<uint8_t> tabelle;
        const char16_t* meldung;
    } faelle[] = {
        {{}, u"CFF: Tabelle fehlt."},
        {{1, 0, 4}, u"CFF: zu kurz."},
        {{1, 0, 3, 1}, u"CFF: ungueltige hdrSize."},
        {{1, 0, 4, 1, 0, 0}, u"CFF: Zugriff jenseits der Tabelle."},
        {{1, 0, 4, 1, 0, 0, 0, 0}, u"CFF: leerer Top-DICT-INDEX."},
        {{1, 0, 4, 1, 0, 0, 0, 1, 5, 1, 1}, u"CFF: ungueltige offSize."},
        {{1, 0, 4, 1, 0, 0, 0, 1, 1, 1, 9}, u"CFF: INDEX-Eintrag jenseits der Tabelle."},
        {{1, 0, 4, 1, 0, 0, 0, 1, 1, 1, 2, 255, 0, 0, 0, 0}, u"CFF: ungueltiges DICT-Byte."},
        {{1, 0, 4, 1, 0, 0, 0, 1, 1, 1, 1, 0, 0, 0, 0}, u"CFF: kein CharStrings-Operator."},
    };
    for (auto& fall : faelle) {
        schrift.Tabellen["CFF "] = fall.tabelle;
        try {
            GlyphBoundsReader::Create(schrift.Font());
            ADD_FAILURE() << NachUtf8(fall.meldung);
        } catch (const InvalidDataException& fehler) {
            EXPECT_EQ(fehler.Nachricht(), fall.meldung);
        }
    }
}

} // namespace Tervan::Global::Fonts
