#pragma once

namespace Tervan::Global::Fonts {

/// Receives the outline of a glyph, in font units with y upwards. Each contour
/// begins with MoveTo; the next MoveTo, or the end of the glyph, closes it.
class IGlyphOutlineSink {
public:
    virtual void MoveTo(double x, double y) = 0;
    virtual void LineTo(double x, double y) = 0;
    virtual void QuadraticTo(double cx, double cy, double x, double y) = 0;
    virtual void CubicTo(double c1x, double c1y, double c2x, double c2y, double x, double y) = 0;

protected:
    ~IGlyphOutlineSink() = default;
};

} // namespace Tervan::Global::Fonts
