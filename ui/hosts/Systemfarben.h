#pragma once

#include "ui/media/Color.h"

namespace Tervan::UI::Themes {

/// The colours of the system while it shows high contrast.
struct Systemfarben {
    Media::Color Fenster, FensterText, Hervorhebung, HervorhebungText, Schaltflaeche, SchaltflaecheText,
        Verweis, TextAus;
    TERVAN_VERBUND(Systemfarben, Fenster, FensterText, Hervorhebung, HervorhebungText, Schaltflaeche,
                   SchaltflaecheText, Verweis, TextAus)
    std::u16string ToString() const;

    /// By the brightness of the windows' background.
    constexpr bool IstDunkel() const {
        return 0.2126 * Fenster.R + 0.7152 * Fenster.G + 0.0722 * Fenster.B < 128;
    }
};

} // namespace Tervan::UI::Themes
