#pragma once

#include "ui/media/Brush.h"

#include <atomic>
#include <mutex>

namespace Tervan::UI::Raster {

/// The colours of a gradient at 1024 places from its first stop to its last. It is used only
/// where it says the same as the gradient itself, to one unit of each channel. Ask the brush
/// for it: `pinsel.Abgeleitet<Verlaufstabelle>()`.
class Verlaufstabelle {
public:
    explicit Verlaufstabelle(const Media::GradientBrush& pinsel);

    bool IstGenau() const { return skala_ > 0; }
    void Lies(std::span<const double> positionen, Media::Color* farben) const;

private:
    static constexpr int32_t Laenge = 1024;
    Media::Color Farbe(int32_t stelle) const { return pinsel_.ColorAt(start_ + stelle / skala_); }
    const Media::Color* Fertige(size_t gelesen) const;

    const Media::GradientBrush& pinsel_; // that keeps the table
    double start_, skala_ = 0;
    mutable std::atomic<size_t> gelesen_ = 0;
    mutable std::once_flag einmal_;
    mutable std::vector<Media::Color> farben_;
};

} // namespace Tervan::UI::Raster
