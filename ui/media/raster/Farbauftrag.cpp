/*
 * Paints blocks and rows of coverage with the colours that a brush yields. The constructor sorts
 * brushes into three kinds: one colour throughout, one for each row, or one for each pixel. The
 * first two go through the same single-colour calls, the second setting its colour anew before
 * each row. For the third, colours are read in runs of at most Hoechstens.
 */
#include "ui/media/raster/Farbauftrag.h"

namespace Tervan::UI::Raster {

using Media::Color;

namespace {

constexpr int32_t Hoechstens = Abtaster::HoechsteAnzahl;

} // namespace

Farbauftrag::Farbauftrag(const Ebene& ziel, const Abtaster& abtaster)
    : Deckungsziel(ziel.Ort(0, 0), ziel.Schritt()), ziel_(ziel), abtaster_(abtaster) {
    if (const Color* farbe = abtaster.Einfarbig()) {
        Faerbe(*farbe);
        return;
    }
    jePixel_ = abtaster.AendertSichNachRechts();
    jeZeile_ = !jePixel_;
}

// Keeps the three forms of the colour in step, since BlockInEinerFarbe picks a different one for
// each case.
void Farbauftrag::Faerbe(Color farbe) {
    farbe_ = farbe;
    wert_ = Farbwert::Vormultipliziert(farbe);
    pixel_ = PixelFlaeche::Vormultipliziert(farbe);
}

void Farbauftrag::Block(PixelRechteck r, float deckung) {
    if (IstEinfarbig())
        return BlockInEinerFarbe(r, deckung);
    if (jeZeile_) {
        for (int32_t y = r.Y; y < r.Unten(); y++) {
            // One sample will do, as the colour doesn't change to the right.
            abtaster_.Lies(r.X, y, 1, &farbe_);
            Faerbe(farbe_);
            BlockInEinerFarbe({r.X, y, r.Breite, 1}, deckung);
        }
        return;
    }

    Color farben[Hoechstens];
    float gleich[Hoechstens];
    std::ranges::fill(gleich, deckung);
    // Strips are the outer loop so that the colours read for the first row can serve the whole
    // strip if they don't change downwards. With rows outside, the next strip would overwrite
    // them.
    for (int32_t x = r.X; x < r.Rechts(); x += Hoechstens)
        for (int32_t y = r.Y; y < r.Unten(); y++) {
            int32_t anzahl = std::min(r.Rechts() - x, Hoechstens);
            if (y == r.Y || abtaster_.AendertSichNachUnten())
                abtaster_.Lies(x, y, anzahl, farben);
            if (deckung == 1)
                reihen_.LasiereReihe(ziel_.Ort(x, y), anzahl, farben);
            else
                reihen_.MischeReihe(ziel_.Ort(x, y), anzahl, gleich, farben);
        }
}

void Farbauftrag::BlockInEinerFarbe(PixelRechteck r, float deckung) {
    if (deckung < 1)
        reihen_.MischeFarbe(ziel_.Block(r), deckung * wert_);
    else if (farbe_.A == 255)
        reihen_.Fuelle(ziel_.Block(r), pixel_);
    else
        reihen_.Lasiere(ziel_.Block(r), farbe_);
}

void Farbauftrag::Reihe(int32_t x, int32_t y, std::span<const float> deckung) {
    int32_t anzahl = static_cast<int32_t>(deckung.size());
    if (jeZeile_) {
        abtaster_.Lies(x, y, 1, &farbe_);
        Faerbe(farbe_);
    }
    if (!jePixel_)
        return reihen_.MischeDeckung(ziel_.Ort(x, y), anzahl, deckung.data(), wert_);

    Color farben[Hoechstens];
    for (int32_t i = 0; i < anzahl; i += Hoechstens) {
        int32_t teil = std::min(anzahl - i, Hoechstens);
        abtaster_.Lies(x + i, y, teil, farben);
        reihen_.MischeReihe(ziel_.Ort(x + i, y), teil, &deckung[i], farben);
    }
}

} // namespace Tervan::UI::Raster
