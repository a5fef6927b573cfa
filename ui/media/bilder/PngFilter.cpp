#include "ui/media/bilder/PngFilter.h"

#include <cstring>

namespace Tervan::UI::Media {

namespace {

/// The bytes of one pixel, a lane for each. A pixel can only be computed after
/// its left neighbour, so the lanes are all that runs side by side.
using Pixel = int16_t __attribute__((vector_size(16)));
using Bytes16 = uint8_t __attribute__((vector_size(16)));
using Bytes8 = uint8_t __attribute__((vector_size(8)));
using Worte4 = uint32_t __attribute__((vector_size(16)));
using Worte2 = uint64_t __attribute__((vector_size(16)));

template <int B>
constexpr int Breite = B <= 4 ? 4 : 8;

template <int B>
Pixel Lade(const uint8_t* stelle) {
    Bytes16 bytes;
    if constexpr (Breite<B> == 4) {
        uint32_t wort;
        std::memcpy(&wort, stelle, 4);
        bytes = (Bytes16)Worte4{wort};
    } else {
        uint64_t wort;
        std::memcpy(&wort, stelle, 8);
        bytes = (Bytes16)Worte2{wort};
    }
    return (Pixel)__builtin_shufflevector(bytes, Bytes16{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22,
                                          7, 23);
}

/// Lanes beyond B spoil the next pixel's place, which is written afterwards.
template <int B>
void Lege(uint8_t* stelle, Pixel pixel) {
    Bytes8 bytes = __builtin_convertvector(pixel, Bytes8);
    std::memcpy(stelle, &bytes, Breite<B>);
}

/// The one of left, above and corner that is nearest to left + above - corner; ties prefer them in this
/// order. Written without absolute values: seen from 3 * corner - above - left, the extremes change places.
Pixel Paeth(Pixel links, Pixel oben, Pixel ecke) {
    Pixel schwelle = 3 * ecke - oben - links;
    Pixel klein = links < oben ? links : oben;
    Pixel gross = links < oben ? oben : links;
    Pixel ueberKlein = schwelle > klein;
    Pixel unterGross = gross > schwelle;
    return (klein & ~unterGross) | (gross & ~ueberKlein) | (ecke & unterGross & ueberKlein);
}

template <int B, typename F>
void Addiere(const uint8_t* zeile, const uint8_t* oben, uint8_t* ziel, size_t laenge, F vorhersage) {
    Pixel links{}, ecke{};
    for (size_t i = 0; i < laenge; i += B) {
        Pixel darueber = Lade<B>(oben + i);
        links = (Lade<B>(zeile + i) + vorhersage(links, darueber, ecke)) & 255;
        ecke = darueber;
        Lege<B>(ziel + i, links);
    }
}

template <int B>
void Nachbarfilter(int typ, const uint8_t* zeile, const uint8_t* oben, uint8_t* ziel, size_t laenge) {
    if (typ == 1)
        Addiere<B>(zeile, oben, ziel, laenge, [](Pixel links, Pixel, Pixel) { return links; });
    else if (typ == 3)
        Addiere<B>(zeile, oben, ziel, laenge,
                   [](Pixel links, Pixel oben, Pixel) { return (links + oben) >> 1; });
    else
        Addiere<B>(zeile, oben, ziel, laenge, Paeth);
}

} // namespace

void Unfilter(int typ, const uint8_t* zeile, const uint8_t* oben, uint8_t* ziel, size_t laenge,
              int pixelbytes) {
    if (typ == 0) {
        std::memcpy(ziel, zeile, laenge);
    } else if (typ == 2) {
        for (size_t i = 0; i < laenge; i++)
            ziel[i] = static_cast<uint8_t>(zeile[i] + oben[i]);
    } else {
        switch (pixelbytes) {
        case 1:
            return Nachbarfilter<1>(typ, zeile, oben, ziel, laenge);
        case 2:
            return Nachbarfilter<2>(typ, zeile, oben, ziel, laenge);
        case 3:
            return Nachbarfilter<3>(typ, zeile, oben, ziel, laenge);
        case 4:
            return Nachbarfilter<4>(typ, zeile, oben, ziel, laenge);
        case 6:
            return Nachbarfilter<6>(typ, zeile, oben, ziel, laenge);
        default:
            return Nachbarfilter<8>(typ, zeile, oben, ziel, laenge);
        }
    }
}

} // namespace Tervan::UI::Media
