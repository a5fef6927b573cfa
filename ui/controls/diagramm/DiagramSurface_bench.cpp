/*
 * Times a large diagram as it is built, as all its nodes move and as it scrolls. Each benchmark
 * makes its own Netz, whose constructor fills the surface and has the window draw. Only Aufbauen
 * does so inside the timed loop; the other two first set zoom and centre through Sieh, then time
 * one change and one frame per round.
 */
#include "ui/controls/diagramm/DiagramSurface.h"

#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// 5,000 nodes in a loose grid with 10,000 edges, most of them short, in a window of 1200 by 800.
struct Netz {
    Netz() {
        // A fixed seed, so that every Netz gets the same nodes and edges and rounds can be
        // compared.
        std::srand(1);
        for (int i = 0; i < 5000; i++) {
            auto k = Neu<DiagramNode>();
            k->SetContent(u"Knoten " + WertText(i));
            k->SetX(i % 71 * 110 + std::rand() % 30);
            k->SetY(i / 71 * 70 + std::rand() % 30);
            knoten.push_back(k);
            diagramm->Nodes.Add(k);
        }
        for (int i = 0; i < 10'000; i++) {
            const int x = std::rand() % 5000;
            // Nine edges in ten end at most two columns and two rows away, the tenth anywhere; the
            // clamp keeps the index valid at the borders.
            const int y = i % 10 ? std::clamp(x + (std::rand() % 5 - 2) + 71 * (std::rand() % 5 - 2), 0, 4999)
                                 : std::rand() % 5000;
            auto kante = Neu<DiagramEdge>();
            kante->SetSource(knoten[x]);
            kante->SetTarget(knoten[y == x ? (y + 1) % 5000 : y]);
            diagramm->Edges.Add(kante);
        }
        fenster->Bilder();
    }
    void Sieh(double zoom) {
        diagramm->SetZoom(zoom);
        fenster->Bilder();
        // Node 2520 is in column 35 of 71 and row 35, so about the middle.
        diagramm->CenterOn({knoten[2520]->X(), knoten[2520]->Y()});
        fenster->Bilder();
    }
    std::vector<Ref<DiagramNode>> knoten;
    Ref<DiagramSurface> diagramm = Neu<DiagramSurface>();
    Hosts::Probefenster fenster{diagramm, 1200, 800};
};

void Aufbauen(benchmark::State& state) {
    // Netz dies at the end of each round, so its teardown is timed too.
    for (auto _ : state)
        Netz netz;
}
BENCHMARK(Aufbauen)->Unit(benchmark::kMillisecond);

/// A frame each, with the zoom in percent.
void AlleBewegen(benchmark::State& state) {
    Netz netz;
    netz.Sieh(double(state.range(0)) / 100);
    int bild = 0;
    for (auto _ : state) {
        // To and fro, so that the nodes don't drift away however many rounds are run.
        const double weg = ++bild % 2 ? 3 : -3;
        for (const auto& k : netz.knoten) {
            k->SetX(k->X() + weg);
            k->SetY(k->Y() + weg / 3);
        }
        netz.fenster->Bild();
    }
}
BENCHMARK(AlleBewegen)->Arg(100)->Arg(15)->Unit(benchmark::kMillisecond);

void Rollen(benchmark::State& state) {
    Netz netz;
    netz.Sieh(1);
    int bild = 0;
    for (auto _ : state) {
        const Point offset = netz.diagramm->ScrollOffset();
        netz.diagramm->SetScrollOffset({offset.X + (++bild % 2 ? 5 : -5), offset.Y});
        netz.fenster->Bild();
    }
}
BENCHMARK(Rollen)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Controls
