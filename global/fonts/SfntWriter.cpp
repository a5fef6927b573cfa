/*
 * Assembles a font file in memory: header, directory, then the tables, each filled up with zeros
 * to a multiple of four. Write sizes the buffer first and then walks the directory and the data
 * side by side. The checksum of the whole file comes last, as it covers everything written before.
 */
#include "global/fonts/SfntWriter.h"

#include <algorithm>
#include <bit>

namespace Tervan::Global::Fonts {

using BigEndian::Lade;
using BigEndian::Speichere;

namespace {

/// The twelve bytes in front of the table directory.
void WriteHeader(std::span<uint8_t> ziel, uint32_t version, size_t tabellen) {
    // The largest power of two that is not above the count. For 10 tables it is 8, and the three
    // fields become 128, 3 and 32.
    size_t potenz = std::bit_floor(std::max<size_t>(tabellen, 1));
    Speichere<uint32_t>(&ziel[0], version);
    Speichere<uint16_t>(&ziel[4], static_cast<uint16_t>(tabellen));
    Speichere<uint16_t>(&ziel[6], static_cast<uint16_t>(16 * potenz));
    Speichere<uint16_t>(&ziel[8], static_cast<uint16_t>(std::countr_zero(potenz)));
    Speichere<uint16_t>(&ziel[10], static_cast<uint16_t>(16 * (tabellen - potenz)));
}

/// Sum of the data as 32-bit numbers, the last one filled up with zeros.
uint32_t Checksum(std::span<const uint8_t> daten) {
    // Overflow is intended: the sum counts modulo 2^32.
    uint32_t summe = 0;
    size_t ganze = daten.size() / 4 * 4;
    for (size_t i = 0; i < ganze; i += 4)
        summe += Lade<uint32_t>(&daten[i]);
    for (size_t i = ganze; i < daten.size(); i++)
        summe += uint32_t{daten[i]} << (24 - 8 * (i - ganze));
    return summe;
}

} // namespace

Bytes SfntWriter::Write(uint32_t version, std::vector<Table> tabellen) {
    // Readers may search the directory by halves, which needs ascending tags.
    std::stable_sort(tabellen.begin(), tabellen.end(), [](auto& a, auto& b) { return a.Tag < b.Tag; });
    size_t laenge = 12 + 16 * tabellen.size();
    for (auto& tabelle : tabellen)
        laenge += Aufgerundet(tabelle.Data.size());

    std::vector<uint8_t> datei(laenge);
    WriteHeader(datei, version, tabellen.size());
    uint8_t* anpassung = nullptr; // the checksum of the whole file, in `head`
    size_t ort = 12 + 16 * tabellen.size();
    uint8_t* satz = &datei[12];
    for (auto& tabelle : tabellen) {
        uint8_t* ziel = datei.data() + ort;
        std::copy(tabelle.Data.begin(), tabelle.Data.end(), ziel);
        if (tabelle.Tag == Tag("head") && tabelle.Data.size() >= 12) {
            anpassung = ziel + 8;
            // The field must be zero before either checksum is taken. This changes the copy, not
            // the caller's data.
            Speichere<uint32_t>(anpassung, 0);
        }
        Speichere<uint32_t>(satz, tabelle.Tag.Wert());
        Speichere<uint32_t>(satz + 4, Checksum({ziel, tabelle.Data.size()}));
        Speichere<uint32_t>(satz + 8, static_cast<uint32_t>(ort));
        Speichere<uint32_t>(satz + 12, static_cast<uint32_t>(tabelle.Data.size()));
        satz += 16;
        ort += Aufgerundet(tabelle.Data.size());
    }
    if (anpassung)
        Speichere<uint32_t>(anpassung, 0xB1B0AFBA - Checksum(datei));
    return Bytes(std::move(datei));
}

} // namespace Tervan::Global::Fonts
