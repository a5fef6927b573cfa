#pragma once

#include "ui/media/Brush.h"

#include <atomic>
#include <mutex>

namespace Tervan::UI::Raster {

/// Reads the colours of a gradient; those of large areas from a table of 1024 places between
/// its first stop and its last, if that says the same as the gradient itself, to one unit of
/// each channel. Ask the brush for it: `pinsel.Abgeleitet<Verlaufstabelle>()`.
class Verlaufstabelle {
public:
    explicit Verlaufstabelle(const Media::GradientBrush& pinsel);

    static constexpr int32_t HoechsteAnzahl = 64;
    /// The colours at so many positions, at most.
    void Lies(std::span<const double> positionen, Media::Color* farben) const;

private:
    static constexpr int32_t Laenge = 1024;
    const Media::Color* Fertige(size_t anzahl) const;

    std::span<const Media::GradientStop> stopps_; // of the brush that keeps the table
    double start_, skala_ = 0;                    // no scale, no table
    mutable std::atomic<size_t> gelesen_ = 0;
    mutable std::once_flag einmal_;
    mutable std::vector<Media::Color> farben_;
};

} // namespace Tervan::UI::Raster
