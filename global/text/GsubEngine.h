#pragma once

#include "global/fonts/LayoutTable.h"
#include "global/text/Featureliste.h"
#include "global/text/Glyphenklassen.h"
#include "global/text/Glyphenpuffer.h"
#include "global/text/Lookupfolge.h"

#include <optional>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {
class TrueTypeFont;
}

namespace Tervan::Global::Text {

/// A feature that a script asks for.
struct Merkmal {
    Fonts::Tag Name;
    /// Which glyphs have it, and how it matches: see Lookupfolge.
    uint32_t Maske = Zeichenglyphe::FuerAlle;
    uint16_t Regeln = 0;
};

/// Puts glyphs in the place of others as a font's `GSUB` table says. One for each font, shared by all
/// threads: `font.Abgeleitet<GsubEngine>()`.
class GsubEngine {
public:
    explicit GsubEngine(const Fonts::TrueTypeFont& font);

    /// The lookups of all these features, each once, in the font's order. Made once and used for
    /// many texts.
    Lookupfolge Folge(std::span<const Fonts::Tag> features) const;
    /// The same with what the font has for one script.
    Lookupfolge Folge(const Featureliste& liste, std::span<const Merkmal> merkmale) const;
    /// What the font has for the first of these scripts that it knows.
    Featureliste Features(std::span<const Fonts::Tag> schriften) const;

    /// Every new glyph keeps the source of the one it comes from, a ligature that of its first.
    void ApplyTracked(Glyphenpuffer& glyphen, const Lookupfolge& folge) const;

private:
    std::span<const uint8_t> daten_;
    size_t ort_;
    std::optional<Fonts::LayoutTable> tabelle_;
    const Glyphenklassen& klassen_;
    Featureliste features_;
};

} // namespace Tervan::Global::Text
