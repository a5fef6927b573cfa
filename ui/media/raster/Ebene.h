#pragma once

#include "ui/media/BlendMode.h"
#include "ui/media/raster/PixelFlaeche.h"
#include "ui/media/raster/Pixelreihen.h"

#include <vector>

namespace Tervan::UI::Raster {

/// A surface to draw on, with places counted in pixels of the frame: that of the
/// frame itself, or one for a group, which is laid over the rest as a whole.
struct Ebene {
    PixelFlaeche* Flaeche = nullptr;
    int32_t X = 0, Y = 0; // the place of its first pixel

    uint32_t* Ort(int32_t x, int32_t y) const { return Flaeche->Zeile(y - Y) + (x - X); }
    ptrdiff_t Schritt() const { return Flaeche->Breite(); }
    Pixelblock Block(const PixelRechteck& r) const { return {Ort(r.X, r.Y), Schritt(), r.Breite, r.Hoehe}; }
    /// Whether the rows reach so far to the right, be it outside of what may be drawn on.
    bool HatPlatz(int32_t x, int32_t anzahl) const { return x - X + anzahl <= Flaeche->Breite(); }
};

/// Lays a part of a group over what lies below it. `anteile` holds a factor for each of these pixels, row
/// by row, on top of the opacity; it may be empty.
void Verschmelze(const Ebene& gruppe, const Ebene& ziel, const PixelRechteck& r, float deckkraft,
                 Media::BlendMode modus, std::span<const float> anteile);

/// Surfaces of groups that are done, for the next ones.
class Ebenenvorrat {
public:
    /// At least as large; it may hold anything.
    Ref<PixelFlaeche> Hole(int32_t breite, int32_t hoehe);
    void GibFrei(Ref<PixelFlaeche> flaeche);
    void Leere() { flaechen_.clear(); }

private:
    std::vector<Ref<PixelFlaeche>> flaechen_;
};

} // namespace Tervan::UI::Raster
