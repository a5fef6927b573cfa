/*
 * Tests faces from loading to drawing: collections and their errors, which characters count as
 * shown, instances of variable fonts, and glyphs in colours. Small fonts are put together in
 * memory by Testschrift, where a test can replace single tables; others come from the test data or
 * from fonts installed under /usr/share/fonts, which must be there.
 */
#include "ui/media/schrift/Schrift.h"

#include "basis/dateien/Pfad.h"
#include "basis/proben/Testfehler.h"
#include "global/fonts/Testschrift.h"
#include "ui/media/schrift/Schriftvariationen.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

using Global::Fonts::SfntWriter;
using Global::Fonts::Testschrift;

/// One of the fonts that the tests of font files have.
Ref<Schrift> Lade(std::u16string_view datei) {
    auto pfad = Pfad::Verbinde(VonUtf8(Testdaten) + u"../../../../global/fonts/testdaten", datei);
    return Schrift::Laden(LiesDatei(Pfad::Voll(pfad), 10'000));
}

TEST(Schrift, LaedtAusSammlungen) {
    // Ten words make a header of 20 bytes. Both faces are given the offset 20, where the single
    // font is appended, so either number loads the same one.
    std::vector<uint8_t> sammlung = Testschrift::Worte({0x7474, 0x6366, 1, 0, 0, 2, 0, 20, 0, 20});
    Bytes einzeln = Testschrift(7).Datei();
    sammlung.insert(sammlung.end(), einzeln.begin(), einzeln.end());
    // The directory starts at 20, and its entries 12 bytes later at 32. Each entry has its offset
    // at byte 8.
    for (size_t satz = 32; satz < 32 + 16 * 3; satz += 16) // tables count from the start of the file
        BigEndian::Speichere<uint32_t>(&sammlung[satz + 8], BigEndian::U32(sammlung, satz + 8) + 20);
    EXPECT_EQ(Schrift::AnzahlInSammlung(sammlung), 2);
    EXPECT_EQ(Schrift::Laden(Bytes(sammlung), 1)->Font().GlyphCount(), 7);

    auto fehler = [&](size_t laenge, int nummer) {
        return Fehlertext([&] { Schrift::Laden(Bytes(sammlung).Teil(0, laenge), nummer); });
    };
    // Each length gets one test further: 11 is short of the 12 bytes of the header, 40 cuts off
    // the entries, which end at 32 + 3 * 16 = 80, and 100 holds them but not all tables.
    EXPECT_EQ(fehler(11, 0), "InvalidDataException: Der Kopf der Schriftsammlung ist abgeschnitten.");
    EXPECT_EQ(fehler(40, 0), "InvalidDataException: Das Tabellenverzeichnis ist abgeschnitten.");
    EXPECT_EQ(fehler(100, 0), "InvalidDataException: Eine Tabelle liegt ausserhalb der Datei.");
    // The number is tested before the directory, so the cut at 100 doesn't matter here.
    EXPECT_EQ(fehler(100, 2), "InvalidDataException: Die Sammlung enthält keine Schrift Nummer 2.");
    // The count is in bytes 8 to 11, so it becomes 0x0102. It is refused for its size before the
    // missing offsets are noticed.
    sammlung[10] = 1; // 258 faces
    EXPECT_EQ(fehler(100, 0),
              "InvalidDataException: Die Schriftsammlung nennt eine ungültige Zahl von Schriften.");
    EXPECT_EQ(Fehlertext([&] { Schrift::Laden(einzeln, 1); }),
              "InvalidDataException: Die Datei ist keine Sammlung; Schrift Nummer 1 gibt es nicht.");
}

TEST(Schrift, KenntIhreZeichen) {
    auto schrift = Schrift::Laden(LiesDatei(u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 10'000'000));
    EXPECT_TRUE(schrift->KannZeichnen(U' '));
    EXPECT_TRUE(schrift->KannZeichnen(U'ß'));
    EXPECT_FALSE(schrift->KannZeichnen(U'漢'));
    // The space is shown by its category alone, without an outline.
    EXPECT_EQ(schrift->TryGetGlyphOutline(schrift->Font().GidForCodepoint(U' ')), nullptr);
    // The count is one past the last glyph and must give null without a look into the table.
    EXPECT_EQ(schrift->TryGetGlyphOutline(schrift->Font().GlyphCount()), nullptr);
    // Even a font without any outline shows where a character is missing.
    EXPECT_EQ(Schrift::Laden(Testschrift().Datei())->TryGetGlyphOutline(0)->Grenzen(),
              (Rect{50, 0, 400, 700}));

    Testschrift leere; // whose A has no contours
    leere.Tabellen["glyf"] = Testschrift::Worte({0, 0, 0, 0, 0, 0});
    leere.Tabellen["loca"] = Testschrift::Worte({0, 0, 6, 6, 6});
    leere.Tabellen["cmap"] = Testschrift::Worte(
        {0, 1, 3, 1, 0, 12, 4, 32, 0, 4, 4, 1, 0, 0x41, 0xFFFF, 0, 0x41, 0xFFFF, 1 - 0x41, 1, 0, 0});
    // A does have a glyph, so it is the lack of ink that decides.
    EXPECT_FALSE(Schrift::Laden(leere.Datei())->KannZeichnen(U'A'));
}

TEST(Schrift, InstanzenVariablerSchriften) {
    auto schrift = Lade(u"variabel.ttf"); // "wght" 100 to 900, "slnt" 0 to 10
    // The weight is held at the axis's 900, and "opsz" is dropped because the font has no such
    // axis.
    auto fette = schrift->Instanz({{"wght", 1e9}, {"opsz", 3}});
    EXPECT_EQ(fette->Merkmale().Gewicht, 900);
    EXPECT_EQ(schrift->Instanz({{"wght", 900}}), fette);
    // 400 is the default and NaN is ignored, so nothing differs and the face returns itself.
    EXPECT_EQ(schrift->Instanz({{"wght", 400}, {"slnt", NAN}}), schrift);

    // An instance can be varied on, even after the face that it came from is gone.
    schrift = nullptr;
    // Must start from the font that the instance has kept, and add its weight of 900 to the new
    // slant.
    auto andere = fette->Instanz({{"slnt", 5}});
    EXPECT_EQ(andere->Merkmale().Gewicht, 900);
    EXPECT_EQ(fette->Instanz({{"wght", 400}})->Merkmale().Gewicht, 400);

    // Expected are only the entries with a tag of four letters and a finite number. The later
    // "wght" without a value leaves the 700 alone.
    EXPECT_EQ(
        Schriftvariationen::Lies(u"'wght' 700, \"wdth\" 80,slnt\t-10, wght, 'ital 1, opsz NaN, zulang 3"),
        (Achswerte{{"wght", 700}, {"wdth", 80}, {"slnt", -10}}));
}

TEST(Schrift, FarbenAusEbenen) {
    Testschrift probe(6);
    // Glyph 5 has three layers of glyph 0, which always has an outline.
    probe.Tabellen["COLR"] = Testschrift::Worte({0, 1, 0, 14, 0, 20, 3, 5, 0, 3, 0, 0, 0, 0xFFFF, 1, 0});
    probe.Tabellen["CPAL"] = Testschrift::Worte({0, 1, 1, 1, 0, 14, 0, 0x0080, 0xFF40});
    auto schrift = Schrift::Laden(probe.Datei());
    EXPECT_EQ(schrift->TryGetFarbebenen(4), nullptr);
    auto* ebenen = schrift->TryGetFarbebenen(5);
    ASSERT_TRUE(ebenen && ebenen->size() == 2); // glyph 1 draws nothing
    // The last four bytes of the palette, 00 80 FF 40, are expected in reverse order.
    EXPECT_EQ(Als<SolidColorBrush>((*ebenen)[0].Pinsel)->Color(), (Color{0x40, 0xFF, 0x80, 0}));
    // Palette entry 0xFFFF means the colour of the text, so this layer has no brush of its own.
    EXPECT_EQ((*ebenen)[1].Pinsel, nullptr);

    schrift = Lade(u"farbig.ttf");
    int verlaeufe = 0;
    for (int glyphe = 0; glyphe < schrift->Font().GlyphCount(); glyphe++)
        if (auto* malebenen = schrift->TryGetFarbebenen(glyphe))
            for (auto& ebene : *malebenen)
                verlaeufe += Als<GradientBrush>(ebene.Pinsel) != nullptr;
    EXPECT_GT(verlaeufe, 0);
}

TEST(Schrift, FarbenAusBildern) {
    auto emoji = Schrift::Laden(LiesDatei(u"/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf", 20'000'000));
    int glyphe = emoji->Font().GidForCodepoint(U'\U0001F600');
    auto* bild = emoji->TryGetFarbbild(glyphe, 14);
    ASSERT_NE(bild, nullptr);
    EXPECT_EQ(emoji->TryGetFarbbild(glyphe, 500), bild); // there is only one size
    // About as large as the em square, and mostly above the baseline.
    EXPECT_NEAR(bild->Lage.Height / emoji->UnitsPerEm(), 1.1, 0.2);
    // The middle of the picture lies above the baseline, with y pointing up.
    EXPECT_GT(bild->Lage.Y + bild->Lage.Height / 2, 0);
    EXPECT_EQ(bild->Bild->PixelWidth(), 136);
    EXPECT_EQ(emoji->TryGetFarbbild(0, 14), nullptr);
}

} // namespace
} // namespace Tervan::UI::Media
