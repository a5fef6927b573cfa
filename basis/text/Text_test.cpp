/*
 * Pins down conversion, comparison, search, trimming and shortening of UTF-16 texts, and the
 * display form of names, by literal inputs and results. Where a rule has many cases, a table sends
 * each row through several functions, so that these have to agree: the tolerant and the strict
 * decoder, or equality, order and hash.
 */
#include "basis/text/Text.h"

#include "basis/text/Anzeigename.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Text, Utf8HinUndZurueck) {
    std::u16string text = u"aä€\U0001F600";
    EXPECT_EQ(NachUtf8(text), "a\xC3\xA4\xE2\x82\xAC\xF0\x9F\x98\x80");
    EXPECT_EQ(VonUtf8(NachUtf8(text)), text);
    EXPECT_EQ(VonUtf8Streng(NachUtf8(text)), text);
    EXPECT_EQ(NachUtf8(std::u16string{u'x', char16_t(0xD800), u'y', char16_t(0xDC00)}),
              "x\xEF\xBF\xBDy\xEF\xBF\xBD");
}

TEST(Text, KaputtesUtf8WirdErsetztOderAbgelehnt) {
    struct {
        const char* bytes;
        std::u16string text;
    } faelle[] = {
        {"\xC0\xAF", u"\xFFFD\xFFFD"},           // overlong
        {"\xED\xA0\x80", u"\xFFFD\xFFFD\xFFFD"}, // surrogate
        {"\xE2\x82", u"\xFFFD"},                 // cut short
        {"\xF0\x9F\x98x", u"\xFFFDx"},
        {"\xF4\x90\x80\x80", u"\xFFFD\xFFFD\xFFFD\xFFFD"},
    };
    // How many U+FFFD appear depends on how far the bytes could still have become a character. E2
    // 82 is the beginning of a valid sequence and counts once; after ED no A0 may follow, so the
    // three bytes of ED A0 80 count singly.
    for (auto& f : faelle) {
        EXPECT_EQ(VonUtf8(f.bytes), f.text);
        EXPECT_EQ(VonUtf8Streng(f.bytes), std::nullopt);
    }
}

TEST(Text, VergleichOhneGrossUndKlein) {
    struct {
        std::u16string a, b;
        // Expected under Egal and under EgalAscii. "[" and "{" lie 32 apart like the two cases of
        // a letter, so a comparison that merely ignored that bit would fail on them.
        bool egal, ascii;
    } faelle[] = {
        {u"Auto", u"aUTO", true, true},
        {u"ÄRGER", u"ärger", true, false},
        {u"Straße", u"STRASSE", false, false},
        {u"\U00010428x", u"\U00010400X", true, false}, // a pair whose second half changes
        {u"\U00010428", u"\U00010401", false, false},
        {u"[", u"{", false, false},
        {u"a", u"ab", false, false},
    };
    for (auto& f : faelle) {
        EXPECT_EQ(Gleich(f.a, f.b, GrossKlein::Egal), f.egal);
        EXPECT_EQ(Vergleiche(f.a, f.b, GrossKlein::Egal) == 0, f.egal);
        EXPECT_EQ(Gleich(f.a, f.b, GrossKlein::EgalAscii), f.ascii);
        EXPECT_FALSE(Gleich(f.a, f.b, GrossKlein::Zaehlt));
        // Equal keys need equal hashes, or a map would miss them. That unequal keys differ in hash
        // is true of these samples, not a rule for all texts.
        EXPECT_EQ(SchreibungEgal{}(f.a) == SchreibungEgal{}(f.b), f.egal);
    }
    // By upper-case forms: "_" stands behind the letters.
    EXPECT_LT(Vergleiche(u"identitycol", u"IDENTITY_INSERT", GrossKlein::Egal), 0);
    // By plain units the first one decides already: "i" is 0x69 and "I" is 0x49.
    EXPECT_GT(Vergleiche(u"identitycol", u"IDENTITY_INSERT", GrossKlein::Zaehlt), 0);
}

TEST(Text, SucheOhneGrossUndKlein) {
    std::u16string_view text = u"Über über ÜBER";
    EXPECT_EQ(Finde(text, u"ÜBER", GrossKlein::Egal, 1), 5u);
    EXPECT_EQ(Finde(text, u"ÜBER", GrossKlein::Zaehlt), 10u);
    EXPECT_EQ(Finde(text, u"ÜBER", GrossKlein::Egal, 11), text.npos);
    // The text has 14 units, so an empty search text is still found at the very end.
    EXPECT_EQ(Finde(text, u"", GrossKlein::Egal, 14), 14u);
    EXPECT_EQ(Finde(text, u"x", GrossKlein::Egal, 99), text.npos);
    EXPECT_EQ(FindeLetztes(text, u"über", GrossKlein::Egal), 10u);
    EXPECT_EQ(FindeLetztes(text, u"über über über über", GrossKlein::Egal), text.npos);
    EXPECT_TRUE(Beginnt(text, u"üBER ", GrossKlein::Egal));
    EXPECT_TRUE(Endet(u"Bild.PNG", u".png", GrossKlein::EgalAscii));
    EXPECT_FALSE(Endet(u"png", u".png", GrossKlein::EgalAscii));
}

TEST(Text, TrimmenUndTeilen) {
    EXPECT_EQ(Trimme(u"\x2003\t a b\xA0\x85"), u"a b");
    EXPECT_TRUE(IstLeer(u" \x3000\r\n") && IstLeer(u"") && !IstLeer(u"\x200B"));
    EXPECT_EQ(Teile(u",a,,b", u','), (std::vector<std::u16string_view>{u"", u"a", u"", u"b"}));
    EXPECT_EQ(Teile(u"", u',').size(), 1u);
}

TEST(Text, NamenBleibenEineZeile) {
    EXPECT_EQ(Anzeigename(u"Grüße 😀.txt"), u"Grüße 😀.txt");
    EXPECT_EQ(Anzeigename(u"a\nDer Ordner ist sicher.\u202Etxt\u2028\x1B"),
              u"a�Der Ordner ist sicher.�txt��");
    EXPECT_EQ(Anzeigename(u"abcdefghijkl", 9), u"ab…ghijkl");
    // One more unit at the back would be the second half of a pair, so the result has 7 units
    // where 8 are allowed.
    EXPECT_EQ(Anzeigename(u"ab😀defgh😀ijkl", 8), u"ab…ijkl") << "no half of a pair";
    EXPECT_EQ(Anzeigename(u"ab😀defgh😀ijkl", 12), u"ab…gh😀ijkl");
    EXPECT_EQ(Namenszeile(u"a b"), u"a\u00A0b");
}

TEST(Text, PaareBleibenGanz) {
    std::u16string text = u"a\U0001F600b";
    // Offset 2 lies between the halves of the pair, so the cut moves back to 1.
    EXPECT_EQ(Kuerze(text, 2), u"a");
    EXPECT_EQ(Kuerze(text, 3), u"a\U0001F600");
    EXPECT_EQ(Kuerze(text, 9), text);
    text += char16_t(0xD83D);
    std::u32string skalare;
    for (char32_t c : Skalare(text))
        skalare += c;
    EXPECT_EQ(skalare, U"a\U0001F600b\xFFFD");
}

} // namespace Tervan
