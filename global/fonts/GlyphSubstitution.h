#pragma once

#include "global/fonts/Tag.h"

#include <span>
#include <unordered_map>
#include <vector>

namespace Tervan::Global::Fonts {

class Arbeitsvorrat;
class TrueTypeFont;

/// Forms ligatures from the `GSUB` table, for shapers that place glyphs on their own.
class GlyphSubstitution {
public:
    /// A glyph and the stretch of the given glyphs that it stands for.
    struct Run {
        int Glyph = 0;
        int FirstIndex = 0;
        int Length = 1;
        bool operator==(const Run&) const = default;
    };

    /// Takes the ligatures of these features in any script.
    GlyphSubstitution(const TrueTypeFont& font, std::span<const Tag> features);
    explicit GlyphSubstitution(const TrueTypeFont& font);

    bool IsEmpty() const { return ligaturen_.empty(); }
    /// Joins until nothing more can be joined; of two ligatures that fit, the longer one.
    std::vector<Run> Apply(std::span<const int> glyphen) const;

private:
    struct Ligature {
        /// The glyphs that must follow the first.
        std::vector<uint16_t> Components;
        int Glyph = 0;
    };

    void LiesLigaturen(std::span<const uint8_t> daten, size_t ort, Arbeitsvorrat& vorrat);
    const Ligature* Passende(std::span<const Run> laeufe) const;

    /// By first glyph, longest first.
    std::unordered_map<int, std::vector<Ligature>> ligaturen_;
    /// Components behind the first, at most.
    size_t laengste_ = 0;
};

} // namespace Tervan::Global::Fonts
