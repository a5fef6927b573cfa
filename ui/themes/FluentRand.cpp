#include "ui/themes/FluentRand.h"

#include "ui/media/DrawingContext.h"
#include "ui/vorlagen/Randdicke.h"

namespace Tervan::UI::Themes {

using Media::LinearGradientBrush;
using Media::PathGeometry;
using Media::SolidColorBrush;

TERVAN_DEFINIERE(FluentRand, RandProperty, .Changed = &FluentRand::InvalidateVisual);
TERVAN_DEFINIERE(FluentRand, UntenProperty, .Changed = &FluentRand::InvalidateVisual);
TERVAN_DEFINIERE(
    FluentRand, CornerRadiusProperty, .Changed = &FluentRand::FormGeaendert,
    .Validate = [](UI::CornerRadius r) { return r.IstGueltig(); });
TERVAN_DEFINIERE(
    FluentRand, DickeProperty, .DefaultValue = 1, .Changed = &FluentRand::FormGeaendert,
    .Validate = [](double d) { return IstEndlich(d) && d >= 0; });

void FluentRand::FormGeaendert() {
    flaeche_ = ring_ = nullptr;
    InvalidateVisual();
}

/// The colour of the sides, which becomes the lower edge's over the last three units.
Ref<Media::Brush> FluentRand::Pinsel() {
    constexpr double hoehe = 3;
    auto *rand = Als<SolidColorBrush>(Rand()), *unten = Als<SolidColorBrush>(Unten());
    if (!rand || !unten || rand->Color() == unten->Color())
        return Rand();
    const Point ende{0, Lage().Height};
    if (!verlauf_ || verlauf_->EndPoint() != ende || verlauf_->Stops()[0].Color != rand->Color() ||
        verlauf_->Stops()[1].Color != unten->Color())
        verlauf_ = Neu<LinearGradientBrush>(
            std::vector<Media::GradientStop>{{0, rand->Color()}, {1, unten->Color()}},
            Point{0, ende.Y - hoehe}, ende);
    return verlauf_;
}

void FluentRand::OnRender(Media::DrawingContext& zeichnung) {
    if (CornerRadius().IstEckig()) {
        Panel::OnRender(zeichnung);
    } else if (auto* pinsel = Background()) {
        if (!flaeche_ || flaeche_->Grenzen() != Kasten())
            flaeche_ = CornerRadius().Flaeche(Kasten());
        zeichnung.DrawGeometry(pinsel, nullptr, flaeche_);
    }
    ZeichneRand(zeichnung);
}

void FluentRand::ZeichneRand(Media::DrawingContext& zeichnung) {
    const Rect kasten = Kasten();
    if (!Rand() || !(Dicke() > 0) || !(kasten.Width > 0) || !(kasten.Height > 0))
        return;
    const Thickness dicke = Controls::InGanzenPixeln(*this, {Dicke(), Dicke(), Dicke(), Dicke()});
    if (!ring_ || ring_->Grenzen() != kasten || ringdicke_ != dicke.Top) {
        const bool rund = !CornerRadius().IstEckig();
        ring_ = PathGeometry::EigenerPuffer(rund, 2, Media::FillRule::EvenOdd);
        CornerRadius().FuelleRing(*ring_, kasten, dicke, rund);
        ringdicke_ = dicke.Top;
        ring_ = ring_->Versiegle();
    }
    zeichnung.DrawGeometry(Pinsel(), nullptr, ring_);
}

} // namespace Tervan::UI::Themes
