#pragma once

#include "app/protokoll/Aufgaben.h"
#include "app/protokoll/MeldungsArt.h"

/// The messages between the studio and its extension host, in the order of the methods below.
namespace Tervan::Studio {

using Wahltext = std::optional<std::u16string>;

struct Ergebnis {
    bool Ok = false;
    Wahltext Fehler;
    TERVAN_VERBUND(Ergebnis, Ok, Fehler)
};

struct TextErgebnis {
    Wahltext Text;
    TERVAN_VERBUND(TextErgebnis, Text)
};

struct JsonErgebnis {
    Json Wert;
    TERVAN_VERBUND(JsonErgebnis, Wert)
};

// From the studio to the host ------------------------------------------------------

struct ZuLaden {
    std::u16string Id;
    std::u16string Ordner;
    std::u16string Einstieg;
    TERVAN_VERBUND(ZuLaden, Id, Ordner, Einstieg)
};

/// "host/laden" -> Ergebnis
struct LadenParameter {
    std::vector<ZuLaden> Erweiterungen;
    Wahltext Arbeitsordner;
    bool Vertraut = false; ///< whether the user lets that folder's settings start programs
    TERVAN_VERBUND(LadenParameter, Erweiterungen, Arbeitsordner, Vertraut)
};

/// "host/aktivieren" -> Ergebnis; from the host "aufgaben/geaendert", and "schalter/geaendert" when sources
/// are compiled in another way now
struct AktivierenParameter {
    std::u16string Id;
    TERVAN_VERBUND(AktivierenParameter, Id)
};

/// "befehl/ausfuehren" -> Ergebnis; from the host "ide/befehl" -> Ergebnis
struct BefehlParameter {
    std::u16string Befehl;
    std::vector<std::u16string> Argumente;
    TERVAN_VERBUND(BefehlParameter, Befehl, Argumente)
};

/// "aufgaben/liste" -> AufgabenErgebnis, "startprofile/liste" -> StartprofilErgebnis
struct ListeParameter {
    Wahltext Erweiterung; ///< nothing for those of all
    TERVAN_VERBUND(ListeParameter, Erweiterung)
};

struct AufgabenEintrag {
    std::u16string Erweiterung;
    std::optional<StudioAufgabe> Aufgabe;
    TERVAN_VERBUND(AufgabenEintrag, Erweiterung, Aufgabe)
};

struct AufgabenErgebnis {
    std::vector<AufgabenEintrag> Aufgaben;
    TERVAN_VERBUND(AufgabenErgebnis, Aufgaben)
};

struct StartprofilEintrag {
    std::u16string Erweiterung;
    std::optional<Startprofil> Profil;
    TERVAN_VERBUND(StartprofilEintrag, Erweiterung, Profil)
};

struct StartprofilErgebnis {
    std::vector<StartprofilEintrag> Profile;
    TERVAN_VERBUND(StartprofilErgebnis, Profile)
};

/// "baum/kinder" -> KinderErgebnis
struct KinderParameter {
    std::u16string Ansicht;
    Wahltext Knoten; ///< nothing for the roots
    TERVAN_VERBUND(KinderParameter, Ansicht, Knoten)
};

struct BaumKnoten {
    std::u16string Id;
    std::u16string Text;
    Wahltext Symbol;
    bool HatKinder = false;
    Wahltext Befehl;
    std::vector<std::u16string> Argumente;
    Wahltext Kontext;
    TERVAN_VERBUND(BaumKnoten, Id, Text, Symbol, HatKinder, Befehl, Argumente, Kontext)
};

struct KinderErgebnis {
    std::vector<BaumKnoten> Knoten;
    TERVAN_VERBUND(KinderErgebnis, Knoten)
};

/// "ansicht/inhalt" -> InhaltErgebnis
struct InhaltParameter {
    std::u16string Ansicht;
    std::u16string Instanz;
    Wahltext Argument;
    TERVAN_VERBUND(InhaltParameter, Ansicht, Instanz, Argument)
};

struct InhaltErgebnis {
    Wahltext Larix; ///< the markup of the view
    Json Daten;
    TERVAN_VERBUND(InhaltErgebnis, Larix, Daten)
};

/// "ansicht/eingabe": what was entered in a view; from the host "ansicht/daten": what it shall show
struct DatenParameter {
    std::u16string Instanz;
    std::u16string Pfad;
    Json Wert;
    TERVAN_VERBUND(DatenParameter, Instanz, Pfad, Wert)
};

/// "ansicht/ereignis"
struct EreignisParameter {
    std::u16string Instanz;
    std::u16string Handler;
    Wahltext Element;
    TERVAN_VERBUND(EreignisParameter, Instanz, Handler, Element)
};

/// "ansicht/geschlossen"
struct InstanzParameter {
    std::u16string Instanz;
    TERVAN_VERBUND(InstanzParameter, Instanz)
};

/// "arbeitsbereich/geaendert"
struct ArbeitsbereichParameter {
    Wahltext Ordner;
    bool Vertraut = false;
    TERVAN_VERBUND(ArbeitsbereichParameter, Ordner, Vertraut)
};

/// "sprache/neuStarten": its server, with what the folder and the machine have now
struct SprachwahlParameter {
    std::u16string Sprache;
    TERVAN_VERBUND(SprachwahlParameter, Sprache)
};

// From the host to the studio ------------------------------------------------------

/// "einstellung/lesen" -> TextErgebnis
struct EinstellungParameter {
    std::u16string Schluessel;
    TERVAN_VERBUND(EinstellungParameter, Schluessel)
};

/// "ausgabe/schreiben"
struct AusgabeParameter {
    std::u16string Kanal;
    std::u16string Text;
    TERVAN_VERBUND(AusgabeParameter, Kanal, Text)
};

/// "baum/geaendert"
struct BaumGeaendertParameter {
    std::u16string Ansicht;
    Wahltext Knoten;
    TERVAN_VERBUND(BaumGeaendertParameter, Ansicht, Knoten)
};

/// "status/setzen"
struct StatusParameter {
    std::u16string Id;
    std::u16string Text;
    TERVAN_VERBUND(StatusParameter, Id, Text)
};

/// "meldung/zeigen" -> TextErgebnis with the chosen button
struct MeldungParameter {
    MeldungsArt Art = MeldungsArt::Info;
    std::u16string Text;
    std::vector<std::u16string> Knoepfe;
    TERVAN_VERBUND(MeldungParameter, Art, Text, Knoepfe)
};

/// "ordner/waehlen" and "eingabe/frage" -> TextErgebnis
struct FrageParameter {
    std::u16string Titel;
    std::u16string Vorgabe;
    TERVAN_VERBUND(FrageParameter, Titel, Vorgabe)
};

/// "kontext/setzen"
struct KontextParameter {
    std::u16string Schluessel;
    Json Wert;
    TERVAN_VERBUND(KontextParameter, Schluessel, Wert)
};

/// "ansicht/oeffnen" -> TextErgebnis with the id of the new instance
struct OeffnenParameter {
    std::u16string Ansicht;
    Wahltext Titel;
    Wahltext Argument;
    TERVAN_VERBUND(OeffnenParameter, Ansicht, Titel, Argument)
};

} // namespace Tervan::Studio
