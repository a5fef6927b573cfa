#pragma once

#include "global/fonts/LayoutTable.h"
#include "global/text/Featureliste.h"
#include "global/text/Lookupfolge.h"
#include "global/text/ShapedGlyph.h"

#include <optional>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {
class TrueTypeFont;
}

namespace Tervan::Global::Text {

/// Places marks on letters and on each other, and shifts single glyphs, as a font's `GPOS`
/// table says. One for each font, shared by all threads: `font.Abgeleitet<GposEngine>()`.
/// Lookup flags are not read; pair kerning is not applied.
class GposEngine {
public:
    explicit GposEngine(const Fonts::TrueTypeFont& font);

    /// Whether the font has anything to say here. If not, its old kerning table counts.
    bool HasAny() const { return tabelle_ && tabelle_->HasAny(); }
    /// The lookups of all these features, each once, in the font's order.
    Lookupfolge Folge(std::span<const Fonts::Tag> features) const;
    /// The glyphs stand in text order, also those of right-to-left text.
    void Apply(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks, const Lookupfolge& folge) const;

private:
    void LiesMarken(const Fonts::TrueTypeFont& font);

    std::span<const uint8_t> daten_;
    std::optional<Fonts::LayoutTable> tabelle_;
    Featureliste features_;
    /// For each glyph whether it is a mark.
    std::vector<bool> marken_;
};

} // namespace Tervan::Global::Text
