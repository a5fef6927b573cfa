#pragma once

#include "ui/media/Color.h"

namespace Tervan::UI::Raster {

/// From a byte to the unit range.
inline constexpr float JeByte = 0.003921569f;

/// A colour multiplied by its alpha, all parts from 0 to 1.
struct Farbwert {
    float R = 0, G = 0, B = 0, A = 0;

    static Farbwert Vormultipliziert(Media::Color farbe) {
        float a = farbe.A / 255.f;
        return {farbe.R / 255.f * a, farbe.G / 255.f * a, farbe.B / 255.f * a, a};
    }
    static Farbwert AusPixel(uint32_t pixel) {
        auto kanal = [&](int stelle) { return static_cast<float>(pixel >> stelle & 255) * JeByte; };
        return {kanal(16), kanal(8), kanal(0), kanal(24)};
    }
    friend Farbwert operator+(const Farbwert& a, const Farbwert& b) {
        return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A};
    }
    friend Farbwert operator*(float faktor, const Farbwert& f) {
        return {faktor * f.R, faktor * f.G, faktor * f.B, faktor * f.A};
    }
};

} // namespace Tervan::UI::Raster
