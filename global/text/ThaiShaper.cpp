#include "global/text/ThaiShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

constexpr char32_t SaraAm = 0xE33, Nikhahit = 0xE4D, SaraAa = 0xE32;

/// Marks above the consonant, on which the ring must not stand.
bool IstOberzeichen(char32_t c) {
    return (c >= 0xE47 && c <= 0xE4E) || (c >= 0xE34 && c <= 0xE37) || c == 0xE31;
}

} // namespace

void ThaiShaper::BildeGlyphen(const Schriftlauf& lauf, Glyphenpuffer& glyphen) {
    lauf.BildeGlyphen(glyphen);
    auto ring = static_cast<uint16_t>(lauf.Cmap[Nikhahit]);
    auto aa = static_cast<uint16_t>(lauf.Cmap[SaraAa]);
    if (ring == 0 || aa == 0)
        return;
    for (size_t i = 0; i < glyphen.size(); i++) {
        int32_t quelle = glyphen[i].Quelle;
        if (lauf.Text[size_t(quelle)] != SaraAm)
            continue;
        glyphen.Ersetze(i, 1, 2)[1] = {aa, quelle};
        size_t ort = i++;
        for (; ort > 0 && IstOberzeichen(lauf.Text[size_t(glyphen[ort - 1].Quelle)]); ort--)
            glyphen[ort] = glyphen[ort - 1];
        // The ring belongs to the consonant with whatever it passed.
        glyphen[ort] = {ring, ort + 1 < i ? glyphen[ort].Quelle : quelle};
    }
}

} // namespace Tervan::Global::Text
