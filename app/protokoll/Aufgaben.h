#pragma once

#include "app/protokoll/DebugGrenzen.h"
#include "basis/text/Ausdruck.h"

/// Tasks and start profiles: programs that extensions offer to run.
namespace Tervan::Studio {

using Umgebungswerte = std::map<std::u16string, std::u16string>;

/// Finds errors and warnings in the output of a task.
struct Fehlermuster {
    std::u16string Regex;                      ///< a regular expression, or the name of a built-in pattern
    std::optional<std::u16string> Basisordner; ///< where relative file names begin; else the working folder
    TERVAN_VERBUND(Fehlermuster, Regex, Basisordner)

    static constexpr std::u16string_view Eingebaut[] = {u"$msbuild", u"$tsc",    u"$javac",
                                                        u"$maven",   u"$gradle", u"$cc"};
};

struct StudioAufgabe {
    std::u16string Id; ///< unique within its extension
    std::u16string Titel;
    std::u16string Gruppe; ///< one of AufgabenGruppen::Alle
    std::u16string Programm;
    std::vector<std::u16string> Argumente;
    std::optional<std::u16string> Arbeitsordner; ///< else the folder of the workspace
    std::optional<Umgebungswerte> Umgebung;
    std::vector<Studio::Fehlermuster> Fehlermuster;
    bool Vorgabe = false; ///< the commands that build, clean and test take the first of their group
    std::optional<std::u16string> BautWie; ///< the id of a task whose findings this one renews
    std::optional<int32_t> OhneTests;      ///< the code with which it ends when it has found no test
    TERVAN_VERBUND(StudioAufgabe, Id, Titel, Gruppe, Programm, Argumente, Arbeitsordner, Umgebung,
                   Fehlermuster, Vorgabe, BautWie, OhneTests)
};

namespace AufgabenGruppen {
inline constexpr std::u16string_view Alle[] = {u"erstellen", u"neuErstellen", u"bereinigen", u"testen",
                                               u"sonstige"};
}

struct Startprofil {
    std::u16string Id; ///< unique within its extension
    std::u16string Titel;
    std::u16string Programm;
    std::vector<std::u16string> Argumente;
    bool ImTerminal = false;
    std::optional<std::u16string> Arbeitsordner; ///< else the folder of the workspace
    std::optional<Umgebungswerte> Umgebung;
    std::optional<std::u16string> VorherAufgabe; ///< a task that has to succeed first
    std::optional<DebugKonfiguration> Debuggen;
    TERVAN_VERBUND(Startprofil, Id, Titel, Programm, Argumente, ImTerminal, Arbeitsordner, Umgebung,
                   VorherAufgabe, Debuggen)
};

/// Extensions are strangers: what they offer is checked before anything else sees it.
namespace AufgabenGrenzen {

/// The usable entries. What is dropped and why is added to `fehler`.
std::vector<StudioAufgabe> Pruefe(std::vector<StudioAufgabe> aufgaben, std::vector<std::u16string>& fehler);
std::vector<Startprofil> Pruefe(std::vector<Startprofil> profile, std::vector<std::u16string>& fehler);

/// An expression of a pattern; its time grows with the text alone.
std::optional<Ausdruck> Uebersetze(std::u16string_view muster, std::u16string& fehler);

/// "arbeitsbereich:" and a pattern for files, such as "**/*.csproj".
bool IstArbeitsbereichMuster(std::u16string_view ereignis);
inline constexpr std::u16string_view Arbeitsbereich = u"arbeitsbereich:";

} // namespace AufgabenGrenzen

} // namespace Tervan::Studio
