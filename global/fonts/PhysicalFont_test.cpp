/*
 * Checks the standard fonts' measures, the WinAnsi encoding and the search for substitute
 * outlines. The last test reads the TeX Gyre fonts installed on the machine and fails without
 * them.
 */
#include "global/fonts/PhysicalFont.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/WinAnsiEncoding.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

TEST(Standard14Fonts, BreitenUndNamen) {
    using enum StandardFont;
    // Covers the ASCII range, characters above it and the fallback: the tab gets the default 556,
    // the Chinese character Courier's fixed 600.
    const struct {
        StandardFont Font;
        char16_t Zeichen;
        int Breite;
    } faelle[] = {
        {Helvetica, u'A', 667},       {HelveticaOblique, u'\'', 191}, {HelveticaBold, u'm', 889},
        {Helvetica, u'\u20AC', 556},  {Helvetica, u'\u00B2', 333},    {Helvetica, u'\t', 556},
        {TimesRoman, u'\u0152', 889}, {TimesBoldItalic, u'W', 889},   {CourierBold, u'\u4E00', 600},
    };
    for (auto& fall : faelle)
        EXPECT_EQ(Standard14Fonts::GlyphWidth(fall.Font, fall.Zeichen), fall.Breite) << int(fall.Zeichen);
    auto times = PhysicalFont::Standard(TimesRoman);
    // The two widths add up to 1444 thousandths, times 10; the pair is not kerned.
    EXPECT_DOUBLE_EQ(times->Measure(u"AV", 10), 14.44);
    EXPECT_DOUBLE_EQ(times->ExtentBottom(), -443 / 2048.0);
    EXPECT_THROW(times->GlyphIds(u"A"), InvalidOperationException);
    EXPECT_STREQ(Standard14Fonts::BaseFontName(CourierBoldOblique), "Courier-BoldOblique");
}

TEST(WinAnsiEncoding, ErsetztWasEsNichtGibt) {
    EXPECT_EQ(WinAnsiEncoding::TryEncode(u'\u0178'), 0x9F);
    EXPECT_FALSE(WinAnsiEncoding::TryEncode(u'\u0081'));
    EXPECT_TRUE(WinAnsiEncoding::IsRepresentable(u"Größe „5 €“"));
    // One character may become two, as the arrow does, or none, as the zero-width space does. The
    // emoji is two UTF-16 units but gives a single question mark.
    EXPECT_EQ(WinAnsiEncoding::Substitute(u"a\u2192b \u2265\u200B \U0001F600\u2713Ä"), u"a->b >= ?vÄ");
}

TEST(StandardFontOutlineSource, FindetUmrisse) {
    // Yields the PostScript name, record 6, of the file found. Failure to name a resource and
    // failure to read it both give an empty string.
    auto umrisse = [](std::u16string_view name) {
        auto mittel = StandardFontOutlineSource::ResourceFor(name);
        auto datei = mittel ? StandardFontOutlineSource::Lies(*mittel) : std::nullopt;
        return datei ? TrueTypeFont::Parse(*datei)->ReadNameRecord(6).value_or(u"") : u"";
    };
    EXPECT_EQ(umrisse(u"ABCDEF+courier-Bold"), u"TeXGyreCursor-Regular");
    EXPECT_EQ(umrisse(u"Times-Italic"), u"TeXGyreTermes-Regular");
    EXPECT_EQ(umrisse(u""), u"TeXGyreHeros-Regular");
    EXPECT_EQ(umrisse(u"ZapfDingbats"), u"");
    // The prefix is right here, so it is the missing file that gives nothing.
    EXPECT_FALSE(StandardFontOutlineSource::Lies(u"Tervan.Global.Fonts.StandardFonts.fehlt.otf"));
}

} // namespace Tervan::Global::Fonts
