#pragma once

#include "app/protokoll/HostProtokoll.h"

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

/// A node of a tree view.
struct Knotenangebot {
    std::u16string Ansicht;
    Wahltext Unter; ///< the node above; nothing for roots
    BaumKnoten Knoten;
    TERVAN_VERBUND(Knotenangebot, Ansicht, Unter, Knoten)
};

/// What a handler in the markup of a view does: one of the studio's commands.
struct Handlerangebot {
    std::u16string Name;
    BefehlParameter Befehl;
    TERVAN_VERBUND(Handlerangebot, Name, Befehl)
};

struct Ansichtsangebot {
    std::u16string Ansicht;
    InhaltErgebnis Inhalt;
    std::vector<Handlerangebot> Handler;
    TERVAN_VERBUND(Ansichtsangebot, Ansicht, Inhalt, Handler)
};

struct Angebot {
    std::vector<Studio::Sprachserver> Sprachserver;
    std::vector<Aufgabenangebot> Aufgaben;
    std::vector<Profilangebot> Startprofile;
    std::vector<Debuggerangebot> Debugger;
    std::vector<Knotenangebot> Knoten;
    std::vector<Ansichtsangebot> Ansichten;
    TERVAN_VERBUND(Angebot, Sprachserver, Aufgaben, Startprofile, Debugger, Knoten, Ansichten)
};

} // namespace Tervan::Studio
