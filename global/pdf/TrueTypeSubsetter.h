#pragma once

#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Pdf {

/// What the glyphs of one font are called in another.
class GlyphMap {
public:
    /// Every glyph keeps its number.
    static GlyphMap Identity(int glyphCount);
    /// No glyph of the first font is in the other, until it is set.
    explicit GlyphMap(int glyphCount) : neue_(static_cast<size_t>(glyphCount), Fehlt) {}

    void Set(int glyph, int neu) { neue_[static_cast<size_t>(glyph)] = neu; }
    std::optional<int> Find(int glyph) const {
        bool da = glyph >= 0 && static_cast<size_t>(glyph) < neue_.size() && neue_[size_t(glyph)] != Fehlt;
        return da ? std::optional(neue_[size_t(glyph)]) : std::nullopt;
    }

private:
    static constexpr int Fehlt = -1;
    std::vector<int> neue_;
};

/// Cuts fonts down to the glyphs that a document uses.
class TrueTypeSubsetter {
public:
    struct Subset {
        Bytes Font;
        GlyphMap Glyphs;
    };
    /// Never fails: a font that cannot be cut comes back whole. Glyphs that the font does not have are
    /// passed over.
    static Subset SubsetWithMap(const Fonts::TrueTypeFont& font, std::span<const int> usedGlyphIds);

    /// The same for a font whose glyphs have character ids, which text in PDF files names them by: only the
    /// used glyphs remain. A font that cannot be cut raises an InvalidDataException or a range error.
    static Subset SubsetCidKeyed(const Fonts::TrueTypeFont& font, std::span<const int> usedGlyphIds);

    /// These glyphs, the one for missing characters, and all that they are made of, ascending.
    static std::vector<int> ComputeClosure(const Fonts::TrueTypeFont& font,
                                           std::span<const int> usedGlyphIds);
    /// The font as a file of its own. Only faces of collections are copied for it.
    static Bytes WholeFont(const Fonts::TrueTypeFont& font);

private:
    static Subset Rebuild(const Fonts::TrueTypeFont& font, std::span<const int> usedGlyphIds);
};

} // namespace Tervan::Global::Pdf
