#pragma once

#include "ui/media/DrawingList.h"
#include "ui/media/raster/PixelRechteck.h"

namespace Tervan::UI::Raster {

/// What each command of a recording can touch, found before anything is drawn. So
/// whoever draws a part of the frame passes over all else, whole groups at a time, and
/// over what an opaque rectangle covers later.
class Ablauf {
public:
    struct Abschnitt {
        PixelRechteck Bereich; // of a push: of all up to its pop
        int32_t Danach;        // the next command for those who pass over this one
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
        bool Unveraendert;    // nothing that is drawn here is cut or changed on its way to the frame
    };

    void Beginne(const Media::DrawingCommand& push, int32_t nummer);
    PixelRechteck BereichVon(const Media::DrawingCommand& befehl) const;
    PixelRechteck Sichtbar(const Media::Rect& flaeche, double rand) const;
    bool BedecktAlles(const Media::PathGeometry& form) const;
    void VergissBis(int32_t nummer);

    std::vector<Abschnitt> abschnitte_;
    std::vector<Stufe> stapel_;
    PixelRechteck bereich_;
    int32_t verdeckt_ = 0; // up to here, nothing that was drawn is seen
};

} // namespace Tervan::UI::Raster
