/*
 * Measures the price of waiting: for a task that has already ended, for one still open, for an
 * event within one thread, and for a round trip between two threads. The open task goes on through
 * a context that merely keeps the continuation, so neither the pool nor a queue adds to the time.
 */
#include "basis/aufgaben/Aufgabe.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/Warteereignis.h"

#include <benchmark/benchmark.h>

using namespace Tervan;

namespace {

Aufgabe<int> Reiche(Aufgabe<int> zahl) { co_return co_await zahl; }

void FertigeAufgabe(benchmark::State& state) {
    auto warte = [](benchmark::State& state) -> Aufgabe<> {
        auto gib = []() -> Aufgabe<int> { co_return 1; };
        for (auto _ : state)
            benchmark::DoNotOptimize(co_await gib());
    };
    auto ende = warte(state);
}
BENCHMARK(FertigeAufgabe);

/// Runs the last posted work by hand: what remains is the price of the wait itself.
struct Fach final : SynchronizationContext {
    void Post(Einmalruf arbeit) override { letzte = std::move(arbeit); }
    void Send(Einmalruf arbeit) override { arbeit(); }
    Einmalruf letzte;
};

void OffeneAufgabe(benchmark::State& state) {
    auto fach = std::make_shared<Fach>();
    SynchronizationContext::SetzeAktuell(fach);
    for (auto _ : state) {
        Aufgabenquelle<int> quelle;
        auto ende = Reiche(quelle.HoleAufgabe());
        quelle.Setze(1);
        // Reiche began to wait under this context, so Setze has only stored its continuation here;
        // `ende` stays open until this call.
        fach->letzte();
        benchmark::DoNotOptimize(ende.IstFertig());
    }
    SynchronizationContext::SetzeAktuell(nullptr);
}
BENCHMARK(OffeneAufgabe);

void EreignisSetzenUndWarten(benchmark::State& state) {
    Warteereignis ereignis(Warteereignis::SelbstLoeschend);
    for (auto _ : state) {
        ereignis.Setze();
        ereignis.Warte();
    }
}
BENCHMARK(EreignisSetzenUndWarten);

void HinUndHerZwischenZweiFaeden(benchmark::State& state) {
    auto hin = std::make_shared<Warteereignis>(Warteereignis::SelbstLoeschend);
    auto her = std::make_shared<Warteereignis>(Warteereignis::SelbstLoeschend);
    auto weiter = std::make_shared<std::atomic<bool>>(true);
    // Captures the pointers by value, so the events and the flag live on while the thread finishes
    // its last round.
    StarteFaden("Gegenueber", [=] {
        while (*weiter) {
            hin->Warte();
            her->Setze();
        }
    });
    for (auto _ : state) {
        hin->Setze();
        her->Warte();
    }
    *weiter = false;
    // Wakes the thread once more after the flag is down; otherwise it would stay blocked in Warte
    // and never read the flag.
    hin->Setze();
}
BENCHMARK(HinUndHerZwischenZweiFaeden)->UseRealTime();

} // namespace
