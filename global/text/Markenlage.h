#pragma once

#include "global/fonts/GlyphBoundsReader.h"
#include "global/text/Schriftlauf.h"
#include "global/text/ShapedGlyph.h"

namespace Tervan::Global::Text {

/// Where marks stand in a font that doesn't say so: over or under the middle of their letter, without a width
/// of their own. `font.Abgeleitet<Markenlage>()`.
class Markenlage {
public:
    explicit Markenlage(const Fonts::TrueTypeFont& font);

    /// The glyphs stand in text order, with the font's advances.
    void Setze(const Schriftlauf& lauf, std::span<const Zeichenglyphe> herkunft,
               std::span<ShapedGlyph> glyphen) const;

private:
    /// `buchstabe` grows by the mark, so that the next one stands further out.
    void Setze(ShapedGlyph& marke, int rang, Fonts::GlyphBounds& buchstabe) const;

    std::optional<Fonts::GlyphBoundsReader> umrisse_; // none for a font with damaged outlines
    int abstand_;
};

} // namespace Tervan::Global::Text
