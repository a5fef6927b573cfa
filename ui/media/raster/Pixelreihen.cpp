/*
 * Builds the same pixel loops once for each instruction set, lists those the processor can run and
 * takes the last as the best. Grundgerade::Von derives a line for one colour on one ground, then
 * tries it with these loops on every mask byte before it may be used.
 */
#include "ui/media/raster/Pixelreihen.h"

#include <numeric>

#ifdef __x86_64__
#include <immintrin.h>
#endif

namespace Tervan::UI::Raster {

namespace {

#define SATZ Grundsatz
#define BEFEHLE
#define BREITE 16
#include "ui/media/raster/Pixelkerne.h"
#undef SATZ
#undef BEFEHLE
#undef BREITE

#ifdef __x86_64__
#define SATZ Avx2
#define BEFEHLE [[gnu::target("avx2")]]
#define BREITE 32
#include "ui/media/raster/Pixelkerne.h"
#undef SATZ
#undef BEFEHLE
#undef BREITE

#define SATZ Avx512
#define BEFEHLE [[gnu::target("avx512bw,avx512vl")]]
#define BREITE 64
#include "ui/media/raster/Pixelkerne.h"
#endif

std::vector<const Pixelreihen*> Waehle() {
    std::vector<const Pixelreihen*> saetze{&Grundsatz::Reihen};
#ifdef __x86_64__
    if (__builtin_cpu_supports("avx2"))
        saetze.push_back(&Avx2::Reihen);
    // Both are asked for because the set is compiled with both; it comes last so that Beste
    // prefers it.
    if (__builtin_cpu_supports("avx512bw") && __builtin_cpu_supports("avx512vl"))
        saetze.push_back(&Avx512::Reihen);
#endif
    return saetze;
}

} // namespace

std::span<const Pixelreihen* const> Pixelreihen::Alle() {
    static const std::vector<const Pixelreihen*> saetze = Waehle();
    return saetze;
}

const Pixelreihen& Pixelreihen::Beste() { return *Alle().back(); }

Grundgerade Grundgerade::Von(uint32_t grund, Media::Color farbe) {
    Grundgerade gerade{grund};
    const int32_t ziel[] = {farbe.B, farbe.G, farbe.R, 255};
    for (int kanal = 0; kanal < 4; kanal++) {
        int64_t anfang = grund >> 8 * kanal & 255, weg = farbe.A * (ziel[kanal] - anfang);
        gerade.Anfang[kanal] = static_cast<uint32_t>((anfang << 24) + (1 << 23));
        // A falling channel has a negative slope, which wraps and still adds up right modulo 2^32.
        // From 0 to 255 at full alpha, weg is 65025 and the slope 2^24: one level for each mask
        // step.
        gerade.Steigung[kanal] = static_cast<uint32_t>(std::llround(std::ldexp(weg / (255. * 255), 24)));
    }

    constexpr int32_t alle = 256;
    std::array<uint32_t, alle> nachRegel, nachGerade;
    nachRegel.fill(grund);
    nachGerade.fill(grund);
    std::array<uint8_t, alle> maske;
    std::iota(maske.begin(), maske.end(), 0);
    auto stemple = [&](auto& pixel) {
        Abdruck abdruck{pixel.data(), maske.data(), alle, alle, 1};
        Pixelreihen::Beste().Stemple({&abdruck, 1}, alle, farbe, gerade);
    };
    // Gilt is still false here, so these pixels come from the rule and serve as the measure.
    stemple(nachRegel);
    auto gleich = [](const auto& a) { return a[0] == a[1] && a[1] == a[2]; };
    gerade.Gilt = true;
    gerade.Grau = gleich(gerade.Anfang) && gleich(gerade.Steigung) && grund >> 24 == 255;
    stemple(nachGerade);
    // A single differing pixel among the 256 rules the line out.
    gerade.Gilt = nachRegel == nachGerade;
    return gerade;
}

} // namespace Tervan::UI::Raster
