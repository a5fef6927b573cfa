/*
 * Checks the row operations of all sets in Pixelreihen::Alle() against a plain floating-point
 * model of blending. Erwartet is that model: it lays a premultiplied colour over one pixel. The
 * fixture supplies random ground, mask and coverage, and Pruefe runs a step on copies of the
 * ground for lengths from 0 to 75 and demands equal pixels. The two tests that read pictures
 * between pixels allow a difference of 1 per channel from the model, but none between the sets.
 * The last test checks with fixed numbers how summed cells become coverage.
 */
#include "ui/media/raster/Pixelreihen.h"

#include <gtest/gtest.h>

#include <random>

// Every set must give what the plain formula gives: the quick ones in whole numbers, and each for all
// lengths, since the last pixels of a row take another way than the first.

namespace Tervan::UI::Raster {
namespace {

using Media::Color;

// Adding 0.5 before the cut rounds to the nearest whole number, so 163.75 gives 164. The clamp is
// needed because a colour that exceeds its alpha can push the sum past 255.
uint8_t Byte(float x) { return static_cast<uint8_t>(std::clamp(static_cast<int>(x + 0.5f), 0, 255)); }

// The ground keeps what the alpha leaves of it, and the colour is added as it is, being
// premultiplied. With a red of 200 in the ground, A = 0.5 and R = 0.25 the result is 200 * 0.5 +
// 255 * 0.25 = 163.75, so 164.
uint32_t Erwartet(uint32_t pixel, const Farbwert& farbe) {
    float rest = 1 - farbe.A;
    auto kanal = [&](int stelle, float wert) {
        return uint32_t{Byte(static_cast<float>(pixel >> stelle & 255) * rest + 255 * wert)} << stelle;
    };
    return kanal(24, farbe.A) | kanal(16, farbe.R) | kanal(8, farbe.G) | kanal(0, farbe.B);
}

struct Pixelreihentest : testing::Test {
    static constexpr int32_t Laenge = 75;
    // Has to stay the first of these members, because the initialisers of grund and maske draw
    // from it. With the fixed seed a failure comes back with the same numbers.
    std::mt19937 zufall{7};
    std::vector<uint32_t> grund = Zufaellig(Laenge);
    std::vector<uint8_t> maske = Bytes(Laenge);
    std::vector<float> deckung;

    Pixelreihentest() {
        for (uint8_t m : maske)
            deckung.push_back(m * JeByte);
    }
    std::vector<uint8_t> Bytes(int32_t anzahl) {
        std::vector<uint8_t> bytes(anzahl);
        // A quarter of the bytes become 0 and a fifth of the rest 255, so both ends of the range
        // turn up far more often than by chance.
        for (uint8_t& b : bytes)
            b = static_cast<uint8_t>(zufall() % 4 == 0 ? 0 : zufall() % 5 == 0 ? 255 : zufall());
        return bytes;
    }
    Color Farbe() { return {uint8_t(zufall()), uint8_t(zufall()), uint8_t(zufall()), uint8_t(zufall())}; }
    /// Pixels whose colours don't exceed their alpha.
    std::vector<uint32_t> Zufaellig(int32_t anzahl) {
        std::vector<uint32_t> pixel;
        while (pixel.size() < size_t(anzahl)) {
            auto [a, r, g, b] = Farbe();
            // The division rounds down, so no colour gets above its alpha: a = 128 and r = 200
            // give 25600 / 255 = 100.
            pixel.push_back(uint32_t{a} << 24 | r * a / 255 << 16 | g * a / 255 << 8 | b * a / 255);
        }
        return pixel;
    }

    /// Runs the step on rows of all lengths, with every set, and compares each pixel with the formula.
    template <typename Schritt, typename Formel>
    void Pruefe(const char* was, Schritt&& schritt, Formel&& formel) {
        for (size_t satz = 0; satz < Pixelreihen::Alle().size(); satz++)
            for (int32_t anzahl = 0; anzahl <= Laenge; anzahl++) {
                // Both copies have the full length while the step is told to do only the first
                // pixels, so the comparison also fails when a set writes past the end of its row.
                std::vector<uint32_t> reihe = grund, soll = grund;
                schritt(*Pixelreihen::Alle()[satz], reihe.data(), anzahl);
                for (int32_t i = 0; i < anzahl; i++)
                    soll[i] = formel(soll[i], i);
                // A failure leaves Pruefe but not the test that called it, so the steps after it
                // are still checked.
                ASSERT_EQ(reihe, soll) << was << ", set " << satz << ", " << anzahl << " pixels";
            }
    }
};

TEST_F(Pixelreihentest, AlleSaetzeRechnenWieDieFormel) {
    for (int runde = 0; runde < 20; runde++) {
        Color farbe = Farbe();
        Farbwert wert = Farbwert::Vormultipliziert(farbe);
        auto mitDeckung = [&](uint32_t p, int32_t i) { return Erwartet(p, deckung[i] * wert); };
        Pruefe(
            "Lasiere",
            [&](auto& s, uint32_t* z, int32_t n) {
                s.Lasiere({z, n, n, 1}, farbe);
            },
            [&](uint32_t p, int32_t) { return Erwartet(p, wert); });
        Pruefe(
            "MischeDeckung",
            [&](auto& s, uint32_t* z, int32_t n) { s.MischeDeckung(z, n, deckung.data(), wert); },
            mitDeckung);
    }
}

TEST_F(Pixelreihentest, StempelAufJedemGrund) {
    int gelten = 0;
    for (int runde = 0; runde < 30; runde++) {
        // Part of the row is of one value; grey on grey and opaque colours take ways of their own.
        Color farbe = Farbe();
        uint32_t einer = grund[0];
        // Reads farbe.A before the next step may set it to 255. The factor copies that byte into
        // three channels: 0x40 gives the opaque grey 0xFF404040.
        if (runde % 3 == 0)
            farbe.G = farbe.B = farbe.R, einer = 0xFF00'0000 | uint32_t{farbe.A} * 0x01'0101;
        if (runde % 2 == 0)
            farbe.A = 255;
        // Pixels 10 to 59 get the value that the Grundgerade is made for. Those around them stay
        // random, so a long row holds both cases. Pixel 0 isn't touched and serves the next rounds
        // as well.
        std::fill_n(grund.begin() + 10, 50, einer);
        Farbwert wert = Farbwert::Vormultipliziert(farbe);
        auto gerade = Grundgerade::Von(einer, farbe);
        gelten += gerade.Gilt;
        Pruefe(
            "Stemple",
            [&](auto& satz, uint32_t* ziel, int32_t anzahl) {
                Abdruck abdruck{ziel, maske.data(), anzahl, anzahl, 1};
                satz.Stemple({&abdruck, 1}, anzahl, farbe, gerade);
            },
            [&](uint32_t pixel, int32_t i) { return Erwartet(pixel, deckung[i] * wert); });
    }
    // No more than two of the 30 rounds may come without Gilt, or the test would pass while saying
    // little about the case in which it is set.
    EXPECT_GE(gelten, 28);
}

TEST_F(Pixelreihentest, ReihenAusFarbenUndPixeln) {
    std::vector<Color> farben(Laenge);
    std::ranges::generate(farben, [&] { return Farbe(); });
    auto quelle = Zufaellig(Laenge);
    auto wert = [&](int32_t i) { return Farbwert::Vormultipliziert(farben[i]); };
    Pruefe(
        "LasiereReihe", [&](auto& s, uint32_t* z, int32_t n) { s.LasiereReihe(z, n, farben.data()); },
        [&](uint32_t p, int32_t i) { return Erwartet(p, wert(i)); });
    Pruefe(
        "MischeReihe",
        [&](auto& s, uint32_t* z, int32_t n) { s.MischeReihe(z, n, deckung.data(), farben.data()); },
        [&](uint32_t p, int32_t i) { return Erwartet(p, deckung[i] * wert(i)); });
    Pruefe(
        "MischePixel",
        [&](auto& s, uint32_t* z, int32_t n) { s.MischePixel(z, n, quelle.data(), deckung.data()); },
        [&](uint32_t p, int32_t i) { return Erwartet(p, deckung[i] * Farbwert::AusPixel(quelle[i])); });
}

TEST_F(Pixelreihentest, GanzePixel) {
    for (int32_t deckendAb : {Laenge, 30, 0}) {
        auto quelle = Zufaellig(Laenge);
        quelle[3] = 0x10FF'FF20; // more colour than alpha
        // Raising only the alpha keeps colours that were within it valid.
        for (int32_t i = deckendAb; i < Laenge; i++)
            quelle[size_t(i)] |= 0xFF00'0000;
        for (float anteil : {1.f, 0.3f})
            Pruefe(
                "LegePixel",
                [&](auto& s, uint32_t* z, int32_t n) {
                    s.LegePixel({z, n, n, 1}, quelle.data(), n, anteil);
                },
                [&](uint32_t p, int32_t i) { return Erwartet(p, anteil * Farbwert::AusPixel(quelle[i])); });
    }
}

TEST_F(Pixelreihentest, QuerDurchEinBild) {
    struct Mass {
        int32_t Breite, Hoehe;
    };
    for (auto [breite, hoehe] : {Mass{40, 30}, {1, 30}, {40, 1}}) {
        const auto bild = Zufaellig(breite * hoehe);
        const Bildlauf lauf{bild.data(), breite, hoehe, -3.2, 31.7, 0.61, -0.45}; // begins and ends outside
        auto pixel = [&](double x, double y) {
            return bild[GanzInt(std::clamp(y, 0., hoehe - 1.)) * breite +
                        GanzInt(std::clamp(x, 0., breite - 1.))];
        };
        // Weighs the four neighbours by distance. Below zero floor still goes down: x = -0.25
        // gives links = -1 and rechts = 0.75, and both columns are then clamped to column 0.
        auto dazwischen = [&](double x, double y) {
            const double links = std::floor(x), oben = std::floor(y);
            const auto rechts = static_cast<float>(x - links), unten = static_cast<float>(y - oben);
            auto ecke = [&](int i, int j) { return Farbwert::AusPixel(pixel(links + i, oben + j)); };
            return (1 - unten) * ((1 - rechts) * ecke(0, 0) + rechts * ecke(1, 0)) +
                   unten * ((1 - rechts) * ecke(0, 1) + rechts * ecke(1, 1));
        };
        std::vector<uint32_t> erste;
        for (const Pixelreihen* satz : Pixelreihen::Alle()) {
            std::vector<uint32_t> naechste(Laenge);
            satz->LiesNaechste(lauf, 2, Laenge, naechste.data());
            Bildzeile zeile;
            satz->LiesDazwischen(lauf, 2, Laenge, deckung.data(), zeile);
            const Zeilenpaar paar{&zeile, &zeile, 0};
            auto reihe = grund;
            satz->LegeDazwischen(reihe.data(), Laenge, In32768steln(1), paar, nullptr, 0);
            if (erste.empty())
                erste = reihe;
            // The sets have to agree with one another exactly, although the formula below leaves
            // room for a difference of 1.
            EXPECT_EQ(reihe, erste);
            for (int32_t i = 0; i < Laenge; i++) {
                // The 2 matches the start given to both reads above. The row thus runs from x =
                // -1.98, y = 30.8 to x = 43.16, y = -2.5.
                const double x = -3.2 + (i + 2) * 0.61, y = 31.7 - (i + 2) * 0.45;
                ASSERT_EQ(naechste[i], pixel(std::floor(x + 0.5), std::floor(y + 0.5))) << i;
                const uint32_t soll = Erwartet(grund[i], deckung[i] * dazwischen(x, y));
                for (int stelle = 0; stelle < 32; stelle += 8)
                    ASSERT_NEAR(reihe[i] >> stelle & 255, soll >> stelle & 255, 1)
                        << breite << ", pixel " << i;
            }
        }
    }
}

TEST_F(Pixelreihentest, ZwischenGestrecktenZeilen) {
    constexpr int32_t breite = 90;
    for (bool deckend : {false, true})
        for (double schritt : {0.3, 1.1, 2.0, -1.1}) {
            auto bild = Zufaellig(breite * 4);
            for (uint32_t& pixel : bild)
                pixel |= deckend ? 0xFF00'0000 : 0;
            Bildspalten spalten;
            for (int32_t i = 0; i < Laenge + Bildspalten::Gruppe; i++) {
                double x = std::clamp((schritt < 0 ? 89 : 0.37) + i * schritt, 0., breite - 1.);
                // The right neighbour is read as well, so Ort stops at 88, one before the last
                // column. Where x is clamped to 89 the share becomes 1 and the whole weight falls
                // on that neighbour.
                spalten.Ort[i] = std::min(GanzInt(x), breite - 2);
                spalten.Anteil[i] = InBeidenHaelften(x - spalten.Ort[i]);
            }
            auto wert = [&](int32_t i) {
                auto ecke = [&](int32_t zeile) {
                    const uint32_t* p = &bild[zeile * breite + spalten.Ort[i]];
                    // The low half holds the share in 32768ths, so 8192 means 0.25.
                    float rechts = (spalten.Anteil[i] & 0xFFFF) / 32768.f;
                    return (1 - rechts) * Farbwert::AusPixel(p[0]) + rechts * Farbwert::AusPixel(p[1]);
                };
                // Mirrors the pairs below: 0.25 between the first two rows, 0.5 between the other
                // two, and 0.4 for the second pair, which leaves 0.6 for the first.
                return 0.6f * (0.75f * ecke(0) + 0.25f * ecke(1)) + 0.4f * (0.5f * ecke(2) + 0.5f * ecke(3));
            };
            std::vector<uint32_t> erste;
            for (const Pixelreihen* satz : Pixelreihen::Alle()) {
                Bildzeile zeilen[4];
                for (int32_t i = 0; i < 4; i++)
                    satz->Strecke(std::span(bild).subspan(i * breite, breite), spalten, Laenge, zeilen[i]);
                Zeilenpaar paar{&zeilen[0], &zeilen[1], In32768steln(0.25)},
                    kleineres{&zeilen[2], &zeilen[3], In32768steln(0.5)};
                auto reihe = grund;
                // One pixel fewer than the row has, so the last must still show the ground.
                satz->LegeDazwischen(reihe.data(), Laenge - 1, In32768steln(1), paar, &kleineres,
                                     In32768steln(0.4));
                EXPECT_EQ(reihe.back(), grund.back());
                if (erste.empty())
                    erste = reihe;
                EXPECT_EQ(reihe, erste);
                for (int32_t i = 0; i < Laenge - 1; i++)
                    for (int stelle = 0; stelle < 32; stelle += 8)
                        ASSERT_NEAR(reihe[i] >> stelle & 255, Erwartet(grund[i], wert(i)) >> stelle & 255, 1)
                            << schritt << ", pixel " << i;
            }
        }
}

TEST_F(Pixelreihentest, SummenWerdenZuDeckung) {
    constexpr uint32_t voll = Pixelreihen::VolleZelle;
    // The cells are differences, and the negative ones wrap around in uint32_t. In units of
    // VolleZelle the running sum is 0.25, 0.75, 1.75, 1.75, 0.75, 0.25, -0.75, -1.75.
    const std::vector<uint32_t> zellen{voll / 4, voll / 2, voll, 0, -voll, -(voll / 2), -voll, -voll};
    for (const Pixelreihen* satz : Pixelreihen::Alle()) {
        auto deckung = [&](bool gerade) {
            auto kopie = zellen;
            std::vector<float> ergebnis(zellen.size());
            // The result is the sum left at the end, -1.75 cells, and the cells have to come back
            // zeroed.
            EXPECT_EQ(satz->Summiere(kopie.data(), 8, 0, gerade, ergebnis.data()), -(voll / 4 * 7));
            EXPECT_EQ(kopie, std::vector<uint32_t>(8));
            return ergebnis;
        };
        // Here the absolute sum is cut off at 1, so 1.75 and -1.75 both give 1.
        EXPECT_EQ(deckung(false), (std::vector<float>{.25, .75, 1, 1, .75, .25, .75, 1}));
        // Here the sum folds back once it passes 1, so 1.75 gives 2 - 1.75 = 0.25.
        EXPECT_EQ(deckung(true), (std::vector<float>{.25, .75, .25, .25, .75, .25, .75, .25}));
    }
}

} // namespace
} // namespace Tervan::UI::Raster
