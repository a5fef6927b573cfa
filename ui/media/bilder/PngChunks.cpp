/*
 * Splits a PNG file into its chunks and collects the header values with views of palette,
 * transparency and image data. Nothing is copied: the spans in the result point into the caller's
 * bytes, which have to outlive it. ReadChunks first walks all chunks and only then judges them:
 * dimensions, methods, pixel count, colour type and palette. That order decides which error a file
 * with several faults reports. The image data stays compressed here.
 */
#include "ui/media/bilder/PngChunks.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/speicher/Bytes.h"
#include "ui/media/bilder/PngDecoder.h"

namespace Tervan::UI::Media {

namespace {

constexpr uint64_t GroessteIdat = 64 << 20;
constexpr int64_t MeistePixel = 64'000'000;

// An unknown type is invalid data, while a known type with the wrong depth counts as not
// supported: type 5 fails the first test, type 2 with 4 bits the second.
void ValidateColorTypeAndDepth(int farbtyp, int tiefe) {
    bool bekannt = farbtyp == 0 || farbtyp == 2 || farbtyp == 3 || farbtyp == 4 || farbtyp == 6;
    if (!bekannt)
        throw InvalidDataException(Verbinde(u"Unbekannter PNG-Farbtyp ", farbtyp, u"."));
    bool klein = tiefe == 1 || tiefe == 2 || tiefe == 4;
    if (tiefe == 8 || (tiefe == 16 && farbtyp != 3) || (klein && (farbtyp == 0 || farbtyp == 3)))
        return;
    throw NotSupportedException(
        Verbinde(u"PNG mit Farbtyp ", farbtyp, u" und ", tiefe,
                 u" Bit wird nicht unterstuetzt — diese Kombination ist im PNG-Standard nicht "
                 u"vorgesehen."));
}

// The width is widened before the product, as 100000 x 100000 does not fit into 32 bits.
// Farbwandler relies on the palette check and dereferences the palette of type 3 without asking
// again.
void PruefeKopf(const PngChunks& png) {
    if (int64_t{png.Width} * png.Height > MeistePixel)
        throw InvalidDataException(Verbinde(u"PNG ist zu gross: ", png.Width, u"x", png.Height,
                                            u" Pixel ueberschreitet die Grenze von ", MeistePixel,
                                            u" Pixeln."));
    ValidateColorTypeAndDepth(png.ColorType, png.BitDepth);
    if (png.ColorType == 3 && (!png.Palette || png.Palette->size() < 3 || png.Palette->size() % 3 != 0))
        throw InvalidDataException(u"Indexed-PNG mit fehlender/ungueltiger PLTE.");
}

void PruefeVerfahren(int kompression, int filter, int interlace) {
    auto fehler = [](const char16_t* was, int n, const char16_t* erlaubt) {
        return NotSupportedException(Verbinde(
            u"PNG mit ", was, u" ", n, u" wird nicht unterstuetzt (der Standard kennt nur ", erlaubt, u")."));
    };
    if (kompression != 0)
        throw fehler(u"Kompressionsverfahren", kompression, u"0 = Deflate");
    if (filter != 0)
        throw fehler(u"Filterverfahren", filter, u"0");
    if (interlace > 1)
        throw fehler(u"Interlace-Verfahren", interlace, u"0 = keines und 1 = Adam7");
}

} // namespace

PngChunks ReadChunks(std::span<const uint8_t> bytes) {
    if (!PngDecoder::IsPng(bytes))
        throw InvalidDataException(u"Kein PNG (Signatur fehlt).");
    PngChunks png;
    int kompression = 0, filter = 0, interlace = 0;
    uint64_t idat = 0;
    auto rest = bytes.subspan(8);
    // Fewer than 8 bytes cannot hold a length and a type and end the loop quietly, so a file
    // without IEND is accepted.
    while (rest.size() >= 8) {
        uint32_t laenge = BigEndian::U32(rest, 0);
        const std::string_view typ = AlsZeichen(rest.subspan(4, 4));
        // After the data stand four bytes of checksum, which nobody compares.
        if (laenge > INT32_MAX || rest.size() < uint64_t{laenge} + 12)
            throw InvalidDataException(u"PNG-Chunk abgeschnitten.");
        auto daten = rest.subspan(8, laenge);
        // The 12 bytes are length, type and checksum, 4 each; an IHDR of 13 bytes thus takes 25.
        rest = rest.subspan(size_t{laenge} + 12);
        if (typ == "IHDR") {
            if (laenge < 13)
                throw InvalidDataException(u"IHDR zu kurz.");
            // A value with the top bit set turns negative and is refused after the loop, like the
            // zeros of a missing IHDR.
            png.Width = BigEndian::S32(daten, 0);
            png.Height = BigEndian::S32(daten, 4);
            png.BitDepth = daten[8];
            png.ColorType = daten[9];
            kompression = daten[10];
            filter = daten[11];
            interlace = daten[12];
        } else if (typ == "PLTE") {
            // The first PLTE stays and later ones are ignored; the same goes for tRNS.
            png.Palette = png.Palette.value_or(daten);
        } else if (typ == "tRNS") {
            png.Transparency = png.Transparency.value_or(daten);
        } else if (typ == "IDAT") {
            idat += laenge;
            if (idat > GroessteIdat)
                throw InvalidDataException(u"PNG-IDAT ueberschreitet das Speicherbudget.");
            if (laenge > 0)
                png.Idat.push_back(daten);
        } else if (typ == "IEND") {
            break;
        }
    }
    if (png.Width <= 0 || png.Height <= 0)
        throw InvalidDataException(u"PNG ohne gueltigen IHDR.");
    PruefeVerfahren(kompression, filter, interlace);
    png.Interlaced = interlace == 1;
    PruefeKopf(png);
    return png;
}

} // namespace Tervan::UI::Media
