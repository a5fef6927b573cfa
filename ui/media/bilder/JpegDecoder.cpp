#include "ui/media/bilder/JpegDecoder.h"

#include "basis/Ausnahme.h"
#include "basis/Meldung.h"
#include "ui/media/bilder/JpegScan.h"

#include <numeric>

namespace Tervan::UI::Media {

namespace {

/// Where the entropy-coded data from `ab` on end: at a marker that is no restart.
size_t FindNextMarker(std::span<const uint8_t> bytes, size_t ab) {
    while (ab + 1 < bytes.size()) {
        auto ff = static_cast<const uint8_t*>(std::memchr(&bytes[ab], 0xFF, bytes.size() - 1 - ab));
        if (!ff)
            break;
        if (ff[1] != 0 && ff[1] != 0xFF && (ff[1] & 0xF8) != 0xD0)
            return ff - bytes.data();
        ab = ff - bytes.data() + 1;
    }
    return bytes.size();
}

void ReadQuantizationTables(std::span<const uint8_t> payload, JpegTabellen& tabellen) {
    while (!payload.empty()) {
        int index = payload[0] & 15;
        size_t breite = (payload[0] >> 4) + 1;
        payload = payload.subspan(1);
        if (index > 3)
            throw InvalidDataException(Verbinde(u"Ungueltiger DQT-Index ", index, u"."));
        if (breite > 2 || payload.size() < 64 * breite)
            throw InvalidDataException(u"DQT-Segment ist ungueltig oder abgeschnitten.");
        auto& tabelle = tabellen.Quantisierungen[index].emplace();
        for (size_t i = 0; i < 64; i++)
            tabelle[Zickzack[i]] = breite == 1 ? payload[i] : BigEndian::U16(payload, 2 * i);
        payload = payload.subspan(64 * breite);
    }
}

void ReadHuffmanTables(std::span<const uint8_t> payload, JpegTabellen& tabellen) {
    while (!payload.empty()) {
        int klasse = payload[0] >> 4, index = payload[0] & 15;
        if (klasse > 1 || index > 3)
            throw InvalidDataException(
                Verbinde(u"Ungueltige DHT-Kennung (Klasse ", klasse, u", Index ", index, u")."));
        if (payload.size() < 17)
            throw InvalidDataException(u"DHT-Segment ist abgeschnitten.");
        auto anzahl = payload.subspan<1, 16>();
        size_t summe = std::accumulate(anzahl.begin(), anzahl.end(), size_t{0});
        payload = payload.subspan(17);
        if (summe == 0 || summe > payload.size())
            throw InvalidDataException(u"DHT-Wertetabelle ist leer oder abgeschnitten.");
        (klasse == 0 ? tabellen.Dc : tabellen.Ac)[index].emplace(anzahl, payload.first(summe));
        payload = payload.subspan(summe);
    }
}

void ReadArithmeticConditioning(std::span<const uint8_t> payload, JpegTabellen& tabellen) {
    for (; payload.size() >= 2; payload = payload.subspan(2)) {
        int klasse = payload[0] >> 4, index = payload[0] & 15, wert = payload[1];
        if (index > 3)
            throw InvalidDataException(Verbinde(u"Ungueltiger DAC-Tabellenindex ", index, u"."));
        auto& bedingung = tabellen.Bedingungen[index];
        if (klasse > 0) {
            bedingung.K = wert;
            continue;
        }
        bedingung.L = wert & 15;
        bedingung.U = wert >> 4;
        if (bedingung.U < bedingung.L)
            throw InvalidDataException(
                Verbinde(u"Ungueltige DAC-Bedingungsgrenzen 0x", Hexbyte(payload[1]), u" (L > U)."));
    }
    if (!payload.empty())
        throw InvalidDataException(u"DAC-Segment ist ungueltig oder abgeschnitten.");
}

/// Frames that are none of the processes decoded here.
void PruefeFrametyp(int marker) {
    switch (marker) {
    case 0xC3:
    case 0xC5:
    case 0xC7:
    case 0xCB:
    case 0xCD:
    case 0xCF:
        throw NotSupportedException(Verbinde(u"JPEG-Frametyp SOF", marker - 0xC0,
                                             u" (verlustfrei/differentiell) wird nicht unterstuetzt."));
    case 0xC6:
    case 0xCE:
        throw NotSupportedException(
            u"Differentielle JPEGs (SOF6/SOF14) werden nicht dekodiert. Das Bild muss "
            u"unveraendert weiterverwendet werden.");
    }
}

} // namespace

JpegFrame JpegDecoder::ParseFrame(std::span<const uint8_t> bytes) {
    if (bytes.size() < 2 || bytes[0] != 0xFF || bytes[1] != 0xD8)
        throw InvalidDataException(u"Kein JPEG (SOI-Marker fehlt).");
    std::optional<JpegFrame> frame;
    JpegTabellen tabellen;
    int adobeTransform = -1;

    auto fertig = [&](const char16_t* ohneFrame) {
        if (!frame)
            throw InvalidDataException(ohneFrame);
        frame->Finish(tabellen.Quantisierungen);
        return std::move(*frame);
    };

    size_t ort = 2;
    for (;;) {
        if (ort + 1 >= bytes.size())
            return fertig(u"JPEG endet vor dem Bilddaten-Scan (SOS fehlt).");
        if (bytes[ort] != 0xFF)
            throw InvalidDataException(
                Verbinde(u"Erwartet wurde ein Markerbyte 0xFF, gefunden 0x", Hexbyte(bytes[ort]), u"."));
        int marker = bytes[ort + 1];
        if (marker == 0xD9)
            return fertig(u"JPEG endet (EOI) ohne Bilddaten-Scan.");
        if (marker == 0xFF) {
            ort++;
            continue;
        }
        if (marker == 0x01 || (marker & 0xF8) == 0xD0) {
            ort += 2;
            continue;
        }
        if (ort + 3 >= bytes.size())
            throw InvalidDataException(u"JPEG-Segment ist abgeschnitten.");
        size_t laenge = BigEndian::U16(bytes, ort + 2);
        if (laenge < 2 || ort + 2 + laenge > bytes.size())
            throw InvalidDataException(u"Ungueltige oder abgeschnittene JPEG-Segmentlaenge.");
        auto payload = bytes.subspan(ort + 4, laenge - 2);
        ort += 2 + laenge;

        PruefeFrametyp(marker);
        switch (marker) {
        case 0xC0:
        case 0xC1:
        case 0xC2:
        case 0xC9:
        case 0xCA:
            frame.emplace(payload, adobeTransform, marker == 0xC2 || marker == 0xCA, marker >= 0xC9);
            break;
        case 0xC4:
            ReadHuffmanTables(payload, tabellen);
            break;
        case 0xCC:
            ReadArithmeticConditioning(payload, tabellen);
            break;
        case 0xDB:
            ReadQuantizationTables(payload, tabellen);
            break;
        case 0xDD:
            if (payload.size() < 2)
                throw InvalidDataException(u"DRI-Segment ist zu kurz.");
            tabellen.RestartInterval = BigEndian::U16(payload, 0);
            break;
        case 0xEE:
            if (payload.size() >= 12 && std::memcmp(payload.data(), "Adobe", 5) == 0)
                adobeTransform = payload[11];
            break;
        case 0xDA: {
            if (!frame)
                throw InvalidDataException(u"Bilddaten-Scan (SOS) ohne vorangehenden Frame-Header (SOF).");
            size_t ende = FindNextMarker(bytes, ort);
            bool letzter = ende == bytes.size() || bytes[ende + 1] == 0xD9;
            DecodeScan(*frame, payload, bytes.subspan(ort), ende - ort, tabellen, letzter);
            ort = ende;
            break;
        }
        }
    }
}

} // namespace Tervan::UI::Media
