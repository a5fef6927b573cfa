/*
 * Points, sizes and rectangles in double precision, the base for the matrices and the path code. A
 * rectangle stores its corner and its extents and derives the other edges on each call, so these
 * can't disagree with it. Nothing here rejects NaN or infinity; callers ask IstEndlich for that.
 */
#pragma once

#include "basis/objekte/Wert.h"

namespace Tervan::Global::Grafik {

struct Point {
    double X = 0, Y = 0;
    TERVAN_VERBUND(Point, X, Y)

    bool IstEndlich() const { return std::isfinite(X) && std::isfinite(Y); }

    friend constexpr Point operator+(Point a, Point b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Point operator-(Point a, Point b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Point operator*(double faktor, Point p) { return {faktor * p.X, faktor * p.Y}; }
};

struct Size {
    double Width = 0, Height = 0;
    TERVAN_VERBUND(Size, Width, Height)
};

struct Rect {
    // The default is an empty rectangle at the origin, so it can start off a chain of Union calls.
    double X = 0, Y = 0, Width = 0, Height = 0;
    TERVAN_VERBUND(Rect, X, Y, Width, Height)

    constexpr double Left() const { return X; }
    constexpr double Top() const { return Y; }
    constexpr double Right() const { return X + Width; }
    constexpr double Bottom() const { return Y + Height; }
    /// Also true for negative and NaN extents.
    constexpr bool IsEmpty() const { return !(Width > 0 && Height > 0); }
    bool IstEndlich() const {
        return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Width) && std::isfinite(Height);
    }

    /// The right and the bottom edge lie outside.
    constexpr bool Contains(Point p) const { return X <= p.X && p.X < Right() && Y <= p.Y && p.Y < Bottom(); }
    /// The smallest rectangle around both. An empty one adds nothing.
    constexpr Rect Union(const Rect& anderes) const {
        // If both are empty, the other one comes back as it is, with its position.
        if (IsEmpty())
            return anderes;
        if (anderes.IsEmpty())
            return *this;
        double links = Min(X, anderes.X), oben = Min(Y, anderes.Y);
        // Extents are measured from the new corner: {1, 2, 3, 4} and {0, 3, 1, 10} reach to 4 and
        // 13, which gives {0, 2, 4, 11}.
        return {links, oben, Max(Right(), anderes.Right()) - links, Max(Bottom(), anderes.Bottom()) - oben};
    }

    std::u16string ToString() const;
};

} // namespace Tervan::Global::Grafik
