#pragma once

#include "ui/media/DrawingList.h"
#include "ui/media/raster/PixelRechteck.h"

namespace Tervan::UI::Raster {

/// What each command of a recording can touch, found before anything is drawn. So
/// whoever draws a part of the frame passes over all else, whole groups at a time, and
/// over what an opaque rectangle covers later: windows are backgrounds upon backgrounds.
class Ablauf {
public:
    struct Abschnitt {
        PixelRechteck Bereich;    // of a push: of all up to its pop
        int32_t Danach;           // the next command for those who pass over this one
        PixelRechteck Decke = {}; // here nothing is seen of it later
    };

    /// `matrix` leads to pixels.
    void Plane(std::span<const Media::DrawingCommand> befehle, const Media::Matrix& matrix,
               const PixelRechteck& bereich);
    const Abschnitt& operator[](size_t befehl) const { return abschnitte_[befehl]; }

private:
    /// What holds between a push and its pop.
    struct Stufe {
        int32_t Push;
        Media::Matrix Matrix;
        PixelRechteck Grenze;
        PixelRechteck Inhalt; // what was touched so far
        PixelRechteck Offen;  // what is drawn here gets to the frame as it is
    };
    struct Decke {
        int32_t Befehl;
        PixelRechteck Bereich;
    };

    void Beginne(const Media::DrawingCommand& push, int32_t nummer);
    PixelRechteck BereichVon(const Media::DrawingCommand& befehl) const;
    PixelRechteck Sichtbar(const Media::Rect& flaeche, double rand) const;
    PixelRechteck GanzePixel(const Media::PathGeometry& form) const;
    void MerkeDecke(const Decke& decke);
    void DeckeZu();

    std::vector<Abschnitt> abschnitte_;
    std::vector<Stufe> stapel_;
    std::vector<Decke> decken_; // each smaller than the one before it
    int64_t kleinste_ = 0;
};

} // namespace Tervan::UI::Raster
