#pragma once

#include "basis/objekte/Wert.h"

#include <algorithm>

namespace Tervan::UI::Raster {

/// A rectangle of whole pixels: dirty areas, clips, layers, glyph masks.
struct PixelRechteck {
    int32_t X = 0, Y = 0, Breite = 0, Hoehe = 0;
    TERVAN_VERBUND(PixelRechteck, X, Y, Breite, Hoehe)

    // The right column and the lower row lie just outside.
    constexpr int32_t Rechts() const { return static_cast<int32_t>(int64_t{X} + Breite); }
    constexpr int32_t Unten() const { return static_cast<int32_t>(int64_t{Y} + Hoehe); }
    constexpr bool IstLeer() const { return Breite <= 0 || Hoehe <= 0; }
    constexpr int64_t Flaeche() const { return IstLeer() ? 0 : int64_t{Breite} * Hoehe; }

    /// (0, 0, 0, 0) when they share no pixel.
    constexpr PixelRechteck Schnitt(const PixelRechteck& r) const {
        // Wide sums: callers may mean "everything" by the largest numbers there are.
        int64_t rechts = std::min(int64_t{X} + Breite, int64_t{r.X} + r.Breite);
        int64_t unten = std::min(int64_t{Y} + Hoehe, int64_t{r.Y} + r.Hoehe);
        return AusKanten(std::max(X, r.X), std::max(Y, r.Y), rechts, unten);
    }
    constexpr bool Enthaelt(const PixelRechteck& r) const {
        return X <= r.X && Y <= r.Y && int64_t{X} + Breite >= int64_t{r.X} + r.Breite &&
               int64_t{Y} + Hoehe >= int64_t{r.Y} + r.Hoehe;
    }
    /// (0, 0, 0, 0) when there is nothing between the edges.
    static constexpr PixelRechteck AusKanten(int32_t links, int32_t oben, int64_t rechts, int64_t unten) {
        if (links >= rechts || oben >= unten)
            return {};
        return {links, oben, Weite(rechts - links), Weite(unten - oben)};
    }

    std::u16string ToString() const;

private:
    static constexpr int32_t Weite(int64_t weite) {
        return static_cast<int32_t>(std::min<int64_t>(weite, INT32_MAX));
    }
};

} // namespace Tervan::UI::Raster
