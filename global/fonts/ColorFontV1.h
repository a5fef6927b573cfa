#pragma once

#include <span>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// Maps (x, y) to (XX·x + XY·y + Dx, YX·x + YY·y + Dy).
struct ColorV1Affine {
    double XX = 1, YX = 0, XY = 0, YY = 1, Dx = 0, Dy = 0;

    struct Point {
        double X, Y;
    };
    Point Apply(double x, double y) const { return {XX * x + XY * y + Dx, YX * x + YY * y + Dy}; }
    /// How much lengths grow on average.
    double MeanScale() const;
    bool operator==(const ColorV1Affine&) const = default;
};

struct ColorV1Stop {
    double Offset = 0, R = 0, G = 0, B = 0, A = 0;
    bool operator==(const ColorV1Stop&) const = default;
};

enum class ColorV1FillKind { Solid, LinearGradient, RadialGradient, SweepGradient };
enum class ColorV1Extend { Pad, Repeat, Reflect };

/// What a layer is filled with; the meaning of the numbers depends on the kind:
/// linear: the gradient's three points; radial: two circles of centre and radius;
/// sweep: centre (X0, Y0) and the angles X1 to Y1 in degrees, counter-clockwise.
struct ColorV1Fill {
    ColorV1FillKind Kind = ColorV1FillKind::Solid;
    double R = 0, G = 0, B = 0, A = 1;
    double X0 = 0, Y0 = 0, X1 = 0, Y1 = 0, X2 = 0, Y2 = 0, R0 = 0, R1 = 0;
    std::vector<ColorV1Stop> Stops;
    ColorV1Extend Extend = ColorV1Extend::Pad;
    bool operator==(const ColorV1Fill&) const = default;
};

/// How a layer is laid over what was drawn before; numbers as in the font format.
enum class ColorV1CompositeMode {
    Clear,
    Src,
    Dest,
    SrcOver,
    DestOver,
    SrcIn,
    DestIn,
    SrcOut,
    DestOut,
    SrcAtop,
    DestAtop,
    Xor,
    Plus,
    Screen,
    Overlay,
    Darken,
    Lighten,
    ColorDodge,
    ColorBurn,
    HardLight,
    SoftLight,
    Difference,
    Exclusion,
    Multiply,
    Hue,
    Saturation,
    Color,
    Luminosity,
};

/// The outline of a plain glyph with a fill.
struct ColorV1Layer {
    int GlyphId = 0;
    ColorV1Fill Fill;
    /// From the space of outline and fill to that of the coloured glyph.
    ColorV1Affine Transform;
    ColorV1CompositeMode BlendMode = ColorV1CompositeMode::SrcOver;
    bool operator==(const ColorV1Layer&) const = default;
};

/// Glyphs that are drawn by a graph of paints (`COLR` version 1).
class ColorFontV1 {
public:
    static bool IsColorV1(const TrueTypeFont& font);
    /// The layers of a glyph, the lowest first; none for a glyph without paints. A damaged
    /// graph ends with the layer before the damage. `koordinaten` are the normalised axis
    /// coordinates of an instance.
    static std::vector<ColorV1Layer> Layers(const TrueTypeFont& font, int glyphe, int palette,
                                            std::span<const double> koordinaten = {});
};

} // namespace Tervan::Global::Fonts
