#include "ui/controls/listen/ListBox.h"

#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

/// A million texts in a window 600 high.
struct Fenster {
    Fenster() {
        static const Ref<ObservableCollection> zeilen = [] {
            auto liste = Neu<ObservableCollection>();
            for (int i = 0; i < 1'000'000; i++)
                liste->Add(u"Zeile " + WertText(i));
            return liste;
        }();
        liste->SetSelectionMode(SelectionMode::Extended);
        liste->SetItemsSource(zeilen);
        fenster->Bilder();
        fenster->Taste(Key::Tab);
    }
    Ref<ListBox> liste = Neu<ListBox>();
    Hosts::Probefenster fenster{liste, 400, 600};
};

void Oeffnen(benchmark::State& state) {
    Fenster erstes;
    for (auto _ : state)
        Fenster f;
}
BENCHMARK(Oeffnen)->Unit(benchmark::kMicrosecond);

void Blaettern(benchmark::State& state) {
    Fenster f;
    for (auto _ : state) {
        f.fenster->Taste(Key::PageDown);
        f.fenster->Bild();
    }
}
BENCHMARK(Blaettern)->Unit(benchmark::kMicrosecond);

/// Each with the picture of it.
void AlleWaehlen(benchmark::State& state) {
    Fenster f;
    for (auto _ : state) {
        f.fenster->Taste(Key::A, Control);
        f.fenster->Bild();
        state.PauseTiming();
        f.fenster->Taste(Key::Home);
        f.fenster->Bild();
        state.ResumeTiming();
    }
}
BENCHMARK(AlleWaehlen)->Unit(benchmark::kMicrosecond);

void AbwaehlenBisAufEine(benchmark::State& state) {
    Fenster f;
    for (auto _ : state) {
        state.PauseTiming();
        f.fenster->Taste(Key::A, Control);
        f.fenster->Bild();
        state.ResumeTiming();
        f.fenster->Taste(Key::Home);
        f.fenster->Bild();
    }
}
BENCHMARK(AbwaehlenBisAufEine)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
