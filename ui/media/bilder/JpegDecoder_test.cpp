/*
 * Compares decoded pictures with what libjpeg makes of the same file, and pins the exact message
 * for broken ones. Files are written in memory by Schreibe, then cut by Bis or patched by Mit.
 * Fehler runs the whole way to the samples and turns an exception into text, so an empty string
 * stands for success.
 */
#include "ui/media/bilder/JpegDecoder.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/bilder/Vergleich.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {

namespace {

Daten Schreibe(const JpegArt& art) {
    // The fixed seed gives the same picture on every run. The values reach at most 229 + 23 = 252
    // and so fit in a byte.
    std::mt19937 zufall(3);
    return SchreibeJpeg(art, [&](int i, int y) { return (i * 2 + y * 5) % 230 + zufall() % 24; });
}

Daten Decodiert(const Daten& datei) {
    DecodedImage bild = JpegDecoder::ParseFrame(datei).ToImage();
    return {bild.Samples().begin(), bild.Samples().end()};
}

std::string Fehler(const Daten& datei) {
    try {
        // Includes ToImage, so errors that show up only when the samples are put together are
        // reported too.
        Decodiert(datei);
        return "";
    } catch (const Ausnahme& e) {
        return e.what();
    }
}

/// Where the first segment with this marker stands.
size_t Ort(const Daten& datei, uint8_t marker) {
    const uint8_t gesucht[] = {0xFF, marker};
    // Without a match this is the size of the file, which Mit must not be given.
    return std::search(datei.begin(), datei.end(), gesucht, gesucht + 2) - datei.begin();
}

/// Puts bytes into the payload of the first segment with this marker.
Daten Mit(Daten datei, uint8_t marker, size_t ab, const Daten& neu) {
    // Skips the marker and the length, four bytes. The bytes are overwritten, not inserted, so the
    // length of the segment stays right.
    std::copy(neu.begin(), neu.end(), datei.begin() + Ort(datei, marker) + 4 + ab);
    return datei;
}

Daten Bis(const Daten& datei, size_t ende) { return {datei.begin(), datei.begin() + ende}; }

} // namespace

TEST(JpegDecoder, LiestJedeArtWieLibjpeg) {
    std::vector<JpegArt> arten;
    // Twelve combinations with three samplings and one grey picture each make 48 kinds; the six
    // below add special colours, separate scans and tiny or narrow sizes.
    for (bool arithmetisch : {false, true})
        for (bool progressiv : {false, true})
            for (int restart : {0, 1, 7}) {
                JpegArt art{.Arithmetisch = arithmetisch, .Progressiv = progressiv, .Restart = restart};
                for (auto [h, v] : {std::pair(1, 1), {2, 1}, {2, 2}}) {
                    art.H = h;
                    art.V = v;
                    arten.push_back(art);
                }
                // Changes art after its colour variants have been copied, so they are unaffected.
                // The sampling factors of the last variant, 2x2, stay set for the grey picture.
                art.Eingabe = art.Datei = JCS_GRAYSCALE;
                arten.push_back(art);
            }
    arten.push_back({.H = 2, .V = 2, .Getrennt = true, .Restart = 7});
    arten.push_back({.Datei = JCS_RGB});
    arten.push_back({.Eingabe = JCS_CMYK, .Datei = JCS_CMYK});
    arten.push_back({.Eingabe = JCS_CMYK, .Datei = JCS_YCCK, .H = 2, .V = 2});
    arten.push_back({.H = 2, .V = 2, .Breite = 1, .Hoehe = 1});
    arten.push_back({.H = 2, .V = 2, .Breite = 5, .Hoehe = 64});

    for (auto& art : arten) {
        Daten datei = Schreibe(art), samples = Decodiert(datei);
        Feld<uint8_t> erwartet = LiesMitLibjpeg(datei, JDCT_FLOAT);
        ASSERT_EQ(samples.size(), erwartet.size());
        int abstand = 0;
        // For CMYK input the values from libjpeg are inverted before comparing. The largest
        // difference over all samples counts, and rounding may make it 2.
        for (size_t i = 0; i < samples.size(); i++)
            abstand = std::max(
                abstand, std::abs(samples[i] - (art.Eingabe == JCS_CMYK ? 255 - erwartet[i] : erwartet[i])));
        EXPECT_LE(abstand, 2) << "colours " << art.Datei << ", sampling " << art.H << "x" << art.V
                              << ", arithmetic " << art.Arithmetisch << ", progressive " << art.Progressiv
                              << ", restart " << art.Restart << ", " << art.Breite << "x" << art.Hoehe;
    }
}

TEST(JpegDecoder, LiestZwoelfBitUndAbgeschnittenArithmetisches) {
    // The same coefficients in a range 16 times as wide.
    Daten grau =
        SchreibeJpeg({.Eingabe = JCS_GRAYSCALE, .Datei = JCS_GRAYSCALE}, [](int, int) { return 208; });
    // Only the precision in the header changes. The distance from the middle, 208 - 128 = 80,
    // shrinks to 80 / 16 = 5, so 133 is expected.
    EXPECT_EQ(Decodiert(Mit(grau, 0xC0, 0, {12}))[9], 128 + (208 - 128) / 16);

    Daten arithmetisch = Schreibe({.Arithmetisch = true});
    // The arithmetic decoder reads zeros past the end of its data, so a cut file still decodes.
    // The same cut in Huffman data is an error, as a case further down shows.
    EXPECT_EQ(Fehler(Bis(arithmetisch, arithmetisch.size() * 2 / 3)), "");
}

TEST(JpegDecoder, MeldetDenErstenFehler) {
    const Daten farbe = Schreibe({});
    const Daten grau = Schreibe({.Eingabe = JCS_GRAYSCALE, .Datei = JCS_GRAYSCALE, .Restart = 7});
    const size_t sos = Ort(grau, 0xDA);

    // A sequential scan of the DC values alone that leaves the other table undefined.
    Daten ohneTabelle = Mit(grau, 0xDA, 4, {0});
    // 0x10 names AC table 0. As 0x11 the same data defines table 1, and the scan finds no AC table
    // 0.
    ohneTabelle[std::search_n(ohneTabelle.begin() + Ort(grau, 0xC4) + 4, ohneTabelle.end(), 1, 0x10) -
                ohneTabelle.begin()] = 0x11;
    // Another scan costs its reader time and its writer nothing.
    Daten vieleScans = Bis(grau, sos);
    // Each copy runs from the scan header up to the end marker, whose two bytes are left off so
    // that the next scan can follow.
    for (int i = 0; i < 29; i++)
        vieleScans.insert(vieleScans.end(), grau.begin() + sos, grau.end() - 2);

    Daten vieleFrames = Bis(grau, Ort(grau, 0xC0));
    // Repeats the frame header along with the scan: starting a new frame must not let a file
    // escape the limit on scans.
    for (int i = 0; i < 15; i++)
        vieleFrames.insert(vieleFrames.end(), grau.begin() + Ort(grau, 0xC0), grau.end() - 2);

    // The frame header lists height before width. 0x1F40 is 8000, so 8000 x 8000 meets the pixel
    // limit exactly and fails only later in the entropy data, while a height of 8001 is refused at
    // once. In the last case 2x9 pixels at half resolution round up to 1x5.
    const std::pair<Daten, std::string> faelle[] = {
        {{0xFF}, "Kein JPEG (SOI-Marker fehlt)."},
        {Bis(grau, 2), "JPEG endet vor dem Bilddaten-Scan (SOS fehlt)."},
        {{0xFF, 0xD8, 0x4F, 0}, "Erwartet wurde ein Markerbyte 0xFF, gefunden 0x4F."},
        {Mit(grau, 0xC0, 0, {9, 0, 0}), "Nur 8 und 12 Bit je Komponente werden unterstuetzt, nicht 9."},
        {Mit(grau, 0xC0, 1, {0, 0}), "JPEG mit Breite oder Hoehe 0."},
        {Mit(grau, 0xC0, 1, {0x1F, 0x41, 0x1F, 0x40}),
         "JPEG ist zu gross: 8000x8001 Pixel ueberschreitet die Grenze von 64000000 Pixeln."},
        {Mit(farbe, 0xC0, 1, {0x1F, 0x40, 0x1F, 0x40}),
         "Unerwarteter Marker FFD9 in den JPEG-Entropiedaten."},
        {Mit(farbe, 0xC0, 7, {0x12}),
         "Die Abtastfaktoren der Komponente 2 (1x1 bei Maximum 1x2) werden nicht "
         "unterstuetzt - nur 4:4:4, 4:2:2 und 4:2:0. Das Bild muss unveraendert "
         "weiterverwendet werden."},
        {Mit(grau, 0xDB, 0, {1}), "Die Quantisierungstabelle 0 fehlt."},
        {Mit(grau, 0xC4, 0, {0x20}), "Ungueltige DHT-Kennung (Klasse 2, Index 0)."},
        {Mit(grau, 0xDD, 0, {0, 5}), "Restart-Marker erwartet, aber nicht gefunden."},
        {Bis(grau, sos), "Die Komponente 1 wird von keinem Scan uebertragen — das Bild waere flaechig falsch "
                         "eingefaerbt. Es muss unveraendert weiterverwendet werden."},
        {Bis(grau, sos + 30), "JPEG-Entropiedaten sind abgeschnitten."},
        {ohneTabelle, "Die vom Scan verlangte Huffman-Tabelle fehlt (DC 0, AC 0)."},
        {vieleScans, "JPEG mit zu vielen Scans."},
        {vieleFrames, "JPEG mit zu vielen Scans."},
        {Schreibe({.H = 2, .V = 2, .Breite = 2, .Hoehe = 9}),
         "Eine Komponente von 1x5 auf 2x9 hochzurechnen wird nicht unterstuetzt - nur 4:4:4, 4:2:2 und "
         "4:2:0."},
    };
    for (auto& [datei, meldung] : faelle)
        EXPECT_EQ(Fehler(datei), meldung);
}

} // namespace Tervan::UI::Media
