/*
 * Flattens geometries into contours measured in pixels. Flache walks the verbs alongside a pointer
 * to their points, and Gehe transforms those points before anything else, so that the curve
 * tolerance holds in pixels. Lines go straight to Fuege, curves are first cut into chords. ort_
 * hands the end of one verb to the next as its start, while start_ and offen_ describe the figure
 * until Beende keeps or drops it.
 */
#include "ui/media/raster/Abflacher.h"

#include "global/grafik/Vektoren.h"

namespace Tervan::UI::Raster {

using Media::Matrix;
using Media::PathGeometry;
using Media::PathVerb;
using Media::Point;

namespace {

constexpr double Toleranz = 0.1;     // pixels between a curve and its chords
constexpr double WeitesterOrt = 1e7; // pixels; beyond, single precision says nothing about pixels anyway

/// Number of pieces for a curve that one piece would miss by `x` tolerances.
int32_t Teile(double x) {
    // The miss shrinks with the square of the number of pieces, hence the root: 8 tolerances give
    // 2.83, so 3 pieces.
    if (!std::isfinite(x))
        return 1000;
    return GanzInt(Begrenze(std::ceil(std::sqrt(x)), 1.0, 1000.0));
}

} // namespace

inline void Abflacher::Fuege(Point punkt) {
    keineZahl_ |= punkt.X != punkt.X || punkt.Y != punkt.Y;
    ziel_.Fuege({static_cast<float>(Begrenze(punkt.X, -WeitesterOrt, WeitesterOrt)),
                 static_cast<float>(Begrenze(punkt.Y, -WeitesterOrt, WeitesterOrt))});
}

void Abflacher::Beende(bool geschlossen) {
    if (!std::exchange(offen_, false))
        return;
    // A single point makes no edge, so it is taken back.
    if (ziel_.Anzahl() > start_ + 1)
        ziel_.BeendeKontur(start_, geschlossen);
    else
        ziel_.KuerzeAuf(start_);
}

inline void Abflacher::Gehe(PathVerb verb, const Point* punkte) {
    if (verb == PathVerb::MoveTo) {
        Beende(false);
        start_ = ziel_.Anzahl();
        offen_ = true;
    }
    if (!offen_)
        return; // lines after Close belong to no figure
    switch (verb) {
    case PathVerb::MoveTo:
    case PathVerb::LineTo:
        // ort_ stays in double and unlimited; Fuege limits only what it stores.
        ort_ = matrix_.Transform(punkte[0]);
        return Fuege(ort_);
    case PathVerb::QuadraticTo:
        return Quadratisch(ort_, matrix_.Transform(punkte[0]), matrix_.Transform(punkte[1]));
    case PathVerb::CubicTo:
        return Kubisch(ort_, matrix_.Transform(punkte[0]), matrix_.Transform(punkte[1]),
                       matrix_.Transform(punkte[2]));
    case PathVerb::Close:
        return Beende(true);
    }
}

bool Abflacher::Flache(const PathGeometry& geometrie, const Matrix& matrix, Konturen& ziel) {
    ziel.Leere();
    Abflacher abflacher(matrix, ziel);
    const Point* punkte = geometrie.Punkte().data();
    for (PathVerb verb : geometrie.Verben()) {
        abflacher.Gehe(verb, punkte);
        // Moves on for ignored verbs too, or later ones would read the wrong points.
        punkte += PunkteJeVerb(verb);
        if (ziel.Anzahl() > Konturen::HoechstePunktzahl)
            break;
    }
    abflacher.Beende(false);
    if (abflacher.keineZahl_ || ziel.Anzahl() > Konturen::HoechstePunktzahl)
        ziel.Leere();
    return ziel.Anzahl() > 0;
}

void Abflacher::Quadratisch(Point p0, Point p1, Point p2) {
    // One chord misses the curve by a quarter of this second difference: 3.2 / 0.4 = 8, so 3
    // pieces.
    int32_t n = Teile(Laenge(p0 - 2 * p1 + p2) / (4 * Toleranz));
    for (int32_t i = 1; i <= n; i++) {
        double t = static_cast<double>(i) / n, u = 1 - t;
        Fuege(u * u * p0 + 2 * u * t * p1 + t * t * p2);
    }
    ort_ = p2;
}

void Abflacher::Kubisch(Point p0, Point p1, Point p2, Point p3) {
    double abstand = std::max(Laenge(p0 - 2 * p1 + p2), Laenge(p1 - 2 * p2 + p3));
    // The second derivative is at most 6 * abstand, and a chord misses by at most an eighth of it:
    // 0.75. A distance of 1 gives 7.5, so 3 pieces.
    int32_t n = Teile(abstand * 0.75 / Toleranz);
    for (int32_t i = 1; i <= n; i++) {
        double t = static_cast<double>(i) / n, u = 1 - t;
        Fuege(u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3);
    }
    ort_ = p3;
}

} // namespace Tervan::UI::Raster
