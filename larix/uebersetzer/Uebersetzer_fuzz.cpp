#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"

#include <cstdlib>

// Whatever stands at the wrong place in a page gets a diagnosis there, never an internal error. The input
// says which words of a page with every construct take the place of which others. To be run in testdaten/.

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

std::u16string Lies(std::u16string_view name) {
    const Bytes bytes = LiesDatei(name, 1 << 20);
    return VonUtf8(AlsZeichen(bytes));
}

/// The text in pieces: names and values alternate with what stands between them.
std::vector<std::u16string> Woerter() {
    std::vector<std::u16string> woerter{u""};
    bool imWort = false;
    for (char16_t c : Lies(u"Alles.larix")) {
        const bool gehoert = std::u16string_view(u" \n<>/=\"{},'").find(c) == size_t(-1);
        if (gehoert != imWort)
            woerter.emplace_back();
        imWort = gehoert;
        woerter.back() += c;
    }
    return woerter;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    static const auto projekt = CSharp::Compilation::Create(
        u"Werkstatt", {CSharp::SyntaxTree::ParseText(Lies(u"Werkstatt.cs"))},
        {CSharp::MetadataReference::CreateFromSource(u"Tervan.UI", Lies(u"Rahmenwerk.cs"))});
    static const std::vector tabellen{
        Uebersetzer::LiesWoerterbuch(LarixLeser::Lies(u"Farben.larix", Lies(u"Farben.larix")), *projekt)};
    static const std::vector<std::u16string> woerter = Woerter();

    std::vector<std::u16string> neu = woerter;
    for (size_t i = 0; i + 4 <= laenge; i += 4) {
        // Names and values have odd places.
        const size_t ziel = (daten[i] | daten[i + 1] << 8) % (woerter.size() / 2) * 2 + 1;
        const size_t quelle = (daten[i + 2] | daten[i + 3] << 8) % (woerter.size() / 2) * 2 + 1;
        neu[ziel] = woerter[quelle];
    }
    std::u16string text;
    for (const std::u16string& wort : neu)
        text += wort;
    const Dokument dokument = LarixLeser::Lies(u"Alles.larix", text);
    Uebersetzer::LiesWoerterbuch(dokument, *projekt);
    Fundbuch buch(1'000, 1'000);
    const Ausgabe ausgabe =
        Uebersetzer::Uebersetze(Abhaengigkeiten::Waehle(dokument, tabellen), *projekt, {}, &buch);
    for (const DiagnoseInfo& d : ausgabe.Diagnosen)
        if (d.Id == u"LX0001" || d.Text.empty() || d.Laenge < 0)
            std::abort();
    return 0;
}
