/*
 * Times cluster finding and case-insensitive comparison, each beside ICU's counterpart on the same
 * texts. Two texts of at least 20,000 units are built before main: plain German, where nearly
 * every step can take the short way inside GraphemLaenge, and a mix of scripts, flags, joined
 * pictures and combining marks that needs the rules far more often. Items processed are UTF-16
 * units, so the rates of a pair can be set side by side.
 */
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <benchmark/benchmark.h>
#include <unicode/brkiter.h>
#include <unicode/ustring.h>

namespace Tervan {
namespace {

const std::u16string deutsch = [] {
    std::u16string text;
    while (text.size() < 20000)
        text += u"Der Bär äußerte übrigens, daß große Vögel gern über öde Höfe fliegen.\r\n";
    return text;
}();
const std::u16string gemischt = [] {
    std::u16string text;
    while (text.size() < 20000)
        for (const char16_t* teil : {u"Grüße ", u"👩‍👩‍👧 und ", u"🇩🇪🇨🇭, ", u"नमस्ते दुनिया, ",
                                     u"한국어 ", u"текст, ", u"Ελληνικά, ", u"e\x301, ", u"日本語。\n"})
            text += teil;
    return text;
}();

void Grapheme(benchmark::State& zustand, const std::u16string& text) {
    for (auto _ : zustand)
        for (size_t ort = 0; ort < text.size(); ort += GraphemLaenge(text, ort))
            benchmark::DoNotOptimize(ort);
    zustand.SetItemsProcessed(zustand.iterations() * text.size());
}
BENCHMARK_CAPTURE(Grapheme, Deutsch, deutsch);
BENCHMARK_CAPTURE(Grapheme, Gemischt, gemischt);

void GraphemeIcu(benchmark::State& zustand, const std::u16string& text) {
    UErrorCode fehler = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> grenzen(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getGerman(), fehler));
    // An alias over the text instead of a copy, so the text has to outlive it.
    icu::UnicodeString icuText(false, text.data(), static_cast<int32_t>(text.size()));
    for (auto _ : zustand) {
        grenzen->setText(icuText);
        while (grenzen->next() != icu::BreakIterator::DONE)
            ;
    }
    zustand.SetItemsProcessed(zustand.iterations() * text.size());
}
BENCHMARK_CAPTURE(GraphemeIcu, Deutsch, deutsch);
BENCHMARK_CAPTURE(GraphemeIcu, Gemischt, gemischt);

// Must stand below deutsch, since variables of one file are initialised in the order of their
// definitions. As ß stays ß, both texts are equally long, which lets GleichEgalIcu pass one length
// for the two.
const std::u16string gross = NachGross(deutsch);

void GleichEgal(benchmark::State& zustand) {
    for (auto _ : zustand)
        benchmark::DoNotOptimize(Gleich(deutsch, gross, GrossKlein::Egal));
    zustand.SetItemsProcessed(zustand.iterations() * deutsch.size());
}
BENCHMARK(GleichEgal);

void GleichEgalIcu(benchmark::State& zustand) {
    for (auto _ : zustand)
        benchmark::DoNotOptimize(
            u_memcasecmp(deutsch.data(), gross.data(), static_cast<int32_t>(deutsch.size()), 0));
    zustand.SetItemsProcessed(zustand.iterations() * deutsch.size());
}
BENCHMARK(GleichEgalIcu);

} // namespace
} // namespace Tervan
