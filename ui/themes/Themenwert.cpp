#include "ui/themes/Themenwert.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Themes {

void Themenwert::TrageAlle(ResourceDictionary& ressourcen, const Variante& variante) {
    std::vector<const Themenwert*> offen;
    for (auto* wert = erster_; wert; wert = wert->naechster_)
        offen.push_back(wert);
    while (!offen.empty())
        if (!std::erase_if(offen, [&](auto* wert) { return wert->Trage(ressourcen, variante); }))
            throw InvalidOperationException(u"Farben des Themes verweisen im Kreis aufeinander.");
}

std::vector<const RessourcenSchluessel<>*> Themenwert::Schluessel() {
    std::vector<const RessourcenSchluessel<>*> alle;
    for (auto* wert = erster_; wert; wert = wert->naechster_)
        alle.push_back(&wert->fuer_);
    return alle;
}

namespace {

Media::Color MitAlpha(Media::Color farbe, uint8_t alpha) { return {alpha, farbe.R, farbe.G, farbe.B}; }

Media::Color Argb(uint32_t wert) {
    return {uint8_t(wert >> 24), uint8_t(wert >> 16), uint8_t(wert >> 8), uint8_t(wert)};
}

} // namespace

bool Farbwert::Trage(ResourceDictionary& ressourcen, const Variante& variante) const {
    Ref<Media::Brush> pinsel;
    if (wie_) {
        auto* anderer = ressourcen.Suche(*wie_);
        if (!anderer)
            return false;
        pinsel = static_cast<Media::Brush*>(anderer->get());
    } else if (alpha_)
        pinsel = Neu<Media::SolidColorBrush>(MitAlpha(variante.Akzent, *alpha_));
    else if (hell_)
        pinsel = Neu<Media::SolidColorBrush>(Argb(variante.Dunkel ? dunkel_ : *hell_));
    ressourcen.Setze(schluessel_, pinsel);
    return true;
}

} // namespace Tervan::UI::Themes
