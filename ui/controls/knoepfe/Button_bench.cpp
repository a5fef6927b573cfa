#include "ui/controls/knoepfe/Button.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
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

} // namespace
} // namespace Tervan::UI::Controls
