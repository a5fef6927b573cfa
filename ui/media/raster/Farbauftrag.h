#pragma once

#include "ui/media/raster/Abtaster.h"
#include "ui/media/raster/Akkumulator.h"
#include "ui/media/raster/Ebene.h"

namespace Tervan::UI::Raster {

/// Lays the paint of a brush over the pixels that a shape covers.
class Farbauftrag final : public Deckungsziel {
public:
    Farbauftrag(const Ebene& ziel, const Abtaster& abtaster);

    bool IstEinfarbig() const { return !jeZeile_ && !jePixel_; }
    void Block(PixelRechteck r, float deckung) override;
    void Reihe(int32_t x, int32_t y, std::span<const float> deckung) override;

private:
    void Faerbe(Media::Color farbe);
    void BlockInEinerFarbe(PixelRechteck r, float deckung);

    const Ebene& ziel_;
    const Abtaster& abtaster_;
    const Pixelreihen& reihen_ = Pixelreihen::Beste();
    bool jeZeile_ = false, jePixel_ = false; // what changes the colour
    Media::Color farbe_;
    Farbwert wert_;
    uint32_t pixel_ = 0;
};

} // namespace Tervan::UI::Raster
