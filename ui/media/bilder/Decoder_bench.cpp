/*
 * Measures the PNG and JPEG decoders against libpng and libjpeg on the same 4000 by 3000 picture.
 * Foto computes the picture once, Fotobyte serves its bytes to the encoders, and Lauf times only
 * the decoding, because the encoded file is ready before its loop starts.
 */
#include "ui/media/bilder/JpegDecoder.h"
#include "ui/media/bilder/PngDecoder.h"
#include "ui/media/bilder/Vergleich.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>

namespace Tervan::UI::Media {

namespace {

constexpr int Breite = 4000, Hoehe = 3000;

/// Soft shapes of all sizes and a little noise: compresses about like a photograph.
Daten Foto() {
    Daten rgb(size_t{3} * Breite * Hoehe);
    // A fixed seed, so that every run compresses the same picture.
    uint32_t zufall = 1;
    for (int y = 0; y < Hoehe; y++)
        for (int x = 0; x < Breite; x++)
            for (int k = 0; k < 3; k++) {
                double wert = 128;
                // Four waves of strength 60, 30, 15 and 7 keep the value within 128 ± 112. The
                // noise adds 0 to 7, so results stay between 16 and 247.
                for (int groesse = 1024, staerke = 60; groesse >= 16; groesse /= 4, staerke /= 2)
                    wert += staerke * std::sin(x * 5.0 / groesse + k) *
                            std::cos(y * 7.0 / groesse + x * 1.0 / groesse);
                zufall = zufall * 1664525 + 1013904223;
                rgb[(size_t(y) * Breite + x) * 3 + k] = std::clamp<int>(wert + (zufall >> 29), 0, 255);
            }
    return rgb;
}

// `i` counts bytes within a row, not pixels: channel k of pixel x is at 3 * x + k.
uint8_t Fotobyte(int i, int y) {
    static const Daten foto = Foto();
    return foto[size_t(y) * Breite * 3 + i];
}

void Lauf(benchmark::State& state, const Daten& datei, auto lies) {
    for (auto _ : state)
        benchmark::DoNotOptimize(lies(datei));
    // The counter is given for one iteration, 12 megapixels; the library scales it by iterations
    // and time. At 100 ms a picture it shows 120.
    state.counters["Megapixels/s"] =
        benchmark::Counter(Breite * Hoehe * 1e-6, benchmark::Counter::kIsIterationInvariantRate);
}

const Daten& Png() {
    static const Daten datei = SchreibePng({.Breite = Breite, .Hoehe = Hoehe}, Fotobyte);
    return datei;
}

Daten Jpeg(int64_t abtastung, bool progressiv) {
    int faktor = static_cast<int>(abtastung);
    return SchreibeJpeg(
        {.H = faktor, .V = faktor, .Progressiv = progressiv, .Breite = Breite, .Hoehe = Hoehe}, Fotobyte);
}

} // namespace

static void PngWir(benchmark::State& state) { Lauf(state, Png(), PngDecoder::Decode); }
static void PngLibpng(benchmark::State& state) { Lauf(state, Png(), LiesMitLibpng); }
BENCHMARK(PngWir)->Unit(benchmark::kMillisecond);
BENCHMARK(PngLibpng)->Unit(benchmark::kMillisecond);

static void JpegWir(benchmark::State& state) {
    Lauf(state, Jpeg(state.range(0), state.range(1)),
         [](const Daten& datei) { return JpegDecoder::ParseFrame(datei).ToImage(); });
}
// JDCT_ISLOW selects libjpeg's accurate integer transform, not one of its faster approximations.
static void JpegTurbo(benchmark::State& state) {
    Lauf(state, Jpeg(state.range(0), state.range(1)),
         [](const Daten& datei) { return LiesMitLibjpeg(datei, JDCT_ISLOW); });
}
// Four runs: sampling factor 1 or 2 in both directions, each with and without progressive coding.
// JpegTurbo needs the same arguments for the rows to be comparable.
BENCHMARK(JpegWir)
    ->ArgNames({"sampling", "progressive"})
    ->ArgsProduct({{1, 2}, {0, 1}})
    ->Unit(benchmark::kMillisecond);
BENCHMARK(JpegTurbo)
    ->ArgNames({"sampling", "progressive"})
    ->ArgsProduct({{1, 2}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

} // namespace Tervan::UI::Media
