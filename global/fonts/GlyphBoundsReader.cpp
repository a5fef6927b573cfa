/*
 * Answers for outlines and boxes through one of two paths, chosen once in Create: CffOutlines if
 * the font has a `CFF ` table to draw from, otherwise the `glyf` data. Damage in a single glyph
 * becomes an empty answer here, while a bad `CFF ` table already fails in Create.
 */
#include "global/fonts/GlyphBoundsReader.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/GlyfOutlines.h"
#include "global/fonts/VariableFont.h"

namespace Tervan::Global::Fonts {

using BigEndian::S16;

GlyphBoundsReader GlyphBoundsReader::Create(std::shared_ptr<const TrueTypeFont> font) {
    if (!font)
        throw ArgumentNullException(u"font");
    GlyphBoundsReader leser(std::move(font));
    // Outlines that vary are drawn with the font's own values.
    if (!leser.font_->HasCffOutlines() && leser.font_->TryGetTable("CFF2"))
        leser.font_ = TrueTypeFont::Parse(VariableFont::Instantiate(*leser.font_, {}));
    if (leser.font_->HasCffOutlines())
        leser.cff_.emplace(leser.font_->Tabelle("CFF "));
    return leser;
}

/// A damaged glyph is one without an outline.
template <typename F>
static auto OhneFehler(F&& lies) -> decltype(lies()) {
    try {
        return lies();
    } catch (const InvalidDataException&) {
    } catch (const ArgumentOutOfRangeException&) {
    }
    // Becomes false for an outline and an empty value for a box. Exceptions of other kinds pass
    // through.
    return {};
}

bool GlyphBoundsReader::TryGetOutline(int glyphe, IGlyphOutlineSink& ziel) const {
    if (glyphe < 0 || glyphe >= font_->GlyphCount())
        return false;
    return OhneFehler(
        [&] { return cff_ ? cff_->Feed(glyphe, ziel) : GlyfOutlines(font_->Glyphs()).Feed(glyphe, ziel); });
}

std::optional<GlyphBounds> GlyphBoundsReader::TryGetBounds(int glyphe) const {
    if (glyphe < 0 || glyphe >= font_->GlyphCount())
        return {};
    if (!cff_) {
        auto glyf = font_->TryGlyphLocation(glyphe);
        // The glyph header takes ten bytes: the number of contours, then the four box values. The
        // box is the one the font states, not one measured from the points.
        if (!glyf || glyf->size() < 10)
            return {};
        return GlyphBounds{S16(*glyf, 2), S16(*glyf, 4), S16(*glyf, 6), S16(*glyf, 8)};
    }
    auto box = OhneFehler([&] { return cff_->Bounds(glyphe); });
    if (!box)
        return {};
    // CFF glyphs state no box, so it comes from the curves and may have fractions: 6.6 becomes 7.
    auto runde = [](double wert) { return GanzInt(RundeGerade(wert)); };
    return GlyphBounds{runde(box->XMin), runde(box->YMin), runde(box->XMax), runde(box->YMax)};
}

} // namespace Tervan::Global::Fonts
