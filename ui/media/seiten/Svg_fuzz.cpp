// Draws whatever it is given as an SVG file, as small as a symbol.

#include "global/svg/SvgZeichnung.h"
#include "ui/media/raster/Rasterisierer.h"
#include "ui/media/seiten/SeitenZeichner.h"

using namespace Tervan;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    Global::Szenen::Anzeigeliste liste{32, 32};
    const Bytes datei(std::vector<uint8_t>(daten, daten + laenge));
    liste.Elemente.push_back({.Inhalt = Global::Szenen::AnzeigeSvg{datei, 0, 0, 32, 32, true}});
    const auto seite = UI::Media::SeitenZeichner::Zeichne(liste);
    auto flaeche = Neu<UI::Raster::PixelFlaeche>(32, 32);
    UI::Raster::Rasterisierer().Zeichne(*seite.Zeichnung, *flaeche, 1, flaeche->Gesamt());
    return 0;
}
