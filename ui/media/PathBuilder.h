#pragma once

#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Media {

/// Collects figures: each begins with MoveTo.
class PathBuilder {
public:
    PathBuilder& MoveTo(double x, double y);
    PathBuilder& LineTo(double x, double y);
    PathBuilder& QuadraticTo(double cx, double cy, double x, double y);
    PathBuilder& CubicTo(double c1x, double c1y, double c2x, double c2y, double x, double y);
    PathBuilder& Close();

    /// The builder keeps its figures and may go on.
    Ref<PathGeometry> Build(FillRule regel) const;

private:
    PathBuilder& Fuege(PathVerb verb, std::initializer_list<Point> punkte);

    std::vector<PathVerb> verben_;
    std::vector<Point> punkte_;
    bool offen_ = false;
};

} // namespace Tervan::UI::Media
