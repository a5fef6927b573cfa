#pragma once

#include "global/grafik/Matrix.h"

#include <string_view>

namespace Tervan::Global::Svg {

struct SvgLength {
    /// A length such as "2mm" in user units, 96 to the inch. 100 % are the `reference`. Anything else is an
    /// InvalidDataException, units of the font as well.
    static double ParseUserUnits(std::u16string_view text, double reference);
};

struct SvgTransformParser {
    /// The `transform` attribute; the identity for a blank one. Raises an InvalidDataException for faults.
    static Grafik::Matrix Parse(std::u16string_view text);
};

/// Nothing for a matrix that leaves next to no area.
std::optional<Grafik::Matrix> Umkehrung(const Grafik::Matrix& matrix);

} // namespace Tervan::Global::Svg
