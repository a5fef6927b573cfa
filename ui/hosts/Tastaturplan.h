#pragma once

#include "ui/core/eingabe/TexteingabeZustand.h"

namespace Tervan::UI::Hosts::Plattform {

/// Decides when a keyboard on the screen has to appear, where there are no keys.
class Tastaturplan {
public:
    enum class Schritt : uint8_t {
        Keiner,
        Zeige,
        Erneuere, // it is there, but for another kind of text
    };
    Schritt Melde(const Eingabe::TexteingabeZustand& zustand);
    static bool WillTastatur(const Eingabe::TexteingabeZustand& zustand);

private:
    Eingabe::TexteingabeZustand gezeigter_; // that for which the keyboard was last shown
    bool gezeigt_ = false;
    bool unterbrochen_ = false; // by something that wants no keyboard
};

} // namespace Tervan::UI::Hosts::Plattform
