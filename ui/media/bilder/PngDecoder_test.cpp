/*
 * Tests the PNG decoder in three ways: against libpng over many kinds of files, with hand-made
 * files that use what the format leaves open, and with faulty files whose message must match.
 * Datei builds a small file from a Teile, whose defaults describe a valid picture, so each case
 * names only what it changes. Decodiert and Fehler run the decoder on it and return the pixels or
 * the message.
 */
#include "ui/media/bilder/PngDecoder.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/bilder/Vergleich.h"

#include <gtest/gtest.h>
#include <zlib.h>

namespace Tervan::UI::Media {

namespace {

// Files made by hand -----------------------------------------------------------------

void Haenge(Daten& datei, std::string_view text) { datei.insert(datei.end(), text.begin(), text.end()); }

// The length goes first, highest byte leading. Four fixed bytes serve as checksum, which is enough
// because ReadChunks does not compare it.
void HaengeChunk(Daten& datei, std::string_view typ, const Daten& inhalt) {
    for (int i = 3; i >= 0; i--)
        datei.push_back(static_cast<uint8_t>(inhalt.size() >> 8 * i));
    Haenge(datei, typ);
    datei.insert(datei.end(), inhalt.begin(), inhalt.end());
    Haenge(datei, "CRC?");
}

// compressBound gives an upper limit, and compress replaces laenge by the true size, to which the
// buffer is then cut.
Daten Gepackt(const Daten& roh) {
    uLongf laenge = compressBound(roh.size());
    Daten gepackt(laenge);
    compress(gepackt.data(), &laenge, roh.data(), roh.size());
    gepackt.resize(laenge);
    return gepackt;
}

// By default 2x1 grey pixels of 8 bits: the raw row is filter 0, then the samples 10 and 20.
// Another size, depth or type needs a matching Idat if it is to decode.
struct Teile {
    int32_t Breite = 2, Hoehe = 1;
    uint8_t Tiefe = 8, Farbtyp = 0, Kompression = 0, Filter = 0, Interlace = 0;
    Daten Palette, Alpha;
    Daten Idat = Gepackt({0, 10, 20});
};

// No IEND is written; the decoder stops when the bytes run out.
Daten Datei(const Teile& t) {
    Daten datei;
    Haenge(datei, "\x89PNG\r\n\x1A\n");
    auto b = [](int32_t n, int stelle) { return static_cast<uint8_t>(n >> stelle); };
    HaengeChunk(datei, "IHDR",
                {b(t.Breite, 24), b(t.Breite, 16), b(t.Breite, 8), b(t.Breite, 0), b(t.Hoehe, 24),
                 b(t.Hoehe, 16), b(t.Hoehe, 8), b(t.Hoehe, 0), t.Tiefe, t.Farbtyp, t.Kompression, t.Filter,
                 t.Interlace});
    if (!t.Palette.empty())
        HaengeChunk(datei, "PLTE", t.Palette);
    if (!t.Alpha.empty())
        HaengeChunk(datei, "tRNS", t.Alpha);
    HaengeChunk(datei, "IDAT", t.Idat);
    return datei;
}

Daten Decodiert(const Daten& datei) {
    RgbaImage bild = PngDecoder::Decode(datei);
    return {bild.Rgba().begin(), bild.Rgba().end()};
}

// An empty result means that nothing was thrown, so it matches none of the expected messages.
std::string Fehler(const Daten& datei) {
    try {
        PngDecoder::Decode(datei);
        return "";
    } catch (const Ausnahme& e) {
        return e.what();
    }
}

} // namespace

TEST(PngDecoder, LiestJedeArtWieLibpng) {
    // 15 pairs of type and depth, times 2, 2 and 4, make 240 files. Some passes of the interlaced
    // 3x3 are empty, and 900x100 takes several batches of rows in RGBA.
    const std::pair<int, std::vector<int>> arten[] = {
        {0, {1, 2, 4, 8, 16}}, {2, {8, 16}}, {3, {1, 2, 4, 8}}, {4, {8, 16}}, {6, {8, 16}}};
    for (auto& [farbtyp, tiefen] : arten)
        for (int tiefe : tiefen)
            for (bool verschraenkt : {false, true})
                for (bool durchsichtig : {false, true})
                    for (auto [breite, hoehe] : {std::pair(1, 1), {3, 3}, {37, 23}, {900, 100}}) {
                        PngArt art{farbtyp, tiefe, breite, hoehe, verschraenkt};
                        if (farbtyp == 3)
                            for (int i = 0; i < 1 << tiefe; i++)
                                art.Palette.push_back({png_byte(i * 3), png_byte(i * 5), png_byte(i * 7)});
                        if (farbtyp == 3 && durchsichtig)
                            art.Alpha = {0, 77};
                        // The transparent colour is that of the second row. Samples of 16 bits get equal
                        // bytes, as libpng compares both.
                        auto farbe = static_cast<png_uint_16>(0x5A5A & ((1 << tiefe) - 1));
                        // The fields are index, red, green, blue and grey. With 4 bits the colour
                        // is 10; the bytes 0x5A of row 1 hold 5 and 10 in turn, so every second
                        // grey pixel there becomes clear.
                        if ((farbtyp == 0 || farbtyp == 2) && durchsichtig)
                            art.Durchsichtig = {0, farbe, farbe, farbe, farbe};
                        // i counts bytes, not pixels, so halving it pairs the two bytes of a
                        // 16-bit sample.
                        Daten datei = SchreibePng(art, [&](int i, int y) {
                            i = tiefe == 16 ? i / 2 : i;
                            return y == 1       ? 0x5A
                                   : y % 3 == 0 ? i * 5 + y
                                                : i / 7 * 40 + i % 97 * (y + 3) % 11;
                        });
                        EXPECT_TRUE(std::ranges::equal(Decodiert(datei), LiesMitLibpng(datei)))
                            << "type " << farbtyp << ", " << tiefe << " bits, interlaced " << verschraenkt
                            << ", tRNS " << durchsichtig << ", " << breite << "x" << hoehe;
                    }
}

TEST(PngDecoder, NimmtAnWasDerStandardOffenLaesst) {
    // Indexes beyond the palette are black, alpha values beyond it are ignored.
    EXPECT_EQ(
        Decodiert(Datei({.Farbtyp = 3, .Palette = {1, 2, 3}, .Alpha = {9, 8}, .Idat = Gepackt({0, 0, 1})})),
        (Daten{1, 2, 3, 9, 0, 0, 0, 255}));
    // A transparent colour of 16 bits is compared by its high bytes.
    EXPECT_EQ(
        Decodiert(Datei({.Tiefe = 16, .Alpha = {0x12, 0x34}, .Idat = Gepackt({0, 0x12, 0xFF, 0x13, 0x34})})),
        (Daten{0x12, 0x12, 0x12, 0, 0x13, 0x13, 0x13, 255}));
    // What follows the last row does not matter, not even a wrong checksum.
    Daten idat = Gepackt({0, 10, 20, 99});
    // The last byte belongs to the Adler-32 checksum of the zlib stream, so the pixels stay
    // intact. The 99 is one byte more than the picture needs.
    idat.back() ^= 1;
    EXPECT_EQ(Decodiert(Datei({.Idat = idat})), (Daten{10, 10, 10, 255, 20, 20, 20, 255}));
}

// Cases with two faults fix which one is reported: width 0 goes before the compression method, and
// 64,008,000 pixels before depth 3. The last case wants 6 bytes at once and finds 3, which shows
// before filter 5 is looked at.
TEST(PngDecoder, MeldetDenErstenFehler) {
    Daten gut = Datei({});
    Daten ohneCrc(gut.begin(), gut.end() - 1);
    // 8 bytes of signature and 12 + 13 of IHDR make 33.
    Daten ohneIdat(gut.begin(), gut.begin() + 33);
    Daten beschaedigt = Gepackt(Daten(300, 1));
    // Spoils the zlib header, so inflate refuses the stream at once.
    beschaedigt[0] = 0;
    const std::pair<Daten, std::string> faelle[] = {
        {{}, "Kein PNG (Signatur fehlt)."},
        {ohneCrc, "PNG-Chunk abgeschnitten."},
        {ohneIdat, "PNG-Bilddaten zu kurz."},
        {Datei({.Breite = 0, .Kompression = 1}), "PNG ohne gueltigen IHDR."},
        {Datei({.Kompression = 1, .Filter = 1}),
         "PNG mit Kompressionsverfahren 1 wird nicht unterstuetzt (der "
         "Standard kennt nur 0 = Deflate)."},
        {Datei({.Breite = 8001, .Hoehe = 8000, .Tiefe = 3}),
         "PNG ist zu gross: 8001x8000 Pixel ueberschreitet die Grenze von 64000000 Pixeln."},
        {Datei({.Tiefe = 4, .Farbtyp = 2}), "PNG mit Farbtyp 2 und 4 Bit wird nicht unterstuetzt — diese "
                                            "Kombination ist im PNG-Standard nicht vorgesehen."},
        {Datei({.Farbtyp = 5}), "Unbekannter PNG-Farbtyp 5."},
        {Datei({.Farbtyp = 3, .Palette = {1, 2, 3, 4}}), "Indexed-PNG mit fehlender/ungueltiger PLTE."},
        {Datei({.Breite = 6000, .Hoehe = 6000, .Farbtyp = 6}), "PNG-Bild ueberschreitet das Speicherbudget."},
        {Datei({.Idat = Gepackt({0, 10})}), "PNG-Bilddaten zu kurz."},
        {Datei({.Idat = beschaedigt}), "PNG-Bilddaten (Deflate) sind beschaedigt."},
        {Datei({.Idat = Gepackt({5, 10, 20})}), "Unbekannter PNG-Zeilenfilter 5."},
        {Datei({.Hoehe = 2, .Idat = Gepackt({5, 10, 20})}), "PNG-Bilddaten zu kurz."},
    };
    for (auto& [datei, meldung] : faelle)
        EXPECT_EQ(Fehler(datei), meldung);
}

} // namespace Tervan::UI::Media
