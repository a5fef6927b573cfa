#include "ui/text/TextPuffer.h"

#include <benchmark/benchmark.h>
#include <random>

namespace Tervan::UI::Controls {
namespace {

std::u16string Zeilen(int64_t laenge) {
    std::u16string text;
    while (static_cast<int64_t>(text.size()) < laenge)
        text += u"    int32_t ort = std::clamp(von, 0, Laenge());\n";
    text.resize(static_cast<size_t>(laenge));
    return text;
}

/// A character somewhere in the text, and back.
void AendereIrgendwo(benchmark::State& zustand) {
    TextPuffer puffer(Zeilen(zustand.range(0)));
    std::mt19937 zufall(1);
    for (auto _ : zustand) {
        int32_t ort = static_cast<int32_t>(zufall() % static_cast<uint32_t>(puffer.Laenge()));
        puffer.Waehle(ort, ort);
        puffer.Ersetze(u"x", AenderungsArt::Eingabe);
        puffer.Rueckgaengig();
    }
}
BENCHMARK(AendereIrgendwo)->Arg(1 << 10)->Arg(1 << 16)->Arg(1 << 20)->Arg((1 << 24) - 1);

} // namespace
} // namespace Tervan::UI::Controls
