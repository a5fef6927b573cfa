/*
 * Checks coloured glyphs of all kinds: layers with palettes, graphs of paints, and pictures. Most
 * tests build small tables by hand as 16-bit words, put them into a Testschrift and compare what
 * the readers return, including damaged or missing parts. The graphs of paints come from a font
 * file instead; each layer becomes a line of text through Zeile and is compared with a file of
 * expected lines.
 */
#include "global/fonts/ColorFont.h"

#include "global/fonts/ColorBitmapFont.h"
#include "global/fonts/ColorFontV1.h"
#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>

namespace Tervan::Global::Fonts {

TEST(ColorFont, EbenenUndPaletten) {
    Testschrift schrift(20);
    // Glyph 5: layers 0 and 1; glyph 6: layers 2 and beyond the last one.
    schrift.Tabellen["COLR"] = Testschrift::Worte({0, 2, 0, 14, 0, 26, 3, 5, 0, 2, 6, 2, 9, //
                                                   10, 0, 11, 1, 12, 0xFFFF});
    // Layers without a palette table do not make a colour font, although RawLayers can read them.
    EXPECT_FALSE(ColorFont::IsColor(*schrift.Font()));
    auto ebenen = ColorFont::RawLayers(*schrift.Font());
    EXPECT_EQ(ebenen.size(), 2u);
    EXPECT_EQ(ebenen[5], (std::vector<ColorGlyphLayer>{{10, 0}, {11, 1}}));
    // The glyph asks for nine layers from number 2 on, but the table has three in all, so one is
    // left.
    EXPECT_EQ(ebenen[6], (std::vector<ColorGlyphLayer>{{12, 0xFFFF}}));

    // Two palettes of one colour each; the second lies behind the end of the data.
    schrift.Tabellen["CPAL"] = Testschrift::Worte({0, 1, 2, 1, 0, 16, 0, 900, 0x0080, 0xFF40});
    auto font = schrift.Font();
    EXPECT_TRUE(ColorFont::IsColor(*font));
    // The last two words hold blue 0, green 128, red 255 and alpha 64, in that order.
    PaletteColor farbe{1, 128 / 255.0, 0, 64 / 255.0};
    // The second palette starts at colour 900 and is dropped, while the first stays.
    EXPECT_EQ(ColorFont::Palettes(*font), (std::vector<std::vector<PaletteColor>>{{farbe}}));
    // There is no palette 7, so the first one is returned.
    EXPECT_EQ(ColorFont::ReadPalette(font->Bytes(), font->TableOffset("CPAL"), 7), std::vector{farbe});
}

/// One line for a layer: glyph, mode, map, kind of fill and what belongs to it.
static std::string Zeile(int glyphe, const ColorV1Layer& ebene) {
    auto& f = ebene.Fill;
    auto& t = ebene.Transform;
    std::vector<double> zahlen = {
        double(ebene.GlyphId), double(ebene.BlendMode), t.XX, t.YX, t.XY, t.YY, t.Dx, t.Dy, double(f.Kind)};
    // Each kind writes just the numbers that have a meaning for it, so leftovers in the other
    // fields cannot make a line differ.
    switch (f.Kind) {
    case ColorV1FillKind::Solid:
        zahlen.insert(zahlen.end(), {f.R, f.G, f.B, f.A});
        break;
    case ColorV1FillKind::LinearGradient:
        zahlen.insert(zahlen.end(), {f.X0, f.Y0, f.X1, f.Y1, f.X2, f.Y2});
        break;
    case ColorV1FillKind::RadialGradient:
        zahlen.insert(zahlen.end(), {f.X0, f.Y0, f.X1, f.Y1, f.R0, f.R1});
        break;
    case ColorV1FillKind::SweepGradient:
        zahlen.insert(zahlen.end(), {f.X0, f.Y0, f.X1, f.Y1});
        break;
    }
    if (f.Kind != ColorV1FillKind::Solid)
        zahlen.push_back(double(f.Extend));
    for (auto& s : f.Stops)
        zahlen.insert(zahlen.end(), {s.Offset, s.R, s.G, s.B, s.A});
    std::string zeile = std::to_string(glyphe);
    for (double zahl : zahlen) {
        char text[32];
        // Rounding first and adding 0.0 turns a negative zero into a plain one: -0.0004 prints as
        // 0.000 and not as -0.000.
        std::snprintf(text, sizeof text, " %.3f", std::round(zahl * 1000) / 1000 + 0.0);
        zeile += text;
    }
    return zeile;
}

// The font has a glyph for every kind of paint, plain and variable. The lines beside it
// were made with fontTools for the coordinate 0.5.
TEST(ColorFont, AlleFarbgraphen) {
    auto font = TrueTypeFont::Parse(LiesDatei(std::string(Testdaten) + "farbig.ttf"));
    ASSERT_TRUE(ColorFontV1::IsColorV1(*font));
    std::vector<std::string> zeilen;
    const double koordinaten[] = {0.5};
    // Glyphs without paints return no layers and so leave no line; the glyph number at the start
    // of a line shows where one is missing.
    for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe++)
        for (auto& ebene : ColorFontV1::Layers(*font, glyphe, 0, koordinaten))
            zeilen.push_back(Zeile(glyphe, ebene));
    std::ifstream erwartet(std::string(Testdaten) + "farbig.txt");
    size_t i = 0;
    // Missing lines are compared as empty text and reported one by one.
    for (std::string zeile; std::getline(erwartet, zeile); i++)
        EXPECT_EQ(i < zeilen.size() ? zeilen[i] : "", zeile);
    // Finds surplus layers, and also an expectation file that could not be opened, since then no
    // line is counted.
    EXPECT_EQ(i, zeilen.size());
}

TEST(ColorFont, BilderInDerNaechstenGroesse) {
    Testschrift schrift(4);
    // A glyph record: origin, type, data.
    auto satz = [](const char* art, std::vector<uint8_t> daten) {
        auto bytes = Testschrift::Worte({3, -4});
        bytes.insert(bytes.end(), art, art + 4);
        bytes.insert(bytes.end(), daten.begin(), daten.end());
        return bytes;
    };
    // Only the signature and the start of the header chunk, up to width 8 and height 9; there are
    // no pixels.
    std::vector<uint8_t> png = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n', 0, 0, 0, 13,
                                'I',  'H', 'D', 'R', 0,    0,    0,    8,    0, 0, 0, 9};
    auto ohneBreite = png;
    // Byte 19 is the lowest byte of the width, so this picture is 0 wide.
    ohneBreite[19] = 0;
    auto strike = [&](int ppem, const std::vector<std::vector<uint8_t>>& saetze) {
        auto bytes = Testschrift::Worte({ppem, 72});
        // The header of 4 bytes is followed by five offsets for four glyphs, so the first record
        // starts at 24.
        uint32_t ort = 4 + 4 * 5;
        BigEndian::Haenge<uint32_t>(bytes, ort);
        // Each further offset is the end of a record and the start of the next. An empty record
        // repeats the offset, which means no picture.
        for (auto& s : saetze)
            BigEndian::Haenge<uint32_t>(bytes, ort += static_cast<uint32_t>(s.size()));
        for (auto& s : saetze)
            bytes.insert(bytes.end(), s.begin(), s.end());
        return bytes;
    };
    // At 20: a picture, a reference to it, a loop. At 109: a picture for the last glyph only.
    auto klein =
        strike(20, {satz("png ", png), satz("dupe", {0, 0}), satz("dupe", {0, 2}), satz("png ", ohneBreite)});
    auto gross = strike(109, {{}, {}, {}, satz("png ", png)});
    auto& sbix = schrift.Tabellen["sbix"];
    // Two strikes: the header with its two offsets takes 16 bytes, so the small strike starts
    // there and the large one right behind it.
    sbix = Testschrift::Worte({1, 1, 0, 2, 0, 16, 0, 16 + int(klein.size())});
    sbix.insert(sbix.end(), klein.begin(), klein.end());
    sbix.insert(sbix.end(), gross.begin(), gross.end());

    auto font = schrift.Font();
    EXPECT_EQ(ColorBitmapFont::StrikePpems(*font), (std::vector{20, 109}));
    auto groesse = [&](int glyphe, double ppem) {
        auto bild = ColorBitmapFont::TryGetGlyphBitmap(*font, glyphe, ppem);
        return bild ? bild->Ppem : 0;
    };
    // The large strike has no picture for glyph 0, so the small one serves at any size asked for.
    EXPECT_EQ(groesse(0, 64), 20);
    EXPECT_EQ(groesse(1, 200), 20);
    // The record refers to its own glyph; the search has to end without a picture.
    EXPECT_EQ(groesse(2, 20), 0);
    // The picture at 20 has no width and is passed over for the one at 109.
    EXPECT_EQ(groesse(3, 20), 109);
    // Glyph 4 lies behind the last glyph.
    EXPECT_EQ(groesse(4, 20), 0);
    // Glyph 1 is a mere reference, so it must deliver the bytes of glyph 0.
    auto bild = ColorBitmapFont::TryGetGlyphBitmap(*font, 1, 20);
    EXPECT_EQ(std::vector(bild->Png.begin(), bild->Png.end()), png);
    // The size comes from the header of the picture, the offsets from the origin in the record.
    EXPECT_EQ((std::array{bild->Width, bild->Height, bild->OffsetX, bild->OffsetY}),
              (std::array{8, 9, 3, -4}));
}

TEST(ColorFont, BilderMitIndex) {
    // Index format, picture format, what follows the index header, and the picture itself.
    std::vector<uint8_t> kleinesMass = {9, 8, 3, 7, 12}, grossesMass = {9, 8, 3, 7, 12, 0, 0, 0};
    // A length of 4 bytes, here 2, and then the data.
    std::vector<uint8_t> bild = {0, 0, 0, 2, 'P', 'N'};
    auto mit = [](std::vector<uint8_t> vorne, const std::vector<uint8_t>& hinten) {
        vorne.insert(vorne.end(), hinten.begin(), hinten.end());
        return vorne;
    };
    // An advance of -1 stands for no picture. The fourth case has measures neither in the index
    // nor at the picture; in the fifth all offsets are equal, so the picture is empty. The offset
    // 11 in the first case is 5 bytes of measures and 6 of picture.
    struct {
        int Index, Format;
        std::vector<uint8_t> Rest, Bild;
        int Advance;
    } faelle[] = {
        {1, 17, Testschrift::Worte({0, 0, 0, 0, 0, 11}), mit(kleinesMass, bild), 12},
        {3, 18, Testschrift::Worte({0, 0, 14}), mit(grossesMass, bild), 12},
        {2, 19, mit(Testschrift::Worte({0, 6}), grossesMass), bild, 0},
        {1, 19, Testschrift::Worte({0, 0, 0, 0, 0, 6}), bild, -1},
        {1, 17, Testschrift::Worte({0, 0, 0, 0, 0, 0}), mit(kleinesMass, bild), -1},
    };
    for (auto& fall : faelle) {
        SCOPED_TRACE(std::to_string(fall.Index) + " " + std::to_string(fall.Format));
        // One size with one subtable for the glyphs 1 and 2; the second has the picture.
        auto cblc = Testschrift::Worte({3, 0, 0, 1, 0, 56, 0, 0, 0, 1});
        // Fills the size record with zeros up to its glyph range. Range and sizes add 8 bytes, so
        // the subtables start at 56, as the header says.
        cblc.resize(8 + 40);
        cblc = mit(cblc, mit(Testschrift::Worte({1, 2}), {30, 31, 0, 0}));
        cblc = mit(cblc, mit(Testschrift::Worte({1, 2, 0, 8, fall.Index, fall.Format, 0, 4}), fall.Rest));
        Testschrift schrift(4);
        schrift.Tabellen["CBLC"] = cblc;
        // The picture stands behind the place where format 2 keeps that of the first glyph.
        std::vector<uint8_t> cbdt(fall.Index == 2 ? 4 + 6 : 4);
        schrift.Tabellen["CBDT"] = mit(cbdt, fall.Bild);
        auto glyphe = ColorBitmapFont::TryGetGlyphBitmap(*schrift.Font(), 2, 64);
        ASSERT_EQ(glyphe.has_value(), fall.Advance >= 0);
        if (!glyphe)
            continue;
        // The length in front of the data must not be part of the picture.
        EXPECT_EQ(std::vector(glyphe->Png.begin(), glyphe->Png.end()), (std::vector<uint8_t>{'P', 'N'}));
        // The sizes 30 across and 31 down are averaged.
        EXPECT_EQ(glyphe->Ppem, 30.5);
        // The vertical offset is that of the lower edge: 7 from the baseline to the top less a
        // height of 9 gives -2.
        EXPECT_EQ(
            (std::array{glyphe->Width, glyphe->Height, glyphe->OffsetX, glyphe->OffsetY, glyphe->Advance}),
            (std::array{8, 9, 3, -2, fall.Advance}));
    }
}

} // namespace Tervan::Global::Fonts
