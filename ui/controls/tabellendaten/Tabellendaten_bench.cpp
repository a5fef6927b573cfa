/*
 * Measures how long a million rows take to be sorted and how long a cell takes to show a new text.
 * All benchmarks share one table, which is filled before their timed loops begin. Sorting runs
 * once through SortierteQuelle and once through std::stable_sort with the same column bindings, so
 * that both can be compared. The text benchmark takes names from the same rows and runs a whole
 * pass of measuring, arranging and drawing for each.
 */
#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/controls/tabellendaten/SortierteQuelle.h"
#include "ui/controls/tabellendaten/Zellbindung.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextBlock.h"

#include <numeric>
#include <random>

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

struct Kunde : Objekt {
    std::u16string Name;
    double Umsatz = 0;
};

struct Tabelle {
    Tabelle() {
        // The fixed seed gives the same rows in each run, which keeps results comparable.
        std::mt19937 zufall(1);
        for (int i = 0; i < 1'000'000; i++) {
            auto kunde = Neu<Kunde>();
            // Amounts from 0.00 to 999,999.99 in steps of a hundredth; with a million rows some
            // are equal.
            kunde->Umsatz = zufall() % 100'000'000 / 100.0;
            // Names have 6 to 15 letters.
            for (int n = 6 + int(zufall() % 10); n > 0; n--)
                kunde->Name += char16_t(u'a' + zufall() % 26);
            Liste->Add(kunde);
        }
    }
    // Has to be declared before Quelle, which is made from it. Both exist before the constructor's
    // body fills the list.
    const Ref<ObservableCollection> Liste = Neu<ObservableCollection>();
    const Ref<Zeilenquelle> Quelle = Neu<Listenquelle>(Liste);
    const Ref<Zellbindung> Name = Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Kunde, std::u16string>(u"", [](Kunde& k) { return k.Name; }), false);
    const Ref<Zellbindung> Umsatz = Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Kunde, double>(u"", [](Kunde& k) { return k.Umsatz; }), false);
    const Ref<Zellbindung>& Nach(int64_t spalte) const { return spalte ? Name : Umsatz; }

    // Built by the first benchmark that asks and kept until the program ends.
    static const Tabelle& Eine() {
        static const Tabelle tabelle;
        return tabelle;
    }
};

/// A million rows by a number (0) or a text (1).
void Sortieren(benchmark::State& state) {
    const auto& tabelle = Tabelle::Eine();
    const auto& spalte = tabelle.Nach(state.range(0));
    Sortierlauf lauf;
    // The source sorts while it is constructed, so creating it is the work that is timed. `lauf`
    // is kept across the iterations.
    for (auto _ : state)
        benchmark::DoNotOptimize(Neu<SortierteQuelle>(
            tabelle.Quelle, [&](Objekt* a, Objekt* b) { return lauf.Vergleiche(*spalte, a, b); }, nullptr,
            &lauf));
}
BENCHMARK(Sortieren)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// The same by the standard library, which reads both values for each comparison.
void SortierenMitStableSort(benchmark::State& state) {
    const auto& tabelle = Tabelle::Eine();
    const auto& spalte = tabelle.Nach(state.range(0));
    for (auto _ : state) {
        // Collecting the rows is part of the timed work, not only the sorting.
        std::vector<Ref<Objekt>> zeilen;
        for (int32_t i = 0; i < tabelle.Quelle->Anzahl(); i++)
            zeilen.push_back(tabelle.Quelle->Zustand(i).Element);
        std::vector<int32_t> folge(zeilen.size());
        std::iota(folge.begin(), folge.end(), 0);
        // Row numbers are sorted, not the rows themselves; the result has the form that
        // SortierteQuelle::Sortiere returns.
        std::stable_sort(folge.begin(), folge.end(), [&](int32_t a, int32_t b) {
            return spalte->Vergleiche(zeilen[size_t(a)].get(), zeilen[size_t(b)].get()) < 0;
        });
        benchmark::DoNotOptimize(folge);
    }
}
BENCHMARK(SortierenMitStableSort)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// A cell that shows one row after the other, as when a table scrolls.
template <typename T>
void NeuerText(benchmark::State& state) {
    auto element = Neu<T>();
    Media::DrawingContext zeichnung;
    const auto bild = Media::DrawingList::CreateReusable();
    std::vector<std::u16string> texte;
    // The names are copied beforehand, so that finding a row isn't measured.
    for (int i = 0; i < 1000; i++)
        texte.push_back(static_cast<Kunde&>(*Tabelle::Eine().Liste->Item(i)).Name);
    size_t i = 0;
    for (auto _ : state) {
        // The two elements name their setter differently; `if constexpr` keeps the call that T
        // lacks from being compiled.
        if constexpr (std::is_same_v<T, Zelltext>)
            element->SetzeText(texte[i++ % 1000]);
        else
            element->SetText(texte[i++ % 1000]);
        // The new text has to be measured and arranged before it is drawn. The size stays at 80 by
        // 30, so only the text differs between iterations.
        element->Measure({80, 30});
        element->Arrange({0, 0, 80, 30});
        zeichnung.Open(bild);
        element->Zeichne(zeichnung);
        zeichnung.Close();
    }
}
BENCHMARK(NeuerText<Zelltext>);
BENCHMARK(NeuerText<TextBlock>);

} // namespace
} // namespace Tervan::UI::Controls
