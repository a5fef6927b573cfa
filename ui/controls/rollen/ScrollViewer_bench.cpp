#include "ui/controls/rollen/ScrollViewer.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/fenster/Window.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Layout {
namespace {

Ref<UIElement> Kasten(int i) {
    auto kasten = Neu<Controls::Border>();
    kasten->SetHeight(20);
    kasten->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, uint8_t(i * 40), 200, 200}));
    return kasten;
}

Ref<UIElement> Zeile(int i) {
    auto zeile = Neu<Controls::TextBlock>();
    zeile->SetText(Verbinde(u"Zeile ", i, u" von vielen"));
    return zeile;
}

/// One notch of the wheel over a page of 10,000 elements in a window of 800 x 600, with the frame that shows
/// it.
void Radschritt(benchmark::State& state, Ref<UIElement> (*element)(int)) {
    auto seite = Neu<StackPanel>();
    for (int i = 0; i < 10'000; i++)
        seite->Children.Add(element(i));
    auto sicht = Neu<ScrollViewer>();
    sicht->SetContent(seite);
    auto fenster = Neu<Controls::Window>();
    fenster->SetContent(Ref<Objekt>(sicht));
    auto host = Neu<Hosts::HeadlessHost>();
    fenster->Show(host);
    Hosts::HeadlessFenster& bild = *host->Fenster()[0];
    bild.Bilder();
    int schritte = 0;
    for (auto _ : state) {
        bild.Rolle({100, 100}, schritte++ / 1000 % 2 ? 1 : -1);
        bild.Bilder();
    }
    fenster->Close();
}
BENCHMARK_CAPTURE(Radschritt, Kaesten, Kasten)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Radschritt, Texte, Zeile)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Layout
