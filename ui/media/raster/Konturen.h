#pragma once

#include "ui/media/PathGeometry.h"
#include "ui/media/raster/PixelRechteck.h"

#include <optional>
#include <span>
#include <vector>

namespace Tervan::UI::Raster {

/// A figure whose curves have become straight lines. It is filled as if closed, whether it is or not.
struct Kontur {
    int32_t Start = 0, Laenge = 0;
    bool Geschlossen = false;
};

/// Polygons in pixels, none of whose points lies farther out than whole numbers reach. One object serves path
/// after path and keeps its memory.
class Konturen {
public:
    static constexpr int32_t HoechstePunktzahl = 1'000'000;

    struct Punkt {
        float X, Y;
        bool operator==(const Punkt&) const = default;
    };

    void Leere() {
        punkte_.clear();
        teile_.clear();
    }
    void Fuege(Punkt punkt) { punkte_.push_back(punkt); }
    /// Makes a contour of all points from `start` on, if there are any.
    void BeendeKontur(int32_t start, bool geschlossen) {
        if (start < Anzahl())
            teile_.push_back({start, Anzahl() - start, geschlossen});
    }
    void KuerzeAuf(int32_t anzahl) { punkte_.resize(anzahl); }
    void Transformiere(const Media::Matrix& matrix);
    /// Whether there is nothing but horizontal bars.
    bool SindBalken() const;
    /// Moves such bars to whole rows of pixels, at least one each. Equal gaps stay equal.
    void RichteBalkenAus();

    int32_t Anzahl() const { return static_cast<int32_t>(punkte_.size()); }
    std::span<const Punkt> Punkte(const Kontur& teil) const {
        return std::span(punkte_).subspan(teil.Start, teil.Laenge);
    }
    std::span<const Kontur> Teile() const { return teile_; }

    /// The pixels that the points lie in; empty when they span no area.
    PixelRechteck Grenzen() const;
    /// The left top and the right lower corner of an upright rectangle.
    using Ecken = std::pair<Punkt, Punkt>;
    /// If they are one.
    std::optional<Ecken> AlsRechteck() const;
    /// The outer and the inner one, if they are what lies between two.
    std::optional<std::pair<Ecken, Ecken>> AlsRahmen(Media::FillRule regel) const;
    /// Whether they cover just these pixels, all of them whole.
    bool SindRechteck(const PixelRechteck& r) const;

private:
    std::pair<float, float> Hoehen(const Kontur& teil) const;
    bool IstBalken(const Kontur& teil) const;

    std::vector<Punkt> punkte_;
    std::vector<Kontur> teile_;
};

} // namespace Tervan::UI::Raster
