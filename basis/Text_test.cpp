/*
 * Checks the conversion in both directions with well-formed texts, and the replacement of what is
 * ill-formed.
 */
#include "basis/Text.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Text, Utf8HinUndZurueck) {
    // One character for each length in UTF-8, from one byte to four.
    std::u16string text = u"aä€\U0001F600";
    EXPECT_EQ(NachUtf8(text), "a\xC3\xA4\xE2\x82\xAC\xF0\x9F\x98\x80");
    EXPECT_EQ(VonUtf8(NachUtf8(text)), text);
    EXPECT_EQ(NachUtf8(std::u16string{u'x', char16_t(0xD800), u'y', char16_t(0xDC00)}),
              "x\xEF\xBF\xBDy\xEF\xBF\xBD");
}

TEST(Text, KaputtesUtf8WirdErsetzt) {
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
    for (auto& f : faelle)
        EXPECT_EQ(VonUtf8(f.bytes), f.text);
}

} // namespace Tervan
