#include "global/sprachen/CodeSprachen.h"
#include "ui/editor/CodeEditor.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

using Global::Sprachen::CodeSprachen;

std::u16string Vielmals(std::u16string_view text, size_t laenge) {
    std::u16string lang;
    lang.reserve(laenge + text.size());
    while (lang.size() < laenge)
        lang += text;
    return lang;
}

const std::u16string& Quelltext() {
    static const auto text = Vielmals(u"/* What it is good for */\n"
                                      u"static inline int rechne(const struct satz *s, unsigned long n)\n{\n"
                                      u"\tif (s->anzahl < n || !strcmp(s->name, \"unbekannt\"))\n"
                                      u"\t\treturn -EINVAL; // no more than that\n"
                                      u"\treturn s->werte[n] * 0x1F + MAXIMUM(n, 4711);\n}\n\n",
                                      2'000'000);
    return text;
}

const std::u16string& Protokoll() {
    static const auto text = Vielmals(u"Dec 31 20:30:28 rechner dienst[4711]: Verbindung von 192.0.2.17 "
                                      u"angenommen, alles in Ordnung\n",
                                      16'000'000);
    return text;
}

const std::u16string& EineZeile() {
    static const auto text =
        Vielmals(u"function f(a,b){return a+b*2||\"nichts\"}var x=[1,2,{k:/r+/g}];", 1'000'000);
    return text;
}

struct Fall {
    const std::u16string& (*Text)();
    std::u16string_view Sprache;
};
constexpr Fall Faelle[] = {{Quelltext, u"csharp"}, {Protokoll, u""}, {EineZeile, u"javascript"}};

/// A window as large as a screen of 4K, where text is drawn twice as large.
struct Probe {
    explicit Probe(const Fall& fall) {
        fenster->SetzeSkalierung(2);
        editor->SetLanguage(CodeSprachen::NachName(fall.Sprache));
        editor->SetText(fall.Text());
        editor->Focus();
        fenster->Bild();
    }
    const Ref<CodeEditor> editor = Neu<CodeEditor>();
    Hosts::Probefenster fenster{editor, 1920, 1080};
};

/// From the text in memory to the first picture.
void Oeffnen(benchmark::State& zustand) {
    const Fall& fall = Faelle[zustand.range(0)];
    Probe probe(fall);
    for (auto _ : zustand) {
        probe.editor->SetText(fall.Text());
        probe.fenster->Bild();
    }
}
BENCHMARK(Oeffnen)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

/// From the key to the finished picture, at the start, in the middle and at the end.
void Tippen(benchmark::State& zustand) {
    Probe probe(Faelle[zustand.range(0)]);
    probe.editor->SetIsCompletionOnTyping(false);
    const int32_t laenge = probe.editor->Document().Laenge();
    probe.editor->SetCaretIndex(int32_t(laenge * (zustand.range(1) / 100.0)));
    probe.fenster->Bild();
    bool getippt = false;
    for (auto _ : zustand) {
        if (getippt)
            probe.fenster->Taste(Eingabe::Key::Back);
        else
            probe.fenster->Tippe(u"x");
        getippt = !getippt;
        probe.fenster->Bild();
    }
}
BENCHMARK(Tippen)->ArgsProduct({{0, 1, 2}, {0, 50, 100}})->Unit(benchmark::kMicrosecond);

/// 100,000 hits in one change, and back again.
void AllesErsetzen(benchmark::State& zustand) {
    Probe probe({[]() -> const std::u16string& {
                     static const auto text = Vielmals(u"    wert = wert + 1;\n", 50'000 * 21);
                     return text;
                 },
                 u"csharp"});
    for (auto _ : zustand) {
        if (probe.editor->ReplaceAll(u"wert", u"ergebnis", {}) != 100'000)
            zustand.SkipWithError("Treffer fehlen");
        probe.fenster->Bild();
        probe.editor->Undo();
        probe.fenster->Bild();
    }
}
BENCHMARK(AllesErsetzen)->Unit(benchmark::kMillisecond);

void Blaettern(benchmark::State& zustand) {
    Probe probe(Faelle[zustand.range(0)]);
    for (auto _ : zustand) {
        probe.fenster->Taste(Eingabe::Key::PageDown);
        probe.fenster->Bild();
    }
}
BENCHMARK(Blaettern)->DenseRange(0, 1)->Unit(benchmark::kMicrosecond);

void Rollen(benchmark::State& zustand) {
    Probe probe(Faelle[zustand.range(0)]);
    for (auto _ : zustand) {
        probe.fenster->Rolle({500, 500}, -1);
        probe.fenster->Bild();
    }
}
BENCHMARK(Rollen)->DenseRange(0, 1)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
