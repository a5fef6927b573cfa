/*
 * Keeps a cairo image and a context that draws on it, and translates geometries and pens into
 * cairo's calls. Fuelle and Ziehe first lay the form down as the current path, then set what they
 * need and paint with the source that is set at that moment. Source, scale and operator stay in
 * the context between calls, so a caller sets them beforehand through Stift or SetzeFarbe. The
 * methods are const because they change what the pointers lead to, not the pointers.
 */
#pragma once

#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/media/raster/Rasterisierer.h"

#include <cairo/cairo.h>

#include <memory>

namespace Tervan::UI::Raster {

/// Draws with cairo what the rasterizer draws: the referee of the tests and the peer
/// in the benchmarks.
class Vergleichsbild {
public:
    Vergleichsbild(int32_t breite, int32_t hoehe)
        : flaeche_(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, breite, hoehe), cairo_surface_destroy),
          stift_(cairo_create(flaeche_.get()), cairo_destroy) {}

    cairo_t* Stift() const { return stift_.get(); }
    std::span<const uint32_t> Pixel() const {
        // Cairo may hold back drawing, so it must be flushed before its memory is read. The span
        // points into the surface and ends with it.
        cairo_surface_flush(flaeche_.get());
        auto* pixel = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(flaeche_.get()));
        return {pixel, size_t(cairo_image_surface_get_stride(flaeche_.get()) / 4) *
                           cairo_image_surface_get_height(flaeche_.get())};
    }

    void SetzeFarbe(Media::Color farbe) const {
        cairo_set_source_rgba(Stift(), farbe.R / 255., farbe.G / 255., farbe.B / 255., farbe.A / 255.);
    }
    void Fuelle(const Media::PathGeometry& form) const {
        Lege(form);
        cairo_set_fill_rule(Stift(), form.FillRule() == Media::FillRule::EvenOdd ? CAIRO_FILL_RULE_EVEN_ODD
                                                                                 : CAIRO_FILL_RULE_WINDING);
        cairo_fill(Stift());
    }
    void Ziehe(const Media::PathGeometry& form, const Media::Pen& stift) const {
        // The pen's enum values are the indices here, so both tables must keep the order of their
        // enums.
        constexpr cairo_line_join_t verbindungen[] = {CAIRO_LINE_JOIN_MITER, CAIRO_LINE_JOIN_BEVEL,
                                                      CAIRO_LINE_JOIN_ROUND};
        constexpr cairo_line_cap_t kappen[] = {CAIRO_LINE_CAP_BUTT, CAIRO_LINE_CAP_SQUARE,
                                               CAIRO_LINE_CAP_ROUND};
        Lege(form);
        cairo_set_line_width(Stift(), stift.Thickness());
        cairo_set_line_join(Stift(), verbindungen[size_t(stift.LineJoin())]);
        cairo_set_line_cap(Stift(), kappen[size_t(stift.LineCap())]);
        cairo_set_miter_limit(Stift(), stift.MiterLimit());
        // The pen counts dashes in thicknesses, cairo in units of the path: {3, 2.5} at thickness
        // 7 becomes {21, 17.5}. The offset is converted alike.
        std::vector<double> muster;
        for (double laenge : stift.DashArray())
            muster.push_back(laenge * stift.Thickness());
        // An empty pattern switches dashes off, including those of an earlier call.
        cairo_set_dash(Stift(), muster.data(), static_cast<int>(muster.size()),
                       stift.DashOffset() * stift.Thickness());
        cairo_stroke(Stift());
    }

private:
    void Lege(const Media::PathGeometry& form) const {
        cairo_new_path(Stift());
        const Media::Point* p = form.Punkte().data();
        for (Media::PathVerb verb : form.Verben()) {
            if (verb == Media::PathVerb::MoveTo)
                cairo_move_to(Stift(), p[0].X, p[0].Y);
            else if (verb == Media::PathVerb::LineTo)
                cairo_line_to(Stift(), p[0].X, p[0].Y);
            else if (verb == Media::PathVerb::CubicTo)
                cairo_curve_to(Stift(), p[0].X, p[0].Y, p[1].X, p[1].Y, p[2].X, p[2].Y);
            else if (verb == Media::PathVerb::Close)
                cairo_close_path(Stift());
            // Skips the points the verb has used, three for a curve, so that p stands at those of
            // the next one.
            p += PunkteJeVerb(verb);
        }
    }

    // Must stay before the context, which is created from it and has to be destroyed first.
    std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> flaeche_;
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> stift_;
};

} // namespace Tervan::UI::Raster
