#pragma once

#include "global/grafik/Rect.h"

#include <string_view>
#include <vector>

namespace Tervan::Global::Grafik {

enum class SvgSegmentKind : uint8_t { MoveTo, LineTo, CurveTo, Close };

/// Lines and curves end at X, Y. Members that a kind doesn't use are 0.
struct SvgPathSegment {
    SvgSegmentKind Kind = SvgSegmentKind::MoveTo;
    double X1 = 0, Y1 = 0, X2 = 0, Y2 = 0; // the control points of a curve
    double X = 0, Y = 0;
    bool operator==(const SvgPathSegment&) const = default;

    static SvgPathSegment Move(Point p) { return {.X = p.X, .Y = p.Y}; }
    static SvgPathSegment Line(Point p) { return {.Kind = SvgSegmentKind::LineTo, .X = p.X, .Y = p.Y}; }
    static SvgPathSegment Curve(Point c1, Point c2, Point p) {
        return {SvgSegmentKind::CurveTo, c1.X, c1.Y, c2.X, c2.Y, p.X, p.Y};
    }
    static SvgPathSegment Closing() { return {.Kind = SvgSegmentKind::Close}; }
};

/// Reads the `d` attribute of SVG paths. What is no line becomes a cubic curve.
struct SvgPathParser {
    /// Faults and too many segments are an InvalidDataException.
    static std::vector<SvgPathSegment> Parse(std::u16string_view data, int32_t maxSegments);
};

} // namespace Tervan::Global::Grafik
