#pragma once

#include "ui/hosts/Systemfarben.h"

#include <optional>

namespace Tervan::UI::Hosts {

/// How the user wants programs to look.
struct SystemDarstellung {
    Media::Color Akzent;
    bool Dunkel = false;
    bool HoherKontrast = false;
    std::u16string Systemschrift;
    std::optional<Themes::Systemfarben> Kontrastfarben; // only with high contrast
    bool BewegungReduziert = false;
    TERVAN_VERBUND(SystemDarstellung, Akzent, Dunkel, HoherKontrast, Systemschrift, Kontrastfarben,
                   BewegungReduziert)
};

} // namespace Tervan::UI::Hosts
