#pragma once

#include "ui/media/schrift/Schriftmerkmale.h"

#include <compare>

namespace Tervan::UI::Media {

/// What the text asks of a face within its family.
struct Schriftwunsch {
    int Gewicht = 400;
    int Breite = 5;
    bool Kursiv = false;
    auto operator<=>(const Schriftwunsch&) const = default;
};

/// How badly a face serves a wish, first by width, then by style, then by weight. The
/// face with the smallest value is the one to take.
struct Schriftabstand {
    Schriftabstand(const Schriftmerkmale& schrift, const Schriftwunsch& wunsch);

    int Breite;
    bool Stil;
    int Gewicht;
    auto operator<=>(const Schriftabstand&) const = default;
};

} // namespace Tervan::UI::Media
