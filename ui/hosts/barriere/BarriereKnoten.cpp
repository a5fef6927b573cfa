#include "ui/hosts/barriere/BarriereKnoten.h"

namespace Tervan::UI::Hosts {

using Automation::AutomationOrientation;

BarriereEigenschaft BarriereKnoten::Unterschiede(const BarriereKnoten& anderer) const {
    using enum BarriereEigenschaft;
    const BarriereKnoten &a = *this, &b = anderer;
    BarriereEigenschaft alle = Keine;
    auto vergleiche = [&](BarriereEigenschaft eigenschaft, auto... felder) {
        if (!(Gleich(a.*felder, b.*felder) && ...))
            alle |= eigenschaft;
    };
    using K = BarriereKnoten;
    vergleiche(Rolle, &K::Rolle, &K::Modal);
    vergleiche(Name, &K::Name);
    vergleiche(Hilfetext, &K::Hilfetext);
    vergleiche(Zustand, &K::Zustand, &K::Kennwort, &K::Abgeschnitten, &K::Muster, &K::Ausrichtung, &K::Live);
    vergleiche(Wert, &K::Wert, &K::Langtext, &K::NurLesen);
    vergleiche(Umschalten, &K::Umschaltzustand);
    vergleiche(Klappen, &K::Klappzustand);
    vergleiche(Bereich, &K::Bereich);
    vergleiche(Bildlauf, &K::Bildlauf);
    vergleiche(Text, &K::Text);
    vergleiche(Rechteck, &K::Rechteck);
    vergleiche(Satz, &K::Ebene, &K::PositionImSatz, &K::GroesseDesSatzes, &K::Zeile, &K::Spalte, &K::Gitter,
               &K::Zeilen, &K::Spalten);
    vergleiche(Auswahl, &K::Mehrfachauswahl, &K::AuswahlNoetig, &K::Auswahlbehaelter, &K::Auswahl);
    return alle;
}

AutomationOrientation BarriereKnoten::TeilerAusrichtung() const {
    if (Rolle != Automation::AutomationRolle::Teiler)
        return AutomationOrientation::None;
    if (Ausrichtung != AutomationOrientation::None || Rechteck.IsEmpty())
        return Ausrichtung;
    return Rechteck.Width <= Rechteck.Height ? AutomationOrientation::Vertical
                                             : AutomationOrientation::Horizontal;
}

} // namespace Tervan::UI::Hosts
