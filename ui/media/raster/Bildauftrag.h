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

    void Block(PixelRechteck r, float deckung) override;
    bool Rechteck(Konturen::Punkt von, Konturen::Punkt bis, const PixelRechteck& bereich) override;
    void Reihe(int32_t x, int32_t y, std::span<const float> deckung) override;

private:
    /// The picture, or one of its copies, and the way to its pixels from those of the frame.
    struct Quelle {
        Quelle(const Bildstufe& stufe, const Media::Matrix& zumEinheitsquadrat);
        Bildlauf Lauf(int32_t y) const;

        const Bildstufe* Stufe;
        Media::Matrix Weg; // leads to places counted from the centre of the first pixel
    };

    Bildauftrag(const Ebene& ziel, const Quelle& quelle) : ziel_(ziel), quelle_(quelle) {}
    PixelRechteck Deckungsgleich() const;
    const uint32_t* Unveraendert(const PixelRechteck& r) const;
    void LegeAufrecht(const PixelRechteck& r, float deckung);
    void Lege(int32_t x, int32_t y, int32_t anzahl, float gleich, const float* einzeln);

    const Pixelreihen& reihen_ = Pixelreihen::Beste();
    Ebene ziel_;
    Quelle quelle_;
    std::optional<Quelle> kleinere_;
    float anteilDerKleineren_ = 0;
    bool bilinear_ = false, aufrecht_ = false;
    PixelRechteck gleich_; // where the pixels of the picture are just those of the frame
};

} // namespace Tervan::UI::Raster
