#pragma once

#include "basis/objekte/Ableitungen.h"
#include "basis/speicher/Bytes.h"
#include "global/fonts/Cmap.h"
#include "global/fonts/GlyfData.h"
#include "global/fonts/Tag.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Global::Fonts {

/// Where a table lies in the font's bytes. The file says so; nothing has tested it.
struct TableEntry {
    Fonts::Tag Tag;
    uint32_t Offset = 0;
    uint32_t Length = 0;
};

/// One component of a composite glyph.
struct GlyphComponent {
    int GlyphId = 0;
    int Dx = 0;
    int Dy = 0;
    double ScaleX = 1;
    double Scale01 = 0;
    double Scale10 = 0;
    double ScaleY = 1;

    bool IsIdentity() const { return ScaleX == 1 && ScaleY == 1 && Scale01 == 0 && Scale10 == 0; }
    bool operator==(const GlyphComponent&) const = default;
};

/// One OpenType font, immutable and shared by any number of threads. Opening it
/// reads the table directory and a few header values, so that thousands can be
/// listed at start; all else is read from the bytes when somebody asks.
class TrueTypeFont {
public:
    /// Takes sfnt, WOFF and WOFF2. `verzeichnis` is where the table directory begins:
    /// other than 0 only for a face inside a collection.
    static std::shared_ptr<const TrueTypeFont> Parse(Tervan::Bytes daten, size_t verzeichnis = 0);
    TrueTypeFont(const TrueTypeFont&) = delete;
    TrueTypeFont& operator=(const TrueTypeFont&) = delete;

    // Characters and advances -----------------------------------------------

    const Fonts::Cmap& Cmap() const { return Abgeleitet<Fonts::Cmap>(); }
    /// 0 for a code point that the font does not map.
    int GidForCodepoint(char32_t zeichen) const { return Cmap()[zeichen]; }
    /// One glyph for each code point; unpaired surrogates are looked up as themselves.
    std::vector<int> GlyphIdsForText(std::u16string_view text) const;
    /// In font units; 0 for a glyph that does not exist.
    int AdvanceWidth(int glyphe) const;
    int LeftSideBearing(int glyphe) const;
    /// Width of the text with pair kerning, in the unit of `size`.
    double MeasureText(std::u16string_view text, double size) const;

    // Header values, in font units --------------------------------------------

    int UnitsPerEm() const { return unitsPerEm_; }
    int GlyphCount() const { return glyphCount_; }
    int NumberOfHMetrics() const { return numberOfHMetrics_; }
    int Ascender() const { return ascender_; }
    /// Negative below the baseline.
    int Descender() const { return descender_; }
    int IndexToLocFormat() const { return indexToLocFormat_; }
    int XMin() const { return xMin_; }
    int YMin() const { return yMin_; }
    int XMax() const { return xMax_; }
    int YMax() const { return yMax_; }

    // Names -------------------------------------------------------------------

    /// The typographic names where the font has them, else the plain ones.
    std::optional<std::u16string> FamilyName() const;
    std::optional<std::u16string> SubfamilyName() const;
    /// The best string for a name id, English first.
    std::optional<std::u16string> ReadNameRecord(int nameId) const;

    // Tables --------------------------------------------------------------------

    /// All bytes of the file, unpacked. Table offsets count from its start.
    const Tervan::Bytes& Bytes() const { return bytes_; }
    /// Sorted by tag.
    const std::vector<TableEntry>& Tables() const { return tables_; }
    /// Null when the font has no such table.
    const TableEntry* TryGetTable(Tag tag) const;
    /// Where the table begins in `Bytes()`; 0 when the font has no such table.
    size_t TableOffset(Tag tag) const;
    /// The bytes of a table; none when it is missing or reaches beyond the file.
    std::span<const uint8_t> Tabelle(Tag tag) const;

    // Glyph data ------------------------------------------------------------------

    bool HasCffOutlines() const { return TryGetTable("CFF ") && !TryGetTable("glyf"); }
    /// Whether glyphs are chosen by character ids, as in large East Asian fonts.
    bool IsCidKeyedCff() const;
    /// The glyph's bytes in `glyf`, none of them for an empty glyph; nothing when it cannot be located.
    std::optional<std::span<const uint8_t>> TryGlyphLocation(int glyphe) const {
        return glyphs_.Locate(glyphe);
    }
    const GlyfTables& Glyphs() const { return glyphs_; }
    /// The components of a composite glyph, at most 64.
    std::vector<GlyphComponent> CompositeParts(int glyphe) const;
    std::vector<int> CompositeComponents(int glyphe) const;

    // What is derived from a font -----------------------------------------------

    /// A `T` made from this font by the first who asks, see Ableitungen: character map, kerning, shaping
    /// engines.
    template <typename T>
    const T& Abgeleitet() const {
        return ableitungen_.Hole<T>(*this);
    }

private:
    explicit TrueTypeFont(Tervan::Bytes daten) : bytes_(std::move(daten)) {}
    void LiesVerzeichnis(size_t ort);
    void LiesKopfwerte();
    size_t Pflichttabelle(Tag tag) const;
    std::span<const uint8_t> AbTabelle(Tag tag) const;

    Tervan::Bytes bytes_;
    std::vector<TableEntry> tables_;
    int unitsPerEm_ = 0;
    int glyphCount_ = 0;
    int numberOfHMetrics_ = 0;
    int ascender_ = 0;
    int descender_ = 0;
    int indexToLocFormat_ = 0;
    int xMin_ = 0;
    int yMin_ = 0;
    int xMax_ = 0;
    int yMax_ = 0;
    // Tables reach from where they begin to the end of the file.
    std::span<const uint8_t> hmtx_;
    GlyfTables glyphs_;
    Ableitungen ableitungen_; // the last member: they may look at the others to their end
};

} // namespace Tervan::Global::Fonts
