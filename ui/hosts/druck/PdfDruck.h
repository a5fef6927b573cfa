#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "ui/core/dienste/Druckauftrag.h"
#include "ui/hosts/druck/PdfSchreiber.h"
#include "ui/media/raster/PixelFlaeche.h"

namespace Tervan::UI::Hosts::Drucken {

struct PdfDruck {
    /// The whole job as a PDF file. Cancelled, it stops in front of the next page.
    static void Schreibe(const Dienste::Druckauftrag& auftrag, PdfSchreiber::Ausgabe ziel,
                         const CancellationToken& abbruch = {});
};

/// For printers that take nothing but pixels.
struct Seitenraster {
    /// A page on white paper, with 36 to 600 dots per inch.
    static Ref<Raster::PixelFlaeche> Rastere(const Dienste::Druckauftrag& auftrag, size_t seite,
                                             double dpi = 300);
};

} // namespace Tervan::UI::Hosts::Drucken
