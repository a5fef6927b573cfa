#pragma once

#include "basis/speicher/Bytes.h"
#include "global/fonts/CffData.h"

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// Draws the glyphs of a plain font with a `CFF ` table, one after another, for a variable font
/// that lends its characters, names and forms, and its advances at these coordinates.
class Cff2StaticFontBuilder {
public:
    Cff2StaticFontBuilder(const TrueTypeFont& font, std::span<const double> koordinaten);

    // The outline of the present glyph, in absolute coordinates.
    void MoveTo(double x, double y);
    void LineTo(double x, double y);
    void CubicTo(double x1, double y1, double x2, double y2, double x, double y);
    void EndGlyph();

    Bytes Build() const;

private:
    std::vector<uint8_t> BuildCff() const;
    void EncodeWidth();
    void EncodeStep(double x, double y);
    void EncodeNumber(int64_t wert);

    const TrueTypeFont& font_;
    const std::span<const double> koordinaten_;
    const std::vector<uint8_t> hmtx_;
    const size_t breiten_; // in front of the bare side bearings
    CffIndexWriter charStrings_;
    bool mitBreite_ = false;
    int x_ = 0;
    int y_ = 0;
};

} // namespace Tervan::Global::Fonts
