/*
 * Walks a JPEG from marker to marker, gathering tables and settings until a scan needs them.
 * ParseFrame runs one Markerlauf, whose Lies alternates between finding a marker and cutting out
 * its payload, then dispatches on the marker. Tables overwrite their predecessors in shared state,
 * so a scan sees what stood before it in the file. A frame header has to come before the first
 * scan, and the frame is finished and moved out once the data ends.
 */
#include "ui/media/bilder/JpegDecoder.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Zahl.h"
#include "ui/media/bilder/JpegScan.h"

#include <numeric>

namespace Tervan::UI::Media {

namespace {

/// Where the entropy-coded data from `ab` on end: at a marker that is no restart.
size_t FindNextMarker(std::span<const uint8_t> bytes, size_t ab) {
    while (ab + 1 < bytes.size()) {
        // The search leaves out the last byte, so ff[1] can be read for every hit.
        auto ff = static_cast<const uint8_t*>(std::memchr(&bytes[ab], 0xFF, bytes.size() - 1 - ab));
        if (!ff)
            break;
        // Passes over FF 00 (a data byte FF), FF FF (fill) and FF D0 to FF D7 (restarts). FF D9 or
        // FF DA, for instance, ends the scan.
        if (ff[1] != 0 && ff[1] != 0xFF && (ff[1] & 0xF8) != 0xD0)
            return ff - bytes.data();
        // Moves on by one byte, not two: in FF FF D9 the second FF is the one that begins the
        // marker.
        ab = ff - bytes.data() + 1;
    }
    return bytes.size();
}

void ReadQuantizationTables(std::span<const uint8_t> payload, JpegTabellen& tabellen) {
    while (!payload.empty()) {
        int index = payload[0] & 15;
        // The upper half of the byte chooses the width: 0 gives 64 entries of one byte, 1 gives 64
        // of two bytes, 128 in all.
        size_t breite = (payload[0] >> 4) + 1;
        payload = payload.subspan(1);
        if (index > 3)
            throw InvalidDataException(Verbinde(u"Ungueltiger DQT-Index ", index, u"."));
        if (breite > 2 || payload.size() < 64 * breite)
            throw InvalidDataException(u"DQT-Segment ist ungueltig oder abgeschnitten.");
        // A table defined again under the same index replaces the earlier one. Entries arrive in
        // zigzag order, so entry 2 lands at position 8, the start of the second row.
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
        // The 16 counts, one for each code length, add up to the number of symbols that follow.
        // The sum must be checked before the symbols are cut out of the payload.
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
        // Any class but 0 stores the whole byte as K. Class 0 splits it: 0x10 gives L = 0 and U =
        // 1, while 0x01 is refused because L would exceed U.
        if (klasse > 0) {
            bedingung.K = wert;
            continue;
        }
        bedingung.L = wert & 15;
        bedingung.U = wert >> 4;
        if (bedingung.U < bedingung.L)
            throw InvalidDataException(
                Verbinde(u"Ungueltige DAC-Bedingungsgrenzen 0x", HexText(payload[1], 2), u" (L > U)."));
    }
    // The loop takes pairs, so a byte left over here means an odd length.
    if (!payload.empty())
        throw InvalidDataException(u"DAC-Segment ist ungueltig oder abgeschnitten.");
}

/// Walks from marker to marker and collects what their segments say.
class Markerlauf {
public:
    explicit Markerlauf(std::span<const uint8_t> bytes) : bytes_(bytes) {}

    JpegFrame Lies() {
        if (bytes_.size() < 2 || bytes_[0] != 0xFF || bytes_[1] != 0xD8)
            throw InvalidDataException(u"Kein JPEG (SOI-Marker fehlt).");
        ort_ = 2;
        // The end of the data and the end marker both lead to Fertig. A file that breaks off after
        // its frame header is therefore judged by the scans it had, and the message counts only
        // without a frame.
        while (auto marker = NaechsterMarker()) {
            if (*marker == 0xD9)
                return Fertig(u"JPEG endet (EOI) ohne Bilddaten-Scan.");
            LiesSegment(*marker, Payload());
        }
        return Fertig(u"JPEG endet vor dem Bilddaten-Scan (SOS fehlt).");
    }

private:
    /// Passes fill bytes and markers that stand alone. Nothing at the end of the data.
    std::optional<int> NaechsterMarker() {
        // A marker takes two bytes; a single one left at the end counts as the end of the data.
        while (ort_ + 1 < bytes_.size()) {
            if (bytes_[ort_] != 0xFF)
                throw InvalidDataException(Verbinde(u"Erwartet wurde ein Markerbyte 0xFF, gefunden 0x",
                                                    HexText(bytes_[ort_], 2), u"."));
            int marker = bytes_[ort_ + 1];
            bool allein = marker == 0x01 || (marker & 0xF8) == 0xD0;
            if (!allein && marker != 0xFF)
                return marker;
            // After a fill byte the next FF may already begin the marker, so only one byte is
            // skipped.
            ort_ += allein ? 2 : 1;
        }
        return std::nullopt;
    }

    /// The content of the segment at the marker; goes on behind it.
    std::span<const uint8_t> Payload() {
        if (ort_ + 3 >= bytes_.size())
            throw InvalidDataException(u"JPEG-Segment ist abgeschnitten.");
        // The length counts its own two bytes but not the marker. A length of 67 yields 65 bytes
        // of payload and moves on by 69.
        size_t laenge = BigEndian::U16(bytes_, ort_ + 2);
        if (laenge < 2 || ort_ + 2 + laenge > bytes_.size())
            throw InvalidDataException(u"Ungueltige oder abgeschnittene JPEG-Segmentlaenge.");
        auto payload = bytes_.subspan(ort_ + 4, laenge - 2);
        // Must happen before the segment is handled: LiesScan takes this position as the start of
        // the entropy-coded data.
        ort_ += 2 + laenge;
        return payload;
    }

    void LiesSegment(int marker, std::span<const uint8_t> payload) {
        // C4 and CC lie inside the range of the frame markers and have to be tested before it.
        // Markers without a branch are skipped, as their payload is already behind the position.
        if (marker == 0xC4) {
            ReadHuffmanTables(payload, tabellen_);
        } else if (marker == 0xCC) {
            ReadArithmeticConditioning(payload, tabellen_);
        } else if (marker >= 0xC0 && marker <= 0xCF && marker != 0xC8) {
            LiesFrame(marker, payload);
        } else if (marker == 0xDA) {
            LiesScan(payload);
        } else if (marker == 0xDB) {
            ReadQuantizationTables(payload, tabellen_);
        } else if (marker == 0xDD) {
            if (payload.size() < 2)
                throw InvalidDataException(u"DRI-Segment ist zu kurz.");
            tabellen_.RestartInterval = BigEndian::U16(payload, 0);
        } else if (marker == 0xEE) {
            // The frame receives this value when it is built, so it has to be read before the
            // frame header.
            if (payload.size() >= 12 && std::memcmp(payload.data(), "Adobe", 5) == 0)
                adobeTransform_ = payload[11];
        }
    }

    void LiesFrame(int marker, std::span<const uint8_t> payload) {
        if (marker == 0xC6 || marker == 0xCE)
            throw NotSupportedException(
                u"Differentielle JPEGs (SOF6/SOF14) werden nicht dekodiert. Das Bild muss "
                u"unveraendert weiterverwendet werden.");
        // Bit 3 separates the two codings and the low three bits give the process: C2 is
        // progressive with Huffman, CA progressive with arithmetic coding.
        bool arithmetisch = marker >= 0xC8;
        int verfahren = marker & 7; // 0 is baseline, 1 extended, 2 progressive
        if (verfahren > 2)
            throw NotSupportedException(Verbinde(u"JPEG-Frametyp SOF", marker - 0xC0,
                                                 u" (verlustfrei/differentiell) wird nicht unterstuetzt."));
        // A second frame header discards the first frame with its components. The budget belongs
        // to the walk and outlives both.
        frame_.emplace(payload, adobeTransform_, verfahren == 2, arithmetisch);
        budget_.Beginne(*frame_);
    }

    void LiesScan(std::span<const uint8_t> payload) {
        if (!frame_)
            throw InvalidDataException(u"Bilddaten-Scan (SOS) ohne vorangehenden Frame-Header (SOF).");
        size_t ende = FindNextMarker(bytes_, ort_);
        // If the search found a marker, a byte follows it, so the access at ende + 1 stays inside
        // the data.
        bool letzter = ende == bytes_.size() || bytes_[ende + 1] == 0xD9;
        DecodeScan(*frame_, payload, bytes_.subspan(ort_), ende - ort_, tabellen_, letzter, budget_);
        // Goes on at the marker found beforehand, however far the decoding has read.
        ort_ = ende;
    }

    JpegFrame Fertig(const char16_t* ohneFrame) {
        if (!frame_)
            throw InvalidDataException(ohneFrame);
        // Needs the quantization tables as they stand at the end of the walk, and must run before
        // the frame is moved away.
        frame_->Finish(tabellen_.Quantisierungen);
        return std::move(*frame_);
    }

    std::span<const uint8_t> bytes_;
    size_t ort_ = 0;
    std::optional<JpegFrame> frame_;
    JpegTabellen tabellen_;
    JpegBudget budget_;
    int adobeTransform_ = -1;
};

} // namespace

JpegFrame JpegDecoder::ParseFrame(std::span<const uint8_t> bytes) { return Markerlauf(bytes).Lies(); }

} // namespace Tervan::UI::Media
