/*
 * Measures how long a keystroke in a large page takes until the diagnostics and the view at the
 * cursor are there. The page is built once, and each round changes it through the document store
 * and asks the analyser again.
 */
#include "larix/server/Analysator.h"
#include "larix/server/Meldungen.h"

#include <benchmark/benchmark.h>

using namespace Tervan::UI::Larix;
using namespace Tervan::UI::Larix::Sprachserver;

namespace {

// Gives an empty answer, so no project is loaded and the page's own cost is measured.
class OhneProjekt final : public IProjektQuelle {
    TERVAN_KLASSE(OhneProjekt, IProjektQuelle, u"")
public:
    Projektantwort Lade(const std::u16string&, const Tervan::CancellationToken&) override { return {}; }
};

/// A key in the middle of a page, until its diagnostics are known and the place under the cursor is.
void TasteBisMeldungen(benchmark::State& state) {
    std::u16string text = u"<Grid xmlns=\"urn:tervan:larix\">\n";
    for (int64_t i = 0; i < state.range(0); i++)
        text += u"  <Button Content=\"{Binding Name, Mode=OneWay}\" Grid.Row=\"1\" Margin=\"4,2\" />\n";
    Dokumentablage dokumente;
    Arbeitsbereich bereich(Tervan::Neu<OhneProjekt>());
    Analysator analysator(dokumente, bereich);
    const std::u16string uri = u"untitled:seite";
    dokumente.Oeffne({uri, u"larix", 0, text + u"</Grid>"});
    const int32_t zeile = static_cast<int32_t>(state.range(0) / 2);
    int32_t version = 0;
    for (auto _ : state) {
        const Lsp::Position hier{zeile, 20};
        dokumente.Aendere({{uri, ++version}, {{Lsp::Range{hier, hier}, u"x"}}});
        benchmark::DoNotOptimize(Meldungen::Von(*analysator.Analyse(uri, {})));
        benchmark::DoNotOptimize(analysator.SichtAuf(uri, hier, {}));
    }
}
BENCHMARK(TasteBisMeldungen)->Arg(2'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

} // namespace
