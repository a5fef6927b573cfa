#include "ui/media/raster/Verlaufstabelle.h"

namespace Tervan::UI::Raster {

namespace {

int32_t GroessterUnterschied(Media::Color a, Media::Color b) {
    return std::max({std::abs(a.A - b.A), std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)});
}

/// Whether no channel changes by more than one unit on any step.
bool SindNah(std::span<const Media::GradientStop> stopps, double schritt) {
    for (size_t i = 1; i < stopps.size(); i++) {
        int32_t unterschied = GroessterUnterschied(stopps[i - 1].Color, stopps[i].Color);
        if (unterschied > 0 && stopps[i].Offset - stopps[i - 1].Offset < unterschied * schritt)
            return false;
    }
    return true;
}

} // namespace

Verlaufstabelle::Verlaufstabelle(const Media::GradientBrush& pinsel)
    : pinsel_(pinsel), start_(pinsel.Stops().front().Offset) {
    const double weite = pinsel.Stops().back().Offset - start_, schritte = Laenge - 1;
    if (weite > 0 && std::isfinite(weite) && SindNah(pinsel.Stops(), weite / schritte))
        skala_ = schritte / weite;
}

/// Null as long as so little was read that making the table would take longer.
const Media::Color* Verlaufstabelle::Fertige(size_t gelesen) const {
    if (gelesen_.load(std::memory_order_relaxed) < Laenge &&
        gelesen_.fetch_add(gelesen, std::memory_order_relaxed) + gelesen < Laenge)
        return nullptr;
    std::call_once(einmal_, [&] {
        farben_.reserve(Laenge);
        for (int32_t i = 0; i < Laenge; i++)
            farben_.push_back(Farbe(i));
    });
    return farben_.data();
}

void Verlaufstabelle::Lies(std::span<const double> positionen, Media::Color* farben) const {
    const double start = start_, skala = skala_;
    const Media::Color* fertige = Fertige(positionen.size());
    for (size_t i = 0; i < positionen.size(); i++) {
        double stelle = (positionen[i] - start) * skala + 0.5;
        stelle = stelle > 0 ? stelle : 0;
        const auto ganz = static_cast<int32_t>(stelle < Laenge - 1 ? stelle : Laenge - 1);
        farben[i] = fertige ? fertige[ganz] : Farbe(ganz);
    }
}

} // namespace Tervan::UI::Raster
