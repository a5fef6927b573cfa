#pragma once

#include "ui/media/BitmapScalingMode.h"
#include "ui/media/raster/Akkumulator.h"
#include "ui/media/raster/Bildstufen.h"
#include "ui/media/raster/Ebene.h"

namespace Tervan::UI::Raster {

/// Lays a picture over the pixels that a shape covers. Pictures that are drawn much
/// smaller are read from their smaller copies.
class Bildauftrag final : public Deckungsziel {
public:
    /// `matrix` leads from the picture's pixels to those of the frame. Nothing if there is no way back.
    static std::optional<Bildauftrag> Erzeuge(const Ebene& ziel, const Media::BitmapSource& bild,
                                              const Media::Matrix& matrix, Media::BitmapScalingMode modus);

    void Block(const PixelRechteck& r, float deckung) override;
    void Reihe(int32_t x, int32_t y, std::span<const float> deckung) override;

private:
    Bildauftrag() = default;
    const uint32_t* Unveraendert(int32_t x, int32_t y, int32_t anzahl) const;
    Farbwert Bei(double x, double y) const;
    Farbwert Lies(const Bildstufe& stufe, Media::Point p) const;

    Ebene ziel_;
    const Bildstufe *stufe_ = nullptr, *kleinere_ = nullptr; // the smaller one may be missing
    float anteilDerKleineren_ = 0;
    bool bilinear_ = false;
    Media::Matrix umkehrung_; // onto the unit square
    // Where the picture begins, if its pixels are just those of the frame.
    std::optional<Media::Point> ort_;
};

} // namespace Tervan::UI::Raster
