#include "ui/themes/Themenwert.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/themes/Farben.h"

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

/// Whether black reads better on it than white.
bool IstHell(Media::Color farbe) {
    constexpr double mitte = 0.179; // there both have the same contrast
    auto licht = [](uint8_t kanal) {
        const double c = kanal / 255.0;
        return c <= 0.04045 ? c / 12.92 : std::pow((c + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * licht(farbe.R) + 0.7152 * licht(farbe.G) + 0.0722 * licht(farbe.B) > mitte;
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
    else if (hell_) {
        // What stands on the accent depends on that, whichever the user has chosen.
        const bool dunkel =
            &schluessel_ == &Farben::TextAufAkzent ? IstHell(variante.Akzent) : variante.Dunkel;
        pinsel = Neu<Media::SolidColorBrush>(Argb(dunkel ? dunkel_ : *hell_));
    }
    ressourcen.Setze(schluessel_, pinsel);
    return true;
}

} // namespace Tervan::UI::Themes
