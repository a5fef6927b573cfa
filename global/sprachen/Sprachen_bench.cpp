/*
 * Measures how fast ZerlegeText highlights about two million characters for several languages. The
 * text is built before the timed loop, so building it does not count. Three runs see normal lines,
 * while the html run gets the whole text as one line.
 */
#include "global/sprachen/CodeSprachen.h"

#include <benchmark/benchmark.h>

namespace Tervan::Global::Sprachen {
namespace {

constexpr std::u16string_view Quelltext =
    u"    /// <summary>Zählt die Wörter einer Datei.</summary>\n"
    u"    public static async Task<int> Zaehle(string pfad, int hoechstens = 0x7FFF) {\n"
    u"        var text = await File.ReadAllTextAsync(pfad); // alles auf einmal\n"
    u"        return Math.Min(text.Split(' ', '\\n').Length, hoechstens);\n"
    u"    }\n\n";

/// As lines, and as one line such as tools write them.
void Zerlege(benchmark::State& zustand, std::u16string_view name, bool einzeilig) {
    std::u16string text;
    // The loop stops once the size is reached, so the text ends on a whole copy of Quelltext.
    while (text.size() < 2'000'000)
        text += Quelltext;
    if (einzeilig)
        std::ranges::replace(text, u'\n', u' ');
    auto sprache = CodeSprachen::NachName(name);
    for (auto _ : zustand)
        ZerlegeText(*sprache, text,
                    [](size_t, auto, auto& abschnitte) { benchmark::DoNotOptimize(abschnitte); });
    // Items are UTF-16 units, so the reported rate reads as characters per second.
    zustand.SetItemsProcessed(zustand.iterations() * static_cast<int64_t>(text.size()));
}
BENCHMARK_CAPTURE(Zerlege, CSharp, u"csharp", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Zerlege, JavaScript, u"javascript", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Zerlege, Sql, u"sql", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Zerlege, EineZeile, u"html", true)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::Global::Sprachen
