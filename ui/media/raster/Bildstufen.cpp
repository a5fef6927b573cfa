/*
 * Fixes the sizes of a chain of ever smaller pictures at once, but makes their pixels only as far
 * as they are asked for. Each is drawn from the one before, so Hole first fills in all that lie
 * between. Several threads may ask: fertig_ counts those ready, and sperre_ lets one thread at a
 * time make more.
 */
#include "ui/media/raster/Bildstufen.h"

namespace Tervan::UI::Raster {

namespace {

/// Each pixel is the mean of four; at odd edges the last ones count twice.
Feld<uint32_t> Halbiere(const Bildstufe& gross, const Bildstufe& klein) {
    Feld<uint32_t> pixel(size_t(klein.Breite) * klein.Hoehe);
    uint32_t* ziel = pixel.data();
    for (int32_t y = 0; y < klein.Hoehe; y++) {
        const uint32_t* oben = &gross.Pixel[size_t(2 * y) * gross.Breite];
        const uint32_t* unten = &gross.Pixel[size_t(std::min(2 * y + 1, gross.Hoehe - 1)) * gross.Breite];
        for (int32_t x = 0; x < klein.Breite; x++) {
            int32_t links = 2 * x, rechts = std::min(2 * x + 1, gross.Breite - 1);
            // Two channels at a time, each with room for the sum.
            auto mittel = [&](int stelle) {
                // Four bytes add up to 1020 at most, which fits the 16 bits each channel has here.
                // Adding 2 rounds: 1, 2, 2, 2 give (7 + 2) >> 2 = 2.
                auto paar = [&](uint32_t p) { return p >> stelle & 0x00FF'00FF; };
                uint32_t summe =
                    paar(oben[links]) + paar(oben[rechts]) + paar(unten[links]) + paar(unten[rechts]);
                return (summe + 0x0002'0002) >> 2 & 0x00FF'00FF;
            };
            *ziel++ = mittel(0) | mittel(8) << 8;
        }
    }
    return pixel;
}

} // namespace

Bildstufen::Bildstufen(const Media::BitmapSource& bild)
    : stufen_{{bild.Pixels(), bild.PixelWidth(), bild.PixelHeight()}} {
    // Halves are rounded up, so 5 by 3 leads to 3 by 2, 2 by 1 and 1 by 1.
    while (stufen_.back().Breite > 1 || stufen_.back().Hoehe > 1)
        stufen_.push_back({{}, (stufen_.back().Breite + 1) / 2, (stufen_.back().Hoehe + 1) / 2});
    pixel_.resize(stufen_.size());
}

const Bildstufe& Bildstufen::Hole(int32_t stufe) const {
    // Pairs with the release below: whoever sees the higher count sees the pixels too, and needs
    // no lock.
    if (fertig_.load(std::memory_order_acquire) <= stufe) {
        std::lock_guard sperre(sperre_);
        for (int32_t i = fertig_; i <= stufe; i++) {
            pixel_[i] = Halbiere(stufen_[i - 1], stufen_[i]);
            stufen_[i].Pixel = pixel_[i];
            fertig_.store(i + 1, std::memory_order_release);
        }
    }
    return stufen_[stufe];
}

} // namespace Tervan::UI::Raster
