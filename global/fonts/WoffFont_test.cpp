/*
 * Checks that a font reads the same whether plain, as WOFF or as WOFF2, and that damaged or
 * shortened files are refused. Everything goes through TrueTypeFont::Parse, which has to recognise
 * the packing by itself. The damage is done by overwriting single bytes of good files, so the
 * offsets depend on the header layouts and on the test fonts.
 */
#include "global/fonts/WoffFont.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

// The same font in three forms. Its glyphs take steps of every size, so that each
// way in which WOFF2 stores a point occurs; `hmtx` comes without side bearings.
TEST(WoffFont, GleicheSchriftInJederVerpackung) {
    std::string ordner = Testdaten;
    auto offen = TrueTypeFont::Parse(LiesDatei(ordner + "klein.ttf"));
    auto umrisse = GlyphBoundsReader::Create(offen);
    for (auto* datei : {"klein.woff", "klein.woff2"}) {
        SCOPED_TRACE(datei);
        auto font = TrueTypeFont::Parse(LiesDatei(ordner + datei));
        auto leser = GlyphBoundsReader::Create(font);
        // Stops the test on a mismatch, since the loop asks both fonts for the same glyphs.
        ASSERT_EQ(font->GlyphCount(), offen->GlyphCount());
        for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe++) {
            EXPECT_EQ(UmrissText(leser, glyphe), UmrissText(umrisse, glyphe));
            EXPECT_EQ(leser.TryGetBounds(glyphe), umrisse.TryGetBounds(glyphe));
            EXPECT_EQ(font->AdvanceWidth(glyphe), offen->AdvanceWidth(glyphe));
            // For the WOFF2 file this number has to be regained from the outlines.
            EXPECT_EQ(font->LeftSideBearing(glyphe), offen->LeftSideBearing(glyphe));
        }
        EXPECT_EQ(font->GidForCodepoint('B'), 3);
    }
}

// The message of the InvalidDataException, or an empty text if the file was read. Other exceptions
// pass through and fail the test.
static std::u16string Fehler(std::span<const uint8_t> datei) {
    try {
        TrueTypeFont::Parse(Bytes({datei.begin(), datei.end()}));
    } catch (const InvalidDataException& fehler) {
        return fehler.Nachricht();
    }
    return u"";
}

TEST(WoffFont, BeschaedigteDateien) {
    auto geaendert = [](const char* name, std::initializer_list<std::pair<size_t, uint8_t>> aenderungen) {
        Bytes datei = LiesDatei(std::string(Testdaten) + name);
        std::vector<uint8_t> bytes(datei.begin(), datei.end());
        for (auto [ort, wert] : aenderungen)
            bytes.at(ort) = wert;
        return Fehler(bytes);
    };
    EXPECT_EQ(Fehler(std::vector<uint8_t>{'w', 'O', 'F', 'F', 0}), u"Keine WOFF-1.0-Datei (Signatur fehlt).");
    // 0x1388 is 5000, above the limit of 4096 tables.
    EXPECT_EQ(geaendert("klein.woff", {{12, 0x13}, {13, 0x88}}), u"WOFF: ungueltige Tabellenzahl 5000.");
    EXPECT_EQ(geaendert("klein.woff", {{12, 1}}), u"WOFF: Tabellenverzeichnis abgeschnitten.");
    EXPECT_EQ(geaendert("klein.woff", {{44 + 8, 1}}), u"WOFF: ungueltiger Tabelleneintrag.");
    // Claims at least 0x07FF0000 bytes, just below the limit of 0x8000000, so that the sum passes
    // and the error comes from unpacking. With 8 as the top byte, as in the next case, the sum
    // itself is too large.
    EXPECT_EQ(geaendert("klein.woff", {{44 + 12, 7}, {44 + 13, 0xFF}}),
              u"WOFF: dekomprimierte Tabelle hat die falsche Laenge.");
    EXPECT_EQ(geaendert("klein.woff", {{44 + 12, 8}}), u"WOFF: entpackte sfnt-Datei zu gross.");

    EXPECT_EQ(Fehler(std::vector<uint8_t>{'w', 'O', 'F', '2', 0}), u"Keine WOFF-2.0-Datei (Signatur fehlt).");
    EXPECT_EQ(geaendert("klein.woff2", {{49, 0x80}}), u"WOFF2: UIntBase128 mit fuehrender Null.");
    // These five bytes spell 0xFFFFFFFF in groups of seven bits: well formed, but too large a
    // length.
    EXPECT_EQ(geaendert("klein.woff2", {{49, 0x8F}, {50, 0xFF}, {51, 0xFF}, {52, 0xFF}, {53, 0x7F}}),
              u"WOFF2: UIntBase128 zu gross.");
    EXPECT_EQ(geaendert("klein.woff2", {{20, 1}}), u"WOFF2: fehlerhafter Aufbau.");
    EXPECT_EQ(geaendert("klein.woff2", {{49, 0xFF}, {50, 0x7F}}), u"WOFF2: Tabellendaten abgeschnitten.");
}

TEST(WoffFont, AbgeschnittenWirdAbgelehnt) {
    for (auto* name : {"klein.woff", "klein.woff2"}) {
        Bytes datei = LiesDatei(std::string(Testdaten) + name);
        // Begins with the signature intact and ends with five bytes missing; a smaller cut might
        // remove little but padding.
        for (size_t laenge = 4; laenge + 4 < datei.size(); laenge++)
            EXPECT_NE(Fehler(datei.Teil(0, laenge)), u"") << name << " " << laenge;
    }
}

} // namespace Tervan::Global::Fonts
