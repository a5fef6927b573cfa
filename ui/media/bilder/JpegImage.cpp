#include "basis/speicher/Vektor.h"
#include "ui/media/bilder/JpegIdct.h"
#include "ui/media/bilder/JpegUpsampler.h"

namespace Tervan::UI::Media {

namespace {

using Bytes16 = uint8_t __attribute__((vector_size(16)));

uint32_t Clamp(float x) { return static_cast<uint32_t>(NaechsteGanze(x, 0, 255)); }

/// Bits to shift by so that a byte is the i-th of a word in memory.
constexpr int Stelle(int i) { return std::endian::native == std::endian::little ? 8 * i : 24 - 8 * i; }

/// Four bytes in memory: R, G, B and 0.
void YCbCrToRgb(const uint8_t* y, const uint8_t* cb, const uint8_t* cr, int32_t anzahl, uint32_t* rgb) {
    Vektorisiert([=](auto) {
        for (int32_t i = 0; i < anzahl; i++) {
            float hell = y[i], blau = cb[i] - 128, rot = cr[i] - 128;
            rgb[i] = Clamp(hell + 1.402f * rot) << Stelle(0) |
                     Clamp(hell - 0.344136f * blau - 0.714136f * rot) << Stelle(1) |
                     Clamp(hell + 1.772f * blau) << Stelle(2);
        }
    });
}

/// Gives the first three bytes of each word to a pixel of N bytes.
template <int N>
void Verteile(const uint32_t* rgb, int32_t anzahl, uint8_t* ziel) {
    // Whole words and vectors are quicker; the next pixel overwrites what is too much.
    Vektorisiert([=](auto) {
        int32_t i = 0;
        if constexpr (N == 3)
            for (; i < anzahl - 5; i += 4) {
                Bytes16 vier;
                std::memcpy(&vier, rgb + i, 16);
                vier =
                    __builtin_shufflevector(vier, vier, 0, 1, 2, 4, 5, 6, 8, 9, 10, 12, 13, 14, 0, 0, 0, 0);
                std::memcpy(ziel + N * i, &vier, 16);
            }
        for (; i < anzahl - 1; i++)
            std::memcpy(ziel + N * i, rgb + i, 4);
        std::memcpy(ziel + N * i, rgb + i, 3);
    });
}

/// Pixels of N bytes, one from each component.
template <int N>
Feld<uint8_t> Verflechte(std::vector<JpegUpsampler>& ebenen, int32_t breite, int32_t hoehe, bool umwandeln,
                         bool umkehren) {
    Feld<uint8_t> samples(size_t{N} * breite * hoehe);
    std::vector<uint32_t> rgb(breite);
    uint8_t* ziel = samples.data();
    for (int32_t y = 0; y < hoehe; y++, ziel += size_t{N} * breite) {
        const uint8_t* zeilen[N];
        for (int i = 0; i < N; i++)
            zeilen[i] = ebenen[i].Zeile(y);
        if (N >= 3 && umwandeln) {
            YCbCrToRgb(zeilen[0], zeilen[1], zeilen[2], breite, rgb.data());
            Verteile<N>(rgb.data(), breite, ziel);
        }
        for (int i = umwandeln ? 3 : 0; i < N; i++)
            for (int32_t x = 0; x < breite; x++)
                ziel[N * x + i] = umkehren ? 255 - zeilen[i][x] : zeilen[i][x];
    }
    return samples;
}

} // namespace

DecodedImage JpegFrame::ToImage() const {
    std::vector<JpegUpsampler> ebenen;
    for (auto& k : Components)
        ebenen.emplace_back(k, Width, Height);

    switch (Components.size()) {
    case 1:
        return {Width, Height, JpegColorSpace::Gray, Verflechte<1>(ebenen, Width, Height, false, false)};
    case 3: {
        // Without a word from Adobe the names of the components may say that they need no conversion.
        bool istRgb = AdobeTransform < 0
                          ? Components[0].Id == 'R' && Components[1].Id == 'G' && Components[2].Id == 'B'
                          : AdobeTransform == 0;
        return {Width, Height, JpegColorSpace::Rgb, Verflechte<3>(ebenen, Width, Height, !istRgb, false)};
    }
    default:
        // Adobe stores light instead of ink. What is converted to R, G and B is ink again.
        return {Width, Height, JpegColorSpace::Cmyk,
                Verflechte<4>(ebenen, Width, Height, AdobeTransform == 2, AdobeTransform >= 0)};
    }
}

} // namespace Tervan::UI::Media
