#pragma once

#include "global/grafik/Farbraum.h"

#include <vector>

namespace Tervan::Global::Grafik {

/// A colour at a place of a gradient.
struct ColorStop {
    ColorStop(double position, std::vector<double> components);

    double Position;
    std::vector<double> Components;
};

/// Colours that blend into each other. Made by Achse and Kreis, which refuse geometry that is not finite and
/// stops that are too few or don't fit the colour space with an ArgumentException; never changed afterwards.
struct Verlauf {
    virtual ~Verlauf() = default;
    virtual std::u16string_view Typname() const = 0;

    std::shared_ptr<const Grafik::Farbraum> Farbraum;
    std::vector<ColorStop> Stopps; ///< by position; the first lies at 0, the last at 1
    bool ExtendStart = false;      ///< whether the first colour goes on before the start
    bool ExtendEnd = false;        ///< whether the last colour goes on after the end

    /// Along the line from (x0, y0) to (x1, y1).
    static std::shared_ptr<const Verlauf> Achse(double x0, double y0, double x1, double y1,
                                                std::shared_ptr<const Grafik::Farbraum> farbraum,
                                                std::vector<ColorStop> stopps, bool extendStart,
                                                bool extendEnd);
    /// From one circle to another.
    static std::shared_ptr<const Verlauf> Kreis(double x0, double y0, double r0, double x1, double y1,
                                                double r1, std::shared_ptr<const Grafik::Farbraum> farbraum,
                                                std::vector<ColorStop> stopps, bool extendStart,
                                                bool extendEnd);

    /// Brings a position or a component into the range from 0 to 1; NaN becomes 0.
    static double Klemme(double value);
};

struct AchsenVerlauf final : Verlauf {
    std::u16string_view Typname() const override { return u"AchsenVerlauf"; }
    double X0 = 0, Y0 = 0, X1 = 0, Y1 = 0;
};

struct KreisVerlauf final : Verlauf {
    std::u16string_view Typname() const override { return u"KreisVerlauf"; }
    double X0 = 0, Y0 = 0, R0 = 0, X1 = 0, Y1 = 0, R1 = 0;
};

/// A corner of a mesh, with its colour.
struct GitterPunkt {
    double X = 0, Y = 0;
    uint8_t R = 0, G = 0, B = 0;
    bool operator==(const GitterPunkt&) const = default;
};

struct GitterDreieck {
    GitterPunkt A, B, C;
    bool operator==(const GitterDreieck&) const = default;
};

} // namespace Tervan::Global::Grafik
