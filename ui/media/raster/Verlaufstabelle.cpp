#include "ui/media/raster/Verlaufstabelle.h"

namespace Tervan::UI::Raster {

namespace {

int32_t GroessterUnterschied(Media::Color a, Media::Color b) {
    return std::max({std::abs(a.A - b.A), std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)});
}

/// Whether no channel changes by more than one unit on any step.
bool IstGenau(std::span<const Media::GradientStop> stopps, double schritt) {
    for (size_t i = 1; i < stopps.size(); i++) {
        int32_t unterschied = GroessterUnterschied(stopps[i - 1].Color, stopps[i].Color);
        if (unterschied > 0 && stopps[i].Offset - stopps[i - 1].Offset < unterschied * schritt)
            return false;
    }
    return true;
}

} // namespace

Verlaufstabelle::Verlaufstabelle(const Media::GradientBrush& pinsel) {
    auto stopps = pinsel.Stops();
    start_ = stopps.front().Offset;
    double weite = stopps.back().Offset - start_;
    if (!(weite > 0) || !std::isfinite(weite) || !IstGenau(stopps, weite / Letzte))
        return;
    skala_ = Letzte / weite;
    farben_.reserve(size_t(Letzte) + 1);
    for (int32_t i = 0; i <= Letzte; i++)
        farben_.push_back(pinsel.ColorAt(start_ + i / skala_));
}

void Verlaufstabelle::Lies(std::span<const double> positionen, Media::Color* farben) const {
    const double start = start_, skala = skala_;
    for (size_t i = 0; i < positionen.size(); i++) {
        double stelle = (positionen[i] - start) * skala + 0.5;
        stelle = stelle > 0 ? stelle : 0;
        farben[i] = farben_[static_cast<int32_t>(stelle < Letzte ? stelle : Letzte)];
    }
}

} // namespace Tervan::UI::Raster
