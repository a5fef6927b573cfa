/*
 * Prints the gathered batch in one call and keeps a line per colour and ground in a small table,
 * where a clash of hashes just computes the entry anew.
 */
#include "ui/media/raster/Stempelkissen.h"

namespace Tervan::UI::Raster {

void Stempelkissen::Schliesse() {
    std::span<const Abdruck> abdruecke(abdruecke_.data(), std::exchange(anzahl_, 0));
    if (abdruecke.empty() || farbe_.A == 0)
        return;
    // The first pixel under the first print stands for the ground of the whole batch.
    reihen_.Stemple(abdruecke, schritt_, farbe_, GeradeFuer(*abdruecke[0].Ziel));
}

const Grundgerade& Stempelkissen::GeradeFuer(uint32_t grund) {
    auto& [farbe, gerade] = geraden_[Mische(Streuwert(farbe_), grund) % geraden_.size()];
    if (farbe != farbe_ || gerade.Grund != grund) {
        farbe = farbe_;
        gerade = Grundgerade::Von(grund, farbe_);
    }
    return gerade;
}

} // namespace Tervan::UI::Raster
