/*
 * Measures what a list of 100,000 files costs the thread that shows it: merging a late delivery,
 * and sorting everything anew.
 */
#include "ui/controls/dateidialog/Dateiliste.h"

#include "basis/fehler/Meldung.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

Ordnerlieferung Lieferung(int von, int bis) {
    Ordnerlieferung lieferung;
    // The factor scatters the names, so that they don't arrive sorted: 1 gives 7919, 126 gives
    // 997794, 127 gives 5710.
    for (int i = von; i < bis; i++)
        lieferung.Neue.push_back(
            Neu<Dateieintrag>(Verbinde(u"Datei ", int64_t(i) * 7919 % 1'000'003), false));
    return lieferung;
}

/// How long the window stands still when the last tenth of 100,000 files arrives.
void LetzteLieferung(benchmark::State& state) {
    const auto erste = Lieferung(0, 90'000), letzte = Lieferung(90'000, 100'000);
    for (auto _ : state) {
        // Each round needs a fresh list, as the delivery changes it; filling it doesn't count.
        state.PauseTiming();
        auto liste = Neu<Dateiliste>();
        liste->Nimm(erste, true);
        state.ResumeTiming();
        liste->Nimm(letzte, false);
    }
}
BENCHMARK(LetzteLieferung)->Unit(benchmark::kMillisecond);

void AndereOrdnung(benchmark::State& state) {
    auto liste = Neu<Dateiliste>();
    liste->Nimm(Lieferung(0, 100'000), true);
    // The list starts with this column, so each round reverses the direction.
    for (auto _ : state)
        liste->OrdneNach(Dateispalte::Name);
}
BENCHMARK(AndereOrdnung)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Controls
