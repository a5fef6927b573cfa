#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

/// What Unicode 17.0 says of characters. All functions take any number, also
/// halves of surrogate pairs, which are neither letters nor digits nor space.
namespace Tervan {

// Kinds of characters -------------------------------------------------------

/// The general category, by its short name.
// clang-format off
enum class Kategorie : uint8_t {
    Lu, Ll, Lt, Lm, Lo, Mn, Mc, Me, Nd, Nl, No, Pc, Pd, Ps, Pe, Pi, Pf, Po, Sm, Sc, Sk, So, Zs, Zl, Zp, Cc, Cf, Cs, Co, Cn
};
// clang-format on
Kategorie KategorieVon(char32_t c);

/// Lu, Ll, Lt, Lm or Lo.
inline bool IstBuchstabe(char32_t c) { return KategorieVon(c) <= Kategorie::Lo; }
/// Nd: the decimal digits of all scripts.
inline bool IstZiffer(char32_t c) { return KategorieVon(c) == Kategorie::Nd; }
/// The property White_Space, which no-break spaces have too. XML, path texts
/// and line breaking have sets of their own.
bool IstWhiteSpace(char32_t c);

// Upper and lower case ------------------------------------------------------

/// One character for one character, the same in every culture; ß stays ß.
char32_t NachGross(char32_t c);
char32_t NachKlein(char32_t c);
inline char16_t NachGross(char16_t c) { return static_cast<char16_t>(NachGross(char32_t{c})); }
inline char16_t NachKlein(char16_t c) { return static_cast<char16_t>(NachKlein(char32_t{c})); }

// What readers take for one character ---------------------------------------

size_t GraphemLaengeNachRegeln(std::u16string_view text, size_t ort);

/// Length of the extended grapheme cluster that begins at `ort`, in units; at
/// least 1. `ort` lies before the end and at the start of a cluster, else the
/// rest of the cluster counts as one of its own. Nothing before it is read.
inline size_t GraphemLaenge(std::u16string_view text, size_t ort) {
    // Below U+0300 nothing clings to its neighbour but LF to CR.
    if (ort + 1 < text.size() && (text[ort] | text[ort + 1]) < 0x300 && text[ort] != u'\r')
        return 1;
    return GraphemLaengeNachRegeln(text, ort);
}

} // namespace Tervan
