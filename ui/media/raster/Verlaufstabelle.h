#pragma once

#include "ui/media/Brush.h"

namespace Tervan::UI::Raster {

/// The colours of a gradient at 1024 places from its first stop to its last. It
/// exists only where it says the same as the gradient itself, to one unit of each
/// channel. Ask the brush for it: `pinsel.Abgeleitet<Verlaufstabelle>()`.
class Verlaufstabelle {
public:
    explicit Verlaufstabelle(const Media::GradientBrush& pinsel);

    explicit operator bool() const { return !farben_.empty(); }
    void Lies(std::span<const double> positionen, Media::Color* farben) const;

private:
    static constexpr double Letzte = 1023;

    double start_ = 0, skala_ = 0;
    std::vector<Media::Color> farben_;
};

} // namespace Tervan::UI::Raster
