#pragma once

#include "ui/media/raster/Ebene.h"
#include "ui/media/raster/Glyphencache.h"

namespace Tervan::UI::Raster {

/// Prints masks of glyphs in one colour, many at a time.
///
///     kissen.Faerbe(farbe);
///     kissen.Drucke(ziel, maske, ort); // …
///     kissen.Schliesse();
class Stempelkissen {
public:
    void Faerbe(Media::Color farbe) {
        farbe_ = farbe;
        anzahl_ = 0;
    }
    /// Prints the whole mask there. Mask and target must stay until Schliesse.
    void Drucke(const Ebene& ziel, const GlyphMaske& maske, const PixelRechteck& r) {
        // Whole vectors are the quickest; what the mask holds beyond its width changes nothing.
        int32_t breite = ziel.HatPlatz(r.X, maske.Schritt) ? maske.Schritt : maske.Breite;
        Fuege(ziel, {ziel.Ort(r.X, r.Y), maske.Pixel.data(), maske.Schritt, breite, r.Hoehe});
    }
    /// Prints the part `r` of a mask that begins at (x, y).
    void Drucke(const Ebene& ziel, const GlyphMaske& maske, const PixelRechteck& r, int32_t x, int32_t y) {
        Fuege(ziel, {ziel.Ort(r.X, r.Y), &maske.Pixel[(r.Y - y) * maske.Schritt + (r.X - x)], maske.Schritt,
                     r.Breite, r.Hoehe});
    }
    void Schliesse();

private:
    void Fuege(const Ebene& ziel, const Abdruck& abdruck) {
        if (anzahl_ == abdruecke_.size())
            Schliesse();
        schritt_ = ziel.Schritt();
        abdruecke_[anzahl_++] = abdruck;
    }
    const Grundgerade& GeradeFuer(uint32_t grund);

    const Pixelreihen& reihen_ = Pixelreihen::Beste();
    Media::Color farbe_;
    ptrdiff_t schritt_ = 0;
    size_t anzahl_ = 0;
    std::array<Abdruck, 64> abdruecke_;
    std::array<std::pair<Media::Color, Grundgerade>, 64> geraden_{};
};

} // namespace Tervan::UI::Raster
