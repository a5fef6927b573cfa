#include "ui/hosts/PngSchreiber.h"

#include "basis/dateien/Datei.h"
#include "basis/speicher/Bytes.h"
#include "global/kompression/Kompression.h"

namespace Tervan::UI::Hosts {

namespace {

uint32_t Pruefsumme(std::span<const uint8_t> daten) {
    uint32_t summe = ~0u;
    for (uint8_t b : daten) {
        summe ^= b;
        for (int bit = 0; bit < 8; bit++)
            summe = summe >> 1 ^ (summe & 1 ? 0xEDB8'8320 : 0);
    }
    return ~summe;
}

void HaengeAbschnittAn(std::vector<uint8_t>& png, std::string_view art, std::span<const uint8_t> daten) {
    BigEndian::Haenge<uint32_t>(png, uint32_t(daten.size()));
    const size_t anfang = png.size();
    png.insert(png.end(), art.begin(), art.end());
    png.insert(png.end(), daten.begin(), daten.end());
    BigEndian::Haenge<uint32_t>(png, Pruefsumme(std::span(png).subspan(anfang)));
}

} // namespace

std::vector<uint8_t> PngAus(const Raster::PixelFlaeche& flaeche, const Raster::PixelRechteck& ausschnitt) {
    std::vector<uint8_t> zeilen;
    zeilen.reserve(size_t(ausschnitt.Hoehe) * (size_t(ausschnitt.Breite) * 4 + 1));
    for (int32_t y = ausschnitt.Y; y < ausschnitt.Unten(); y++) {
        zeilen.push_back(0); // no filter
        for (uint32_t pixel : std::span(flaeche.Zeile(y) + ausschnitt.X, size_t(ausschnitt.Breite))) {
            const uint32_t farbe = Raster::PixelFlaeche::Entmultipliziert(pixel);
            for (int bits : {16, 8, 0, 24}) // red, green, blue, alpha
                zeilen.push_back(uint8_t(farbe >> bits));
        }
    }
    std::vector<uint8_t> kopf;
    BigEndian::Haenge<uint32_t>(kopf, ausschnitt.Breite);
    BigEndian::Haenge<uint32_t>(kopf, ausschnitt.Hoehe);
    kopf.insert(kopf.end(), {8, 6, 0, 0, 0}); // 8 bits for each of red, green, blue, alpha

    std::vector<uint8_t> png{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    HaengeAbschnittAn(png, "IHDR", kopf);
    HaengeAbschnittAn(png, "IDAT", Global::Kompression::Zlib::Deflate(zeilen));
    HaengeAbschnittAn(png, "IEND", {});
    return png;
}

void SchreibePng(std::u16string_view pfad, const Raster::PixelFlaeche& flaeche) {
    ErsetzeDatei(pfad, PngAus(flaeche, flaeche.Gesamt()));
}

} // namespace Tervan::UI::Hosts
