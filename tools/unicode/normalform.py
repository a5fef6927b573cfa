#!/usr/bin/env python3
"""Writes global/text/Normaltabellen.h and global/text/Schreibformen.h: how characters come apart and together, the
order of their marks, and the shapes of Arabic letters."""
import pathlib

import tabelle
import ucd

ZIEL = pathlib.Path(__file__).resolve().parents[2] / "global" / "text"

LAM = 0x10000
# Fonts are made for these as they are, whatever the database says.
BLEIBEN_GANZ = {0x931, 0x9DC, 0x9DD, 0xB94}
VERBINDEN_SICH = {0x9DF}
# Signs around a Khmer consonant: the left part is a sign of its own, the rest is drawn by the whole one.
KHMER = {c: (0x17C1, c) for c in (0x17BE, 0x17BF, 0x17C0, 0x17C4, 0x17C5)}
# The database orders the points of some scripts by their numbers. These are the places in which fonts want them.
REIHE = {10: 22, 11: 15, 12: 16, 13: 17, 14: 23, 15: 18, 16: 19, 17: 20, 18: 21, 19: 14, 20: 24, 21: 12, 22: 25,
         23: 13, 24: 10, 25: 11, 26: 26,  # Hebrew
         27: 28, 28: 29, 29: 30, 30: 31, 31: 32, 32: 33, 33: 27,  # Arabic: the shadda comes first
         84: 0, 91: 0, 103: 3,  # Telugu, Thai
         130: 132, 132: 131}  # Tibetan


def schreibformen():
    """Arabic letters with the characters that stand for their shapes, 0 for none. Lam with an Alef counts as the Alef,
    one bit higher."""
    stellen = {"<isolated>": 0, "<final>": 1, "<initial>": 2, "<medial>": 3}
    formen = {}
    for zeile in ucd.zeilen("UnicodeData"):
        c = int(zeile["codepoint"], 16)
        art, *teile = (zeile.get("characterDecompositionMapping") or "-").split()
        if art not in stellen or not (0xFB50 <= c <= 0xFDFF or 0xFE70 <= c <= 0xFEFF):
            continue
        if len(teile) == 2 and teile[0] == "0644" and 0xFEF5 <= c <= 0xFEFC:
            teile = [f"{int(teile[1], 16) | LAM:x}"]
        if len(teile) == 1:
            reihe = formen.setdefault(int(teile[0], 16), [0] * 4)
            reihe[stellen[art]] = reihe[stellen[art]] or c
    return sorted((buchstabe, *reihe) for buchstabe, reihe in formen.items())


def main():
    ausgeschlossen = {int(c, 16) for c in ucd.zeilen("CompositionExclusions")}
    klassen, paare = [0] * ucd.UMFANG, {}
    for zeile in ucd.zeilen("UnicodeData"):
        c = int(zeile["codepoint"], 16)
        klasse = int(zeile.get("canonicalCombiningClass") or 0)
        klassen[c] = REIHE.get(klasse, klasse)
        teile = (zeile.get("characterDecompositionMapping") or "").split()
        if len(teile) == 2 and teile[0][0] != "<":
            paare[c] = tuple(int(teil, 16) for teil in teile)
    verbinden = sorted((a, b, c) for c, (a, b) in paare.items()
                       if (c not in ausgeschlossen or c in VERBINDEN_SICH) and not (klassen[a] and klassen[b]))
    zerlegen = sorted((c, a, b) for c, (a, b) in (paare | KHMER).items() if c not in BLEIBEN_GANZ)
    zweite = {b for _, b, _ in verbinden}
    werte = [k | (c in paare or c in KHMER) << 8 | (c in zweite) << 9 for c, k in enumerate(klassen)]
    als_text = lambda reihen: tabelle.zahlen(["{" + ", ".join(map(str, r)) + "}" for r in reihen])
    (ZIEL / "Normaltabellen.h").write_text(f"""\
// Written by tools/unicode/normalform.py from the Unicode database {ucd.VERSION}.
// clang-format off
#pragma once

#include "basis/text/Stufentabelle.h"

namespace Tervan::Global::Text {{

/// For each code point the place of a mark in the row of marks, 256 if it comes apart, and 512 if it can be
/// the second part of another character.
{tabelle.stufentabelle("Normalwerte", werte)}
/// Characters and their two parts, in ascending order.
constexpr char32_t zerlegungen[][3] = {{
{als_text(zerlegen)}
}};
/// Two parts and what they make, in ascending order.
constexpr char32_t verbindungen[][3] = {{
{als_text(verbinden)}
}};
}} // namespace Tervan::Global::Text
""")
    (ZIEL / "Schreibformen.h").write_text(f"""\
// Written by tools/unicode/normalform.py from the Unicode database {ucd.VERSION}.
// clang-format off
#pragma once

namespace Tervan::Global::Text {{

/// Arabic letters, and the characters that look like them alone, at the end, at the start and within a word.
/// With 0x10000 they are an Alef that has joined a Lam.
constexpr char32_t schreibformen[][5] = {{
{als_text(schreibformen())}
}};

}} // namespace Tervan::Global::Text
""")


if __name__ == "__main__":
    main()
