#include "ui/vorlagen/Border.h"

#include "ui/media/DrawingContext.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

using Media::PathGeometry;

TERVAN_DEFINIERE(Border, BackgroundProperty, .Changed = &Border::InvalidateVisual);
TERVAN_DEFINIERE(Border, BorderBrushProperty, .Changed = &Border::InvalidateVisual);
TERVAN_DEFINIERE(Border, BorderThicknessProperty, .Changed = &Border::RandGeaendert, .Validate = IstRand);
TERVAN_DEFINIERE(
    Border, CornerRadiusProperty, .Changed = &Border::FormGeaendert,
    .Validate = [](UI::CornerRadius r) { return r.IstGueltig(); });
TERVAN_DEFINIERE(Border, PaddingProperty, .Changed = &Border::InvalidateMeasure, .Validate = IstRand);

Ref<Border> Border::Fuer(VorlagenKontext& kontext) {
    auto rahmen = Neu<Border>();
    kontext.Binde(*rahmen, BackgroundProperty, Control::BackgroundProperty);
    kontext.Binde(*rahmen, BorderBrushProperty, Control::BorderBrushProperty);
    kontext.Binde(*rahmen, BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*rahmen, CornerRadiusProperty, Control::CornerRadiusProperty);
    return rahmen;
}

bool Border::IstRand(Thickness t) {
    return t.IstEndlich() && t.Left >= 0 && t.Top >= 0 && t.Right >= 0 && t.Bottom >= 0;
}

void Border::FormGeaendert() {
    flaeche_ = ring_ = nullptr;
    InvalidateVisual();
}
void Border::RandGeaendert() {
    FormGeaendert();
    InvalidateMeasure();
}

// Layout ------------------------------------------------------------------------------

Thickness Border::Abstand() const {
    const Thickness rand = BorderThickness(), innen = Padding();
    return {rand.Left + innen.Left, rand.Top + innen.Top, rand.Right + innen.Right,
            rand.Bottom + innen.Bottom};
}

Size Border::MeasureOverride(Size verfuegbar) {
    const Thickness abstand = Abstand();
    Size wunsch{abstand.Waagrecht(), abstand.Senkrecht()};
    if (const Ref<UIElement> kind = kind_) {
        kind->Measure(
            {Max(0.0, verfuegbar.Width - wunsch.Width), Max(0.0, verfuegbar.Height - wunsch.Height)});
        wunsch.Width += kind->DesiredSize().Width;
        wunsch.Height += kind->DesiredSize().Height;
    }
    return wunsch;
}

Size Border::ArrangeOverride(Size endgueltig) {
    if (kind_)
        kind_->Arrange(CornerRadius::Eingerueckt({0, 0, endgueltig.Width, endgueltig.Height}, Abstand()));
    return endgueltig;
}

// Drawing -------------------------------------------------------------------------------

PathGeometry* Border::Flaeche() {
    const UI::CornerRadius radius = CornerRadius();
    if (!flaeche_ || flaeche_->Grenzen() != Kasten()) {
        flaeche_ = PathGeometry::EigenerPuffer(true, 1, Media::FillRule::Nonzero);
        radius.Setze(*flaeche_, 0, radius.Berechne(Kasten(), radius.Ellipsen(radius.Aussen(Kasten()))), true);
        flaeche_ = flaeche_->Fertig().Versiegle();
    }
    return flaeche_.get();
}

PathGeometry* Border::Ring() {
    const Thickness dicke = BorderThickness();
    if (!(dicke.Waagrecht() + dicke.Senkrecht() > 0))
        return nullptr;
    if (!ring_ || ring_->Grenzen() != Kasten()) {
        const bool rund = !CornerRadius().IstEckig();
        ring_ = PathGeometry::EigenerPuffer(rund, 2, Media::FillRule::EvenOdd);
        CornerRadius().FuelleRing(*ring_, Kasten(), dicke, rund);
        ring_ = ring_->Versiegle();
    }
    return ring_.get();
}

namespace {

bool IstSichtbar(const Media::Brush* pinsel) {
    auto* einfarbig = Als<Media::SolidColorBrush>(pinsel);
    return pinsel && !(einfarbig && einfarbig->Color().A == 0);
}

} // namespace

void Border::OnRender(Media::DrawingContext& zeichnung) {
    if (IstSichtbar(Background())) {
        if (CornerRadius().IstEckig())
            zeichnung.DrawRectangle(Background(), nullptr, Kasten());
        else
            zeichnung.DrawGeometry(Background(), nullptr, Flaeche());
    }
    if (IstSichtbar(BorderBrush()))
        if (PathGeometry* ring = Ring())
            zeichnung.DrawGeometry(BorderBrush(), nullptr, ring);
}

bool Border::HitTestCore(Point lokal) {
    if (!Kasten().Contains(lokal))
        return false;
    if (Background() && (CornerRadius().IstEckig() || Flaeche()->Contains(lokal)))
        return true;
    PathGeometry* ring = BorderBrush() ? Ring() : nullptr;
    return ring && ring->Contains(lokal);
}

} // namespace Tervan::UI::Controls
