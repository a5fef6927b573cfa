#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Tervan::Global::Svg {

enum class SvgPaintKind : uint8_t { None, Color, CurrentColor, Reference };

struct SvgColor {
    double Red = 0, Green = 0, Blue = 0; ///< from 0 to 1
    bool operator==(const SvgColor&) const = default;
};

/// What an area or an outline is painted with. Opacity stands apart.
struct SvgPaint {
    SvgPaintKind Kind = SvgPaintKind::None;
    SvgColor Color;                       ///< also the one that a reference falls back to
    std::u16string_view ReferenceId;      ///< a piece of the text that was parsed
    std::optional<SvgPaintKind> Fallback; ///< where the reference leads nowhere: `None` or `Color`
    bool operator==(const SvgPaint&) const = default;

    static constexpr SvgPaint Of(SvgColor farbe) { return {SvgPaintKind::Color, farbe}; }
    static const SvgPaint Black;
};
inline constexpr SvgPaint SvgPaint::Black = Of({});

struct SvgPaintParser {
    /// The value of `fill` and its like; an InvalidDataException for anything else.
    static SvgPaint Parse(std::u16string_view text);
};

} // namespace Tervan::Global::Svg
