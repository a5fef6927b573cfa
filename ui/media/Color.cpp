/*
 * Reads hex colours and converts between 8-bit ARGB and HSV. Farbton and Anteil bring any number
 * into range first, so ToColor accepts HSV parts that are too large, negative or not finite.
 */
#include "ui/media/Color.h"

#include "global/grafik/Farbnamen.h"

namespace Tervan::UI::Media {

namespace {

uint8_t Kanal(double anteil) { return static_cast<uint8_t>(RundeWeg(Begrenze(anteil, 0.0, 1.0) * 255)); }

} // namespace

std::optional<Color> Color::TryParse(std::u16string_view text) {
    auto argb = Global::LiesHexfarbe(text);
    if (!argb)
        return std::nullopt;
    return Color{uint8_t(*argb >> 24), uint8_t(*argb >> 16), uint8_t(*argb >> 8), uint8_t(*argb)};
}

double HsvColor::Farbton(double grad) {
    if (!std::isfinite(grad))
        return 0;
    double rest = std::fmod(grad, 360);
    if (rest < 0)
        rest += 360;
    return rest < 360 ? rest : 0; // a tiny negative rest rounds up to 360
}

double HsvColor::Anteil(double x) { return std::isfinite(x) ? Begrenze(x, 0.0, 1.0) : 0; }

HsvColor HsvColor::FromColor(Color farbe) {
    double r = farbe.R / 255.0, g = farbe.G / 255.0, b = farbe.B / 255.0;
    double groesster = std::max({r, g, b}), d = groesster - std::min({r, g, b});
    // The hue counts in sixths of the circle, and greys get 0. For magenta red counts as the
    // greatest, which gives -1; Farbton then turns -60 into 300 degrees.
    double h = d == 0 ? 0 : groesster == r ? (g - b) / d : groesster == g ? (b - r) / d + 2 : (r - g) / d + 4;
    return {farbe.A / 255.0, Farbton(h * 60), groesster > 0 ? d / groesster : 0, groesster};
}

Color HsvColor::ToColor() const {
    double h = Farbton(H) / 60, v = Anteil(V), c = v * Anteil(S);
    double x = c * (1 - std::abs(std::fmod(h, 2) - 1)), m = v - c;
    const double anteile[6][3] = {{c, x, 0}, {x, c, 0}, {0, c, x}, {0, x, c}, {x, 0, c}, {c, 0, x}};
    // Each row serves one sixth, and m is the grey share added to all three parts. Hue 240 gives h
    // = 4 and x = 0, so at full saturation and value row 4 yields pure blue.
    const auto& [r, g, b] = anteile[std::min(static_cast<int>(h), 5)];
    return {Kanal(Anteil(A)), Kanal(m + r), Kanal(m + g), Kanal(m + b)};
}

} // namespace Tervan::UI::Media
