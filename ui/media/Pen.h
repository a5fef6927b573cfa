#pragma once

#include "ui/media/Brush.h"

namespace Tervan::UI::Media {

enum class PenLineJoin : uint8_t { Miter, Bevel, Round };
TERVAN_AUFZAEHLUNG(PenLineJoin, Miter, Bevel, Round)

/// Holds for both ends of a line and for its dashes.
enum class PenLineCap : uint8_t { Flat, Square, Round };
TERVAN_AUFZAEHLUNG(PenLineCap, Flat, Square, Round)

/// How an outline is drawn. Never changes.
class Pen final : public Objekt {
    TERVAN_KLASSE(Pen, Objekt, u"Tervan.UI.Media")

public:
    /// A thickness of 0 draws nothing. Dashes count in multiples of the thickness; none means a solid line.
    Pen(Ref<Media::Brush> brush, double thickness, PenLineJoin lineJoin = PenLineJoin::Miter,
        PenLineCap lineCap = PenLineCap::Flat, double miterLimit = 10, std::vector<double> dashArray = {},
        double dashOffset = 0);

    const Ref<Media::Brush>& Brush() const { return brush_; }
    double Thickness() const { return thickness_; }
    PenLineJoin LineJoin() const { return lineJoin_; }
    PenLineCap LineCap() const { return lineCap_; }
    double MiterLimit() const { return miterLimit_; }
    std::span<const double> DashArray() const { return dashArray_; }
    double DashOffset() const { return dashOffset_; }

private:
    Ref<Media::Brush> brush_;
    double thickness_, miterLimit_, dashOffset_;
    std::vector<double> dashArray_;
    PenLineJoin lineJoin_;
    PenLineCap lineCap_;
};

} // namespace Tervan::UI::Media
