#include "ui/media/raster/PixelFlaeche.h"

#include "basis/Ausnahme.h"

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
    // calloc leaves the clearing of large blocks to the system: a page costs nothing before it is drawn on.
    pixel_.reset(static_cast<uint32_t*>(std::calloc(std::max<size_t>(Anzahl(), 1), sizeof(uint32_t))));
    if (!pixel_)
        throw OutOfMemoryException();
}

} // namespace Tervan::UI::Raster
