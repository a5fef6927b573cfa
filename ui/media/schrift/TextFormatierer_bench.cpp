/*
 * Measures how long it takes to set short lines of code, a paragraph whose face changes with each
 * word, and long justified paragraphs in three scripts. Each benchmark prepares its text, faces
 * and sections ahead of the timed loop, so that only Formatiere is counted, and DoNotOptimize
 * keeps the unused layouts from being optimised away. All of them share one library, which is
 * filled when first asked for.
 */
#include "ui/media/schrift/TextFormatierer.h"

#include "basis/text/Text.h"
#include "ui/media/schrift/Schriftbibliothek.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Media {

namespace {

constexpr double Unbegrenzt = std::numeric_limits<double>::infinity();

const Ref<Schriftbibliothek>& Bibliothek() {
    // The scan of the system fonts runs at the first call only, and each benchmark makes that call
    // before its timed loop.
    static const auto bibliothek = [] {
        auto neue = Neu<Schriftbibliothek>(int64_t{128} << 20, 10'000, 20'000);
        neue->DurchsucheSystemschriften();
        return neue;
    }();
    return bibliothek;
}

/// A screen full of code: 60 lines, each word a section of its own, as highlighting makes them.
void Codezeilen(benchmark::State& zustand) {
    constexpr std::u16string_view zeilen[] = {
        u"    for (auto& eintrag : eintraege_) {",
        u"        if (eintrag.Quelle.empty() || !eintrag.Schrift)",
        u"            continue; // nothing to see here",
        u"        summe += eintrag.Breite * faktor + 0.5;",
        u"    }",
        u"    return std::clamp(summe, kleinste_, groesste_);",
    };
    auto schrift = Bibliothek()->Finde(u"DejaVu Sans Mono", 400, 5, false);
    TextFormatierer formatierer{Bibliothek()};
    std::vector<std::vector<TextAbschnitt>> abschnitte;
    for (auto zeile : zeilen) {
        auto& worte = abschnitte.emplace_back();
        for (auto wort : Teile(zeile.substr(zeile.find_first_not_of(u' ')), u' '))
            worte.push_back({int(wort.size()) + 1, schrift, 14, int(worte.size()) % 3});
        // The first section also takes the indent that was cut off above. For "    }" that makes 1
        // + 1 + 4 = 6 in a text of 5, since the last word counts a space that isn't there. A line
        // of nothing but spaces would have no first word to add to.
        worte[0].Laenge += int(zeile.find_first_not_of(u' '));
    }
    for (auto _ : zustand)
        for (size_t i = 0; i < 60; i++)
            benchmark::DoNotOptimize(formatierer.Formatiere(zeilen[i % std::size(zeilen)],
                                                            abschnitte[i % std::size(zeilen)], Unbegrenzt,
                                                            TextAusrichtung::Anfang));
}
BENCHMARK(Codezeilen)->Unit(benchmark::kMicrosecond);

/// So many words in one paragraph, every other one bold.
void FetteWorte(benchmark::State& zustand) {
    const Ref<Schrift> schriften[] = {Bibliothek()->Rueckfall(400, 5, false),
                                      Bibliothek()->Rueckfall(700, 5, false)};
    std::u16string text;
    std::vector<TextAbschnitt> abschnitte;
    for (int64_t i = 0; i < zustand.range(0); i++) {
        // These 5 units are what the section below covers, so text and sections stay in step.
        text += u"Wort ";
        abschnitte.push_back({5, schriften[i % 2], 14});
    }
    TextFormatierer formatierer{Bibliothek()};
    for (auto _ : zustand)
        benchmark::DoNotOptimize(formatierer.Formatiere(text, abschnitte, 600, TextAusrichtung::Anfang));
    // Counts words, so that the rates for 1000 and 20'000 can be compared: if they differ, the
    // cost of a word depends on the length of the paragraph.
    zustand.SetItemsProcessed(int64_t(zustand.iterations()) * zustand.range(0));
}
BENCHMARK(FetteWorte)->Arg(1000)->Arg(20'000)->Unit(benchmark::kMicrosecond);

/// A paragraph of some thousand letters, in lines of 600.
void LangerAbsatz(benchmark::State& zustand, std::u16string_view satz) {
    // Grows by whole sentences: the German one has 65 units and goes in 77 times, which makes
    // 5005. An empty sentence would keep the loop running forever.
    std::u16string text;
    while (text.size() < 5000)
        text += satz;
    auto schrift = Bibliothek()->Rueckfall(400, 5, false);
    TextFormatierer formatierer{Bibliothek()};
    for (auto _ : zustand)
        benchmark::DoNotOptimize(formatierer.Formatiere(text, schrift, 14, 600, TextAusrichtung::Blocksatz));
    zustand.SetItemsProcessed(int64_t(zustand.iterations()) * int64_t(text.size()));
}
BENCHMARK_CAPTURE(LangerAbsatz, Deutsch, u"Alle Menschen sind frei und gleich an Würde und Rechten geboren. ")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LangerAbsatz, Hebraeisch, u"כל בני האדם נולדו בני חורין ושווים בערכם ובזכויותיהם. ")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LangerAbsatz, Chinesisch, u"人人生而自由,在尊严和权利上一律平等。")
    ->Unit(benchmark::kMicrosecond);

} // namespace

} // namespace Tervan::UI::Media
