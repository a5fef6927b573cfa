#pragma once

#include "global/grafik/SvgPathParser.h"
#include "global/svg/SvgElement.h"

namespace Tervan::Global::Svg {

/// The outline of a shape, in user units.
struct SvgShape {
    std::vector<Grafik::SvgPathSegment> Segments;
    bool Fillable = true;
    std::optional<Grafik::Rect> Rectangle; ///< takes the place of the segments

    /// Around the curves themselves; nothing if there is no point with finite coordinates.
    std::optional<Grafik::Rect> BoundingBox() const;
    bool operator==(const SvgShape&) const = default;
};

struct SvgShapes {
    /// Nothing for elements that are no shapes, and for shapes without any extent.
    static std::optional<SvgShape> Build(const SvgElement& element, const SvgLimits& limits);
    /// Whether elements of this name are shapes.
    static bool IsShape(std::u16string_view name);
};

} // namespace Tervan::Global::Svg
