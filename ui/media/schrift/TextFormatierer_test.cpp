/*
 * Checks where the TextFormatierer breaks, aligns and stacks lines, which face it picks for each
 * piece of text, and which arguments it refuses. Most tests about places use a fixed-width face at
 * a size that makes each character 10 wide, so the expected numbers can be worked out by counting
 * characters. Helpers turn a layout into a short string or a list of numbers that is compared as a
 * whole. The tests of face selection and threads fill libraries of their own from font files, so
 * they depend on those files being installed.
 */
#include "ui/media/schrift/TextFormatierer.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Testfehler.h"
#include "ui/media/schrift/Schriftbibliothek.h"

#include <cmath>
#include <thread>

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

using enum TextAusrichtung;

constexpr double Unbegrenzt = std::numeric_limits<double>::infinity();

/// At this size each of its characters is 10 wide.
const Ref<Schrift> Feste =
    Schrift::Laden(LiesDatei(u"/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf", 10'000'000));
// About 16.61. Widths in the tests below are multiples of 10 because of it: "eins zwei" is 90,
// with its space 100.
constexpr double Groesse = 2048 * 10 / 1233.0;

/// Where each line begins and what it holds: "0 Guten ¶ 50 Tag". A line break shows as "↵".
std::string Zeilen(std::u16string_view text, const TextLayout& layout) {
    // White space at the end of a line stays in the result, while the break is cut off and shown
    // by one sign, whether it was \n, \r or \r\n. So "0 eins zwei  ¶ 0 drei" has two spaces in
    // front of the ¶: one from the text, one from the separator. Rounding X hides tiny errors of
    // floating point.
    std::string zeilen;
    for (auto& zeile : layout.Zeilen()) {
        auto inhalt = text.substr(size_t(zeile.Start), size_t(zeile.Laenge - zeile.Umbruch));
        zeilen += (zeilen.empty() ? "" : " ¶ ") + std::to_string(std::lround(zeile.X)) + " " +
                  NachUtf8(inhalt) + (zeile.Umbruch ? "↵" : "");
    }
    return zeilen;
}
// Works without a library, so no other face with other widths can step in for characters that
// Feste lacks.
std::string Zeilen(std::u16string_view text, double breite, TextAusrichtung ausrichtung = Anfang) {
    return Zeilen(text, *TextFormatierer{}.Formatiere(text, Feste, Groesse, breite, ausrichtung));
}

// Some cases worked out: "eins zwei drei" at 100 breaks before "drei", which would end at 140. A
// word wider than the line is cut between graphemes, and even at width 0 each line takes one, so
// the text always moves on. In the Japanese case 字 would still fit in 20, but 、 may not begin a
// line and takes 字 along. Empty text has one line, and a break at the very end opens another,
// empty one.
TEST(TextFormatierer, BrichtZeilenUm) {
    struct {
        std::u16string_view Text;
        double Breite;
        const char* Zeilen;
    } faelle[] = {
        {u"", 100, "0 "},
        {u"ab\n", 100, "0 ab↵ ¶ 0 "},
        {u"ab\r\ncd\r\ref", Unbegrenzt, "0 ab↵ ¶ 0 cd↵ ¶ 0 ↵ ¶ 0 ef"},
        {u"eins zwei drei", 100, "0 eins zwei  ¶ 0 drei"},
        {u"eins     zwei", 40, "0 eins      ¶ 0 zwei"},             // white space hangs over the end
        {u"Donau\u00A0ufer weg", 90, "0 Donau\u00A0ufe ¶ 0 r weg"}, // but no-break spaces don't
        {u"abcdefgh", 30, "0 abc ¶ 0 def ¶ 0 gh"},
        {u"abcdefgh", 0, "0 a ¶ 0 b ¶ 0 c ¶ 0 d ¶ 0 e ¶ 0 f ¶ 0 g ¶ 0 h"},
        {u"a\u0308\u0323o\u0308u\u0308", 10, "0 a\u0308\u0323 ¶ 0 o\u0308 ¶ 0 u\u0308"},
        {u"ab-cd x-12", 40, "0 ab- ¶ 0 cd  ¶ 0 x-12"},
        {u"ab (cd) ef!", 50, "0 ab  ¶ 0 (cd)  ¶ 0 ef!"},
        {u"漢字、かな", 20, "0 漢 ¶ 0 字、 ¶ 0 かな"},
    };
    for (auto& fall : faelle)
        EXPECT_EQ(Zeilen(fall.Text, fall.Breite), fall.Zeilen);
}

TEST(TextFormatierer, TabulatorenSindLuecken) {
    const auto layout = TextFormatierer{}.Formatiere(u"a\tb", Feste, Groesse, Unbegrenzt, Links);
    // The letters take 10 each, which leaves 40 for the tab, from 10 to 50.
    EXPECT_NEAR(layout->Breite(), 60, 1e-9);
    EXPECT_NEAR(layout->Caret(2).X, 50, 1e-9);
    const auto glyphen = layout->AlsGlyphRun(layout->Laeufe(layout->Zeilen()[0])[0], {});
    // The tab is drawn with the glyph of the space. Index 1 is the tab only because all three
    // characters share one run.
    EXPECT_EQ(glyphen->GlyphIds()[1], Feste->Font().GidForCodepoint(U' '));
}

TEST(TextFormatierer, RichtetAus) {
    // Without a limit, lines are aligned within the widest one: (40 - 20) / 2 = 10. With a width
    // of 100, Ende leaves 100 - 20 = 80 and 100 - 40 = 60 on the left.
    EXPECT_EQ(Zeilen(u"ab\nabcd", Unbegrenzt, Mitte), "10 ab↵ ¶ 0 abcd");
    EXPECT_EQ(Zeilen(u"ab\nabcd", 100, Ende), "80 ab↵ ¶ 60 abcd");
    // The Hebrew paragraph starts at the right and the Latin one at the left, as each decides by
    // its own first letter.
    EXPECT_EQ(Zeilen(u"אב\nab", 100, Anfang), "80 אב↵ ¶ 0 ab");
    EXPECT_EQ(Zeilen(u"אב\nab", 100, Ende), "0 אב↵ ¶ 80 ab");

    // Wrapped lines with white space in them fill the width, all others stay at the start.
    auto layout = TextFormatierer{}.Formatiere(u"a b c defgh ijklmnop qr s", Feste, Groesse, 80, Blocksatz);
    std::vector<long> breiten;
    for (auto& zeile : layout->Zeilen())
        breiten.push_back(std::lround(zeile.Breite));
    // "a b c" is stretched from 50 to 80. "defgh" has no space to stretch, "ijklmnop" is 80 by
    // itself, and "qr s" ends the paragraph.
    EXPECT_EQ(breiten, (std::vector<long>{80, 50, 80, 40}));
    // The 30 to spare go to two spaces, 15 each: 10 for the "a" and 25 for the first space make
    // 35.
    EXPECT_NEAR(layout->Caret(2).X, 35, 1e-6);
}

TEST(TextFormatierer, FliesstUmAussparungen) {
    // Longer than the 19 units of the text, which is allowed.
    TextAbschnitt abschnitt{99, Feste, Groesse};
    std::u16string_view text = u"eins zwei drei vier";
    auto setze = [&](const AbsatzForm& form, TextFormatierer formatierer = {}) {
        return Zeilen(text, *formatierer.Formatiere(text, {&abschnitt, 1}, 100, Anfang, form));
    };
    // The indent leaves 80 in the first line, too little for the 90 of "eins zwei". The next line
    // has all 100 again.
    EXPECT_EQ(setze({.Einzug = 20}), "20 eins  ¶ 0 zwei drei  ¶ 0 vier");
    // From right to left the indent is taken off at the right: 100 - 20 - 40 = 40. The later lines
    // only end at the right edge, at 100 - 90 = 10 and 100 - 40 = 60.
    EXPECT_EQ(setze({.Einzug = 20}, {.RechtsNachLinks = true}), "40 eins  ¶ 10 zwei drei  ¶ 60 vier");

    const Rect links[] = {{0, 25, 40, 10}};
    // The rectangle reaches from 25 to 35 and so meets only the second line, from 20 to 40. That
    // one starts at 40 and has 60 left, enough for "drei" but not for "drei vier".
    EXPECT_EQ(setze({.Aussparungen = links, .Zeilenhoehe = 20}), "0 eins zwei  ¶ 40 drei  ¶ 0 vier");
    const Rect ganz[] = {{-10, 0, 200, 50}};
    auto layout = TextFormatierer{}.Formatiere(text, {&abschnitt, 1}, 100, Anfang, {.Aussparungen = ganz});
    // Nothing is free beside this rectangle, so the first line moves down to its lower edge.
    EXPECT_EQ(layout->Zeilen()[0].Oberkante, 50);
}

TEST(TextFormatierer, MisstZeilenhoehen) {
    double einfach = Groesse * Feste->ZeilenHoehe();
    // The first section holds "ab" and its break. The second counts 2 but also gets the last
    // break, as what follows the last section belongs to it.
    const TextAbschnitt abschnitte[] = {{3, Feste, Groesse}, {2, Feste, 2 * Groesse}};
    auto hoehen = [&](const AbsatzForm& form, std::u16string_view text = u"ab\ncd\n") {
        auto layout = TextFormatierer{}.Formatiere(text, abschnitte, Unbegrenzt, Anfang, form);
        std::vector<double> hoehen;
        for (auto& zeile : layout->Zeilen())
            hoehen.push_back(std::round(zeile.Hoehe / einfach * 100) / 100);
        return hoehen;
    };
    // The empty line after the last break takes its height from the last section, hence the second
    // 2.
    EXPECT_EQ(hoehen({}), (std::vector<double>{1, 2, 2}));
    // Here the first section ends between \r and \n, so the \n of double size makes the first line
    // higher too.
    EXPECT_EQ(hoehen({}, u"ab\r\nc"), (std::vector<double>{2, 2})) << "a break across two sections";
    // A given height is a lower bound: it lifts the first line to 1.5 and leaves the others at 2.
    // With Erzwingen it holds for all lines.
    EXPECT_EQ(hoehen({.Zeilenhoehe = 1.5 * einfach}), (std::vector<double>{1.5, 2, 2}));
    EXPECT_EQ(hoehen({.Zeilenhoehe = 1.5 * einfach, .Erzwingen = true}),
              (std::vector<double>{1.5, 1.5, 1.5}));
}

/// Faces, the library and what they find out about glyphs belong to all threads.
TEST(TextFormatierer, AufVielenFaeden) {
    auto bibliothek = Neu<Schriftbibliothek>(int64_t{1} << 27, 10'000, 20'000);
    bibliothek->DurchsucheOrdner(u"/usr/share/fonts/truetype/dejavu", SchriftHerkunft::System);
    // Has its full size before the threads start, as each of them writes to an element of its own
    // by reference.
    std::vector<std::u16string> umrisse(4);
    std::vector<std::thread> faeden;
    for (auto& text : umrisse)
        faeden.emplace_back([&] {
            auto schrift = bibliothek->Finde(u"DejaVu Sans Mono", 400, 5, false);
            auto layout =
                TextFormatierer{bibliothek}.Formatiere(u"Wörter שלום ☺ α", schrift, 14, 50, Blocksatz);
            // Each thread draws only the layout it made itself, since AlsGlyphRun writes to the
            // run. What the threads share is the library and its faces.
            for (auto& zeile : layout->Zeilen())
                for (auto& lauf : layout->Laeufe(zeile))
                    text += WertText(*layout->AlsGlyphRun(lauf, {})->Grenzen());
        });
    for (auto& faden : faeden)
        faden.join();
    for (auto& text : umrisse)
        EXPECT_EQ(text, umrisse[0]);
    // Four empty strings would be equal as well.
    EXPECT_NE(umrisse[0], u"");
}

TEST(TextFormatierer, SagtWasNichtGeht) {
    // Each call below breaks one rule and keeps the others, so the message can only come from that
    // one. Infinity is fine as a width but not as an indent.
    auto fehler = [](const TextAbschnitt& abschnitt, double breite, const AbsatzForm& form) {
        return Fehlertext([&] { TextFormatierer{}.Formatiere(u"a", {&abschnitt, 1}, breite, Anfang, form); });
    };
    EXPECT_EQ(fehler({1, Feste, 10}, NAN, {}),
              "ArgumentOutOfRangeException maxBreite: Die Breite darf nicht NaN sein.");
    EXPECT_EQ(
        fehler({1, Feste, 2e6}, 10, {}),
        "ArgumentOutOfRangeException abschnitte: Die Grösse muss grösser als 0 und höchstens 1e6 sein.");
    EXPECT_EQ(fehler({1, nullptr, 10}, 10, {}),
              "ArgumentNullException abschnitte: Ein Abschnitt hat keine Schrift.");
    EXPECT_EQ(fehler({1, Feste, 10}, 10, {.Einzug = Unbegrenzt}),
              "ArgumentOutOfRangeException form: Der Einzug muss endlich sein.");
}

/// Which face draws what: pieces of the text, each with its family.
TEST(TextFormatierer, SchriftenFuerWoerterUndBilder) {
    auto bibliothek = Neu<Schriftbibliothek>(int64_t{50} << 20, 10, 20);
    const std::u16string ordner = u"/usr/share/fonts/truetype/";
    for (auto datei : {u"noto/NotoSans-Regular.ttf", u"dejavu/DejaVuSans.ttf",
                       u"noto/NotoSansArabic-Regular.ttf", u"noto/NotoColorEmoji.ttf"})
        bibliothek->Registriere(LiesDatei(ordner + datei, 50 << 20), datei, SchriftHerkunft::System);
    auto text = bibliothek->Rueckfall(400, 5, false);
    auto setze = [&](std::u16string_view zeile) {
        return TextFormatierer{bibliothek}.Formatiere(zeile, text, 10, Unbegrenzt, Anfang);
    };
    // Each run adds its family and a comma, so the expected strings also tell how many runs there
    // are. In the second case the Noto Sans in the middle is the space, which stays with the face
    // of the section. A heart goes to the emoji face only if U+FE0F follows it.
    struct {
        std::u16string_view Text, Schriften;
    } faelle[] = {
        {u"ab صفحہ c", u"Noto Sans,Noto Sans Arabic,Noto Sans,"},        // DejaVu has all letters but one
        {u"گھر صفحہ", u"Noto Sans Arabic,Noto Sans,Noto Sans Arabic,"},  // so all words look alike
        {u"ab\u2060c \u200Eصف\u2060حہ", u"Noto Sans,Noto Sans Arabic,"}, // what nobody sees parts nobody
        {u"1\uFE0F\u20E3", u"Noto Color Emoji,"},
        {u"1\u2764\uFE0F", u"Noto Sans,Noto Color Emoji,"},
        {u"1\u2764", u"Noto Sans,DejaVu Sans,"},
    };
    // Reads the first line only, which is the whole text here, and its runs from left to right
    // rather than in the order of the text.
    const auto schriften = [](const TextLayout& layout) {
        std::u16string namen;
        for (auto& lauf : layout.Laeufe(layout.Zeilen()[0]))
            namen += lauf.Schrift->Merkmale().Familie + u",";
        return namen;
    };
    for (auto& fall : faelle)
        EXPECT_EQ(schriften(*setze(fall.Text)), fall.Schriften) << NachUtf8(fall.Text);
    // Taller helpers make room for themselves.
    auto arabisch = bibliothek->Finde(u"Noto Sans Arabic", 400, 5, false);
    // If the Arabic face weren't taller, the baseline below would prove nothing.
    ASSERT_GT(arabisch->Ascent(), text->Ascent());
    EXPECT_DOUBLE_EQ(setze(u"ab صفحہ")->Zeilen()[0].Grundlinie, 10 * arabisch->Ascent());
    // What one face has tells nothing about the next section's.
    const TextAbschnitt wechselnde[] = {{3, text, 10}, {3, arabisch, 10}, {3, text, 10}, {2, arabisch, 10}};
    // "12 " stays in the Arabic face, which has digits. "ef" is assigned to it too but gets Noto
    // Sans, and still makes a run of its own because its section is another one.
    EXPECT_EQ(
        schriften(*TextFormatierer{bibliothek}.Formatiere(u"ab 12 cd ef", wechselnde, Unbegrenzt, Anfang)),
        u"Noto Sans,Noto Sans Arabic,Noto Sans,Noto Sans,");
}

} // namespace
} // namespace Tervan::UI::Media
