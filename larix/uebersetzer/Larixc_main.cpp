/*
 * A command-line program that translates a project's documents in several passes. It sorts the
 * arguments into references, C# trees and documents, adds declarations of the pages' classes to
 * the compilation, reads the dictionaries and only then translates each document. The order
 * matters, since the later passes use what the earlier ones gathered. It returns 0 without
 * diagnoses, 1 with some, and 2 when a library can't be read or an Ausnahme is caught.
 */
#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/uebersetzer/Uebersetzer.h"

#include <iostream>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

std::u16string LiesText(const std::u16string& pfad) {
    const Bytes bytes = LiesDatei(pfad, 64 << 20);
    // utf8 is a view into bytes, which has to live until the conversion is done. A byte order mark
    // takes 3 bytes and is cut off, or it would become part of the text.
    std::string_view utf8 = AlsZeichen(bytes);
    return VonUtf8(utf8.starts_with("\xEF\xBB\xBF") ? utf8.substr(3) : utf8);
}

} // namespace

/// larixc [-r LIBRARY]… [-o FOLDER] FILE.cs… FILE.larix…
/// Translates the documents of a project, to the standard output or to files in a folder, and tells what is
/// wrong with them. A library is an assembly or C# text.
int main(int anzahl, char** argumente) try {
    std::vector<Ref<CSharp::MetadataReference>> verweise;
    std::vector<Ref<CSharp::SyntaxTree>> baeume;
    std::vector<Dokument> dokumente;
    std::u16string ordner;
    for (int i = 1; i < anzahl; i++) {
        std::u16string argument = VonUtf8(argumente[i]);
        if (argument == u"-o" && i + 1 < anzahl)
            ordner = VonUtf8(argumente[++i]);
        else if (argument == u"-r" && i + 1 < anzahl)
            verweise.push_back(CSharp::MetadataReference::CreateFromFile(VonUtf8(argumente[++i])));
        else if (argument.ends_with(u".cs"))
            baeume.push_back(CSharp::SyntaxTree::ParseText(LiesText(argument), {}, argument));
        else
            dokumente.push_back(LarixLeser::Lies(argument, LiesText(argument)));
    }
    // An unreadable library shows up as null here, so this check stands before the compilation
    // gets the list.
    if (std::ranges::find(verweise, nullptr) != verweise.end()) {
        std::cerr << "A library can't be read.\n";
        return 2;
    }
    auto compilation = CSharp::Compilation::Create(u"Projekt", baeume, verweise);
    std::vector<Uebersetzer::Seitenklasse> klassen;
    for (const Dokument& dokument : dokumente)
        if (auto klasse = Uebersetzer::LiesKlasse(dokument))
            klassen.push_back(*std::move(klasse));
    // Erklaere still works with the compilation of the user's code alone; from here on the name
    // stands for the one that knows the pages' classes too.
    compilation = compilation->AddSyntaxTrees(
        {CSharp::SyntaxTree::ParseText(Uebersetzer::Erklaere(klassen, *compilation))});
    std::vector<Woerterbuch> tabellen;
    // These have to be complete before the first translation, as Waehle gets the whole list for
    // each document.
    for (const Dokument& dokument : dokumente)
        tabellen.push_back(Uebersetzer::LiesWoerterbuch(dokument, *compilation));

    bool fehlerfrei = true;
    for (const Dokument& dokument : dokumente) {
        const Ausgabe ausgabe =
            Uebersetzer::Uebersetze(Abhaengigkeiten::Waehle(dokument, tabellen), *compilation);
        const std::string text = NachUtf8(ausgabe.Quelltext);
        if (ordner.empty())
            std::cout << text;
        else
            ErsetzeDatei(ordner + u'/' + ausgabe.Hinweisname, AlsBytes(text));
        // Diagnoses don't hold back the source, which has been put out by now. They go to the
        // error stream so that they don't mix with it.
        for (const DiagnoseInfo& d : ausgabe.Diagnosen)
            std::cerr << NachUtf8(Formatiere(u"{0}({1},{2}): {3} {4}\n", ausgabe.Pfad, d.Ort.Zeile,
                                             d.Ort.Spalte, d.Id, d.Text));
        fehlerfrei &= ausgabe.Diagnosen.empty();
    }
    return fehlerfrei ? 0 : 1;
} catch (const Ausnahme& fehler) {
    std::cerr << NachUtf8(fehler.Nachricht()) << '\n';
    return 2;
}
