#include "global/pdf/FontEmbedder.h"

#include "basis/Ausnahme.h"
#include "global/fonts/VariableFont.h"
#include "global/pdf/CffSubsetter.h"

namespace Tervan::Global::Pdf {

using Fonts::TrueTypeFont;
using Fonts::VariableFont;

namespace {

/// Readers of PDF files know nothing of fonts that vary.
FontEmbedder::Font Festgelegt(const FontEmbedder::Font& font) {
    if (!VariableFont::IsVariable(*font))
        return font;
    try {
        return TrueTypeFont::Parse(VariableFont::Instantiate(*font, {}));
    } catch (const Ausnahme&) {
        return font; // its outlines may be sound all the same
    }
}

/// Null for bytes that are no font.
FontEmbedder::Font Versuche(const Bytes& datei) {
    try {
        return TrueTypeFont::Parse(datei);
    } catch (const Ausnahme&) {
        return nullptr;
    }
}

/// Null when the font cannot be cut. All glyphs keep their numbers and so their character ids.
FontEmbedder::Font CidKeyedSubset(const TrueTypeFont& font, std::span<const int> usedGids) {
    try {
        auto teil = TrueTypeFont::Parse(CffSubsetter::Subset(font, usedGids));
        return teil->IsCidKeyedCff() && teil->GlyphCount() == font.GlyphCount() ? teil : nullptr;
    } catch (const Ausnahme&) {
        return nullptr;
    }
}

EmbeddedFontResult Result(FontEmbedder::Font font, GlyphMap codes, int firstObjectNumber, bool compress,
                          const GlyphTexts& texts) {
    auto objekte = Type0FontBuilder::Build(*font, firstObjectNumber, compress, texts);
    PdfReference erstes{objekte.front().Id};
    int naechste = firstObjectNumber + static_cast<int>(objekte.size());
    return {erstes, std::move(objekte), naechste, std::move(font), std::move(codes)};
}

} // namespace

EmbeddedFontResult FontEmbedder::Embed(const Font& program, std::span<const int> usedGids,
                                       int firstObjectNumber, bool compress, const GlyphTexts& texts) {
    Font font = Festgelegt(program);
    if (font->IsCidKeyedCff()) {
        Font teil = CidKeyedSubset(*font, usedGids);
        return EmbedWholeFont(teil ? teil : font, firstObjectNumber, compress);
    }
    auto [bytes, glyphen] = TrueTypeSubsetter::SubsetWithMap(*font, usedGids);
    Font teil = Versuche(bytes);
    if (!teil)
        return EmbedWholeFont(font, firstObjectNumber, compress, texts);
    GlyphTexts neue;
    for (auto& [glyphe, text] : texts)
        if (auto neu = glyphen.Find(glyphe))
            neue.emplace(*neu, text);
    return Result(std::move(teil), std::move(glyphen), firstObjectNumber, compress, neue);
}

EmbeddedFontResult FontEmbedder::EmbedWholeFont(Font font, int firstObjectNumber, bool compress,
                                                const GlyphTexts& texts) {
    if (auto datei = TrueTypeSubsetter::WholeFont(*font); datei != font->Bytes())
        font = TrueTypeFont::Parse(datei);
    GlyphMap codes = GlyphMap::Identity(font->GlyphCount());
    if (auto cids = CffSubsetter::TryReadGidToCid(*font))
        for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe++)
            codes.Set(glyphe, (*cids)[size_t(glyphe)]);
    return Result(std::move(font), std::move(codes), firstObjectNumber, compress, texts);
}

} // namespace Tervan::Global::Pdf
