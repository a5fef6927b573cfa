#pragma once

#include "global/grafik/Matrix.h"
#include "global/grafik/Verlauf.h"
#include "global/svg/SvgElement.h"
#include "global/svg/SvgPaint.h"

#include <map>

namespace Tervan::Global::Svg {

/// The elements of a document that have an id.
using SvgIds = std::map<std::u16string_view, const SvgElement*>;

enum class SvgSpreadMethod : uint8_t { Pad, Reflect, Repeat };

struct SvgGradientStop {
    double Offset = 0; ///< from 0 to 1, never before the previous stop
    SvgColor Color;
    double Opacity = 1;
    bool operator==(const SvgGradientStop&) const = default;
};

/// A gradient element, with all that it takes over from others.
class SvgGradient {
public:
    static bool IsGradient(const SvgElement& element) {
        return element.Name() == u"linearGradient" || element.Name() == u"radialGradient";
    }
    /// What it takes over ends where a reference leads nowhere, or in a circle.
    static SvgGradient Resolve(const SvgElement& element, const SvgIds& byId);

    const std::vector<SvgGradientStop>& Stops() const { return stops_; }
    bool HasTransparentStop() const;
    /// Nothing without stops.
    std::optional<SvgColor> ColorAt(double offset) const;
    /// Whether it is drawn in a unit square that is laid over the shape.
    bool ObjectBoundingBox() const { return objectBoundingBox_; }
    const Grafik::Matrix& Transform() const { return transform_; }

    struct Shading {
        std::shared_ptr<const Grafik::Verlauf> Verlauf; ///< null where there is nothing to blend
        bool Approximated = false;                      ///< it should repeat, but doesn't
    };
    /// For a shape with this box around it; percentages count in the size of the viewport. With `opacity`,
    /// the shading has grey levels for the opacity of the stops in the place of their colours.
    Shading BuildShading(Grafik::Size viewport, const std::optional<Grafik::Rect>& fillBox,
                         bool opacity = false) const;

private:
    using Eckpunkte = std::array<Grafik::Point, 4>;

    void ReadStops(const SvgElement& element);
    std::optional<Eckpunkte> Ecken(const std::optional<Grafik::Rect>& fillBox) const;
    Shading Achse(Grafik::Size bezug, const std::optional<Eckpunkte>& ecken, bool opacity) const;
    Shading Kreis(Grafik::Size bezug, const std::optional<Eckpunkte>& ecken, bool opacity) const;
    static const std::shared_ptr<const Grafik::GeraeteFarbraum>& Farbraum(bool opacity);
    std::vector<Grafik::ColorStop> Farbstopps(bool opacity, int32_t davor, int32_t danach) const;

    bool radial_ = false;
    std::vector<SvgGradientStop> stops_;
    bool objectBoundingBox_ = true;
    Grafik::Matrix transform_;
    SvgSpreadMethod spread_ = SvgSpreadMethod::Pad;
    std::u16string_view x1_, y1_, x2_, y2_, cx_, cy_, r_, fx_, fy_;
};

} // namespace Tervan::Global::Svg
