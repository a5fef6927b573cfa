/*
 * Sizes the memory of a drawing surface and reuses it from one picture to the next. The
 * constructor gives zeroed pixels, while Bemiss keeps a buffer that is large enough and returns
 * its unused tail to the system. Both check the measurements before they touch anything.
 */
#include "ui/media/raster/PixelFlaeche.h"

#include "basis/fehler/Ausnahme.h"

#include <sys/mman.h>

namespace Tervan::UI::Raster {

std::u16string PixelRechteck::ToString() const {
    const std::u16string texte[] = {WertText(X),        WertText(Y),        WertText(Breite),
                                    WertText(Hoehe),    WertText(Rechts()), WertText(Unten()),
                                    WertText(IstLeer())};
    return VerbundText(Typname, u"X, Y, Breite, Hoehe, Rechts, Unten, IstLeer", texte);
}

namespace {

void PruefeMass(int32_t breite, int32_t hoehe) {
    // The product is taken in 64 bits: 65536 × 65536 would wrap to 0 in 32.
    if (breite < 0 || hoehe < 0 || int64_t{breite} * hoehe > PixelFlaeche::HoechstePixelzahl)
        throw ArgumentOutOfRangeException(u"breite", u"Unzulässige Flächengrösse " + WertText(breite) +
                                                         u" × " + WertText(hoehe) + u".");
}

/// Whole pages only. They come again when they are written.
void GibSeitenZurueck(std::span<uint32_t> pixel) {
    constexpr uintptr_t seite = 2 << 20;
    // The start goes up and the end down to a multiple of 2 MiB, so no page is dropped that also
    // holds pixels in use.
    const auto von = (reinterpret_cast<uintptr_t>(pixel.data()) + seite - 1) & -seite,
               bis = reinterpret_cast<uintptr_t>(pixel.data() + pixel.size()) & -seite;
    if (von < bis)
        madvise(reinterpret_cast<void*>(von), bis - von, MADV_DONTNEED);
}

} // namespace

PixelFlaeche::PixelFlaeche(int32_t breite, int32_t hoehe) {
    PruefeMass(breite, hoehe);
    pixel_ = Feld<uint32_t>::Nullen(Anzahl(breite, hoehe));
    breite_ = breite;
    hoehe_ = hoehe;
}

void PixelFlaeche::Bemiss(int32_t breite, int32_t hoehe) {
    PruefeMass(breite, hoehe);
    // If the allocation below throws, the surface is left empty rather than with a size its memory
    // doesn't have.
    breite_ = hoehe_ = 0;
    const size_t anzahl = Anzahl(breite, hoehe);
    if (pixel_.size() < anzahl) {
        // Lets go of the old memory first, so that the two needn't exist together.
        pixel_ = {};
        pixel_ = Feld<uint32_t>(anzahl + anzahl / 4); // who grows once grows again; pages come when written
    }
    GibSeitenZurueck({pixel_.data() + anzahl, pixel_.size() - anzahl});
    breite_ = breite;
    hoehe_ = hoehe;
}

} // namespace Tervan::UI::Raster
