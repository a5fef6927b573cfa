#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

namespace Tervan::Global::Fonts {

class Arbeitsvorrat;
class TrueTypeFont;

/// Pair kerning in font units, from the pair adjustments of `GPOS` and the old `kern`
/// table. Ask the font for it: `font.Abgeleitet<GlyphKerning>()`.
class GlyphKerning {
public:
    explicit GlyphKerning(const TrueTypeFont& font);

    /// What the advance of `links` changes by when `rechts` follows.
    int Between(int links, int rechts) const;
    bool IsEmpty() const { return paare_.empty() && klassenpaare_.empty(); }

private:
    /// A subtable that kerns glyphs by their classes; read where it lies in the font.
    struct ClassPairs {
        size_t Coverage;
        size_t Class1;
        size_t Class2;
        int Class1Count;
        int Class2Count;
        /// Place of the first X advance, and the bytes from one to the next.
        size_t Values;
        size_t ValueStep;
    };

    void LiesGpos(const TrueTypeFont& font, Arbeitsvorrat& vorrat);
    void LiesPaare(size_t ort, Arbeitsvorrat& vorrat);
    void LiesKlassen(size_t ort, Arbeitsvorrat& vorrat);
    void LiesKern(size_t ort, Arbeitsvorrat& vorrat);
    int Wert(const ClassPairs& paare, int links, int rechts) const;

    /// The font's bytes; the font owns this object.
    std::span<const uint8_t> daten_;
    /// By left glyph << 16 | right glyph.
    std::unordered_map<uint32_t, int16_t> paare_;
    std::vector<ClassPairs> klassenpaare_;
};

} // namespace Tervan::Global::Fonts
