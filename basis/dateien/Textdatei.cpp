/*
 * Turns the bytes of a text file into UTF-16, choosing the encoding by the mark at the start.
 */
#include "basis/dateien/Textdatei.h"

#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"

namespace Tervan {

namespace {

// `hohes` is the place of the high byte in each pair: with 1, the bytes 41 00 give 0x0041. An odd
// byte at the end is dropped.
std::u16string VonUtf16(std::span<const uint8_t> bytes, int hohes) {
    std::u16string text(bytes.size() / 2, u'\0');
    for (size_t i = 0; i < text.size(); i++)
        text[i] = static_cast<char16_t>(bytes[2 * i + hohes] << 8 | bytes[2 * i + 1 - hohes]);
    return text;
}

} // namespace

std::u16string TextVon(std::span<const uint8_t> datei) {
    auto beginnt = [&](std::initializer_list<uint8_t> marke) {
        return datei.size() >= marke.size() && std::equal(marke.begin(), marke.end(), datei.begin());
    };
    if (beginnt({0xFF, 0xFE}))
        return VonUtf16(datei.subspan(2), 1);
    if (beginnt({0xFE, 0xFF}))
        return VonUtf16(datei.subspan(2), 0);
    if (beginnt({0xEF, 0xBB, 0xBF}))
        datei = datei.subspan(3);
    return VonUtf8(AlsZeichen(datei));
}

} // namespace Tervan
