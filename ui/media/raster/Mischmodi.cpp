/*
 * Computes the result of laying a colour over one pixel in a given blend mode. Both colours arrive
 * multiplied by alpha, are divided by it for the blend formulas, and the blended colour is
 * weighted back in where the two overlap. Most modes treat red, green and blue separately through
 * Kanal; Hue, Saturation, Color and Luminosity need the whole colour and are settled before that.
 */
#include "ui/media/raster/Mischmodi.h"

#include <algorithm>
#include <cmath>

namespace Tervan::UI::Raster {

namespace {

using Media::BlendMode;

/// Not multiplied by alpha.
struct Farbton {
    float R, G, B;

    float Min() const { return std::min({R, G, B}); }
    float Max() const { return std::max({R, G, B}); }
    // The weights add up to 1, so adding the same amount to the three channels changes the
    // lightness by just that amount. MitHelligkeit relies on it.
    float Helligkeit() const { return 0.3f * R + 0.59f * G + 0.11f * B; }
    template <typename F>
    Farbton Je(F&& f) const {
        return {f(R), f(G), f(B)};
    }
};

// One channel --------------------------------------------------------------------

float HardLight(float x, float y) {
    // Multiplies with the doubled y in the lower half and screens with 2y − 1 in the upper. At y =
    // 0.5 both give x; x = 0.4 and y = 0.75 give 0.5 + 0.4 − 0.2 = 0.7.
    if (y <= 0.5f)
        return 2 * x * y;
    float rest = 2 * y - 1;
    return rest + x - rest * x;
}

float SoftLight(float unten, float oben) {
    if (oben <= 0.5f)
        return unten - (1 - 2 * oben) * unten * (1 - unten);
    // The two curves meet at 0.25, where both give 0.5, so no step shows.
    float d = unten <= 0.25f ? ((16 * unten - 12) * unten + 4) * unten : std::sqrt(unten);
    return unten + (2 * oben - 1) * (d - unten);
}

float ColorDodge(float unten, float oben) {
    // Comes before the test of `oben`: black stays black even under full white, and 0 / 0 can't
    // arise. ColorBurn does the same with white.
    if (unten <= 0)
        return 0;
    return oben >= 1 ? 1 : std::min(1.f, unten / (1 - oben));
}

float ColorBurn(float unten, float oben) {
    if (unten >= 1)
        return 1;
    return oben <= 0 ? 0 : 1 - std::min(1.f, (1 - unten) / oben);
}

float Kanal(float unten, float oben, BlendMode modus) {
    switch (modus) {
    case BlendMode::Multiply:
        return unten * oben;
    case BlendMode::Screen:
        return unten + oben - unten * oben;
    case BlendMode::Overlay:
        // Overlay is HardLight with the layers exchanged: here the lower one chooses between
        // multiplying and screening.
        return HardLight(oben, unten);
    case BlendMode::Darken:
        return std::min(unten, oben);
    case BlendMode::Lighten:
        return std::max(unten, oben);
    case BlendMode::ColorDodge:
        return ColorDodge(unten, oben);
    case BlendMode::ColorBurn:
        return ColorBurn(unten, oben);
    case BlendMode::HardLight:
        return HardLight(unten, oben);
    case BlendMode::SoftLight:
        return SoftLight(unten, oben);
    case BlendMode::Difference:
        return std::abs(unten - oben);
    case BlendMode::Exclusion:
        return unten + oben - 2 * unten * oben;
    default:
        return oben;
    }
}

// Whole colours --------------------------------------------------------------------

Farbton MitHelligkeit(const Farbton& farbe, float helligkeit) {
    float versatz = helligkeit - farbe.Helligkeit();
    Farbton f = farbe.Je([&](float c) { return c + versatz; });
    // Pull what fell out of the range back towards the grey of the same lightness.
    float l = f.Helligkeit(), min = f.Min(), max = f.Max();
    // The factor takes the smallest channel to exactly 0: with l = 0.2 and min = −0.2 it is 0.5,
    // and 0.2 − 0.4 · 0.5 = 0. The lightness stays, as the distances from it shrink alike.
    if (min < 0 && l - min > 0)
        f = f.Je([&](float c) { return l + (c - l) * l / (l - min); });
    if (max > 1 && max - l > 0)
        f = f.Je([&](float c) { return l + (c - l) * (1 - l) / (max - l); });
    return f;
}

Farbton MitSaettigung(const Farbton& farbe, float saettigung) {
    float min = farbe.Min(), max = farbe.Max();
    // A grey has no hue to stretch, and max − min would be a division by zero.
    if (min >= max)
        return {};
    return farbe.Je([&](float c) {
        // From 0.2, 0.3 and 0.6 with a saturation of 0.8 come 0, 0.1 · 0.8 / 0.4 = 0.2, and 0.8.
        return c == max ? saettigung : c == min ? 0 : (c - min) * saettigung / (max - min);
    });
}

float Saettigung(const Farbton& farbe) { return farbe.Max() - farbe.Min(); }

Farbton Mischfarbe(const Farbton& unten, const Farbton& oben, BlendMode modus) {
    switch (modus) {
    case BlendMode::Hue:
        return MitHelligkeit(MitSaettigung(oben, Saettigung(unten)), unten.Helligkeit());
    case BlendMode::Saturation:
        return MitHelligkeit(MitSaettigung(unten, Saettigung(oben)), unten.Helligkeit());
    case BlendMode::Color:
        return MitHelligkeit(oben, unten.Helligkeit());
    case BlendMode::Luminosity:
        return MitHelligkeit(unten, oben.Helligkeit());
    default:
        return {Kanal(unten.R, oben.R, modus), Kanal(unten.G, oben.G, modus), Kanal(unten.B, oben.B, modus)};
    }
}

uint32_t Byte(float x) { return Ganz<uint8_t>(x * 255 + 0.5f); }

} // namespace

uint32_t Mische(uint32_t pixel, const Farbwert& farbe, BlendMode modus) {
    if (farbe.A <= 0)
        return pixel;
    const Farbwert grund = Farbwert::AusPixel(pixel);
    auto gerade = [](const Farbwert& f) {
        return f.A > 0 ? Farbton{f.R / f.A, f.G / f.A, f.B / f.A} : Farbton{};
    };
    Farbton gemischt = Mischfarbe(gerade(grund), gerade(farbe), modus);
    auto lege = [&](float oben, float unten, float beide) {
        // Three parts: the colour where the ground is transparent, the ground where the colour is,
        // and the blend where both cover. The first two are multiplied by alpha already; `beide`
        // is not and so takes both alphas.
        return Byte(oben * (1 - grund.A) + unten * (1 - farbe.A) + beide * (grund.A * farbe.A));
    };
    return Byte(farbe.A + grund.A - farbe.A * grund.A) << 24 | lege(farbe.R, grund.R, gemischt.R) << 16 |
           lege(farbe.G, grund.G, gemischt.G) << 8 | lege(farbe.B, grund.B, gemischt.B);
}

} // namespace Tervan::UI::Raster
