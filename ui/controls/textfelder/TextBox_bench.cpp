#include "ui/controls/textfelder/TextBox.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// From a typed letter to the pixels of the window, in the middle of 100,000 letters.
void TippeBisZumBild(benchmark::State& zustand, TextWrapping umbruch) {
    std::u16string text;
    while (text.size() < 100'000)
        text += u"Alle Menschen sind frei und gleich an Würde und Rechten geboren. Sie sind begabt.\n";
    auto feld = Neu<TextBox>();
    feld->SetAcceptsReturn(true);
    feld->SetTextWrapping(umbruch);
    feld->SetText(text);
    Hosts::Probefenster fenster(feld, 800, 600);
    feld->Focus();
    feld->Select(50'000, 0);
    fenster->Bilder(5);
    for (auto _ : zustand) {
        fenster->Tippe(u"x");
        fenster->Bild(fenster->Zeit() + 16);
        zustand.PauseTiming();
        fenster->Taste(Eingabe::Key::Back);
        fenster->Bild(fenster->Zeit() + 16);
        zustand.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(TippeBisZumBild, OhneUmbruch, TextWrapping::NoWrap)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(TippeBisZumBild, MitUmbruch, TextWrapping::Wrap)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
