#pragma once

#include "global/grafik/Rect.h"

namespace Tervan::Global::Grafik {

/// An affine transform of row vectors: x' = x·M11 + y·M21 + OffsetX. The
/// identity, unless told otherwise.
struct Matrix {
    double M11 = 1, M12 = 0, M21 = 0, M22 = 1, OffsetX = 0, OffsetY = 0;
    TERVAN_VERBUND(Matrix, M11, M12, M21, M22, OffsetX, OffsetY)

    static constexpr Matrix CreateTranslation(double x, double y) { return {1, 0, 0, 1, x, y}; }
    static constexpr Matrix CreateScale(double x, double y) { return {x, 0, 0, y, 0, 0}; }
    /// Clockwise on the screen.
    static Matrix CreateRotation(double grad);

    constexpr bool IsIdentity() const { return *this == Matrix(); }
    bool IstEndlich() const {
        return std::isfinite(M11) && std::isfinite(M12) && std::isfinite(M21) && std::isfinite(M22) &&
               std::isfinite(OffsetX) && std::isfinite(OffsetY);
    }
    constexpr double Determinant() const { return M11 * M22 - M12 * M21; }

    constexpr Point Transform(Point p) const {
        return {p.X * M11 + p.Y * M21 + OffsetX, p.X * M12 + p.Y * M22 + OffsetY};
    }
    /// Applies a first, then b.
    friend constexpr Matrix operator*(const Matrix& a, const Matrix& b) {
        return {a.M11 * b.M11 + a.M12 * b.M21,
                a.M11 * b.M12 + a.M12 * b.M22,
                a.M21 * b.M11 + a.M22 * b.M21,
                a.M21 * b.M12 + a.M22 * b.M22,
                a.OffsetX * b.M11 + a.OffsetY * b.M21 + b.OffsetX,
                a.OffsetX * b.M12 + a.OffsetY * b.M22 + b.OffsetY};
    }
    /// Nothing when the determinant is 0 or not finite; there is no tolerance.
    std::optional<Matrix> TryInvert() const;

    std::u16string ToString() const;
};

} // namespace Tervan::Global::Grafik
