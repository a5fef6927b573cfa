/*
 * Computes the rectangle of a picture in its frame: a crop scale overrides all else, Stretch takes
 * the frame as it is, and the other fits choose a size and share out the free room by the anchor.
 * The ratio must be above 0.
 */
#include "global/szenen/ImagePlacement.h"

namespace Tervan::Global::Szenen {

namespace {

/// How much of the free room lies in front of the picture.
double AnteilLinks(ImageAnchor anker) {
    using enum ImageAnchor;
    switch (anker) {
    case TopLeft:
    case MiddleLeft:
    case BottomLeft:
        return 0;
    case TopRight:
    case MiddleRight:
    case BottomRight:
        return 1;
    default:
        return 0.5;
    }
}

// The y axis points up, so a picture at the top has all the free room below it.
double AnteilUnten(ImageAnchor anker) {
    using enum ImageAnchor;
    switch (anker) {
    case TopLeft:
    case TopCenter:
    case TopRight:
        return 1;
    case BottomLeft:
    case BottomCenter:
    case BottomRight:
        return 0;
    default:
        return 0.5;
    }
}

} // namespace

Grafik::Rect ImagePlacement::Compute(double seitenverhaeltnis) const {
    if (CropScale > 0) {
        const double breite = FrameWidth * CropScale;
        return {FrameX + OffsetX, FrameY + OffsetY, breite, breite / seitenverhaeltnis};
    }
    if (Fit == ImageFit::Stretch)
        return {FrameX, FrameY, FrameWidth, FrameHeight};

    Grafik::Size groesse{FrameWidth, FrameWidth / seitenverhaeltnis};
    // A 2:1 picture in a 100 × 100 frame starts as 100 × 50. Contain keeps that; Cover takes 200 ×
    // 100.
    const bool passt = Fit == ImageFit::Cover ? groesse.Height >= FrameHeight : groesse.Height <= FrameHeight;
    if (Fit == ImageFit::FitHeight || (Fit != ImageFit::FitWidth && !passt))
        groesse = {FrameHeight * seitenverhaeltnis, FrameHeight};
    // Cover makes the free room negative: centred, that picture starts at -50.
    return {FrameX + (FrameWidth - groesse.Width) * AnteilLinks(Anchor),
            FrameY + (FrameHeight - groesse.Height) * AnteilUnten(Anchor), groesse.Width, groesse.Height};
}

} // namespace Tervan::Global::Szenen
