#pragma once

#include "global/grafik/Rect.h"

namespace Tervan::Global::Szenen {

enum class ImageFit : uint8_t { Stretch, FitWidth, FitHeight, Contain, Cover };

enum class ImageAnchor : uint8_t {
    TopLeft,
    TopCenter,
    TopRight,
    MiddleLeft,
    Center,
    MiddleRight,
    BottomLeft,
    BottomCenter,
    BottomRight
};

/// Where a picture goes on a page. The y axis points up.
struct ImagePlacement {
    double FrameX = 0, FrameY = 0, FrameWidth = 0, FrameHeight = 0;
    ImageFit Fit = ImageFit::Contain;
    ImageAnchor Anchor = ImageAnchor::Center;
    /// Above 0, the picture is this part of the frame wide and stands at the offsets, whatever Fit and Anchor
    /// say.
    double OffsetX = 0, OffsetY = 0, CropScale = 0;
    bool operator==(const ImagePlacement&) const = default;

    static ImagePlacement Frame(double x, double y, double width, double height) {
        return {x, y, width, height};
    }
    /// The rectangle of the picture, by its width divided by its height.
    Grafik::Rect Compute(double seitenverhaeltnis) const;
};

} // namespace Tervan::Global::Szenen
