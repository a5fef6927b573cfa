/*
 * Measures the translation of markup in three situations: against a project created anew, against
 * a known project after an edit, and for many pages that share a chain of dictionaries. Quelle and
 * Projekt build the C# side from test sources, while the markup is put together as text and parsed
 * before the timed loops. The first two benchmarks keep the creation of the project out of the
 * measured time; the third includes it.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

/// A server that translates at every key keeps the memory for it: getting it anew takes longer than the work.
const int Speicher = mallopt(M_TRIM_THRESHOLD, 256 << 20) + mallopt(M_MMAP_THRESHOLD, 32 << 20);

Ref<CSharp::SyntaxTree> Quelle(const char16_t* name) {
    const Bytes bytes = LiesDatei(VonUtf8(Testdaten) + name, 1 << 20);
    return CSharp::SyntaxTree::ParseText(VonUtf8(AlsZeichen(bytes)));
}

Ref<CSharp::Compilation> Projekt() {
    // The static keeps the framework reference for the whole run, so its source is parsed once,
    // while the compilation below is created anew at each call.
    static const auto rahmenwerk =
        CSharp::MetadataReference::CreateFromSource(u"Tervan.UI", Quelle(u"Rahmenwerk.cs")->Text());
    return CSharp::Compilation::Create(u"Werkstatt", {Quelle(u"Werkstatt.cs")}, {rahmenwerk});
}

/// 2,000 elements, as forms have them.
Dokument Formular(std::u16string_view titel) {
    std::u16string text =
        u"<Window x:Class='Werkstatt.Formular' xmlns='urn:tervan:larix' xmlns:x='urn:tervan:larix:x' "
        u"xmlns:w='using:Werkstatt' x:DataType='w:Kunde' Title='" +
        std::u16string(titel) + u"'>\n  <StackPanel>\n";
    // Each round adds a Grid, two TextBlocks and a Button, so 500 rounds make the 2,000 elements.
    // The counter keeps the names unique, from Feld0 to Feld499.
    for (int i = 0; i < 500; i++)
        text += u"    <Grid Margin='8,4' Background='#F0F0F0'>\n      <TextBlock Text='Name des Kunden' "
                u"Grid.Row='1' Opacity='0.8'/>\n      <TextBlock x:Name='Feld" +
                VonUtf8(std::to_string(i)) +
                u"' Text='{Binding Nachbar.Name, Mode=TwoWay}' Margin='0,2'/>\n      <Button "
                u"Content='Ändern' IsEnabled='False' Margin='12'/>\n    </Grid>\n";
    return LarixLeser::Lies(u"/home/benutzer/projekte/werkstatt/Formular.larix",
                            text + u"  </StackPanel>\n</Window>");
}

// Anything that is kept per compilation starts cold here, because each iteration gets its own.
void UebersetzeNeuesProjekt(benchmark::State& state) {
    const Dokument dokument = Formular(u"A");
    for (auto _ : state) {
        // Creating the project is not part of the measured time, only the first translation
        // against it.
        state.PauseTiming();
        const auto projekt = Projekt();
        state.ResumeTiming();
        benchmark::DoNotOptimize(Uebersetzer::Uebersetze({.Dokument = dokument}, *projekt));
    }
}
BENCHMARK(UebersetzeNeuesProjekt)->Unit(benchmark::kMillisecond);

/// As when somebody types: the document is another one, the project the same.
void UebersetzeNachAenderung(benchmark::State& state) {
    const auto projekt = Projekt();
    // The two differ only in the title and take turns, so no iteration gets the same document as
    // the one before.
    const Dokument dokumente[] = {Formular(u"A"), Formular(u"B")};
    int i = 0;
    for (auto _ : state) {
        const Dokument& dokument = dokumente[i++ % 2];
        // With argument 1 a new Fundbuch is filled in each iteration, and its construction counts
        // towards the time; with 0 the translation runs without one.
        if (state.range(0)) {
            Fundbuch buch(200'000, 200'000);
            benchmark::DoNotOptimize(Uebersetzer::Uebersetze({.Dokument = dokument}, *projekt, {}, &buch));
        } else {
            benchmark::DoNotOptimize(Uebersetzer::Uebersetze({.Dokument = dokument}, *projekt));
        }
    }
}
BENCHMARK(UebersetzeNachAenderung)->ArgName("buch")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// Pages that share dictionaries, from the text to the source.
void UebersetzeSeiten(benchmark::State& state) {
    const auto anzahl = static_cast<size_t>(state.range(0));
    // Ends inside the open x:Class value: the caller adds the rest of the class name and the
    // closing quote, so "W3" gives x:Class='Werkstatt.W3'.
    const std::u16string kopf = u" xmlns='urn:tervan:larix' xmlns:x='urn:tervan:larix:x' x:Class='Werkstatt.";
    const std::u16string einbindung = u"<ResourceDictionary.MergedDictionaries><ResourceDictionary Source='";
    std::vector<Dokument> dokumente;
    for (int i = 0; i < 10; i++) {
        const std::u16string nummer = VonUtf8(std::to_string(i));
        std::u16string text = u"<ResourceDictionary" + kopf + u"W" + nummer + u"'>";
        // Builds a chain: W9 merges W8, W8 merges W7, and so on down to W0, which merges nothing.
        if (i > 0)
            text += einbindung + u"W" + VonUtf8(std::to_string(i - 1)) +
                    u".larix'/></ResourceDictionary.MergedDictionaries>";
        for (int k = 0; k < 50; k++)
            text +=
                u"<Thickness x:Key='K" + nummer + u"_" + VonUtf8(std::to_string(k)) + u"'>1,2</Thickness>";
        dokumente.push_back(LarixLeser::Lies(u"/p/W" + nummer + u".larix", text + u"</ResourceDictionary>"));
    }
    // Each page merges only W9 but uses the keys K0_0 to K0_39, which are defined in W0, at the
    // far end of the chain of ten.
    for (size_t i = 0; i < anzahl; i++) {
        const std::u16string nummer = VonUtf8(std::to_string(i));
        std::u16string text =
            u"<Window" + kopf + u"S" + nummer + u"'><Window.Resources>" + einbindung +
            u"W9.larix'/></ResourceDictionary.MergedDictionaries></Window.Resources><StackPanel>";
        for (int k = 0; k < 40; k++)
            text += u"<Button Margin='{StaticResource K0_" + VonUtf8(std::to_string(k)) + u"}'/>";
        dokumente.push_back(LarixLeser::Lies(u"/p/S" + nummer + u".larix", text + u"</StackPanel></Window>"));
    }
    for (auto _ : state) {
        const auto projekt = Projekt();
        // Two passes are needed, since Waehle chooses from the dictionaries of all documents and
        // so the table must be complete before the first translation.
        std::vector<Woerterbuch> tabellen;
        for (const Dokument& dokument : dokumente)
            tabellen.push_back(Uebersetzer::LiesWoerterbuch(dokument, *projekt));
        const EquatableArray<Woerterbuch> alle = std::move(tabellen);
        for (const Dokument& dokument : dokumente) {
            Fundbuch buch(200'000, 200'000);
            benchmark::DoNotOptimize(
                Uebersetzer::Uebersetze(Abhaengigkeiten::Waehle(dokument, alle), *projekt, {}, &buch));
        }
    }
    // Only pages count as items. With 100 pages, 110 documents are translated per iteration,
    // because the ten dictionaries are translated too.
    state.SetItemsProcessed(static_cast<int64_t>(state.iterations() * anzahl));
}
BENCHMARK(UebersetzeSeiten)->Arg(100)->Arg(1'000)->Unit(benchmark::kMillisecond);

} // namespace
