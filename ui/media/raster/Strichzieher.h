#pragma once

#include "ui/media/Pen.h"
#include "ui/media/raster/Konturen.h"

namespace Tervan::UI::Raster {

/// Turns lines into the outline of what a pen draws along them. All outlines wind the
/// same way: together, under the nonzero rule, they are the stroke.
class Strichzieher {
public:
    /// `breite` is that of the stroke in pixels. A stroke that would take too many points leaves `ziel`
    /// empty.
    void Erzeuge(const Konturen& quelle, const Media::Pen& stift, double breite, Konturen& ziel);

private:
    using Point = Media::Point;
    struct Strecke {
        Point Richtung;
        double Laenge;
    };

    void Stricheln(bool geschlossen, double breite);
    void Polylinie(std::span<const Point> punkte, bool geschlossen);
    bool IstGlatt(const Strecke& hin, const Strecke& weg) const;

    void Anfang(Point punkt, Point richtung);
    void Ende(Point punkt, Point richtung);
    void Ecke(Point punkt, const Strecke& hin, const Strecke& weg);
    void Quere(Point punkt, Point richtung);
    void Verbinde(Point ecke, Point hin, Point weg, std::vector<Point>& seite);
    void Bogen(Point mitte, Point von, Point bis, double drehung, std::vector<Point>& seite);
    void SchliesseBand();
    void SchliesseRing();
    void Polygon(std::span<const Point> punkte);

    Konturen* ziel_ = nullptr;
    const Media::Pen* stift_ = nullptr;
    double halbeBreite_ = 0;
    bool voll_ = false;
    int32_t stuecke_ = 0;
    Point kreisschritt_; // from corner to corner of what is round; (0, 0) until it is needed

    std::vector<Point> punkte_, strich_;
    std::vector<Strecke> strecken_;
    std::vector<Point> rechts_, links_; // the two sides of the line, as far as they are drawn
    std::vector<Point> keil_;
};

} // namespace Tervan::UI::Raster
