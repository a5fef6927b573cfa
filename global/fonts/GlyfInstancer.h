#pragma once

#include "basis/speicher/Bytes.h"

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// Makes plain fonts of variable ones with TrueType outlines.
class GlyfInstancer {
public:
    /// `koordinaten` are normalised, one for each axis. Damaged data raise a range error.
    static Bytes Instantiate(const TrueTypeFont& font, std::span<const double> koordinaten);
};

} // namespace Tervan::Global::Fonts
