#include "ui/media/raster/Stempelkissen.h"

namespace Tervan::UI::Raster {

void Stempelkissen::Schliesse() {
    std::span<const Abdruck> abdruecke(abdruecke_.data(), std::exchange(anzahl_, 0));
    if (abdruecke.empty() || farbe_.A == 0)
        return;
    if (farbe_.A == 255)
        return reihen_.Stemple(abdruecke, schritt_, farbe_);
    reihen_.StempleAufGrund(abdruecke, schritt_, Farbwert::Vormultipliziert(farbe_),
                            TabelleFuer(*abdruecke[0].Ziel));
}

const Grundtabelle& Stempelkissen::TabelleFuer(uint32_t grund) {
    Tabelle& tabelle = tabellen_[Mische(Streuwert(farbe_), grund) % tabellen_.size()];
    if (tabelle.Farbe == farbe_ && tabelle.Werte.Grund == grund)
        return tabelle.Werte;
    tabelle.Farbe = farbe_;
    tabelle.Werte.Grund = grund;
    float deckung[256];
    for (int i = 0; i < 256; i++)
        deckung[i] = static_cast<float>(i) * JeByte;
    std::ranges::fill(tabelle.Werte.Pixel, grund);
    reihen_.MischeDeckung(tabelle.Werte.Pixel, 256, deckung, Farbwert::Vormultipliziert(farbe_));
    return tabelle.Werte;
}

} // namespace Tervan::UI::Raster
