#include "ui/text/TextBlock.h"

#include "basis/zahlen/Zahl.h"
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
        static Media::DrawingContext zeichnung;
        static const auto bild = Media::DrawingList::CreateReusable();
        Wurzel->Measure({400, 1e6});
        Wurzel->Arrange({0, 0, 400, 1e6});
        zeichnung.Open(bild);
        Wurzel->Zeichne(zeichnung);
        zeichnung.Close();
    }
};

void ErstesBild(benchmark::State& zustand) {
    auto alle = std::make_unique<Beschriftungen>();
    alle->Zeige(); // reads the font
    for (auto _ : zustand) {
        zustand.PauseTiming();
        alle = std::make_unique<Beschriftungen>();
        zustand.ResumeTiming();
        alle->Zeige();
    }
    alle.reset();
    const size_t vorher = mallinfo2().uordblks;
    alle = std::make_unique<Beschriftungen>();
    zustand.counters["Bytes"] = double(mallinfo2().uordblks - vorher) / Anzahl;
    alle->Zeige();
    zustand.counters["Bytes_gezeigt"] = double(mallinfo2().uordblks - vorher) / Anzahl;
}
BENCHMARK(ErstesBild)->Unit(benchmark::kMicrosecond);

void Erzeugen(benchmark::State& zustand) {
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
        breite = 900 - breite;
        for (auto& block : alle.Bloecke)
            block->Measure({breite, 100});
    }
    zustand.SetItemsProcessed(int64_t(zustand.iterations()) * Anzahl);
}
BENCHMARK(AndereBreite)->Unit(benchmark::kMicrosecond);

/// As when a window is made wider and narrower.
void AbsatzInNeuerBreite(benchmark::State& zustand) {
    auto block = Neu<TextBlock>();
    std::u16string text;
    while (text.size() < 2000)
        text += u"Alle Menschen sind frei und gleich an Würde und Rechten geboren. ";
    block->SetText(text);
    block->SetTextWrapping(TextWrapping::Wrap);
    double breite = 400;
    for (auto _ : zustand) {
        breite = breite < 600 ? breite + 7 : 400;
        block->Measure({breite, 1e6});
        block->Arrange({0, 0, breite, block->DesiredSize().Height});
    }
}
BENCHMARK(AbsatzInNeuerBreite)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
