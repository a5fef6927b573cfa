#pragma once

#include "basis/Bytes.h"

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// Draws the glyphs of a plain font with a `CFF ` table, one after another, for a font
/// that lends its advances, characters and names.
class Cff2StaticFontBuilder {
public:
    explicit Cff2StaticFontBuilder(const TrueTypeFont& font) : font_(font) {}

    // The outline of the present glyph, in absolute coordinates.
    void MoveTo(double x, double y);
    void LineTo(double x, double y);
    void CubicTo(double x1, double y1, double x2, double y2, double x, double y);
    void EndGlyph();

    Bytes Build() const;

private:
    /// Byte strings that become an INDEX.
    struct Liste {
        std::vector<uint8_t> Daten;
        std::vector<size_t> Enden;
        void Haenge(std::string_view text);
        void Schreibe(std::vector<uint8_t>& ziel) const;
    };

    std::vector<uint8_t> BuildCff() const;
    void EncodeWidth();
    void EncodeStep(double x, double y);
    void EncodeNumber(int64_t wert);

    const TrueTypeFont& font_;
    Liste charStrings_;
    bool mitBreite_ = false;
    int x_ = 0;
    int y_ = 0;
};

} // namespace Tervan::Global::Fonts
