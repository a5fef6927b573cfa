#pragma once

#include "global/fonts/LayoutTable.h"
#include "global/text/Featureliste.h"
#include "global/text/Glyphenklassen.h"
#include "global/text/Glyphenpuffer.h"
#include "global/text/Lookupfolge.h"
#include "global/text/ShapedGlyph.h"

#include <optional>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {
class TrueTypeFont;
}

namespace Tervan::Global::Text {

/// Places marks on letters and on each other, joins letters of a flowing hand, and shifts glyphs, as a font's
/// `GPOS` table says. One for each font, shared by all threads: `font.Abgeleitet<GposEngine>()`.
class GposEngine {
public:
    /// Marks take no room of their own, whatever their glyphs say: some scripts want that before
    /// the font has its say, some afterwards.
    enum class Markenbreite { Bleibt, Vorher, Nachher };

    explicit GposEngine(const Fonts::TrueTypeFont& font);

    /// Whether the font has anything to say here. If not, its old kerning table counts.
    bool HasAny() const { return tabelle_ && tabelle_->HasAny(); }
    /// The lookups of all these features, each once, in the font's order.
    Lookupfolge Folge(std::span<const Fonts::Tag> features) const;
    /// The same with what the font has for the first of these scripts that it knows.
    Lookupfolge Folge(std::span<const Fonts::Tag> features, std::span<const Fonts::Tag> schriften) const;

    /// The glyphs stand in text order, also those of right-to-left text. `herkunft` says for each what it
    /// was made of; it may be empty.
    void Apply(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks, const Lookupfolge& folge,
               std::span<const Zeichenglyphe> herkunft = {},
               Markenbreite markenbreite = Markenbreite::Bleibt) const;

private:
    Lookupfolge Folge(const Featureliste& liste, std::span<const Fonts::Tag> features) const;

    std::span<const uint8_t> daten_;
    size_t ort_;
    std::optional<Fonts::LayoutTable> tabelle_;
    const Glyphenklassen& klassen_;
    Featureliste features_;
};

} // namespace Tervan::Global::Text
