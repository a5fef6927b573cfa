/*
 * Sorts a font's glyphs into letters, ligatures and marks, and decides from that which of them a
 * lookup passes over. The constructor fills the tables once, from `GDEF` or, if that yields no
 * classes, from the characters; afterwards they are only read. `Uebergeht` in the header tests the
 * flag bits first and asks `UebergehtNachKlasse` only if one that matters is set.
 */
#include "global/text/Glyphenklassen.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/LayoutTable.h"
#include "global/fonts/TrueTypeFont.h"
#include "global/text/Zeichendaten.h"

#include <algorithm>

namespace Tervan::Global::Text {

using BigEndian::U16;
using BigEndian::U32;

Glyphenklassen::Glyphenklassen(const Fonts::TrueTypeFont& font) : daten_(font.Bytes()) {
    // What was read before a fault stays.
    if (size_t gdef = font.TableOffset("GDEF"))
        Sammler().Versuche([&] { Lies(gdef); });
    // Also reached when the table is there but its classes were rejected or could not be read.
    if (klassen_.empty())
        klassen_ = NachZeichen(font.Cmap());
}

void Glyphenklassen::Lies(size_t gdef) {
    if (size_t ort = U16(daten_, gdef + 4))
        klassen_ = LiesKlassen(gdef + ort);
    if (size_t ort = U16(daten_, gdef + 10))
        markenarten_ = LiesKlassen(gdef + ort);
    if (U32(daten_, gdef) >= 0x10002)
        if (size_t ort = U16(daten_, gdef + 12))
            LiesMarkensaetze(gdef + ort);
}

/// Fonts without classes: the characters say which glyphs are marks.
std::vector<uint8_t> Glyphenklassen::NachZeichen(const Fonts::Cmap& cmap) {
    constexpr char32_t erste = 0x300, letzte = 0x1E94A;
    std::vector<uint8_t> klassen;
    for (char32_t c = erste; c <= letzte; c++)
        if (BidiClassTable::Of(c) == BidiClass::NSM)
            if (const auto glyphe = static_cast<size_t>(cmap[c])) {
                // The size may only grow, since characters don't come in glyph order: glyph 20
                // after glyph 500 must leave 501 entries.
                klassen.resize(std::max(klassen.size(), glyphe + 1));
                klassen[glyphe] = Marke;
            }
    return klassen;
}

void Glyphenklassen::LiesMarkensaetze(size_t ort) {
    auto reicht = [&](size_t stelle, size_t bytes) {
        return stelle <= daten_.size() && bytes <= daten_.size() - stelle;
    };
    for (size_t i = 0, anzahl = U16(daten_, ort + 2); i < anzahl; i++) {
        const size_t deckung = ort + U32(daten_, ort + 4 + 4 * i);
        // Four bytes of head, then 6 for each range or 2 for each glyph: format 2 with 3 ranges
        // needs 22 bytes.
        const bool ganz = reicht(deckung, 4) && reicht(deckung + 4, size_t{U16(daten_, deckung + 2)} *
                                                                        (U16(daten_, deckung) == 2 ? 6 : 2));
        // A damaged set keeps its place, because lookups name the sets by number.
        markensaetze_.push_back(ganz ? deckung : 0);
    }
}

std::vector<uint8_t> Glyphenklassen::LiesKlassen(size_t ort) const {
    std::vector<uint8_t> klassen;
    auto setze = [&](size_t glyphe, int klasse) {
        if (glyphe >= klassen.size())
            klassen.resize(glyphe + 1);
        klassen[glyphe] = static_cast<uint8_t>(klasse);
    };
    int format = U16(daten_, ort);
    size_t anzahl = U16(daten_, ort + (format == 1 ? 4 : 2));
    if (format == 1)
        for (size_t i = 0, erste = U16(daten_, ort + 2); i < anzahl && erste + i < 0x10000; i++)
            setze(erste + i, U16(daten_, ort + 6 + 2 * i));
    if (format != 2)
        return klassen;
    // Overlapping ranges could make a small damaged table cost billions of steps, so together they
    // may cover no more than the 65536 glyphs that there can be.
    size_t summe = 0;
    for (size_t satz = ort + 4; anzahl > 0; anzahl--, satz += 6) {
        size_t erste = U16(daten_, satz), letzte = U16(daten_, satz + 2);
        summe += letzte >= erste ? letzte - erste + 1 : 0;
        if (summe > 0x10000)
            return {};
        for (size_t glyphe = erste; glyphe <= letzte; glyphe++)
            setze(glyphe, U16(daten_, satz + 4));
    }
    return klassen;
}

bool Glyphenklassen::UebergehtNachKlasse(uint16_t flag, uint16_t markensatz, uint16_t glyphe) const {
    enum { Buchstaben = 2, Ligaturen = 4, Marken = 8, MitMarkensatz = 16 };
    switch (Von(glyphe)) {
    case Buchstabe:
        return flag & Buchstaben;
    case Ligatur:
        return flag & Ligaturen;
    case Marke:
        break;
    default:
        return false;
    }
    if (flag & Marken)
        return true;
    // A mark set goes before the kind in the high byte. If the set is missing or damaged, every
    // mark is passed over.
    if (flag & MitMarkensatz) {
        const size_t deckung = markensatz < markensaetze_.size() ? markensaetze_[markensatz] : 0;
        return deckung == 0 || Fonts::CoverageIndex(daten_, deckung, glyphe) < 0;
    }
    // With flag 0x0300 only marks of kind 3 count; 0 in the high byte passes over none.
    int art = flag >> 8;
    return art != 0 && art != (glyphe < markenarten_.size() ? markenarten_[glyphe] : 0);
}

} // namespace Tervan::Global::Text
