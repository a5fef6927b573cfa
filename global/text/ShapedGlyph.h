#pragma once

namespace Tervan::Global::Text {

/// A glyph in its place, in font units.
struct ShapedGlyph {
    int Glyph = 0;
    int XAdvance = 0;
    /// Where it is drawn, seen from the pen; y grows upwards.
    int XOffset = 0;
    int YOffset = 0;
    /// Index of the character that it stands for.
    int Cluster = 0;

    friend bool operator==(const ShapedGlyph&, const ShapedGlyph&) = default;
};

} // namespace Tervan::Global::Text
