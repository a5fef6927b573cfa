#pragma once

#include "ui/hosts/SystemDarstellung.h"

namespace Tervan::UI::Hosts::Windows {

/// Reads how the user wants programs to look. What the system doesn't say is as it
/// is where nobody has changed anything.
struct Systemdarstellung {
    static SystemDarstellung Lies();
    /// `farbe` gives the system's colours by their numbers.
    static Themes::Systemfarben Kontrastfarben(uint32_t (*farbe)(int));
    static Media::Color AusColorref(uint32_t farbe);
};

} // namespace Tervan::UI::Hosts::Windows
