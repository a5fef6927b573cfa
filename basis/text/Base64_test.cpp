/*
 * Checks decoding against fixed pairs, among them broken padding and a stray character, and
 * encoding by way back and forth.
 */
#include "basis/text/Base64.h"

#include "basis/speicher/Bytes.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Base64, Entschluesselt) {
    struct {
        const char16_t* text;
        std::optional<std::string> bytes;
    } faelle[] = {
        {u"", ""},
        {u"Zg==", "f"},
        {u"Zm8=", "fo"},
        {u"Zm9v", "foo"},
        {u"Zm9v\r\nYmFy", "foobar"},
        {u"Zm9vYg", "foob"},
        {u"+/+/", "\xFB\xFF\xBF"},
        {u"Zm9vY", std::nullopt},
        {u"Zg=", std::nullopt},
        {u"Zg==Zg==", std::nullopt},
        {u"Zm9v!", std::nullopt},
    };
    for (auto& f : faelle)
        EXPECT_EQ(VonBase64(f.text), f.bytes);
}

TEST(Base64, VerschluesseltAlleBytes) {
    std::string alle;
    // The data grows by one byte each round, beginning with none, so lengths with every remainder
    // by three are encoded and decoded again.
    for (int i = 0; i < 256; i++) {
        EXPECT_EQ(VonBase64(NachBase64(AlsBytes(alle))), alle);
        alle += char(i);
    }
    EXPECT_EQ(NachBase64(std::vector<uint8_t>{'f', 'o'}), u"Zm8=");
}

} // namespace Tervan
