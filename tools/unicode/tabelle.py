"""Writes C++ tables with a value for each code point (see basis/text/Stufentabelle.h)."""

BLOCK = 128


def zahlen(werte, breite=110):
    """The inside of an initialiser, in lines of at most `breite` characters."""
    reihen, reihe = [], "   "
    for wert in werte:
        stueck = f" {wert},"
        if len(reihe) + len(stueck) > breite:
            reihen.append(reihe)
            reihe = "   "
        reihe += stueck
    return "\n".join(reihen + [reihe])


def typ(werte):
    hoechster = max(werte)
    return "uint8_t" if hoechster < 1 << 8 else "uint16_t" if hoechster < 1 << 16 else "uint32_t"


def stufentabelle(name, werte):
    """C++ text that defines `name` as a Stufentabelle of these 0x110000 numbers.

    Blocks that occur more than once are stored once; the last value counts for
    everything behind the table's end."""
    ende = len(werte)
    while ende > BLOCK and werte[ende - BLOCK:ende] == [werte[-1]] * BLOCK:
        ende -= BLOCK
    werte = werte[:ende] + [werte[-1]] * BLOCK
    stellen, index, bloecke = {}, [], []
    for anfang in range(0, len(werte), BLOCK):
        block = tuple(werte[anfang:anfang + BLOCK])
        if block not in stellen:
            stellen[block] = len(stellen)
            bloecke += block
        index.append(stellen[block])
    klein = name[0].lower() + name[1:]
    return (f"constexpr {typ(index)} {klein}Index[] = {{\n{zahlen(index)}\n}};\n"
            f"constexpr {typ(bloecke)} {klein}Werte[] = {{\n{zahlen(bloecke)}\n}};\n"
            f"constexpr Stufentabelle {name}{{{klein}Index, {klein}Werte}};\n")
