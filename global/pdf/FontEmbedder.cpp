#include "global/pdf/FontEmbedder.h"

#include "basis/Ausnahme.h"
#include "global/fonts/VariableFont.h"
#include "global/pdf/CffSubsetter.h"

namespace Tervan::Global::Pdf {

using Fonts::TrueTypeFont;
using Fonts::VariableFont;

namespace {

using Font = std::shared_ptr<const TrueTypeFont>;

/// The font in the file that `baue` makes; null when that fails or is no font.
template <typename F>
Font Versuche(F&& baue) {
    try {
        return TrueTypeFont::Parse(baue());
    } catch (const Ausnahme&) {
        return nullptr;
    }
}

EmbeddedFontResult Result(Font font, GlyphMap codes, int firstObjectNumber, bool compress,
                          const GlyphTexts& texts) {
    auto objekte = Type0FontBuilder::Build(*font, firstObjectNumber, compress, texts);
    PdfReference erstes{objekte.front().Id};
    int naechste = firstObjectNumber + static_cast<int>(objekte.size());
    return {erstes, std::move(objekte), naechste, std::move(font), std::move(codes)};
}

/// All glyphs keep their numbers and so their character ids.
EmbeddedFontResult EmbedCidKeyedSubset(const TrueTypeFont& font, std::span<const int> usedGids,
                                       int firstObjectNumber, bool compress) {
    Font teil = Versuche([&] { return CffSubsetter::Subset(font, usedGids); });
    bool gut = teil && teil->IsCidKeyedCff() && teil->GlyphCount() == font.GlyphCount();
    return FontEmbedder::EmbedWholeFont(gut ? *teil : font, firstObjectNumber, compress);
}

} // namespace

EmbeddedFontResult FontEmbedder::Embed(const TrueTypeFont& program, std::span<const int> usedGids,
                                       int firstObjectNumber, bool compress, const GlyphTexts& texts) {
    // Readers of PDF files know nothing of fonts that vary.
    Font feste;
    if (VariableFont::IsVariable(program))
        feste = Versuche([&] { return VariableFont::Instantiate(program, {}); });
    const TrueTypeFont& font = feste ? *feste : program;

    if (font.IsCidKeyedCff())
        return EmbedCidKeyedSubset(font, usedGids, firstObjectNumber, compress);
    auto schnitt = TrueTypeSubsetter::SubsetWithMap(font, usedGids);
    Font teil = Versuche([&] { return schnitt.Font; });
    if (!teil)
        return EmbedWholeFont(font, firstObjectNumber, compress, texts);
    GlyphTexts neue;
    for (auto& [glyphe, text] : texts)
        if (auto neu = schnitt.Glyphs.Find(glyphe))
            neue.emplace(*neu, text);
    return Result(std::move(teil), std::move(schnitt.Glyphs), firstObjectNumber, compress, neue);
}

EmbeddedFontResult FontEmbedder::EmbedWholeFont(const TrueTypeFont& font, int firstObjectNumber,
                                                bool compress, const GlyphTexts& texts) {
    GlyphMap codes = GlyphMap::Identity(font.GlyphCount());
    if (auto cids = CffSubsetter::TryReadGidToCid(font))
        for (int glyphe = 0; glyphe < font.GlyphCount(); glyphe++)
            codes.Set(glyphe, (*cids)[size_t(glyphe)]);
    return Result(TrueTypeFont::Parse(TrueTypeSubsetter::WholeFont(font)), std::move(codes),
                  firstObjectNumber, compress, texts);
}

} // namespace Tervan::Global::Pdf
