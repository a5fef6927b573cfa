// dotnet PROGRAM.dll ARGUMENTS…            starts a program of ours: a native one, whatever its name ends in
// dotnet msbuild PROJECT -getItem:X …      answers questions about a project, without running anything of it
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "plattform/dotnet/Projektauswertung.h"

#include <iostream>

#include <unistd.h>

using namespace Tervan;
using namespace Tervan::Dotnet;

namespace {

/// As MSBuild writes it.
Json Antworte(const std::u16string& projekt, std::span<const std::u16string> fragen) {
    std::vector<std::pair<std::u16string, std::u16string>> feste;
    auto wert = [](std::u16string_view frage) { return frage.substr(frage.find(u':') + 1); };
    // Properties are gathered before anything is asked, because the constructor already evaluates
    // the project with them; their place among the questions doesn't matter. The first equals sign
    // divides: "-p:A=b=c" sets A to "b=c".
    for (std::u16string_view frage : fragen)
        if (size_t gleich = frage.find(u'='); frage.starts_with(u"-p:") && gleich != frage.npos)
            feste.emplace_back(frage.substr(3, gleich - 3), frage.substr(gleich + 1));
    Projektauswertung auswertung(projekt, Programmordner(), feste);
    Json::Objekt werte, posten;
    // Answers keep the order of the questions within each list, and arguments of other kinds are
    // passed over.
    for (std::u16string_view frage : fragen)
        if (frage.starts_with(u"-getProperty:"))
            werte.push_back({std::u16string(wert(frage)), auswertung.Wert(wert(frage))});
        else if (frage.starts_with(u"-getItem:"))
            posten.push_back({std::u16string(wert(frage)), auswertung.Posten(wert(frage))});
    return Json::Objekt{{u"Properties", std::move(werte)}, {u"Items", std::move(posten)}};
}

} // namespace

int main(int anzahl, char** argumente) {
    std::vector<std::u16string> texte;
    for (int i = 1; i < anzahl; i++)
        texte.push_back(VonUtf8(argumente[i]));
    try {
        if (texte.size() >= 2 && texte[0] == u"msbuild") {
            // Nothing is printed until all answers are there, so an exception leaves the output
            // empty.
            std::cout << Antworte(texte[1], std::span(texte).subspan(2)).SchreibeEingerueckt() << '\n';
            return 0;
        }
        if (!texte.empty() && Endet(texte[0], u".dll", GrossKlein::Egal)) {
            // On success execv doesn't return, so what follows is only for failure. Shifted by
            // one, the arguments make the program's path its own argv[0], and the null at the end
            // of the list stays in place.
            execv(argumente[1], argumente + 1);
            std::cerr << argumente[1]
                      << " lässt sich nicht starten; Programme für .NET brauchen das .NET SDK.\n";
            return 1;
        }
        // "msbuild" without a project also ends up here, and the exit code is 1 as for an
        // exception.
        std::cerr << "Hier ist kein .NET SDK installiert. Ohne es lassen sich nur Projekte auswerten.\n";
    } catch (const Ausnahme& fehler) {
        std::cerr << NachUtf8(fehler.Nachricht()) << '\n';
    }
    return 1;
}
