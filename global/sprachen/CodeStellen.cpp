#include "global/sprachen/CodeStellen.h"

#include <algorithm>

namespace Tervan::Global::Sprachen {

void CodeStellen::Fuege(int32_t von, int32_t altLaenge, int32_t neuLaenge) {
    int32_t versatz = 0;
    if (!stellen_.empty()) {
        CodeStelle& letzte = stellen_.back();
        if (letzte.Von + letzte.AltLaenge == von) {
            letzte.AltLaenge += altLaenge;
            letzte.NeuLaenge += neuLaenge;
            return;
        }
        versatz = letzte.Versatz + letzte.NeuLaenge - letzte.AltLaenge;
    }
    stellen_.push_back({von, altLaenge, neuLaenge, versatz});
}

CodeStellen CodeStellen::Umkehrung() const {
    CodeStellen zurueck = *this;
    for (CodeStelle& s : zurueck.stellen_)
        s = {s.Von + s.Versatz, s.NeuLaenge, s.AltLaenge, -s.Versatz};
    return zurueck;
}

bool CodeStellen::Passen(int32_t von, int32_t bis, size_t neuLaenge) const {
    if (stellen_.empty())
        return false;
    const CodeStelle& letzte = stellen_.back();
    return stellen_.front().Von >= von && letzte.Von + letzte.AltLaenge <= bis &&
           bis - von + letzte.Versatz + letzte.NeuLaenge - letzte.AltLaenge == int64_t(neuLaenge);
}

int32_t CodeStellen::Anfang(int32_t ort) const {
    const auto danach = std::ranges::upper_bound(stellen_, ort, {}, &CodeStelle::Von);
    if (danach == stellen_.begin())
        return ort;
    const CodeStelle& s = danach[-1];
    return s.Versatz + (ort < s.Von + s.AltLaenge ? s.Von : ort + s.NeuLaenge - s.AltLaenge);
}

int32_t CodeStellen::Ende(int32_t ort) const {
    const auto danach = std::ranges::lower_bound(stellen_, ort, {}, &CodeStelle::Von);
    if (danach == stellen_.begin())
        return ort;
    const CodeStelle& s = danach[-1];
    return s.Versatz + s.NeuLaenge + (ort < s.Von + s.AltLaenge ? s.Von : ort - s.AltLaenge);
}

} // namespace Tervan::Global::Sprachen
