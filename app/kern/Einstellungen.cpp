/*
 * Reads, merges and writes the JSON files with settings. Each Einstellungsdatei keeps what was
 * last read (gelesene_) apart from what was set here and isn't written yet (gesetzte_); werte_,
 * which readers see, is the one laid over the other by Mit. Speichere reads the file again,
 * applies the changes and replaces it, with schreibt_ taken before sperre_ and sperre_ free while
 * the disk works. Einstellungen asks the folder's file, the user's file and the defaults in turn,
 * and raises Geaendert after giving up its own lock.
 */
#include "app/kern/Einstellungen.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Hierdatei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/json/Jsontext.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <ranges>
#include <set>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Tervan::Studio {

namespace {

constexpr int64_t MaxBytes = 4 << 20;

/// Which programs run isn't for a folder to say that came from somewhere.
bool IstNurFuerBenutzer(std::u16string_view schluessel) { return schluessel == u"terminal.shell"; }

} // namespace

void LegeBeiseite(const std::u16string& pfad) {
    std::u16string frei = pfad + u".unlesbar";
    // Files put aside earlier aren't overwritten: if x.json.unlesbar is taken, x.json.unlesbar2 is
    // tried next.
    for (int i = 2; ArtVon(frei) != Dateiart::Fehlt; i++)
        frei = Verbinde(pfad, u".unlesbar", i);
    Verschiebe(pfad, frei);
}

Json::Liste Vereine(const Json& gewollte, const Json& vorher, const Json& jetzige) {
    const auto menge = [](const Json& liste) {
        std::set<std::string> texte;
        for (const Json& eintrag : liste.AlsListe())
            texte.insert(eintrag.Schreibe());
        return texte;
    };
    // Entries are compared by their JSON text. With vorher [a, b], gewollte [a, c] and jetzige [a,
    // b, d], the result is [a, c, d]: b was taken out here, d was added elsewhere. If jetzige
    // lacked a, a would go as well.
    const auto hier = menge(gewollte), damals = menge(vorher), dort = menge(jetzige);
    Json::Liste liste;
    for (const Json& eintrag : gewollte.AlsListe())
        if (const std::string text = eintrag.Schreibe(); dort.contains(text) || !damals.contains(text))
            liste.push_back(eintrag);
    for (const Json& eintrag : jetzige.AlsListe())
        if (const std::string text = eintrag.Schreibe(); !damals.contains(text) && !hier.contains(text))
            liste.push_back(eintrag);
    return liste;
}

Deskriptor WarteAufAndereStudios() try {
    constexpr int Versuche = 200;
    const std::u16string ordner = Pfad::Verbinde(Zustandsordner(), u"Tervan.Studio");
    LegeOrdnerAn(ordner);
    Deskriptor sperre(open(Pfad::FuerSystem(Pfad::Verbinde(ordner, u"sperre")).c_str(),
                           O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600));
    // 200 tries 10 ms apart make about two seconds; after that the descriptor is returned even
    // without the lock. The lock lasts as long as the descriptor is open, so the caller has to
    // keep it until the writing is done.
    for (int i = 0; sperre && i < Versuche && flock(sperre.Nummer(), LOCK_EX | LOCK_NB) < 0; i++)
        usleep(10'000);
    return sperre;
} catch (const Ausnahme&) {
    return {}; // a full disk is no reason not to try
}

// One file -------------------------------------------------------------------------

Einstellungsdatei::Einstellungsdatei(std::u16string pfad, Unlesbares art, bool mitVerweisen)
    : pfad_(std::move(pfad)), art_(art), mitVerweisen_(mitVerweisen), gelesene_(Lies().value_or(Werte())),
      werte_(gelesene_) {}

// A missing file gives empty values, and so does a link where links don't count; nullopt means
// that reading failed. The constructor calls this to initialise gelesene_, so pfad_,
// mitVerweisen_, sperre_ and lesefehler_ have to be declared before it. It locks sperre_ itself,
// so no caller may hold it.
std::optional<Einstellungsdatei::Werte> Einstellungsdatei::Lies(std::string* text) {
    Fehler fehler;
    Werte werte;
    try {
        if (ArtVon(pfad_) != Dateiart::Fehlt && (mitVerweisen_ || !IstUmgeleitet(pfad_))) {
            Lesedatei datei(pfad_);
            if (datei.Laenge() > MaxBytes)
                throw IOException(Verbinde(u"grösser als ", MaxBytes, u" Bytes, nicht gelesen."));
            const Bytes inhalt = datei.Lies(datei.Laenge());
            // Taken before parsing, so that a file with broken JSON can be told from its next
            // broken state.
            fehler.Inhalt = std::hash<std::string_view>()(AlsZeichen(inhalt));
            Json json = Json::Lies(inhalt, {.Nachsichtig = true});
            if (!json.IstObjekt())
                throw IOException(u"kein JSON-Objekt, nicht gelesen.");
            for (const Json::Mitglied& m : json.AlsObjekt())
                werte.emplace(m.Name, m.Wert);
            if (text)
                *text = AlsZeichen(inhalt);
        }
    } catch (const Ausnahme& e) {
        fehler.Text = Verbinde(pfad_, u": ", e.Nachricht());
    }
    const std::lock_guard halt(sperre_);
    lesefehler_ = fehler.Text.empty() ? Fehler() : fehler;
    return fehler.Text.empty() ? std::optional(std::move(werte)) : std::nullopt;
}

Einstellungsdatei::Fehler Einstellungsdatei::Lesefehler() const {
    const std::lock_guard halt(sperre_);
    return lesefehler_;
}

Json Einstellungsdatei::Finde(std::u16string_view schluessel) const {
    const std::lock_guard halt(sperre_);
    const auto gefunden = werte_.find(schluessel);
    return gefunden == werte_.end() ? Json() : gefunden->second;
}

std::vector<std::u16string> Einstellungsdatei::Schluessel() const {
    const std::lock_guard halt(sperre_);
    const auto alle = std::views::keys(werte_);
    return {alle.begin(), alle.end()};
}

void Einstellungsdatei::Setze(std::u16string_view schluessel, Json wert, const Json& vorher) {
    const std::lock_guard halt(sperre_);
    // Of several changes before a save, the first vorher stays. After [a] became [a, b] and then
    // [a, b, c], it is still [a], as in the file. With [a, b] instead, Vereine would take b for
    // something that others had removed.
    const auto [ort, neu] = gesetzte_.try_emplace(std::u16string(schluessel), Aenderung{wert, vorher});
    ort->second.Wert = std::move(wert);
    // Starts from gelesene_ and not from werte_, so that no change is merged into its own result.
    werte_ = Mit(gelesene_, gesetzte_);
}

Einstellungsdatei::Werte Einstellungsdatei::Mit(Werte werte, const Aenderungen& neue) {
    // A value that isn't there removes the key. Merging happens only if the list before the change
    // is known; otherwise the value set here wins over the file.
    for (const auto& [schluessel, neu] : neue)
        if (!neu.Wert.IstDa())
            werte.erase(schluessel);
        else if (neu.Vorher.IstListe())
            werte[schluessel] = Vereine(neu.Wert, neu.Vorher, werte[schluessel]);
        else
            werte.insert_or_assign(schluessel, neu.Wert);
    return werte;
}

bool Einstellungsdatei::LiesNeu() {
    const std::lock_guard reihe(schreibt_); // else what was read before would count after it was written
    auto jetzige = Lies();
    if (!jetzige)
        return false;
    const std::lock_guard halt(sperre_);
    gelesene_ = std::move(*jetzige);
    Werte neue = Mit(gelesene_, gesetzte_);
    // Compares what readers see, not the files: a change elsewhere to a key that is also set here,
    // and isn't merged, counts as none.
    return std::exchange(werte_, neue) != neue;
}

std::string Einstellungsdatei::Schreibe(const Werte& werte, const Aenderungen& neue, std::string vorher) {
    if (Jsontext text(std::move(vorher)); text.HatKommentare()) {
        // Touches only the keys that were set. The value comes from werte, since a list there
        // already holds what others have added.
        for (const auto& [name, aenderung] : neue) {
            const auto wert = werte.find(name);
            text.Setze(name, wert == werte.end() ? Json() : wert->second);
        }
        return text.Text();
    }
    // Without comments the whole file is written anew, with its keys in the order of the map.
    Json::Objekt objekt;
    for (const auto& [name, wert] : werte)
        objekt.push_back({name, wert});
    return Json(std::move(objekt)).SchreibeEingerueckt();
}

void Einstellungsdatei::Speichere(bool legeAn) {
    const std::lock_guard reihe(schreibt_);
    std::unique_lock halt(sperre_);
    const bool gesetzt = !gesetzte_.empty();
    halt.unlock();
    if (!gesetzt && (!legeAn || ArtVon(pfad_) != Dateiart::Fehlt))
        return;
    // Held until the method returns, so that no other studio that got the lock can write between
    // the reading and the replacing here.
    const Deskriptor andere = WarteAufAndereStudios();
    std::string text;
    auto jetzige = Lies(&text);
    const std::u16string fehler = Lesefehler().Text;
    // The changes stay in gesetzte_, so a later save can still write them once the file has been
    // mended.
    if (!fehler.empty() && art_ == Unlesbares::Bleibt)
        throw IOException(fehler);
    if (!fehler.empty())
        LegeBeiseite(pfad_);

    // If the file was put aside, jetzige is empty and gelesene_ still has what was last read; the
    // new file is made from that and the changes.
    halt.lock();
    if (jetzige)
        gelesene_ = *std::move(jetzige);
    const Werte werte = werte_ = Mit(gelesene_, gesetzte_);
    // A copy, since Setze may go on changing gesetzte_ while the file is written without the lock.
    const Aenderungen geschriebene = gesetzte_;
    halt.unlock();
    text = Schreibe(werte, geschriebene, std::move(text));
    LegeOrdnerAn(Tervan::Pfad::Ordner(pfad_));
    (mitVerweisen_ ? ErsetzeDatei(pfad_, AlsBytes(text)) : ErsetzeDateiHier(pfad_, AlsBytes(text)));
    halt.lock();
    gelesene_ = werte;
    lesefehler_ = {};
    // Reached only if the writing hasn't thrown, so a failed save forgets nothing. A key set again
    // meanwhile stays for the next save. For a list, the value just written here becomes its
    // Vorher, so that additions by others still count as theirs.
    for (const auto& [name, aenderung] : geschriebene)
        if (gesetzte_[name] == aenderung)
            gesetzte_.erase(name);
        else // changed since
            gesetzte_[name].Vorher = aenderung.Vorher.IstListe() ? aenderung.Wert : Json();
}

// All together ------------------------------------------------------------------------

Einstellungen::Datei Einstellungen::Oeffne(const std::u16string& pfad, std::vector<std::u16string>& meldungen,
                                           bool mitVerweisen) {
    // Only the folder's file may be missing: arbeitsbereich_ is checked for null before use,
    // benutzer_ isn't.
    if (pfad.empty())
        return nullptr;
    if (!mitVerweisen && IstUmgeleitet(pfad))
        meldungen.push_back(pfad + u": ein Verweis, nicht gelesen.");
    auto datei =
        std::make_shared<Einstellungsdatei>(pfad, Einstellungsdatei::Unlesbares::Bleibt, mitVerweisen);
    if (const std::u16string fehler = datei->Lesefehler().Text; !fehler.empty())
        meldungen.push_back(fehler);
    return datei;
}

// Oeffne fills meldungen_ while the files are being initialised, so meldungen_ has to be declared
// before them.
Einstellungen::Einstellungen(const std::u16string& benutzerDatei, const std::u16string& arbeitsbereichDatei)
    : benutzer_(Oeffne(benutzerDatei, meldungen_, true)),
      arbeitsbereich_(Oeffne(arbeitsbereichDatei, meldungen_, false)) {}

Json Einstellungen::Finde(std::u16string_view schluessel, Herkunft& herkunft,
                          bool auchVomArbeitsbereich) const {
    // Set ahead of each attempt, so that it is right at whichever return comes. Vorgabe also
    // stands for a key that nobody knows. The caller holds sperre_.
    herkunft = Herkunft::Arbeitsbereich;
    if (auchVomArbeitsbereich && arbeitsbereich_ && !IstNurFuerBenutzer(schluessel))
        if (Json wert = arbeitsbereich_->Finde(schluessel); wert.IstDa())
            return wert;
    herkunft = Herkunft::Benutzer;
    if (Json wert = benutzer_->Finde(schluessel); wert.IstDa())
        return wert;
    herkunft = Herkunft::Vorgabe;
    auto vorgabe = vorgaben_.find(schluessel);
    return vorgabe == vorgaben_.end() ? Json() : vorgabe->second;
}

Json Einstellungen::Roh(std::u16string_view schluessel, bool auchVomArbeitsbereich) const {
    std::lock_guard halt(sperre_);
    Herkunft egal;
    return Finde(schluessel, egal, auchVomArbeitsbereich);
}

Einstellungen::Herkunft Einstellungen::Von(std::u16string_view schluessel) const {
    std::lock_guard halt(sperre_);
    Herkunft herkunft;
    Finde(schluessel, herkunft);
    return herkunft;
}

std::optional<std::u16string> Einstellungen::LiesText(std::u16string_view schluessel) const {
    Json wert = Roh(schluessel);
    auto text = wert.AlsText();
    return text ? std::optional(std::u16string(*text)) : std::nullopt;
}

void Einstellungen::Setze(const std::u16string& schluessel, Json wert, bool imArbeitsbereich,
                          const Json& vorher) {
    {
        std::lock_guard halt(sperre_);
        // Without a folder, or for a key that only the user may set, the change goes to the user's
        // file.
        bool dort = imArbeitsbereich && arbeitsbereich_ && !IstNurFuerBenutzer(schluessel);
        (dort ? arbeitsbereich_ : benutzer_)->Setze(schluessel, std::move(wert), vorher);
    }
    Geaendert(schluessel);
}

void Einstellungen::SetzeVorgabe(const std::u16string& schluessel, Json wert) {
    std::lock_guard halt(sperre_);
    vorgaben_.insert_or_assign(schluessel, std::move(wert));
}

Einstellungen::Ordnerteil Einstellungen::LiesOrdner(const std::u16string& datei) {
    // Uses no member, so it can run away from the UI thread; the messages travel along until
    // WechsleArbeitsbereich takes them over.
    Ordnerteil teil;
    teil.Gelesene = Oeffne(datei, teil.Meldungen, false);
    return teil;
}

Einstellungen::Datei Einstellungen::WechsleArbeitsbereich(Ordnerteil neue) {
    const auto pfad = [](const Datei& datei) { return datei ? datei->Pfad() : std::u16string(); };
    // The file in use stays with its unwritten changes, and the newly read one is dropped. No
    // folder before and none now is the same case.
    if (pfad(neue.Gelesene) == pfad(arbeitsbereich_))
        return nullptr;
    std::ranges::move(neue.Meldungen, std::back_inserter(meldungen_));
    {
        std::lock_guard halt(sperre_);
        arbeitsbereich_.swap(neue.Gelesene);
    }
    Geaendert(u"");
    return neue.Gelesene;
}

Aufgabe<> Einstellungen::LiesNeuAsync() {
    // Keeps this object alive while the coroutine waits; the lambda holds the files themselves,
    // even if the folder changes meanwhile.
    const Ref ich(this);
    const auto lies = [benutzer = benutzer_, arbeitsbereich = arbeitsbereich_] {
        // Read in a statement of its own, and named last below, so that a change in one file
        // doesn't keep the other from being read.
        const bool geaendert = benutzer->LiesNeu();
        return (arbeitsbereich && arbeitsbereich->LiesNeu()) || geaendert;
    };
    if (co_await ImHintergrundAsync(lies))
        Geaendert(u"");
}

Einstellungsdatei::Fehler Einstellungen::Lesefehler() const {
    const auto fehler = benutzer_->Lesefehler();
    return fehler.Text.empty() && arbeitsbereich_ ? arbeitsbereich_->Lesefehler() : fehler;
}

std::function<void()> Einstellungen::Speicherung() const {
    // Holds the files and not this object, so it can run later and still write to the folder that
    // was open when it was made.
    return [benutzer = benutzer_, arbeitsbereich = arbeitsbereich_] {
        std::exception_ptr fehler; // keeps the other one from nothing
        try {
            benutzer->Speichere(true); // people look for it
        } catch (const Ausnahme&) {
            fehler = std::current_exception();
        }
        if (arbeitsbereich)
            arbeitsbereich->Speichere();
        if (fehler)
            std::rethrow_exception(fehler);
    };
}

} // namespace Tervan::Studio
