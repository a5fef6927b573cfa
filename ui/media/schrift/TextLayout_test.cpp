/*
 * Checks carets, hits and selections of finished layouts, first on small texts with known indexes
 * and then on thousands of random ones. The random test has no expected values; it checks rules
 * that hold for any text, such as that a caret's place leads back to itself. All layouts come from
 * the TextFormatierer without a library, so one face draws everything. The last test follows a
 * layout into the commands that the TextZeichner records.
 */
#include "ui/media/schrift/TextLayout.h"

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"

#include <random>

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

constexpr double Unbegrenzt = std::numeric_limits<double>::infinity();

/// Has Latin, Greek, Hebrew and Arabic letters and some ligatures.
const Ref<Schrift> Bunte =
    Schrift::Laden(LiesDatei(u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 10'000'000));

Ref<TextLayout> Setze(std::u16string_view text, double breite = Unbegrenzt,
                      TextAusrichtung ausrichtung = TextAusrichtung::Anfang) {
    return TextFormatierer{}.Formatiere(text, Bunte, 20, breite, ausrichtung);
}

// Starts with an empty list each time, so that the results of two calls can be compared directly.
std::vector<Rect> Auswahl(const TextLayout& layout, int von, int bis) {
    std::vector<Rect> flaechen;
    layout.Auswahl(von, bis, flaechen);
    return flaechen;
}

TEST(TextLayout, CaretsStehenVorGraphemen) {
    // The indexes are f 0, i 1, ü 2, the emoji 3 and 4, x 5 and the break 6. Index 7 is the end
    // and stands on the empty second line.
    auto layout = Setze(u"fiü\U0001F600x\n");
    auto x = [&](int index) { return layout->Caret(index).X; };
    EXPECT_NEAR(x(1), x(2) / 2, 1e-9); // in the middle of the ligature
    EXPECT_LT(x(2), x(3));
    EXPECT_EQ(x(4), x(3)); // within a surrogate pair
    // An end inside the pair moves to its start, so both selections cover the emoji and the x.
    EXPECT_EQ(Auswahl(*layout, 4, 6), Auswahl(*layout, 3, 6));
    EXPECT_EQ(layout->Caret(99), layout->Caret(7));
    EXPECT_EQ(layout->Caret(7).Y, layout->Zeilen()[1].Oberkante);
    EXPECT_EQ(x(7), 0);

    layout = Setze(u"ae\u0301\u0323x");
    EXPECT_EQ(layout->Caret(3), layout->Caret(1));
    // One unit to the left of the x, the nearest caret is still the one at 4. The marks at 2 and 3
    // belong to the "e" and offer no place of their own.
    EXPECT_EQ(layout->IndexBei({layout->Caret(4).X - 1, 0}), 4);
}

TEST(TextLayout, RechtsNachLinksImSatz) {
    auto layout = Setze(u"ab שלום cd");
    auto x = [&](int index) { return layout->Caret(index).X; };
    // The caret in front of the Hebrew word stands at its right end.
    EXPECT_GT(x(3), x(4));
    EXPECT_GT(x(4), x(5));
    // Index 7 is the space behind the word. It runs from left to right again, so its caret stands
    // at the word's right end, where that of index 3 is too.
    EXPECT_GT(x(7), x(3) - 1e-9);
    auto wort = Auswahl(*layout, 3, 7);
    ASSERT_EQ(wort.size(), 1u);
    EXPECT_NEAR(wort[0].Right(), x(3), 1e-9);
    // Covers "b", the space and the first two Hebrew letters. Those stand at the right end of the
    // word, and the two letters not selected leave a gap.
    EXPECT_EQ(Auswahl(*layout, 1, 5).size(), 2u); // in two pieces

    // U+202E turns even Latin letters around, so their carets go left.
    layout = Setze(u"\u202Eabc");
    EXPECT_GT(x(1), x(2));
    EXPECT_GT(x(2), x(3));
}

TEST(TextLayout, TrefferAmZeilenende) {
    auto layout = Setze(u"aaa bbb\nccc", 50);
    ASSERT_EQ(layout->Zeilen().size(), 3u);
    auto bei = [&](double x, int zeile) {
        // Adds 1 to get inside the line, since its upper edge is also where the line above ends.
        return layout->IndexBei({x, layout->Zeilen()[size_t(zeile)].Oberkante + 1});
    };
    EXPECT_EQ(bei(-Unbegrenzt, 0), 0);
    EXPECT_EQ(bei(Unbegrenzt, 0), 3); // what follows the space belongs to the next line
    // The line "bbb" holds 4 to 7, and its last caret stands in front of the break at 7. The last
    // line has no break and ends at 11, the length of the text.
    EXPECT_EQ(bei(Unbegrenzt, 1), 7);
    EXPECT_EQ(bei(Unbegrenzt, 2), 11);
    EXPECT_EQ(layout->IndexBei({0, 1e9}), 8);
}

// Nothing in this list turns the direction around, which the check for rising carets depends on.
// Besides letters it has a lone half of a surrogate pair, marks without a letter, and characters
// that can't be seen.
constexpr std::u16string_view VonLinks[] = {
    u"a",      u"fi",     u"W",      u" ",      u"  ",
    u"-",      u"12",     u"\u0301", u"\r\n",   u"\n",
    u"\u200D", u"\u2066", u"\u2069", u"\u200E", u"\U0001F469\u200D\U0001F4BB",
    u"\xD83D", u"\u00E9"};
constexpr std::u16string_view VonRechts[] = {u"אב",     u"ג",      u"سلام",   u"لا",    u"\u05B8",
                                             u"\u200F", u"\u2067", u"\u202E", u"\u202C"};

/// Carets in text of one direction go one way, whatever marks, ligatures and invisible characters there are;
/// in mixed text they find themselves again; and a selection covers the line and nothing else.
TEST(TextLayout, CaretsInZufaelligenTexten) {
    // The seed is fixed, so each run of the test tries the same texts, and a failure can be
    // repeated.
    std::mt19937 zufall(1);
    for (int runde = 0; runde < 3000; runde++) {
        std::u16string text;
        // Even rounds use only the first list, odd ones both.
        bool gemischt = runde % 2;
        for (size_t anzahl = zufall() % 20; anzahl > 0; anzahl--)
            text += gemischt && zufall() % 2 ? VonRechts[zufall() % std::size(VonRechts)]
                                             : VonLinks[zufall() % std::size(VonLinks)];
        SCOPED_TRACE(NachUtf8(text));
        // Every third round has no limit; the others get a width from 0 to 199, where 0 forces a
        // break wherever one is possible.
        auto layout = Setze(text, runde % 3 ? double(zufall() % 200) : Unbegrenzt,
                            static_cast<TextAusrichtung>(zufall() % 6));
        int ort = 0;
        for (auto& zeile : layout->Zeilen()) {
            // Each line must start where the one before ended. With the check after the loop, this
            // shows that the lines hold the whole text without gaps or overlaps.
            ASSERT_EQ(zeile.Start, ort);
            ort += zeile.Laenge;
            double vorher = -Unbegrenzt, bedeckt = 0;
            for (int i = zeile.Start; i < ort; i++) {
                Rect caret = layout->Caret(i);
                Rect wieder = layout->Caret(layout->IndexBei({caret.X, caret.Y + 1}));
                // Compares places and not indexes, because several carets may stand at the same
                // place and IndexBei gives only one of them.
                ASSERT_NEAR(wieder.X, caret.X, 1e-6) << i;
                ASSERT_EQ(wieder.Y, zeile.Oberkante) << i;
                ASSERT_TRUE(gemischt || caret.X >= vorher - 1e-6) << i;
                vorher = caret.X;
                for (auto& flaeche : Auswahl(*layout, i, i + 1)) {
                    bedeckt += flaeche.Width;
                    const Point mitte{flaeche.X + flaeche.Width / 2, flaeche.Y + 1};
                    // ZeichenBei gives the start of a grapheme, so a hit on a mark is compared
                    // with that of its letter.
                    ASSERT_EQ(layout->ZeichenBei(mitte), layout->GraphemAnfang(i));
                }
            }
            double ganz = 0;
            for (auto& flaeche : Auswahl(*layout, zeile.Start, ort))
                ganz += flaeche.Width;
            // If characters overlapped, the sum of the single ones would be greater than what the
            // whole line covers.
            ASSERT_NEAR(bedeckt, ganz, 1e-4);
            // Not equal, since Breite leaves out the white space at the end and the selection has
            // it.
            ASSERT_GE(ganz, zeile.Breite - 1e-4);
        }
        ASSERT_EQ(ort, int(text.size()));
    }
}

TEST(TextZeichner, ZeichnetMitPinselJeAbschnitt) {
    const TextAbschnitt abschnitte[] = {{1, Bunte, 20, 5}, {1, Bunte, 20, 0}};
    auto layout = TextFormatierer{}.Formatiere(u"ab", abschnitte, Unbegrenzt, TextAusrichtung::Anfang);
    const Ref<Brush> pinsel[] = {Neu<SolidColorBrush>(Color{255}), Neu<SolidColorBrush>(Color{255, 1})};
    DrawingContext dc;
    // Mirrors everything, as in a window that runs from right to left. The text itself must still
    // come out readable.
    dc.PushTransform(Matrix::CreateScale(-1, 1));
    TextZeichner::DrawTextLayout(dc, pinsel, *layout, {100, 0});
    dc.Pop();
    auto liste = dc.Close();
    auto befehle = liste->Commands();
    ASSERT_EQ(befehle.size(), 6u); // two transforms around two runs
    // The second transform sends the left edge of the layout, at 100, to its right edge, which
    // turns the text back in its place.
    EXPECT_EQ(befehle[1].Transform.Transform({100, 0}), (Point{100 + layout->Breite(), 0}));
    // The first section has the Kennung 5, though there are only two brushes, and gets the second
    // one.
    EXPECT_EQ(befehle[2].Brush, pinsel[1]);
    EXPECT_EQ(befehle[3].Brush, pinsel[0]);
    EXPECT_EQ(befehle[3].GlyphRun->Origin(),
              (Point{layout->Caret(1).X + 100, layout->Zeilen()[0].Grundlinie}));
}

} // namespace
} // namespace Tervan::UI::Media
