/*
 * Refills the bit buffer from entropy-coded data and builds the tables that turn codes into
 * symbols. Short codes go into a direct lookup, while limits and offsets are kept for every length
 * up to 16.
 */
#include "ui/media/bilder/JpegHuffman.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Media {

JpegBitReader JpegBitReader::FuelleEinzeln(JpegBitReader leser) {
    // Up to 56 valid bits leave room for one more byte in the 64.
    while (leser.bereit_ <= 56 && leser.naechstes_ < leser.ende_) {
        uint8_t byte = *leser.naechstes_;
        // FF 00 stands for one data byte FF. Before anything else the reader stops on the FF,
        // where ExpectRestartMarker looks for it.
        if (byte == 0xFF) {
            if (leser.naechstes_ + 1 == leser.ende_ || leser.naechstes_[1] != 0)
                break;
            leser.naechstes_++;
        }
        leser.naechstes_++;
        // Valid bits sit at the top: with 8 of them ready, the next byte is shifted by 48.
        leser.bits_ |= uint64_t{byte} << (56 - leser.bereit_);
        leser.bereit_ += 8;
    }
    return leser;
}

void JpegBitReader::WirfEnde(const uint8_t* naechstes, const uint8_t* ende) {
    if (ende - naechstes < 2)
        throw InvalidDataException(u"JPEG-Entropiedaten sind abgeschnitten.");
    throw InvalidDataException(u"Unerwarteter Marker FF" + HexText(naechstes[1], 2) +
                               u" in den JPEG-Entropiedaten.");
}

void JpegBitReader::ExpectRestartMarker() {
    while (ende_ - naechstes_ >= 2 && naechstes_[0] == 0xFF && naechstes_[1] == 0xFF)
        naechstes_++;
    // Whole bytes that nobody has read stand where the marker should.
    if (bereit_ >= 8 || ende_ - naechstes_ < 2 || naechstes_[0] != 0xFF || (naechstes_[1] & 0xF8) != 0xD0)
        throw InvalidDataException(u"Restart-Marker erwartet, aber nicht gefunden.");
    naechstes_ += 2;
    // Fewer than 8 bits can be left here, the padding before the marker.
    bits_ = 0;
    bereit_ = 0;
}

JpegHuffmanTable::JpegHuffmanTable(std::span<const uint8_t, 16> anzahl, std::span<const uint8_t> zeichen)
    : zeichen_(zeichen.begin(), zeichen.end()) {
    int code = 0, ort = 0;
    for (int laenge = 1; laenge <= 16; laenge++) {
        int n = anzahl[laenge - 1];
        // Three codes of length 1 fail here, as 0 + 3 > 2.
        if (code + n > 1 << laenge)
            throw InvalidDataException(u"Huffman-Tabelle ist ueberbelegt (ungueltige Codelaengen).");
        // -1 lies below every code, so an unused length never matches.
        groesster_[laenge] = n > 0 ? code + n - 1 : -1;
        // Added to a code of this length, the offset gives the index of its symbol.
        versatz_[laenge] = ort - code;
        for (int i = 0; i < n; i++, code++, ort++)
            if (laenge <= Kurz)
                Trage(code, laenge, zeichen[ort]);
        code *= 2;
    }
}

void JpegHuffmanTable::Trage(int code, int laenge, uint8_t zeichen) {
    int frei = Kurz - laenge;
    int wertlaenge = zeichen & 15;
    // Fills every index that begins with the code, whatever bits follow.
    for (int rest = 0; rest < 1 << frei; rest++) {
        Eintrag& e = schnell_[code << frei | rest];
        e.Zeichen = zeichen;
        e.Code = laenge;
        // If the value bits fit as well, one lookup yields both: with 6 free bits and a value of
        // 2, rest >> 4 holds them.
        if (wertlaenge > 0 && wertlaenge <= frei) {
            e.Wert = Extend(rest >> (frei - wertlaenge), wertlaenge);
            e.Gesamt = laenge + wertlaenge;
        }
    }
}

void JpegHuffmanTable::WirfUngueltig() {
    throw InvalidDataException(u"Ungueltiger Huffman-Code (laenger als 16 Bit).");
}

} // namespace Tervan::UI::Media
