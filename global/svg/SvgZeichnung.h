#pragma once

#include "global/svg/SvgElement.h"
#include "global/svg/SvgFinding.h"
#include "global/szenen/Anzeigeliste.h"
#include "global/szenen/IZeichenflaeche.h"

namespace Tervan::Global::Svg {

struct SvgZeichnung {
    /// How large a file wants to be drawn, in points. Fails as Zeichne does.
    static Grafik::Size Groesse(std::span<const uint8_t> data, const SvgLimits& limits = {});
    /// Draws an SVG file into a rectangle whose y axis points up, and tells what it leaves out. With
    /// `keepAspect`, the drawing keeps its proportions and lies in the middle. A file that can't be read,
    /// breaks a limit or has values that mean nothing is an InvalidDataException; part of it may be drawn by
    /// then.
    static SvgConversionReport Zeichne(std::span<const uint8_t> data, Szenen::IZeichenflaeche& flaeche,
                                       Grafik::Rect ziel, bool keepAspect, const SvgLimits& limits = {});
};

/// The SVG of a page, as elements of that page.
struct SvgAnzeige {
    /// What the drawing leaves out is found in the `Funde`. Fails as SvgZeichnung does.
    static Szenen::Anzeigeliste Inhalt(const Szenen::AnzeigeSvg& svg);
};

} // namespace Tervan::Global::Svg
