/*
 * Plays a scene into a display list and paints that list into a recording, together with what
 * could not be shown.
 */
#include "ui/media/seiten/SeitenZeichner.h"

#include "global/szenen/SzenenAbspieler.h"
#include "ui/media/seiten/Seitenlauf.h"

namespace Tervan::UI::Media {

GezeichneteSeite SeitenZeichner::Zeichne(const Global::Szenen::Seitenszene& szene,
                                         Schriftbibliothek* schriften) {
    return Zeichne(Global::Szenen::SzenenAbspieler::Spiele(szene), schriften);
}

GezeichneteSeite SeitenZeichner::Zeichne(const Global::Szenen::Anzeigeliste& liste,
                                         Schriftbibliothek* schriften) {
    GezeichneteSeite seite{liste.Breite, liste.Hoehe, nullptr, liste.Funde};
    // The run adds its findings to the page's own, which begin with those of the list.
    Seitenlauf lauf({liste.Breite, liste.Hoehe}, seite.Funde, schriften);
    lauf.Zeichne(liste.Elemente);
    seite.Zeichnung = lauf.Schliesse();
    return seite;
}

} // namespace Tervan::UI::Media
