/*
 * Guards the limits of a track: a refused value throws before Setze runs, so the old limit stays.
 */
#include "ui/layout/DefinitionBase.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Layout {

void DefinitionBase::SetMin(double wert) {
    if (!std::isfinite(wert) || wert < 0)
        throw ArgumentException(Verbinde(u"Das Minimum ", wert, u" muss endlich und ≥ 0 sein."), u"value");
    Setze(min_, wert);
}

void DefinitionBase::SetMax(double wert) {
    // Written as a negation so that NaN, for which each comparison is false, is refused too.
    if (!(wert >= 0))
        throw ArgumentException(Verbinde(u"Das Maximum ", wert, u" muss ≥ 0 sein (unendlich erlaubt)."),
                                u"value");
    Setze(max_, wert);
}

} // namespace Tervan::UI::Layout
