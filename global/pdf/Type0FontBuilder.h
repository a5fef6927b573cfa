#pragma once

#include "global/fonts/TrueTypeFont.h"
#include "global/pdf/PdfObject.h"

#include <map>

namespace Tervan::Global::Pdf {

/// What glyphs stand for where their font does not tell, such as ligatures.
using GlyphTexts = std::map<int, std::u16string>;

/// Describes a font as PDF files do: by a Type0 font whose text consists of codes of two
/// bytes, and four objects behind it.
class Type0FontBuilder {
public:
    struct NumberedObject {
        PdfObjectId Id;
        PdfObject Object;
    };
    /// Five objects, numbered one after the other from `firstObjectNumber` on. Pages refer to the first.
    static std::vector<NumberedObject> Build(const Fonts::TrueTypeFont& font, int firstObjectNumber,
                                             bool compress, const GlyphTexts& texts = {});

    /// The font's PostScript name behind six letters that tell subsets of a font apart.
    static std::string ComposeBaseFont(const Fonts::TrueTypeFont& font);
    /// Tells readers what text the codes stand for. `cids` are the codes of the glyphs where they are not
    /// their numbers.
    static std::string BuildToUnicode(const Fonts::TrueTypeFont& font,
                                      const std::optional<std::vector<int>>& cids, const GlyphTexts& texts);
};

} // namespace Tervan::Global::Pdf
