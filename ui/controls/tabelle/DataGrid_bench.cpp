/*
 * Measures opening, scrolling, paging, selecting, sorting, filtering and grouping over ten million
 * rows that are made from their index on request. Miss prepares one window for a benchmark and
 * times each step together with the picture that follows, while Oeffnen times the building of
 * whole windows. The slow ones have a fixed number of iterations; Gruppieren has just one, because
 * its step adds columns and leaves the grid grouped.
 */
#include "ui/controls/tabelle/DataGrid.h"

#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

/// Ten million rows that nobody keeps.
class Zahlen : public Zeilenquelle {
    TERVAN_KLASSE(Zahlen, Zeilenquelle, u"Tervan.UI.Controls")

public:
    int32_t Anzahl() const override { return 10'000'000; }
    Zeile Zustand(int32_t index) const override { return {ZeilenZustand::Vorhanden, Verpacke(index)}; }
};

/// "row · column"
Ref<DataGridTextColumn> Spalte(int nummer) {
    // Captured by value, since the binding uses it long after this function has returned. Row 7 of
    // column 3 shows "7 · 3".
    const std::u16string ende = u" · " + WertText(nummer);
    auto spalte = Neu<DataGridTextColumn>();
    spalte->SetHeader(u"Spalte " + WertText(nummer));
    spalte->SetBinding(Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Kiste<int32_t>, std::u16string>(
            u"", [ende](const Kiste<int32_t>& zeile) { return WertText(zeile.Wert) + ende; }),
        false));
    return spalte;
}

/// With 50 columns, in a window of 1000 to 700.
struct Fenster {
    Fenster() {
        for (int i = 0; i < 50; i++)
            grid->Columns().Add(Spalte(i));
        grid->SetDatenquelle(Neu<Zahlen>());
        fenster->Bilder();
    }
    // Members are built in this order and before the constructor's body: the window needs the
    // grid.
    Ref<DataGrid> grid = Neu<DataGrid>();
    Hosts::Probefenster fenster{grid, 1000, 700};
};

void Oeffnen(benchmark::State& state) {
    // Opened before the timing starts and kept, so that what only the first window costs is left
    // out.
    Fenster erstes;
    for (auto _ : state)
        Fenster f;
}
BENCHMARK(Oeffnen)->Unit(benchmark::kMicrosecond);

/// Each with the picture of it.
template <typename F>
void Miss(benchmark::State& state, F schritt) {
    Fenster f;
    // Gives the grid a current row and the keys a target, outside the timed loop.
    f.fenster->Klicke({50, 100});
    for (auto _ : state) {
        schritt(f);
        f.fenster->Bild();
    }
}
void Rollen(benchmark::State& state) {
    Miss(state, [](Fenster& f) { f.fenster->Rolle({300, 300}, -1); });
}
BENCHMARK(Rollen)->Unit(benchmark::kMicrosecond);
void Blaettern(benchmark::State& state) {
    Miss(state, [](Fenster& f) { f.fenster->Taste(Key::PageDown); });
}
BENCHMARK(Blaettern)->Unit(benchmark::kMicrosecond);
void WaehleNaechste(benchmark::State& state) {
    // Goes down and up in turn, so the current row swings between two neighbours and no step
    // differs from the others by scrolling far.
    Miss(state, [vor = true](Fenster& f) mutable {
        f.fenster->Taste(vor ? Key::Down : Key::Up);
        vor = !vor;
    });
}
BENCHMARK(WaehleNaechste)->Unit(benchmark::kMicrosecond);
void WaehleAlle(benchmark::State& state) {
    Miss(state, [alle = true](Fenster& f) mutable {
        // Every second step is Up, which reduces the selection to one row, so that Control+A has
        // something to do each time.
        f.fenster->Taste(alle ? Key::A : Key::Up, alle ? Control : None);
        alle = !alle;
    });
}
BENCHMARK(WaehleAlle)->Unit(benchmark::kMicrosecond);

// What needs all rows
void Sortieren(benchmark::State& state) {
    Miss(state, [](Fenster& f) { f.grid->Ansicht.KopfGeklickt(f.grid->Columns()[0], false); });
}
BENCHMARK(Sortieren)->Unit(benchmark::kMillisecond)->Iterations(2);
void Filtern(benchmark::State& state) {
    // Another text each time, "1" and then "2", as filtering by the text already set might cost
    // nothing.
    Miss(state, [i = 0](Fenster& f) mutable { f.grid->Columns()[0].SetFilterText(WertText(++i)); });
}
BENCHMARK(Filtern)->Unit(benchmark::kMillisecond)->Iterations(2);
/// A thousand groups, and then all but one collapsed.
void Gruppieren(benchmark::State& state) {
    // Wert / 10'000 runs from 0 to 999 for these rows.
    auto tausender = Neu<DataGridTextColumn>();
    tausender->SetBinding(
        Zellbindung::Aus(Bindung::BindingPath::Stufe<Kiste<int32_t>, int>(
                             u"", [](const Kiste<int32_t>& zeile) { return zeile.Wert / 10'000; }),
                         false));
    Miss(state, [&](Fenster& f) {
        f.grid->Columns().Add(tausender);
        f.grid->Ansicht.GroupColumns().Add(tausender);
        f.fenster->Bild();
        // Starts at 1 to leave group 0 open; i * 10'000 is the first row of group i.
        for (int32_t i = 1; i < 1000; i++)
            f.grid->Ansicht.SchalteGruppe(0, i * 10'000);
    });
}
BENCHMARK(Gruppieren)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
} // namespace Tervan::UI::Controls
