/*
 * Converts between UTF-16 and UTF-8 without ever reporting an error: whatever is ill-formed
 * becomes U+FFFD. Both directions go through the code point, joining surrogate pairs on the way
 * out and making them on the way back.
 */
#include "basis/Text.h"

#include <cstdint>

namespace Tervan {

std::string NachUtf8(std::u16string_view text) {
    std::string aus;
    aus.reserve(text.size());
    for (size_t i = 0; i < text.size(); i++) {
        uint32_t c = text[i];
        // D83D DE00 gives 10000 + (3D << 10) + 200 = 1F600, all in hex; ++i uses up the second
        // unit. A high surrogate at the end of the text falls to the next branch.
        if ((c & 0xFC00) == 0xD800 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00)
            c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00u);
        else if ((c & 0xF800) == 0xD800)
            c = 0xFFFD;
        if (c < 0x80) {
            aus += static_cast<char>(c);
        } else if (c < 0x800) {
            aus += static_cast<char>(0xC0 | c >> 6);
            aus += static_cast<char>(0x80 | (c & 0x3F));
        } else if (c < 0x10000) {
            aus += static_cast<char>(0xE0 | c >> 12);
            aus += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            aus += static_cast<char>(0x80 | (c & 0x3F));
        } else {
            aus += static_cast<char>(0xF0 | c >> 18);
            aus += static_cast<char>(0x80 | (c >> 12 & 0x3F));
            aus += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            aus += static_cast<char>(0x80 | (c & 0x3F));
        }
    }
    return aus;
}

std::u16string VonUtf8(std::string_view text) {
    std::u16string aus;
    aus.reserve(text.size());
    size_t i = 0;
    while (i < text.size()) {
        uint8_t erstes = text[i++];
        if (erstes < 0x80) {
            aus += static_cast<char16_t>(erstes);
            continue;
        }
        // How many bytes must follow. Stray continuation bytes, C0, C1 and everything from F5 up
        // get 0 and are replaced on their own.
        int folge = erstes >= 0xC2 && erstes <= 0xDF   ? 1
                    : (erstes & 0xF0) == 0xE0          ? 2
                    : erstes >= 0xF0 && erstes <= 0xF4 ? 3
                                                       : 0;
        // Keeps the payload of the first byte: the mask is 1F, 0F or 07 for one, two or three
        // following bytes.
        uint32_t c = erstes & (0x3F >> folge);
        // The second byte's range excludes overlong forms, surrogates and what lies beyond U+10FFFF.
        uint8_t unten = erstes == 0xE0 ? 0xA0 : erstes == 0xF0 ? 0x90 : 0x80;
        uint8_t oben = erstes == 0xED ? 0x9F : erstes == 0xF4 ? 0x8F : 0xBF;
        int n = 0;
        while (n < folge && i < text.size()) {
            uint8_t b = text[i];
            // The byte that doesn't fit is not consumed; the outer loop reads it again as a first
            // byte.
            if (b < unten || b > oben)
                break;
            c = c << 6 | (b & 0x3F);
            // The narrower range holds for the second byte only.
            unten = 0x80;
            oben = 0xBF;
            n++;
            i++;
        }
        if (folge == 0 || n < folge) {
            aus += u'\xFFFD';
        } else if (c >= 0x10000) {
            // D7C0 is D800 less 10000 >> 10. For 1F600 this gives D7C0 + 7D = D83D, and the next
            // line DC00 + 200 = DE00.
            aus += static_cast<char16_t>(0xD7C0 + (c >> 10));
            aus += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
        } else {
            aus += static_cast<char16_t>(c);
        }
    }
    return aus;
}

} // namespace Tervan
