// csharp_auszug FILE.cs | LIST: prints what C# sources declare, one fact a line, to compare it with what a
// compiler makes of them. LIST holds references ("-r:NAME"), symbols ("-d:NAME") and files, one a line.

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Auszug.h"

#include <cstdio>

namespace Tervan::CSharp {

namespace {

// Must end with a slash, as names are appended directly.
constexpr std::u16string_view Bibliotheken = u"/usr/lib/mono/4.5/";

std::u16string Lies(std::u16string_view pfad) {
    Bytes bytes = LiesDatei(pfad, 1 << 28);
    std::string_view text = AlsZeichen(bytes);
    // These two bytes mark little-endian UTF-16. The length drops the mark: 10 bytes make 5 units,
    // of which 4 are text. The units are copied into the result, so it outlives `bytes`.
    if (text.starts_with("\xFF\xFE"))
        return {reinterpret_cast<const char16_t*>(text.data() + 2), text.size() / 2 - 1};
    return VonUtf8(text);
}

Ref<MetadataReference> Verweis(std::u16string name) {
    // "System.Core" becomes "System.Core.dll", while "X.DLL" stays as it is.
    if (!Endet(name, u".dll", GrossKlein::EgalAscii))
        name += u".dll";
    // The name as given comes first, so a file reachable that way wins over the library of the
    // same name.
    auto verweis = MetadataReference::CreateFromFile(name);
    return verweis ? verweis : MetadataReference::CreateFromFile(std::u16string(Bibliotheken) + name);
}

} // namespace

void Drucke(std::u16string_view eingabe) {
    // A single source file is treated as a list with one entry, so the loop below serves both
    // cases.
    std::u16string liste = eingabe.ends_with(u".cs") ? std::u16string(eingabe) : Lies(eingabe);
    ParseOptions optionen;
    std::vector<Ref<MetadataReference>> verweise;
    // Sets drop repeated entries and fix the order, whatever the order in the list. The four names
    // here are referenced even if the list has none.
    std::set<std::u16string> dateien, namen = {u"mscorlib", u"System", u"System.Core", u"System.Xml"};
    for (std::u16string_view zeile : Teile(liste, u'\n'))
        if (zeile.starts_with(u"-r:"))
            namen.emplace(zeile.substr(3));
        else if (zeile.starts_with(u"-d:"))
            optionen.PreprocessorSymbols.emplace_back(zeile.substr(3));
        else if (!zeile.empty())
            dateien.emplace(zeile);
    for (const std::u16string& name : namen)
        verweise.push_back(Verweis(name));
    std::vector<Ref<SyntaxTree>> baeume;
    for (const std::u16string& datei : dateien) {
        baeume.push_back(SyntaxTree::ParseText(Lies(datei), optionen, datei));
        // Messages go to stderr to keep the facts on stdout free of them, and they do not stop the
        // run. StartLine counts from 0.
        for (const Diagnostic& d : baeume.back()->GetDiagnostics())
            std::fprintf(stderr, "%s(%d): %s\n", NachUtf8(d.Place.Path).c_str(), d.Place.Span.StartLine + 1,
                         NachUtf8(d.Message).c_str());
    }
    for (const std::u16string& zeile : Auszug(Compilation::Create(u"Auszug", baeume, verweise)->Assembly()))
        std::puts(NachUtf8(zeile).c_str());
}

} // namespace Tervan::CSharp

int main(int argc, char** argv) {
    // The comma prints the usage and then returns 2.
    if (argc != 2)
        return std::fputs("csharp_auszug FILE.cs | LIST\n", stderr), 2;
    Tervan::CSharp::Drucke(Tervan::VonUtf8(argv[1]));
    return 0;
}
