/*
 * Writes the 16 bytes of a Guid as hex digits and reads them back, in the order in which they are
 * stored. Both directions ask StehtStrichVor for the dashes, so they agree on groups of 8-4-4-4-12
 * digits.
 */
#include "basis/zahlen/Guid.h"

#include "basis/text/Text.h"

namespace Tervan {

static constexpr bool StehtStrichVor(size_t byte) {
    return byte == 4 || byte == 6 || byte == 8 || byte == 10;
}

std::u16string Guid::ToString() const {
    constexpr std::u16string_view ziffern = u"0123456789abcdef";
    std::u16string text;
    for (size_t i = 0; i < Bytes.size(); i++) {
        if (StehtStrichVor(i))
            text += u'-';
        text += ziffern[Bytes[i] >> 4];
        text += ziffern[Bytes[i] & 15];
    }
    return text;
}

std::optional<Guid> Guid::Lies(std::u16string_view text) {
    text = Trimme(text);
    const bool striche = text.size() != 32;
    // Unmatched brackets stay on, and the length of 38 then fails below.
    if (text.size() == 38 && ((text[0] == u'{' && text[37] == u'}') || (text[0] == u'(' && text[37] == u')')))
        text = text.substr(1, 36);
    // With the length settled here, the loop can index without further checks: 32 digits, plus 4
    // dashes if there are some.
    if (text.size() != (striche ? 36 : 32))
        return std::nullopt;
    Guid guid;
    size_t ort = 0;
    for (size_t i = 0; i < 16; i++) {
        if (striche && StehtStrichVor(i) && text[ort++] != u'-')
            return std::nullopt;
        for (int haelfte = 0; haelfte < 2; haelfte++) {
            // Setting this bit turns A to F into a to f.
            const char16_t c = text[ort++], klein = c | 0x20;
            if (c >= u'0' && c <= u'9')
                guid.Bytes[i] = uint8_t(guid.Bytes[i] << 4 | (c - u'0'));
            else if (klein >= u'a' && klein <= u'f')
                guid.Bytes[i] = uint8_t(guid.Bytes[i] << 4 | (klein - u'a' + 10));
            else
                return std::nullopt;
        }
    }
    return guid;
}

} // namespace Tervan
