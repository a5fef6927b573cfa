#pragma once

#include "global/grafik/Rect.h"

/// Points taken as vectors.
namespace Tervan::Global::Grafik {

constexpr double Skalar(Point a, Point b) { return a.X * b.X + a.Y * b.Y; }
/// Positive when b lies clockwise of a on the screen.
constexpr double Kreuz(Point a, Point b) { return a.X * b.Y - a.Y * b.X; }
inline double Laenge(Point a) { return std::sqrt(Skalar(a, a)); }

} // namespace Tervan::Global::Grafik
