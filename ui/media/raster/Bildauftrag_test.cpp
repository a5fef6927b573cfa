/*
 * Checks the quick drawing of pictures against a slow reference that works out every pixel on its
 * own. One test lays random pictures in many positions and modes through Block and Reihe onto one
 * surface, mixes the reference colours onto a second one, and compares the two channel by channel.
 * The other draws the same picture once whole and once in small pieces, and demands equal pixels.
 */
#include "ui/media/raster/Bildauftrag.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

#include <random>

// Whole rows are read at once, and copied where they can be. It must look as if each pixel had been read by
// itself.

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

// The fixed seed gives the same random numbers on each call. No colour channel exceeds its alpha,
// as premultiplied pixels require; the + 1 also keeps the remainder defined where alpha is 0.
Ref<BitmapSource> Bild(int32_t breite, int32_t hoehe, bool deckend) {
    std::mt19937 zufall(11);
    std::vector<uint32_t> pixel(size_t(breite) * hoehe);
    for (uint32_t& p : pixel) {
        uint32_t a = deckend ? 255 : zufall() % 256;
        p = a << 24 | zufall() % (a + 1) << 16 | zufall() % (a + 1) << 8 | zufall() % (a + 1);
    }
    return Neu<BitmapSource>(breite, hoehe, pixel);
}

/// A pixel of the picture's copy; the last ones go on beyond the edges.
Farbwert Pixel(const Bildstufe& stufe, double x, double y) {
    // Clamped while still a double: a negative place such as -1, which Lies asks for at the left
    // edge, could not be converted to size_t.
    auto spalte = size_t(std::clamp(x, 0., stufe.Breite - 1.)),
         zeile = size_t(std::clamp(y, 0., stufe.Hoehe - 1.));
    return Farbwert::AusPixel(stufe.Pixel[zeile * stufe.Breite + spalte]);
}
Farbwert Lies(const Bildstufe& stufe, Point imEinheitsquadrat, bool dazwischen) {
    double x = imEinheitsquadrat.X * stufe.Breite, y = imEinheitsquadrat.Y * stufe.Hoehe;
    if (!dazwischen)
        return Pixel(stufe, std::floor(x), std::floor(y));
    // Pixel centres lie at halves, hence the - 0.5. At x = 1.25 the left pixel is 0 and the right
    // one counts 0.75; at x = 1.5 it is pixel 1 alone.
    double links = std::floor(x - 0.5), oben = std::floor(y - 0.5);
    auto rechts = static_cast<float>(x - 0.5 - links), unten = static_cast<float>(y - 0.5 - oben);
    return (1 - rechts) * (1 - unten) * Pixel(stufe, links, oben) +
           rechts * (1 - unten) * Pixel(stufe, links + 1, oben) +
           (1 - rechts) * unten * Pixel(stufe, links, oben + 1) +
           rechts * unten * Pixel(stufe, links + 1, oben + 1);
}

/// Each pixel by itself: the rule that everything quicker must keep.
Farbwert NachRegel(const BitmapSource& bild, const Matrix& lage, BitmapScalingMode modus, Point ort) {
    const auto& stufen = bild.Abgeleitet<Bildstufen>();
    Matrix zurueck = *lage.TryInvert();
    double halbierungen = 0;
    // The longer of the two steps through the picture decides. Scaled by 0.37 and 0.81, a frame
    // pixel spans about 2.70 by 1.23 picture pixels, and log2(2.70) is about 1.43: copy 1 counts
    // 0.57, copy 2 0.43, if there are that many.
    if (modus == BitmapScalingMode::HighQuality)
        halbierungen = std::clamp(
            std::log2(std::max(std::hypot(zurueck.M11, zurueck.M12), std::hypot(zurueck.M21, zurueck.M22))),
            0., stufen.Anzahl() - 1.);
    int32_t stufe = GanzInt(halbierungen);
    auto anteil = static_cast<float>(halbierungen - stufe);
    // Places in the unit square suit each copy, whatever its size; Lies multiplies by the size of
    // the one it reads.
    Point p = (zurueck * Matrix::CreateScale(1. / bild.PixelWidth(), 1. / bild.PixelHeight())).Transform(ort);
    auto lies = [&](int32_t stufe) {
        return Lies(stufen.Hole(stufe), p, modus != BitmapScalingMode::NearestNeighbor);
    };
    // At the upper limit of the clamp the share is 0, so no copy beyond the last is asked for.
    return anteil > 0 ? (1 - anteil) * lies(stufe) + anteil * lies(stufe + 1) : lies(stufe);
}

int GroessterUnterschied(const PixelFlaeche& a, const PixelFlaeche& b) {
    int groesster = 0;
    for (size_t i = 0; i < a.Pixel().size(); i++)
        for (int stelle = 0; stelle < 32; stelle += 8)
            groesster = std::max(
                groesster, std::abs(int(a.Pixel()[i] >> stelle & 255) - int(b.Pixel()[i] >> stelle & 255)));
    return groesster;
}

TEST(Bildauftrag, LiestInJederLageWieEinzeln) {
    constexpr int32_t breite = 150, hoehe = 110, ganz = 80, duenn = 95; // half covered below
    auto skala = [](double x, double y) { return Matrix::CreateScale(x, y); };
    auto ort = [](double x, double y) { return Matrix::CreateTranslation(x, y); };
    const Matrix lagen[] = {ort(-20, -10),
                            ort(-20.3, 9.7),
                            skala(0.5, 0.5) * ort(3, -20),
                            skala(0.25, 0.25),
                            skala(0.37, 0.81),
                            skala(2.3, 1.7) * ort(-80, -60),
                            skala(-1, 1) * ort(170, 0),
                            Matrix::CreateRotation(90) * ort(150, 0),
                            Matrix::CreateRotation(-31) * skala(0.9, 0.7) * ort(10, 60)};
    const Ref<BitmapSource> bilder[] = {Bild(240, 200, true), Bild(240, 200, false), Bild(201, 155, true),
                                        Bild(3, 1, true)};
    for (const auto& bild : bilder)
        for (auto modus :
             {BitmapScalingMode::HighQuality, BitmapScalingMode::Linear, BitmapScalingMode::NearestNeighbor})
            for (Matrix lage : lagen) {
                bool naechster = modus == BitmapScalingMode::NearestNeighbor;
                // Halved and moved by 3, the frame's centre 3.5 falls on 1.0 in the picture, the
                // border of two pixels; with the shift it reads about 0.58.
                if (naechster)
                    lage = lage * ort(0.2113, 0.1377); // not just between two pixels, where either is right
                auto flaeche = Neu<PixelFlaeche>(breite, hoehe), soll = Neu<PixelFlaeche>(breite, hoehe);
                std::ranges::fill(flaeche->Pixel(), 0xFF50'90D0);
                std::ranges::fill(soll->Pixel(), 0xFF50'90D0);

                auto auftrag = Bildauftrag::Erzeuge({flaeche.get()}, *bild, lage, modus);
                // Full and even coverage go through Block, the last rows through Reihe with a
                // list, so both ways are compared.
                auftrag->Block({0, 0, breite, ganz}, 1);
                auftrag->Block({0, ganz, breite, duenn - ganz}, 0.5f);
                for (int32_t y = duenn; y < hoehe; y++)
                    auftrag->Reihe(0, y, std::vector<float>(breite, 0.5f));
                for (int32_t y = 0; y < hoehe; y++)
                    for (int32_t x = 0; x < breite; x++)
                        Pixelreihen::Beste().MischeFarbe(
                            {soll->Zeile(y) + x, 1, 1, 1},
                            (y < ganz ? 1 : 0.5f) * NachRegel(*bild, lage, modus, {x + 0.5, y + 0.5}));
                // Interpolated colours may differ by one step per channel, since the quick way
                // counts shares in 32768ths and the rule in floats. Nearest pixels must match
                // exactly.
                EXPECT_LE(GroessterUnterschied(*flaeche, *soll), naechster ? 0 : 1)
                    << bild->PixelWidth() << ", " << NachUtf8(lage.ToString());
            }
}

/// Frames are drawn in parts, and their pixels must not tell.
TEST(Bildauftrag, GleichInJedemAusschnitt) {
    auto bild = Bild(1700, 9, false);
    auto ganz = Neu<PixelFlaeche>(2300, 12), inTeilen = Neu<PixelFlaeche>(2300, 12);
    auto zeichne = [&](const Ref<PixelFlaeche>& ziel, const PixelRechteck& r) {
        Bildauftrag::Erzeuge({ziel.get()}, *bild, Matrix::CreateScale(1.34, 1.27),
                             BitmapScalingMode::HighQuality)
            ->Block(r, 1);
    };
    zeichne(ganz, ganz->Gesamt());
    // The pieces fit without gap or overlap, 100 across and 3 down. As the picture is translucent,
    // a pixel laid twice would show.
    for (int32_t x = 0; x < 2300; x += 23)
        for (int32_t y = 0; y < 12; y += 4)
            zeichne(inTeilen, {x, y, 23, 4});
    EXPECT_TRUE(std::ranges::equal(ganz->Pixel(), inTeilen->Pixel()));
}

} // namespace
} // namespace Tervan::UI::Raster
