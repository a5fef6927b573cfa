#include "ui/controls/listenansicht/ListView.h"

#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// A grouped list that fills item by item, with a picture at the end: a thousand groups.
void GruppenFuellenSich(benchmark::State& state) {
    std::vector<Ref<Objekt>> elemente;
    for (int64_t i = 0; i < state.range(0); i++)
        elemente.push_back(Verpacke(int(i)));
    for (auto _ : state) {
        state.PauseTiming();
        auto liste = Neu<ListView>();
        liste->SetGroupBy(
            Neu<Elementwert>([](Objekt* zahl) { return Verpacke(*Entpacke<int>(zahl) * 7 % 1000); }));
        Hosts::Probefenster fenster(liste, 400, 600);
        fenster->Bilder();
        state.ResumeTiming();
        for (const auto& element : elemente)
            liste->Items().Add(element);
        fenster->Bilder();
    }
}
BENCHMARK(GruppenFuellenSich)->Arg(8'000)->Arg(32'000)->Unit(benchmark::kMillisecond);

/// One in the middle goes, another one comes, and both are shown.
void EinesInDerMitteWechselt(benchmark::State& state) {
    auto liste = Neu<ListView>();
    for (int64_t i = 0; i < state.range(0); i++)
        liste->Items().Add(int(i));
    liste->SetGroupBy(
        Neu<Elementwert>([](Objekt* zahl) { return Verpacke(*Entpacke<int>(zahl) * 7 % 1000); }));
    Hosts::Probefenster fenster(liste, 400, 600);
    fenster->Bilder();
    for (auto _ : state) {
        const int32_t mitte = liste->Items().Count() / 2;
        const Ref<Objekt> element = liste->Items().Item(mitte);
        liste->Items().RemoveAt(mitte);
        fenster->Bild();
        liste->Items().Insert(mitte, element);
        fenster->Bild();
    }
}
BENCHMARK(EinesInDerMitteWechselt)->Arg(8'000)->Arg(32'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
