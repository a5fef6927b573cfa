#include "ui/controls/knoepfe/Button.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/stil/Theme.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/UniformGrid.h"
#include "ui/themes/Fluent.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace Tervan::UI::Controls {
namespace {

constexpr int Anzahl = 10'000;

Ref<Layout::StackPanel> Knoepfe(int anzahl = Anzahl) {
    auto feld = Neu<Layout::StackPanel>();
    for (int i = 0; i < anzahl; i++) {
        auto knopf = Neu<Button>();
        knopf->SetContent(u"Ja");
        feld->FuegeHinzu(knopf);
    }
    return feld;
}

/// Made and laid out, per 10,000; with the memory that each holds.
void Bauen(benchmark::State& state) {
    { Hosts::Probefenster warm(Knoepfe(), 300, 300); }
    for (auto _ : state) {
        const size_t vorher = mallinfo2().uordblks;
        auto feld = Knoepfe();
        Hosts::Probefenster fenster(feld, 300, 300);
        fenster.Wurzel().Measure({300, 300});
        state.counters["Bytes"] = double(mallinfo2().uordblks - vorher) / Anzahl;
    }
}
BENCHMARK(Bauen)->Unit(benchmark::kMillisecond);

int Elemente(const Visual& visual) {
    int anzahl = 1;
    for (Visual& kind : visual.Kinder())
        anzahl += Elemente(kind);
    return anzahl;
}

void ThemeWechseln(benchmark::State& state) {
    auto feld = Knoepfe(int(state.range()));
    Hosts::Probefenster fenster(feld, 300, 300);
    fenster->Bild();
    state.counters["Elemente"] = Elemente(*feld);
    for (auto _ : state) {
        feld->SetTheme(feld->Theme() == &Themes::Fluent::Dunkel() ? nullptr : &Themes::Fluent::Dunkel());
        fenster->Bild();
    }
}
BENCHMARK(ThemeWechseln)->Arg(1'667)->Arg(Anzahl)->Unit(benchmark::kMillisecond);

/// A window of 10,000 buttons is made wider and narrower. They have room for their text, or fill their
/// places, or are cut off.
void NeueGroesse(benchmark::State& state, double breite, HorizontalAlignment ausrichtung) {
    auto feld = Neu<Layout::UniformGrid>();
    feld->SetColumns(100);
    for (int i = 0; i < Anzahl; i++) {
        auto knopf = Neu<Button>();
        knopf->SetContent(u"Knopf " + WertText(i));
        knopf->SetHorizontalAlignment(ausrichtung);
        feld->Children.Add(knopf);
    }
    Hosts::Probefenster fenster(feld, breite, 6000);
    fenster->Bild();
    bool schmaler = false;
    for (auto _ : state)
        LayoutManager::Aktualisiere(fenster.Wurzel(), {breite - 100 * (schmaler = !schmaler), 6000});
}
BENCHMARK_CAPTURE(NeueGroesse, Platz, 12'000, HorizontalAlignment::Left)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(NeueGroesse, Ausgefuellt, 12'000, HorizontalAlignment::Stretch)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(NeueGroesse, Abgeschnitten, 4'000, HorizontalAlignment::Left)
    ->Unit(benchmark::kMillisecond);

/// A resource that the buttons use, and one that nobody has asked for.
void Ressource(benchmark::State& state, const RessourcenSchluessel<double>& schluessel) {
    auto feld = Knoepfe();
    Hosts::Probefenster fenster(feld, 300, 300);
    fenster->Bild();
    double wert = 10;
    for (auto _ : state)
        feld->Resources().Setze(schluessel, wert = 23 - wert);
}
const RessourcenSchluessel<double> Fremde{u"Fremde"};
BENCHMARK_CAPTURE(Ressource, Schriftgroesse, Theme::Schriftgroesse)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Ressource, Fremde, Fremde)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Controls
