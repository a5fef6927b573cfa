#pragma once

#include "global/pdf/TrueTypeSubsetter.h"
#include "global/pdf/Type0FontBuilder.h"

namespace Tervan::Global::Pdf {

struct EmbeddedFontResult {
    /// The object that pages refer to.
    PdfReference Type0Reference;
    std::vector<Type0FontBuilder::NumberedObject> Objects;
    int NextObjectNumber;
    /// The font that is really in the file.
    std::shared_ptr<const Fonts::TrueTypeFont> SubsetProgram;
    /// The codes by which text shows the glyphs of the original font.
    Pdf::GlyphMap GlyphMap;
};

/// Puts fonts into PDF files.
class FontEmbedder {
public:
    /// With the used glyphs alone, where the font can be cut.
    static EmbeddedFontResult Embed(const Fonts::TrueTypeFont& program, std::span<const int> usedGids,
                                    int firstObjectNumber, bool compress, const GlyphTexts& texts = {});
    static EmbeddedFontResult EmbedWholeFont(const Fonts::TrueTypeFont& font, int firstObjectNumber,
                                             bool compress, const GlyphTexts& texts = {});
};

} // namespace Tervan::Global::Pdf
