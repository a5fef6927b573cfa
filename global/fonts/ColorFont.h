#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// A colour of a palette, each part from 0 to 1.
struct PaletteColor {
    double R = 0, G = 0, B = 0, A = 0;
    bool operator==(const PaletteColor&) const = default;
};

/// A plain glyph that is drawn in one colour of the palette.
struct ColorGlyphLayer {
    int GlyphId = 0;
    /// 0xFFFF stands for the colour of the text.
    int PaletteIndex = 0;
    bool operator==(const ColorGlyphLayer&) const = default;
};

/// Glyphs that are made of plain glyphs in several colours (`COLR` and `CPAL`).
class ColorFont {
public:
    static bool IsColor(const TrueTypeFont& font);
    /// Damaged tables end with the last whole palette.
    static std::vector<std::vector<PaletteColor>> Palettes(const TrueTypeFont& font);
    /// For each coloured glyph its layers, the lowest first. Damaged tables end with the last whole glyph.
    static std::unordered_map<int, std::vector<ColorGlyphLayer>> RawLayers(const TrueTypeFont& font);
    /// One palette of the `CPAL` table at `cpal`; the first where there is no such palette.
    /// A read beyond the data is a range error.
    static std::vector<PaletteColor> ReadPalette(std::span<const uint8_t> daten, size_t cpal, int palette);
};

} // namespace Tervan::Global::Fonts
