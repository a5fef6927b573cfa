/*
 * Draws a small sign from three points, given in a square of 20 units and scaled and centred to
 * the element's place. Form picks the points and the manner: arrows are filled triangles, the
 * check mark and the dash are strokes. A change of form, brush or enabled state asks for a new
 * drawing.
 */
#include "ui/vorlagen/FluentGlyphe.h"

#include "ui/core/stil/Theme.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Controls {

// Only members of GlyphenForm get in; OnRender relies on that when it uses the form as an index
// into Zuege.
TERVAN_DEFINIERE(FluentGlyphe, FormProperty, .Changed = &FluentGlyphe::InvalidateVisual,
                 .Validate = IstMitglied<GlyphenForm>);
TERVAN_DEFINIERE(FluentGlyphe, FuellungProperty, .Changed = &FluentGlyphe::InvalidateVisual);

namespace {

constexpr double Entwurf = 20; // the side of the square in which the forms are drawn

/// In the order of GlyphenForm. The check mark and the dash are strokes, the arrows are filled.
constexpr Point Zuege[][3] = {
    {},
    {{5.5, 10.5}, {8.5, 13.5}, {14.5, 6.5}},
    {{6, 10}, {10, 10}, {14, 10}},
    {{10, 7.5}, {14, 12.5}, {6, 12.5}},
    {{10, 12.5}, {6, 7.5}, {14, 7.5}},
    {{7.5, 10}, {12.5, 6}, {12.5, 14}},
    {{12.5, 10}, {7.5, 14}, {7.5, 6}},
};

} // namespace

void FluentGlyphe::Aufbau() {
    FrameworkElement::Aufbau();
    HoereMit();
}

void FluentGlyphe::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    FrameworkElement::EigenschaftGeaendert(eigenschaft);
    // The colour of an arrow depends on this property, which belongs to a base class, so the
    // redraw is asked for here.
    if (&eigenschaft == &IsEnabledProperty)
        InvalidateVisual();
}

void FluentGlyphe::OnRender(Media::DrawingContext& zeichnung) {
    const double seite = std::min(Lage().Width, Lage().Height);
    const bool pfeil = Form() >= GlyphenForm::PfeilOben;
    // Small arrows would only be dots, and there is room around them.
    const double s = pfeil ? std::max(seite / Entwurf, std::min(1.0, seite / 12)) : seite / Entwurf;
    if (!Fuellung() || Form() == GlyphenForm::Keine || !(s > 0))
        return;
    const double dx = (Lage().Width - Entwurf * s) / 2, dy = (Lage().Height - Entwurf * s) / 2;
    const auto& zug = Zuege[size_t(Form())];
    Media::PathBuilder pfad;
    pfad.MoveTo(dx + s * zug[0].X, dy + s * zug[0].Y);
    pfad.LineTo(dx + s * zug[1].X, dy + s * zug[1].Y);
    pfad.LineTo(dx + s * zug[2].X, dy + s * zug[2].Y);
    if (pfeil) {
        // If the theme has no such colour, the arrow keeps its own brush.
        const auto blass = IsEnabled() ? nullptr : TryFindResource(Theme::TextfarbeAus).value_or(nullptr);
        return zeichnung.DrawGeometry(blass ? blass : Fuellung(), nullptr,
                                      pfad.Close().Build(Media::FillRule::EvenOdd));
    }
    zeichnung.DrawGeometry(
        nullptr, Neu<Media::Pen>(Fuellung(), 1.5 * s, Media::PenLineJoin::Round, Media::PenLineCap::Round),
        pfad.Build(Media::FillRule::EvenOdd));
}

} // namespace Tervan::UI::Controls
