/*
 * Gives the colours that a brush has along a run of pixels. Erzeuge inverts the matrix once and
 * reduces the brush to one of the forms in art_, so that Lies can go from pixel centres back to
 * the brush. A plain colour is copied and a mesh asked pixel by pixel; the other forms turn pixels
 * into positions, the gradient's Verlaufstabelle turns these into colours, and Beende removes what
 * lies outside the gradient.
 */
#include "ui/media/raster/Abtaster.h"

namespace Tervan::UI::Raster {

using Media::Color;
using Media::Matrix;
using Media::Point;

namespace {

bool IstEndlich(const Matrix& m) {
    // One sum tests all six: an infinity or NaN stays in it, and opposite infinities make NaN.
    return std::isfinite(m.M11 + m.M12 + m.M21 + m.M22 + m.OffsetX + m.OffsetY);
}

} // namespace

// Making --------------------------------------------------------------------------

std::optional<Abtaster> Abtaster::Erzeuge(const Media::Brush* pinsel, const Matrix& matrix) {
    if (auto* farbe = Als<Media::SolidColorBrush>(pinsel))
        return Abtaster(farbe->Color());
    auto umkehrung = matrix.TryInvert();
    if (umkehrung && !IstEndlich(*umkehrung))
        return Abtaster(Color());
    if (auto* gitter = Als<Media::MeshGradientBrush>(pinsel))
        return Abtaster(umkehrung ? Art(Gitter{&gitter->Abgeleitet<Gitterindex>(), *umkehrung}) : Color());
    auto* verlauf = Als<Media::GradientBrush>(pinsel);
    if (!verlauf)
        return {};
    // Without an inverse no pixel has a position, so the last colour stands for the whole
    // gradient.
    if (!umkehrung)
        return Abtaster(verlauf->Stops().back().Color);
    if (auto* linear = Als<Media::LinearGradientBrush>(pinsel))
        return Abtaster(Von(*linear, *umkehrung), verlauf);
    if (auto* radial = Als<Media::RadialGradientBrush>(pinsel))
        return Abtaster(Von(*radial, *umkehrung), verlauf);
    return {};
}

Abtaster::Art Abtaster::Von(const Media::LinearGradientBrush& pinsel, const Matrix& umkehrung) {
    Point start = pinsel.StartPoint(), weg = pinsel.EndPoint() - start;
    double quadrat = weg.X * weg.X + weg.Y * weg.Y;
    // Start and end in one place would mean dividing by 0; written this way, NaN lands here too.
    if (!(quadrat > 0))
        return pinsel.Stops().back().Color;
    // The projection onto the way from start to end, with the way back from the pixels already in it.
    const Matrix& m = umkehrung;
    // From (0, 0) to (100, 0) at double size, JeX is 100 * 0.5 / 10000 = 0.005, so pixel 200 lies
    // at position 1.
    return Linear{(weg.X * m.M11 + weg.Y * m.M12) / quadrat, (weg.X * m.M21 + weg.Y * m.M22) / quadrat,
                  ((m.OffsetX - start.X) * weg.X + (m.OffsetY - start.Y) * weg.Y) / quadrat};
}

Abtaster::Art Abtaster::Von(const Media::RadialGradientBrush& pinsel, const Matrix& umkehrung) {
    double rx = pinsel.RadiusX(), ry = pinsel.RadiusY();
    if (!(rx > 0 && ry > 0))
        return pinsel.Stops().back().Color;
    Point mitte = pinsel.Center(), ursprung = pinsel.GradientOrigin();
    // First back to the brush, then the centre to 0 and the radii to 1: with centre 50 and radius
    // 20, 70 becomes 3.5 - 2.5 = 1.
    Matrix einheitskreis = umkehrung * Matrix{1 / rx, 0, 0, 1 / ry, -mitte.X / rx, -mitte.Y / ry};
    if (ursprung == mitte && pinsel.Anfangsradius() == 0)
        return Radial{einheitskreis};
    return Kegel{einheitskreis,
                 {(ursprung.X - mitte.X) / rx, (ursprung.Y - mitte.Y) / ry},
                 pinsel.Anfangsradius(),
                 pinsel.ErweiterungAnfang(),
                 pinsel.ErweiterungEnde()};
}

// Reading -------------------------------------------------------------------------

void Abtaster::Lies(int32_t x, int32_t y, int32_t anzahl, Color* farben) const {
    std::visit(
        [&]<typename T>(const T& art) {
            if constexpr (std::is_same_v<T, Color>) {
                std::fill_n(farben, anzahl, art);
            } else if constexpr (std::is_same_v<T, Gitter>) {
                for (int32_t i = 0; i < anzahl; i++)
                    farben[i] =
                        art.Index->Farbe(art.Umkehrung.Transform({x + i + 0.5, y + 0.5})).value_or(Color());
            } else {
                // Has room for HoechsteAnzahl positions, so callers must split longer runs.
                double positionen[HoechsteAnzahl];
                for (int32_t i = 0; i < anzahl; i++)
                    positionen[i] = art.Position(x + i + 0.5, y + 0.5);
                verlauf_->Abgeleitet<Verlaufstabelle>().Lies({positionen, size_t(anzahl)}, farben);
                // A cone can leave pixels without a position even when both ends extend, so it is
                // checked in any case.
                if (std::is_same_v<T, Kegel> || !verlauf_->ErweiterungAnfang() ||
                    !verlauf_->ErweiterungEnde())
                    Beende({positionen, size_t(anzahl)}, farben);
            }
        },
        art_);
}

/// Takes the colour away where the gradient has ended and where there is no position.
void Abtaster::Beende(std::span<const double> positionen, Color* farben) const {
    bool vorStart = verlauf_->ErweiterungAnfang(), nachEnde = verlauf_->ErweiterungEnde();
    for (size_t i = 0; i < positionen.size(); i++) {
        double t = positionen[i];
        if (t != t || (t < 0 && !vorStart) || (t > 1 && !nachEnde))
            farben[i] = {};
    }
}

double Abtaster::Radial::Position(double x, double y) const {
    Point p = Umkehrung.Transform({x, y});
    return std::sqrt(p.X * p.X + p.Y * p.Y);
}

double Abtaster::Kegel::Position(double x, double y) const {
    // The circle at position t has its centre at (1 - t) times the focal point and the radius r + k·t. Those
    // through the pixel solve a·t² + 2·b·t + c = 0, measured from the focal point; the outermost that exists
    // counts.
    constexpr double keine = std::numeric_limits<double>::quiet_NaN();
    double r = Anfangsradius, k = 1 - r;
    Point q = Umkehrung.Transform({x, y}) - Brennpunkt;
    double a = Brennpunkt.X * Brennpunkt.X + Brennpunkt.Y * Brennpunkt.Y - k * k;
    double b = Brennpunkt.X * q.X + Brennpunkt.Y * q.Y - r * k;
    double c = q.X * q.X + q.Y * q.Y - r * r;
    // When the two circles touch, the square term vanishes and dividing by a would fail.
    if (std::abs(a) < 1e-12) {
        double t = -c / (2 * b);
        return b != 0 && Gilt(t) ? t : keine;
    }
    double wurzel = std::sqrt(b * b - a * c); // NaN, and so valid nowhere, when no circle meets the pixel
    // With r = 0.5, the focal point in the centre and a pixel 0.75 away, a = b = -0.25 and c =
    // 0.3125, so t1 = 0.5 and t2 = -2.5. The sign of a decides which is larger, hence max and min
    // below.
    double t1 = (-b - wurzel) / a, t2 = (wurzel - b) / a;
    if (Gilt(std::max(t1, t2)))
        return std::max(t1, t2);
    return Gilt(std::min(t1, t2)) ? std::min(t1, t2) : keine;
}

bool Abtaster::Kegel::Gilt(double position) const {
    // Squaring also lets in circles of negative radius: with r = 0.5, position -2.5 has 0.5 - 1.25
    // = -0.75.
    return Anfangsradius + (1 - Anfangsradius) * position >= 0 && (position >= 0 || VorStart) &&
           (position <= 1 || NachEnde);
}

} // namespace Tervan::UI::Raster
