/*
 * Measures Arbeitsbereich on a generated project: once loading from nothing, once a single changed
 * source. Grossprojekt writes the files, serves as the project source and removes the folder at
 * the end. Each round finishes with a type lookup, so the time covers the way to a usable answer
 * and not just the call.
 */
#include "basis/dateien/Datei.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "larix/projekt/Arbeitsbereich.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Larix {
namespace {

constexpr int Dateien = 2000, Typen = 10; // of 50 lines each: a million lines

// The namespace repeats every 40 files: file 7 is in Teil7, and so is file 47. The lookups for
// Gross.Teil7.Klasse7_3 below rest on this and on the type number 3.
std::string Quelle(int n) {
    std::string text = "using System;\nusing System.Collections.Generic;\n\nnamespace Gross.Teil" +
                       std::to_string(n % 40) + " {\n";
    for (int t = 0; t < Typen; t++) {
        const std::string name = "Klasse" + std::to_string(n) + "_" + std::to_string(t);
        text += "    /// <summary>Etwas Grosses.</summary>\n    public partial class " + name +
                " : Basis<int> {\n";
        for (int i = 0; i < 8; i++) {
            const std::string m = std::to_string(i);
            text += "        public string Wert" + m + " { get; set; } = \"x\";\n        public int Rechne" +
                    m +
                    "(List<int> liste, int n) {\n            foreach (var x in liste)\n                if (x "
                    "> n) n += x;\n"
                    "            return n;\n        }\n";
        }
        text += "    }\n";
    }
    return text + "}\n";
}

/// A folder with a large project, gone at the end.
class Grossprojekt final : public IProjektQuelle {
    TERVAN_KLASSE(Grossprojekt, IProjektQuelle, u"Test")
public:
    Grossprojekt() {
        LegeOrdnerAn(ordner);
        Schreibe(u"a.csproj", "");
        for (int i = 0; i < Dateien; i++)
            Schreibe(u"q" + ZahlText(i) + u".cs", Quelle(i));
    }
    ~Grossprojekt() override { Loesche(ordner); }
    void Schreibe(std::u16string_view name, std::string_view text) {
        ErsetzeDatei(ordner + u"/" + std::u16string(name), AlsBytes(text));
    }
    // Hands out paths only; reading the sources is left to the workspace and so falls into the
    // measured load.
    Projektantwort Lade(const std::u16string& projektDatei, const CancellationToken&) override {
        ProjektInfo info{.ProjektDatei = projektDatei, .AssemblyName = u"Gross"};
        for (int i = 0; i < Dateien; i++)
            info.Quellen.push_back(ordner + u"/q" + ZahlText(i) + u".cs");
        return {std::move(info), {}};
    }
    // Set before the constructor body runs, which already writes there. The random part keeps
    // several runs apart.
    const std::u16string ordner = Pfad::Verbinde(Zwischenordner(), u"bench/" + ZufallsId());
};

void ProjektLaden(benchmark::State& lauf) {
    // Created outside the loop, so writing the files isn't measured.
    const auto projekt = Neu<Grossprojekt>();
    for (auto _ : lauf) {
        // A new workspace each round, else Fuer would return the state it already has.
        Arbeitsbereich bereich(projekt);
        auto stand = bereich.Fuer(projekt->ordner + u"/x.larix", {}).Stand;
        if (!stand->Kompilation->GetTypeByMetadataName(u"Gross.Teil7.Klasse7_3"))
            lauf.SkipWithError("not found");
    }
}
BENCHMARK(ProjektLaden)->Unit(benchmark::kMillisecond);

void DateiAendern(benchmark::State& lauf) {
    const auto projekt = Neu<Grossprojekt>();
    Arbeitsbereich bereich(projekt);
    // The page doesn't exist; its folder is enough to find a.csproj. The first lookup happens
    // before the loop and stays out of the measurement.
    auto stand = bereich.Fuer(projekt->ordner + u"/x.larix", {}).Stand;
    (void)stand->Kompilation->GetTypeByMetadataName(u"Gross.Teil7.Klasse7_3");
    for (auto _ : lauf) {
        // The file on disk stays the same. The report alone makes the workspace read it again and
        // replace its tree.
        bereich.DateiGeaendert(projekt->ordner + u"/q7.cs", DateiAenderung::Geaendert);
        // The state from before the loop still serves, because a changed source replaces the
        // compilation inside it.
        if (!stand->Kompilation->GetTypeByMetadataName(u"Gross.Teil7.Klasse7_3"))
            lauf.SkipWithError("not found");
    }
}
BENCHMARK(DateiAendern)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Larix
