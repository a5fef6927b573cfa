/*
 * Converts between bytes and Base64 text. Decoding collects six bits for each character and emits
 * a byte as soon as eight are there; encoding cuts groups of three bytes into four characters.
 */
#include "basis/text/Base64.h"

namespace Tervan {
namespace {

int Wert(char16_t c) {
    if (c >= 'A' && c <= 'Z')
        return c - 'A';
    if (c >= 'a' && c <= 'z')
        return c - 'a' + 26;
    if (c >= '0' && c <= '9')
        return c - '0' + 52;
    return c == '+' ? 62 : c == '/' ? 63 : -1;
}

} // namespace

std::optional<std::string> VonBase64(std::u16string_view text) {
    std::string aus;
    aus.reserve(text.size() / 4 * 3 + 3);
    uint32_t bits = 0;
    int anzahl = 0, fuellung = 0;
    for (char16_t c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n')
            continue;
        int wert = Wert(c);
        if (c == '=' ? ++fuellung > 2 : wert < 0 || fuellung > 0)
            return std::nullopt;
        if (c == '=')
            continue;
        bits = bits << 6 | wert;
        // The first character of four completes no byte; the second, third and fourth leave 4, 2
        // and 0 surplus bits to shift away. Older bits drop out at the cast.
        if (++anzahl % 4 != 1)
            aus += static_cast<char>(bits >> (4 - anzahl % 4) % 4 * 2);
    }
    // A single leftover character holds only six bits. Padding may be missing, but if present it
    // must complete the four.
    if (anzahl % 4 == 1 || (fuellung > 0 && (anzahl + fuellung) % 4 != 0))
        return std::nullopt;
    return aus;
}

std::u16string NachBase64(std::span<const uint8_t> daten) {
    constexpr std::string_view zeichen = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::u16string aus;
    aus.reserve((daten.size() + 2) / 3 * 4);
    for (size_t i = 0; i < daten.size(); i += 3) {
        const size_t anzahl = std::min<size_t>(daten.size() - i, 3);
        uint32_t bits = 0;
        for (size_t k = 0; k < 3; k++)
            bits = bits << 8 | (k < anzahl ? daten[i + k] : 0);
        // One byte gives two characters and two signs of padding, two bytes give three and one.
        for (size_t k = 0; k < 4; k++)
            aus += k <= anzahl ? char16_t(zeichen[bits >> (18 - 6 * k) & 63]) : u'=';
    }
    return aus;
}

} // namespace Tervan
