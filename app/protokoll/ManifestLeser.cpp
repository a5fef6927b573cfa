/*
 * Turns the JSON text of an extension's manifest into a Manifest and a list of messages.
 * LiesOrdner fetches the text, Lies parses it, and a Leser goes through the head, the events and
 * then the lists of contributions. Objects in those lists are read through an Eintrag, which adds
 * its complaints to the one shared list of messages; a faulty entry is left out and the others
 * stay. Once there is a JSON object, only a fault in the head or an overlong list costs the whole
 * manifest, so a result can hold a manifest and messages together.
 */
#include "app/protokoll/ManifestLeser.h"

#include "app/protokoll/Aufgaben.h"
#include "app/protokoll/Kennung.h"
#include "app/protokoll/WennAusdruck.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "global/sprachen/CodeSprachen.h"

#include <functional>
#include <set>

namespace Tervan::Studio {

namespace {

constexpr int64_t MaxBytes = 1 << 20;
// MaxWoerter holds for each list of words and again for keywords and types together.
constexpr size_t MaxText = 4096, MaxEintraege = 1000, MaxDebugger = 16, MaxWoerter = 5000;

using Meldungen = std::vector<std::u16string>;

/// For quoting in messages.
std::u16string Kurz(std::u16string_view wert) {
    // Texts may have up to 4096 characters, too many to repeat in a message.
    return wert.size() <= 64 ? std::u16string(wert) : Verbinde(Kuerze(wert, 64), u"…");
}

// Capital letters fail here, so callers that accept them use NachKlein first: "C++" passes as a
// language only as "c++".
bool BestehtAus(std::u16string_view text, size_t hoechstens, std::u16string_view sonderzeichen) {
    return !text.empty() && text.size() <= hoechstens && std::ranges::all_of(text, [&](char16_t c) {
        return IstKleinbuchstabe(c) || IstAsciiZiffer(c) || sonderzeichen.find(c) != sonderzeichen.npos;
    });
}

bool IstSprachId(std::u16string_view id) { return BestehtAus(id, 40, u".+-"); }

// Needs at least two names: "hauptmenue/datei" is a place, "hauptmenue" alone is not.
bool IstOrt(std::u16string_view ort) {
    auto teile = Teile(ort, u'/');
    return teile.size() >= 2 && teile.size() <= 8 && std::ranges::all_of(teile, IstKennung);
}

// Five characters are the least, as in "a.dll". With no slash, backslash, colon or ".." in it, the
// name can't carry a path or a drive.
bool IstDllName(std::u16string_view name) {
    return name.size() >= 5 && name.size() <= 255 && Endet(name, u".dll", GrossKlein::EgalAscii) &&
           name.find_first_of(u"/\\:") == name.npos && name.find(u"..") == name.npos && name[0] != u'.';
}

template <typename L, typename T>
bool Enthaelt(const L& liste, const T& wert) {
    return std::ranges::find(liste, wert) != std::end(liste);
}

/// Reads the members of one object. Whatever is wrong becomes a message; who finds none has a good entry.
class Eintrag {
public:
    // Keeps references to the element and to the messages, so both must outlive it.
    Eintrag(const Json& element, std::u16string praefix, Meldungen& meldungen)
        : element_(element), praefix_(std::move(praefix)), meldungen_(meldungen) {}

    const Json& operator[](std::u16string_view name) const { return element_[name]; }

    template <typename... T>
    void Melde(const T&... teile) {
        // Reading goes on after a message, so one entry can report several faults. The flag is
        // never set back.
        meldungen_.push_back(Verbinde(praefix_, teile...));
        gut_ = false;
    }
    bool IstGut() const { return gut_; }

    // Null counts as missing. Whatever is wrong is reported here and comes back as an empty text;
    // callers therefore test for an empty text before they check further, or one fault would be
    // told twice. An optional member may be absent or empty, but a wrong type or an overlong text
    // is reported for it as well.
    std::u16string Text(std::u16string_view name, bool pflicht = true) {
        const Json& wert = element_[name];
        if (!wert.IstDa() || wert.IstNull()) {
            if (pflicht)
                Melde(u"„", name, u"“ fehlt.");
            return {};
        }
        auto text = wert.AlsText();
        if (!text)
            Melde(u"„", name, u"“ muss Text sein.");
        else if (text->size() > MaxText)
            Melde(u"„", name, u"“ ist länger als ", MaxText, u" Zeichen.");
        else if (text->empty() && pflicht)
            Melde(u"„", name, u"“ ist leer.");
        else
            return std::u16string(*text);
        return {};
    }
    std::u16string Wahlweise(std::u16string_view name) { return Text(name, false); }

    std::u16string Id(std::u16string_view name) {
        std::u16string id = Text(name);
        // The invalid name is still returned; the message alone keeps the entry out.
        if (!id.empty() && !IstKennung(id))
            Melde(u"„", name, u"“ ist keine gültige Kennung: ", Kurz(id));
        return id;
    }

    std::u16string Bedingung(std::u16string_view name) {
        std::u16string text = Wahlweise(name), fehler;
        // Equal sizes show that Wahlweise gave back the whole text. For one that was too long it
        // returned an empty text and has told so already, so TryLies is spared. A missing
        // condition is not parsed, but an empty text that was written down is.
        if (element_[name].IstText() && text.size() == element_[name].AlsText()->size() &&
            !WennAusdruck::TryLies(text, &fehler))
            Melde(u"„", name, u"“ ist ungültig (", fehler, u"): ", Kurz(text));
        return text;
    }

private:
    const Json& element_;
    std::u16string praefix_;
    Meldungen& meldungen_;
    bool gut_ = true;
};

// The kinds of entries -------------------------------------------------------------

BefehlsBeitrag LiesBefehl(Eintrag& e) {
    // Braces evaluate their parts from left to right, so the messages come in the order of the
    // members. The order must also fit the fields of BefehlsBeitrag, as nearly all are plain texts
    // and a swap would still compile.
    return {e.Id(u"id"), e.Text(u"titel"), e.Wahlweise(u"kategorie"), e.Wahlweise(u"symbol"),
            e.Bedingung(u"freigabe")};
}

MenueBeitrag LiesMenue(Eintrag& e) {
    MenueBeitrag menue{.Ort = e.Text(u"ort"), .Befehl = e.Id(u"befehl")};
    // Asking for the member again tells an empty group, which is kept as such, from a missing one,
    // which leaves the field without a value.
    if (auto gruppe = e.Wahlweise(u"gruppe"); e[u"gruppe"].IstText())
        menue.Gruppe = std::move(gruppe);
    // With an invalid place the condition isn't read, so its faults show up only once the place is
    // right.
    if (!menue.Ort.empty() && !IstOrt(menue.Ort))
        e.Melde(u"„ort“ ist ungültig: ", Kurz(menue.Ort));
    else
        menue.Wenn = e.Bedingung(u"wenn");
    return menue;
}

LeistenBeitrag LiesLeiste(Eintrag& e) { return {e.Id(u"ort"), e.Id(u"befehl"), e.Bedingung(u"wenn")}; }

KuerzelBeitrag LiesKuerzel(Eintrag& e) { return {e.Id(u"befehl"), e.Text(u"taste"), e.Bedingung(u"wenn")}; }

AnsichtsBeitrag LiesAnsicht(Eintrag& e) {
    constexpr std::u16string_view orte[] = {u"links", u"rechts", u"unten", u"dokument"},
                                  arten[] = {u"baum", u"larix"};
    // Place and kind are put in lower case before they are compared, so "Links" is taken as
    // "links".
    AnsichtsBeitrag a{e.Id(u"id"), e.Text(u"titel"), NachKlein(e.Text(u"ort")), NachKlein(e.Text(u"art"))};
    // At most one message comes from this chain. Empty texts are passed over, since Text has
    // reported them.
    if (!a.Ort.empty() && !Enthaelt(orte, a.Ort))
        e.Melde(u"„ort“ muss links, rechts, unten oder dokument sein, nicht ", Kurz(a.Ort), u".");
    else if (!a.Art.empty() && !Enthaelt(arten, a.Art))
        e.Melde(u"„art“ ist unbekannt: ", Kurz(a.Art));
    else if (a.Ort == u"dokument" && a.Art == u"baum")
        e.Melde(u"Eine Baumansicht steht nicht im dokument-Bereich; dort nur „art“: „larix“.");
    return a;
}

EinstellungsBeitrag LiesEinstellung(Eintrag& e) {
    constexpr std::pair<std::u16string_view, Json::Art> typen[] = {
        {u"bool", Json::Art::Wahrheitswert}, {u"text", Json::Art::Text}, {u"zahl", Json::Art::Zahl}};
    EinstellungsBeitrag b{e.Id(u"schluessel"), NachKlein(e.Text(u"typ")), e[u"vorgabe"], e.Text(u"titel")};
    // This is the end of the table for an unknown or empty type. The branches below look into it
    // only after both cases are ruled out.
    auto typ = std::ranges::find(typen, b.Typ, &std::pair<std::u16string_view, Json::Art>::first);
    if (!b.Typ.empty() && typ == std::end(typen))
        e.Melde(u"„typ“ muss bool, text oder zahl sein.");
    else if (!b.Vorgabe.IstDa())
        e.Melde(u"„vorgabe“ fehlt.");
    else if (!b.Typ.empty() && b.Vorgabe.WelcheArt() != typ->second)
        e.Melde(u"„vorgabe“ passt nicht zum Typ.");
    return b;
}

DebuggerBeitrag LiesDebugger(Eintrag& e) {
    DebuggerBeitrag d{.Typ = e.Text(u"typ")};
    // An invalid type ends the reading at once; a missing one has been reported and the other
    // members are still checked.
    if (!d.Typ.empty() && !DebugGrenzen::IstTyp(d.Typ)) {
        e.Melde(u"„typ“ ist keine gültige Debugger-Art (a–z, 0–9, . und -, höchstens 40, beginnt mit einem "
                u"Buchstaben): ",
                Kurz(d.Typ));
        return d;
    }
    d.Titel = e.Text(u"titel");
    const Json& sprachen = e[u"sprachen"];
    // Without the member there is no limit to certain languages. Null is something else here: it
    // is no list, so it is reported.
    bool gut = !sprachen.IstDa() || (sprachen.IstListe() && sprachen.AlsListe().size() <= 16);
    for (const Json& sprache : sprachen.AlsListe()) {
        // What isn't text becomes an empty name, which IstSprachId refuses. Names that differ only
        // in case, such as "C" and "c", are kept once.
        std::u16string id = NachKlein(sprache.AlsText().value_or(u""));
        gut = gut && IstSprachId(id);
        if (!Enthaelt(d.Sprachen, id))
            d.Sprachen.push_back(id);
    }
    if (!gut)
        e.Melde(u"„sprachen“ muss eine Liste mit höchstens 16 Sprachkennungen sein.");
    return d;
}

// Languages --------------------------------------------------------------------------

bool IstBegrenzer(const Json& wert) {
    // The length is counted in UTF-16 units, and anything but text fails.
    auto text = wert.AlsText();
    return text && !text->empty() && text->size() <= 8 &&
           std::ranges::none_of(*text, [](char16_t c) { return IstWhiteSpace(c); });
}

bool Fehlt(const Json& wert) { return !wert.IstDa() || wert.IstNull(); }

bool LiesWoerter(const Json& wert, std::vector<std::u16string>& woerter) {
    // A missing list is fine and adds no words.
    if (!Fehlt(wert) && (!wert.IstListe() || wert.AlsListe().size() > MaxWoerter))
        return false;
    for (const Json& wort : wert.AlsListe()) {
        std::u16string_view text = wort.AlsText().value_or(u"");
        // Words before a bad one have been added by then. That does no harm, as the failure makes
        // LiesRegeln give up and the language is dropped.
        if (text.empty() || text.size() > 64)
            return false;
        woerter.emplace_back(text);
    }
    return true;
}

/// The first problem, or nothing.
std::u16string LiesRegeln(const Json& json, RegelBeitrag& regeln) {
    if (!json.IstObjekt())
        return u"kein Objekt.";
    // The sum matters beside the limit of each list: 3000 keywords and 3000 types pass one by one
    // but fail together. The two lists about new names are not part of the sum. Rules are filled
    // in while they are checked, so after a problem they are incomplete and must not be used.
    if (!LiesWoerter(json[u"schluesselwoerter"], regeln.Schluesselwoerter) ||
        !LiesWoerter(json[u"typen"], regeln.Typen) || !LiesWoerter(json[u"neuerName"], regeln.NeuerName) ||
        !LiesWoerter(json[u"vielleichtNeuerName"], regeln.VielleichtNeuerName) ||
        regeln.Schluesselwoerter.size() + regeln.Typen.size() > MaxWoerter)
        return u"Wörter müssen Listen von Text (1 bis 64 Zeichen) sein, zusammen höchstens 5000.";

    auto text = [](const Json& wert) { return std::u16string(wert.AlsText().value_or(u"")); };
    const Json& zeile = json[u"zeilenkommentar"];
    if (!Fehlt(zeile) && !IstBegrenzer(zeile))
        return u"„zeilenkommentar“ muss 1 bis 8 Zeichen ohne Leerraum haben.";
    regeln.Zeilenkommentar = text(zeile);

    const Json& block = json[u"blockkommentar"];
    // A single text has no entries and fails on the count of two; so does a list with only a
    // beginning.
    if (!Fehlt(block) && (block.AlsListe().size() != 2 || !IstBegrenzer(block[0]) || !IstBegrenzer(block[1])))
        return u"„blockkommentar“ braucht Anfang und Ende mit 1 bis 8 Zeichen.";
    regeln.BlockAnfang = text(block[0]);
    regeln.BlockEnde = text(block[1]);

    const Json& ketten = json[u"zeichenketten"];
    if (!Fehlt(ketten) && (!ketten.IstListe() || ketten.AlsListe().size() > 16))
        return u"„zeichenketten“ muss eine Liste mit höchstens 16 Einträgen sein.";
    // Only the delimiter is required. The two switches are false when they are missing or no truth
    // values.
    for (const Json& kette : ketten.AlsListe()) {
        if (!IstBegrenzer(kette[u"begrenzer"]))
            return u"Ein Begrenzer einer Zeichenkette muss 1 bis 8 Zeichen haben.";
        regeln.Zeichenketten.push_back({text(kette[u"begrenzer"]),
                                        kette[u"mehrereZeilen"].AlsWahrheitswert().value_or(false),
                                        kette[u"roh"].AlsWahrheitswert().value_or(false)});
    }

    const Json& flucht = json[u"fluchtzeichen"];
    // One UTF-16 unit is needed because the field holds a single one; a character that takes a
    // surrogate pair is refused.
    if (flucht.IstDa() && !flucht.IstNull() && text(flucht).size() != 1)
        return u"„fluchtzeichen“ muss ein einzelnes Zeichen oder null sein.";
    // There are three cases: a missing member leaves the default of the rules, null means no
    // escape character, and a text sets its one character.
    if (flucht.IstDa())
        regeln.Fluchtzeichen = flucht.IstNull() ? std::nullopt : std::optional(text(flucht)[0]);
    regeln.GrossKleinEgal = json[u"grossKleinEgal"].AlsWahrheitswert().value_or(false);
    return {};
}

void LiesEndungen(Eintrag& e, SprachBeitrag& sprache) {
    auto liste = e[u"endungen"].AlsListe();
    // A missing member gives an empty list and is reported too: a language needs at least one
    // ending.
    if (liste.empty() || liste.size() > 32)
        return e.Melde(u"„endungen“ muss eine Liste mit 1 bis 32 Endungen sein.");
    for (const Json& eintrag : liste) {
        std::u16string endung = NachKlein(eintrag.AlsText().value_or(u""));
        // Leading dots are optional, so ".CPP" becomes "cpp". In a text of dots alone nothing else
        // is found, all of it is erased, and the check below refuses the empty rest.
        endung.erase(0, endung.find_first_not_of(u'.'));
        if (!BestehtAus(endung, 16, u"+-_"))
            return e.Melde(u"„endungen“ enthält eine ungültige Endung.");
        // ".h" and "H" are the same ending by now and are kept once.
        if (!Enthaelt(sprache.Endungen, endung))
            sprache.Endungen.push_back(endung);
    }
}

SprachBeitrag LiesSprache(Eintrag& e) {
    SprachBeitrag s{.Id = NachKlein(e.Text(u"id"))};
    // An invalid name ends the reading here, so the other members bring no messages until it is
    // put right.
    if (!s.Id.empty() && !IstSprachId(s.Id)) {
        e.Melde(u"„id“ ist keine gültige Sprachkennung (a–z, 0–9, . + -, höchstens 40): ", Kurz(s.Id));
        return s;
    }
    s.Name = e.Text(u"name");
    LiesEndungen(e, s);
    for (const Json& wort : e[u"kennworte"].AlsListe())
        s.Kennworte.push_back(NachKlein(wort.AlsText().value_or(u"")));
    s.Hervorhebung = NachKlein(e.Wahlweise(u"hervorhebung"));
    const auto eingebaute = Global::Sprachen::CodeSprachen::Namen();
    if (!s.Hervorhebung.empty() && !Enthaelt(eingebaute, s.Hervorhebung)) {
        // The known names go into the message, so that the author of a manifest can pick one.
        std::u16string bekannte;
        for (std::u16string_view name : eingebaute)
            (bekannte += bekannte.empty() ? u"" : u", ") += name;
        e.Melde(u"„hervorhebung“ ist unbekannt: ", Kurz(s.Hervorhebung), u" (bekannt: ", bekannte, u").");
    }
    // The rules are created first and filled in place. Without the member, or with null, the field
    // stays without a value, which differs from rules that say nothing.
    if (!Fehlt(e[u"regeln"]))
        if (auto grund = LiesRegeln(e[u"regeln"], s.Regeln.emplace()); !grund.empty())
            e.Melde(u"„regeln“: ", grund);
    s.Leerzeichen = e[u"leerzeichen"].AlsWahrheitswert().value_or(false);
    return s;
}

// The file -----------------------------------------------------------------------------

class Leser {
public:
    // The JSON is only referred to and must live until Lies is done.
    Leser(const Json& json, std::u16string_view ordner) : json_(json) { manifest_.Ordner = ordner; }

    // Moves the manifest and the messages out at its end, so it can be called only once for each
    // Leser.
    ManifestErgebnis Lies() {
        Eintrag kopf(json_, u"", meldungen_);
        manifest_.Id = NachKlein(kopf.Id(u"id"));
        manifest_.Name = kopf.Text(u"name");
        manifest_.Version = kopf.Text(u"version");
        manifest_.Einstieg = kopf.Text(u"einstieg");
        if (!manifest_.Einstieg.empty() && !IstDllName(manifest_.Einstieg))
            kopf.Melde(u"„einstieg“ muss ein Dateiname mit der Endung .dll sein, ohne Pfad.");
        LiesAktivierung();
        LiesBeitraege(json_[u"beitraege"]);
        // Faults in events or single contributions don't count here; their messages go along with
        // the manifest.
        if (kopf.IstGut() && !zuViel_)
            return {std::move(manifest_), std::move(meldungen_)};
        return {std::nullopt, std::move(meldungen_)};
    }

private:
    // An overlong list is treated as empty, so its entries are neither read nor reported one by
    // one. The other lists are still read, and their messages are told along with this one.
    std::span<const Json> Liste(const Json& wert, std::u16string_view name) {
        if (wert.AlsListe().size() <= MaxEintraege)
            return wert.AlsListe();
        meldungen_.push_back(Verbinde(u"„", name, u"“ hat mehr als ", MaxEintraege, u" Einträge."));
        zuViel_ = true;
        return {};
    }

    void LiesAktivierung() {
        auto& ereignisse = manifest_.Aktivierung;
        for (const Json& eintrag : Liste(json_[u"aktivierung"], u"aktivierung")) {
            std::u16string_view text = eintrag.AlsText().value_or(u"");
            if (text.empty() || text.size() > MaxText)
                meldungen_.push_back(u"„aktivierung“ enthält einen ungültigen Eintrag.");
            else
                ereignisse.emplace_back(text);
        }
        // The text begins with a closing quotation mark because Streiche opens the quotation and
        // puts the event before it.
        Streiche(ereignisse, AufgabenGrenzen::Arbeitsbereich, AufgabenGrenzen::IstArbeitsbereichMuster,
                 u"“ ist kein gültiges Muster (höchstens 128 Zeichen, nur *, ?, / und Namenszeichen).");
        constexpr std::u16string_view debuggen = u"debuggen:";
        Streiche(
            ereignisse, debuggen,
            [&](std::u16string_view e) { return DebugGrenzen::IstTyp(e.substr(debuggen.size())); },
            u"“ nennt keine gültige Debugger-Art (a–z, 0–9, . und -, höchstens 40).");
    }

    /// Removes the events of one kind that are not valid.
    template <typename F>
    void Streiche(std::vector<std::u16string>& ereignisse, std::u16string_view anfang, F istGueltig,
                  std::u16string_view meldung) {
        // Events with another beginning stay untouched. The condition is applied once to each
        // event, so each removed one gives one message.
        std::erase_if(ereignisse, [&](const std::u16string& e) {
            if (!e.starts_with(anfang) || istGueltig(e))
                return false;
            meldungen_.push_back(Verbinde(u"„aktivierung“: „", Kurz(e), meldung));
            return true;
        });
    }

    void LiesBeitraege(const Json& beitraege) {
        // An extension need not contribute anything.
        if (!beitraege.IstObjekt())
            return;
        Beitraege& b = manifest_.Beitraege;
        LiesListe(beitraege, u"befehle", b.Befehle, LiesBefehl);
        LiesListe(beitraege, u"menues", b.Menues, LiesMenue);
        LiesListe(beitraege, u"leisten", b.Leisten, LiesLeiste);
        LiesListe(beitraege, u"kuerzel", b.Kuerzel, LiesKuerzel);
        LiesListe(beitraege, u"ansichten", b.Ansichten, LiesAnsicht);
        LiesListe(beitraege, u"einstellungen", b.Einstellungen, LiesEinstellung);
        LiesListe(beitraege, u"sprachen", b.Sprachen, LiesSprache);
        LiesListe(beitraege, u"debugger", b.Debugger, LiesDebugger);
        // Must come after the debuggers have been read, since it works on the finished list.
        BegrenzeDebugger(b.Debugger);
    }

    template <typename T>
    void LiesListe(const Json& beitraege, std::u16string_view name, std::vector<T>& ziel,
                   T (*lies)(Eintrag&)) {
        const Json& wert = beitraege[name];
        // This is only a message: the loop below then finds no entries, and the rest of the
        // manifest still counts.
        if (wert.IstDa() && !wert.IstListe())
            meldungen_.push_back(Verbinde(u"„", name, u"“ muss eine Liste sein."));
        size_t ort = 0;
        for (const Json& element : Liste(wert, name)) {
            // The index counts every element, also those left out, so "befehle[2]" is the third
            // one in the file.
            Eintrag eintrag(element, Verbinde(name, u"[", ort++, u"]: "), meldungen_);
            // Other values than objects never reach the reading function. For objects, IstGut is
            // asked after the reading, which is what finds the faults.
            if (!element.IstObjekt())
                eintrag.Melde(u"kein Objekt.");
            else if (T gelesen = lies(eintrag); eintrag.IstGut())
                ziel.push_back(std::move(gelesen));
        }
    }

    void BegrenzeDebugger(std::vector<DebuggerBeitrag>& debugger) {
        // The list is cut before duplicates are sought, so a duplicate among the first 16 takes up
        // a place: with 17 entries the last is lost even if two of the others are the same.
        if (debugger.size() > MaxDebugger) {
            meldungen_.push_back(
                Verbinde(u"„debugger“ hat mehr als ", MaxDebugger, u" Einträge; der Rest fällt weg."));
            debugger.resize(MaxDebugger);
        }
        // The first set decides which entry of a type came first, the second remembers the types
        // that came again. The order of the entries is kept.
        std::set<std::u16string> arten, doppelte;
        std::vector<DebuggerBeitrag> erste;
        for (DebuggerBeitrag& d : debugger)
            if (arten.insert(d.Typ).second)
                erste.push_back(std::move(d));
            else
                doppelte.insert(d.Typ);
        // Only the first of them is told.
        if (auto d = std::ranges::find_if(erste, [&](auto& e) { return doppelte.contains(e.Typ); });
            d != erste.end())
            meldungen_.push_back(
                Verbinde(u"„debugger“: Die Art „", d->Typ, u"“ steht doppelt; nur die erste gilt."));
        // The old list holds entries that were moved from, so it has to be replaced.
        debugger = std::move(erste);
    }

    const Json& json_;
    Manifest manifest_;
    Meldungen meldungen_;
    // Set by Liste and read at the end of Lies, because the messages alone don't show whether a
    // fault is fatal.
    bool zuViel_ = false;
};

} // namespace

ManifestErgebnis ManifestLeser::Lies(std::string_view text, std::u16string_view ordner) {
    // Tested before parsing, so that an oversized text costs no work.
    if (text.size() > MaxBytes)
        return {std::nullopt, {Verbinde(u"Das Manifest ist grösser als ", MaxBytes, u" Bytes.")}};
    Json json;
    try {
        json = Json::Lies(text, {.Tiefe = 32, .Nachsichtig = true});
    } catch (const JsonException& e) {
        // Broken JSON comes back as a message like other faults, not as an exception.
        return {std::nullopt, {Verbinde(u"Kein gültiges JSON: ", e.Nachricht())}};
    }
    if (!json.IstObjekt())
        return {std::nullopt, {u"Das Manifest ist kein JSON-Objekt."}};
    return Leser(json, ordner).Lies();
}

ManifestErgebnis ManifestLeser::LiesOrdner(std::u16string_view ordner) {
    std::u16string pfad = Pfad::Verbinde(ordner, Dateiname);
    ManifestErgebnis ergebnis;
    try {
        // The opened file is declared in the second condition and is still there in the last
        // branch. Its length is tested before anything is read, so a huge file isn't loaded.
        if (ArtVon(pfad) != Dateiart::Datei) {
            ergebnis.Fehler = {u"Datei fehlt."};
        } else if (Lesedatei datei(pfad); datei.Laenge() > MaxBytes) {
            ergebnis.Fehler = {Verbinde(u"grösser als ", MaxBytes, u" Bytes.")};
        } else {
            Bytes inhalt = datei.Lies(datei.Laenge());
            ergebnis = Lies(AlsZeichen(inhalt), ordner);
        }
    } catch (const Ausnahme& e) {
        // Failures to open or read the file end up as a message, so one bad folder doesn't stop a
        // caller that goes through several.
        ergebnis.Fehler = {e.Nachricht()};
    }
    // The messages so far don't name the file. The path is put before all of them here, also when
    // the manifest itself was accepted.
    for (std::u16string& fehler : ergebnis.Fehler)
        fehler = Verbinde(pfad, u": ", fehler);
    return ergebnis;
}

} // namespace Tervan::Studio
