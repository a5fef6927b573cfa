#pragma once

#include "ui/media/Rect.h"

#include <vector>

/// The lines that edges of a diagram take between two nodes. Plain geometry.
namespace Tervan::UI::Controls::Kantenweg {

using Media::Point;
using Media::Rect;
using Weg = std::vector<Point>;

/// From edge to edge of both rectangles, along the line between their middles. Empty where they overlap.
void Gerade(const Rect& von, const Rect& nach, double versatz, Weg& weg);
/// Along the axes.
void Rechtwinklig(const Rect& von, const Rect& nach, double versatz, Weg& weg);
/// From a node back to itself, around its corner.
void Schleife(const Rect& knoten, double versatz, Weg& weg);
/// Leads a way along the axes around what stands in it. False, and the way as it was, when there is none.
bool Umgehe(const Rect& von, const Rect& nach, const std::vector<Rect>& hindernisse, Weg& weg);

/// Whether the way goes through the rectangle.
bool Kreuzt(const Weg& weg, const Rect& r);
double Abstand(const Weg& weg, Point p);
/// The point in the middle of its length.
Point Mitte(const Weg& weg);

} // namespace Tervan::UI::Controls::Kantenweg
