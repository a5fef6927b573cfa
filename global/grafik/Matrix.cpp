/*
 * Builds rotations, inverts transforms and writes them as text, for the row vector convention of
 * the header.
 */
#include "global/grafik/Matrix.h"

#include <numbers>

namespace Tervan::Global::Grafik {

Matrix Matrix::CreateRotation(double grad) {
    double bogen = grad * std::numbers::pi / 180, c = std::cos(bogen), s = std::sin(bogen);
    // At 90 degrees this is about {0, 1, -1, 0}, which takes (1, 0) to (0, 1): downwards where y
    // grows downwards.
    return {c, s, -s, c, 0, 0};
}

std::optional<Matrix> Matrix::TryInvert() const {
    double determinante = Determinant();
    if (determinante == 0 || !std::isfinite(determinante))
        return std::nullopt;
    double d = 1 / determinante;
    // The offsets undo the shift in the inverted axes: scales 2 and 4 with offset (6, 8) give
    // scales 0.5 and 0.25 with offset (-3, -2), so (6, 8) returns to (0, 0).
    return Matrix{M22 * d,
                  -M12 * d,
                  -M21 * d,
                  M11 * d,
                  (M21 * OffsetY - M22 * OffsetX) * d,
                  (M12 * OffsetX - M11 * OffsetY) * d};
}

std::u16string Matrix::ToString() const {
    const std::u16string texte[] = {WertText(M11),          WertText(M12),          WertText(M21),
                                    WertText(M22),          WertText(OffsetX),      WertText(OffsetY),
                                    WertText(IsIdentity()), WertText(Determinant())};
    return VerbundText(Typname, u"M11, M12, M21, M22, OffsetX, OffsetY, IsIdentity, Determinant", texte);
}

} // namespace Tervan::Global::Grafik
