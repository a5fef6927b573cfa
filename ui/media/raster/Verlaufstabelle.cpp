#include "ui/media/raster/Verlaufstabelle.h"

namespace Tervan::UI::Raster {

using Media::Color;
using Media::GradientStop;

namespace {

int32_t GroessterUnterschied(Color a, Color b) {
    return std::max({std::abs(a.A - b.A), std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)});
}

/// Whether no channel changes by more than one unit on any step.
bool SindNah(std::span<const GradientStop> stopps, double schritt) {
    for (size_t i = 1; i < stopps.size(); i++) {
        int32_t unterschied = GroessterUnterschied(stopps[i - 1].Color, stopps[i].Color);
        if (unterschied > 0 && stopps[i].Offset - stopps[i - 1].Offset < unterschied * schritt)
            return false;
    }
    return true;
}

/// What the gradient's `ColorAt` says, for many positions: neighbours mostly lie between the same two stops.
void Faerbe(std::span<const GradientStop> stopps, std::span<const double> positionen, Color* farben) {
    typedef double Zwei __attribute__((vector_size(16))); // channels at once
    constexpr double einer = 0x1.8p52; // next to it, halves are rounded to the even neighbour
    const double erster = stopps.front().Offset;
    const size_t letzter = stopps.size() - 1;
    size_t stopp = 0, bisher = letzter;
    Zwei anfang[2]{}, weg[2]{};
    for (double t : positionen) {
        while (stopp < letzter && t >= stopps[stopp + 1].Offset)
            stopp++;
        while (stopp > 0 && t < stopps[stopp].Offset)
            stopp--;
        if (!(t > erster) || stopp == letzter) {
            *farben++ = t > erster ? stopps[letzter].Color : stopps.front().Color;
            continue;
        }
        const GradientStop &a = stopps[stopp], &b = stopps[stopp + 1];
        if (std::exchange(bisher, stopp) != stopp) {
            const Color c = a.Color, d = b.Color;
            anfang[0] = Zwei{double(c.A), double(c.R)};
            anfang[1] = Zwei{double(c.G), double(c.B)};
            weg[0] = Zwei{double(d.A), double(d.R)} - anfang[0];
            weg[1] = Zwei{double(d.G), double(d.B)} - anfang[1];
        }
        const double anteil = (t - a.Offset) / (b.Offset - a.Offset);
        const Zwei ar = anfang[0] + weg[0] * anteil + einer, gb = anfang[1] + weg[1] * anteil + einer;
        auto byte = [](double wert) { return static_cast<uint8_t>(std::bit_cast<uint64_t>(wert)); };
        *farben++ = {byte(ar[0]), byte(ar[1]), byte(gb[0]), byte(gb[1])};
    }
}

} // namespace

Verlaufstabelle::Verlaufstabelle(const Media::GradientBrush& pinsel)
    : stopps_(pinsel.Stops()), start_(stopps_.front().Offset) {
    const double weite = stopps_.back().Offset - start_, schritte = Laenge - 1;
    if (weite > 0 && std::isfinite(weite) && SindNah(stopps_, weite / schritte))
        skala_ = schritte / weite;
}

/// Null as long as so little was read that making the table would take longer.
const Color* Verlaufstabelle::Fertige(size_t anzahl) const {
    constexpr size_t lohntSich = 2 * Laenge;
    if (gelesen_.load(std::memory_order_relaxed) < lohntSich &&
        gelesen_.fetch_add(anzahl, std::memory_order_relaxed) + anzahl <= lohntSich)
        return nullptr;
    std::call_once(einmal_, [&] {
        double orte[HoechsteAnzahl];
        farben_.resize(Laenge);
        for (int32_t i = 0; i < Laenge; i++) {
            orte[i % HoechsteAnzahl] = start_ + i / skala_;
            if ((i + 1) % HoechsteAnzahl == 0)
                Faerbe(stopps_, orte, &farben_[i + 1 - HoechsteAnzahl]);
        }
    });
    return farben_.data();
}

void Verlaufstabelle::Lies(std::span<const double> positionen, Color* farben) const {
    if (!(skala_ > 0))
        return Faerbe(stopps_, positionen, farben);
    const double start = start_, skala = skala_;
    auto stelle = [=](double position) {
        double x = (position - start) * skala + 0.5;
        x = x > 0 ? x : 0;
        return static_cast<int32_t>(x < Laenge - 1 ? x : Laenge - 1);
    };
    if (const Color* fertige = Fertige(positionen.size())) {
        std::ranges::transform(positionen, farben, [&](double t) { return fertige[stelle(t)]; });
        return;
    }
    double orte[HoechsteAnzahl];
    std::ranges::transform(positionen, orte, [&](double t) { return start + stelle(t) / skala; });
    Faerbe(stopps_, {orte, positionen.size()}, farben);
}

} // namespace Tervan::UI::Raster
