#pragma once

#include "ui/media/schrift/TextLayout.h"

namespace Tervan::UI::Media {

class Brush;
class DrawingContext;

/// Records text. Its lines stay readable where the drawing is mirrored.
struct TextZeichner {
    /// Of a long text, only what lies in `sicht` need be recorded.
    static void DrawTextLayout(DrawingContext& dc, const Ref<Brush>& brush, const TextLayout& layout,
                               Point ursprung, const Rect* sicht = nullptr) {
        DrawTextLayout(dc, {&brush, 1}, layout, ursprung, sicht);
    }
    /// Each section of the text has the brush that its `Kennung` names, or the nearest that there is.
    static void DrawTextLayout(DrawingContext& dc, std::span<const Ref<Brush>> brushes,
                               const TextLayout& layout, Point ursprung, const Rect* sicht = nullptr);
};

} // namespace Tervan::UI::Media
