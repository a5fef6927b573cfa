#include "ui/media/schrift/TextZeichner.h"

#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Media {

void TextZeichner::DrawTextLayout(DrawingContext& dc, std::span<const Ref<Brush>> brushes,
                                  const TextLayout& layout, Point ursprung) {
    if (brushes.empty())
        return;
    for (const TextZeile& zeile : layout.Zeilen()) {
        Point anfang = ursprung + Point{zeile.X, zeile.Grundlinie};
        bool gespiegelt = dc.IstGespiegelt() && std::isfinite(anfang.X) && std::isfinite(zeile.Breite);
        if (gespiegelt)
            dc.PushTransform({-1, 0, 0, 1, 2 * anfang.X + zeile.Breite, 0});
        for (const GlyphenLauf& lauf : layout.Laeufe(zeile)) {
            int pinsel = std::clamp(lauf.Kennung, 0, static_cast<int>(brushes.size()) - 1);
            dc.DrawGlyphRun(brushes[size_t(pinsel)], layout.AlsGlyphRun(lauf, anfang + Point{lauf.X, 0}));
        }
        if (gespiegelt)
            dc.Pop();
    }
}

} // namespace Tervan::UI::Media
