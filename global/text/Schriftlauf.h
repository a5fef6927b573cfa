#pragma once

#include "global/fonts/Cmap.h"
#include "global/text/Glyphenpuffer.h"
#include "global/text/Zeichendaten.h"

#include <span>
#include <string_view>

namespace Tervan::Global::Text {

/// Neighbouring characters of one script and one direction, to be shown in one font.
struct Schriftlauf {
    std::u32string_view Text;
    /// Empty when there is nothing to know: no marks, nothing invisible, nothing from right to left.
    std::span<const Zeichenart> Arten;
    /// The font's.
    const Fonts::Cmap& Cmap;
    bool RechtsNachLinks = false;

    /// The font's own glyph for a character; in right-to-left text that of its mirror image.
    uint16_t Glyphe(char32_t zeichen, Zeichenart art) const {
        if (RechtsNachLinks && art.HatSpiegelbild())
            if (int glyphe = Cmap[Spiegelbild(zeichen)])
                return static_cast<uint16_t>(glyphe);
        return static_cast<uint16_t>(Cmap[zeichen]);
    }
    /// One glyph for each character.
    void BildeGlyphen(Glyphenpuffer& glyphen) const;
    Zeichenglyphe Stelle(char32_t zeichen, Zeichenart art, int32_t quelle) const;
};

} // namespace Tervan::Global::Text
