#include "global/text/ThaiShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

/// Lao has the same letters in the same places, one block further.
constexpr char32_t Laotisch = 0x80;
constexpr char32_t SaraAm = 0xE33, Nikhahit = 0xE4D, SaraAa = 0xE32;

/// Marks above the consonant, on which the ring must not stand.
bool IstOberzeichen(char32_t c) {
    c &= ~Laotisch;
    return (c >= 0xE47 && c <= 0xE4E) || (c >= 0xE34 && c <= 0xE37) || c == 0xE31 || c == 0xE3B;
}

} // namespace

void ThaiShaper::BildeGlyphen(const Schriftlauf& lauf, Glyphenpuffer& glyphen) {
    lauf.BildeGlyphen(glyphen);
    for (size_t i = 0; i < glyphen.size(); i++) {
        int32_t quelle = glyphen[i].Quelle;
        char32_t zeichen = lauf.Text[size_t(quelle)], block = zeichen & Laotisch;
        if ((zeichen & ~Laotisch) != SaraAm)
            continue;
        auto ring = static_cast<uint16_t>(lauf.Cmap[Nikhahit + block]);
        auto aa = static_cast<uint16_t>(lauf.Cmap[SaraAa + block]);
        if (ring == 0 || aa == 0)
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
