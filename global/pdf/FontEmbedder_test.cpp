/*
 * Checks the embedder on installed fonts and on tiny fonts built by hand. For the installed ones,
 * each used glyph is looked up in the old and the new font, and its outline, width and entry in
 * the map to Unicode have to agree. The built ones bring an encoding of their own or glyphs that
 * cannot be cut, where the whole font must come back. Further tests pin the exact text of the
 * objects that describe a font.
 */
#include "global/pdf/FontEmbedder.h"

#include "global/fonts/CffData.h"
#include "global/fonts/Testschrift.h"
#include "global/pdf/CffSubsetter.h"
#include "global/pdf/PdfObjectWriter.h"

namespace Tervan::Global::Pdf {
namespace {

using Fonts::GlyphBoundsReader;
using Fonts::Testschrift;
using Fonts::TrueTypeFont;

std::string Text(const PdfObject& objekt) { return PdfObjectWriter::ToBytes(objekt); }

// Art is the kind of descendant font to expect, and Hoechstens a bound that the packed font has to
// stay below.
struct Fall {
    const char* Datei;
    size_t Verzeichnis; // of a face in a collection
    const char* Art;
    std::u16string_view Zeichen;
    size_t Hoechstens; // bytes of the font in the file
};

class Schriftarten : public testing::TestWithParam<Fall> {};

TEST_P(Schriftarten, KeptGlyphsLookTheSameAndTellTheirText) {
    auto& [datei, verzeichnis, art, zeichen, hoechstens] = GetParam();
    auto font = TrueTypeFont::Parse(Fonts::LiesDatei(datei), verzeichnis);
    auto glyphen = font->GlyphIdsForText(zeichen);
    auto ergebnis = FontEmbedder::Embed(*font, glyphen, 7, true);

    // The objects are read by index from here on: 0 for pages, 1 the descendant font, 3 the font
    // stream. Numbers 7 to 11 are taken, so 12 is next.
    ASSERT_EQ(ergebnis.Objects.size(), 5u);
    EXPECT_EQ(ergebnis.NextObjectNumber, 12);
    EXPECT_NE(Text(ergebnis.Objects[1].Object).find(art), std::string::npos);
    EXPECT_LT(std::get<PdfStream>(ergebnis.Objects[3].Object).Data.size(), hoechstens);

    auto vorher = GlyphBoundsReader::Create(font),
         nachher = GlyphBoundsReader::Create(ergebnis.SubsetProgram);
    auto cids = CffSubsetter::TryReadGidToCid(*ergebnis.SubsetProgram);
    std::string toUnicode = Type0FontBuilder::BuildToUnicode(*ergebnis.SubsetProgram, cids, {});
    EXPECT_EQ(Text(ergebnis.Objects[0].Object).find("TervanTTF"), std::string::npos) << "the font has a name";
    for (size_t i = 0; i < glyphen.size(); i++) {
        int code = ergebnis.GlyphMap.Find(glyphen[i]).value();
        // With character ids the code is an id, and its place in cids is the new glyph number.
        // Without them the code is that number already.
        int neue = cids ? static_cast<int>(std::ranges::find(*cids, code) - cids->begin()) : code;
        EXPECT_EQ(UmrissText(nachher, neue), UmrissText(vorher, glyphen[i]));
        EXPECT_EQ(ergebnis.SubsetProgram->AdvanceWidth(neue), font->AdvanceWidth(glyphen[i]));
        // A line of the map pairs code and character, such as 0005 and 0067 for glyph 5 and "g".
        // Pairing by i needs one glyph for each UTF-16 unit of zeichen.
        std::string zeile = "<";
        HaengeHexAn(zeile, static_cast<uint16_t>(code));
        zeile += "> <";
        HaengeHexAn(zeile, zeichen[i]);
        EXPECT_NE(toUnicode.find(zeile + ">"), std::string::npos) << zeile;
    }
}

// "Å" and "ǻ" are made of other glyphs.
INSTANTIATE_TEST_SUITE_P(
    PDF, Schriftarten,
    testing::Values(
        Fall{"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0, "CIDFontType2", u"Åǻ gΩ", 20'000},
        Fall{"/usr/share/texmf/fonts/opentype/public/tex-gyre/texgyreheros-regular.otf", 0, "CIDFontType0",
             u"Tervan", 30'000},
        Fall{"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 52, "CIDFontType0", u"日本", 2'000}));

/// A font of two glyphs with a `CFF ` table, whose second glyph is `charstring`.
std::shared_ptr<const TrueTypeFont> CffSchrift(std::vector<uint8_t> charstring,
                                               const std::vector<std::vector<uint8_t>>& subrs = {}) {
    auto liste = [](const std::vector<std::vector<uint8_t>>& eintraege) {
        Fonts::CffIndexWriter index;
        for (auto& eintrag : eintraege)
            index.Add(eintrag);
        std::vector<uint8_t> bytes;
        index.Write(bytes);
        return bytes;
    };
    std::vector<uint8_t> cff = {1, 0, 4, 1};
    auto haenge = [&](const std::vector<uint8_t>& bytes) {
        cff.insert(cff.end(), bytes.begin(), bytes.end());
    };
    auto global = liste(subrs), glyphen = liste({{14}, std::move(charstring)});
    haenge(liste({{'T'}}));
    // Offsets have to be known before the Top DICT that holds them is written. The 20 bytes are
    // its INDEX, 5 of overhead and 13 of content, and 2 for the empty String INDEX. The Private
    // DICT has size 0 and so can share its offset with the encoding.
    size_t strings = cff.size() + 20 + global.size(), ende = strings + glyphen.size();
    auto hoch = [](size_t wert) { return static_cast<uint8_t>(wert >> 8); };
    auto tief = [](size_t wert) { return static_cast<uint8_t>(wert); };
    // 28 announces two bytes. The encoding (16) is one of the font's own, at the end of the table.
    haenge(liste({{28, hoch(ende), tief(ende), 16, 139, 28, hoch(ende), tief(ende), 18, 28, hoch(strings),
                   tief(strings), 17}}));
    haenge({0, 0});
    haenge(global);
    // Fails if the 20 above no longer matches what was written, in which case the offsets would
    // point at the wrong bytes.
    EXPECT_EQ(cff.size(), strings);
    haenge(glyphen);
    haenge({0, 1, 65});
    Testschrift schrift(2);
    schrift.Tabellen["CFF "] = cff;
    return TrueTypeFont::Parse(schrift.Datei(Fonts::SfntWriter::CffVersion));
}

TEST(CffSubsetter, DropsAnEncodingThatWouldPointElsewhere) {
    const std::vector<uint8_t> strich = {139, 139, 21, 149, 149, 5, 14};
    auto font = CffSchrift(strich);
    auto teil = TrueTypeFont::Parse(CffSubsetter::Subset(*font, std::array{1}));
    auto tabelle = teil->Tabelle("CFF ");
    // Skips the header of 4 bytes. The first Read moves ort past the Name INDEX, so the second
    // finds the Top DICT.
    size_t ort = 4;
    Fonts::CffIndex::Read(tabelle, ort);
    auto topDict = Fonts::CffDict::Parse(*Fonts::CffIndex::Read(tabelle, ort)[0]);
    EXPECT_FALSE(topDict.Has(Fonts::CffDict::Encoding));
    EXPECT_TRUE(topDict.Has(Fonts::CffDict::Private));
}

TEST(TrueTypeSubsetter, WhatCannotBeCutStaysWhole) {
    // Each subroutine calls the next one five times.
    std::vector<std::vector<uint8_t>> subrs;
    // A single byte b pushes b - 139, and 29 adds 107 to that for so short a list. For i = 0 the
    // byte is 33, which pushes -106 and calls subroutine 1.
    for (uint8_t i = 0; i < 20; i++) {
        subrs.emplace_back();
        for (int mal = 0; mal < 5; mal++)
            subrs.back().insert(subrs.back().end(), {static_cast<uint8_t>(139 - 107 + i + 1), 29});
    }
    // Four operands before 14 make a glyph out of two others. The missing subroutine is number 0 +
    // 107 of an empty list.
    const struct {
        const char* Was;
        std::shared_ptr<const TrueTypeFont> Font;
    } faelle[] = {
        {"a glyph that names two others", CffSchrift({139, 139, 139, 139, 14})},
        {"endless work", CffSchrift({139 - 107, 29, 14}, subrs)},
        {"a subroutine that is missing", CffSchrift({139, 29, 14})},
        {"no glyphs at all", Testschrift().Font()},
    };
    for (auto& fall : faelle) {
        // Numbers outside the font, such as -1 and 99'999, have to be passed over without an
        // error.
        auto ergebnis = TrueTypeSubsetter::SubsetWithMap(*fall.Font, std::array{1, 2, -1, 99'999});
        EXPECT_EQ(ergebnis.Font, fall.Font->Bytes()) << fall.Was;
        EXPECT_EQ(ergebnis.Glyphs.Find(1), 1) << fall.Was;
    }
}

TEST(Type0FontBuilder, DescribesTheFont) {
    Testschrift schrift(3);
    // 2000 units to the em, and 3 full entries in hmtx. The widths 1, 3 and 1024 come to 0.5, 1.5
    // and 512 thousandths of an em, written as 0, 2 and 512.
    schrift.Setze("head", 18, 2000);
    schrift.Setze("hhea", 34, 3);
    schrift.Tabellen["hmtx"] = Testschrift::Worte({1, 0, 3, 0, 1024, 0});
    auto objekte = Type0FontBuilder::Build(*schrift.Font(), 3, false);
    EXPECT_EQ(Text(objekte[0].Object), "<</Type /Font/Subtype /Type0/BaseFont /TervanTTF/Encoding /Identity-H"
                                       "/DescendantFonts [4 0 R]/ToUnicode 7 0 R>>");
    // Halves go to the even number.
    EXPECT_EQ(Text(objekte[1].Object),
              "<</Type /Font/Subtype /CIDFontType2/BaseFont /TervanTTF/CIDSystemInfo <</Registry (Adobe)"
              "/Ordering (Identity)/Supplement 0>>/FontDescriptor 5 0 R/DW 0/W [0 [0 2 512]]"
              "/CIDToGIDMap /Identity>>");
    EXPECT_TRUE(Text(objekte[3].Object).starts_with("<</Length1 "));
}

TEST(Type0FontBuilder, TellsTheSmallestCharacterOrTheGivenText) {
    Testschrift schrift;
    // A and Alpha share the first glyph.
    schrift.Tabellen["cmap"] = Testschrift::Worte(
        {0, 1, 3,    10, 0,    12, 12, 0, 0,     64, 0,     0, 0, 4, 0,      0x41, 0,      0x41, 0,
         1, 0, 0x61, 0,  0x61, 0,  2,  0, 0x391, 0,  0x391, 0, 1, 1, 0xF600, 1,    0xF600, 0,    3});
    // By the cmap glyph 2 is "a", but the given text wins. Characters beyond 16 bits become
    // surrogate pairs, U+1F600 for instance D83D DE00.
    auto toUnicode = Type0FontBuilder::BuildToUnicode(*schrift.Font(), {}, {{2, u"ff\U0001F600"}});
    EXPECT_NE(toUnicode.find("\n3 beginbfchar\n<0001> <0041>\n<0002> <00660066D83DDE00>\n"
                             "<0003> <D83DDE00>\nendbfchar\n"),
              std::string::npos)
        << toUnicode;
}

} // namespace
} // namespace Tervan::Global::Pdf
