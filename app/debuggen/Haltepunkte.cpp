/*
 * Holds the breakpoints in one sorted list per file, under a key made from the real path, and
 * reads and writes them as JSON in the open folder. Changes work out the key first, alter the
 * lists under the mutex and raise their event after releasing it, so that listeners may call back.
 * Debuggers' verdicts are kept beside each breakpoint and don't go into the file. Loading reads
 * the disk in one step and fills the store in a second; saving takes a snapshot that is later
 * merged with what the file holds by then.
 */
#include "app/debuggen/Haltepunkte.h"

#include "app/kern/Einstellungen.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Hierdatei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::Studio {

namespace {

// The first bounds the breakpoints of all files together, the second the length of one path as the
// JSON gives it.
constexpr size_t MaxAnzahl = 10'000, MaxPfad = 4096;
// 4 << 20 is 4,194,304 bytes.
constexpr int64_t MaxBytes = 4 << 20;

/// Nothing for a path outside of the folder.
std::optional<std::u16string_view> Relativ(std::u16string_view ordner, std::u16string_view pfad) {
    ordner = Pfad::OhneEndtrenner(ordner);
    // The root becomes empty, so that the separator asked for below is the path's own first one:
    // "/a" gives "a".
    if (ordner == u"/")
        ordner = {};
    // The separator must follow at once: for the folder /p/app, /p/app/x.cpp gives "x.cpp" while
    // /p/apple/x.cpp and the folder itself give nothing.
    if (!pfad.starts_with(ordner) || !pfad.substr(ordner.size()).starts_with(u'/'))
        return std::nullopt;
    // A view into `pfad`, which must outlive it.
    return pfad.substr(ordner.size() + 1);
}

std::optional<Haltepunkt> LiesEintrag(const Json& json, const std::u16string& ordner) {
    auto text = [&](const char16_t* name) {
        const auto wert = json[name].AlsText();
        return wert ? std::optional(std::u16string(*wert)) : std::nullopt;
    };
    const auto datei = json[u"datei"].AlsText().value_or(u"");
    const auto zeile = json[u"zeile"].AlsGanzzahl<int32_t>();
    // A missing or negative line makes the entry useless, as does a path that is empty or too
    // long; LiesDatei counts such entries and goes on.
    if (datei.empty() || datei.size() > MaxPfad || !zeile || *zeile < 0)
        return std::nullopt;
    std::u16string pfad = Pfad::Voll(Pfad::Verbinde(ordner, datei));
    // Tested on the full path, so an entry can't lead out of the folder by the way it is written.
    if (!Relativ(ordner, pfad))
        return std::nullopt;
    return Haltepunkt{std::move(pfad),    *zeile,
                      text(u"bedingung"), text(u"trefferzahl"),
                      text(u"protokoll"), json[u"aktiv"].AlsWahrheitswert().value_or(true)};
}

Json SchreibeEintrag(const Haltepunkt& punkt, std::u16string_view name) {
    // Null stands for an active one, since LiesEintrag takes whatever isn't a boolean as true.
    return Json::Objekt{{u"datei", name},
                        {u"zeile", punkt.Zeile},
                        {u"bedingung", punkt.Bedingung},
                        {u"trefferzahl", punkt.Trefferzahl},
                        {u"protokoll", punkt.Protokoll},
                        {u"aktiv", punkt.Aktiv ? Json() : Json(false)}};
}

std::u16string Dateiname(std::u16string_view ordner) {
    return Pfad::Verbinde(ordner, u".tstudio/haltepunkte.json");
}

// A message without Unlesbar means that the rest may still be used; with it, Schreibe puts the
// file aside before writing a new one.
struct Gelesenes {
    std::vector<Haltepunkt> Punkte;
    std::u16string Meldung;
    bool Unlesbar = false; // as a whole
};

Gelesenes LiesDatei(const std::u16string& pfad, const std::u16string& ordner) {
    auto unlesbar = [&](const auto&... teile) {
        return Gelesenes{{}, Verbinde(pfad, u": ", teile...), true};
    };
    Gelesenes gelesenes;
    try {
        if (IstUmgeleitet(pfad))
            return {{}, Verbinde(pfad, u": ein Verweis, nicht gelesen.")};
        // No file is the normal case for a new folder, so there is no message.
        if (ArtVon(pfad) == Dateiart::Fehlt)
            return gelesenes;
        Lesedatei datei(pfad);
        // Asked before anything is read, so that a huge file isn't loaded first.
        if (datei.Laenge() > MaxBytes)
            return unlesbar(u"grösser als ", MaxBytes, u" Bytes, nicht gelesen.");
        const Json json = Json::Lies(datei.Lies(datei.Laenge()), {.Tiefe = 16, .Nachsichtig = true});
        if (!json[u"haltepunkte"].IstListe())
            return unlesbar(u"kein Objekt mit „haltepunkte“, nicht gelesen.");
        // One bad entry doesn't cost the others; the count goes into the message.
        size_t unbrauchbare = 0;
        for (const Json& eintrag : json[u"haltepunkte"].AlsListe()) {
            if (auto punkt = LiesEintrag(eintrag, ordner))
                gelesenes.Punkte.push_back(*std::move(punkt));
            else
                unbrauchbare++;
        }
        if (unbrauchbare > 0)
            gelesenes.Meldung = Verbinde(pfad, u": ", unbrauchbare, u" unbrauchbare Einträge übergangen.");
        return gelesenes;
    } catch (const Ausnahme& e) {
        return unlesbar(e.Nachricht());
    }
}

/// As it was named, be it by a path or a URI.
std::u16string VollerPfad(std::u16string_view pfad) {
    if (Beginnt(pfad, u"file:", GrossKlein::EgalAscii))
        if (const auto lokal = Dateiuri::Pfad(pfad))
            return Pfad::Voll(*lokal);
    return Pfad::Voll(pfad);
}

} // namespace

std::u16string Haltepunkte::Normalisiere(std::u16string_view pfad) {
    static std::mutex sperre;
    static auto& bekannte = *new std::map<std::u16string, std::u16string>(); // threads may outlive statics
    const std::u16string voll = VollerPfad(pfad);
    {
        std::lock_guard halt(sperre);
        // Answers stay for the life of the process, so a key doesn't change under the lists even
        // if a link on the disk does.
        if (const auto bekannter = bekannte.find(voll); bekannter != bekannte.end())
            return bekannter->second;
    }
    // Without the lock, as the disk may be slow. Two threads may look for the same path at once;
    // emplace keeps the first result and gives it to both.
    std::u16string echter = EchterPfad(voll);
    std::lock_guard halt(sperre);
    return bekannte.emplace(voll, std::move(echter)).first->second;
}

bool Haltepunkte::GleicherPfad(std::u16string_view a, std::u16string_view b) {
    return Normalisiere(a) == Normalisiere(b);
}

// The lists: under the lock ---------------------------------------------------------------

auto Haltepunkte::Stelle(auto& liste, int32_t zeile) {
    // The first entry on that line or after it, or the end. The binary search needs the list
    // sorted, which each change below has to preserve.
    return std::ranges::lower_bound(liste, zeile, {}, [](const Eintrag& e) { return e.Punkt.Zeile; });
}

auto Haltepunkte::Finde(auto& dateien, const std::u16string& schluessel, int32_t zeile) {
    // Generic over const, so that readers get a pointer to const. Both returns must have the same
    // type, hence the typed null. The pointer holds until the list changes.
    const auto datei = dateien.find(schluessel);
    if (datei == dateien.end())
        return decltype(&datei->second[0])();
    const auto ort = Stelle(datei->second, zeile);
    return ort != datei->second.end() && ort->Punkt.Zeile == zeile ? &*ort : nullptr;
}

bool Haltepunkte::Fuege(const std::u16string& schluessel, Eintrag eintrag) {
    // Tested before the map is touched, so that a refusal leaves no empty list behind.
    if (anzahl_ >= MaxAnzahl || eintrag.Punkt.Zeile < 0 || Finde(dateien_, schluessel, eintrag.Punkt.Zeile))
        return false;
    Liste& liste = dateien_[schluessel];
    liste.insert(Stelle(liste, eintrag.Punkt.Zeile), std::move(eintrag));
    anzahl_++;
    return true;
}

bool Haltepunkte::Nimm(const std::u16string& schluessel, int32_t zeile) {
    if (!Finde(dateien_, schluessel, zeile))
        return false;
    const auto datei = dateien_.find(schluessel);
    datei->second.erase(Stelle(datei->second, zeile));
    // A file leaves with its last breakpoint, so Dateien names just those that have some.
    if (datei->second.empty())
        dateien_.erase(datei);
    anzahl_--;
    return true;
}

// Looking ---------------------------------------------------------------------------------

std::vector<Haltepunkt> Haltepunkte::Alle() const {
    std::vector<Haltepunkt> alle;
    std::lock_guard halt(sperre_);
    for (const auto& [schluessel, liste] : dateien_)
        for (const Eintrag& e : liste)
            alle.push_back(e.Punkt);
    return alle;
}

std::vector<Haltepunkt> Haltepunkte::InDatei(std::u16string_view pfad) const {
    // Before the lock, since it may have to look at the disk; the other methods that take a path
    // do likewise.
    const std::u16string schluessel = Normalisiere(pfad);
    std::vector<Haltepunkt> punkte;
    std::lock_guard halt(sperre_);
    if (const auto datei = dateien_.find(schluessel); datei != dateien_.end())
        for (const Eintrag& e : datei->second)
            punkte.push_back(e.Punkt);
    return punkte;
}

std::vector<std::u16string> Haltepunkte::Dateien() const {
    std::vector<std::u16string> namen;
    std::lock_guard halt(sperre_);
    for (const auto& [schluessel, liste] : dateien_)
        namen.push_back(schluessel);
    return namen;
}

std::optional<HaltepunktStand> Haltepunkte::Stand(std::u16string_view pfad, int32_t zeile) const {
    const std::u16string schluessel = Normalisiere(pfad);
    std::lock_guard halt(sperre_);
    const Eintrag* e = Finde(dateien_, schluessel, zeile);
    if (!e)
        return std::nullopt;
    // Being off outweighs any verdict that is still there.
    if (!e->Punkt.Aktiv)
        return HaltepunktStand::Inaktiv;
    // Without a verdict it counts as confirmed; it takes an explicit no to make it unconfirmed.
    return e->Stand && !e->Stand->Bestaetigt ? HaltepunktStand::Unbestaetigt : HaltepunktStand::Bestaetigt;
}

std::u16string Haltepunkte::Meldung(std::u16string_view pfad, int32_t zeile) const {
    const std::u16string schluessel = Normalisiere(pfad);
    std::lock_guard halt(sperre_);
    const Eintrag* e = Finde(dateien_, schluessel, zeile);
    return e && e->Punkt.Aktiv && e->Stand ? e->Stand->Meldung : std::u16string();
}

// Lies registers these fields and IstFremd tests them; sharing the list keeps the two in step.
static constexpr std::optional<std::u16string> Haltepunkt::*Ausdruecke[] = {
    &Haltepunkt::Bedingung, &Haltepunkt::Trefferzahl, &Haltepunkt::Protokoll};

bool Haltepunkte::IstFremd(const Haltepunkt& punkt) const {
    return std::ranges::any_of(
        Ausdruecke, [&](auto ausdruck) { return punkt.*ausdruck && Fremde->Enthaelt(*(punkt.*ausdruck)); });
}

// What the user does ------------------------------------------------------------------------

bool Haltepunkte::Schalte(std::u16string_view pfad, int32_t zeile) {
    const std::u16string schluessel = Normalisiere(pfad);
    bool da = false;
    {
        std::lock_guard halt(sperre_);
        // Takes it away if it is there, else adds it. If neither works, as when there are too
        // many, nothing has changed and no event follows.
        if (!Nimm(schluessel, zeile) && !(da = Fuege(schluessel, {{std::u16string(pfad), zeile}, {}})))
            return false;
    }
    // Outside the lock, because a listener that asks the store would otherwise wait for itself.
    Geaendert(schluessel);
    return da;
}

bool Haltepunkte::Setze(const Haltepunkt& haltepunkt) {
    const std::u16string schluessel = Normalisiere(haltepunkt.Datei);
    {
        std::lock_guard halt(sperre_);
        if (Eintrag* e = Finde(dateien_, schluessel, haltepunkt.Zeile)) {
            // The verdict stays until a debugger gives a new one.
            e->Punkt = haltepunkt;
        } else if (!Fuege(schluessel, {haltepunkt, {}})) {
            return false;
        }
    }
    Geaendert(schluessel);
    return true;
}

void Haltepunkte::Entferne(std::u16string_view pfad, int32_t zeile) {
    const std::u16string schluessel = Normalisiere(pfad);
    {
        std::lock_guard halt(sperre_);
        if (!Nimm(schluessel, zeile))
            return;
    }
    Geaendert(schluessel);
}

void Haltepunkte::EntferneAlle() {
    {
        std::lock_guard halt(sperre_);
        dateien_.clear();
        anzahl_ = 0;
    }
    // The empty key stands for all files.
    Geaendert(u"");
}

void Haltepunkte::Verschiebe(std::u16string_view pfad, int32_t zeile, int32_t delta) {
    const std::u16string schluessel = Normalisiere(pfad);
    // Raised even for a file without breakpoints, and before Geaendert, so that whoever reacts to
    // that one finds the line history up to date.
    if (delta != 0)
        Verschoben(schluessel, {zeile, delta});
    {
        std::lock_guard halt(sperre_);
        const auto datei = dateien_.find(schluessel);
        if (delta == 0 || datei == dateien_.end())
            return;
        Liste& liste = datei->second;
        const auto erster = Stelle(liste, zeile);
        // With `zeile` 10 and `delta` -3, those on 10 to 12 go and 13 becomes 10. With +2, none
        // goes and 10 becomes 12.
        const auto bleibt = delta < 0 ? Stelle(liste, zeile - delta) : erster;
        for (auto e = bleibt; e != liste.end(); ++e)
            e->Punkt.Zeile += delta;
        // Counted and shifted before the erase, which makes the iterators invalid.
        anzahl_ -= size_t(bleibt - erster);
        liste.erase(erster, bleibt);
        if (liste.empty())
            dateien_.erase(datei);
    }
    Geaendert(schluessel);
}

void Haltepunkte::Vertausche(std::u16string_view pfad, int32_t ab, int32_t mitte, int32_t bis) {
    const std::u16string schluessel = Normalisiere(pfad);
    Verschoben(schluessel, {ab, 0, mitte, bis});
    {
        std::lock_guard halt(sperre_);
        const auto datei = dateien_.find(schluessel);
        if (datei == dateien_.end())
            return;
        Liste& liste = datei->second;
        // Searched before any line changes, as the list is out of order until the rotation.
        const auto erster = Stelle(liste, ab), zweiter = Stelle(liste, mitte), ende = Stelle(liste, bis);
        if (erster == ende)
            return;
        for (auto e = erster; e != ende; ++e)
            e->Punkt.Zeile += e < zweiter ? bis - mitte : ab - mitte;
        // Puts the second block first, which restores the order by line without sorting.
        std::rotate(erster, zweiter, ende);
    }
    Geaendert(schluessel);
}

// What debuggers say --------------------------------------------------------------------------

void Haltepunkte::Bestaetige(std::u16string_view pfad, int32_t zeile, bool bestaetigt,
                             std::optional<int32_t> neueZeile, std::u16string meldung) {
    const std::u16string schluessel = Normalisiere(pfad);
    {
        std::lock_guard halt(sperre_);
        Eintrag* e = Finde(dateien_, schluessel, zeile);
        if (!e)
            return;
        // A taken target leaves the breakpoint where it is; its own line counts as taken too.
        if (neueZeile && *neueZeile >= 0 && !Finde(dateien_, schluessel, *neueZeile)) {
            // Copied, since Nimm destroys the entry and perhaps the whole list. Fuege can't hit
            // the limit here because a place has just become free, and the new entry is then
            // looked up again.
            Eintrag neuer = *e;
            neuer.Punkt.Zeile = *neueZeile;
            Nimm(schluessel, zeile);
            Fuege(schluessel, std::move(neuer));
            e = Finde(dateien_, schluessel, *neueZeile);
        }
        Urteil urteil{bestaetigt, bestaetigt ? std::u16string() : std::move(meldung)};
        // The same verdict again raises no event. A move does, even if the verdict is the old one.
        if (e->Stand == urteil && e->Punkt.Zeile == zeile)
            return;
        e->Stand = std::move(urteil);
    }
    Geaendert(schluessel);
}

void Haltepunkte::SetzeStandAlle(bool ohneDebugger) {
    {
        std::lock_guard halt(sperre_);
        for (auto& [schluessel, liste] : dateien_)
            for (Eintrag& e : liste) {
                e.Stand.reset();
                // An empty verdict is one that says no, without a message, so Stand gives
                // Unbestaetigt until a debugger confirms.
                if (!ohneDebugger)
                    e.Stand.emplace();
            }
    }
    Geaendert(u"");
}

// The file ------------------------------------------------------------------------------------

static Json::Liste Schreibliste(const std::vector<Haltepunkt>& punkte, const std::u16string& ordner) {
    Json::Liste liste;
    for (const Haltepunkt& punkt : punkte) {
        const std::u16string genannter = VollerPfad(punkt.Datei);
        const std::u16string echter = Haltepunkte::Normalisiere(punkt.Datei);
        auto name = Relativ(ordner, genannter); // what lies there may be a link to elsewhere
        // A file reached through a link may lie in the folder by its real path alone. If neither
        // way leads there, the breakpoint isn't written.
        if (!name)
            name = Relativ(Haltepunkte::Normalisiere(ordner), echter);
        if (name)
            liste.push_back(SchreibeEintrag(punkt, *name));
    }
    return liste;
}

// Shared by the store and the functions that Speicherung returns, so it outlives the loading of
// another folder. Schloss lets one of them write at a time.
struct Haltepunkte::Datei {
    const std::u16string Ordner;
    Json::Liste Bekannte{}; // as they were read or written here
    std::mutex Schloss{};

    void Schreibe(const Json::Liste& neue);
};

std::u16string Haltepunkte::Lade(std::u16string_view ordner) {
    {
        std::lock_guard halt(sperre_);
        dateien_.clear();
        anzahl_ = 0;
    }
    // The returned function raises the event, so the clearing above needs none of its own.
    return Lies(ordner)(*this);
}

void Haltepunkte::Nimm(const std::vector<Haltepunkt>& punkte) {
    for (const Haltepunkt& punkt : punkte) {
        const std::u16string schluessel = Normalisiere(punkt.Datei);
        std::lock_guard halt(sperre_);
        // The first on a line wins and those over the limit are dropped silently. No event comes
        // from here; the caller raises one for all.
        Fuege(schluessel, {punkt, {}});
    }
}

std::function<std::u16string(Haltepunkte&)> Haltepunkte::Lies(std::u16string_view ordner) {
    const std::u16string voll = ordner.empty() ? std::u16string() : Pfad::Voll(ordner);
    Gelesenes gelesenes = voll.empty() ? Gelesenes() : LiesDatei(Dateiname(voll), voll);
    // Looked up now, while waiting is allowed, so that the keys come from memory later.
    if (!gelesenes.Punkte.empty())
        Normalisiere(voll);
    for (const Haltepunkt& punkt : gelesenes.Punkte)
        Normalisiere(punkt.Datei); // nobody has to look for it again
    // A store of its own sorts them and drops duplicates, so that the list noted as known has the
    // form that Speicherung will write and an unchanged state compares equal.
    const auto bekannte = Neu<Haltepunkte>();
    bekannte->Nimm(gelesenes.Punkte);
    return [voll, gelesenes = std::move(gelesenes),
            liste = Schreibliste(bekannte->Alle(), voll)](Haltepunkte& ziel) {
        // Registered before the breakpoints go in, so that no thread can see one of them that
        // IstFremd doesn't recognise yet.
        for (const Haltepunkt& punkt : gelesenes.Punkte)
            for (const auto ausdruck : Ausdruecke)
                if (punkt.*ausdruck)
                    ziel.Fremde->Nimm(*(punkt.*ausdruck));
        ziel.Nimm(gelesenes.Punkte);
        // Without a folder there is nowhere to save, and Speicherung then returns a function that
        // does nothing.
        ziel.datei_ = voll.empty() ? nullptr : std::make_shared<Datei>(voll, liste);
        ziel.Geaendert(u"");
        return gelesenes.Meldung;
    };
}

std::u16string Haltepunkte::Ordner() const { return datei_ ? datei_->Ordner : std::u16string(); }

std::function<void()> Haltepunkte::Speicherung() const {
    if (!datei_)
        return [] {};
    // Takes copies now, so that the function can run later on another thread without touching the
    // store.
    return [datei = datei_, alle = Alle()] { datei->Schreibe(Schreibliste(alle, datei->Ordner)); };
}

void Haltepunkte::Datei::Schreibe(const Json::Liste& neue) {
    const std::lock_guard halt(Schloss);
    const std::u16string name = Dateiname(Ordner);
    // Nothing has changed since the last read or write, or there is nothing to write and no file
    // that would have to be emptied.
    if (neue == Bekannte || (neue.empty() && ArtVon(name) == Dateiart::Fehlt))
        return;
    // Kept to the end of the method. The file is read again after this wait, so that the merge
    // starts from its newest state.
    const Deskriptor andere = WarteAufAndereStudios();
    const Gelesenes jetzige = LiesDatei(name, Ordner);
    const bool gibtEs = ArtVon(name) != Dateiart::Fehlt && !jetzige.Unlesbar;
    // Merged only with a file that could be read. An absent or unreadable one gives an empty list,
    // which would look as if others had taken everything away.
    Json::Liste liste = gibtEs ? Vereine(neue, Bekannte, Schreibliste(jetzige.Punkte, Ordner)) : neue;
    std::string text;
    // Ends lines with CR LF: a CR goes in before each LF.
    for (const char c : Json(Json::Objekt{{u"haltepunkte", std::move(liste)}}).SchreibeEingerueckt())
        (text += c == '\n' ? "\r" : "") += c;
    // Before the replacement, which would otherwise destroy what couldn't be read.
    if (jetzige.Unlesbar)
        LegeBeiseite(name);
    LegeOrdnerAn(Pfad::Ordner(name));
    ErsetzeDateiHier(name, AlsBytes(text));
    // This store's own list, not the merged one: what others added isn't in the store, and noted
    // as known it would look deleted at the next save. After an exception the old value stays, so
    // the next save tries again.
    Bekannte = neue;
}

} // namespace Tervan::Studio
