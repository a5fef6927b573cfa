#include "ui/themes/Schlicht.h"

#include "ui/core/stil/Style.h"
#include "ui/themes/SchlichteStile.h"
#include "ui/vorlagen/HeaderedContentControl.h"

namespace Tervan::UI::Themes {

Ref<Media::Brush> Schlichtes::Farbton(uint8_t rot, uint8_t gruen, uint8_t blau) {
    return Neu<Media::SolidColorBrush>(Media::Color{255, rot, gruen, blau});
}

namespace {

Ref<Media::Brush> Grau(uint8_t wert) { return Schlichtes::Farbton(wert, wert, wert); }

Ref<Theme> Baue() {
    using namespace Controls;
    using namespace Schlichtes;
    auto theme = Neu<Theme>(u"Schlicht");
    ResourceDictionary& ressourcen = *theme->Ressourcen;
    ressourcen.Setze(Theme::Textfarbe, Grau(30));
    ressourcen.Setze(Theme::Schriftgroesse, 14);
    ressourcen.Setze(Flaeche, Grau(250));
    ressourcen.Setze(FlaecheUeber, Grau(242));
    ressourcen.Setze(FlaecheGedrueckt, Grau(228));
    ressourcen.Setze(FlaecheFokus, Farbton(232, 241, 253));
    ressourcen.Setze(Rand, Grau(190));
    ressourcen.Setze(RandUeber, Grau(140));
    ressourcen.Setze(RandBlass, Grau(222));
    ressourcen.Setze(TextBlass, Grau(160));
    ressourcen.Setze(Akzent, Farbton(38, 110, 214));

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
    GestalteKnoepfe(*theme);
    GestalteRollen(*theme);
    GestalteTexte(*theme);
    GestalteMenues(*theme);
    ressourcen.FriereEin();
    return theme;
}

} // namespace

Theme& Schlicht() {
    static const Ref<Theme> theme = Baue();
    return *theme;
}

} // namespace Tervan::UI::Themes
