#pragma once

#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Pdf {

/// Cuts fonts with a `CFF ` table down to the glyphs that a document uses, and tells how
/// documents name the glyphs of such fonts.
class CffSubsetter {
public:
    /// The font with these glyphs and the one for missing characters. All others become empty, so none
    /// changes its number. A font that cannot be cut raises an InvalidDataException or a range error.
    static Bytes Subset(const Fonts::TrueTypeFont& font, std::span<const int> usedGlyphIds);

    /// The `CFF ` table of a font whose glyphs have character ids, with these glyphs alone. They are numbered
    /// anew and keep their ids. The first must be glyph 0.
    static std::vector<uint8_t> CutCidKeyed(const Fonts::TrueTypeFont& font, std::span<const int> glyphs);

    /// The character id of each glyph; nothing for a font whose glyphs have none.
    static std::optional<std::vector<int>> TryReadGidToCid(const Fonts::TrueTypeFont& font);

    /// Whose character ids they are.
    struct CidSystemInfo {
        std::string Registry, Ordering;
        int Supplement = 0;
    };
    static std::optional<CidSystemInfo> TryReadCidSystemInfo(const Fonts::TrueTypeFont& font);
};

} // namespace Tervan::Global::Pdf
