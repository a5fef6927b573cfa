#pragma once

#include "ui/media/Matrix.h"
#include "ui/media/raster/Bildstufen.h"
#include "ui/media/raster/Pixelreihen.h"

namespace Tervan::UI::Raster {

/// Some columns of the frame in an upright picture. Each of its rows is stretched to them only once, however
/// many rows of the frame lie between it and the next.
class Bildstreifen {
public:
    static constexpr int32_t Breite = Bildspalten::Laenge;

    /// Whether the way from the frame to the picture suits: nothing turned, no more than two pixels a step.
    static bool Kann(const Media::Matrix& weg) {
        return weg.M12 == 0 && weg.M21 == 0 && std::abs(weg.M11) <= 2;
    }
    /// The way leads to places counted from the centre of the picture's first pixel.
    Bildstreifen(const Bildstufe& stufe, const Media::Matrix& weg, int32_t x, int32_t anzahl);

    /// The first and the last column are covered only in part.
    void Beschneide(double erste, double letzte);

    /// The rows that row y of the frame lies between. They last until the next call.
    Zeilenpaar Bei(int32_t y);

private:
    const Bildzeile* Zeile(int32_t nummer);

    const Pixelreihen& reihen_ = Pixelreihen::Beste();
    const Bildstufe& stufe_;
    const Media::Matrix& weg_;
    int32_t anzahl_;
    Bildspalten spalten_;
    Bildzeile zeilen_[2];
    int32_t nummern_[2]{-1, -1};
};

} // namespace Tervan::UI::Raster
