#pragma once

#include "ui/media/PathGeometry.h"
#include "ui/media/raster/Konturen.h"
#include "ui/media/raster/Pixelreihen.h"

namespace Tervan::UI::Raster {

/// Takes in how much of each pixel a shape covers, from 0 to 1. What is not
/// mentioned is not covered; nothing is mentioned twice.
class Deckungsziel {
public:
    Deckungsziel() = default;
    /// For what ends in pixels: (0, 0) would lie there, with such a step from row to row.
    Deckungsziel(const uint32_t* ursprung, ptrdiff_t schritt) : ursprung_(ursprung), schritt_(schritt) {}

    /// The pixel is due soon: it comes from memory meanwhile.
    void HoleVoraus(int32_t x, int32_t y) const {
        if (ursprung_)
            __builtin_prefetch(ursprung_ + y * schritt_ + x, 1);
    }
    /// A whole upright rectangle, as far as it lies in the area. False if the target wants it in pieces.
    virtual bool Rechteck(Konturen::Punkt /*von*/, Konturen::Punkt /*bis*/,
                          const PixelRechteck& /*bereich*/) {
        return false;
    }
    /// The same for all pixels of a block, above 0. The block comes by value: what is written in parts and
    /// read as a whole has to wait until all that was drawn before has reached the cache.
    virtual void Block(PixelRechteck r, float deckung) = 0;
    /// One row, from (x, y) to the right.
    virtual void Reihe(int32_t x, int32_t y, std::span<const float> deckung) = 0;

protected:
    ~Deckungsziel() = default;

private:
    const uint32_t* ursprung_ = nullptr;
    ptrdiff_t schritt_ = 0;
};

/// Finds the exact area of each pixel that lies inside polygons.
///
/// Every edge leaves in the cells of its rows how much of the pixel lies to its
/// right, as a difference to the pixel before; the sum over a row then is the
/// winding number, in parts of a pixel. All this happens in whole numbers, and what
/// an edge leaves in a pixel depends on the two alone: so no pixel changes with the
/// part of the shape that is asked for. Rows that are like the one above them, between
/// upright edges, cost nothing. Between two edges alone, as in rotated rectangles, there
/// is nothing to add up.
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

        static Kante Von(Konturen::Punkt von, Konturen::Punkt bis);
        double Bei(int64_t y) const { return X + static_cast<double>(y - Oben) * Steigung; }
    };
    /// A piece of an edge within one row.
    struct Stueck {
        double Links, Rechts, Mitte = (Links + Rechts) / 2, Faktor = 0.5 / (Rechts - Links);

        static Stueck Von(double von, double bis) { return {std::min(von, bis), std::max(von, bis)}; }
        /// The area between it and the left side of pixel x, for each unit of height.
        double FlaecheBis(int32_t x) const {
            return x <= Links ? 0 : x < Rechts ? (x - Links) * (x - Links) * Faktor : x - Mitte;
        }
        /// How much of the pixel lies to its right.
        double Anteil(int32_t x) const { return FlaecheBis(x + 1) - FlaecheBis(x); }
    };

    static void FuelleRechteck(Konturen::Punkt von, Konturen::Punkt bis, const PixelRechteck& bereich,
                               Deckungsziel& ziel);
    static void FuelleRahmen(const Konturen::Ecken& aussen, const Konturen::Ecken& innen,
                             const PixelRechteck& bereich, Deckungsziel& ziel);
    bool FuelleEckiges(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                       Deckungsziel& ziel);
    void FuelleZwischen(const Kante& links, const Kante& rechts, const PixelRechteck& r, Deckungsziel& ziel);
    void FuelleZeilen(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                      Deckungsziel& ziel);
    void Beginne(const PixelRechteck& bereich);
    void SammleKanten(const Konturen& konturen);
    void FuegeKante(Konturen::Punkt von, Konturen::Punkt bis);

    void LegeBand(int32_t band, const Deckungsziel& ziel);
    void MerkeZeilen(const Kante& kante);
    void LegeKante(const Kante& kante, const Deckungsziel& ziel);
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
