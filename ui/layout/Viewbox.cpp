#include "ui/layout/Viewbox.h"

#include "ui/layout/Richtung.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(Viewbox, StretchProperty, .DefaultValue = Layout::Stretch::Uniform,
                 .Changed = &Viewbox::InvalidateMeasure);
TERVAN_DEFINIERE(Viewbox, StretchDirectionProperty, .DefaultValue = Layout::StretchDirection::Both,
                 .Changed = &Viewbox::InvalidateMeasure);

void Viewbox::Aufbau() {
    FrameworkElement::Aufbau();
    AddVisualChild(traeger_);
}

Streckung Viewbox::Faktor(Size inhalt, Size verfuegbar) const {
    if (inhalt == Size())
        return {};
    const auto [x, y] = Streckung::Faktor(inhalt, verfuegbar, Stretch(), StretchDirection());
    return {Begrenze(x, 1e-6, 1e6), Begrenze(y, 1e-6, 1e6)};
}

Size Viewbox::MeasureOverride(Size verfuegbar) {
    traeger_->Measure({Unendlich, Unendlich});
    const Size inhalt = traeger_->DesiredSize();
    const auto [x, y] = Faktor(inhalt, verfuegbar);
    return {std::min(x * inhalt.Width, verfuegbar.Width), std::min(y * inhalt.Height, verfuegbar.Height)};
}

namespace {

/// How far content that is too large sticks out at the near edge. Works for both axes, whose alignments have
/// the same numbers.
double Ueberstand(HorizontalAlignment ausrichtung, double zuviel) {
    if (zuviel <= 0)
        return 0;
    return ausrichtung == HorizontalAlignment::Center  ? -0.5 * zuviel
           : ausrichtung == HorizontalAlignment::Right ? -zuviel
                                                       : 0;
}

} // namespace

Size Viewbox::ArrangeOverride(Size endgueltig) {
    const Size inhalt = traeger_->DesiredSize();
    const auto [x, y] = Faktor(inhalt, endgueltig);
    traeger_->Arrange({0, 0, inhalt.Width, inhalt.Height});

    const Size gestreckt{x * inhalt.Width, y * inhalt.Height};
    const Size gezeigt{std::min(gestreckt.Width, endgueltig.Width),
                       std::min(gestreckt.Height, endgueltig.Height)};
    traeger_->SetRenderTransform(
        Matrix::CreateScale(x, y) *
        Matrix::CreateTranslation(
            Ueberstand(HorizontalAlignment(), gestreckt.Width - gezeigt.Width),
            Ueberstand(UI::HorizontalAlignment(VerticalAlignment()), gestreckt.Height - gezeigt.Height)));
    const bool zuGross = gestreckt.Width > endgueltig.Width || gestreckt.Height > endgueltig.Height;
    if (zuGross != ClipToBounds())
        SetClipToBounds(zuGross);
    return gezeigt;
}

} // namespace Tervan::UI::Layout
