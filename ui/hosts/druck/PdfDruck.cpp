/*
 * Turns a print job either into a PDF, sent page by page through one PdfSchreiber to the caller's
 * sink, or into the pixels of a single page, with sizes in units of 1/96 inch.
 */
#include "ui/hosts/druck/PdfDruck.h"

#include "ui/media/raster/Rasterisierer.h"

namespace Tervan::UI::Hosts::Drucken {

void PdfDruck::Schreibe(const Dienste::Druckauftrag& auftrag, PdfSchreiber::Ausgabe ziel,
                        const CancellationToken& abbruch) {
    constexpr double punkte = 72 / 96.0; // for each unit
    Media::Size groesse = auftrag.Seitengroesse();
    PdfSchreiber schreiber(std::move(ziel), auftrag.Titel());
    for (auto& seite : auftrag.Seiten()) {
        abbruch.Pruefe();
        schreiber.FuegeVektorSeiteHinzu(*seite, groesse.Width * punkte, groesse.Height * punkte);
    }
    // Last chance to cancel: Schliesse writes the pages and fonts without asking again.
    abbruch.Pruefe();
    schreiber.Schliesse();
}

Ref<Raster::PixelFlaeche> Seitenraster::Rastere(const Dienste::Druckauftrag& auftrag, size_t seite,
                                                double dpi) {
    // Infinity and NaN count as 300; the scale stays between 0.375 (36 / 96) and 6.25 (600 / 96)
    // pixels a unit.
    double skalierung = (std::isfinite(dpi) ? Begrenze(dpi, 36.0, 600.0) : 300) / 96;
    auto pixel = [&](double laenge) { return std::max(GanzInt(RundeGerade(laenge * skalierung)), 1); };
    auto flaeche = Neu<Raster::PixelFlaeche>(pixel(auftrag.Seitengroesse().Width),
                                             pixel(auftrag.Seitengroesse().Height));
    std::ranges::fill(flaeche->Pixel(), Raster::PixelFlaeche::Vormultipliziert({255, 255, 255, 255}));
    Raster::Rasterisierer().Zeichne(*auftrag.Seiten()[seite], *flaeche, skalierung, flaeche->Gesamt());
    return flaeche;
}

} // namespace Tervan::UI::Hosts::Drucken
