#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Layout {

enum class Orientation : uint8_t { Horizontal, Vertical };
TERVAN_AUFZAEHLUNG(Orientation, Horizontal, Vertical)

inline constexpr double GroessteLaenge = std::numeric_limits<double>::max();

/// A sum of lengths that outgrows every number ends at the largest one.
inline double Endliche(double summe) { return std::isfinite(summe) ? summe : GroessteLaenge; }

/// A length or a position, along a line of elements and across it.
struct Laengen {
    double Entlang = 0, Quer = 0;
};

/// The direction of a line of elements. Lets one piece of code lay out rows and columns.
class Richtung {
public:
    explicit Richtung(bool waagrecht) : waagrecht_(waagrecht) {}
    explicit Richtung(Orientation orientation) : Richtung(orientation == Orientation::Horizontal) {}

    Laengen Teile(Size groesse) const {
        return waagrecht_ ? Laengen{groesse.Width, groesse.Height} : Laengen{groesse.Height, groesse.Width};
    }
    Size Groesse(Laengen l) const { return waagrecht_ ? Size{l.Entlang, l.Quer} : Size{l.Quer, l.Entlang}; }
    Rect Flaeche(Laengen stelle, Laengen groesse) const {
        const Size s = Groesse(stelle), g = Groesse(groesse);
        return {s.Width, s.Height, g.Width, g.Height};
    }

private:
    bool waagrecht_;
};

} // namespace Tervan::UI::Layout
