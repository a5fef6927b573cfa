/*
 * Measures how fast two RpcGegenstelle objects in one process talk through two crossed pipes,
 * where each reads what the other writes. Meldungen sends one-way messages in batches of 1000 and
 * waits until the receiver has counted them; Anfragen blocks for the echo of one request before it
 * sends the next. Handlers are registered before either side is started.
 */
#include "global/jsonrpc/RpcGegenstelle.h"

#include <benchmark/benchmark.h>

namespace Tervan::Global {

namespace {

struct Paar {
    Paar() {
        Rohr hin, her;
        a = Neu<RpcGegenstelle>(hin.Ausgang, her.Eingang);
        b = Neu<RpcGegenstelle>(her.Ausgang, hin.Eingang);
        b->BeiMeldung<Json>(u"m", [this](Json) { zahl++; });
        b->Behandle<Json, Json>(u"f", [](Json p, CancellationToken) -> Aufgabe<Json> { co_return p; });
        a->Starte();
        b->Starte();
    }
    ~Paar() {
        a->Dispose();
        b->Dispose();
    }
    Ref<RpcGegenstelle> a, b;
    std::atomic<int64_t> zahl = 0;
};

const Json Aenderung = Json::Lies(
    R"({"textDocument":{"uri":"file:///home/x/projekt/datei.cpp","version":7},"contentChanges":[{"range":{"start":)"
    R"({"line":10,"character":4},"end":{"line":10,"character":4}},"text":"x"}]})");

} // namespace

void Meldungen(benchmark::State& state) {
    Paar paar;
    int64_t gesendet = 0;
    for (auto _ : state) {
        for (int i = 0; i < 1000; i++)
            paar.a->Melde(u"m", Aenderung);
        gesendet += 1000;
        // Neither counter is reset between rounds: after round 3 both stand at 3000. Waiting here
        // puts the handling into the measured time, not just the sending.
        while (paar.zahl < gesendet)
            std::this_thread::yield();
    }
    state.SetItemsProcessed(gesendet);
}
BENCHMARK(Meldungen)->UseRealTime();

/// One after the other: the way there and back.
void Anfragen(benchmark::State& state) {
    Paar paar;
    for (auto _ : state)
        paar.a->FrageAsync(u"f", Aenderung).Ergebnis();
}
BENCHMARK(Anfragen)->UseRealTime();

} // namespace Tervan::Global
