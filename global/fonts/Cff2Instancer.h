#pragma once

#include "basis/speicher/Bytes.h"

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// Makes plain fonts of variable ones with a `CFF2` table. The result has outlines,
/// advances and characters: enough to draw and to embed, not to shape.
class Cff2Instancer {
public:
    /// `koordinaten` are normalised, one for each axis. Damaged data raise an
    /// InvalidDataException or a range error.
    static Bytes Instantiate(const TrueTypeFont& font, std::span<const double> koordinaten);
};

} // namespace Tervan::Global::Fonts
