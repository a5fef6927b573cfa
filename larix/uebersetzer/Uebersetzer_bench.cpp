#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"

#include <benchmark/benchmark.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

Ref<CSharp::SyntaxTree> Quelle(const char16_t* name) {
    const Bytes bytes = LiesDatei(VonUtf8(Testdaten) + name, 1 << 20);
    return CSharp::SyntaxTree::ParseText(
        VonUtf8({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
}

Ref<CSharp::Compilation> Projekt() {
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
    for (int i = 0; i < 500; i++)
        text += u"    <Grid Margin='8,4' Background='#F0F0F0'>\n"
                u"      <TextBlock Text='Name des Kunden' Grid.Row='1' Opacity='0.8'/>\n"
                u"      <TextBlock x:Name='Feld" +
                VonUtf8(std::to_string(i)) +
                u"' Text='{Binding Nachbar.Name, Mode=TwoWay}' Margin='0,2'/>\n"
                u"      <Button Content='Ändern' IsEnabled='False' Margin='12'/>\n"
                u"    </Grid>\n";
    return LarixLeser::Lies(u"/home/benutzer/projekte/werkstatt/Formular.larix",
                            text + u"  </StackPanel>\n</Window>");
}

void UebersetzeNeuesProjekt(benchmark::State& state) {
    const Dokument dokument = Formular(u"A");
    for (auto _ : state) {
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
    const Dokument dokumente[] = {Formular(u"A"), Formular(u"B")};
    int i = 0;
    for (auto _ : state) {
        const Dokument& dokument = dokumente[i++ % 2];
        if (state.range(0)) {
            Fundbuch buch(200'000, 200'000);
            benchmark::DoNotOptimize(Uebersetzer::Uebersetze({.Dokument = dokument}, *projekt, {}, &buch));
        } else {
            benchmark::DoNotOptimize(Uebersetzer::Uebersetze({.Dokument = dokument}, *projekt));
        }
    }
}
BENCHMARK(UebersetzeNachAenderung)->ArgName("buch")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
