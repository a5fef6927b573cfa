#pragma once

#include "global/fonts/CffData.h"
#include "global/fonts/GlyphOutlineSink.h"

namespace Tervan::Global::Fonts {

/// Draws the glyphs of a `CFF ` table, which must outlive this object.
class CffOutlines {
public:
    /// Raises an InvalidDataException for a table that cannot be used at all.
    explicit CffOutlines(std::span<const uint8_t> tabelle);

    /// Whether the glyphs are keyed by character ids, as in large East Asian fonts.
    bool IsCidKeyed() const { return cidKeyed_; }

    // Both raise an InvalidDataException or a range error for a damaged glyph, and are
    // false for one that draws nothing.

    bool Feed(int glyphe, IGlyphOutlineSink& ziel) const;
    /// Smallest and largest coordinates of the outline itself, not of its control points.
    struct Box {
        double XMin, YMin, XMax, YMax;
    };
    std::optional<Box> Bounds(int glyphe) const;

private:
    void LiesFontDicts(const CffDict& topDict);
    CffIndex LokaleSubrs(const CffDict& dict) const;
    template <typename Ziel>
    bool Run(int glyphe, Ziel& ziel) const;

    std::span<const uint8_t> tabelle_;
    CffIndex charStrings_;
    CffIndex globaleSubrs_;
    /// One for each Font DICT; a font that is not keyed by character ids has one.
    std::vector<CffIndex> lokaleSubrs_;
    bool cidKeyed_ = false;
    FdSelect fdSelect_;
};

} // namespace Tervan::Global::Fonts
