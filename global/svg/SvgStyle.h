#pragma once

#include "global/css/CssStylesheet.h"
#include "global/svg/SvgElement.h"
#include "global/svg/SvgPaint.h"
#include "global/szenen/Seitenszene.h"

namespace Tervan::Global::Svg {

/// How an element is drawn. Texts belong to the document.
struct SvgStyle {
    SvgPaint Fill = SvgPaint::Black, Stroke, Color = SvgPaint::Black;
    Szenen::Zahlen StrokeDashArray; ///< null for a solid line
    std::u16string_view FontFamily;
    double StrokeWidth = 1, StrokeMiterLimit = 4, StrokeDashOffset = 0;
    double FillOpacity = 1, StrokeOpacity = 1;
    double FontSize = 16;
    double EmSize = 16; ///< the parent's font size, which relative ones mean
    Szenen::LineCap StrokeLineCap = Szenen::LineCap::Butt;
    Szenen::LineJoin StrokeLineJoin = Szenen::LineJoin::Miter;
    enum class Anchor : uint8_t { Start, Middle, End };
    Anchor TextAnchor = Anchor::Start;
    bool FillRuleEvenOdd = false, ClipRuleEvenOdd = false;
    bool Bold = false, Italic = false;
    bool Markers = false; ///< whether there are some to be drawn on paths

    // Children do not inherit these.

    double Opacity = 1;
    bool Visible = true;
    bool DisplayNone = false, Hidden = false; ///< what makes it invisible
    std::u16string_view ClipPath, Filter, Mask;

    /// Sets one property; "inherit" and percentages mean the parent's. Those that nobody knows are passed
    /// over; some faults are an InvalidDataException.
    void Apply(std::u16string_view name, std::u16string_view value, const SvgStyle& eltern,
               bool istAttribut = false);
};

/// Finds out how the elements of a document are drawn, by their attributes and all that CSS says of them.
class SvgCascade {
public:
    explicit SvgCascade(std::shared_ptr<const Css::CssStylesheet> stylesheet)
        : stylesheet_(std::move(stylesheet)) {}

    /// The style of an element in a parent that has this one.
    SvgStyle Inherit(const SvgStyle& parent, const SvgElement& element);

private:
    const Css::CssDeclarations& Inline(const SvgElement& element);

    const std::shared_ptr<const Css::CssStylesheet> stylesheet_;
    Css::CssAufwand aufwand_;
    std::pmr::monotonic_buffer_resource speicher_;
    std::unordered_map<const SvgElement*, Css::CssDeclarations> inline_; // elements may be used many times
};

} // namespace Tervan::Global::Svg
