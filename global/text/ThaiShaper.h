#pragma once

#include "global/text/Schriftlauf.h"

namespace Tervan::Global::Text {

/// For Thai and Lao.
struct ThaiShaper {
    /// As for other scripts, but SARA AM is taken apart: its ring stands on the consonant, below
    /// the tone mark that is written before it.
    static void BildeGlyphen(const Schriftlauf& lauf, Glyphenpuffer& glyphen);
};

} // namespace Tervan::Global::Text
