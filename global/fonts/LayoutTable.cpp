/*
 * Reads the lookups and features of a layout table into lists and answers questions about coverage
 * and glyph classes straight from the bytes. Parse fills the lookups first, because the features
 * drop indices that lie beyond them. What it keeps of subtables is their offsets, which callers
 * can hand with the same bytes to functions such as CoverageIndex and GlyphClass. Those search by
 * halves and rely on glyphs or ranges in ascending order.
 */
#include "global/fonts/LayoutTable.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/TrueTypeFont.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::Lade;
using BigEndian::U16;
using BigEndian::U32;

namespace {

/// Of subtables, and of lookups named by features. Lists may overlap in the file,
/// so its size alone does not bound them.
constexpr size_t HoechstensEintraege = 65536;

void Vereinige(std::vector<uint16_t>& menge) {
    // std::unique drops equal neighbours, so the sort has to come first: {5, 2, 5} becomes {2, 5}.
    std::sort(menge.begin(), menge.end());
    menge.erase(std::unique(menge.begin(), menge.end()), menge.end());
}

/// The record (first glyph, last glyph, value) whose range holds the glyph, or null.
const uint8_t* Bereich(std::span<const uint8_t> saetze, int glyphe) {
    size_t unten = 0;
    size_t oben = saetze.size() / 6;
    // The record sought lies in [unten, oben). The result points into `saetze` and lives no longer
    // than those bytes.
    while (unten < oben) {
        size_t mitte = (unten + oben) / 2;
        const uint8_t* satz = &saetze[6 * mitte];
        if (glyphe < Lade<uint16_t>(satz))
            oben = mitte;
        else if (glyphe > Lade<uint16_t>(satz + 2))
            unten = mitte + 1;
        else
            return satz;
    }
    return nullptr;
}

} // namespace

std::optional<LayoutTable> LayoutTable::Parse(const TrueTypeFont& font, Tag tag) {
    size_t ort = font.TableOffset(tag);
    if (ort == 0)
        return {};
    try {
        std::span<const uint8_t> daten = font.Bytes();
        LayoutTable tabelle;
        // The type that marks an extension is 7 in `GSUB` and 9 in `GPOS`. Both list offsets count
        // from the start of the table.
        tabelle.LiesLookups(daten, ort + U16(daten, ort + 8), tag == Tag("GSUB") ? 7 : 9);
        tabelle.LiesFeatures(daten, ort + U16(daten, ort + 6));
        return tabelle;
    } catch (const ArgumentOutOfRangeException&) {
        return {};
    } catch (const InvalidDataException&) {
        return {};
    }
}

void LayoutTable::LiesLookups(std::span<const uint8_t> daten, size_t liste, int erweiterung) {
    // One supply for the lookups together, drawn on before the subtables of each are read.
    Arbeitsvorrat vorrat(HoechstensEintraege);
    size_t anzahl = U16(daten, liste);
    for (size_t i = 0; i < anzahl; i++) {
        size_t ort = liste + U16(daten, liste + 2 + 2 * i);
        Lookup lookup{.Type = U16(daten, ort), .IsExtension = U16(daten, ort) == erweiterung};
        lookup.Flag = U16(daten, ort + 2);
        size_t unter = U16(daten, ort + 4);
        vorrat.Nimm(unter);
        constexpr uint16_t mitMarkensatz = 16;
        // The set's number follows the subtable offsets, so its place depends on their count: with
        // 3 of them it is at `ort` + 12.
        if (lookup.Flag & mitMarkensatz)
            lookup.MarkFilteringSet = U16(daten, ort + 6 + 2 * unter);
        for (size_t k = 0; k < unter; k++) {
            size_t stelle = ort + U16(daten, ort + 6 + 2 * k);
            // An extension holds the real type and a 32-bit offset that counts from the extension
            // itself, not from the lookup. Without subtables the lookup keeps the extension type.
            if (lookup.IsExtension) {
                lookup.Type = U16(daten, stelle + 2);
                stelle += U32(daten, stelle + 4);
            }
            // Cutting off the upper bits could turn an offset that is too large into a plausible
            // one; the limit keeps it large.
            lookup.SubOffsets.push_back(static_cast<uint32_t>(std::min<size_t>(stelle, UINT32_MAX)));
        }
        lookups_.push_back(std::move(lookup));
    }
}

void LayoutTable::LiesFeatures(std::span<const uint8_t> daten, size_t liste) {
    Arbeitsvorrat vorrat(HoechstensEintraege);
    size_t anzahl = U16(daten, liste);
    for (size_t satz = liste + 2; anzahl > 0; anzahl--, satz += 6) {
        Tag tag = Tag::AusBytes(Ausschnitt(daten, satz, 4).first<4>());
        size_t ort = liste + U16(daten, satz + 4);
        size_t laenge = U16(daten, ort + 2);
        vorrat.Nimm(laenge);
        // A tag may occur in several records, for instance once per script. Their lookups gather
        // in one list, which is sorted and freed of duplicates after the loop.
        auto& lookups = features_[tag];
        for (size_t k = 0; k < laenge; k++)
            if (uint16_t index = U16(daten, ort + 4 + 2 * k); index < lookups_.size())
                lookups.push_back(index);
    }
    for (auto& [tag, lookups] : features_)
        Vereinige(lookups);
}

// The span points into this table and must not outlive it. A feature that is not there gives an
// empty one.
std::span<const uint16_t> LayoutTable::LookupsOf(Tag tag) const {
    auto stelle = features_.find(tag);
    return stelle != features_.end() ? std::span<const uint16_t>(stelle->second)
                                     : std::span<const uint16_t>();
}

std::vector<uint16_t> LayoutTable::LookupsOf(std::span<const Tag> tags) const {
    std::vector<uint16_t> alle;
    for (Tag tag : tags) {
        auto eigene = LookupsOf(tag);
        alle.insert(alle.end(), eigene.begin(), eigene.end());
    }
    // A lookup named by several features appears once: {1, 4} and {2, 4} give {1, 2, 4}.
    Vereinige(alle);
    return alle;
}

int CoverageIndex(std::span<const uint8_t> daten, size_t ort, int glyphe) {
    int format = U16(daten, ort);
    size_t anzahl = U16(daten, ort + 2);
    if (format == 2) {
        const uint8_t* satz = Bereich(Ausschnitt(daten, ort + 4, 6 * anzahl), glyphe);
        // The value of a record is the index of its first glyph. For the record (10, 14, 3), glyph
        // 12 gives 3 + 12 - 10 = 5.
        return satz ? Lade<uint16_t>(satz + 4) + glyphe - Lade<uint16_t>(satz) : -1;
    }
    if (format != 1)
        return -1;
    // The whole array is cut out at once, since the search below loads from the bare pointer
    // without a check of its own.
    const uint8_t* glyphen = Ausschnitt(daten, ort + 4, 2 * anzahl).data();
    size_t unten = 0;
    for (size_t oben = anzahl; unten < oben;) {
        size_t mitte = (unten + oben) / 2;
        if (Lade<uint16_t>(glyphen + 2 * mitte) < glyphe)
            unten = mitte + 1;
        else
            oben = mitte;
    }
    // The search ends at the first glyph that is not smaller. That can be the end of the array, so
    // the position is tested before it is read.
    return unten < anzahl && Lade<uint16_t>(glyphen + 2 * unten) == glyphe ? static_cast<int>(unten) : -1;
}

int GlyphClass(std::span<const uint8_t> daten, size_t ort, int glyphe) {
    switch (U16(daten, ort)) {
    case 1: {
        int stelle = glyphe - U16(daten, ort + 2);
        // Glyphs in front of the first one give a negative place, which must be ruled out before
        // the cast to size_t. With first glyph 20 and count 5, glyph 22 reads the third class.
        return stelle >= 0 && stelle < U16(daten, ort + 4) ? U16(daten, ort + 6 + 2 * size_t(stelle)) : 0;
    }
    case 2: {
        const uint8_t* satz = Bereich(Ausschnitt(daten, ort + 4, 6 * size_t{U16(daten, ort + 2)}), glyphe);
        return satz ? Lade<uint16_t>(satz + 4) : 0;
    }
    }
    return 0;
}

} // namespace Tervan::Global::Fonts
