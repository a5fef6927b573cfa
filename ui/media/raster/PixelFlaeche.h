#pragma once

#include "basis/speicher/Feld.h"
#include "ui/media/Color.h"
#include "ui/media/raster/PixelRechteck.h"

#include <span>

namespace Tervan::UI::Raster {

/// Pixels to draw on. Each is 0xAARRGGBB with its colours multiplied by alpha;
/// rows follow each other from the top without gaps.
class PixelFlaeche final : public Objekt {
    TERVAN_KLASSE(PixelFlaeche, Objekt, u"Tervan.UI.Raster")

public:
    static constexpr int64_t HoechstePixelzahl = 132'710'400;

    /// All transparent.
    PixelFlaeche(int32_t breite, int32_t hoehe);
    /// For another picture, of another size. What the memory held stays in it: new pages take longer than
    /// drawing on them.
    void Bemiss(int32_t breite, int32_t hoehe);

    int32_t Breite() const { return breite_; }
    int32_t Hoehe() const { return hoehe_; }
    PixelRechteck Gesamt() const { return {0, 0, breite_, hoehe_}; }

    std::span<uint32_t> Pixel() { return {pixel_.data(), Anzahl(breite_, hoehe_)}; }
    std::span<const uint32_t> Pixel() const { return {pixel_.data(), Anzahl(breite_, hoehe_)}; }
    uint32_t* Zeile(int32_t y) { return pixel_.data() + static_cast<ptrdiff_t>(y) * breite_; }
    const uint32_t* Zeile(int32_t y) const { return pixel_.data() + static_cast<ptrdiff_t>(y) * breite_; }

    static constexpr uint32_t Vormultipliziert(Media::Color farbe) {
        auto kanal = [&](uint32_t c) { return (c * farbe.A + 127) / 255; };
        return uint32_t{farbe.A} << 24 | kanal(farbe.R) << 16 | kanal(farbe.G) << 8 | kanal(farbe.B);
    }
    /// The pixel as others keep it, with its colour as if it were opaque.
    static constexpr uint32_t Entmultipliziert(uint32_t pixel) {
        const uint32_t a = pixel >> 24;
        if (a == 0 || a == 255)
            return a ? pixel : 0;
        auto kanal = [&](int bits) {
            const uint32_t c = pixel >> bits & 0xFF;
            return std::min(255u, (c * 255 + a / 2) / a) << bits;
        };
        return a << 24 | kanal(16) | kanal(8) | kanal(0);
    }

private:
    static size_t Anzahl(int32_t breite, int32_t hoehe) { return size_t(breite) * size_t(hoehe); }

    int32_t breite_ = 0, hoehe_ = 0;
    Feld<uint32_t> pixel_; // in large pages: the rows of a glyph on a wide surface lie far apart
};

} // namespace Tervan::UI::Raster
