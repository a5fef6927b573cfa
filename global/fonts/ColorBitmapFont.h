#pragma once

#include "basis/speicher/Bytes.h"

#include <optional>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// The picture of a glyph for one text size, a PNG file within the font.
struct ColorBitmapGlyph {
    Bytes Png;
    /// The size it was drawn for; all other numbers are pixels at this size.
    double Ppem = 0;
    int Width = 0;
    int Height = 0;
    /// Where its lower left corner lies from the glyph's origin, y upwards.
    int OffsetX = 0;
    int OffsetY = 0;
    /// 0 where the font does not tell.
    int Advance = 0;
};

/// Glyphs that are pictures, in `CBLC` and `CBDT` or in `sbix`.
class ColorBitmapFont {
public:
    static bool IsColorBitmap(const TrueTypeFont& font) { return HasCbdt(font) || HasSbix(font); }
    static bool HasCbdt(const TrueTypeFont& font);
    static bool HasSbix(const TrueTypeFont& font);
    /// The sizes in pixels per em that the font has pictures for, of `CBLC` if it has that.
    static std::vector<int> StrikePpems(const TrueTypeFont& font);
    /// The picture in the size nearest to `ppem` that has one.
    static std::optional<ColorBitmapGlyph> TryGetGlyphBitmap(const TrueTypeFont& font, int glyphe,
                                                             double ppem);
};

} // namespace Tervan::Global::Fonts
