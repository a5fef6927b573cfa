/*
 * Measures what a thousand text blocks in a stack panel cost in time and heap: to create, to show
 * first, to show after one text has changed, and to measure at another width. `Zeige` goes through
 * measure, arrange and drawing in that order, into one list that is used again.
 */
#include "ui/controls/text/TextBlock.h"

#include "basis/Zahl.h"
#include "ui/layout/StackPanel.h"
#include "ui/media/DrawingContext.h"

#include <malloc.h>

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

constexpr int Anzahl = 1000;

/// The labels of a large window, below each other.
struct Beschriftungen {
    Ref<Layout::StackPanel> Wurzel = Neu<Layout::StackPanel>();
    std::vector<Ref<TextBlock>> Bloecke;

    Beschriftungen() {
        for (int i = 0; i < Anzahl; i++) {
            Bloecke.push_back(Neu<TextBlock>());
            Bloecke.back()->SetText(u"Eigenschaft " + ZahlText(i));
            Wurzel->Children.Add(Bloecke.back());
        }
    }
    void Zeige() {
        Wurzel->Measure({400, 1e6});
        Wurzel->Arrange({0, 0, 400, 1e6});
        Zeichnung.Open(Bild);
        Wurzel->Zeichne(Zeichnung);
        Zeichnung.Close();
    }
    Media::DrawingContext Zeichnung;
    const Ref<Media::DrawingList> Bild = Media::DrawingList::CreateReusable();
};

void ErstesBild(benchmark::State& zustand) {
    std::unique_ptr<Beschriftungen> alle;
    for (auto _ : zustand) {
        zustand.PauseTiming();
        // The labels of the pass before must be gone before the heap is read, or their memory
        // would count in `vorher` and be freed during the measurement.
        alle.reset();
        const size_t vorher = mallinfo2().uordblks;
        alle = std::make_unique<Beschriftungen>();
        const size_t leer = mallinfo2().uordblks;
        zustand.ResumeTiming();
        alle->Zeige();
        // The first figure is creation alone, the second adds what layout and drawing have
        // allocated. Both are set anew in each pass, so the last one stays.
        zustand.counters["Byte_je_Element"] = double(leer - vorher) / Anzahl;
        zustand.counters["Byte_gezeigt"] = double(mallinfo2().uordblks - vorher) / Anzahl;
    }
}
BENCHMARK(ErstesBild)->Unit(benchmark::kMicrosecond);

void Erzeugen(benchmark::State& zustand) {
    // The temporary dies within the statement, so its destruction is timed as well.
    for (auto _ : zustand)
        benchmark::DoNotOptimize(Beschriftungen().Wurzel);
}
BENCHMARK(Erzeugen)->Unit(benchmark::kMicrosecond);

void EinNeuerText(benchmark::State& zustand) {
    Beschriftungen alle;
    alle.Zeige();
    int i = 0;
    for (auto _ : zustand) {
        alle.Bloecke[500]->SetText(u"Eigenschaft " + ZahlText(i++ % 1000));
        alle.Zeige();
    }
}
BENCHMARK(EinNeuerText)->Unit(benchmark::kMicrosecond);

/// Each label is asked with another width, and nothing has changed.
void AndereBreite(benchmark::State& zustand) {
    Beschriftungen alle;
    alle.Zeige();
    double breite = 400;
    for (auto _ : zustand) {
        // Alternates between 500 and 400, so a block is not asked twice in a row with the same
        // width.
        breite = 900 - breite;
        for (auto& block : alle.Bloecke)
            block->Measure({breite, 100});
    }
    zustand.SetItemsProcessed(int64_t(zustand.iterations()) * Anzahl);
}
BENCHMARK(AndereBreite)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
