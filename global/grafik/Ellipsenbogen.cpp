/*
 * Turns an elliptical arc given by its end points into one to four cubic Bézier curves. It finds
 * the center from the ends and radii, then the start angle and the sweep, and cuts the sweep into
 * equal parts.
 */
#include "global/grafik/Ellipsenbogen.h"

#include <numbers>

namespace Tervan::Global::Grafik {

Ellipsenbogen::Kurvenzug Ellipsenbogen::AlsKurven() const {
    constexpr double Viertel = std::numbers::pi / 2;
    const double drehung = Drehung * std::numbers::pi / 180, c = std::cos(drehung), s = std::sin(drehung);
    auto gedreht = [&](Point p) { return Point{c * p.X - s * p.Y, s * p.X + c * p.Y}; };

    // The center, first in the frame of the axes and seen from the middle between the ends.
    const Point halb = 0.5 * (Von - Bis), h = {c * halb.X + s * halb.Y, c * halb.Y - s * halb.X};
    double rx = std::abs(Radien.Width), ry = std::abs(Radien.Height);
    // Above 1 the ends lie too far apart. Two radii of 5 with ends 20 apart give 4, and the root
    // of it doubles both radii to 10.
    const double zuKlein = h.X * h.X / (rx * rx) + h.Y * h.Y / (ry * ry);
    if (zuKlein > 1) {
        rx *= std::sqrt(zuKlein);
        ry *= std::sqrt(zuKlein);
    }
    const double nenner = rx * rx * h.Y * h.Y + ry * ry * h.X * h.X;
    // After enlarging, the numerator is about zero and may round below it, which would make the
    // root NaN.
    double faktor = std::sqrt(Max(0.0, (rx * rx * ry * ry - nenner) / nenner));
    // Two centers fit, one on either side of the line between the ends; the sign picks one.
    if (Gross == Vorwaerts)
        faktor = -faktor;
    const Point m = {faktor * rx * h.Y / ry, -faktor * ry * h.X / rx};
    const Point mitte = gedreht(m) + 0.5 * (Von + Bis);

    const double anfang = std::atan2((h.Y - m.Y) / ry, (h.X - m.X) / rx);
    double weite = std::atan2((-h.Y - m.Y) / ry, (-h.X - m.X) / rx) - anfang;
    if (Vorwaerts && weite < 0)
        weite += 4 * Viertel;
    if (!Vorwaerts && weite > 0)
        weite -= 4 * Viertel;
    // A radius of zero has led to divisions by zero and shows up here as a center that is not
    // finite.
    if (!mitte.IstEndlich() || !std::isfinite(weite))
        return {};

    // Rounding must not make a fifth quarter.
    Kurvenzug zug;
    zug.Anzahl = std::clamp(GanzInt(std::ceil(std::abs(weite) / Viertel - 1e-9)), 1, 4);
    // For a quarter k is about 0.5523. It takes the sign of the sweep, so the control points also
    // suit backward arcs.
    const double schritt = weite / zug.Anzahl, k = 4.0 / 3 * std::tan(schritt / 4);
    auto stelle = [&](double x, double y) { return mitte + gedreht({rx * x, ry * y}); };
    for (int i = 0; i < zug.Anzahl; i++) {
        const double a = anfang + i * schritt, b = a + schritt;
        const double ca = std::cos(a), sa = std::sin(a), cb = std::cos(b), sb = std::sin(b);
        zug.Kurven[static_cast<size_t>(i)] = {stelle(ca - k * sa, sa + k * ca),
                                              stelle(cb + k * sb, sb - k * cb),
                                              i + 1 < zug.Anzahl ? stelle(cb, sb) : Bis};
    }
    return zug;
}

} // namespace Tervan::Global::Grafik
