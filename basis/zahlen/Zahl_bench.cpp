/*
 * Times the writing and reading of the same thousand doubles, with this library beside
 * std::to_chars and std::strtod. Each benchmark goes through the whole array in one iteration and
 * reports its length as items, so the rates count single numbers. The texts for reading are built
 * before the timed loop.
 */
#include "basis/zahlen/Zahl.h"

#include <benchmark/benchmark.h>
#include <charconv>
#include <random>

namespace Tervan {
namespace {

const Kultur& invariant = Kultur::Invariant();

/// Half random coordinates of a drawing, half numbers with all their digits.
const std::vector<double> zahlen = [] {
    // The fixed seed gives the same numbers on each run, so results can be compared.
    std::mt19937 zufall(1);
    std::vector<double> zahlen;
    for (int i = 0; i < 500; i++) {
        // At most two decimal places, from 0.00 to 1999.99: 123456 becomes 1234.56.
        zahlen.push_back(static_cast<int>(zufall() % 200000) / 100.0);
        zahlen.push_back(zufall() / 1e7 * (zufall() + 1.0));
    }
    return zahlen;
}();

void NachText(benchmark::State& zustand) {
    std::u16string text;
    for (auto _ : zustand)
        for (double zahl : zahlen) {
            // Clearing keeps the capacity, so later rounds measure the conversion rather than
            // allocation.
            text.clear();
            HaengeZahlAn(text, zahl, invariant);
            benchmark::DoNotOptimize(text.data());
        }
    zustand.SetItemsProcessed(zustand.iterations() * zahlen.size());
}
BENCHMARK(NachText);

void NachTextToChars(benchmark::State& zustand) {
    char puffer[32];
    for (auto _ : zustand)
        for (double zahl : zahlen)
            benchmark::DoNotOptimize(std::to_chars(puffer, std::end(puffer), zahl));
    zustand.SetItemsProcessed(zustand.iterations() * zahlen.size());
}
BENCHMARK(NachTextToChars);

void VonText(benchmark::State& zustand) {
    std::vector<std::u16string> texte;
    for (double zahl : zahlen)
        texte.push_back(ZahlText(zahl, invariant));
    for (auto _ : zustand)
        for (auto& text : texte)
            benchmark::DoNotOptimize(LiesZahl(text, invariant));
    zustand.SetItemsProcessed(zustand.iterations() * zahlen.size());
}
BENCHMARK(VonText);

void VonTextStrtod(benchmark::State& zustand) {
    std::vector<std::string> texte;
    for (double zahl : zahlen) {
        std::u16string text = ZahlText(zahl, invariant);
        // Copies each UTF-16 unit into a char, which loses nothing as these invariant number texts
        // are ASCII.
        texte.emplace_back(text.begin(), text.end());
    }
    for (auto _ : zustand)
        for (auto& text : texte)
            benchmark::DoNotOptimize(std::strtod(text.c_str(), nullptr));
    zustand.SetItemsProcessed(zustand.iterations() * zahlen.size());
}
BENCHMARK(VonTextStrtod);

} // namespace
} // namespace Tervan
