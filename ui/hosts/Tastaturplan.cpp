#include "ui/hosts/Tastaturplan.h"

#include <utility>

namespace Tervan::UI::Hosts::Plattform {

using Eingabe::TexteingabeZustand;

bool Tastaturplan::WillTastatur(const TexteingabeZustand& zustand) {
    return zustand.Aktiv && zustand.Tastatur != Eingabe::Tastaturart::Keine;
}

Tastaturplan::Schritt Tastaturplan::Melde(const TexteingabeZustand& zustand) {
    if (!WillTastatur(zustand)) {
        unterbrochen_ = unterbrochen_ || gezeigt_;
        return Schritt::Keiner;
    }
    TexteingabeZustand vorher = std::exchange(gezeigter_, zustand);
    const bool unterbrochen = std::exchange(unterbrochen_, false);
    if (!std::exchange(gezeigt_, true))
        return Schritt::Zeige;
    vorher.Caret = zustand.Caret; // moves all the time
    return unterbrochen || vorher != zustand ? Schritt::Erneuere : Schritt::Keiner;
}

} // namespace Tervan::UI::Hosts::Plattform
