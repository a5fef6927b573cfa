#include "ui/controls/rollen/ScrollBar.h"
#include "ui/core/stil/Style.h"
#include "ui/themes/SchlichteStile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Themes {

namespace {

using namespace Controls;

double Deckkraft(const Thumb& griff) {
    if (!griff.IsEnabled())
        return 0; // there is nothing to scroll
    return griff.IsDragging() ? 1 : griff.IsPointerOver() ? 0.8 : 0.5;
}

/// A slim bar, inside of room where it can be taken hold of.
Ref<UIElement> Griff(Thumb&, VorlagenKontext& kontext) {
    static const Animation::Uebergang<double> blende(std::chrono::milliseconds(120),
                                                     Animation::Interpolationen::Zahl);
    auto strich = Neu<Border>();
    strich->SetMinWidth(6);
    strich->SetMinHeight(6);
    strich->SetCornerRadius({3, 3, 3, 3});
    kontext.Binde(*strich, Border::BackgroundProperty, Control::BackgroundProperty);
    kontext.Binde(*strich, FrameworkElement::MarginProperty, Control::PaddingProperty);
    kontext.Binde(*strich, Visual::OpacityProperty, Deckkraft,
                  {UIElement::IsEnabledProperty, Thumb::IsDraggingProperty, UIElement::IsPointerOverProperty},
                  blende);
    auto platz = Neu<Border>();
    platz->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{0, 0, 0, 0}));
    platz->SetChild(strich);
    return platz;
}

Ref<UIElement> Leiste(ScrollBar&, VorlagenKontext& kontext) {
    static const auto griffvorlage = ControlTemplate::Fuer<Thumb>(Griff);
    auto bahn = ScrollBar::Bahn(kontext);
    bahn->Thumb()->SetTemplate(griffvorlage);
    kontext.Binde(*bahn->Thumb(), Control::PaddingProperty,
                  [](const ScrollBar& leiste) {
                      return leiste.Orientation() == Layout::Orientation::Vertical ? Thickness{3, 1, 3, 1}
                                                                                   : Thickness{1, 3, 1, 3};
                  },
                  {ScrollBar::OrientationProperty});
    return bahn;
}

} // namespace

void Schlichtes::GestalteRollen(Theme& theme) {
    theme.SetzeStil(ScrollBar::Klasse(),
                    Neu<Style>(ScrollBar::Klasse())
                        ->Setze(Control::TemplateProperty, ControlTemplate::Fuer<ScrollBar>(Leiste)));
}

} // namespace Tervan::UI::Themes
