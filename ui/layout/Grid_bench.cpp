/*
 * Times the layout of one large grid in four situations: from nothing, at a changed size, after a
 * change to one child, and with no change at all. Gitter builds the tree, and
 * LayoutManager::Aktualisiere is the call being timed. Apart from the first case, each benchmark
 * keeps one tree over its iterations, so results of earlier passes can be reused.
 */
#include "ui/core/LayoutManager.h"
#include "ui/layout/Grid.h"
#include "ui/layout/StackPanel.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Layout {
namespace {

/// 100 by 100 cells, automatic and shared tracks in turns.
struct Gitter {
    Ref<Grid> Wurzel = Neu<Grid>();
    // Ends up as the child in column 99 and row 99, which EinKindAendern changes.
    Ref<StackPanel> Letztes;
    Gitter() {
        for (int i = 0; i < 100; i++) {
            auto spalte = Neu<ColumnDefinition>();
            auto zeile = Neu<RowDefinition>();
            // Even tracks become automatic, odd ones keep the length a new definition has.
            if (i % 2 == 0) {
                spalte->SetWidth(GridLength::Auto());
                zeile->SetHeight(GridLength::Auto());
            }
            Wurzel->ColumnDefinitions.Add(spalte);
            Wurzel->RowDefinitions.Add(zeile);
        }
        for (int i = 0; i < 10'000; i++) {
            Letztes = Neu<StackPanel>();
            Letztes->SetMinHeight(5);
            Letztes->SetMinWidth(5);
            Grid::SetColumn(*Letztes, i % 100);
            Grid::SetRow(*Letztes, i / 100);
            Wurzel->Children.Add(Letztes);
        }
    }
};

void ErstesLayout(benchmark::State& lauf) {
    for (auto _ : lauf) {
        // Every iteration needs a tree that was never laid out. Building it and tearing it down
        // happen with the clock stopped, so only the layout counts.
        lauf.PauseTiming();
        auto gitter = std::make_unique<Gitter>();
        lauf.ResumeTiming();
        LayoutManager::Aktualisiere(*gitter->Wurzel, {2000, 2000});
        lauf.PauseTiming();
        gitter = nullptr;
        lauf.ResumeTiming();
    }
}
BENCHMARK(ErstesLayout)->Unit(benchmark::kMicrosecond);

void NeueGroesse(benchmark::State& lauf) {
    Gitter gitter;
    double breite = 2000;
    for (auto _ : lauf)
        LayoutManager::Aktualisiere(*gitter.Wurzel, {breite = 4001 - breite, 2000});
}
BENCHMARK(NeueGroesse)->Unit(benchmark::kMicrosecond);

void EinKindAendern(benchmark::State& lauf) {
    Gitter gitter;
    double hoehe = 5;
    for (auto _ : lauf) {
        // Goes 6, 5, 6 and so on, so the setter gets a new value each time.
        gitter.Letztes->SetMinHeight(hoehe = 11 - hoehe);
        LayoutManager::Aktualisiere(*gitter.Wurzel, {2000, 2000});
    }
}
BENCHMARK(EinKindAendern)->Unit(benchmark::kMicrosecond);

void Unveraendert(benchmark::State& lauf) {
    // The first iteration still lays out the whole tree; the later ones find it as they left it.
    Gitter gitter;
    for (auto _ : lauf)
        LayoutManager::Aktualisiere(*gitter.Wurzel, {2000, 2000});
}
BENCHMARK(Unveraendert)->Unit(benchmark::kNanosecond);

} // namespace
} // namespace Tervan::UI::Layout
