#pragma once

#include "global/fonts/ColorFont.h"
#include "ui/media/ImageSource.h"
#include "ui/media/schrift/Glyphentafel.h"

#include <functional>
#include <map>

namespace Tervan::UI::Media {

/// The glyphs of a face that have colours of their own: as layers of plain glyphs, or as
/// pictures for some sizes.
class Schriftfarben {
public:
    /// Gives the outlines of plain glyphs; null for one without.
    using Umrissquelle = std::function<Ref<PathGeometry>(int glyphe)>;

    /// Null for a font without colours.
    static std::unique_ptr<Schriftfarben> Lies(const Global::Fonts::TrueTypeFont& font, Umrissquelle umrisse);

    // For glyphs of the font; null for those without colours.

    const std::vector<Farbebene>* Ebenen(int glyphe) const;
    const Farbbild* Bild(int glyphe, double ppem) const;
    bool Zeichnet(int glyphe) const;

private:
    Schriftfarben(const Global::Fonts::TrueTypeFont& font, Umrissquelle umrisse);
    std::vector<Farbebene> BaueEbenen(int glyphe) const;
    std::vector<Farbebene> BaueMalebenen(int glyphe) const;
    Farbbild BaueBild(int glyphe, int ppem) const;

    const Global::Fonts::TrueTypeFont& font_;
    Umrissquelle umrisse_;
    bool malgraph_;
    std::unordered_map<int, std::vector<Global::Fonts::ColorGlyphLayer>> rohe_;
    std::vector<Global::Fonts::PaletteColor> palette_;
    Glyphentafel<std::vector<Farbebene>> ebenen_;
    std::map<int, Glyphentafel<Farbbild>> bilder_; // by size
};

} // namespace Tervan::UI::Media
