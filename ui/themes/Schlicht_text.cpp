#include "ui/media/Brush.h"
#include "ui/text/Hyperlink.h"
#include "ui/themes/SchlichteStile.h"

namespace Tervan::UI::Themes {

void Schlichtes::GestalteTexte(Theme& theme) {
    using Controls::Hyperlink;
    ResourceDictionary& ressourcen = *theme.Ressourcen;
    ressourcen.Setze(Theme::TextfarbeAus, *ressourcen.TryGet(TextBlass));
    ressourcen.Setze(Theme::FokusAussen, *ressourcen.TryGet(Akzent));
    ressourcen.Setze(Hyperlink::Verweisfarbe, Farbton(0, 90, 180));
    ressourcen.Setze(Hyperlink::VerweisfarbeUeber, Farbton(0, 60, 140));
    ressourcen.Setze(Hyperlink::VerweisfarbeGedrueckt, Farbton(190, 60, 20));
    ressourcen.Setze(Hyperlink::VerweisfarbeBesucht, Farbton(92, 45, 145));
}

} // namespace Tervan::UI::Themes
