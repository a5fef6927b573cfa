#include "ui/hosts/IHostWindow.h"

#include "basis/Arithmetik.h"

namespace Tervan::UI::Hosts {

Media::Size FensterOptionen::BegrenzteGroesse() const {
    auto begrenze = [](double laenge, double vorgabe) {
        return std::isfinite(laenge) ? Begrenze(laenge, 1.0, 100'000.0) : vorgabe;
    };
    return {begrenze(Breite, 800), begrenze(Hoehe, 600)};
}

} // namespace Tervan::UI::Hosts
