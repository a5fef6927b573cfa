#!/usr/bin/env python3
"""Writes global/text/Script.h and global/text/Zeichentabellen.h: what bidirectional text and shaping must know
of each character."""
import pathlib

import tabelle
import ucd

ZIEL = pathlib.Path(__file__).resolve().parents[2] / "global" / "text"

BIDI = """Left_To_Right Right_To_Left Arabic_Letter European_Number European_Separator European_Terminator
Arabic_Number Common_Separator Nonspacing_Mark Boundary_Neutral Paragraph_Separator Segment_Separator White_Space
Other_Neutral Left_To_Right_Embedding Left_To_Right_Override Right_To_Left_Embedding Right_To_Left_Override
Pop_Directional_Format Left_To_Right_Isolate Right_To_Left_Isolate First_Strong_Isolate
Pop_Directional_Isolate""".split()
VERBINDUNG = "Non_Joining Right_Joining Left_Joining Dual_Joining Join_Causing Transparent".split()
INDISCH = """Other Consonant Consonant_Dead Consonant_Placeholder Consonant_Preceding_Repha
Consonant_Succeeding_Repha Consonant_Subjoined Consonant_Medial Consonant_Final Consonant_Head_Letter
Consonant_Initial_Postfixed Consonant_With_Stacker Consonant_Prefixed Consonant_Killer Vowel Vowel_Independent
Vowel_Dependent Virama Pure_Killer Invisible_Stacker Nukta Bindu Visarga Avagraha Cantillation_Mark Gemination_Mark
Syllable_Modifier Tone_Mark Tone_Letter Register_Shifter Modifying_Letter Number Number_Joiner
Brahmi_Joining_Number Non_Joiner Joiner""".split()
LAGE = """Not_Applicable Left Right Top Bottom Left_And_Right Top_And_Bottom Top_And_Right Top_And_Left
Top_And_Left_And_Right Bottom_And_Right Bottom_And_Left Top_And_Bottom_And_Right Overstruck Visual_Order_Left
Top_And_Bottom_And_Left""".split()
KOMBINIEREND = {"Nonspacing_Mark", "Spacing_Mark", "Enclosing_Mark"}
KOPF = f"// Written by tools/unicode/zeichendaten.py from the Unicode database {ucd.VERSION}.\n"


def nummern(name, reihenfolge, ersatz=None):
    """The property as numbers; `ersatz` names values that take the place of others."""
    nummer = {wert: i for i, wert in enumerate(reihenfolge)}
    nummer |= {fremd: nummer[wert] for fremd, wert in (ersatz or {}).items()}
    return [nummer[wert] for wert in ucd.eigenschaft(name, reihenfolge[0])]


def schreibe_schriften():
    namen = sorted(set(ucd.eigenschaft("Script", "Unknown")) - {"Unknown"})
    reihen = "".join(f"    {name},\n" for name in ["Unknown"] + namen)
    (ZIEL / "Script.h").write_text(
        f"{KOPF}#pragma once\n\n#include <cstdint>\n\nnamespace Tervan::Global::Text {{\n\n"
        f"/// The writing systems, by their names in the Unicode database.\n"
        f"enum class Script : uint8_t {{\n{reihen}}};\n\n}} // namespace Tervan::Global::Text\n")
    return ["Unknown"] + namen


def spiegelbilder():
    """Character to mirror image, in ascending order; the partner of a bracket is its mirror image."""
    bilder = {c: ord(bild) for c, bild in enumerate(ucd.eigenschaft("Bidi_Mirroring_Glyph", None)) if bild}
    assert all(bilder[c] == partner for c, partner in ucd.abbildung("BidiBrackets", "bracket").items())
    return bilder


def main():
    bilder = spiegelbilder()
    unsichtbar = ucd.menge("Default_Ignorable_Code_Point")
    spalten = [  # in the order of the bits, lowest first
        (5, nummern("Bidi_Class", BIDI)),
        (8, nummern("Script", schreibe_schriften())),
        (3, nummern("Joining_Type", VERBINDUNG)),
        (6, nummern("Indic_Syllabic_Category", INDISCH, {"Reordering_Killer": "Pure_Killer"})),
        (4, nummern("Indic_Positional_Category", LAGE)),
        (1, [int(wert in KOMBINIEREND) for wert in ucd.eigenschaft("General_Category", "Unassigned")]),
        (2, nummern("Bidi_Paired_Bracket_Type", ["None", "Open", "Close"])),
        (1, [int(c in bilder) for c in range(ucd.UMFANG)]),
        (1, [int(c in unsichtbar) for c in range(ucd.UMFANG)]),
    ]
    werte, stelle = [0] * ucd.UMFANG, 0
    for breite, spalte in spalten:
        werte = [wert | neu << stelle for wert, neu in zip(werte, spalte)]
        stelle += breite
    arten = {wert: i for i, wert in enumerate(sorted(set(werte)))}
    paare = [f"{{{c}, {bild}}}" for c, bild in bilder.items()]
    (ZIEL / "Zeichentabellen.h").write_text(f"""\
{KOPF}// clang-format off
#pragma once

#include "basis/text/Stufentabelle.h"

namespace Tervan::Global::Text {{

/// For each code point the place of its properties in `merkmale`.
{tabelle.stufentabelle("Arten", [arten[wert] for wert in werte])}
constexpr uint32_t merkmale[] = {{
{tabelle.zahlen(arten)}
}};
/// Characters and their mirror images, in ascending order.
constexpr char16_t spiegelbilder[][2] = {{
{tabelle.zahlen(paare)}
}};

}} // namespace Tervan::Global::Text
""")


if __name__ == "__main__":
    main()
