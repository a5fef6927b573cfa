#pragma once

#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Media {

struct Schriftvariationen {
    /// Reads axes and their values as style sheets write them: "'wght' 650, 'slnt' -10". What makes no
    /// sense is left out.
    static Achswerte Lies(std::u16string_view text);
};

} // namespace Tervan::UI::Media
