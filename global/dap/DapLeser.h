#pragma once

#include "basis/json/Json.h"
#include "basis/objekte/Wert.h"

#include <map>

/// What the studio takes from debug adapters. They are programs of any origin, so nothing here fails: what is
/// missing or of another kind counts as absent, and every count and length has a limit.
namespace Tervan::Global::Dap {

using Wahltext = std::optional<std::u16string>;
using Wahlzahl = std::optional<int32_t>;

struct DapFaehigkeiten {
    bool ConfigurationDone = false;
    bool BedingteHaltepunkte = false, Trefferzahl = false, Protokollpunkte = false;
    bool Beenden = false, NeuStarten = false;
    bool Hover = false; ///< evaluates without side effects
    bool VariableSetzen = false;
    bool Ausnahmeangaben = false;
    TERVAN_VERBUND(DapFaehigkeiten, ConfigurationDone, BedingteHaltepunkte, Trefferzahl, Protokollpunkte,
                   Beenden, NeuStarten, Hover, VariableSetzen, Ausnahmeangaben)
};

struct DapQuelle {
    Wahltext Name, Pfad;
    Wahlzahl Referenz; ///< above 0: only the adapter has the text
    TERVAN_VERBUND(DapQuelle, Name, Pfad, Referenz)
};

struct DapHaltepunkt {
    Wahlzahl Id;
    bool Bestaetigt = false;
    Wahlzahl Zeile; ///< from 1, as it came
    Wahltext Meldung;
    std::optional<DapQuelle> Quelle;
    TERVAN_VERBUND(DapHaltepunkt, Id, Bestaetigt, Zeile, Meldung, Quelle)
};

struct DapThread {
    int32_t Id = 0;
    std::u16string Name;
    TERVAN_VERBUND(DapThread, Id, Name)
};

struct DapRahmen {
    int32_t Id = 0;
    std::u16string Name;
    std::optional<DapQuelle> Quelle;
    int32_t Zeile = 0, Spalte = 0; ///< from 1; 0 when nothing came
    TERVAN_VERBUND(DapRahmen, Id, Name, Quelle, Zeile, Spalte)
};

struct DapBereich {
    std::u16string Name;
    int32_t Referenz = 0;
    bool Teuer = false;
    TERVAN_VERBUND(DapBereich, Name, Referenz, Teuer)
};

struct DapVariable {
    std::u16string Name, Wert;
    Wahltext Typ;
    int32_t Referenz = 0;        ///< above 0: it has members
    Wahlzahl Benannt, Indiziert; ///< how many
    Wahltext Ausdruck;           ///< what evaluates to it
    TERVAN_VERBUND(DapVariable, Name, Wert, Typ, Referenz, Benannt, Indiziert, Ausdruck)
};

struct DapHalt {
    std::u16string Grund;
    Wahlzahl Thread;
    bool AlleThreads = false;
    Wahltext Text;
    std::vector<int32_t> Haltepunkte;
    bool Nebenbei = false; ///< what the user looks at stays
    TERVAN_VERBUND(DapHalt, Grund, Thread, AlleThreads, Text, Haltepunkte, Nebenbei)
};

struct DapAusgabe {
    std::u16string Kategorie, Text;
    TERVAN_VERBUND(DapAusgabe, Kategorie, Text)
};

struct DapTerminalAnfrage {
    std::u16string Art;
    Wahltext Titel;
    std::u16string Ordner;
    std::vector<std::u16string> Argumente;       ///< the program first
    std::map<std::u16string, Wahltext> Umgebung; ///< without a value: not to be set
    TERVAN_VERBUND(DapTerminalAnfrage, Art, Titel, Ordner, Argumente, Umgebung)
};

struct DapStartAnfrage {
    std::u16string Anfrage; ///< "launch" or "attach"
    Json Konfiguration;     ///< an object
    TERVAN_VERBUND(DapStartAnfrage, Anfrage, Konfiguration)
};

/// Bodies of answers and events, and arguments of requests; undefined ones count as empty.
namespace DapLeser {

DapFaehigkeiten Faehigkeiten(const Json& inhalt);
/// The n-th belongs to the n-th that was sent.
std::vector<DapHaltepunkt> Haltepunkte(const Json& inhalt);
std::optional<DapHaltepunkt> Haltepunkt(const Json& haltepunkt);
std::vector<DapThread> Threads(const Json& inhalt);
std::vector<DapRahmen> Rahmen(const Json& inhalt);
std::vector<DapBereich> Bereiche(const Json& inhalt);
std::vector<DapVariable> Variablen(const Json& inhalt);
/// Of "evaluate" and "setVariable"; without a name.
std::optional<DapVariable> Auswertung(const Json& inhalt);
/// Of any length.
Wahltext Quelltext(const Json& inhalt);
DapHalt Halt(const Json& inhalt);
DapAusgabe Ausgabe(const Json& inhalt);
/// Nothing without a program.
std::optional<DapTerminalAnfrage> TerminalAnfrage(const Json& argumente);
std::optional<DapStartAnfrage> StartAnfrage(const Json& argumente);

} // namespace DapLeser

} // namespace Tervan::Global::Dap
