/*
 * Builds axial and radial gradients from checked geometry and normalised colour stops. Achse and
 * Kreis test their numbers first, then Mache creates the object with everything both kinds share,
 * and the coordinates are filled in last. The object can be changed only until it is returned as a
 * pointer to const. Since the checks run in a fixed order, input with several faults reports the
 * first one.
 */
#include "global/grafik/Verlauf.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Arithmetik.h"

#include <algorithm>

namespace Tervan::Global::Grafik {

namespace {

// A measure with the parameter name that an exception reports for it.
struct Mass {
    std::u16string_view Name;
    double Wert;
};

void PruefeEndlich(std::initializer_list<Mass> masse) {
    for (auto& [name, wert] : masse)
        if (!IstEndlich(wert))
            throw ArgumentException(
                u"Die Geometrie eines Verlaufs muss endlich sein (weder NaN noch unendlich) "
                u"— sonst stuende „NaN\" im Content-Stream.",
                std::u16string(name));
}

// A radius of 0 is allowed. NaN would pass this comparison, so PruefeEndlich has to run first.
void PruefeRadius(std::u16string_view name, double wert) {
    if (wert < 0)
        throw ArgumentException(u"Ein Kreisradius darf nicht negativ sein.", std::u16string(name));
}

/// Sorted, in range, and with a stop at both ends.
std::vector<ColorStop> NormalisiereStopps(const Farbraum* farbraum, std::vector<ColorStop> stopps) {
    if (!farbraum)
        throw ArgumentNullException(u"colorSpace");
    if (stopps.size() < 2)
        throw ArgumentException(
            Verbinde(u"Ein Verlauf braucht mindestens zwei Farbstopps; angegeben sind ", stopps.size(), u"."),
            u"stops");
    const auto komponenten = static_cast<size_t>(farbraum->Komponenten());
    for (ColorStop& stopp : stopps) {
        if (stopp.Components.size() != komponenten)
            throw ArgumentException(Verbinde(u"Der Farbraum hat ", komponenten,
                                             u" Komponenten, ein Farbstopp hat aber ",
                                             stopp.Components.size(), u"."),
                                    u"stops");
        // Positions are clamped before sorting: 1.5 becomes 1 and then ties with a stop that was
        // at 1 already.
        stopp.Position = Verlauf::Klemme(stopp.Position);
        std::ranges::transform(stopp.Components, stopp.Components.begin(), Verlauf::Klemme);
    }
    // Stable, so that stops at the same position keep the order given. Two stops at 0.5 make a
    // hard edge, and swapping them would swap its colours.
    std::ranges::stable_sort(stopps, {}, &ColorStop::Position);
    // Relies on the sorting above. Stops at 0.2 and 0.8 gain one at 0 with the first colour and
    // one at 1 with the last. The components are copied first, because the insertion moves the
    // elements they come from.
    if (stopps.front().Position > 0)
        stopps.emplace(stopps.begin(), 0.0, std::vector(stopps.front().Components));
    if (stopps.back().Position < 1)
        stopps.emplace_back(1.0, std::vector(stopps.back().Components));
    return stopps;
}

template <typename T>
std::shared_ptr<T> Mache(std::shared_ptr<const Farbraum> farbraum, std::vector<ColorStop> stopps,
                         bool extendStart, bool extendEnd) {
    auto verlauf = std::make_shared<T>();
    // Must precede the next line, which empties `farbraum`; after it, the check would see a null
    // pointer.
    verlauf->Stopps = NormalisiereStopps(farbraum.get(), std::move(stopps));
    verlauf->Farbraum = std::move(farbraum);
    verlauf->ExtendStart = extendStart;
    verlauf->ExtendEnd = extendEnd;
    return verlauf;
}

} // namespace

ColorStop::ColorStop(double position, std::vector<double> components)
    : Position(position), Components(std::move(components)) {
    if (!IstEndlich(position))
        throw ArgumentException(
            u"Die Position eines Farbstopps muss endlich sein (weder NaN noch unendlich).", u"position");
    // Looks at the member, since the parameter of nearly the same name has been moved from.
    if (Components.empty())
        throw ArgumentException(u"Ein Farbstopp braucht mindestens eine Komponente.", u"components");
}

std::shared_ptr<const Verlauf> Verlauf::Achse(double x0, double y0, double x1, double y1,
                                              std::shared_ptr<const Grafik::Farbraum> farbraum,
                                              std::vector<ColorStop> stopps, bool extendStart,
                                              bool extendEnd) {
    // Geometry is checked before colour space and stops, so a NaN coordinate is reported even when
    // the stops are wrong too.
    PruefeEndlich({{u"x0", x0}, {u"y0", y0}, {u"x1", x1}, {u"y1", y1}});
    auto verlauf = Mache<AchsenVerlauf>(std::move(farbraum), std::move(stopps), extendStart, extendEnd);
    verlauf->X0 = x0;
    verlauf->Y0 = y0;
    verlauf->X1 = x1;
    verlauf->Y1 = y1;
    return verlauf;
}

std::shared_ptr<const Verlauf> Verlauf::Kreis(double x0, double y0, double r0, double x1, double y1,
                                              double r1, std::shared_ptr<const Grafik::Farbraum> farbraum,
                                              std::vector<ColorStop> stopps, bool extendStart,
                                              bool extendEnd) {
    PruefeEndlich({{u"x0", x0}, {u"y0", y0}, {u"r0", r0}, {u"x1", x1}, {u"y1", y1}, {u"r1", r1}});
    PruefeRadius(u"r0", r0);
    PruefeRadius(u"r1", r1);
    // The concrete type is needed here to set the circles; callers receive the base and tell the
    // kinds apart by Typname.
    auto verlauf = Mache<KreisVerlauf>(std::move(farbraum), std::move(stopps), extendStart, extendEnd);
    verlauf->X0 = x0;
    verlauf->Y0 = y0;
    verlauf->R0 = r0;
    verlauf->X1 = x1;
    verlauf->Y1 = y1;
    verlauf->R1 = r1;
    return verlauf;
}

// Written as "greater than 0" because that is false for NaN, which then becomes 0 like a negative
// value. Infinity becomes 1.
double Verlauf::Klemme(double value) { return value > 0 ? std::min(value, 1.0) : 0; }

} // namespace Tervan::Global::Grafik
