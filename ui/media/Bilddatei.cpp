/*
 * Turns PNG and JPEG bytes into pictures with 32-bit pixels, alpha in the top byte and colours
 * multiplied by it. Lade opens the file, checks its length and asks the cache before it reads and
 * decodes anything. Dekodiere chooses the decoder by the first bytes and narrows whatever goes
 * wrong to a few kinds of exception.
 */
#include "ui/media/Bilddatei.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/media/bilder/JpegDecoder.h"
#include "ui/media/bilder/PngDecoder.h"

namespace Tervan::UI::Media {

namespace {

constexpr uint32_t Pixel(uint32_t a, uint32_t r, uint32_t g, uint32_t b) {
    return a << 24 | r << 16 | g << 8 | b;
}

Ref<BitmapSource> AusRgba(const RgbaImage& bild) {
    const uint8_t* p = bild.Rgba().data();
    Feld<uint32_t> pixel(bild.Rgba().size() / 4);
    for (size_t i = 0; i < pixel.size(); i++, p += 4) {
        // Multiplies by alpha and rounds to the nearest value: at alpha 128, 255 becomes 32767 /
        // 255 = 128, and 1 becomes 255 / 255 = 1.
        auto mal = [a = uint32_t{p[3]}](uint32_t kanal) { return (kanal * a + 127) / 255; };
        pixel[i] = Pixel(p[3], mal(p[0]), mal(p[1]), mal(p[2]));
    }
    return Neu<BitmapSource>(bild.Width(), bild.Height(), std::move(pixel));
}

Ref<BitmapSource> AusJpeg(const DecodedImage& bild) {
    const uint8_t* s = bild.Samples().data();
    Feld<uint32_t> pixel(bild.Samples().size() / bild.Components());
    switch (bild.ColorSpace()) {
    case JpegColorSpace::Gray:
        for (size_t i = 0; i < pixel.size(); i++)
            pixel[i] = Pixel(255, s[i], s[i], s[i]);
        break;
    case JpegColorSpace::Rgb:
        for (size_t i = 0; i < pixel.size(); i++)
            pixel[i] = Pixel(255, s[3 * i], s[3 * i + 1], s[3 * i + 2]);
        break;
    case JpegColorSpace::Cmyk:
        for (size_t i = 0; i < pixel.size(); i++) {
            // The samples count as ink, so what is left of the colour is multiplied by what is
            // left of black: 0 255 255 0 gives pure red, and black at 255 gives 0 in each channel.
            auto licht = [&](int k) { return (255u - s[4 * i + k]) * (255u - s[4 * i + 3]) / 255u; };
            pixel[i] = Pixel(255, licht(0), licht(1), licht(2));
        }
        break;
    }
    return Neu<BitmapSource>(bild.Width(), bild.Height(), std::move(pixel));
}

Ref<BitmapSource> DekodiereUngeschuetzt(std::span<const uint8_t> bytes) {
    if (PngDecoder::IsPng(bytes))
        return AusRgba(PngDecoder::Decode(bytes));
    // FF D8 opens every JPEG. The length is tested first, since shorter input has no second byte.
    if (bytes.size() >= 2 && bytes[0] == 0xFF && bytes[1] == 0xD8) {
        DecodedImage bild = JpegDecoder::ParseFrame(bytes).ToImage();
        return AusJpeg(bild);
    }
    throw InvalidDataException(u"Unbekanntes Bildformat (erwartet PNG oder JPEG).");
}

} // namespace

Ref<BitmapSource> Bilddatei::Dekodiere(std::span<const uint8_t> bytes) {
    // The first three kinds pass unchanged with their own message. Anything else but a lack of
    // memory is taken as damaged data and keeps its cause.
    try {
        return DekodiereUngeschuetzt(bytes);
    } catch (const InvalidDataException&) {
        throw;
    } catch (const NotSupportedException&) {
        throw;
    } catch (const OutOfMemoryException&) {
        throw;
    } catch (const std::bad_alloc&) {
        throw OutOfMemoryException();
    } catch (...) {
        auto ursache = std::current_exception();
        throw InvalidDataException(
            Verbinde(u"Die Bilddaten sind beschädigt (", Beschreibe(ursache).Typname, u")."), ursache);
    }
}

Ref<BitmapSource> Bilddatei::Lade(std::u16string_view pfad, Bildcache& cache, int64_t hoechstens) {
    if (pfad.empty())
        throw ArgumentException(u"Der Pfad darf nicht leer sein.", u"pfad");
    const std::u16string voll = Pfad::Voll(pfad);
    std::optional<Lesedatei> datei;
    try {
        datei.emplace(voll);
    } catch (const DirectoryNotFoundException&) {
        // A missing folder is reported like a missing file, so callers have one case to handle.
        throw FileNotFoundException(Verbinde(u"Bilddatei nicht gefunden: ", pfad), std::current_exception());
    }
    // Checked before reading and before the cache, so the limit holds for cached pictures too; a
    // file of exactly that length passes.
    if (datei->Laenge() > hoechstens)
        throw InvalidDataException(Verbinde(u"Die Bilddatei ist zu gross (", datei->Laenge(),
                                            u" Bytes, erlaubt ", hoechstens, u")."));

    // A new write time or length gives a new key, so a changed file misses the cache. The old
    // entry stays until space is needed. Threads that miss at the same time each decode, and the
    // last one's picture is kept.
    auto schluessel = Verbinde(u"datei:", voll, u"|", datei->Schreibzeit(), u"|", datei->Laenge());
    if (auto bild = cache.Hole(schluessel))
        return bild;
    auto bild = Dekodiere(datei->Lies(datei->Laenge()));
    cache.Lege(schluessel, bild);
    return bild;
}

} // namespace Tervan::UI::Media
