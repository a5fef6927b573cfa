#pragma once

#include "basis/speicher/Bytes.h"
#include "global/fonts/Tag.h"

#include <map>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// A direction in which a variable font can change, in the units that users see:
/// weight 100 to 900, width in per cent.
struct VariationAxis {
    Fonts::Tag Tag;
    double Min = 0;
    double Default = 0;
    double Max = 0;
    bool operator==(const VariationAxis&) const = default;
};

class VariableFont {
public:
    static bool IsVariable(const TrueTypeFont& font);
    /// In the order of the font; none for a font that is not variable.
    static std::vector<VariationAxis> Axes(const TrueTypeFont& font);

    /// The file of a plain font for these axis values. Axes without a value keep their default.
    /// A font that is not variable, or is damaged, raises an InvalidDataException.
    static Bytes Instantiate(const TrueTypeFont& font, const std::map<Tag, double>& werte);
};

} // namespace Tervan::Global::Fonts
