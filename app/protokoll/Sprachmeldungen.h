#pragma once

#include "basis/json/Json.h"
#include "basis/objekte/Wert.h"

#include <map>

/// What the studio and the extension host tell each other about language servers.
namespace Tervan::Studio {

/// What may be missing on the user's machine, so that a server does less than it could.
struct Sprachluecke {
    std::u16string Zeile;  ///< a part of the line in which the server says so; empty if it is missing itself
    std::u16string Status; ///< for the status bar, behind the language's name
    std::u16string Hinweis;
    TERVAN_VERBUND(Sprachluecke, Zeile, Status, Hinweis)
};

/// "sprache/starten"
struct SprachStartParameter {
    std::u16string Erweiterung;
    std::u16string Sprache;
    std::u16string Programm;
    std::vector<std::u16string> Argumente;
    std::optional<std::u16string> Arbeitsordner; ///< else the folder of the workspace
    std::optional<std::map<std::u16string, std::u16string>> Umgebung;
    Json Optionen;      ///< for the server, in "initialize"
    Json Einstellungen; ///< for the server, as soon as it runs
    /// Settings that count only once the user trusts the folder.
    std::optional<std::u16string> Ausgelassen;
    std::vector<Sprachluecke> Luecken;
    std::u16string OhneFormat; ///< for the user, when the server formats nothing
    bool Vertraut = false;     ///< whether it may load what it finds in the folder
    TERVAN_VERBUND(SprachStartParameter, Erweiterung, Sprache, Programm, Argumente, Arbeitsordner, Umgebung,
                   Optionen, Einstellungen, Ausgelassen, Luecken, OhneFormat, Vertraut)
};

/// "sprache/melden" and "sprache/gemeldet": notifications to and from the server
struct SprachMeldungParameter {
    std::u16string Erweiterung;
    std::u16string Sprache;
    std::u16string Methode;
    Json Wert;
    TERVAN_VERBUND(SprachMeldungParameter, Erweiterung, Sprache, Methode, Wert)
};

/// "sprache/fragen": a request to the server
struct SprachFrageParameter {
    std::u16string Erweiterung;
    std::u16string Sprache;
    std::u16string Methode;
    Json Wert;
    TERVAN_VERBUND(SprachFrageParameter, Erweiterung, Sprache, Methode, Wert)
};

/// "sprache/zustand"
struct SprachZustandParameter {
    std::u16string Sprache;
    std::u16string Zustand; ///< "startet", "bereit", "neugestartet" or "angehalten"
    std::optional<std::u16string> Grund;
    TERVAN_VERBUND(SprachZustandParameter, Sprache, Zustand, Grund)
};

} // namespace Tervan::Studio
