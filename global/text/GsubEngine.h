#pragma once

#include "global/fonts/LayoutTable.h"
#include "global/text/Featureliste.h"
#include "global/text/Glyphenpuffer.h"
#include "global/text/Lookupfolge.h"

#include <optional>
#include <span>

namespace Tervan::Global::Fonts {
class TrueTypeFont;
}

namespace Tervan::Global::Text {

/// Replaces glyphs as a font's `GSUB` table says. One for each font, shared by all threads:
/// `font.Abgeleitet<GsubEngine>()`. Lookup flags are not read, so no glyph is ever skipped.
class GsubEngine {
public:
    explicit GsubEngine(const Fonts::TrueTypeFont& font);

    /// The lookups of all these features, each once, in the font's order. Made once and used for
    /// many texts.
    Lookupfolge Folge(std::span<const Fonts::Tag> features) const;
    /// The lookups of one feature after the other.
    Lookupfolge FolgeNacheinander(std::span<const Fonts::Tag> features) const;
    /// Only the lookups that put one glyph in place of another, whatever stands around it.
    Lookupfolge FolgeEinfacher(Fonts::Tag feature) const;

    /// Every new glyph keeps the source of the one it comes from, a ligature that of its first.
    void ApplyTracked(Glyphenpuffer& glyphen, const Lookupfolge& folge) const;

private:
    std::span<const uint8_t> daten_;
    std::optional<Fonts::LayoutTable> tabelle_;
    Featureliste features_;
};

} // namespace Tervan::Global::Text
