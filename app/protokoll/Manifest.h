#pragma once

#include "app/protokoll/SprachBeitrag.h"
#include "basis/json/Json.h"

/// What the file "erweiterung.json" of an extension says. Texts that may be absent are empty then; conditions
/// can be read by WennAusdruck.
namespace Tervan::Studio {

struct BefehlsBeitrag {
    std::u16string Id;
    std::u16string Titel;
    std::u16string Kategorie;
    std::u16string Symbol;
    std::u16string Freigabe; ///< condition
    TERVAN_VERBUND(BefehlsBeitrag, Id, Titel, Kategorie, Symbol, Freigabe)
};

struct MenueBeitrag {
    std::u16string Ort; ///< "hauptmenue/datei", "kontext/editor"
    std::u16string Befehl;
    std::optional<std::u16string> Gruppe; ///< name, or name "@" rank
    std::u16string Wenn;                  ///< condition
    TERVAN_VERBUND(MenueBeitrag, Ort, Befehl, Gruppe, Wenn)
};

struct LeistenBeitrag {
    std::u16string Ort; ///< "standard" or "debuggen"
    std::u16string Befehl;
    std::u16string Wenn; ///< condition
    TERVAN_VERBUND(LeistenBeitrag, Ort, Befehl, Wenn)
};

struct KuerzelBeitrag {
    std::u16string Befehl;
    std::u16string Taste; ///< for Tastenkuerzel::Lies
    std::u16string Wenn;  ///< condition
    TERVAN_VERBUND(KuerzelBeitrag, Befehl, Taste, Wenn)
};

struct AnsichtsBeitrag {
    std::u16string Id;
    std::u16string Titel;
    std::u16string Ort; ///< "links", "rechts", "unten" or "dokument"
    std::u16string Art; ///< "baum" or "larix"
    TERVAN_VERBUND(AnsichtsBeitrag, Id, Titel, Ort, Art)
};

struct EinstellungsBeitrag {
    std::u16string Schluessel;
    std::u16string Typ; ///< "bool", "text" or "zahl"
    Json Vorgabe;
    std::u16string Titel;
    TERVAN_VERBUND(EinstellungsBeitrag, Schluessel, Typ, Vorgabe, Titel)
};

struct DebuggerBeitrag {
    std::u16string Typ;
    std::u16string Titel;
    std::vector<std::u16string> Sprachen; ///< none means all
    TERVAN_VERBUND(DebuggerBeitrag, Typ, Titel, Sprachen)
};

struct Beitraege {
    std::vector<BefehlsBeitrag> Befehle;
    std::vector<MenueBeitrag> Menues;
    std::vector<LeistenBeitrag> Leisten;
    std::vector<KuerzelBeitrag> Kuerzel;
    std::vector<AnsichtsBeitrag> Ansichten;
    std::vector<EinstellungsBeitrag> Einstellungen;
    std::vector<SprachBeitrag> Sprachen;
    std::vector<DebuggerBeitrag> Debugger;
    TERVAN_VERBUND(Beitraege, Befehle, Menues, Leisten, Kuerzel, Ansichten, Einstellungen, Sprachen, Debugger)
};

struct Manifest {
    std::u16string Id; ///< in lower case
    std::u16string Name;
    std::u16string Version;
    std::u16string Einstieg;                 ///< file name of what the host loads
    std::vector<std::u16string> Aktivierung; ///< the events that wake the extension
    Studio::Beitraege Beitraege;
    std::u16string Ordner; ///< where it was read
    TERVAN_VERBUND(Manifest, Id, Name, Version, Einstieg, Aktivierung, Beitraege, Ordner)
};

} // namespace Tervan::Studio
