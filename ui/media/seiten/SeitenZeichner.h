#pragma once

#include "global/szenen/Anzeigeliste.h"
#include "ui/media/DrawingList.h"

namespace Tervan::UI::Media {

/// A page, recorded. In points, with the y axis pointing down.
struct GezeichneteSeite {
    double Breite = 0, Hoehe = 0;
    Ref<DrawingList> Zeichnung;
    Global::Szenen::Funde Funde;
    TERVAN_VERBUND(GezeichneteSeite, Breite, Hoehe, Zeichnung)
};

class Schriftbibliothek;

/// Paints pages as elements are painted. What can't be shown is found in the `Funde`, and the rest is there.
/// Letters that the standard fonts lack come from `schriften`.
struct SeitenZeichner {
    static GezeichneteSeite Zeichne(const Global::Szenen::Seitenszene& szene,
                                    Schriftbibliothek* schriften = nullptr);
    static GezeichneteSeite Zeichne(const Global::Szenen::Anzeigeliste& liste,
                                    Schriftbibliothek* schriften = nullptr);
};

} // namespace Tervan::UI::Media
