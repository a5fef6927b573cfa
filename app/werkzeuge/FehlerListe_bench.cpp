/*
 * Measures what a refresh of the error list costs when a small source changes beside a large one.
 * The large source is set once before the loop; each round replaces ten findings of a second
 * source while the clock stands, then times Aktualisiere and one frame.
 */
#include "app/werkzeuge/FehlerListe.h"

#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::Studio::App {
namespace {

std::vector<SprachDiagnose> Funde(int64_t anzahl, int64_t dateien, int32_t zeile) {
    std::vector<SprachDiagnose> funde;
    for (int64_t i = 0; i < anzahl; i++)
        funde.push_back({.Uri = u"file:///projekt/drivers/net/datei" + WertText(i % dateien) + u".c",
                         .Bereich = {{int32_t(i) + zeile, 0}, {}},
                         .Schwere = i % 3 ? DiagnoseSchwere::Warnung : DiagnoseSchwere::Fehler,
                         .Meldung = u"unused variable 'x' [-Wunused-variable]"});
    return funde;
}

/// The list has so many findings, and ten others come for one file, as while somebody types in it.
void ZehnNeueFunde(benchmark::State& state) {
    const auto diagnosen = Neu<DiagnosenSammlung>();
    diagnosen->SetzeQuelle(u"make", Funde(state.range(0), 900, 0));
    const auto liste = Neu<FehlerListe>(diagnosen);
    UI::Hosts::Probefenster fenster(liste, 1200, 300);
    fenster->Bilder();
    int32_t zeile = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // The Lines move by one a round, 1 to 10 and then 2 to 11, so that no round brings just
        // what is there already.
        diagnosen->SetzeQuelle(u"c", Funde(10, 1, ++zeile));
        state.ResumeTiming();
        liste->Aktualisiere();
        fenster->Bild();
    }
}
BENCHMARK(ZehnNeueFunde)->Arg(500)->Arg(49'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::Studio::App
