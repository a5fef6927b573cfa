#pragma once

#include "ui/media/Color.h"

namespace Tervan::UI::Controls {

/// What people call a colour.
class Farbnamen {
public:
    /// In "de", "en", "fr" or "it"; in German for every other code.
    static std::u16string Name(const Media::HsvColor& farbe, std::u16string_view sprache);
};

class Farbpalette {
public:
    /// Ten hues, from pale to dark, and the greys.
    static std::vector<Media::Color> Standard();
    /// The colour for people who do not see it: "Rot, #FF0000".
    static std::u16string Beschreibung(Media::Color farbe);
};

} // namespace Tervan::UI::Controls
