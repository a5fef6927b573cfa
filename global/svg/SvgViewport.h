#pragma once

#include "global/grafik/Matrix.h"
#include "global/svg/SvgElement.h"

namespace Tervan::Global::Svg {

/// Where a drawing lies on its natural size: a box in points whose y axis points up.
struct SvgViewport {
    Grafik::Matrix Matrix; ///< from user units to the box
    Grafik::Rect Sichtbar; ///< what the box shows, in user units

    // Faults are an InvalidDataException.

    /// Nothing for a blank text.
    static std::optional<Grafik::Rect> ParseViewBox(std::u16string_view text);
    /// In points.
    static Grafik::Size NaturalSize(const SvgElement& root, const std::optional<Grafik::Rect>& viewBox);
    static SvgViewport Create(Grafik::Size groesse, const std::optional<Grafik::Rect>& viewBox,
                              std::u16string_view preserveAspectRatio);

    /// How a view box lies in a box of other proportions.
    struct Ausrichtung {
        std::optional<Grafik::Point> Lage = Grafik::Point{0.5, 0.5}; ///< nothing: both sides are stretched
        bool Slice = false;                                          ///< fills the box, also where that cuts
        bool operator==(const Ausrichtung&) const = default;
    };
    static Ausrichtung ParsePreserveAspectRatio(std::u16string_view text);
};

} // namespace Tervan::Global::Svg
