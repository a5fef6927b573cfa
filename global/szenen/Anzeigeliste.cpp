/*
 * Turns grey, RGB or CMYK components from 0 to 1 into 8 bit RGB.
 */
#include "global/szenen/Anzeigeliste.h"

namespace Tervan::Global::Szenen {

AnzeigeFarbe AnzeigeFarbe::Aus(std::span<const double> k) {
    auto kanal = [](double wert) {
        // Infinity and NaN become 0, not 255.
        const double anteil = IstEndlich(wert) && wert > 0 ? std::min(wert, 1.0) : 0;
        return static_cast<uint8_t>(RundeWeg(anteil * 255));
    };
    switch (k.size()) {
    case 1:
        return {kanal(k[0]), kanal(k[0]), kanal(k[0])};
    case 3:
        return {kanal(k[0]), kanal(k[1]), kanal(k[2])};
    case 4:
        // CMYK 0, 1, 1, 0.5 leaves 0.5 of red, 127.5 before rounding.
        return {kanal((1 - k[0]) * (1 - k[3])), kanal((1 - k[1]) * (1 - k[3])),
                kanal((1 - k[2]) * (1 - k[3]))};
    default:
        return {};
    }
}

} // namespace Tervan::Global::Szenen
