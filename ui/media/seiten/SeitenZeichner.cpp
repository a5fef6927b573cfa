#include "ui/media/seiten/SeitenZeichner.h"

#include "global/szenen/SzenenAbspieler.h"
#include "ui/media/seiten/Seitenlauf.h"

namespace Tervan::UI::Media {

GezeichneteSeite SeitenZeichner::Zeichne(const Global::Szenen::Seitenszene& szene) {
    return Zeichne(Global::Szenen::SzenenAbspieler::Spiele(szene));
}

GezeichneteSeite SeitenZeichner::Zeichne(const Global::Szenen::Anzeigeliste& liste) {
    GezeichneteSeite seite{liste.Breite, liste.Hoehe, nullptr, liste.Funde};
    Seitenlauf lauf({liste.Breite, liste.Hoehe}, seite.Funde);
    lauf.Zeichne(liste.Elemente);
    seite.Zeichnung = lauf.Schliesse();
    return seite;
}

} // namespace Tervan::UI::Media
