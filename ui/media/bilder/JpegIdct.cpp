/*
 * Computes the inverse cosine transform of an 8 x 8 block in two passes of weighted sums over the
 * table Basis, first along the rows of coefficients, then across them. Transform hands over to
 * TransformMit with a vector width fixed at compile time; there the block is dequantized, summed,
 * rounded and shifted in level. Transforming changes nothing in the object, so one serves many
 * blocks.
 */
#include "ui/media/bilder/JpegIdct.h"

#include "basis/speicher/Vektor.h"

#include <cstring>

namespace Tervan::UI::Media {

namespace {

/// Basis[u][x] = 0.5 * C(u) * cos((2x + 1) * u * pi / 16)
alignas(32) constexpr std::array<std::array<float, 8>, 8> Basis = [] {
    // cos(n * pi / 16) for a quarter turn; the rest follows by symmetry.
    constexpr double Viertel[] = {1.0,
                                  0.98078528040323044913,
                                  0.92387953251128675613,
                                  0.83146961230254523708,
                                  0.70710678118654752440,
                                  0.55557023301960222474,
                                  0.38268343236508977173,
                                  0.19509032201612826785,
                                  0.0};
    std::array<std::array<float, 8>, 8> basis{};
    for (int u = 0; u < 8; u++)
        for (int x = 0; x < 8; x++) {
            // Beyond half a turn the cosine runs backwards, and its second quarter is the negative
            // mirror of the first. For u = 7 and x = 3, 49 becomes 17, then 15, and the result is
            // -Viertel[1].
            int n = (2 * x + 1) * u % 32;
            n = n > 16 ? 32 - n : n;
            double cosinus = n > 8 ? -Viertel[16 - n] : Viertel[n];
            basis[u][x] = static_cast<float>(0.5 * (u == 0 ? 0.70710677 : 1.0) * cosinus);
        }
    return basis;
}();

using Floats4 = float __attribute__((vector_size(16)));
using Floats8 = float __attribute__((vector_size(32)));

/// Eight floats in vectors of N.
template <int N>
struct Acht {
    std::conditional_t<N == 4, Floats4, Floats8> Teil[8 / N];

    // Both sides have 32 bytes, whether in one vector or in two, as bit_cast demands.
    static Acht Aus(const std::array<float, 8>& werte) { return std::bit_cast<Acht>(werte); }
    void Setze(const Acht& a, float faktor) {
        for (int i = 0; i < 8 / N; i++)
            Teil[i] = a.Teil[i] * faktor;
    }
    void Addiere(const Acht& a, float faktor) {
        for (int i = 0; i < 8 / N; i++)
            Teil[i] += a.Teil[i] * faktor;
    }
};

} // namespace

JpegIdct::JpegIdct(std::span<const uint16_t, 64> tabelle, int precision) : precision_(precision) {
    for (int i = 0; i < 64; i++)
        tabelle_[i] = tabelle[i];
}

void JpegIdct::Transform(const int16_t* block, uint8_t* samples) const {
    Vektorisiert([=, this](auto n) { TransformMit<n>(block, samples); });
}

template <int N>
void JpegIdct::TransformMit(const int16_t* block, uint8_t* samples) const {
    // High frequencies are mostly zero. Leaving out what adds zero changes no sum.
    uint64_t halbzeilen[8][2];
    std::memcpy(halbzeilen, block, sizeof halbzeilen);
    int belegt = 8;
    // Stops at one row, as zeilen[0] is read below even for an empty block.
    while (belegt > 1 && (halbzeilen[belegt - 1][0] | halbzeilen[belegt - 1][1]) == 0)
        belegt--;
    float werte[64];
    for (int i = 0; i < 8 * belegt; i++)
        werte[i] = static_cast<float>(block[i]) * tabelle_[i];

    Acht<N> zeilen[8];
    for (int v = 0; v < belegt; v++) {
        Acht<N> summe;
        summe.Setze(Acht<N>::Aus(Basis[0]), werte[8 * v]);
        for (int u = 1; u < 8; u++)
            summe.Addiere(Acht<N>::Aus(Basis[u]), werte[8 * v + u]);
        zeilen[v] = summe;
    }
    float summen[64];
    for (int y = 0; y < 8; y++) {
        Acht<N> summe;
        summe.Setze(zeilen[0], Basis[0][y]);
        for (int v = 1; v < belegt; v++)
            summe.Addiere(zeilen[v], Basis[v][y]);
        std::memcpy(summen + 8 * y, &summe, sizeof summe);
    }

    // A block with nothing but a DC value of 80 after dequantization sums to 80 / 8 = 10 and gives
    // 138. At 12 bits a sum of 100 gives 2148 >> 4 = 134. Without the bounds, the cast to a byte
    // would wrap.
    if (precision_ == 8)
        for (int i = 0; i < 64; i++)
            samples[i] = static_cast<uint8_t>(NaechsteGanze(summen[i], -128, 127) + 128);
    else
        for (int i = 0; i < 64; i++)
            samples[i] = static_cast<uint8_t>((NaechsteGanze(summen[i], -2048, 2047) + 2048) >> 4);
}

} // namespace Tervan::UI::Media
