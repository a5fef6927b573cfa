#include "ui/controls/text/Hyperlink.h"
#include "ui/media/Brush.h"
#include "ui/themes/SchlichteStile.h"

namespace Tervan::UI::Themes {

void Schlichtes::GestalteTexte(Theme& theme) {
    using Controls::Hyperlink;
    auto setze = [&](const Farbe& schluessel, uint8_t rot, uint8_t gruen, uint8_t blau) {
        theme.Ressourcen->Setze(schluessel, Neu<Media::SolidColorBrush>(Media::Color{255, rot, gruen, blau}));
    };
    setze(Theme::TextfarbeAus, 160, 160, 160);
    setze(Theme::FokusAussen, 38, 110, 214);
    setze(Hyperlink::Verweisfarbe, 0, 90, 180);
    setze(Hyperlink::VerweisfarbeUeber, 0, 60, 140);
    setze(Hyperlink::VerweisfarbeGedrueckt, 190, 60, 20);
    setze(Hyperlink::VerweisfarbeBesucht, 92, 45, 145);
}

} // namespace Tervan::UI::Themes
