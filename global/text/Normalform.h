#pragma once

#include "global/text/Schriftlauf.h"

#include <vector>

namespace Tervan::Global::Text {

/// A character on its way to a glyph, and its place in the text.
struct Zeichen {
    char32_t Wert = 0;
    int32_t Quelle = 0;
    Zeichenart Art;
};

/// Text can be written in several ways that mean the same: an accent apart or with its letter, two accents in
/// either order. Fonts know one of them.
class Normalform {
public:
    enum Regel {
        /// Characters for which the font has a glyph stay as they are.
        LassGanz,
        /// All that can comes apart and only marks join their letters again: the parts of a vowel sign may
        /// belong to different places.
        Zerlege,
    };
    static void Bilde(const Schriftlauf& lauf, Regel regel, std::vector<Zeichen>& zeichen);
    /// The same, and a glyph for each of them.
    static void BildeGlyphen(const Schriftlauf& lauf, Regel regel, std::vector<Zeichen>& zeichen,
                             Glyphenpuffer& glyphen);
    /// Whether the text may have another form at all.
    static bool IstNoetig(const Schriftlauf& lauf);
    /// The place of a mark among those of one letter, which also says where it stands; 0 for what is no such
    /// mark.
    static int Rang(char32_t zeichen);
};

} // namespace Tervan::Global::Text
