#!/usr/bin/env python3
"""Writes basis/text/Unicodedaten.h, which basis/text/Unicode.cpp looks things up in, and the fixture of its test."""
import pathlib

import tabelle
import ucd

BASIS = pathlib.Path(__file__).resolve().parents[2] / "basis"

# In the order of the enumeration in basis/text/Unicode.h.
KATEGORIEN = """
    Uppercase_Letter Lowercase_Letter Titlecase_Letter Modifier_Letter Other_Letter
    Nonspacing_Mark Spacing_Mark Enclosing_Mark Decimal_Number Letter_Number Other_Number
    Connector_Punctuation Dash_Punctuation Open_Punctuation Close_Punctuation
    Initial_Punctuation Final_Punctuation Other_Punctuation
    Math_Symbol Currency_Symbol Modifier_Symbol Other_Symbol
    Space_Separator Line_Separator Paragraph_Separator
    Control Format Surrogate Private_Use Unassigned""".split()

# Grapheme_Cluster_Break with the two properties that its rules need besides.
GRAPHEME = {
    "Other": "Sonst", "CR": "CR", "LF": "LF", "Control": "Steuerung", "Prepend": "Vorsatz", "Extend": "Anhang",
    "ZWJ": "Verbinder", "SpacingMark": "Beizeichen", "Regional_Indicator": "Flagge",
    "L": "L", "V": "V", "T": "T", "LV": "LV", "LVT": "LVT",
    "Linker": "Virama", "Consonant": "Konsonant", "Extended_Pictographic": "Bild", "ZWNJ": "Trenner",
}


def merkmale():
    """The category in the lower bits, White_Space above them."""
    leer = ucd.menge("White_Space")
    kategorie = ucd.eigenschaft("General_Category", "Unassigned")
    return [KATEGORIEN.index(k) | (32 if c in leer else 0) for c, k in enumerate(kategorie)]


def grapheme():
    klassen = ucd.eigenschaft("Grapheme_Cluster_Break", "Other")
    indisch = ucd.eigenschaft("Indic_Conjunct_Break", "None")
    for c, art in enumerate(indisch):
        if art in ("Linker", "Consonant"):
            assert klassen[c] == ("Extend" if art == "Linker" else "Other"), hex(c)
            klassen[c] = art
        elif klassen[c] == "Extend" and art == "None":
            klassen[c] = "ZWNJ"
    for c in ucd.menge("Extended_Pictographic"):
        assert klassen[c] == "Other", hex(c)
        klassen[c] = "Extended_Pictographic"
    nummern = {name: n for n, name in enumerate(GRAPHEME)}
    return [nummern[k] for k in klassen]


def schreibungen():
    """For each code point the number of its row in a list of (way to upper case, way to lower case)."""
    gross, klein = ucd.schreibung("Uppercase"), ucd.schreibung("Lowercase")
    # Comparison goes unit by unit: a pair stays a pair with the same first half.
    assert all(a >> 10 == b >> 10 if a > 0xFFFF else b < 0x10000 for a, b in [*gross.items(), *klein.items()])
    wege = [(gross.get(c, c) - c, klein.get(c, c) - c) for c in range(ucd.UMFANG)]
    zeilen = sorted(set(wege), key=lambda weg: (weg != (0, 0), weg))
    nummern = {weg: n for n, weg in enumerate(zeilen)}
    return zeilen, [nummern[weg] for weg in wege]


def main():
    zeilen, nummern = schreibungen()
    wege = "\n".join(f"    {{{gross}, {klein}}}," for gross, klein in zeilen)
    (BASIS / "Unicodedaten.h").write_text(f"""\
// Written by tools/unicode/basis.py from the Unicode database {ucd.VERSION}.
// clang-format off
#pragma once

#include "basis/text/Stufentabelle.h"

namespace Tervan {{

enum class Graphem : uint8_t {{ {", ".join(GRAPHEME.values())} }};

struct Schreibweg {{ int32_t gross, klein; }};
constexpr Schreibweg schreibwege[] = {{
{wege}
}};

{tabelle.stufentabelle("Merkmale", merkmale())}
{tabelle.stufentabelle("Grapheme", grapheme())}
{tabelle.stufentabelle("Schreibungen", nummern)}
}} // namespace Tervan
""", encoding="utf-8")
    # The package's test is that of version 16. Since then U+2701 is no pictograph any more; its neighbour is.
    faelle = "\n".join(ucd.zeilen("auxiliary/GraphemeBreakTest")).replace("2701", "2702")
    (BASIS / "testdaten" / "GraphemeBreakTest.txt").write_text(faelle + "\n", encoding="utf-8")


if __name__ == "__main__":
    main()
