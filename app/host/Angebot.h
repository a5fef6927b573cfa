#pragma once

#include "app/protokoll/Aufgaben.h"

/// What an extension offers besides its manifest: the file that it names as its "einstieg", in JSON. No code
/// of extensions runs.
namespace Tervan::Studio {

struct Sprachserver {
    std::u16string Sprache;
    std::u16string Programm;
    std::vector<std::u16string> Argumente;
    std::optional<Umgebungswerte> Umgebung;
    Json Optionen;
    std::u16string Hinweis; ///< for the user, when it can't be started
    TERVAN_VERBUND(Sprachserver, Sprache, Programm, Argumente, Umgebung, Optionen, Hinweis)
};

struct Aufgabenangebot {
    std::u16string Braucht; ///< only in folders that have this file; empty for all
    StudioAufgabe Aufgabe;
    TERVAN_VERBUND(Aufgabenangebot, Braucht, Aufgabe)
};

struct Profilangebot {
    std::u16string Braucht;
    Startprofil Profil;
    TERVAN_VERBUND(Profilangebot, Braucht, Profil)
};

struct Debuggerangebot {
    std::u16string Typ;
    DebugAdapterStart Start;
    TERVAN_VERBUND(Debuggerangebot, Typ, Start)
};

struct Angebot {
    std::vector<Studio::Sprachserver> Sprachserver;
    std::vector<Aufgabenangebot> Aufgaben;
    std::vector<Profilangebot> Startprofile;
    std::vector<Debuggerangebot> Debugger;
    TERVAN_VERBUND(Angebot, Sprachserver, Aufgaben, Startprofile, Debugger)
};

} // namespace Tervan::Studio
