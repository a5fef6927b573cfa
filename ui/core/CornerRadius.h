#pragma once

#include "ui/core/Thickness.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI {

/// How far the corners of a box are rounded, clockwise from the left top one; and
/// the outlines of such a box and of a border inside it.
struct CornerRadius {
    double TopLeft = 0, TopRight = 0, BottomRight = 0, BottomLeft = 0;
    TERVAN_VERBUND(CornerRadius, TopLeft, TopRight, BottomRight, BottomLeft)

    bool IstGueltig() const;
    constexpr bool IstEckig() const {
        return TopLeft == 0 && TopRight == 0 && BottomRight == 0 && BottomLeft == 0;
    }
    std::u16string ToString() const;

    /// A corner inside a border is a quarter of an ellipse: the borders that meet there may differ.
    /// In the order of the corners.
    using EckenEllipsen = std::array<Media::Size, 4>;
    static EckenEllipsen Ellipsen(const CornerRadius& r);

    /// The radii, made smaller so that they fit the box.
    CornerRadius Aussen(const Media::Rect& r) const;
    /// The corners inside a border that runs along the inner side of the box.
    EckenEllipsen Innen(const Media::Rect& r, const Thickness& dicke) const;
    static Media::Rect Eingerueckt(const Media::Rect& r, const Thickness& dicke);

    /// The finished outline of a box.
    struct Figur {
        double Left, Top, Right, Bottom;
        EckenEllipsen Ecken;
    };
    static Figur Berechne(const Media::Rect& r, EckenEllipsen ecken);

    /// Writes an outline into one of the figures that the geometry was made with. `rund` says whether they
    /// have round corners; callers pass true unless IstEckig().
    static void Setze(Media::PathGeometry& geometrie, int32_t teilfigur, const Figur& figur, bool rund);
    /// The box with its round corners.
    Ref<Media::PathGeometry> Flaeche(const Media::Rect& r) const;
    /// Makes the geometry the ring of a border: its outer and its inner outline, to be filled by the even-odd
    /// rule.
    void FuelleRing(Media::PathGeometry& geometrie, const Media::Rect& r, const Thickness& dicke,
                    bool rund) const;
};

} // namespace Tervan::UI
