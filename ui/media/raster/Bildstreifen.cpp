#include "ui/media/raster/Bildstreifen.h"

namespace Tervan::UI::Raster {

namespace {

struct Stelle {
    int32_t Nummer;
    uint32_t Anteil; // of the next one, in 2^-15
};

/// Between which of so many pixels a place lies. Beyond the edges, the last ones go on.
Stelle Zwischen(double ort, int32_t anzahl) {
    ort = ort > 0 ? std::min<double>(ort, anzahl - 1) : 0;
    int32_t nummer = std::min(static_cast<int32_t>(ort), std::max(anzahl - 2, 0));
    return {nummer, In32768steln(ort - nummer)};
}

} // namespace

Bildstreifen::Bildstreifen(const Bildstufe& stufe, const Media::Matrix& weg, int32_t x, int32_t anzahl)
    : stufe_(stufe), weg_(weg), anzahl_(anzahl) {
    constexpr int32_t gruppe = Bildspalten::Gruppe;
    for (int32_t i = 0; i < (anzahl + gruppe - 1) / gruppe * gruppe; i++) {
        auto [nummer, anteil] = Zwischen((x + i + 0.5) * weg.M11 + weg.OffsetX, stufe.Breite);
        spalten_.Ort[i] = nummer;
        spalten_.Anteil[i] = anteil * 0x1'0001;
    }
}

void Bildstreifen::Beschneide(double erste, double letzte) {
    if (anzahl_ == 0)
        return;
    std::fill_n(spalten_.Deckung, anzahl_, InBeidenHaelften(1));
    spalten_.Deckung[0] = InBeidenHaelften(erste);
    spalten_.Deckung[anzahl_ - 1] = InBeidenHaelften(letzte);
    spalten_.MitKanten = true;
}

Zeilenpaar Bildstreifen::Bei(int32_t y) {
    auto [nummer, anteil] = Zwischen((y + 0.5) * weg_.M22 + weg_.OffsetY, stufe_.Hoehe);
    const Bildzeile* oben = Zeile(nummer);
    return {oben, anteil > 0 ? Zeile(nummer + 1) : oben, anteil};
}

const Bildzeile* Bildstreifen::Zeile(int32_t nummer) {
    Bildzeile& zeile = zeilen_[nummer & 1];
    if (std::exchange(nummern_[nummer & 1], nummer) == nummer)
        return &zeile;
    // The rows that follow may be read with it: so narrow ones needn't be copied, but for the last.
    std::span<const uint32_t> pixel = stufe_.Pixel.subspan(size_t(nummer) * stufe_.Breite);
    if (stufe_.Breite == 1)
        pixel = pixel.first(1);
    uint32_t breiter[Bildspalten::MindesteBreite];
    if (pixel.size() < std::size(breiter)) {
        std::ranges::fill(std::ranges::copy(pixel, breiter).out, std::end(breiter), pixel.back());
        pixel = breiter;
    }
    reihen_.Strecke(pixel, spalten_, anzahl_, zeile);
    return &zeile;
}

} // namespace Tervan::UI::Raster
