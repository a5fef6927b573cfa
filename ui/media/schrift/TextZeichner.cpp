/*
 * Records a finished layout as glyph runs. With a view given, the lines are narrowed to those near
 * it, and then runs beside it are skipped. In a mirrored context, lines are mirrored back one by
 * one, and the push of one is popped before the next asks again.
 */
#include "ui/media/schrift/TextZeichner.h"

#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Media {

namespace {

/// Letters may reach into the lines beside their own.
std::span<const TextZeile> Zwischen(std::span<const TextZeile> zeilen, double oben, double unten) {
    // Both searches need the lines sorted by their top edge. A line at 0 with height 10 stays
    // until the view begins at 20, one height of slack.
    const auto erste = std::ranges::partition_point(
        zeilen, [&](const TextZeile& z) { return z.Oberkante + 2 * z.Hoehe <= oben; });
    const auto hinter = std::partition_point(
        erste, zeilen.end(), [&](const TextZeile& z) { return z.Oberkante - z.Hoehe < unten; });
    return {erste, hinter};
}

} // namespace

void TextZeichner::DrawTextLayout(DrawingContext& dc, std::span<const Ref<Brush>> brushes,
                                  const TextLayout& layout, Point ursprung, const Rect* sicht) {
    if (brushes.empty())
        return;
    auto zeilen = layout.Zeilen();
    if (sicht)
        zeilen = Zwischen(zeilen, sicht->Top() - ursprung.Y, sicht->Bottom() - ursprung.Y);
    for (const TextZeile& zeile : zeilen) {
        Point anfang = ursprung + Point{zeile.X, zeile.Grundlinie};
        bool gespiegelt = dc.IstGespiegelt() && std::isfinite(anfang.X) && std::isfinite(zeile.Breite);
        // Turns the line over within its own extent: from 10 with width 20, x becomes 40 - x, so
        // 10 and 30 swap.
        if (gespiegelt)
            dc.PushTransform({-1, 0, 0, 1, 2 * anfang.X + zeile.Breite, 0});
        for (const GlyphenLauf& lauf : layout.Laeufe(zeile)) {
            const double x = anfang.X + lauf.X;
            // `x` is not where a mirrored run lands, so such runs are kept.
            if (sicht && !gespiegelt &&
                (x + lauf.Breite + lauf.Groesse < sicht->Left() || x - lauf.Groesse > sicht->Right()))
                continue;
            int pinsel = std::clamp(lauf.Kennung, 0, static_cast<int>(brushes.size()) - 1);
            dc.DrawGlyphRun(brushes[size_t(pinsel)], layout.AlsGlyphRun(lauf, anfang + Point{lauf.X, 0}));
        }
        if (gespiegelt)
            dc.Pop();
    }
}

} // namespace Tervan::UI::Media
