/*
 * Decides behind which characters of a paragraph a line may end. Characters are first turned into
 * sets of flags, and then a rule looks at the flags of three neighbours, so one pass with no other
 * context is enough. The flags of low code points come from a table that is built at first use.
 */
#include "ui/media/schrift/Zeilenumbruch.h"

#include "basis/text/Unicode.h"

#include <algorithm>
#include <array>

namespace Tervan::UI::Media {

namespace {

// What the rules ask about a character; several can be true.
enum : uint16_t {
    Leerraum = 1,
    Kombinierend = 2,
    Verbinder = 4, // zero width joiner
    Schliessend = 8,
    Oeffnend = 16,
    Strich = 32,
    Nullraum = 64, // zero width space
    Ideogramm = 128,
    Buchstabe = 256,
};

constexpr std::u32string_view SchliessendeZeichen =
    U"!),.:;?]}\u2019\u201D\u203A\u3001\u3002\u3009\u300B\u300D\u300F\u3011"
    U"\u3015\u3017\u3019\u301B\uFF01\uFF09\uFF0C\uFF0E\uFF1A\uFF1B"
    U"\uFF1F\uFF3D\uFF5D\uFF63";
constexpr std::u32string_view OeffnendeZeichen =
    U"([{\u00A1\u00BF\u2018\u201C\u201E\u2039\u3008\u300A\u300C\u300E\u3010\u3014"
    U"\u3016\u3018\u301A\uFF08\uFF3B\uFF5B\uFF62";

constexpr char32_t Ideogramme[][2] = {{0x2E80, 0x2FFF}, {0x3040, 0x31FF},  {0x3400, 0x4DBF},
                                      {0x4E00, 0x9FFF}, {0xAC00, 0xD7A3},  {0xF900, 0xFAFF},
                                      {0xFF66, 0xFF9F}, {0x20000, 0x3FFFF}};

uint16_t Bestimme(char32_t c) {
    // Saves the searches below for these characters.
    if (c >= 0x4E00 && c <= 0x9FFF) // most of Chinese text
        return Ideogramm | Buchstabe;
    uint16_t art = 0;
    if (Zeilenumbruch::IstLeerraum(c))
        art |= Leerraum;
    if (c == 0x200D)
        art |= Verbinder;
    if (c == 0x200B)
        art |= Nullraum;
    if (c == U'-' || c == 0x2010 || c == 0x2013)
        art |= Strich;
    if (SchliessendeZeichen.find(c) != std::u32string_view::npos)
        art |= Schliessend;
    if (OeffnendeZeichen.find(c) != std::u32string_view::npos)
        art |= Oeffnend;
    if (std::any_of(std::begin(Ideogramme), std::end(Ideogramme),
                    [c](auto& bereich) { return c >= bereich[0] && c <= bereich[1]; }))
        art |= Ideogramm;

    bool hautfarbe = c >= 0x1F3FB && c <= 0x1F3FF;
    Kategorie kategorie = KategorieVon(c);
    // Skin tones are no marks by category, but must stay with the emoji in front of them.
    if (hautfarbe || kategorie == Kategorie::Mn || kategorie == Kategorie::Mc || kategorie == Kategorie::Me)
        art |= Kombinierend;
    // Counts on the letter categories standing first in Kategorie, up to Lo.
    if (kategorie <= Kategorie::Lo)
        art |= Buchstabe;
    return art;
}

uint16_t ArtVon(char32_t c) {
    static const auto latein = [] {
        std::array<uint16_t, 0x300> arten;
        for (char32_t i = 0; i < arten.size(); i++)
            arten[i] = Bestimme(i);
        return arten;
    }();
    return c < latein.size() ? latein[c] : Bestimme(c);
}

bool DarfEnden(uint16_t vorige, uint16_t art, uint16_t naechste) {
    // The bans come first and win over the permissions below. As white space is banned as
    // `naechste`, several spaces in a row allow an end only behind the last.
    if (naechste & (Kombinierend | Verbinder | Schliessend | Leerraum) || art & (Verbinder | Oeffnend))
        return false;
    // A hyphen counts between two letters only: a line may end within "a-b" but not within "3-4".
    bool wortgrenze = art & Strich && vorige & naechste & Buchstabe;
    return art & (Leerraum | Nullraum) || wortgrenze || (art | naechste) & Ideogramm;
}

} // namespace

void Zeilenumbruch::Bestimme(std::u32string_view absatz, std::vector<uint8_t>& erlaubt) {
    erlaubt.assign(absatz.size(), true);
    uint16_t vorige = 0, art = absatz.empty() ? 0 : ArtVon(absatz[0]);
    for (size_t i = 0; i + 1 < absatz.size(); i++) {
        uint16_t naechste = ArtVon(absatz[i + 1]);
        // For "a-b c" this gives 0, 1, 0, 1, and the last character keeps the 1 it was filled
        // with. `vorige` is 0 at the start, so a leading hyphen does not stand between letters.
        erlaubt[i] = DarfEnden(vorige, art, naechste);
        vorige = art;
        art = naechste;
    }
}

} // namespace Tervan::UI::Media
