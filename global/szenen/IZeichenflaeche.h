#pragma once

#include "global/szenen/Seitenszene.h"

namespace Tervan::Global::Szenen {

/// What the content of pages is drawn on: a state that is saved and restored, a path that the next command
/// for painting or clipping uses up. In points, with the y axis pointing up.
class IZeichenflaeche {
public:
    virtual IZeichenflaeche& Save() = 0;
    virtual IZeichenflaeche& Restore() = 0;
    /// x' = a·x + c·y + e, y' = b·x + d·y + f; applies before what was set earlier.
    virtual IZeichenflaeche& ConcatMatrix(double a, double b, double c, double d, double e, double f) = 0;

    virtual IZeichenflaeche& SetLineWidth(double width) = 0;
    virtual IZeichenflaeche& SetLineCap(LineCap cap) = 0;
    virtual IZeichenflaeche& SetLineJoin(LineJoin join) = 0;
    virtual IZeichenflaeche& SetDashPattern(Zahlen dashes, double phase) = 0;
    virtual IZeichenflaeche& SetOpacity(double opacity) = 0;
    virtual IZeichenflaeche& SetFillColor(Zahlen components) = 0;
    virtual IZeichenflaeche& SetStrokeColor(Zahlen components) = 0;

    virtual IZeichenflaeche& MoveTo(double x, double y) = 0;
    virtual IZeichenflaeche& LineTo(double x, double y) = 0;
    virtual IZeichenflaeche& CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) = 0;
    virtual IZeichenflaeche& ClosePath() = 0;

    virtual IZeichenflaeche& FillPath() = 0;
    virtual IZeichenflaeche& FillPathEvenOdd() = 0;
    virtual IZeichenflaeche& StrokePath() = 0;
    virtual IZeichenflaeche& ClipPath() = 0;
    virtual IZeichenflaeche& ClipPathEvenOdd() = 0;
    virtual IZeichenflaeche& ClipRectangle(double x, double y, double width, double height) = 0;
    /// Covers all that is not clipped away.
    virtual IZeichenflaeche& FillWithShading(Geteilt<Grafik::Verlauf> shading) = 0;

    virtual IZeichenflaeche& DrawText(std::u16string text, double x, double y, Fonts::StandardFont font,
                                      double size, Zahlen colour) = 0;
    /// A PNG or JPEG file.
    virtual IZeichenflaeche& DrawImage(Bytes bytes, const ImagePlacement& placement) = 0;

protected:
    ~IZeichenflaeche() = default;
};

} // namespace Tervan::Global::Szenen
