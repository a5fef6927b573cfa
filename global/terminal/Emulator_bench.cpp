/*
 * Measures how many bytes per second the emulator takes in, next to libvterm with the same texts.
 * Miss cuts each text into the same pieces for both, and the terminals are set up before it
 * starts, so setting up is not counted. They keep their state from one round to the next.
 */
#include "global/terminal/Emulator.h"

#include <benchmark/benchmark.h>
#include <vterm.h>

namespace Tervan::Global::Terminal {
namespace {

constexpr int Spalten = 80, Zeilen = 24, Rueckblick = 10'000;
constexpr size_t Stueck = 16'384; // what a reader takes at once

std::string Wiederholt(std::string_view text) {
    std::string aus;
    // The last repetition stays whole, so a text may be a little longer.
    while (aus.size() < 4'000'000)
        aus += text;
    return aus;
}
const std::string protokoll =
    Wiederholt("Dec 31 20:30:28 rechner dienst[4711]: Verbindung angenommen\r\n"
               "kurz\r\n"
               "Eine Zeile, die so lang ist, dass sie am Ende des Bildschirms nicht "
               "aufhört, sondern in der nächsten weitergeht.\r\n");
const std::string bunt = Wiederholt("\x1B[0m\x1B[01;34mordner\x1B[0m  \x1B[01;32mprogramm\x1B[0m  "
                                    "\x1B[38;5;208mbild.png\x1B[0m \x1B[K\r\n\x1B[3;1H\x1B[1;7mHilfe\x1B[m");
// Has no printable ASCII at all, so each byte passes through the UTF-8 decoder.
const std::string japanisch =
    Wiederholt("吾輩は猫である。名前はまだ無い。どこで生れたかとんと見当がつかぬ。\r\n");

template <typename F>
void Miss(benchmark::State& zustand, const std::string& text, F&& schreibe) {
    // A piece may end inside a character or a sequence, as it does when reading from a program.
    for (auto _ : zustand)
        for (size_t i = 0; i < text.size(); i += Stueck)
            schreibe(std::string_view(text).substr(i, Stueck));
    zustand.SetBytesProcessed(zustand.iterations() * text.size());
}

void Schreiben(benchmark::State& zustand, const std::string& text) {
    Emulator emulator(Spalten, Zeilen, Rueckblick);
    Miss(zustand, text, [&](std::string_view stueck) { emulator.Schreibe(stueck); });
}
BENCHMARK_CAPTURE(Schreiben, Protokoll, protokoll);
BENCHMARK_CAPTURE(Schreiben, Bunt, bunt);
BENCHMARK_CAPTURE(Schreiben, Japanisch, japanisch);

/// The peer keeps no scrollback here.
void SchreibenVterm(benchmark::State& zustand, const std::string& text) {
    VTerm* vterm = vterm_new(Zeilen, Spalten);
    vterm_set_utf8(vterm, true);
    VTermScreen* schirm = vterm_obtain_screen(vterm);
    vterm_screen_enable_altscreen(schirm, true);
    // Merged damage is flushed after each piece, so that its cost is part of the measurement.
    vterm_screen_set_damage_merge(schirm, VTERM_DAMAGE_SCROLL);
    vterm_screen_reset(schirm, true);
    Miss(zustand, text, [&](std::string_view stueck) {
        vterm_input_write(vterm, stueck.data(), stueck.size());
        vterm_screen_flush_damage(schirm);
    });
    vterm_free(vterm);
}
BENCHMARK_CAPTURE(SchreibenVterm, Protokoll, protokoll);
BENCHMARK_CAPTURE(SchreibenVterm, Bunt, bunt);
BENCHMARK_CAPTURE(SchreibenVterm, Japanisch, japanisch);

} // namespace
} // namespace Tervan::Global::Terminal
