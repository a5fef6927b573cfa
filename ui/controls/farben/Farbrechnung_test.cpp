/*
 * Checks the colour arithmetic, the names, the standard palette and the chequerboard, mostly at
 * their limits. Small cases stand in tables in the code, while a larger set with expected names in
 * four languages is read from a tab separated file, whose first 70 rows also have to match the
 * palette in its order.
 */
#include "ui/controls/farben/Farbrechnung.h"

#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/farben/Farbnamen.h"
#include "ui/controls/farben/Farbvorrat.h"

#include <fstream>
#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Media::Color;
using Media::HsvColor;
using enum ColorComponent;

TEST(Farbrechnung, SetztTeileUndBehaeltDenTon) {
    const Color orange{255, 255, 128, 0}, schwarz{128, 0, 0, 0};
    const HsvColor hsv = HsvColor::FromColor(orange);
    struct Fall {
        ColorComponent Teil;
        double Wert;
        Color Soll;
    };
    // Hue 400 is cut to 359, which leaves a trace of blue: 255 / 60 is about 4. No number and
    // infinity both count as 0, so the last case returns the orange unchanged, as its blue was 0
    // already.
    for (const Fall& f : {Fall{Hue, 400, {255, 255, 0, 4}},
                          {Hue, std::nan(""), {255, 255, 0, 0}},
                          {Saturation, 0, {255, 255, 255, 255}},
                          {Value, 50, {255, 128, 64, 0}},
                          {Alpha, 127.5, {128, 255, 128, 0}},
                          {Red, -5, {255, 0, 128, 0}},
                          {Blue, Unendlich, {255, 255, 128, 0}}})
        EXPECT_EQ(Farbrechnung::Setze(orange, hsv, f.Teil, f.Wert).Color, f.Soll) << int(f.Teil);

    // White has no hue in its bytes, yet the pair has to keep that of the orange.
    EXPECT_EQ(Farbrechnung::Setze(orange, hsv, Saturation, 0).Hsv.H, hsv.H);
    const auto schwarzes = Farbrechnung::Setze(schwarz, hsv, Red, 0).Hsv;
    EXPECT_EQ(schwarzes, (HsvColor{128 / 255.0, hsv.H, hsv.S, 0}));
    // The HSV value says opaque, the bytes say 128, and the bytes have to win.
    EXPECT_EQ(Farbrechnung::Setze(schwarz, {1, 359.6, 1, 1}, Value, 100).Hsv.A, 128 / 255.0);
}

// The buffer of 9 just fits the long form. One character less has to give 0 and not a shortened
// text.
TEST(Farbrechnung, SchreibtHexwerte) {
    char16_t text[9];
    EXPECT_EQ(std::u16string_view(text, Farbrechnung::Hex({1, 0xAB, 0, 255}, text, true)), u"#01AB00FF");
    EXPECT_EQ(std::u16string_view(text, Farbrechnung::Hex({1, 0xAB, 0, 255}, text, false)), u"#AB00FF");
    EXPECT_EQ(Farbrechnung::Hex({}, std::span(text, 8), true), 0);
}

/// Colours with hue, saturation, value and their names in four languages, counted by another program.
TEST(Farbnamen, NennenFarbenInVierSprachen) {
    std::ifstream datei(std::string(Testdaten) + "farben.tsv");
    int zeilen = 0;
    for (std::string zeile; std::getline(datei, zeile); zeilen++) {
        const std::u16string text = VonUtf8(zeile);
        // Column 0 holds the colour, 1 to 3 hue, saturation and value, and 4 to 7 the names in the
        // order of the languages below.
        const auto spalten = Teile(text, u'\t');
        const HsvColor hsv = HsvColor::FromColor(Color::TryParse(spalten[0]).value());
        const double soll[] = {hsv.H, hsv.S, hsv.V};
        for (int i = 0; i < 3; i++)
            EXPECT_NEAR(soll[i], *LiesZahl(spalten[1 + i], Kultur::Invariant()), 1e-4) << zeile;
        for (int i = 0; const char16_t* sprache : {u"de", u"en", u"fr", u"it"})
            EXPECT_EQ(Farbnamen::Name(hsv, sprache), spalten[4 + i++]) << zeile;
        const Color farbe = Color::TryParse(spalten[0]).value();
        if (zeilen < 70) { // halves of a byte may go either way
            const Color unsere = Farbpalette::Standard()[zeilen];
            EXPECT_LE(abs(unsere.R - farbe.R) + abs(unsere.G - farbe.G) + abs(unsere.B - farbe.B), 1)
                << zeile;
        }
    }
    // Without this count a file that cannot be opened would pass, since the loop would not run
    // even once.
    EXPECT_EQ(zeilen, 136);
}

// Values on and right beside the limits: 345 is red already, 344.9 still pink, and 350 wraps round
// to red. "EN" expects a German name because codes are compared with their case.
TEST(Farbnamen, HabenGrenzen) {
    struct Fall {
        HsvColor Farbe;
        const char16_t* Sprache;
        const char16_t* Soll;
    };
    for (const Fall& f : {Fall{{1, 350, 1, 1}, u"de", u"Rot"},
                          {{1, 345, 1, 1}, u"en", u"Red"},
                          {{1, 344.9, 1, 1}, u"en", u"Pink"},
                          {{1, 15, 1, 1}, u"it", u"Arancione"},
                          {{1, 80, 0.5, 0.3}, u"de-CH", u"Dunkelgelbgrün"},
                          {{1, 0, 0.15, 0.12}, u"EN", u"Dunkelrot"},
                          {{1, 0, 0, 0.119}, u"de", u"Schwarz"},
                          {{1, 0, 0.1, 0.92}, u"en", u"Light grey"}})
        EXPECT_EQ(Farbnamen::Name(f.Farbe, f.Sprache), f.Soll);
    EXPECT_EQ(Farbpalette::Beschreibung({128, 0, 0, 0}), u"Schwarz, #80000000");
    EXPECT_EQ(Farbpalette::Beschreibung({255, 255, 0, 0}), u"Rot, #FF0000");
}

TEST(Farbvorrat, BegrenztDasSchachbrett) {
    // Fields of 1 would need 50 million filled squares here. Expected are 500,000 with four
    // corners each, so 2,000,000 points.
    EXPECT_EQ(Farbvorrat::Schachbrett({0, 0, 10'000, 10'000}, 1)->Punkte().size(), 2000 * 500 / 2 * 4);
    EXPECT_TRUE(Farbvorrat::Schachbrett({0, 0, 10, 10}, 0.5)->Grenzen().IsEmpty());
    // The board begins at x = 2, so its columns run from 2 to 6 and from 6 to 10. Filled are the
    // upper left and the lower right square, the other two stay empty.
    const auto brett = Farbvorrat::Schachbrett({2, 0, 8, 8}, 4);
    EXPECT_TRUE(brett->Contains({3, 1}) && brett->Contains({7, 5}));
    EXPECT_FALSE(brett->Contains({7, 1}) || brett->Contains({3, 5}));
}

} // namespace
} // namespace Tervan::UI::Controls
