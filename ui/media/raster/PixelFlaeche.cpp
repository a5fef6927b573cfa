#include "ui/media/raster/PixelFlaeche.h"

#include "basis/Ausnahme.h"

#include <cstdlib>

#include <sys/mman.h>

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
    pixel_ = HoleSpeicher(std::max<size_t>(Anzahl(), 1) * sizeof(uint32_t));
    if (!pixel_)
        throw OutOfMemoryException();
}

PixelFlaeche::~PixelFlaeche() {
    if (abgebildet_ > 0)
        munmap(pixel_, abgebildet_);
    else
        std::free(pixel_);
}

uint32_t* PixelFlaeche::HoleSpeicher(size_t bytes) {
    constexpr size_t seite = 2 << 20;
    if (bytes < seite)
        return static_cast<uint32_t*>(std::calloc(bytes, 1));

    // Large pages: the rows of a wide surface lie so far apart that every row of every glyph would need a
    // page of its own. The system clears a page when it is first drawn on.
    size_t ganz = (bytes + seite - 1) / seite * seite;
    void* platz = mmap(nullptr, ganz + seite, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (platz == MAP_FAILED)
        return nullptr;
    char* anfang = static_cast<char*>(platz);
    size_t davor = seite - reinterpret_cast<uintptr_t>(platz) % seite;
    munmap(anfang, davor);
    if (davor < seite)
        munmap(anfang + davor + ganz, seite - davor);
    madvise(anfang + davor, ganz, MADV_HUGEPAGE);
    abgebildet_ = ganz;
    return reinterpret_cast<uint32_t*>(anfang + davor);
}

} // namespace Tervan::UI::Raster
