/*
 * Makes and keeps the brushes and unit shapes that colour areas are painted with. Brushes for a
 * hue or an alpha value sit in arrays indexed by that whole number, which Aus fills on first use;
 * the gradients and unit shapes are function statics. Callers get references to what is kept,
 * while Schachbrett and Regenbogen build a new result at each call.
 */
#include "ui/controls/farben/Farbvorrat.h"

#include "basis/zahlen/Arithmetik.h"

#include <numbers>

namespace Tervan::UI::Controls {

using namespace Media;

namespace {

// The clear ends keep the channels of the opaque ones, so that along a gradient just alpha
// changes. White towards a transparent black could turn grey on the way.
constexpr Color Weiss{255, 255, 255, 255}, KeinWeiss{0, 255, 255, 255};
constexpr Color Schwarz{255, 0, 0, 0}, KeinSchwarz{0, 0, 0, 0};

Ref<Brush> Verlauf(std::vector<GradientStop> stufen, Point bis) {
    return Neu<LinearGradientBrush>(std::move(stufen), Point{0, 0}, bis);
}

/// Brushes by number, made on first use.
template <size_t N, typename F>
const Ref<Brush>& Aus(std::array<Ref<Brush>, N>& vorrat, size_t stelle, F&& farbe) {
    if (!vorrat[stelle])
        vorrat[stelle] = Neu<SolidColorBrush>(farbe());
    return vorrat[stelle];
}

// Indexes arrays of 256, so the result has to stay within 0 to 255: a share of 0.2 gives 51, a
// share of 1 the last place.
size_t Alpha(double anteil) { return size_t(RundeGerade(HsvColor::Anteil(anteil) * 255)); }

} // namespace

// Controls live on one thread; a second one has brushes of its own.

auto Farbvorrat::Farbton(double grad) -> Pinsel {
    static thread_local std::array<Ref<Brush>, 360> vorrat;
    // Hues within a degree share a brush: 59.9 is painted as 59. The number is also the index, so
    // it must stay below 360.
    const auto ganzer = size_t(HsvColor::Farbton(std::floor(grad)));
    return Aus(vorrat, ganzer, [&] { return HsvColor{1, double(ganzer), 1, 1}.ToColor(); });
}
auto Farbvorrat::Abdunkeln(double anteil) -> Pinsel {
    static thread_local std::array<Ref<Brush>, 256> vorrat;
    const size_t alpha = Alpha(anteil);
    return Aus(vorrat, alpha, [&] { return Color{uint8_t(alpha), 0, 0, 0}; });
}
auto Farbvorrat::Aufhellen(double anteil) -> Pinsel {
    static thread_local std::array<Ref<Brush>, 256> vorrat;
    const size_t alpha = Alpha(anteil);
    return Aus(vorrat, alpha, [&] { return Color{uint8_t(alpha), 255, 255, 255}; });
}

auto Farbvorrat::Quadrat() -> Form {
    static const auto form = PathGeometry::Rectangle({0, 0, 1, 1});
    return form;
}
auto Farbvorrat::Kreis() -> Form {
    static const auto form = PathGeometry::Ellipse({0, 0}, 1, 1);
    return form;
}

const std::vector<Ref<PathGeometry>>& Farbvorrat::Keile() {
    static const auto keile = [] {
        std::vector<Ref<PathGeometry>> alle;
        // Minus the sine, as y grows downwards: 90 degrees gives (0, -1), the top.
        auto bei = [](double grad) {
            const double w = grad * std::numbers::pi / 180;
            return Point{std::cos(w), -std::sin(w)};
        };
        // A wedge reaches 0.3 degrees past its own degree on both sides. Number 0 ends at 1.3 and
        // number 1 begins at 0.7, so they share 0.6 degrees.
        for (int i = 0; i < 360; i++)
            alle.push_back(Neu<PathGeometry>(
                std::vector{PathVerb::MoveTo, PathVerb::LineTo, PathVerb::LineTo, PathVerb::Close},
                std::vector<Point>{{0, 0}, bei(i - 0.3), bei(i + 1.3)}, FillRule::Nonzero));
        return alle;
    }();
    return keile;
}

Ref<PathGeometry> Farbvorrat::Schachbrett(const Rect& flaeche, double zelle) {
    std::vector<PathVerb> verben;
    std::vector<Point> punkte;
    if (zelle >= 1 && std::isfinite(zelle) && std::isfinite(flaeche.Width) && std::isfinite(flaeche.Height)) {
        // A width of 100 with cells of 8 gives 12.5, so 13 columns, the last of which juts out by
        // 4. The limits apply before the conversion to int, which a huge quotient would overflow,
        // and keep the geometry to 500000 squares at most.
        const int spalten = int(std::min(std::ceil(flaeche.Width / zelle), 2000.0));
        const int zeilen = int(std::min(std::ceil(flaeche.Height / zelle), 500.0));
        for (int z = 0; z < zeilen; z++)
            for (int s = z % 2; s < spalten; s += 2) {
                const double x = s * zelle + flaeche.X, y = z * zelle + flaeche.Y;
                verben.insert(verben.end(), {PathVerb::MoveTo, PathVerb::LineTo, PathVerb::LineTo,
                                             PathVerb::LineTo, PathVerb::Close});
                punkte.insert(punkte.end(), {{x, y}, {x + zelle, y}, {x + zelle, y + zelle}, {x, y + zelle}});
            }
    }
    if (punkte.empty())
        return PathGeometry::Rectangle({});
    return Neu<PathGeometry>(std::move(verben), std::move(punkte), FillRule::Nonzero);
}

auto Farbvorrat::WeissNachRechts() -> Pinsel {
    static const auto pinsel = Verlauf({{0, Weiss}, {1, KeinWeiss}}, {1, 0});
    return pinsel;
}
auto Farbvorrat::WeissNachUnten() -> Pinsel {
    static const auto pinsel = Verlauf({{0, KeinWeiss}, {1, Weiss}}, {0, 1});
    return pinsel;
}
auto Farbvorrat::SchwarzNachUnten() -> Pinsel {
    static const auto pinsel = Verlauf({{0, KeinSchwarz}, {1, Schwarz}}, {0, 1});
    return pinsel;
}
auto Farbvorrat::Farbband() -> Pinsel {
    static const auto pinsel = Verlauf(Regenbogen(), {1, 0});
    return pinsel;
}
auto Farbvorrat::WeissVonDerMitte() -> Pinsel {
    static const Ref<Brush> pinsel =
        Neu<RadialGradientBrush>(std::vector<GradientStop>{{0, Weiss}, {1, KeinWeiss}}, Point{0, 0}, 1, 1);
    return pinsel;
}

std::vector<GradientStop> Farbvorrat::Regenbogen(double saettigung, double helligkeit) {
    std::vector<GradientStop> stufen;
    // Seven stops, 60 degrees apart: number 2 lies at 1/3 with hue 120. Between two of them a
    // single colour channel changes, and evenly, so a linear gradient meets the hues in between.
    for (int i = 0; i <= 6; i++)
        stufen.push_back({i / 6.0, HsvColor{1, HsvColor::Farbton(60 * i), HsvColor::Anteil(saettigung),
                                            HsvColor::Anteil(helligkeit)}
                                       .ToColor()});
    return stufen;
}

} // namespace Tervan::UI::Controls
