#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// A root with so many children, or that many roots, in a window 600 high.
struct Fenster {
    Fenster(int64_t anzahl, bool inEinem) {
        const auto ordner = Neu<Knoten>(u"Ordner");
        const auto& voller = inEinem ? ordner->Kinder : wurzeln;
        for (int64_t i = 0; i < anzahl; i++)
            voller->Add(Neu<Knoten>(u"Datei " + WertText(i)));
        if (inEinem)
            wurzeln->Add(ordner);
        baum->SetBaum(Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; }));
        baum->SetItemsSource(wurzeln);
        baum->SetzeAufgeklappt(ordner, inEinem);
        fenster->Bilder();
    }
    const Ref<ObservableCollection> wurzeln = Neu<ObservableCollection>();
    const Ref<TreeView> baum = Neu<TreeView>();
    Hosts::Probefenster fenster{baum, 400, 600};
};

/// A tree that fills root by root, with a picture at the end.
void WurzelnKommen(benchmark::State& state) {
    std::vector<Ref<Knoten>> knoten;
    for (int64_t i = 0; i < state.range(0); i++)
        knoten.push_back(Neu<Knoten>(u"neu"));
    for (auto _ : state) {
        state.PauseTiming();
        Fenster f(0, false);
        state.ResumeTiming();
        for (const auto& einer : knoten)
            f.wurzeln->Add(einer);
        f.fenster->Bilder();
    }
}
BENCHMARK(WurzelnKommen)->Arg(8'000)->Arg(32'000)->Unit(benchmark::kMillisecond);

/// One node joins so many in the middle, and is shown.
template <bool InEinem>
void EinerKommtDazu(benchmark::State& state) {
    Fenster f(state.range(0), InEinem);
    auto& liste = InEinem ? *Als<Knoten>(f.wurzeln->Item(0))->Kinder : *f.wurzeln;
    for (auto _ : state) {
        liste.Insert(liste.Count() / 2, Neu<Knoten>(u"neu"));
        f.fenster->Bild();
    }
}
BENCHMARK(EinerKommtDazu<false>)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMicrosecond);
BENCHMARK(EinerKommtDazu<true>)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
