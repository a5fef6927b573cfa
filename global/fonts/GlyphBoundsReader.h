#pragma once

#include "global/fonts/CffOutlines.h"
#include "global/fonts/GlyphOutlineSink.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

/// The box around a glyph in font units.
struct GlyphBounds {
    int XMin = 0;
    int YMin = 0;
    int XMax = 0;
    int YMax = 0;
    bool operator==(const GlyphBounds&) const = default;
};

/// Gives the outlines and boxes of a font's glyphs, whatever kind of outlines it has.
/// Immutable; any number of threads may ask at once.
class GlyphBoundsReader {
public:
    /// Raises an InvalidDataException for a font whose `CFF ` table cannot be used.
    static GlyphBoundsReader Create(std::shared_ptr<const TrueTypeFont> font);

    /// Draws the glyph into `ziel`. False when it has no outline or a damaged one; then
    /// the sink may have received a part of it.
    bool TryGetOutline(int glyphe, IGlyphOutlineSink& ziel) const;
    std::optional<GlyphBounds> TryGetBounds(int glyphe) const;

private:
    explicit GlyphBoundsReader(std::shared_ptr<const TrueTypeFont> font) : font_(std::move(font)) {}

    std::shared_ptr<const TrueTypeFont> font_;
    std::optional<CffOutlines> cff_;
};

} // namespace Tervan::Global::Fonts
