#include "ui/controls/textfelder/TextBox.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

std::u16string Absaetze(size_t laenge) {
    std::u16string text;
    while (text.size() < laenge)
        text += u"Alle Menschen sind frei und gleich an Würde und Rechten geboren. Sie sind begabt.\n";
    return text;
}

/// From a typed letter to the pixels of the window, in the middle of 100,000 letters.
void TippeBisZumBild(benchmark::State& zustand, TextWrapping umbruch) {
    auto feld = Neu<TextBox>();
    feld->SetAcceptsReturn(true);
    feld->SetTextWrapping(umbruch);
    feld->SetText(Absaetze(100'000));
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

/// A step of the wheel and its picture at the start of a long text, where most of it lies below.
void RolleOben(benchmark::State& zustand) {
    auto feld = Neu<TextBox>();
    feld->SetAcceptsReturn(true);
    feld->SetText(Absaetze(size_t(zustand.range())));
    Hosts::Probefenster fenster(feld, 800, 600);
    fenster->Bilder(5);
    double richtung = 1;
    for (auto _ : zustand) {
        fenster->Rolle({300, 300}, richtung = -richtung);
        fenster->Bild(fenster->Zeit() + 16);
    }
}
BENCHMARK(RolleOben)->Arg(10'000)->Arg(1'000'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
