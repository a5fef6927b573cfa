#pragma once

#include "global/grafik/Rect.h"

#include <array>

namespace Tervan::Global::Grafik {

/// Part of an ellipse between two different points, as path data describe it.
struct Ellipsenbogen {
    Point Von, Bis;
    Size Radien;    ///< enlarged together where no ellipse would reach both points
    double Drehung; ///< of the axes, in degrees
    bool Gross;     ///< the longer way round
    bool Vorwaerts; ///< towards growing angles

    struct Kurve {
        Point C1, C2, Bis;
    };
    struct Kurvenzug {
        std::array<Kurve, 4> Kurven;
        int Anzahl = 0;
        const Kurve* begin() const { return Kurven.data(); }
        const Kurve* end() const { return begin() + Anzahl; }
    };
    /// Bézier curves of at most a quarter each. Without a radius there are none: a line takes their place.
    Kurvenzug AlsKurven() const;
};

} // namespace Tervan::Global::Grafik
