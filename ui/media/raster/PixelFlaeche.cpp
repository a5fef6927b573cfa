#include "ui/media/raster/PixelFlaeche.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Raster {

std::u16string PixelRechteck::ToString() const {
    const std::u16string texte[] = {WertText(X),        WertText(Y),        WertText(Breite),
                                    WertText(Hoehe),    WertText(Rechts()), WertText(Unten()),
                                    WertText(IstLeer())};
    return VerbundText(Typname, u"X, Y, Breite, Hoehe, Rechts, Unten, IstLeer", texte);
}

PixelFlaeche::PixelFlaeche(int32_t breite, int32_t hoehe) : breite_(breite), hoehe_(hoehe) {
    if (breite < 0 || hoehe < 0 || int64_t{breite} * hoehe > HoechstePixelzahl)
        throw ArgumentOutOfRangeException(u"breite", u"Unzulässige Flächengrösse " + WertText(breite) +
                                                         u" × " + WertText(hoehe) + u".");
    pixel_ = Feld<uint32_t>::Nullen(size_t(breite) * hoehe);
}

} // namespace Tervan::UI::Raster
