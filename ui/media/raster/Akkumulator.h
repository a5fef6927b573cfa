#pragma once

#include "ui/media/PathGeometry.h"
#include "ui/media/raster/Konturen.h"
#include "ui/media/raster/Pixelreihen.h"

namespace Tervan::UI::Raster {

/// Takes in how much of each pixel a shape covers, from 0 to 1. What is not
/// mentioned is not covered; nothing is mentioned twice.
class Deckungsziel {
public:
    /// The same for all pixels of a block, above 0.
    virtual void Block(const PixelRechteck& r, float deckung) = 0;
    /// One row, from (x, y) to the right.
    virtual void Reihe(int32_t x, int32_t y, std::span<const float> deckung) = 0;

protected:
    ~Deckungsziel() = default;
};

/// Finds the exact area of each pixel that lies inside polygons.
///
/// Every edge leaves in the cells of its rows how much of the pixel lies to its
/// right, as a difference to the pixel before; the sum over a row then is the
/// winding number, in parts of a pixel. All this happens in whole numbers, and what
/// an edge leaves in a pixel depends on the two alone: so no pixel changes with the
/// part of the shape that is asked for. Rows that are like the one above them, between
/// upright edges, cost nothing.
class Akkumulator {
public:
    void Fuelle(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                Deckungsziel& ziel);

private:
    /// From its upper end down. Heights count in 1/65536 of a pixel.
    struct Kante {
        int64_t Oben, Unten;
        double X, Steigung; // at the upper end; for each unit of height
        int32_t Vorzeichen; // +1 for edges that run down
        int32_t Naechste;   // in the list of its band

        double Bei(int64_t y) const { return X + static_cast<double>(y - Oben) * Steigung; }
    };

    static void FuelleRechteck(Konturen::Punkt von, Konturen::Punkt bis, const PixelRechteck& bereich,
                               Deckungsziel& ziel);
    void Beginne(const PixelRechteck& bereich);
    void SammleKanten(const Konturen& konturen);
    void FuegeKante(Konturen::Punkt von, Konturen::Punkt bis);

    void LegeBand(int32_t band);
    void MerkeZeilen(const Kante& kante);
    void LegeKante(const Kante& kante);
    void LegeStueck(int32_t zeile, double von, double bis, int32_t hoehe, int32_t vorzeichen);
    uint32_t* Zellen(int32_t zeile, int32_t von, int32_t bis);

    void Ernte(Media::FillRule regel, Deckungsziel& ziel);
    void ErnteZeile(int32_t zeile, int32_t hoehe, Media::FillRule regel, Deckungsziel& ziel);
    void Liefere(int32_t von, int32_t bis, int32_t y, int32_t hoehe, Deckungsziel& ziel) const;

    const Pixelreihen& reihen_ = Pixelreihen::Beste();
    PixelRechteck bereich_, band_;
    bool schmal_ = false, fertig_ = true;
    int32_t bandhoehe_ = 0, schritt_ = 0, worte_ = 0;
    std::vector<uint32_t> zellen_; // of one band; all 0 between uses. Sums may wrap around
    std::vector<uint64_t> marken_; // which groups of cells of a row are not 0
    std::vector<uint8_t> neu_;     // which rows of the band differ from the one above
    std::vector<Kante> kanten_;
    std::vector<int32_t> erste_; // for each band the first of the edges that enter it
    std::vector<float> deckung_; // of one row
};

} // namespace Tervan::UI::Raster
