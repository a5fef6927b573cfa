#include "ui/controls/tabelle/DataGrid.h"

#include "ui/controls/tabellendaten/Zelltext.h"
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

/// Shows "row · column".
class Zahlenspalte : public DataGridColumn {
    TERVAN_KLASSE(Zahlenspalte, DataGridColumn, u"Tervan.UI.Controls")

public:
    explicit Zahlenspalte(int nummer) : ende_(u" · " + WertText(nummer)) {}
    Ref<UIElement> ErzeugeElement() override { return Neu<Zelltext>(); }
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand) override {
        static_cast<Zelltext&>(element).SetzeText(item ? WertText(Ref<Objekt>(item)) + ende_ : u"");
    }
    bool IstBearbeitbar() const override { return false; }

private:
    const std::u16string ende_;
};

/// With 50 columns, in a window of 1000 to 700.
struct Fenster {
    Fenster() {
        for (int i = 0; i < 50; i++) {
            auto spalte = Neu<Zahlenspalte>(i);
            spalte->SetHeader(Verpacke(u"Spalte " + WertText(i)));
            spalte->SetWidth(Layout::GridLength::Pixel(100));
            grid->Columns().Add(spalte);
        }
        grid->SetDatenquelle(Neu<Zahlen>());
        fenster->Bilder();
    }
    Ref<DataGrid> grid = Neu<DataGrid>();
    Hosts::Probefenster fenster{grid, 1000, 700};
};

void Oeffnen(benchmark::State& state) {
    Fenster erstes;
    for (auto _ : state)
        Fenster f;
}
BENCHMARK(Oeffnen)->Unit(benchmark::kMicrosecond);

/// Each with the picture of it.
template <typename F>
void Miss(benchmark::State& state, F schritt) {
    Fenster f;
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
    Miss(state, [vor = true](Fenster& f) mutable {
        f.fenster->Taste(vor ? Key::Down : Key::Up);
        vor = !vor;
    });
}
BENCHMARK(WaehleNaechste)->Unit(benchmark::kMicrosecond);
void WaehleAlle(benchmark::State& state) {
    Miss(state, [alle = true](Fenster& f) mutable {
        f.fenster->Taste(alle ? Key::A : Key::Up, alle ? Control : None);
        alle = !alle;
    });
}
BENCHMARK(WaehleAlle)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
