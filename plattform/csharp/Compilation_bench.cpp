/*
 * Measures two costs on generated C# sources: reading a whole project of 2,000 files, and
 * exchanging one file in it. Both end by asking for the members of one class, because a
 * Compilation does its work only when asked. No references are given, so names such as IDisposable
 * stay undeclared.
 */
#include "plattform/csharp/Compilation.h"

#include "basis/zahlen/Zahl.h"

#include <benchmark/benchmark.h>

using namespace Tervan;
using namespace Tervan::CSharp;

namespace {

/// 500 lines as they are in projects: a class with comments, properties and methods.
std::u16string Quelle(int nummer) {
    std::u16string name = ZahlText(nummer);
    // The remainder spreads the classes over 40 namespaces: numbers 7 and 47 both land in
    // Projekt.Teil7, as Klasse7 and Klasse47.
    std::u16string text = u"using System;\nusing System.Collections.Generic;\n\nnamespace Projekt.Teil" +
                          ZahlText(nummer % 40) +
                          u"\n{\n    /// <summary>Eine Klasse.</summary>\n    public partial class Klasse" +
                          name + u" : Grund, IDisposable\n    {\n";
    // Each round adds 17 lines; with 8 before and 2 after, a file has 28 * 17 + 10 = 486, and
    // 2,000 files have 972,000.
    for (int i = 0; i < 28; i++) {
        std::u16string n = ZahlText(i);
        text += u"        private readonly Dictionary<string, List<int>> _feld" + n +
                u" = new Dictionary<string, List<int>>();\n"
                u"        [Obsolete(\"Nicht mehr\")]\n        public int Wert" +
                n +
                u" { get; private set; }\n\n"
                u"        /// <summary>Rechnet etwas aus.</summary>\n        public virtual string Rechne" +
                n +
                u"(int anzahl, string text = null)\n        {\n"
                u"            if (text == null || anzahl < 0)\n                throw new "
                u"ArgumentException($\"Falsch: {anzahl}\", nameof(text));\n"
                u"            foreach (var teil in text.Split(','))\n            {\n                // Jeder "
                u"Teil zählt.\n"
                u"                _feld" +
                n + u"[teil] = new List<int> { anzahl, Wert" + n +
                u" };\n            }\n"
                u"            return text + \"{\" + anzahl;\n        }\n\n";
    }
    return text + u"    }\n}\n";
}

const std::vector<Ref<SyntaxTree>>& Projekt() {
    // Parsed at the first call and shared from then on; never freed, so no destructor runs at
    // exit.
    static const auto& baeume = *new std::vector<Ref<SyntaxTree>>([] {
        std::vector<Ref<SyntaxTree>> alle;
        for (int i = 0; i < 2'000; i++)
            alle.push_back(SyntaxTree::ParseText(Quelle(i)));
        return alle;
    }());
    return baeume;
}

void LiesMillionZeilen(benchmark::State& state) {
    // Only the loop is timed, so building the texts does not count, while freeing the trees and
    // the compilation in each round does.
    std::vector<std::u16string> texte;
    for (int i = 0; i < 2'000; i++)
        texte.push_back(Quelle(i));
    for (auto _ : state) {
        std::vector<Ref<SyntaxTree>> baeume;
        for (const std::u16string& text : texte)
            baeume.push_back(SyntaxTree::ParseText(text));
        auto k = Compilation::Create(u"Projekt", std::move(baeume), {});
        benchmark::DoNotOptimize(k->GetTypeByMetadataName(u"Projekt.Teil7.Klasse7").GetMembers());
    }
}
BENCHMARK(LiesMillionZeilen)->Unit(benchmark::kMillisecond);

void AendereDatei(benchmark::State& state) {
    auto k = Compilation::Create(u"Projekt", Projekt(), {});
    Ref<SyntaxTree> alt = Projekt()[7];
    const std::u16string text = Quelle(7);
    for (auto _ : state) {
        Ref<SyntaxTree> neu = SyntaxTree::ParseText(text);
        k = k->ReplaceSyntaxTree(alt, neu);
        // The next round must name the tree that k holds now. With the first one,
        // ReplaceSyntaxTree would find nothing to replace from the second round on.
        alt = neu;
        benchmark::DoNotOptimize(k->GetTypeByMetadataName(u"Projekt.Teil7.Klasse7").GetMembers());
    }
}
BENCHMARK(AendereDatei)->Unit(benchmark::kMillisecond);

} // namespace
