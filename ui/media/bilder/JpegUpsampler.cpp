/*
 * Delivers the rows of one component at picture size, copied or doubled by a triangle filter.
 * Zeile gathers a row from the blocks through LiesZeile, mixes in a neighbouring row if the height
 * is halved too, and widens the result in TriangleRow. Division waits for that last step, so
 * rounding happens once. The component is held by reference and has to outlive the object.
 */
#include "ui/media/bilder/JpegUpsampler.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/speicher/Vektor.h"

namespace Tervan::UI::Media {

namespace {

bool IstHaelfte(int32_t klein, int32_t gross) { return klein > 1 && klein == (gross + 1) / 2; }

/// Twice as many samples as `summen` has. The two biases keep the rounding from drifting to one side.
template <int Teiler>
void TriangleRow(const uint16_t* summen, int32_t anzahl, uint8_t* ziel, int gerade, int ungerade) {
    // Reads one element beyond either end of `summen`. Between 10 and 20 a divisor of 4 gives (30
    // + 20 + 2) / 4 = 13 and (60 + 10 + 1) / 4 = 17 for 12.5 and 17.5, once up and once down.
    Vektorisiert([=](auto) {
        for (int32_t i = 0; i < anzahl; i++) {
            ziel[2 * i] = static_cast<uint8_t>(uint16_t(3 * summen[i] + summen[i - 1] + gerade) / Teiler);
            ziel[2 * i + 1] =
                static_cast<uint8_t>(uint16_t(3 * summen[i] + summen[i + 1] + ungerade) / Teiler);
        }
    });
}

} // namespace

JpegUpsampler::JpegUpsampler(const JpegComponent& component, int32_t breite, int32_t hoehe)
    : k_(component), waagerecht_(k_.Breite != breite || k_.Hoehe != hoehe), senkrecht_(k_.Hoehe != hoehe),
      nah_(8 * k_.Spalten) {
    // waagerecht_ is set if either size differs, as the height is doubled only together with the
    // width.
    if (!waagerecht_)
        return;
    if (!IstHaelfte(k_.Breite, breite) || (senkrecht_ && !IstHaelfte(k_.Hoehe, hoehe)))
        throw NotSupportedException(
            Verbinde(u"Eine Komponente von ", k_.Breite, u"x", k_.Hoehe, u" auf ", breite, u"x", hoehe,
                     u" hochzurechnen wird nicht unterstuetzt - nur 4:4:4, 4:2:2 und 4:2:0."));
    fern_.resize(nah_.size());
    summen_.resize(k_.Breite + 2);
    doppelt_.resize(2 * k_.Breite);
}

void JpegUpsampler::LiesZeile(int32_t y, std::vector<uint8_t>& ziel) const {
    y = std::clamp(y, 0, k_.Hoehe - 1);
    // Samples lie block after block: y = 13 is row 5 of block row 1, at offset 40 in each block.
    const uint8_t* block = &k_.Samples[k_.Ort(0, y / 8)] + y % 8 * 8;
    for (int32_t i = 0; i < k_.Spalten; i++)
        std::memcpy(&ziel[8 * i], block + 64 * i, 8);
}

const uint8_t* JpegUpsampler::Zeile(int32_t y) {
    LiesZeile(senkrecht_ ? y / 2 : y, nah_);
    if (!waagerecht_)
        return nah_.data();
    uint16_t* summen = summen_.data() + 1;
    if (senkrecht_) {
        // Even rows lean on the one above, odd ones on the one below: y = 5 mixes rows 2 and 3.
        // For y = 0 this asks for -1, which LiesZeile clamps.
        LiesZeile(y % 2 == 0 ? y / 2 - 1 : y / 2 + 1, fern_);
        for (int32_t i = 0; i < k_.Breite; i++)
            summen[i] = static_cast<uint16_t>(3 * nah_[i] + fern_[i]);
    } else {
        std::copy_n(nah_.data(), k_.Breite, summen);
    }
    summen[-1] = summen[0];
    summen[k_.Breite] = summen[k_.Breite - 1];
    if (senkrecht_)
        TriangleRow<16>(summen, k_.Breite, doppelt_.data(), 8, 7);
    else
        TriangleRow<4>(summen, k_.Breite, doppelt_.data(), 1, 2);
    return doppelt_.data();
}

} // namespace Tervan::UI::Media
