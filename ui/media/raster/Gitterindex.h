#pragma once

#include "ui/media/Brush.h"

namespace Tervan::UI::Raster {

/// Finds the triangle of a mesh that a point lies in, by a grid laid over all of
/// them. Ask the brush for it: `pinsel.Abgeleitet<Gitterindex>()`.
class Gitterindex {
public:
    explicit Gitterindex(const Media::MeshGradientBrush& pinsel);

    /// Where triangles overlap, the later one counts; outside of all there is no colour.
    std::optional<Media::Color> Farbe(Media::Point punkt) const;

private:
    struct Dreieck {
        Media::MeshTriangle Ecken;
        double Determinante;
    };

    bool LegeGitter();
    void Trage(int32_t nummer);
    int32_t Zelle(double abstand, double zellgroesse) const;

    std::vector<Dreieck> dreiecke_;
    Media::Point ursprung_;
    double zellbreite_ = 0, zellhoehe_ = 0;
    int32_t seite_ = 0;                        // columns and rows
    std::vector<std::vector<int32_t>> zellen_; // numbers of triangles, in their order
};

} // namespace Tervan::UI::Raster
