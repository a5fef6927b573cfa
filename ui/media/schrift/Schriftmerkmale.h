#pragma once

#include "basis/objekte/Wert.h"

namespace Tervan::Global::Fonts {
class TrueTypeFont;
}

namespace Tervan::UI::Media {

/// What tells the faces of a family apart. Reading it costs next to nothing, so that
/// all installed fonts can be listed before the first text is shown.
struct Schriftmerkmale {
    std::u16string Familie;
    std::u16string Stil;
    int Gewicht = 400; // 1 to 1000
    int Breite = 5;    // 1, the narrowest, to 9
    bool Kursiv = false;
    TERVAN_VERBUND(Schriftmerkmale, Familie, Stil, Gewicht, Breite, Kursiv)

    static Schriftmerkmale Lies(const Global::Fonts::TrueTypeFont& font);

    /// What the width classes mean in per cent of the normal width.
    static double BreiteInProzent(int klasse);
    static int BreiteAusProzent(double prozent);
};

} // namespace Tervan::UI::Media
