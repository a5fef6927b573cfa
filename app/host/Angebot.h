#pragma once

#include "app/protokoll/HostProtokoll.h"
#include "app/protokoll/Sprachmeldungen.h"

/// What an extension offers besides its manifest: the file that it names as its "einstieg", in JSON. No code
/// of extensions runs.
///
/// Names in the texts of servers, tasks, profiles, debuggers and commands, and in the arguments of a tree's
/// nodes, are filled in: "${ordner}" is the folder of the workspace, "${erweiterung}" that of the extension,
/// "${studio}" that of the studio, "${name}" the last part of the workspace's name. Servers also get
/// "${schalter}" and "${baudaten}", which say how C and C++ in the folder is compiled, and "${vertraut}",
/// whether the user lets its settings start programs; "${venv}" is its own Python, if he does, and
/// "${ablage}", until then, a folder elsewhere for what they keep. What is offered for each file knows it as
/// "${datei}", with "${name}" and, without the ending, "${stamm}"; for each program, as "${programm}". Of two
/// programs called alike, "${name}" says where they lie; for ids there is "${unterpfad}", which always does.
/// Profiles know the file in front, which has to be of a language of the extension, as "${vorn}", and the
/// folder to run it in as "${vornOrdner}". Debuggers also get "${programm}", which the build has made, and
/// "${prozess}", which the user is asked for.
///
/// All of them know the settings by their keys, "${go.pfad}", and the arguments of a handler the data of its
/// view, also what the user has typed there: "${wort}". Each value stays within its text.
namespace Tervan::Studio {

/// In which folders something is offered.
struct Ordnerart {
    std::u16string Hat;        ///< only with this file; empty for all
    std::u16string HatZeile;   ///< and only if one of its lines begins with this expression
    std::u16string HatNicht;   ///< only without this one
    std::u16string JeDatei;    ///< once for each file with this ending
    std::u16string JeDateiMit; ///< of those, only the ones that have this expression, if any has it
    std::u16string Hauptdatei; ///< among those, and the first, in any case
    bool JeProgramm = false;   ///< once for each program in the folder, or once if there is none yet
    TERVAN_VERBUND(Ordnerart, Hat, HatZeile, HatNicht, JeDatei, JeDateiMit, Hauptdatei, JeProgramm)
};

/// Settings that keep a server from running what files of the folder name. They count until the user trusts
/// it. He is asked for the files that `Wo` names; without one they are for what may come later.
struct Ordnerzusatz {
    Ordnerart Wo;
    std::vector<std::u16string> Braucht; ///< only with one of these files, as for debuggers
    Json Einstellungen;
    TERVAN_VERBUND(Ordnerzusatz, Wo, Braucht, Einstellungen)
};

struct Sprachserver {
    std::u16string Sprache;
    std::u16string Programm;
    std::vector<std::u16string> Argumente;
    std::optional<Umgebungswerte> Umgebung;
    Json Optionen;
    std::vector<Ordnerzusatz> OhneVertrauen;
    std::u16string Hinweis;    ///< for the user, when it can't be started
    std::u16string OhneFormat; ///< and when it formats nothing
    std::vector<Sprachluecke> Luecken;
    TERVAN_VERBUND(Sprachserver, Sprache, Programm, Argumente, Umgebung, Optionen, OhneVertrauen, Hinweis,
                   OhneFormat, Luecken)
};

struct Aufgabenangebot {
    Ordnerart Wo;
    StudioAufgabe Aufgabe;
    TERVAN_VERBUND(Aufgabenangebot, Wo, Aufgabe)
};

struct Profilangebot {
    Ordnerart Wo;
    Startprofil Profil;
    TERVAN_VERBUND(Profilangebot, Wo, Profil)
};

struct Debuggerangebot {
    std::u16string Typ;
    std::vector<std::u16string> Braucht; ///< one of these files; "*", "{a,b}" and "~" are as in shells
    std::u16string Hinweis;              ///< for the user, when there is none of them
    DebugAdapterStart Start;
    TERVAN_VERBUND(Debuggerangebot, Typ, Braucht, Hinweis, Start)
};

/// A node of a tree view.
struct Knotenangebot {
    std::u16string Ansicht;
    Wahltext Unter; ///< the node above; nothing for roots
    BaumKnoten Knoten;
    TERVAN_VERBUND(Knotenangebot, Ansicht, Unter, Knoten)
};

/// The program that runs when one of the extension's commands does; what the command is told follows its
/// arguments. Or the view that it opens as a document.
struct Befehlsangebot {
    std::u16string Befehl;
    std::u16string Programm;
    std::vector<std::u16string> Argumente;
    std::u16string Arbeitsordner = u"${ordner}";
    Umgebungswerte Umgebung;
    std::u16string Ansicht;
    TERVAN_VERBUND(Befehlsangebot, Befehl, Programm, Argumente, Arbeitsordner, Umgebung, Ansicht)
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
    std::vector<Befehlsangebot> Befehle;
    TERVAN_VERBUND(Angebot, Sprachserver, Aufgaben, Startprofile, Debugger, Knoten, Ansichten, Befehle)
};

} // namespace Tervan::Studio
