#pragma once

#include "ui/media/PathGeometry.h"
#include "ui/media/raster/Konturen.h"

namespace Tervan::UI::Raster {

/// Turns a geometry into polygons that stay within a tenth of a pixel of it.
class Abflacher {
public:
    /// Replaces what is in `ziel`. False when there is nothing to draw: no points, too many, or some
    /// that are not numbers.
    static bool Flache(const Media::PathGeometry& geometrie, const Media::Matrix& matrix, Konturen& ziel);

private:
    Abflacher(const Media::Matrix& matrix, Konturen& ziel) : matrix_(matrix), ziel_(ziel) {}
    void Gehe(Media::PathVerb verb, const Media::Point* punkte);
    void Beende(bool geschlossen);
    void Fuege(Media::Point punkt);
    void Quadratisch(Media::Point p0, Media::Point p1, Media::Point p2);
    void Kubisch(Media::Point p0, Media::Point p1, Media::Point p2, Media::Point p3);

    const Media::Matrix& matrix_;
    Konturen& ziel_;
    Media::Point ort_;
    int32_t start_ = 0;
    bool offen_ = false, keineZahl_ = false;
};

} // namespace Tervan::UI::Raster
