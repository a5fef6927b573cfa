#pragma once

#include "ui/media/Matrix.h"
#include "ui/media/raster/Gitterindex.h"
#include "ui/media/raster/Verlaufstabelle.h"

#include <variant>

namespace Tervan::UI::Raster {

/// Knows the colour of a brush at every pixel of the frame. Made for one fill; the
/// brush must live longer.
class Abtaster {
public:
    /// `matrix` leads from where the brush was described to the pixels. Nothing for brushes of no known kind.
    static std::optional<Abtaster> Erzeuge(const Media::Brush* pinsel, const Media::Matrix& matrix);

    /// The colour, if it is the same everywhere.
    const Media::Color* Einfarbig() const { return std::get_if<Media::Color>(&art_); }
    bool AendertSichNachRechts() const { return !Linearer() || Linearer()->JeX != 0; }
    bool AendertSichNachUnten() const { return !Linearer() || Linearer()->JeY != 0; }

    static constexpr int32_t HoechsteAnzahl = Verlaufstabelle::HoechsteAnzahl;
    /// Reads at the centres of so many pixels, from (x, y) to the right.
    void Lies(int32_t x, int32_t y, int32_t anzahl, Media::Color* farben) const;

private:
    /// Each gradient has its way to find the position of a pixel; NaN where there is none.
    struct Linear {
        double JeX, JeY, Anfang;
        double Position(double x, double y) const { return x * JeX + y * JeY + Anfang; }
    };
    struct Radial {
        Media::Matrix Umkehrung; // onto the unit circle
        double Position(double x, double y) const;
    };
    /// Between the circle of position 0 and the unit circle, which lies at position 1.
    struct Kegel {
        Media::Matrix Umkehrung;
        Media::Point Brennpunkt;
        double Anfangsradius;
        bool VorStart, NachEnde;
        double Position(double x, double y) const;
        bool Gilt(double position) const;
    };
    struct Gitter {
        const Gitterindex* Index;
        Media::Matrix Umkehrung;
    };
    using Art = std::variant<Media::Color, Linear, Radial, Kegel, Gitter>;

    const Linear* Linearer() const { return std::get_if<Linear>(&art_); }
    explicit Abtaster(Art art, const Media::GradientBrush* verlauf = nullptr)
        : art_(std::move(art)), verlauf_(verlauf) {}
    static Art Von(const Media::LinearGradientBrush& pinsel, const Media::Matrix& umkehrung);
    static Art Von(const Media::RadialGradientBrush& pinsel, const Media::Matrix& umkehrung);
    void Beende(std::span<const double> positionen, Media::Color* farben) const;

    Art art_;
    const Media::GradientBrush* verlauf_;
};

} // namespace Tervan::UI::Raster
