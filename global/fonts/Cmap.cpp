/*
 * Builds a map from code points to glyphs out of the bytes of a font. The constructors pick one
 * subtable by rank, Lies chooses a reader by its format number, and each reader hands its pairs to
 * Setze, which alone fills the two page vectors. A missing table or a format without a reader
 * leaves the map empty, so lookups give 0. Pruefe makes the same choice of subtable, but for the
 * formats 4, 6 and 12 it checks only that the parts the reader must have are there.
 */
#include "global/fonts/Cmap.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

namespace {

using BigEndian::S16;
using BigEndian::U16;
using BigEndian::U32;

/// Overlapping segments could name each code many thousand times. No sound
/// subtable comes near this number.
constexpr size_t HoechstensCodes = 0x40000;

// Pairs that are not named get rank 0 and still serve when the font has nothing better.
int Rang(uint16_t plattform, uint16_t kodierung) {
    if (plattform == 3)
        return kodierung == 10 ? 3 : kodierung == 1 ? 2 : 0;
    return plattform == 0 ? 1 : 0;
}

/// From the start of the best subtable to the end of the file; empty when there is none.
std::span<const uint8_t> BesteUntertabelle(std::span<const uint8_t> daten, size_t ort) {
    // The size is compared before the subtraction, which would wrap around for an `ort` behind the
    // end.
    if (ort == 0 || ort > daten.size() || daten.size() - ort < 4)
        return {};
    std::span<const uint8_t> beste;
    // Starting at -1 lets a subtable of rank 0 win. Among equal ranks the first one stays.
    int besterRang = -1;
    size_t anzahl = U16(daten, ort + 2);
    for (size_t satz = ort + 4; anzahl > 0 && satz + 8 <= daten.size(); anzahl--, satz += 8) {
        int rang = Rang(U16(daten, satz), U16(daten, satz + 2));
        // Offsets count from the start of the table. One that leads out of the data is skipped
        // before its rank is noted, so it cannot keep out a lower rank.
        size_t unter = ort + U32(daten, satz + 4);
        if (rang <= besterRang || unter >= daten.size())
            continue;
        besterRang = rang;
        beste = daten.subspan(unter);
    }
    return beste;
}

} // namespace

Cmap::Cmap(const TrueTypeFont& font) : Cmap(font.Bytes(), font.TableOffset("cmap")) {}

Cmap::Cmap(std::span<const uint8_t> daten, size_t ort) {
    if (auto tabelle = BesteUntertabelle(daten, ort); !tabelle.empty())
        Lies(tabelle);
}

void Cmap::Lies(std::span<const uint8_t> tabelle) {
    switch (U16(tabelle, 0)) {
    case 0:
        return LiesFormat0(tabelle);
    case 2:
        return LiesFormat2(tabelle);
    case 4:
        return LiesFormat4(tabelle);
    case 6:
        return LiesFormat6(tabelle);
    case 12:
        return LiesFormat12(tabelle);
    }
}

void Cmap::Pruefe(std::span<const uint8_t> daten, size_t ort) {
    auto tabelle = BesteUntertabelle(daten, ort);
    if (tabelle.empty())
        return;
    switch (U16(tabelle, 0)) {
    case 4:
        // Four arrays of `breite` bytes each, behind 14 bytes of header and with 2 bytes of
        // padding. The glyph list is not included, as LiesFormat4 takes words beyond the end for
        // 0.
        Ausschnitt(tabelle, 0, 16 + 4 * size_t{U16(tabelle, 6)});
        return;
    case 6:
        Ausschnitt(tabelle, 0, 10 + 2 * size_t{U16(tabelle, 8)});
        return;
    case 12:
        // The group loop stops at the end of the data, so only the number of groups has to be
        // readable.
        U32(tabelle, 12);
        return;
    default:
        // Rare, small, or not read at all.
        Cmap(daten, ort);
    }
}

void Cmap::LiesFormat0(std::span<const uint8_t> tabelle) {
    if (tabelle.size() < 262)
        throw InvalidDataException(u"sfnt: cmap Format 0 zu kurz.");
    for (uint32_t code = 0; code < 256; code++)
        if (uint8_t glyphe = tabelle[6 + code])
            Setze(code, glyphe);
}

void Cmap::LiesFormat2(std::span<const uint8_t> tabelle) {
    size_t codes = 0;
    for (uint32_t erstes = 0; erstes < 256; erstes++) {
        // 518 is 6 bytes of header plus 256 keys of 2 bytes. Keys are rounded down to whole
        // subheaders of 8 bytes: key 8 leads to 526.
        size_t kopf = 518 + U16(tabelle, 6 + 2 * erstes) / 8 * 8;
        uint32_t firstCode = U16(tabelle, kopf);
        uint32_t entryCount = U16(tabelle, kopf + 2);
        uint32_t idDelta = U16(tabelle, kopf + 4);
        // The offset counts from its own field: in the subheader at 518, an offset of 10 gives 524
        // + 10 = 534.
        size_t glyphen = kopf + 6 + U16(tabelle, kopf + 6);
        auto bilde = [&](uint32_t code, uint32_t eintrag) {
            // The delta applies only to entries other than 0; 0 means no glyph.
            if (uint32_t wert = U16(tabelle, glyphen + 2 * eintrag))
                Setze(code, (wert + idDelta) & 0xFFFF);
        };
        if (kopf == 518) { // the subheader of the codes with one byte
            if (erstes >= firstCode && erstes < firstCode + entryCount)
                bilde(erstes, erstes - firstCode);
            continue;
        }
        // First byte 0x81 with firstCode 0x40 starts at 0x8140. `codes` runs on over all first
        // bytes, because many of them may share one large subheader.
        for (uint32_t k = 0; k < entryCount && codes < HoechstensCodes; k++, codes++)
            bilde(firstCode + 256 * erstes + k, k);
    }
}

void Cmap::LiesFormat4(std::span<const uint8_t> tabelle) {
    // Twice the number of segments, that is, the length of each array in bytes; `i` therefore
    // steps by 2.
    size_t breite = U16(tabelle, 6);
    size_t codes = 0;
    for (size_t i = 0; i + 1 < breite; i += 2) {
        uint32_t ende = U16(tabelle, 14 + i);
        uint32_t anfang = U16(tabelle, 16 + breite + i);
        uint32_t idDelta = U16(tabelle, 16 + 2 * breite + i);
        size_t bereich = 16 + 3 * breite + i;
        uint32_t idRangeOffset = U16(tabelle, bereich);
        // 0xFFFF only closes the segment list and is never mapped.
        for (uint32_t code = anfang; code <= ende && code != 0xFFFF; code++) {
            if (++codes > HoechstensCodes)
                return;
            // The delta is added modulo 65536 by the mask below: 'a' (97) with delta 65449 gives
            // 65546, which is glyph 10.
            uint32_t glyphe = code + idDelta;
            if (idRangeOffset != 0) {
                size_t wort = bereich + idRangeOffset + 2 * (code - anfang);
                uint32_t wert = wort + 2 <= tabelle.size() ? U16(tabelle, wort) : 0;
                glyphe = wert == 0 ? 0 : wert + idDelta;
            }
            if (glyphe &= 0xFFFF)
                Setze(code, glyphe);
        }
    }
}

void Cmap::LiesFormat6(std::span<const uint8_t> tabelle) {
    uint32_t firstCode = U16(tabelle, 6);
    uint32_t entryCount = U16(tabelle, 8);
    for (uint32_t i = 0; i < entryCount; i++)
        if (uint16_t glyphe = U16(tabelle, 10 + 2 * i))
            Setze(firstCode + i, glyphe);
}

void Cmap::LiesFormat12(std::span<const uint8_t> tabelle) {
    size_t gruppen = U32(tabelle, 12);
    size_t codes = 0;
    for (size_t ort = 16; gruppen > 0 && ort + 12 <= tabelle.size(); gruppen--, ort += 12) {
        uint32_t anfang = U32(tabelle, ort);
        // The limit keeps `code` from wrapping around at the top of 32 bits, and it bounds the
        // number of pages that Setze creates.
        uint32_t ende = std::min<uint32_t>(U32(tabelle, ort + 4), 0x10FFFF);
        uint32_t glyphe = U32(tabelle, ort + 8);
        for (uint32_t code = anfang; code <= ende; code++, glyphe++) {
            if (++codes > HoechstensCodes)
                return;
            Setze(code, glyphe);
        }
    }
}

// A later mapping of the same code point replaces the earlier one.
void Cmap::Setze(uint32_t zeichen, uint32_t glyphe) {
    // No font has glyphs beyond 16 bits: such a mapping names none.
    if (glyphe > 0xFFFF)
        glyphe = 0;
    size_t seite = zeichen / Seitenlaenge;
    if (seite >= seiten_.size())
        seiten_.resize(seite + 1);
    if (seiten_[seite] == 0) {
        // The place is taken before the vector grows. As `glyphen_` starts with one empty page,
        // the first new page gets place 1, and 0 keeps its meaning of no page.
        seiten_[seite] = static_cast<uint16_t>(glyphen_.size() / Seitenlaenge);
        glyphen_.resize(glyphen_.size() + Seitenlaenge);
    }
    glyphen_[seiten_[seite] * Seitenlaenge + zeichen % Seitenlaenge] = static_cast<uint16_t>(glyphe);
}

} // namespace Tervan::Global::Fonts
