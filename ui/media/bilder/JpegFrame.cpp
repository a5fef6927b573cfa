/*
 * Turns a frame header into components with their sizes, and later their coefficients into
 * samples. The constructor checks the header and derives each component's size from the largest
 * sampling factors. Between it and Finish the scans have to fill the coefficients and count
 * themselves in ScanCount. Finish then relies on that count and on the quantization tables to make
 * what is missing.
 */
#include "ui/media/bilder/JpegFrame.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/speicher/Bytes.h"
#include "ui/media/bilder/JpegIdct.h"

namespace Tervan::UI::Media {

namespace {

constexpr int64_t MeistePixel = 64'000'000;

// Rounds up, so a partly filled block or sample still counts: 9 samples need (9 + 7) / 8 = 2
// blocks.
int32_t Aufgeteilt(int64_t menge, int64_t durch) { return static_cast<int32_t>((menge + durch - 1) / durch); }

std::u16string Mal(int a, int b) { return WertText(a) + u"x" + WertText(b); }

} // namespace

JpegFrame::JpegFrame(std::span<const uint8_t> payload, int adobeTransform, bool progressive, bool arithmetic)
    : AdobeTransform(adobeTransform), Progressive(progressive), Arithmetic(arithmetic) {
    if (payload.size() < 6)
        throw InvalidDataException(u"SOF-Segment ist zu kurz.");
    Precision = payload[0];
    if (Precision != 8 && Precision != 12)
        throw NotSupportedException(
            Verbinde(u"Nur 8 und 12 Bit je Komponente werden unterstuetzt, nicht ", Precision, u"."));
    Height = BigEndian::U16(payload, 1);
    Width = BigEndian::U16(payload, 3);
    if (Height == 0 || Width == 0)
        throw InvalidDataException(u"JPEG mit Breite oder Hoehe 0.");
    size_t anzahl = payload[5];
    if (anzahl != 1 && anzahl != 3 && anzahl != 4)
        throw NotSupportedException(
            Verbinde(u"JPEG mit ", anzahl, u" Komponenten wird nicht unterstuetzt (1, 3 oder 4 erwartet)."));
    // Both sides can reach 65535, and their product would overflow 32 bits.
    if (int64_t{Width} * Height > MeistePixel)
        throw InvalidDataException(Verbinde(u"JPEG ist zu gross: ", Mal(Width, Height),
                                            u" Pixel ueberschreitet die Grenze von ", MeistePixel,
                                            u" Pixeln."));
    // Each component takes three bytes after the first six: one for the id, one for both sampling
    // factors, one for the table index.
    if (payload.size() < 6 + 3 * anzahl)
        throw InvalidDataException(u"SOF-Segment ist zu kurz fuer die angekuendigten Komponenten.");
    for (size_t i = 0; i < anzahl; i++) {
        auto p = payload.subspan(6 + 3 * i, 3);
        JpegComponent k{.Id = p[0], .H = p[1] >> 4, .V = p[1] & 15, .Tq = p[2]};
        if (k.H < 1 || k.H > 4 || k.V < 1 || k.V > 4)
            throw InvalidDataException(Verbinde(u"Ungueltige Abtastfaktoren ", Mal(k.H, k.V), u"."));
        if (k.Tq > 3)
            throw InvalidDataException(Verbinde(u"Ungueltiger Quantisierungstabellen-Index ", k.Tq, u"."));
        Hmax = std::max(Hmax, k.H);
        Vmax = std::max(Vmax, k.V);
        Components.push_back(std::move(k));
    }
    EnsureSupportedSampling();
    // Needs a second pass because the maxima are known only after every component has been read.
    // At a width of 17, a component with H = 1 under a maximum of 2 gets 9 samples and 2 blocks.
    for (auto& k : Components) {
        k.Breite = Aufgeteilt(int64_t{Width} * k.H, Hmax);
        k.Hoehe = Aufgeteilt(int64_t{Height} * k.V, Vmax);
        k.Spalten = Aufgeteilt(k.Breite, 8);
        k.Zeilen = Aufgeteilt(k.Hoehe, 8);
    }
}

void JpegFrame::EnsureSupportedSampling() const {
    for (auto& k : Components) {
        // Refuses ratios that are not whole, such as 2 under a maximum of 3.
        if (Hmax % k.H != 0 || Vmax % k.V != 0)
            throw NotSupportedException(
                Verbinde(u"Die Abtastfaktoren ", Mal(k.H, k.V), u" passen nicht zum Maximum ",
                         Mal(Hmax, Vmax), u" der Datei. Das Bild muss unveraendert weiterverwendet werden."));
        // Leaves the ratios 1:1, 2:1 and 2:2. Halving only the height gives 1 across and 2 down,
        // which the second condition refuses.
        int waagerecht = Hmax / k.H, senkrecht = Vmax / k.V;
        if (waagerecht > 2 || senkrecht > waagerecht)
            throw NotSupportedException(Verbinde(
                u"Die Abtastfaktoren der Komponente ", k.Id, u" (", Mal(k.H, k.V), u" bei Maximum ",
                Mal(Hmax, Vmax),
                u") werden nicht unterstuetzt - nur 4:4:4, 4:2:2 und 4:2:0. Das Bild muss unveraendert "
                u"weiterverwendet werden."));
    }
}

void JpegFrame::Finish(std::span<const Quantisierung, 4> tabellen) {
    // Checks all components before any transform, so a missing scan is reported ahead of a missing
    // table.
    for (auto& k : Components)
        if (k.ScanCount == 0)
            throw NotSupportedException(
                Verbinde(u"Die Komponente ", k.Id,
                         u" wird von keinem Scan uebertragen — das Bild waere flaechig falsch "
                         u"eingefaerbt. Es muss unveraendert weiterverwendet werden."));
    for (auto& k : Components) {
        // The table is required even for a component that already has its samples.
        if (!tabellen[k.Tq])
            throw InvalidDataException(Verbinde(u"Die Quantisierungstabelle ", k.Tq, u" fehlt."));
        // Samples made earlier are kept; their coefficients are not looked at again.
        if (!k.Samples.empty())
            continue;
        JpegIdct idct(*tabellen[k.Tq], Precision);
        k.Samples = Feld<uint8_t>(k.Umfang());
        // Coefficients and samples share the same block order, so one offset serves both.
        for (size_t ort = 0; ort < k.Umfang(); ort += 64)
            idct.Transform(&k.Koeffizienten[ort], &k.Samples[ort]);
        // Frees each component's coefficients before the next one allocates its samples.
        k.Koeffizienten = {};
    }
}

} // namespace Tervan::UI::Media
