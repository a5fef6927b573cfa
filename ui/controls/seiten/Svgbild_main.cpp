// Svgbild IN.svg OUT.png WIDTH HEIGHT: the drawing in the middle, as large as it can be, and nothing behind
// it. Tells what the drawing leaves out.

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "global/svg/SvgZeichnung.h"
#include "ui/hosts/PngSchreiber.h"
#include "ui/media/raster/Rasterisierer.h"
#include "ui/media/seiten/SeitenZeichner.h"

#include <iostream>

using namespace Tervan;

static void Zeichne(std::u16string_view svg, std::u16string_view png, int32_t breite, int32_t hoehe) {
    constexpr int64_t GroessteDatei = 256 << 20;
    const Bytes datei = LiesDatei(svg, GroessteDatei);
    const auto groesse = Global::Svg::SvgZeichnung::Groesse(datei);
    const double s = std::min(breite / groesse.Width, hoehe / groesse.Height);
    const double b = groesse.Width * s, h = groesse.Height * s;
    // Whole pixels beside it: edges of symbols stay sharp.
    const double x = RundeAuf((breite - b) / 2), oben = RundeAuf((hoehe - h) / 2);
    const Global::Szenen::AnzeigeSvg quelle{datei, x, hoehe - oben - h, b, h};
    auto liste = Global::Svg::SvgAnzeige::Inhalt(quelle);
    liste.Breite = breite;
    liste.Hoehe = hoehe;
    const auto seite = UI::Media::SeitenZeichner::Zeichne(liste);

    auto flaeche = Neu<UI::Raster::PixelFlaeche>(breite, hoehe);
    UI::Raster::Rasterisierer().Zeichne(*seite.Zeichnung, *flaeche, 1, flaeche->Gesamt());
    UI::Hosts::SchreibePng(png, *flaeche);
    for (auto& [fund, anzahl] : seite.Funde)
        std::cout << anzahl << " " << NachUtf8(fund) << "\n";
}

int main(int anzahl, char** argumente) {
    std::vector<std::u16string> worte;
    for (int i = 1; i < anzahl; i++)
        worte.push_back(VonUtf8(argumente[i]));
    const auto breite = worte.size() == 4 ? LiesGanzzahl<int32_t>(worte[2]) : std::nullopt;
    const auto hoehe = worte.size() == 4 ? LiesGanzzahl<int32_t>(worte[3]) : std::nullopt;
    if (!breite || !hoehe || *breite < 1 || *hoehe < 1) {
        std::cerr << "Aufruf: Tervan.Svgbild BILD.svg BILD.png BREITE HOEHE\n";
        return 2;
    }
    try {
        Zeichne(worte[0], worte[1], *breite, *hoehe);
        return 0;
    } catch (const std::exception& fehler) {
        std::cerr << fehler.what() << "\n";
        return 1;
    }
}
