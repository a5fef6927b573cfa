#pragma once

#include "basis/speicher/Bytes.h"
#include "global/fonts/Tag.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// What `GSUB` and `GPOS` have in common: a list of lookups, and features that name
/// some of them. Offsets count from the start of the font's bytes.
class LayoutTable {
public:
    struct Lookup {
        /// Of the wrapped subtables where the lookup is an extension.
        int Type = 0;
        bool IsExtension = false;
        /// Which glyphs it passes over, as the file says it, and the set of marks that it does see.
        uint16_t Flag = 0;
        uint16_t MarkFilteringSet = 0;
        std::vector<uint32_t> SubOffsets;
    };

    /// Nothing when the font lacks the table, or when it is damaged or of absurd size.
    static std::optional<LayoutTable> Parse(const TrueTypeFont& font, Tag tabelle);

    const std::vector<Lookup>& Lookups() const { return lookups_; }
    /// The indices of a feature's lookups, of all scripts and languages together, ascending.
    /// Those that the table does not have are left out.
    std::span<const uint16_t> LookupsOf(Tag feature) const;
    /// The same for several features.
    std::vector<uint16_t> LookupsOf(std::span<const Tag> features) const;
    bool HasAny() const { return !lookups_.empty() && !features_.empty(); }

private:
    void LiesLookups(std::span<const uint8_t> daten, size_t liste, int erweiterung);
    void LiesFeatures(std::span<const uint8_t> daten, size_t liste);

    std::vector<Lookup> lookups_;
    std::map<Tag, std::vector<uint16_t>> features_;
};

// Coverage tables and class definitions; all raise a range error where the data end.

/// The glyph's place in the coverage table at `ort`, -1 when it is not covered.
int CoverageIndex(std::span<const uint8_t> daten, size_t ort, int glyphe);
/// The glyph's class in the class definition at `ort`; 0 when it has none.
int GlyphClass(std::span<const uint8_t> daten, size_t ort, int glyphe);

/// Calls `was(glyph, index)` for each glyph that the coverage table at `ort` covers.
template <typename F>
void FuerAbgedeckte(std::span<const uint8_t> daten, size_t ort, F&& was) {
    using BigEndian::U16;
    int format = U16(daten, ort);
    int anzahl = U16(daten, ort + 2);
    if (format == 1) {
        for (int i = 0; i < anzahl; i++)
            was(int{U16(daten, ort + 4 + 2 * size_t(i))}, i);
    } else if (format == 2) {
        // Overlapping ranges must not multiply the work: a sound table names each glyph once.
        int rest = 0x10000;
        for (size_t satz = ort + 4; anzahl > 0; anzahl--, satz += 6) {
            int ende = U16(daten, satz + 2);
            int index = U16(daten, satz + 4);
            for (int glyphe = U16(daten, satz); glyphe <= ende && rest > 0; rest--)
                was(glyphe++, index++);
        }
    }
}

} // namespace Tervan::Global::Fonts
