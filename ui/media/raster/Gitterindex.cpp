/*
 * Answers which colour a mesh of triangles has at a point. The constructor lays a square grid over
 * the finite corners and enters each usable triangle in the cells its bounding box touches. Farbe
 * then tests only the triangles of one cell and mixes the corner colours by the point's weights.
 * Zelle serves both sides, so that entering and looking up agree on the cell.
 */
#include "ui/media/raster/Gitterindex.h"

namespace Tervan::UI::Raster {

using Media::Color;
using Media::MeshTriangle;
using Media::Point;

namespace {

constexpr double KleinsteDeterminante = 1e-12;

struct Gewichte {
    double A, B, C;
};
// Each weight is 1 at its own corner and 0 on the opposite edge. With corners (0,0), (4,0) and
// (0,4) the determinant is 16, and the point (1,1) gets 0.5, 0.25 and 0.25. Turning the triangle's
// direction flips both signs, so the weights stay the same.
Gewichte GewichteVon(const MeshTriangle& t, double determinante, Point p) {
    double a = ((t.B.Y - t.C.Y) * (p.X - t.C.X) + (t.C.X - t.B.X) * (p.Y - t.C.Y)) / determinante;
    double b = ((t.A.X - t.C.X) * (p.Y - t.C.Y) + (t.C.Y - t.A.Y) * (p.X - t.C.X)) / determinante;
    return {a, b, 1 - a - b};
}

Color Mische(const MeshTriangle& t, const Gewichte& g) {
    auto kanal = [&](uint8_t Color::*k) {
        return Ganz<uint8_t>(RundeGerade(g.A * t.ColorA.*k + g.B * t.ColorB.*k + g.C * t.ColorC.*k));
    };
    return {kanal(&Color::A), kanal(&Color::R), kanal(&Color::G), kanal(&Color::B)};
}

} // namespace

Gitterindex::Gitterindex(const Media::MeshGradientBrush& pinsel) {
    for (const MeshTriangle& t : pinsel.Triangles())
        dreiecke_.push_back({t, (t.B.Y - t.C.Y) * (t.A.X - t.C.X) + (t.C.X - t.B.X) * (t.A.Y - t.C.Y)});
    if (!LegeGitter())
        return;
    for (size_t i = 0; i < dreiecke_.size(); i++)
        if (std::abs(dreiecke_[i].Determinante) >= KleinsteDeterminante)
            Trage(static_cast<int32_t>(i));
}

bool Gitterindex::LegeGitter() {
    Point min{Unendlich, Unendlich}, max{-Unendlich, -Unendlich};
    for (const Dreieck& dreieck : dreiecke_)
        for (Point p : {dreieck.Ecken.A, dreieck.Ecken.B, dreieck.Ecken.C})
            if (p.IstEndlich()) {
                min = {std::min(min.X, p.X), std::min(min.Y, p.Y)};
                max = {std::max(max.X, p.X), std::max(max.Y, p.Y)};
            }
    // No corner was finite. The cells stay empty, which Farbe takes as having no colour anywhere.
    if (min.X > max.X)
        return false;
    ursprung_ = min;
    // About as many cells as triangles: 100 of them give 10 by 10. Beyond 4096 the grid grows no
    // finer.
    seite_ = GanzInt(Begrenze(std::sqrt(static_cast<double>(dreiecke_.size())), 1.0, 64.0));
    // A mesh without width or height still needs cells of some size to divide by.
    zellbreite_ = std::max(1e-9, (max.X - min.X) / seite_);
    zellhoehe_ = std::max(1e-9, (max.Y - min.Y) / seite_);
    zellen_.resize(size_t(seite_) * seite_);
    return true;
}

void Gitterindex::Trage(int32_t nummer) {
    const MeshTriangle& t = dreiecke_[nummer].Ecken;
    auto [links, rechts] = std::minmax({t.A.X, t.B.X, t.C.X});
    auto [oben, unten] = std::minmax({t.A.Y, t.B.Y, t.C.Y});
    int32_t letzteSpalte = Zelle(rechts - ursprung_.X, zellbreite_);
    int32_t letzteZeile = Zelle(unten - ursprung_.Y, zellhoehe_);
    for (int32_t zeile = Zelle(oben - ursprung_.Y, zellhoehe_); zeile <= letzteZeile; zeile++)
        for (int32_t spalte = Zelle(links - ursprung_.X, zellbreite_); spalte <= letzteSpalte; spalte++)
            zellen_[zeile * seite_ + spalte].push_back(nummer);
}

int32_t Gitterindex::Zelle(double abstand, double zellgroesse) const {
    double zelle = abstand / zellgroesse;
    // The far edge would fall into a cell past the last one, so it is drawn back into that.
    return std::isfinite(zelle) ? GanzInt(Begrenze(zelle, 0.0, seite_ - 1.0)) : 0;
}

std::optional<Color> Gitterindex::Farbe(Point punkt) const {
    if (zellen_.empty() || !punkt.IstEndlich())
        return {};
    constexpr double rand = 1e-9, ecke = -1e-6; // points on an edge belong to the mesh
    double x = punkt.X - ursprung_.X, y = punkt.Y - ursprung_.Y;
    auto ausserhalb = [&](double zelle) { return zelle < -rand || zelle > seite_ + rand; };
    if (ausserhalb(x / zellbreite_) || ausserhalb(y / zellhoehe_))
        return {};

    const auto& nummern = zellen_[Zelle(y, zellhoehe_) * seite_ + Zelle(x, zellbreite_)];
    // Numbers were entered in rising order, so going backwards finds the later triangle first.
    for (size_t i = nummern.size(); i-- > 0;) {
        const Dreieck& dreieck = dreiecke_[nummern[i]];
        Gewichte g = GewichteVon(dreieck.Ecken, dreieck.Determinante, punkt);
        if (!(g.A < ecke || g.B < ecke || g.C < ecke))
            return Mische(dreieck.Ecken, g);
    }
    return {};
}

} // namespace Tervan::UI::Raster
