#include "ui/themes/Schlicht.h"

#include "ui/core/stil/Style.h"
#include "ui/markup/HeaderedContentControl.h"

namespace Tervan::UI::Themes {

namespace {

constexpr RessourcenSchluessel<Ref<Media::Brush>> Flaeche{u"Schlicht.Flaeche"}, Rand{u"Schlicht.Rand"},
    RandUeber{u"Schlicht.RandUeber"};

Ref<Media::Brush> Grau(uint8_t wert) {
    return Neu<Media::SolidColorBrush>(Media::Color{255, wert, wert, wert});
}

Ref<Theme> Baue() {
    using namespace Controls;
    auto theme = Neu<Theme>(u"Schlicht");
    ResourceDictionary& ressourcen = *theme->Ressourcen;
    ressourcen.Setze(Theme::Textfarbe, Grau(30));
    ressourcen.Setze(Theme::Schriftgroesse, 14);
    ressourcen.Setze(Flaeche, Grau(250));
    ressourcen.Setze(Rand, Grau(190));
    ressourcen.Setze(RandUeber, Grau(110));

    auto kasten = Neu<Style>(HeaderedContentControl::Klasse())
                      ->Setze(Control::BackgroundProperty, Flaeche)
                      ->Setze(Control::BorderBrushProperty, Rand)
                      ->Setze(Control::BorderThicknessProperty, {1, 1, 1, 1})
                      ->Setze(Control::CornerRadiusProperty, {4, 4, 4, 4})
                      ->Setze(Control::PaddingProperty, {8, 8, 8, 8});
    kasten->Triggers.Add(Neu<Trigger>()
                             ->Und(UIElement::IsPointerOverProperty, true)
                             ->Setze(Control::BorderBrushProperty, RandUeber));
    theme->SetzeStil(HeaderedContentControl::Klasse(), kasten);
    ressourcen.FriereEin();
    return theme;
}

} // namespace

Theme& Schlicht() {
    static const Ref<Theme> theme = Baue();
    return *theme;
}

} // namespace Tervan::UI::Themes
