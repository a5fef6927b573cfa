/*
 * Checks decoding, loading and caching with pictures that the tests write themselves. Fehler turns
 * an exception into "type: message", so that kind and wording are compared in one go. The fixture
 * gives each of its tests a fresh folder, while the cache test works on bare pictures and counts
 * bytes.
 */
#include "ui/media/Bilddatei.h"

#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "ui/media/bilder/Vergleich.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sys/stat.h>

namespace Tervan::UI::Media {
namespace {

Daten EinPixel(std::array<uint8_t, 4> rgba) {
    return SchreibePng({.Farbtyp = PNG_COLOR_TYPE_RGBA, .Breite = 1, .Hoehe = 1},
                       [&](int i, int) { return rgba[i]; });
}

// An empty result means that nothing was thrown.
std::u16string Fehler(auto tu) {
    try {
        tu();
        return u"";
    } catch (...) {
        auto [typ, nachricht] = Beschreibe(std::current_exception());
        return typ + u": " + nachricht;
    }
}

/// A folder of its own, gone after the test.
class BilddateiTest : public testing::Test {
protected:
    void SetUp() override {
        // mkdtemp needs the six X at the end and writes the final name over them, hence a string
        // that can be changed.
        std::string muster = testing::TempDir() + "bilddateiXXXXXX";
        ordner_ = mkdtemp(muster.data());
    }
    void TearDown() override { std::filesystem::remove_all(ordner_); }
    std::u16string Pfad(const char* name) const { return VonUtf8(ordner_ + "/" + name); }

    std::string ordner_;
};

TEST_F(BilddateiTest, MachtPixelAusJedemFarbraum) {
    EXPECT_EQ(Bilddatei::Dekodiere(EinPixel({9, 9, 9, 0}))->Pixels()[0], 0u);
    // Colours come out multiplied by alpha: 255 * 128 / 255 is 128, or 0x80, and 1 rounds up from
    // a half to 1.
    EXPECT_EQ(Bilddatei::Dekodiere(EinPixel({255, 0, 1, 128}))->Pixels()[0], 0x80800001u);

    auto flach = [](J_COLOR_SPACE farbraum, std::array<uint8_t, 4> farbe) {
        JpegArt art{.Eingabe = farbraum,
                    .Datei = farbraum == JCS_RGB ? JCS_YCbCr : farbraum,
                    .Breite = 8,
                    .Hoehe = 8};
        // Samples per pixel; i % n repeats the same colour across the row, so whichever pixel is
        // read has it.
        size_t n = farbraum == JCS_GRAYSCALE ? 1 : farbraum == JCS_RGB ? 3 : 4;
        return Bilddatei::Dekodiere(SchreibeJpeg(art, [&](int i, int) { return farbe[i % n]; }))->Pixels()[9];
    };
    EXPECT_EQ(flach(JCS_GRAYSCALE, {128}), 0xFF808080u);
    // The way through YCbCr and back is not exact. The mask lets red and blue be off by up to 15
    // but wants full alpha and green.
    EXPECT_EQ(flach(JCS_RGB, {0, 255, 0}) & 0xFFF0FFF0, 0xFF00FF00u);
    // Adobe's files hold light: no cyan, full magenta and yellow, no black.
    EXPECT_EQ(flach(JCS_CMYK, {255, 0, 0, 255}), 0xFFFF0000u);
    EXPECT_EQ(flach(JCS_CMYK, {255, 0, 0, 0}), 0xFF000000u);
}

TEST_F(BilddateiTest, MeldetWasKeinBildIst) {
    auto fehler = [](const Daten& bytes) { return Fehler([&] { Bilddatei::Dekodiere(bytes); }); };
    EXPECT_EQ(fehler({0xFF}), u"InvalidDataException: Unbekanntes Bildformat (erwartet PNG oder JPEG).");
    // Two bytes are enough to be taken for a JPEG, so this message comes from the decoder and
    // passes through unchanged.
    EXPECT_EQ(fehler({0xFF, 0xD8}), u"InvalidDataException: JPEG endet vor dem Bilddaten-Scan (SOS fehlt).");
}

TEST_F(BilddateiTest, LaedtEineDateiNurEinmal) {
    Daten bild = EinPixel({1, 2, 3, 255});
    const int64_t laenge = static_cast<int64_t>(bild.size());
    const std::u16string pfad = Pfad("bild.png");
    ErsetzeDatei(pfad, bild);
    Bildcache cache(1000);
    // The limit equals the file's length, which is still allowed.
    auto erstes = Bilddatei::Lade(pfad, cache, laenge);
    EXPECT_EQ(erstes->Pixels()[0], 0xFF010203u);
    // Compares references: the same object proves that nothing was decoded again.
    EXPECT_EQ(Bilddatei::Lade(pfad, cache), erstes);
    // Fails although the picture is in the cache, because the length is checked first.
    EXPECT_EQ(Fehler([&] { Bilddatei::Lade(pfad, cache, laenge - 1); }),
              u"InvalidDataException: Die Bilddatei ist zu gross (" + WertText(laenge) + u" Bytes, erlaubt " +
                  WertText(laenge - 1) + u").");

    // The content stays the same; the write time alone has to lead to a new picture. `erstes` is
    // still held, so its address cannot be used again.
    std::filesystem::last_write_time(NachUtf8(pfad),
                                     std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    EXPECT_NE(Bilddatei::Lade(pfad, cache), erstes);
}

TEST_F(BilddateiTest, OeffnetNurGewoehnlicheDateien) {
    // Reading a pipe would wait for a writer.
    ASSERT_EQ(mkfifo((ordner_ + "/rohr.png").c_str(), 0600), 0);
    EXPECT_TRUE(Fehler([&] { Bilddatei::Lade(Pfad("rohr.png")); }).starts_with(u"IOException: "));
    EXPECT_TRUE(Fehler([&] { Bilddatei::Lade(Pfad("fehlt.png")); }).starts_with(u"FileNotFoundException: "));
    std::u16string ohneOrdner = Pfad("fehlt/bild.png");
    EXPECT_EQ(Fehler([&] { Bilddatei::Lade(ohneOrdner); }),
              u"FileNotFoundException: Bilddatei nicht gefunden: " + ohneOrdner);
}

TEST(Bildcache, BehaeltWasZuletztGebrauchtWurde) {
    auto bild = [](int32_t pixel) { return Neu<BitmapSource>(pixel, 1, Feld<uint32_t>::Nullen(pixel)); };
    Bildcache cache(2 * 53); // ten pixels count for 53 bytes
    cache.Lege(u"a", bild(10));
    cache.Lege(u"b", bild(10));
    // Asking for a makes b the oldest, so b has to go when c arrives.
    EXPECT_TRUE(cache.Hole(u"a"));
    cache.Lege(u"c", bild(10));
    EXPECT_TRUE(cache.Hole(u"a") && cache.Hole(u"c"));
    EXPECT_FALSE(cache.Hole(u"b"));

    // A picture that is too large still drives out the one it replaces, and nothing else.
    cache.Lege(u"a", bild(21));
    EXPECT_FALSE(cache.Hole(u"a"));
    EXPECT_TRUE(cache.Hole(u"c"));
    // Replacing c frees its 53 bytes and takes 5. With 101 for d the sum is exactly 106, so a full
    // budget still counts as fitting.
    cache.Lege(u"c", bild(1));
    cache.Lege(u"d", bild(19));
    EXPECT_TRUE(cache.Hole(u"c") && cache.Hole(u"d"));
}

} // namespace
} // namespace Tervan::UI::Media
