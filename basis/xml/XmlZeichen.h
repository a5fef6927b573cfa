#pragma once

#include "basis/text/Text.h"
#include "basis/xml/Xml.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

/// What XML says of single characters; for its reader alone.
namespace Tervan::XmlZeichen {

/// Classes of the first 128 characters. A run over text halts where the bit of its kind is set.
enum Klasse : uint8_t {
    Verboten = 1,
    NameAnfang = 2,
    NameWeiter = 4,
    InText = 8,
    InWert = 16,
    InCData = 32,
    InKommentar = 64,
    InAnweisung = 128,
};

inline constexpr std::array<uint8_t, 128> Klassen = [] {
    std::array<uint8_t, 128> klassen{};
    const auto setze = [&klassen](std::u16string_view zeichen, int klasse) {
        for (const char16_t c : zeichen)
            klassen[c] |= static_cast<uint8_t>(klasse);
    };
    for (char16_t c = 0; c < ' '; ++c)
        klassen[c] = XmlLeerraum(c) ? 0 : Verboten;
    setze(u"abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_", NameAnfang | NameWeiter);
    setze(u"0123456789-.", NameWeiter);
    setze(u"<&]\r", InText);
    setze(u"<&\"'\t\n\r", InWert);
    setze(u"]\r", InCData);
    setze(u"-", InKommentar);
    setze(u"?", InAnweisung);
    return klassen;
}();

constexpr bool Hat(char16_t c, int klassen) { return c < 128 && (Klassen[c] & klassen); }

struct Bereich {
    char32_t Von, Bis;
};
/// The standard's, without U+FEFF and U+FFFD: in a name they are traces of broken text.
inline constexpr Bereich NameAnfaenge[] = {
    {0xC0, 0xD6},     {0xD8, 0xF6},     {0xF8, 0x2FF},     {0x370, 0x37D},   {0x37F, 0x1FFF},
    {0x200C, 0x200D}, {0x2070, 0x218F}, {0x2C00, 0x2FEF},  {0x3001, 0xD7FF}, {0xF900, 0xFDCF},
    {0xFDF0, 0xFEFE}, {0xFF00, 0xFFFC}, {0x10000, 0xEFFFF}};
inline constexpr Bereich NameWeitere[] = {{0xB7, 0xB7}, {0x300, 0x36F}, {0x203F, 0x2040}};

inline bool Enthaelt(std::span<const Bereich> bereiche, char32_t c) {
    return std::any_of(bereiche.begin(), bereiche.end(), [c](Bereich b) { return b.Von <= c && c <= b.Bis; });
}

/// How many units the name at the start of the text has; 0 if there is none. A colon belongs to no name.
inline size_t NamensLaenge(std::u16string_view text) {
    size_t laenge = 0;
    while (laenge < text.size()) {
        if (Hat(text[laenge], laenge ? NameWeiter : NameAnfang)) {
            ++laenge;
            continue;
        }
        if (text[laenge] < 128)
            break;
        size_t danach = laenge;
        const char32_t c = NimmSkalar(text, danach);
        if (!Enthaelt(NameAnfaenge, c) && !(laenge && Enthaelt(NameWeitere, c)))
            break;
        laenge = danach;
    }
    return laenge;
}

/// How many units the character at the start of the text has; 0 if XML does not allow it.
inline size_t ErlaubteLaenge(std::u16string_view text) {
    const char16_t c = text[0];
    if (IstHoheHaelfte(c))
        return IstImPaar(text, 1) ? 2 : 0;
    return c < ' ' ? XmlLeerraum(c) : !IstTiefeHaelfte(c) && c < 0xFFFE;
}

} // namespace Tervan::XmlZeichen
