/*
 * Measures what it costs when one more root joins a long list of roots, up to and including the
 * next frame. Grid, column and window are built and shown once before the timed loop, so only
 * insertion and frame count.
 */
#include "ui/controls/baumtabelle/TreeDataGrid.h"

#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baumtabelle/DataGridExpanderColumn.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// A root joins so many, and is shown.
void EineWurzelKommtDazu(benchmark::State& state) {
    auto wurzeln = Neu<ObservableCollection>();
    for (int64_t i = 0; i < state.range(0); i++)
        wurzeln->Add(Neu<Knoten>(u"Knoten " + WertText(i)));
    auto spalte = Neu<DataGridTextColumn>();
    spalte->SetBinding(Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Knoten, std::u16string>(u"Name", [](Knoten& k) { return k.Name; }),
        false));
    auto grid = Neu<TreeDataGrid>();
    grid->SetBaum(Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; }));
    grid->Columns().Add(Neu<DataGridExpanderColumn>(spalte));
    grid->SetRoots(wurzeln);
    Hosts::Probefenster fenster(grid, 400, 600);
    fenster->Bilder();
    for (auto _ : state) {
        // Nothing takes the new nodes out again, so each round works on a list one longer than the
        // last. The middle leaves about half of the roots behind the new one.
        wurzeln->Insert(wurzeln->Count() / 2, Neu<Knoten>(u"neu"));
        fenster->Bild();
    }
}
BENCHMARK(EineWurzelKommtDazu)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
