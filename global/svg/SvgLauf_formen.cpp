/*
 * Draws shapes as paths, the fill first and the stroke over it. Each paint operation sends the
 * path anew between its own Save and Restore, so colour, opacity and clip don't reach the next
 * one. Fuelle takes a plain colour or hands over to Verlaufsfuellung, which clips to the shape and
 * lays a shading beneath; strokes and texts reduce a gradient to one colour through Farbe.
 * Gradients are resolved at first use and kept.
 */
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "global/svg/SvgLauf.h"

namespace Tervan::Global::Svg {

using Grafik::Matrix;
using Grafik::Point;
using Grafik::SvgPathSegment;
using Grafik::SvgSegmentKind;

void SvgLauf::Form(const SvgElement& element, const Umgebung& umgebung) {
    const auto form = SvgShapes::Build(element, limits_);
    // No shape can simply mean no size, so only sizes in percent are reported.
    if (!form) {
        PruefeProzente(element);
        return;
    }
    if (umgebung.Stil.Markers)
        Fund(u"SVG_MARKER_PREVIEW", u"Marker (Pfeilspitzen) werden in dieser Ausgabe nicht gezeichnet.");
    MitRahmen(element, umgebung.Stil, {}, [&] {
        if (form->Fillable)
            Fuelle(*form, umgebung);
        if (umgebung.Stil.StrokeWidth > 0)
            Konturiere(*form, umgebung);
    });
}

/// Percentages of the drawing count as nothing; a shape that is gone for that reason must not go silently.
void SvgLauf::PruefeProzente(const SvgElement& element) {
    for (std::u16string_view name : {u"width", u"height", u"r", u"rx", u"ry"})
        if (Trimme(element.Attribute(name).value_or(u"")).ends_with(u'%')) {
            Fund(u"SVG_PERCENT_SKIPPED",
                 Verbinde(u"Ein <", element.Name(), u"> mit einer Grösse in Prozent wird nicht gezeichnet."));
            // One finding for an element is enough, even if both width and height are percentages.
            return;
        }
}

void SvgLauf::Fuelle(const SvgShape& form, const Umgebung& umgebung) {
    const SvgStyle& stil = umgebung.Stil;
    // `currentColor` is replaced before the lookup, so the rest works on the paint that is really
    // meant.
    const SvgPaint& farbe = stil.Fill.Kind == SvgPaintKind::CurrentColor ? stil.Color : stil.Fill;
    const SvgGradient* verlauf = Verlauf(farbe);
    // A single stop has nothing to blend and is filled as a plain colour. A gradient without stops
    // goes on to the shading.
    if (verlauf && verlauf->Stops().size() != 1)
        return Verlaufsfuellung(form, umgebung, *verlauf);
    const auto fuellung = verlauf ? std::optional(verlauf->Stops()[0].Color) : Farbe(farbe, u"fill");
    if (!fuellung)
        return;
    flaeche_.Save().SetFillColor(Komponenten(*fuellung));
    // Three factors: what comes from above, the element's own opacity and that of its fill. 0.5,
    // 0.5 and 0.8 give 0.2.
    Deckkraft(umgebung.Deckkraft * stil.Opacity * stil.FillOpacity);
    Geometrie(form);
    if (stil.FillRuleEvenOdd)
        flaeche_.FillPathEvenOdd();
    else
        flaeche_.FillPath();
    flaeche_.Restore();
}

void SvgLauf::Verlaufsfuellung(const SvgShape& form, const Umgebung& umgebung, const SvgGradient& verlauf) {
    const SvgStyle& stil = umgebung.Stil;
    const auto kasten = form.BoundingBox();
    // The gradient's unit square is stretched over the box; without width or height it would
    // collapse, so nothing is filled. A gradient in user units doesn't depend on this.
    if (verlauf.ObjectBoundingBox() && (!kasten || kasten->IsEmpty()))
        return;
    const auto [schattierung, angenaehert] = verlauf.BuildShading(sichtbar_, kasten);
    if (!schattierung)
        return;
    // Counted for each shape that is filled, although the gradient itself is resolved only once.
    Zaehle(schattierung->Stopps.size());
    if (angenaehert)
        Fund(u"SVG_GRADIENT_SPREAD_APPROXIMATED",
             u"Ein Verlauf mit spreadMethod reflect/repeat liess sich nicht kacheln und erscheint mit pad.");
    if (verlauf.HasTransparentStop())
        Fund(u"SVG_GRADIENT_OPACITY_PREVIEW", u"Die Deckkraft je Farbhalt eines Verlaufs fehlt in dieser "
                                              u"Ausgabe; die Halte erscheinen deckend.");
    // The gradient's own transform acts first, within the unit square, and the box matrix after
    // it. For a box of 200 by 100 at (10, 20), the centre (0.5, 0.5) lands at (110, 70).
    Matrix m = verlauf.Transform();
    if (verlauf.ObjectBoundingBox())
        m = m * Matrix{kasten->Width, 0, 0, kasten->Height, kasten->X, kasten->Y};
    // Tested before Save, so that returning here leaves no saved state behind.
    if (!m.IstEndlich())
        return;

    flaeche_.Save();
    Deckkraft(umgebung.Deckkraft * stil.Opacity * stil.FillOpacity);
    // The path is sent and clipped in the coordinates of the element. Only then may the gradient's
    // matrix follow, or it would distort the outline as well.
    Geometrie(form);
    if (stil.FillRuleEvenOdd)
        flaeche_.ClipPathEvenOdd();
    else
        flaeche_.ClipPath();
    flaeche_.ConcatMatrix(m.M11, m.M12, m.M21, m.M22, m.OffsetX, m.OffsetY);
    flaeche_.FillWithShading(schattierung).Restore();
}

void SvgLauf::Konturiere(const SvgShape& form, const Umgebung& umgebung) {
    const SvgStyle& stil = umgebung.Stil;
    const auto farbe =
        Farbe(stil.Stroke.Kind == SvgPaintKind::CurrentColor ? stil.Color : stil.Stroke, u"stroke");
    if (!farbe)
        return;
    // An empty list stands for a solid line. It gives the size below and the dash call a list to
    // work with where the style has none, and it is shared by all strokes.
    static const auto durchgezogen = std::make_shared<const std::vector<double>>();
    const Szenen::Zahlen& striche = stil.StrokeDashArray ? stil.StrokeDashArray : durchgezogen;
    Zaehle(striche->size());
    flaeche_.Save().SetStrokeColor(Komponenten(*farbe));
    Deckkraft(umgebung.Deckkraft * stil.Opacity * stil.StrokeOpacity);
    flaeche_.SetLineWidth(stil.StrokeWidth).SetLineCap(stil.StrokeLineCap).SetLineJoin(stil.StrokeLineJoin);
    flaeche_.SetDashPattern(striche, stil.StrokeDashOffset);
    Geometrie(form);
    flaeche_.StrokePath().Restore();
}

// Sends the path with `m` worked into each point, and leaves painting or clipping to the caller.
// The segments are counted before the first call.
void SvgLauf::Geometrie(const SvgShape& form, const Matrix& m) {
    if (form.Rectangle) {
        const Grafik::Rect& r = *form.Rectangle;
        // One move, three lines and the close.
        Zaehle(5);
        // The corners are transformed one by one, as a rotated or skewed rectangle is no longer
        // parallel to the axes.
        const Point a = m.Transform({r.X, r.Y}), b = m.Transform({r.Right(), r.Y}),
                    c = m.Transform({r.Right(), r.Bottom()}), d = m.Transform({r.X, r.Bottom()});
        flaeche_.MoveTo(a.X, a.Y).LineTo(b.X, b.Y).LineTo(c.X, c.Y).LineTo(d.X, d.Y).ClosePath();
        return;
    }
    Zaehle(form.Segments.size());
    for (const SvgPathSegment& s : form.Segments) {
        const Point p = m.Transform({s.X, s.Y});
        switch (s.Kind) {
        case SvgSegmentKind::MoveTo:
            flaeche_.MoveTo(p.X, p.Y);
            break;
        case SvgSegmentKind::LineTo:
            flaeche_.LineTo(p.X, p.Y);
            break;
        case SvgSegmentKind::CurveTo: {
            // Moving the control points with the end point is enough, since an affine map of a
            // Bézier curve is the curve of the mapped points.
            const Point c1 = m.Transform({s.X1, s.Y1}), c2 = m.Transform({s.X2, s.Y2});
            flaeche_.CurveTo(c1.X, c1.Y, c2.X, c2.Y, p.X, p.Y);
            break;
        }
        case SvgSegmentKind::Close:
            flaeche_.ClosePath();
            break;
        }
    }
}

// Must be called between Save and Restore, as it only ever sets a value. From 1 upwards nothing is
// sent and the surface keeps its state; negative values become 0.
void SvgLauf::Deckkraft(double wert) {
    if (wert < 1)
        flaeche_.SetOpacity(std::max(wert, 0.0));
}

// Colours ---------------------------------------------------------------------------------

/// Null for anything but a reference to a gradient.
const SvgGradient* SvgLauf::Verlauf(const SvgPaint& farbe) {
    const auto ziel = farbe.Kind == SvgPaintKind::Reference ? ids_.find(farbe.ReferenceId) : ids_.end();
    if (ziel == ids_.end() || !SvgGradient::IsGradient(*ziel->second))
        return nullptr;
    // The key is the element, so shapes that share a gradient share its resolved form. The
    // returned pointer lives as long as the run.
    auto fund = verlaeufe_.find(ziel->second);
    if (fund == verlaeufe_.end())
        fund = verlaeufe_.emplace(ziel->second, SvgGradient::Resolve(*ziel->second, ids_)).first;
    return &fund->second;
}

/// One colour, also where there should be more.
std::optional<SvgColor> SvgLauf::Farbe(const SvgPaint& farbe, std::u16string_view eigenschaft) {
    // The order counts: a plain colour, then the middle of a gradient, then the fallback. A
    // gradient without stops has no middle and so reaches the fallback.
    if (farbe.Kind == SvgPaintKind::Color)
        return farbe.Color;
    if (farbe.Kind != SvgPaintKind::Reference)
        return std::nullopt;
    const SvgGradient* verlauf = Verlauf(farbe);
    if (const auto mitte = verlauf ? verlauf->ColorAt(0.5) : std::nullopt) {
        Fund(u"SVG_GRADIENT_PREVIEW", u"Ein Verlauf erscheint in dieser Ausgabe in der Farbe seiner Mitte.");
        return mitte;
    }
    // A fallback that isn't a colour means no paint, which is the document's own wish and isn't
    // reported.
    if (farbe.Fallback)
        return *farbe.Fallback == SvgPaintKind::Color ? std::optional(farbe.Color) : std::nullopt;
    Fund(u"SVG_PAINT_PREVIEW", Verbinde(u"Ein '", eigenschaft, u"' mit Verweis auf '", farbe.ReferenceId,
                                        u"' (Muster o. ä.) wird nicht gemalt."));
    return std::nullopt;
}

Szenen::Zahlen SvgLauf::Komponenten(const SvgColor& farbe) {
    return std::make_shared<const std::vector<double>>(std::vector{farbe.Red, farbe.Green, farbe.Blue});
}

} // namespace Tervan::Global::Svg
