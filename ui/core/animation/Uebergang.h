#pragma once

#include "basis/objekte/Wert.h"
#include "basis/zahlen/TimeSpan.h"

namespace Tervan::UI {
struct Thickness;
}
namespace Tervan::UI::Media {
class Brush;
struct Color;
} // namespace Tervan::UI::Media

namespace Tervan::UI::Animation {

/// Bends time: takes the progress from 0 to 1 and gives how far the value is.
using Beschleunigung = double (*)(double);

struct Beschleunigungen {
    static double Linear(double t) { return t; }
    static double Abbremsend(double t) { return 1 - (1 - t) * (1 - t) * (1 - t); }
};

/// What lies between two values. Colours mix as light does: what is transparent adds no colour. Brushes that
/// are more than one colour change at half time; none counts as transparent.
struct Interpolationen {
    static double Zahl(const double& von, const double& nach, double t) { return von + (nach - von) * t; }
    static Thickness Dicke(const Thickness& von, const Thickness& nach, double t);
    static Media::Color Farbe(const Media::Color& von, const Media::Color& nach, double t);
    static Ref<Media::Brush> Pinsel(const Ref<Media::Brush>& von, const Ref<Media::Brush>& nach, double t);
};

/// Refuses what no transition can have.
void PruefeUebergang(TimeSpan dauer, bool hatInterpolation);

/// How a property gets from one value to another: in what time, over which values.
template <typename T>
class Uebergang {
public:
    using Interpolation = T (*)(const T& von, const T& nach, double t);

    Uebergang(TimeSpan dauer, Interpolation interpolation,
              Animation::Beschleunigung beschleunigung = Beschleunigungen::Linear)
        : Dauer(dauer), Mische(interpolation), Beschleunigung(beschleunigung) {
        PruefeUebergang(dauer, interpolation != nullptr);
    }

    const TimeSpan Dauer; // up to a minute
    const Interpolation Mische;
    const Animation::Beschleunigung Beschleunigung;
};

} // namespace Tervan::UI::Animation
