#include "ui/layout/TableLayoutStyle.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Layout {

void TableLayoutStyle::SetSizeType(Layout::SizeType wert) {
    if (!IstMitglied(wert))
        throw ArgumentOutOfRangeException(u"value");
    Setze(art_, wert);
}

void TableLayoutStyle::SetGroesse(double wert) {
    if (!std::isfinite(wert) || wert < 0)
        throw ArgumentOutOfRangeException(u"wert", u"Eine Grösse ist endlich und nicht negativ.",
                                          Verbinde(wert));
    Setze(groesse_, wert);
}

} // namespace Tervan::UI::Layout
