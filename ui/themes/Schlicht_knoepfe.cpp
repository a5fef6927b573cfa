#include "ui/controls/knoepfe/Button.h"
#include "ui/core/stil/Style.h"
#include "ui/text/TextElement.h"
#include "ui/themes/SchlichteStile.h"

namespace Tervan::UI::Themes {

void Schlichtes::GestalteKnoepfe(Theme& theme) {
    using namespace Controls;
    auto knopf = Neu<Style>(ButtonBase::Klasse())
                     ->Setze(Control::BackgroundProperty, Flaeche)
                     ->Setze(Control::BorderBrushProperty, Rand)
                     ->Setze(Control::BorderThicknessProperty, {1, 1, 1, 1})
                     ->Setze(Control::CornerRadiusProperty, {4, 4, 4, 4})
                     ->Setze(Control::PaddingProperty, {12, 5, 12, 5})
                     ->Setze(Control::HorizontalContentAlignmentProperty, HorizontalAlignment::Center)
                     ->Setze(Control::VerticalContentAlignmentProperty, VerticalAlignment::Center);
    // Where several hold, the last one counts.
    knopf->Triggers.Add(Neu<Trigger>()
                            ->Und(Control::IsFocusVisibleProperty, true)
                            ->Setze(Control::BackgroundProperty, FlaecheFokus));
    knopf->Triggers.Add(Neu<Trigger>()
                            ->Und(UIElement::IsPointerOverProperty, true)
                            ->Setze(Control::BackgroundProperty, FlaecheUeber)
                            ->Setze(Control::BorderBrushProperty, RandUeber));
    knopf->Triggers.Add(Neu<Trigger>()
                            ->Und(ButtonBase::IsPressedProperty, true)
                            ->Setze(Control::BackgroundProperty, FlaecheGedrueckt)
                            ->Setze(Control::BorderBrushProperty, RandUeber));
    knopf->Triggers.Add(Neu<Trigger>()
                            ->Und(Control::IsFocusVisibleProperty, true)
                            ->Setze(Control::BorderBrushProperty, Akzent));
    knopf->Triggers.Add(Neu<Trigger>()
                            ->Und(UIElement::IsEnabledProperty, false)
                            ->Setze(Control::BorderBrushProperty, RandBlass)
                            ->Setze(TextElement::ForegroundProperty, TextBlass));
    theme.SetzeStil(ButtonBase::Klasse(), knopf);

    auto standard = Neu<Style>(Button::Klasse(), knopf);
    standard->Triggers.Add(
        Neu<Trigger>()->Und(Button::IsDefaultedProperty, true)->Setze(Control::BorderBrushProperty, Akzent));
    theme.SetzeStil(Button::Klasse(), standard);
}

} // namespace Tervan::UI::Themes
