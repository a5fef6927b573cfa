#include "ui/vorlagen/FluentGlyphe.h"

#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(FluentGlyphe, FormProperty, .Changed = &FluentGlyphe::InvalidateVisual,
                 .Validate = IstMitglied<GlyphenForm>);
TERVAN_DEFINIERE(FluentGlyphe, FuellungProperty, .Changed = &FluentGlyphe::InvalidateVisual);

namespace {

constexpr double Entwurf = 20; // the side of the square in which the forms are drawn

struct Zug {
    Point Punkte[3];
    bool Gefuellt;
};

Zug ZugVon(GlyphenForm form) {
    if (form == GlyphenForm::Haken)
        return {{{5.5, 10.5}, {8.5, 13.5}, {14.5, 6.5}}, false};
    return {{{12.5, 10}, {7.5, 14}, {7.5, 6}}, true};
}

} // namespace

void FluentGlyphe::OnRender(Media::DrawingContext& zeichnung) {
    const double s = std::min(ActualWidth(), ActualHeight()) / Entwurf;
    if (!Fuellung() || Form() == GlyphenForm::Keine || !(s > 0))
        return;
    const double dx = (ActualWidth() - Entwurf * s) / 2, dy = (ActualHeight() - Entwurf * s) / 2;
    const Zug zug = ZugVon(Form());
    Media::PathBuilder pfad;
    pfad.MoveTo(dx + s * zug.Punkte[0].X, dy + s * zug.Punkte[0].Y);
    pfad.LineTo(dx + s * zug.Punkte[1].X, dy + s * zug.Punkte[1].Y);
    pfad.LineTo(dx + s * zug.Punkte[2].X, dy + s * zug.Punkte[2].Y);
    if (zug.Gefuellt)
        return zeichnung.DrawGeometry(Fuellung(), nullptr, pfad.Close().Build(Media::FillRule::EvenOdd));
    zeichnung.DrawGeometry(
        nullptr, Neu<Media::Pen>(Fuellung(), 1.5 * s, Media::PenLineJoin::Round, Media::PenLineCap::Round),
        pfad.Build(Media::FillRule::EvenOdd));
}

} // namespace Tervan::UI::Controls
