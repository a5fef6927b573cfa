/*
 * Turns the characters of a run into glyph entries, one for each, with their index as source and
 * flags for the invisible ones.
 */
#include "global/text/Schriftlauf.h"

namespace Tervan::Global::Text {

void Schriftlauf::BildeGlyphen(Glyphenpuffer& glyphen) const {
    auto ziel = glyphen.Beginne(Text.size());
    for (size_t i = 0; i < Text.size(); i++)
        ziel[i] = Arten.empty() ? Zeichenglyphe(static_cast<uint16_t>(Cmap[Text[i]]), static_cast<int32_t>(i))
                                : Stelle(Text[i], Arten[i], static_cast<int32_t>(i));
}

Zeichenglyphe Schriftlauf::Stelle(char32_t zeichen, Zeichenart art, int32_t quelle) const {
    Zeichenglyphe stelle(Glyphe(zeichen, art), quelle);
    if (!art.IstUnsichtbar())
        return stelle;
    // Some say something about their neighbours, so that lookups must see them.
    bool spricht = zeichen == U'\u034F' || (zeichen >= 0x180B && zeichen <= 0x180F) || zeichen >= 0xE0000;
    // U+200C becomes Unsichtbar, Verzichtbar and NonJoiner, while U+034F is only Unsichtbar.
    // Visible characters have returned before this, with their state untouched.
    stelle.Zustand =
        static_cast<uint8_t>(Zeichenglyphe::Unsichtbar | (spricht ? 0 : Zeichenglyphe::Verzichtbar) |
                             (zeichen == U'\u200D' ? Zeichenglyphe::Joiner : 0) |
                             (zeichen == U'\u200C' ? Zeichenglyphe::NonJoiner : 0));
    return stelle;
}

} // namespace Tervan::Global::Text
