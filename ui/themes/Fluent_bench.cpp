#include "ui/themes/Fluent.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Themes {
namespace {

void NeuesTheme(benchmark::State& state) {
    for (uint32_t i = 0; auto _ : state)
        benchmark::DoNotOptimize(Fluent::Erzeuge(false, Media::Color{255, uint8_t(i++), uint8_t(i >> 8), 0}));
}
BENCHMARK(NeuesTheme);

} // namespace
} // namespace Tervan::UI::Themes
