/*
 * Measures how long it takes to read and to compare documents close to the limit on nodes. Both
 * benchmarks use the text of GrossesFenster, built before the timed loop.
 */
#include "larix/dokument/LarixLeser.h"

#include <benchmark/benchmark.h>

using namespace Tervan::UI::Larix;

namespace {

/// About the largest document that is allowed: 19,600 nodes.
std::u16string GrossesFenster() {
    std::u16string text = u"<Fenster xmlns=\"urn:markup\" xmlns:x=\"urn:markup:x\">\n";
    // Each round gives 7 nodes: five elements, the text of the tool tip and " und Text". 2,800
    // rounds make 19,600, and the root is one more; the white space between elements is not
    // counted.
    for (int i = 0; i < 2'800; i++)
        text +=
            u"  <Grid Margin=\"8,0\" ColumnDefinitions=\"Auto,*,120\">\n"
            u"    <TextBlock x:Name=\"titel\" Text=\"{Binding Titel}\" FontSize='14' Grid.Column=\"1\"/>\n"
            u"    <Button Click=\"BeiKlick\" IsEnabled=\"{Binding Bereit, Mode=OneWay}\" Grid.Column=\"2\">\n"
            u"      <Button.ToolTip>Größe &amp; Lage des Fensters ändern</Button.ToolTip>\n"
            u"    </Button>\n"
            u"    <Image Source=\"bild.png\" Width=\"16\" Height=\"16\"/> und Text\n"
            u"  </Grid>\n";
    return text + u"</Fenster>";
}

void LiesDokument(benchmark::State& state) {
    const std::u16string text = GrossesFenster();
    // The copy of the text that Lies takes is timed too. value() throws if the text was refused,
    // so a failed reading cannot pass for a fast one.
    for (auto _ : state)
        benchmark::DoNotOptimize(LarixLeser::Lies(u"a.larix", text).Wurzel.value());
    state.SetItemsProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK(LiesDokument)->Unit(benchmark::kMillisecond);

void VergleicheDokumente(benchmark::State& state) {
    const Dokument a = LarixLeser::Lies(u"a.larix", GrossesFenster());
    const Dokument b = LarixLeser::Lies(u"a.larix", GrossesFenster());
    // Equal but read separately, so no difference ends the comparison early.
    for (auto _ : state)
        benchmark::DoNotOptimize(a == b);
}
BENCHMARK(VergleicheDokumente)->Unit(benchmark::kMillisecond);

} // namespace
