#include "ui/media/raster/Pixelreihen.h"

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

} // namespace Tervan::UI::Raster
