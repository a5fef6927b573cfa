#pragma once

#include "ui/media/PathGeometry.h"

/// The geometry behind PathGeometry's questions.
namespace Tervan::UI::Media {

Rect BerechneEngeGrenzen(const PathGeometry& pfad);
bool TrifftFlaeche(const PathGeometry& pfad, Point p);
bool TrifftStrich(const PathGeometry& pfad, const Pen& stift, Point p);

} // namespace Tervan::UI::Media
