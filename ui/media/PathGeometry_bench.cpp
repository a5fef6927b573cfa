/*
 * Measures how long path text takes to parse and how long a point test takes on the parsed shapes.
 * Both benchmarks run over the same small table of symbols, so their results refer to the same
 * shapes.
 */
#include "ui/media/PathGeometry.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Media {
namespace {

constexpr std::u16string_view Symbole[] = {
    u"M7 1a6 6 0 1 0 0 12 6 6 0 1 0 0-12zM7 3a4 4 0 1 1 0 8 4 4 0 1 1 0-8zM10 8l-2 2 6 6 2-2z",
    u"M 2.5 3.25 C 2.5 2.559 3.059 2 3.75 2 L 12.25 2 C 12.941 2 13.5 2.559 13.5 3.25 L 13.5 12.75 "
    u"C 13.5 13.441 12.941 14 12.25 14 L 3.75 14 C 3.059 14 2.5 13.441 2.5 12.75 Z",
    u"m8.000113 1.500207c-1.250031 3.125407-3.375019 5.250308-6.500021 6.500409 3.125002 1.250031 "
    u"5.250013 3.375046 6.500021 6.500013 1.250008-3.124967 3.375019-5.249982 6.500021-6.500013z",
};

void LiesSymbole(benchmark::State& zustand) {
    // Sums over all iterations, because SetBytesProcessed takes the total of the run and not of
    // one pass.
    size_t zeichen = 0;
    for (auto _ : zustand)
        for (auto text : Symbole) {
            benchmark::DoNotOptimize(PathGeometry::Parse(text));
            zeichen += text.size();
        }
    zustand.SetBytesProcessed(zeichen);
}
BENCHMARK(LiesSymbole);

void TrefferInSymbolen(benchmark::State& zustand) {
    // Parsed before the timed loop, so that the time covers Contains alone.
    std::vector<Ref<PathGeometry>> symbole;
    for (auto text : Symbole)
        symbole.push_back(PathGeometry::Parse(text));
    for (auto _ : zustand)
        for (auto& symbol : symbole)
            benchmark::DoNotOptimize(symbol->Contains({7.5, 6.5}));
    // One pass tests the point against each symbol, so three items count per iteration.
    zustand.SetItemsProcessed(zustand.iterations() * std::size(Symbole));
}
BENCHMARK(TrefferInSymbolen);

} // namespace
} // namespace Tervan::UI::Media
