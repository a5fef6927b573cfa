/*
 * Turns a parsed font into the numbered objects of a PDF file, together with the codes by which
 * text shows its glyphs. Embed first pins a font that varies, then takes one of two ways: fonts
 * with character ids are addressed by those ids, others by the glyph numbers of the new font. When
 * cutting yields no usable font, both ways end in EmbedWholeFont. The map of codes is keyed by old
 * glyph numbers, the texts handed to the builder by new ones.
 */
#include "global/pdf/FontEmbedder.h"

#include "basis/fehler/Ausnahme.h"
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
    // Objects are numbered in a row with the one for pages in front, so the next free number is
    // the first plus their count: 7 and five objects give 12. Build has to run before font is
    // moved away.
    auto objekte = Type0FontBuilder::Build(*font, firstObjectNumber, compress, texts);
    PdfReference erstes{objekte.front().Id};
    int naechste = firstObjectNumber + static_cast<int>(objekte.size());
    return {erstes, std::move(objekte), naechste, std::move(font), std::move(codes)};
}

/// What glyphs stand for, by their numbers in the new font.
GlyphTexts Umbenannt(const GlyphTexts& texts, const GlyphMap& neue) {
    GlyphTexts umbenannte;
    for (auto& [glyphe, text] : texts)
        if (auto neu = neue.Find(glyphe))
            umbenannte.emplace(*neu, text);
    return umbenannte;
}

/// Text names the glyphs by their character ids, which they keep.
std::optional<EmbeddedFontResult> EmbedCidKeyedSubset(const TrueTypeFont& font, std::span<const int> usedGids,
                                                      int firstObjectNumber, bool compress,
                                                      const GlyphTexts& texts) {
    // Set from inside the function that makes the font, since Versuche hands out the font alone.
    // Once teil is not null, neue is set too.
    std::optional<GlyphMap> neue;
    Font teil = Versuche([&] {
        auto schnitt = TrueTypeSubsetter::SubsetCidKeyed(font, usedGids);
        neue = std::move(schnitt.Glyphs);
        return schnitt.Font;
    });
    auto cids = teil ? CffSubsetter::TryReadGidToCid(*teil) : std::nullopt;
    if (!cids)
        return {};
    GlyphMap codes(font.GlyphCount());
    for (int glyphe = 0; glyphe < font.GlyphCount(); glyphe++)
        if (auto neu = neue->Find(glyphe)) {
            if (size_t(*neu) >= cids->size())
                return {}; // two tables of a damaged font count its glyphs differently
            // If old glyph 500 became glyph 3, and entry 3 of the new font is id 812, text shows
            // the glyph by 812.
            codes.Set(glyphe, (*cids)[size_t(*neu)]);
        }
    return Result(std::move(teil), std::move(codes), firstObjectNumber, compress, Umbenannt(texts, *neue));
}

} // namespace

EmbeddedFontResult FontEmbedder::Embed(const TrueTypeFont& program, std::span<const int> usedGids,
                                       int firstObjectNumber, bool compress, const GlyphTexts& texts) {
    // Readers of PDF files know nothing of fonts that vary.
    Font feste;
    if (VariableFont::IsVariable(program))
        feste = Versuche([&] { return VariableFont::Instantiate(program, {}); });
    // feste has to live until the end, as font may refer to what it holds.
    const TrueTypeFont& font = feste ? *feste : program;

    if (font.IsCidKeyedCff()) {
        auto teil = EmbedCidKeyedSubset(font, usedGids, firstObjectNumber, compress, texts);
        return teil ? std::move(*teil) : EmbedWholeFont(font, firstObjectNumber, compress, texts);
    }
    auto schnitt = TrueTypeSubsetter::SubsetWithMap(font, usedGids);
    Font teil = Versuche([&] { return schnitt.Font; });
    if (!teil)
        return EmbedWholeFont(font, firstObjectNumber, compress, texts);
    // Reads the map before the next line moves it into the result.
    auto neue = Umbenannt(texts, schnitt.Glyphs);
    return Result(std::move(teil), std::move(schnitt.Glyphs), firstObjectNumber, compress, neue);
}

EmbeddedFontResult FontEmbedder::EmbedWholeFont(const TrueTypeFont& font, int firstObjectNumber,
                                                bool compress, const GlyphTexts& texts) {
    GlyphMap codes = GlyphMap::Identity(font.GlyphCount());
    if (auto cids = CffSubsetter::TryReadGidToCid(font))
        for (int glyphe = 0; glyphe < font.GlyphCount(); glyphe++)
            codes.Set(glyphe, (*cids)[size_t(glyphe)]);
    // The glyphs keep their numbers here, so texts needs no renaming. If this font does not parse
    // either, the error goes to the caller.
    return Result(TrueTypeFont::Parse(TrueTypeSubsetter::WholeFont(font)), std::move(codes),
                  firstObjectNumber, compress, texts);
}

} // namespace Tervan::Global::Pdf
