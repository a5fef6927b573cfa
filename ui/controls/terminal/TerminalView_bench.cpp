/*
 * Measures the time from writing output into a terminal to the drawn frame. The emulator takes its
 * size from the buffer that the first frames have laid out, and 100 coloured lines fill the screen
 * before the clock runs.
 */
#include "ui/controls/terminal/TerminalSpiegel.h"
#include "ui/controls/terminal/TerminalView.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// What a screen of about 160 columns and 50 rows costs from the program's output to the finished picture.
void Bild(benchmark::State& zustand, std::u16string_view ausgabe, std::u16string_view anders) {
    auto ansicht = Neu<TerminalView>();
    Hosts::Probefenster fenster(ansicht, 1200, 800);
    fenster->Bilder();
    auto& puffer = ansicht->Puffer();
    Global::Terminal::Emulator emulator(puffer.Spalten(), puffer.Zeilen(), 10'000);
    TerminalSpiegel spiegel(emulator, Ref(&puffer));
    for (int i = 0; i < 100; i++)
        spiegel.Schreibe(
            u"\r\n\x1B[32mDec 31 20:30:28\x1B[0m rechner dienst[4711]: Verbindung \x1B[1mangenommen\x1B[0m, "
            u"alles in Ordnung, und so geht es weiter bis zum Ende der Zeile");
    fenster->Bilder();
    for (auto _ : zustand) {
        spiegel.Schreibe(ausgabe);
        fenster->Bild();
        // Two texts take turns, so that a pass does not write what the pass before it wrote; the
        // three cases change one cell, scroll by a line or repaint the screen.
        std::swap(ausgabe, anders);
    }
}
BENCHMARK_CAPTURE(Bild, EinZeichen, u"\rx", u"\ry");
BENCHMARK_CAPTURE(Bild, EineZeileHoeher, u"\r\nNeue Zeile", u"\r\nNoch eine");
BENCHMARK_CAPTURE(Bild, AllesNeu, u"\x1B#8", u"\x1B[2J");

} // namespace
} // namespace Tervan::UI::Controls
