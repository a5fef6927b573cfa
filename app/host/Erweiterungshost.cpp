/*
 * Serves the studio from what extensions declare: it registers handlers on the connection and
 * answers them out of the offers that activation has read. Loading keeps just the manifests' data;
 * until an extension is activated, Aktive leaves it out, and with it its tasks, views and
 * commands. Most answers take the same path: Grundwerte gives the first values, Faelle decides
 * whether and how often something is offered in the folder, and Ausgefuellt puts values and
 * settings into the texts. Servers take a longer one, with watchers that start them anew when the
 * folder's environment or build data changes. Handlers and callbacks may overlap, so the shared
 * state is read and changed under sperre_, copied where it is needed longer, and the lock is let
 * go before anything is awaited.
 */
#include "app/host/Erweiterungshost.h"

#include "app/host/Programmsuche.h"
#include "app/host/Quellordner.h"
#include "app/protokoll/Baudaten.h"
#include "app/protokoll/Sprachmeldungen.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Ausdruck.h"
#include "basis/text/Text.h"
#include "basis/text/Zeilenleser.h"

#include <glob.h>

namespace Tervan::Studio {

namespace {

// Bounds entry files and the files that are searched. Failing to read one means something else to
// each caller: Enthaelt says no, HatZeile says yes, and Aktiviere reports the error.
constexpr int64_t MaxBytes = 1 << 20;
constexpr size_t MaxFaelle = 20;     // of one offer
constexpr size_t MaxProgramme = 100; // their order changes with each build; what the button says has to stay

/// Whether there is a file of this name; "*", "{a,b}" and "~" are as in shells.
bool GibtEs(const std::u16string& muster) {
    // Only existence counts, so the matches needn't be sorted. Braces and the tilde are extensions
    // of glob that have to be asked for.
    constexpr int Art = GLOB_NOSORT | GLOB_BRACE | GLOB_TILDE;
    glob_t funde{};
    // Zero means at least one match. No match and a failed search both give another value, and
    // count as not there.
    const bool da = glob(NachUtf8(muster).c_str(), Art, nullptr, &funde) == 0;
    globfree(&funde);
    return da;
}
// An empty list asks for nothing and is met; otherwise one match is enough.
bool HatEines(const std::vector<std::u16string>& gebrauchte) {
    return gebrauchte.empty() || std::ranges::any_of(gebrauchte, GibtEs);
}

bool Enthaelt(std::u16string_view datei, const Ausdruck& gesucht) {
    try {
        return gesucht.Finde(VonUtf8(AlsZeichen(LiesDatei(datei, MaxBytes)))).has_value();
    } catch (const Ausnahme&) {
        // A file that can't be read isn't chosen for its text, but it stays among those that
        // Dateien falls back on.
        return false;
    }
}

// The group keeps alternatives together: "a|b" becomes "^(?:a|b)", while "^a|b" would find b
// anywhere in a line. An expression that can't be built matches no line.
bool HatZeile(std::u16string_view datei, std::u16string_view anfang) {
    const auto ausdruck = Ausdruck::Baue(Verbinde(u"^(?:", anfang, u")"), {.Linear = true});
    try {
        const Bytes inhalt = LiesDatei(datei, MaxBytes);
        const auto zeilen = VonUtf8(AlsZeichen(inhalt));
        return ausdruck && std::ranges::any_of(Teile(zeilen, u'\n'), [&](std::u16string_view zeile) {
                   return ausdruck->Finde(zeile).has_value();
               });
    } catch (const Ausnahme&) { // too long to look: others may find it
        return true;
    }
}

/// `vermutet` tells that none has the text.
std::vector<std::u16string> Dateien(const Ordnerart& art, const std::u16string& ordner, bool& vermutet) {
    // Takes the files with the ending, puts the main file first, and narrows them to those with
    // the text. Say a, b and the main file m are there, and just b has the text: the result is m,
    // b. Without m and without any text found it is a, b, and `vermutet` is true.
    std::vector<std::u16string> alle, gesuchte;
    try {
        for (const Ordnereintrag& e : LiesOrdner(ordner))
            if (!e.istOrdner && e.pfad.ends_with(art.JeDatei))
                alle.push_back(e.pfad);
    } catch (const Ausnahme&) { // it has gone, or isn't for this user
    }
    const auto gesucht = Ausdruck::Baue(art.JeDateiMit, {.Linear = true});
    const std::u16string haupt = Pfad::Verbinde(ordner, art.Hauptdatei);
    // Stable, so that the others keep their order behind the main file. Faelle cuts long lists at
    // the end, and the main file has to survive that.
    std::ranges::stable_partition(alle, [&](const auto& datei) { return datei == haupt; });
    std::ranges::copy_if(alle, std::back_inserter(gesuchte), [&](const auto& datei) {
        return datei == haupt || (gesucht && Enthaelt(datei, *gesucht));
    });
    // The main file is copied whatever it contains, so nothing is a guess as long as it exists.
    vermutet = gesuchte.empty();
    return vermutet ? alle : gesuchte;
}

/// Objects in both keep what only one of them has.
Json Vereint(Json eine, const Json& andere) {
    // Anything but an object is replaced as a whole. That also covers the first call from WasRuht,
    // which starts with an empty value, and names that are missing on the left.
    if (!eine.IstObjekt())
        return andere;
    // Where both have a plain value or a list, the right one wins; objects are merged further
    // down. {a: {x: 1}} and {a: {y: 2}, b: 3} give {a: {x: 1, y: 2}, b: 3}.
    for (const auto& [name, wert] : andere.AlsObjekt())
        eine.Setze(name, wert.IstObjekt() ? Vereint(eine[name], wert) : wert);
    return eine;
}

/// What is to be filled in each time that something is offered in the folder.
std::vector<Fuellwerte> Faelle(const Ordnerart& art, const std::u16string& ordner, const Fuellwerte& werte) {
    // A folder of this name counts as well as a file. Without a workspace nothing is there, so
    // `Hat` fails and `HatNicht` is met.
    const auto hat = [&](const std::u16string& name) {
        return !ordner.empty() && ArtVon(Pfad::Verbinde(ordner, name)) != Dateiart::Fehlt;
    };
    if ((!art.Hat.empty() && !hat(art.Hat)) || (!art.HatNicht.empty() && hat(art.HatNicht)))
        return {};
    // Looks into the very file that `Hat` names, whose existence has been checked just before.
    // HatZeile takes a file it can't read for a match, so a missing one mustn't get this far.
    if (!art.HatZeile.empty() && !HatZeile(Pfad::Verbinde(ordner, art.Hat), art.HatZeile))
        return {};
    // Offered once for the folder as a whole, with the values as they came. An empty result, in
    // contrast, means that it isn't offered at all.
    if (art.JeDatei.empty() && !art.JeProgramm)
        return {werte};
    if (ordner.empty())
        return {};
    bool vermutet = false;
    std::vector<std::u16string> dateien =
        art.JeProgramm ? Programmsuche::InOrdner(ordner) : Dateien(art, ordner, vermutet);
    // One case without a value for "programm", so that the offer exists before the first build.
    if (dateien.empty() && art.JeProgramm)
        return {werte};
    // The keys are views into the strings of `dateien`, which therefore must not change while this
    // map is in use.
    std::map<std::u16string_view, int> namen; // Debug and Release may lie beside each other
    for (const std::u16string& datei : dateien)
        namen[Pfad::Name(datei)]++;
    std::vector<Fuellwerte> faelle;
    // What is beyond the limit is dropped silently: of 30 matching files the first 20 are offered,
    // of 30 programs all.
    const size_t zahl = std::min(dateien.size(), art.JeProgramm ? MaxProgramme : MaxFaelle);
    for (const std::u16string& datei : std::span(dateien).first(zahl)) {
        // Skips the folder and the separator after it, unless the folder brings that itself: "/p"
        // and "/p/Debug/app" cut 2 + 1 characters and leave "Debug/app", while "/" cuts just one.
        const std::u16string name(Pfad::Name(datei)),
            unterpfad = datei.substr(ordner.size() + !ordner.ends_with(u'/'));
        Fuellwerte fall = werte;
        fall[art.JeProgramm ? u"programm" : u"datei"] = datei;
        // With Debug/app and Release/app in the folder, "app" is counted twice, and each gets its
        // path below the folder as its name. A single one is simply "app".
        fall[u"name"] = namen[name] == 1 ? name : unterpfad;
        fall[u"unterpfad"] = unterpfad;
        // Present only for guesses; Startprofile asks whether the key exists, not for its value.
        if (vermutet)
            fall[u"vermutet"] = true;
        // Made from the last part of the path, even where "name" holds the longer one.
        fall[u"stamm"] = name.substr(0, name.size() - Pfad::Endung(name).size());
        faelle.push_back(std::move(fall));
    }
    return faelle;
}

/// The folder, or the next one above it, in which there is something of this kind; tools look there, too.
/// What lies in the user's home is his own.
std::u16string SucheOben(const Ordnerart& art, const std::u16string& ordner) {
    // The first folder is examined even if it is the home; on the way up, the home ends the
    // search. From /home/u/a/b with the home /home/u, it looks in b and a and then stops.
    const std::u16string heim = Heimordner();
    for (std::u16string einer = ordner; !einer.empty() && (einer == ordner || einer != heim);
         einer = Pfad::Ordner(einer))
        if (!Faelle(art, einer, {}).empty())
            return einer;
    return {};
}

/// What a server does without until the user trusts the folder, and the first file that is the reason.
struct Ruhendes {
    // Merged from each addition that applies; left as it was made if none does.
    Json Einstellungen;
    // Can be empty although settings are held back, namely when their additions name no file in
    // `Hat`.
    std::u16string Datei;
};
// Goes through the additions in their order, so where two of them set the same value, the later
// one counts, while the file comes from the earliest that names one.
Ruhendes WasRuht(const Sprachserver& server, const ArbeitsbereichParameter& bereich) {
    Ruhendes ruhendes;
    for (const Ordnerzusatz& zusatz : server.OhneVertrauen) {
        // Trust is asked first, so a trusted folder is not searched at all. After that the tools
        // that an addition needs must exist, and then its files, here or further up.
        const std::u16string fund = bereich.Vertraut || !HatEines(zusatz.Braucht)
                                        ? u""
                                        : SucheOben(zusatz.Wo, bereich.Ordner.value_or(u""));
        if (fund.empty())
            continue;
        ruhendes.Einstellungen = Vereint(ruhendes.Einstellungen, zusatz.Einstellungen);
        // `fund` may be a folder above the workspace, and the path has to lead to where the file
        // really lies.
        if (ruhendes.Datei.empty() && !zusatz.Wo.Hat.empty())
            ruhendes.Datei = Pfad::Verbinde(fund, zusatz.Wo.Hat);
    }
    return ruhendes;
}

/// What stands in an offer and means nothing, with the names that lead there.
void SammleUnbekanntes(const Json& gelesenes, const Json& verstandenes, const std::u16string& ort,
                       std::u16string& namen) {
    // Compares what was read with the same offer after its way through the C++ types and back.
    // Members that these don't know get lost on that way, and so show up here.
    const auto liste = gelesenes.AlsListe(), verstandene = verstandenes.AlsListe();
    // Elements are compared by position, and their index doesn't appear in the path: a name
    // unknown in the third task reads like one in the first.
    for (size_t i = 0; i < std::min(liste.size(), verstandene.size()); i++)
        SammleUnbekanntes(liste[i], verstandene[i], ort, namen);
    const auto bekannte = verstandenes.AlsObjekt();
    for (const auto& [name, wert] : gelesenes.AlsObjekt()) {
        const std::u16string pfad = Verbinde(ort, ort.empty() ? u"" : u".", std::u16string_view(name));
        const auto bekannter = std::ranges::find(bekannte, name, &Json::Mitglied::Name);
        // An unknown member is named once and not searched further, so of an unknown object only
        // the top is reported. A known one is followed with its path, such as "a.b" for b within
        // a.
        if (bekannter == bekannte.end())
            namen += Verbinde(namen.empty() ? u"„" : u", „", pfad, u"“");
        else
            SammleUnbekanntes(wert, bekannter->Wert, pfad, namen);
    }
}

/// The data of a view, by the paths that its markup has for them.
void SammleFelder(const Json& daten, const std::u16string& davor, Fuellwerte& felder) {
    // Stores a value under its own path and then everything below it: {a: {b: 1}} gives "a" with
    // the whole object and "a.b" with 1. Existing entries are overwritten, which BeiEingabe uses
    // to bring in what was typed.
    for (const auto& [name, wert] : daten.AlsObjekt()) {
        const std::u16string pfad = davor + std::u16string(name);
        // Null and undefined become empty text, so that the name is known and Ausgefuellt doesn't
        // ask for a setting of that name.
        felder[pfad] = wert.IstDa() && !wert.IstNull() ? AlsTeil(wert) : std::u16string();
        SammleFelder(wert, pfad + u".", felder);
    }
}

/// The Python that the folder brings; empty without one.
std::u16string Venv(const std::u16string& ordner) {
    // ".venv" goes before "venv" if both exist. A folder without bin/python in it, perhaps because
    // it is still being made, doesn't count.
    for (const char16_t* name : {u".venv", u"venv"}) {
        std::u16string venv = Pfad::Verbinde(ordner, name);
        if (!ordner.empty() && ArtVon(Pfad::Verbinde(venv, u"bin/python")) == Dateiart::Datei)
            return venv;
    }
    return {};
}

/// It comes into being step by step.
void BeobachteVenv(const Ordnerwaechter& waechter, const std::u16string& ordner) {
    // The empty name stands for the folder itself, where the first step shows. Folders that don't
    // exist yet are passed over, so this has to be called again after changes, as FolgeOrdner
    // does.
    for (const char16_t* name : {u"", u".venv", u".venv/bin", u"venv", u"venv/bin"})
        if (const auto teil = Pfad::Verbinde(ordner, name); ArtVon(teil) == Dateiart::Ordner)
            waechter.Beobachte(teil);
}

} // namespace

void Erweiterungshost::MeldeAn() {
    // The connection lives as long as this object, and ends with the program.
    auto frage = [this]<typename TP>(const char16_t* methode, auto antworte) {
        using TE = std::invoke_result_t<decltype(antworte), TP>;
        studio_->Behandle<TP, TE>(methode, [=](TP parameter, CancellationToken) -> Aufgabe<TE> {
            co_return antworte(std::move(parameter));
        });
    };
    frage.operator()<LadenParameter>(u"host/laden", [this](LadenParameter p) { return Lade(std::move(p)); });
    frage.operator()<InhaltParameter>(u"ansicht/inhalt", [this](InhaltParameter p) { return Inhalt(p); });
    studio_->Behandle<KinderParameter, KinderErgebnis>(
        u"baum/kinder", [this](KinderParameter p, CancellationToken) { return Kinder(std::move(p)); });
    studio_->Behandle<ListeParameter, AufgabenErgebnis>(
        u"aufgaben/liste", [this](ListeParameter p, CancellationToken) { return Aufgaben(std::move(p)); });
    studio_->Behandle<ListeParameter, StartprofilErgebnis>(
        u"startprofile/liste",
        [this](ListeParameter p, CancellationToken) { return Startprofile(std::move(p)); });
    studio_->Behandle<BefehlParameter, Ergebnis>(u"befehl/ausfuehren",
                                                 [this](BefehlParameter p, CancellationToken abbruch) {
                                                     return FuehreAus(std::move(p), std::move(abbruch));
                                                 });
    studio_->Behandle<AktivierenParameter, Ergebnis>(
        u"host/aktivieren",
        [this](AktivierenParameter p, CancellationToken) { return Aktiviere(std::move(p.Id)); });
    studio_->Behandle<DebugAdapterParameter, DebugAdapterErgebnis>(
        u"debug/adapter",
        [this](DebugAdapterParameter p, CancellationToken) { return DebugAdapter(std::move(p)); });
    // From here on these are messages: nobody waits for an answer, and errors have to be told in
    // some other way, as BeiEreignis does with Notiere.
    studio_->BeiMeldung<ArbeitsbereichParameter>(
        u"arbeitsbereich/geaendert", [this](ArbeitsbereichParameter p) { WechsleOrdner(std::move(p)); });
    studio_->BeiMeldung<SprachwahlParameter>(u"sprache/neuStarten",
                                             [this](SprachwahlParameter p) { StarteServerNeu(p.Sprache); });
    studio_->BeiMeldung<DatenParameter>(u"ansicht/eingabe", [this](DatenParameter p) { BeiEingabe(p); });
    studio_->BeiMeldung<EreignisParameter>(u"ansicht/ereignis",
                                           [this](EreignisParameter p) { BeiEreignis(p); });
    studio_->BeiMeldung<InstanzParameter>(u"ansicht/geschlossen", [this](InstanzParameter p) {
        std::lock_guard halt(sperre_);
        // After this, input and events that still arrive for the view find no instance and are
        // dropped.
        instanzen_.erase(p.Instanz);
    });
}

// Replaces the whole list, and with it the offers read so far: each extension has to be activated
// again before it offers anything.
Ergebnis Erweiterungshost::Lade(LadenParameter parameter) {
    std::lock_guard halt(sperre_);
    erweiterungen_.clear();
    for (ZuLaden& angaben : parameter.Erweiterungen)
        erweiterungen_.push_back({std::move(angaben), {}});
    bereich_ = {std::move(parameter.Arbeitsordner), parameter.Vertraut};
    return {true, {}};
}

Aufgabe<Ergebnis> Erweiterungshost::Aktiviere(std::u16string id) {
    Erweiterung aktive;
    ArbeitsbereichParameter bereich;
    std::u16string unbekanntes;
    try {
        // Held until the file has been read and the offer is stored. Of two activations of the
        // same extension the second therefore finds the offer and starts no servers again.
        std::lock_guard halt(sperre_);
        auto e = std::ranges::find_if(erweiterungen_, [&](auto& e) { return e.Angaben.Id == id; });
        if (e == erweiterungen_.end())
            co_return Ergebnis{false, u"Diese Erweiterung ist nicht geladen."};
        if (e->Angebot)
            co_return Ergebnis{true, {}};
        std::u16string datei = Pfad::Verbinde(e->Angaben.Ordner, e->Angaben.Einstieg);
        const Json text = Json::Lies(LiesDatei(datei, MaxBytes), {.Nachsichtig = true});
        // Stored only once it has been converted. If reading or converting throws, the extension
        // stays inactive, and activation can be tried again.
        e->Angebot = std::make_shared<Angebot>(VonJson<Angebot>(text));
        SammleUnbekanntes(text, NachJson(*e->Angebot), {}, unbekanntes);
        // A copy, since the list may be replaced as soon as the lock is gone. The offer itself is
        // shared and outlives that.
        aktive = *e;
        bereich = bereich_;
    } catch (const Ausnahme& e) {
        co_return Ergebnis{false, e.Nachricht()};
    }
    if (!unbekanntes.empty())
        Notiere(Verbinde(id, u": In ", aktive.Angaben.Einstieg, u" hat keine Bedeutung: ", unbekanntes));
    co_await StarteServer(std::move(aktive), std::move(bereich));
    // Comes after the offer has been stored, so that a studio that now asks for the tasks gets
    // those of this extension, too.
    studio_->Melde(u"aufgaben/geaendert", AktivierenParameter{id});
    co_return Ergebnis{true, {}};
}

// Prepares each server of an extension in turn: finds out what it may know of the folder, sets up
// the watchers, fills in its texts and hands it to the other StarteServer. `wahl` can limit this
// to servers that depend on the folder's build data or Python, `sprache` to those of one language.
Aufgabe<> Erweiterungshost::StarteServer(Erweiterung erweiterung, ArbeitsbereichParameter bereich,
                                         Serverwahl wahl, std::u16string sprache) {
    // Keeps this object alive while the coroutine waits.
    const Ref ich(this);
    const std::u16string ordner = bereich.Ordner.value_or(u"");
    Fuellwerte werte = Grundwerte(erweiterung, ordner);
    werte[u"vertraut"] = bereich.Vertraut;
    // Empty for trusted folders and without a folder, as there is nothing to keep elsewhere.
    werte[u"ablage"] = bereich.Vertraut || ordner.empty() ? std::u16string() : Baudaten::Ablage(ordner);
    for (const Sprachserver& server : erweiterung.Angebot->Sprachserver) {
        if (!sprache.empty() && server.Sprache != sprache)
            continue;
        std::u16string ausgelassen;
        Ruhendes ruhendes = WasRuht(server, bereich);
        bool jeVertrauen = true;
        // Build switches are looked for in the options alone, the Python in all of the server's
        // texts. The first branch that fits decides, and only the last two lack a watcher.
        if (Nennt(server.Optionen, u"schalter")) {
            const std::u16string echter = EchterPfad(ordner);
            auto quellen = Quellordner::Von(echter, bereich.Vertraut);
            quellen.LegeBaudatenAn(echter);
            // The watcher comes before the start, so that a change that happens during it isn't
            // missed.
            FolgeBauten(erweiterung, bereich, echter, quellen);
            werte[u"schalter"] = Json::Liste(quellen.Schalter.begin(), quellen.Schalter.end());
            werte[u"baudaten"] = quellen.Baudaten.empty() ? Json(nullptr) : Json(quellen.Baudaten);
            ausgelassen = quellen.Einstellungen;
            for (const std::u16string& datei : quellen.Ungelesene)
                Notiere(Verbinde(u"Zu lang oder nicht lesbar, zählt also nicht: ", Anzeigename(datei)));
        } else if (Nennt(NachJson(server), u"venv")) {
            const std::u16string venv = Venv(ordner);
            // Remembers what this start is based on. The watcher calls it after changes and
            // restarts once the Python or the settings held back are no longer the same.
            FolgeOrdner(erweiterung, bereich, [server, bereich, ordner, venv, ruht = ruhendes.Einstellungen] {
                return Venv(ordner) != venv || WasRuht(server, bereich).Einstellungen != ruht;
            });
            werte[u"venv"] = Json(bereich.Vertraut ? venv : std::u16string());
            if (!bereich.Vertraut)
                ausgelassen = venv;
        } else if (wahl == Serverwahl::JeOrdner) {
            // Such a server gets nothing that the watchers or a change of trust would make
            // different, so it is left running.
            continue;
        } else {
            // When only the trust changes, WechsleOrdner doesn't start this one again. The check
            // below must therefore not drop it for that reason, or it would never run.
            jeVertrauen = false;
        }
        // What the branches have found goes first; the file from WasRuht stands in when they have
        // named nothing.
        if (ausgelassen.empty())
            ausgelassen = ruhendes.Datei;
        Sprachserver gefuellter = co_await Ausgefuellt(server, werte);
        if (gefuellter.Umgebung) // what nothing is known for stays as the user has it
            std::erase_if(*gefuellter.Umgebung, [](const auto& variable) { return variable.second.empty(); });
        {
            std::lock_guard halt(sperre_); // all this takes its time, and another start may have followed
            // Servers of the first two branches need folder and trust unchanged, as both went into
            // their values; for the others the folder is enough. A skipped start is replaced by
            // the one that belongs to the newer state.
            if (bereich_.Ordner != bereich.Ordner || (jeVertrauen && bereich_ != bereich))
                continue;
        }
        co_await StarteServer(erweiterung.Angaben.Id, std::move(gefuellter),
                              std::move(ruhendes.Einstellungen), std::move(ausgelassen), bereich.Vertraut);
    }
}

// Copies the state and lets go of the lock, because Aktive takes it again. The starts aren't
// awaited, so the servers of several extensions come up side by side.
void Erweiterungshost::StarteServerNeu(const std::u16string& sprache) {
    std::unique_lock halt(sperre_);
    const auto bereich = bereich_;
    halt.unlock();
    for (const Erweiterung& e : Aktive())
        [[maybe_unused]] const auto start = StarteServer(e, bereich, Serverwahl::Alle, sprache);
}

/// Many make an environment only when they have opened the folder, and other branches bring other settings.
void Erweiterungshost::FolgeOrdner(const Erweiterung& erweiterung, const ArbeitsbereichParameter& bereich,
                                   const std::function<bool()>& istAnders) {
    const std::u16string ordner = bereich.Ordner.value_or(u"");
    std::shared_ptr<Ordnerwaechter> waechter;
    // Without a folder the watcher stays null, and the swap at the end just removes the former
    // one.
    if (!ordner.empty()) {
        // The flag is shared, so copies of the callback still agree on whether a restart has been
        // made.
        const auto folge = [this, erweiterung, bereich, ordner, istAnders,
                            gefolgt = std::make_shared<std::atomic<bool>>(false)](const auto&) {
            std::unique_lock halt(sperre_);
            // Holding its own reference keeps the watcher alive even if it is replaced meanwhile.
            // Null means that folder or trust have changed, and that this callback has nothing
            // more to do.
            const auto jetziger = bereich_ == bereich ? venvwaechter_ : nullptr;
            halt.unlock();
            if (!jetziger)
                return;
            // New folders are watched before the comparison: when .venv appears, its bin has to be
            // followed next, although nothing differs yet.
            BeobachteVenv(*jetziger, ordner);
            if (istAnders() && !gefolgt->exchange(true)) // another watcher follows this one
                ImHintergrund([=, this] {
                    [[maybe_unused]] const auto start =
                        StarteServer(erweiterung, bereich, Serverwahl::JeOrdner, u"");
                });
        };
        waechter = std::make_shared<Ordnerwaechter>(folge);
        BeobachteVenv(*waechter, ordner);
    }
    // Declared after `waechter`, so it is released first. The former watcher, which the swap puts
    // there, is destroyed without the lock that its callback also takes.
    std::lock_guard halt(sperre_);
    if (bereich_ == bereich)
        venvwaechter_.swap(waechter);
}

/// What is known from the folder's own files changes with them.
void Erweiterungshost::FolgeBauten(const Erweiterung& erweiterung, const ArbeitsbereichParameter& bereich,
                                   const std::u16string& ordner, const Quellordner& quellen) {
    std::shared_ptr<Ordnerwaechter> waechter;
    if (!quellen.Bauordner.empty())
        waechter = std::make_shared<Ordnerwaechter>(
            [this, erweiterung, bereich, ordner, baudaten = quellen.Baudaten,
             gefolgt = std::make_shared<std::atomic<bool>>(false)](const Ordnerwaechter::Aenderungen& neue) {
                // An empty list doesn't say what has changed, so everything is read again. A new
                // folder counts as well, because build files may already lie in it; other files
                // are ignored.
                const bool betrifft = neue.empty() || std::ranges::any_of(neue, [](const auto& datei) {
                                          return Quellordner::IstBaudatei(Pfad::Name(datei.first)) ||
                                                 (datei.second == Dateiaenderung::Neu &&
                                                  ArtVon(datei.first) == Dateiart::Ordner);
                                      });
                if (!betrifft)
                    return;
                // Reads the folder again and writes its build data before anyone is told, so that
                // whoever reacts finds the new state.
                auto jetzige = Quellordner::Von(ordner, bereich.Vertraut);
                jetzige.LegeBaudatenAn(ordner);
                std::unique_lock halt(sperre_);
                const auto jetziger = bereich_ == bereich ? bauwaechter_ : nullptr;
                halt.unlock();
                if (!jetziger)
                    return;
                // Folders that have come with this change are watched by the current watcher,
                // which needn't be the one that called.
                for (const std::u16string& einer : jetzige.Bauordner)
                    jetziger->Beobachte(einer);
                // If the build data still lies where the server was told at its start, a message
                // will do. If the place has changed, the server has to be started again, once per
                // watcher.
                if (jetzige.Baudaten == baudaten)
                    studio_->Melde(u"schalter/geaendert", AktivierenParameter{erweiterung.Angaben.Id});
                else if (!gefolgt->exchange(true)) // servers hear that only at their start
                    ImHintergrund([=, this] {
                        [[maybe_unused]] const auto start =
                            StarteServer(erweiterung, bereich, Serverwahl::JeOrdner, u"");
                    });
            });
    // Without build folders there is no watcher, but then this loop has no round either.
    for (const std::u16string& einer : quellen.Bauordner)
        waechter->Beobachte(einer);
    // As in FolgeOrdner, the lock ends before the replaced watcher does. A start whose folder or
    // trust is outdated drops its own watcher here.
    std::lock_guard halt(sperre_);
    if (bereich_ == bereich)
        bauwaechter_.swap(waechter);
}

/// A server that isn't there is no reason to do without the rest.
Aufgabe<> Erweiterungshost::StarteServer(std::u16string id, Sprachserver server, Json einstellungen,
                                         std::u16string ausgelassen, bool vertraut) {
    SprachStartParameter start{.Erweiterung = id,
                               .Sprache = server.Sprache,
                               .Programm = server.Programm,
                               .Argumente = server.Argumente,
                               .Umgebung = server.Umgebung,
                               .Optionen = server.Optionen,
                               .Einstellungen = std::move(einstellungen),
                               .Luecken = server.Luecken,
                               .OhneFormat = server.OhneFormat,
                               .Vertraut = vertraut};
    // Managers of versions look in the folder for the program to run, and it may bring one.
    const auto nenntEigenes = [ordner = EchterPfad(Ordner())](const char16_t* datei) {
        // HatZeile ties the expression to the beginning of a line; the leading part lets it match
        // anywhere in it. "python path:./py" is found, "python 3" isn't. A file that can't be read
        // counts as a match, and folders above are searched, too.
        return !SucheOben({.Hat = datei, .HatZeile = uR"([\s\S]*(?:path:|\.\./))"}, ordner).empty();
    };
    // Started from the home, the manager no longer comes upon the folder's file when it looks in
    // its working folder and above. With trust, the files aren't even looked at.
    if (!vertraut && (nenntEigenes(u".tool-versions") || nenntEigenes(u".python-version")))
        start.Arbeitsordner = Heimordner();
    if (!ausgelassen.empty())
        start.Ausgelassen = ausgelassen;
    // The hint travels as a further gap that names neither line nor status, added after the
    // server's own.
    if (!server.Hinweis.empty())
        start.Luecken.push_back({.Zeile = {}, .Status = {}, .Hinweis = server.Hinweis});
    auto antwort = co_await studio_->FrageAsync<TextErgebnis>(u"sprache/starten", start);
    // A text in the answer says that the server is missing; without one there is nothing to show.
    // For the program "/opt/x/server" the status bar then reads "Ohne server".
    if (!antwort.Text)
        co_return;
    // The user has come to write, not to install: the status bar tells what is missing, the output of the
    // language what to do.
    studio_->Melde(u"status/setzen", StatusParameter{u"sprache." + server.Sprache,
                                                     Verbinde(u"Ohne ", Pfad::Name(server.Programm))});
}

void Erweiterungshost::WechsleOrdner(ArbeitsbereichParameter neuer) {
    ArbeitsbereichParameter alter;
    {
        std::lock_guard halt(sperre_);
        // Swapped before any start, so that starts still under way for the old state notice it at
        // their check and give up.
        alter = std::exchange(bereich_, neuer);
    }
    for (const Erweiterung& e : Aktive()) {
        // An equal state starts nothing; the studio is still told to fetch the tasks again. If
        // only the trust differs, servers that don't depend on the folder's own files go on
        // running.
        if (neuer != alter) // servers know one folder only
            [[maybe_unused]]
            const auto start = StarteServer(
                e, neuer, neuer.Ordner == alter.Ordner ? Serverwahl::JeOrdner : Serverwahl::Alle);
        studio_->Melde(u"aufgaben/geaendert", AktivierenParameter{e.Angaben.Id});
    }
}

// Commands ---------------------------------------------------------------------------

/// Ends with the program. What that writes goes to the channel of its extension.
Aufgabe<Ergebnis> Erweiterungshost::FuehreAus(BefehlParameter parameter, CancellationToken abbruch) {
    const Ref ich(this);
    std::optional<Befehlsangebot> angebot;
    Erweiterung besitzer;
    for (const Erweiterung& e : Aktive()) {
        const auto& alle = e.Angebot->Befehle;
        const auto dieses = std::ranges::find(alle, parameter.Befehl, &Befehlsangebot::Befehl);
        // The first extension that has the command wins, and its folder and channel are used from
        // here on.
        if (!angebot && dieses != alle.end())
            angebot = *dieses, besitzer = e;
    }
    if (!angebot)
        co_return Ergebnis{false,
                           Verbinde(u"Keine Erweiterung führt den Befehl „", parameter.Befehl, u"“ aus.")};
    // A command with a view ends here; its program, if it names one, isn't run.
    if (!angebot->Ansicht.empty())
        co_return co_await Oeffne(angebot->Ansicht);
    angebot = co_await Ausgefuellt(*angebot, Grundwerte(besitzer, Ordner()));
    Prozessstart start{.Programm = angebot->Programm,
                       .Argumente = angebot->Argumente,
                       .Ordner = angebot->Arbeitsordner,
                       .Umgebung = {angebot->Umgebung.begin(), angebot->Umgebung.end()}};
    // Added after the filling in, so "${...}" in what the caller passes reaches the program as it
    // is.
    start.Argumente.insert(start.Argumente.end(), parameter.Argumente.begin(), parameter.Argumente.end());
    const auto prozess = Neu<Prozess>(start);
    {
        std::lock_guard halt(sperre_);
        // From now on Beende can find the process and kill it.
        laufende_.push_back(prozess);
    }
    // The registration has to live as long as the process may run, hence the variable. The
    // callback holds a reference of its own.
    const auto anmeldung = abbruch.BeiAbbruch([prozess] { prozess->Toete(); });
    // A program that reads its input gets the end at once, instead of waiting for something that
    // nobody will type.
    prozess->Eingabe().Schliesse();
    const std::u16string& kanal = besitzer.Angaben.Id;
    // Both streams are read at the same time and before the end is awaited; otherwise a program
    // that writes much would block on a full pipe and never end.
    const auto ausgabe = ReicheWeiter(Ref(&prozess->Ausgabe()), kanal),
               fehlerausgabe = ReicheWeiter(Ref(&prozess->Fehlerausgabe()), kanal);
    const int32_t code = co_await prozess->Ende();
    {
        std::lock_guard halt(sperre_);
        std::erase(laufende_, prozess);
    }
    // Both waits share this one delay, so the second doesn't add another.
    const auto frist = Verzoegerung(1'000); // what it has left behind may hold them for ever
    co_await Erste(ausgabe, frist);
    co_await Erste(fehlerausgabe, frist);
    if (code != 0)
        co_return Ergebnis{false, Verbinde(u"„", angebot->Programm, u"“ endete mit Code ", code, u".")};
    co_return Ergebnis{true, {}};
}

void Erweiterungshost::Beende() {
    std::unique_lock halt(sperre_);
    // Works on a copy without the lock, because FuehreAus needs it to take ended processes off the
    // list.
    const auto laufende = laufende_;
    halt.unlock();
    for (const Ref<Prozess>& prozess : laufende)
        prozess->Toete();
}

Aufgabe<Ergebnis> Erweiterungshost::Oeffne(std::u16string ansicht) {
    const OeffnenParameter parameter{ansicht, {}, {}};
    // The answer carries the new instance as its text; none means that the view couldn't be
    // opened.
    const auto instanz = co_await studio_->FrageAsync<TextErgebnis>(u"ansicht/oeffnen", parameter);
    if (!instanz.Text)
        co_return Ergebnis{false, Verbinde(u"Die Ansicht „", ansicht, u"“ lässt sich nicht öffnen.")};
    co_return Ergebnis{true, {}};
}

Aufgabe<> Erweiterungshost::ReicheWeiter(Ref<Strom> ausgabe, std::u16string kanal) const {
    // Reading blocks, so each stream gets a thread. It holds the connection and the stream
    // themselves rather than this object, which may therefore go first.
    return StarteFadenAsync("Befehl", [studio = studio_, ausgabe, kanal] {
        Zeilenleser::LiesAlles(*ausgabe, [&](std::u16string_view zeile) {
            // Waits before each line until the connection can take more. A program that writes
            // faster than the studio reads is slowed down instead of filling the memory.
            studio->WarteAufPlatz();
            studio->Melde(u"ausgabe/schreiben", AusgabeParameter{kanal, Verbinde(zeile, u"\r\n")});
        });
    });
}

// Views ------------------------------------------------------------------------------

Aufgabe<KinderErgebnis> Erweiterungshost::Kinder(KinderParameter parameter) {
    const Ref ich(this);
    KinderErgebnis ergebnis;
    // Runs over copies, so extensions may be loaded or activated during the waiting. Roots are
    // found by the same comparison, as both sides then hold no value.
    for (const Erweiterung& e : Aktive())
        for (const Knotenangebot& k : e.Angebot->Knoten)
            if (k.Ansicht == parameter.Ansicht && k.Unter == parameter.Knoten) {
                BaumKnoten knoten = k.Knoten;
                // Only the arguments are filled in; the other texts of the node go out as the
                // extension wrote them.
                knoten.Argumente = co_await Ausgefuellt(k.Knoten.Argumente, Grundwerte(e, Ordner()));
                ergebnis.Knoten.push_back(std::move(knoten));
            }
    co_return ergebnis;
}

// If several offers name the same view, the last one counts. An unknown view gets empty content
// instead of an error.
InhaltErgebnis Erweiterungshost::Inhalt(const InhaltParameter& parameter) {
    InhaltErgebnis ergebnis;
    for (const Erweiterung& e : Aktive())
        for (const Ansichtsangebot& a : e.Angebot->Ansichten)
            if (a.Ansicht == parameter.Ansicht)
                ergebnis = a.Inhalt;
    if (!ergebnis.Daten.IstDa())
        ergebnis.Daten = Json::Objekt();
    Instanz instanz{parameter.Ansicht, {}};
    SammleFelder(ergebnis.Daten, {}, instanz.Felder);
    std::lock_guard halt(sperre_);
    // Keeps the fields for each open instance, so that two copies of a view don't share what is
    // typed. Asking again for the same instance starts over with the offered data.
    instanzen_[parameter.Instanz] = std::move(instanz);
    return ergebnis;
}

void Erweiterungshost::BeiEingabe(const DatenParameter& parameter) {
    std::lock_guard halt(sperre_);
    // Wraps the value as an object with the path as its name: "a.b" with "x" overwrites the field
    // "a.b", and objects are spread out below it.
    if (const auto instanz = instanzen_.find(parameter.Instanz); instanz != instanzen_.end())
        SammleFelder(Json::Objekt{{parameter.Pfad, parameter.Wert}}, {}, instanz->second.Felder);
}

void Erweiterungshost::BeiEreignis(const EreignisParameter& parameter) {
    std::unique_lock halt(sperre_);
    const auto gefundene = instanzen_.find(parameter.Instanz);
    if (gefundene == instanzen_.end())
        return;
    // Copied so that the lock can go: Aktive and Ordner below take it themselves.
    const Instanz instanz = gefundene->second;
    halt.unlock();
    bool gibtEs = false;
    for (const Erweiterung& e : Aktive())
        for (const Ansichtsangebot& a : e.Angebot->Ansichten)
            for (const Handlerangebot& h : a.Handler)
                if (a.Ansicht == instanz.Ansicht && h.Name == parameter.Handler) {
                    Fuellwerte werte = instanz.Felder;
                    // Merging keeps what is already there, so a field of the view called "name"
                    // wins over the name of the folder.
                    werte.merge(Grundwerte(e, Ordner()));
                    // Isn't awaited; if several handlers match, their commands are all sent
                    // without waiting for each other.
                    [[maybe_unused]] const auto lauf = Rufe(h.Befehl, std::move(werte));
                    gibtEs = true;
                }
    if (!gibtEs)
        Notiere(Verbinde(instanz.Ansicht, u": Den Handler „", parameter.Handler, u"“ gibt es nicht."));
}

/// Of a command that fails, the studio tells itself.
Aufgabe<> Erweiterungshost::Rufe(BefehlParameter befehl, Fuellwerte werte) {
    const Ref ich(this);
    const BefehlParameter gefuellter = co_await Ausgefuellt(std::move(befehl), std::move(werte));
    const auto ergebnis = co_await studio_->FrageAsync<Ergebnis>(u"ide/befehl", gefuellter);
    if (!ergebnis.Ok)
        Notiere(ergebnis.Fehler.value_or(u""));
}

// Lists ------------------------------------------------------------------------------

std::vector<Erweiterungshost::Erweiterung> Erweiterungshost::Aktive(const Wahltext& id) const {
    // Gives copies of the extensions with a stored offer, so callers can go through them, and wait
    // meanwhile, without the lock. With an id it is at most those of that id.
    std::vector<Erweiterung> aktive;
    std::lock_guard halt(sperre_);
    std::ranges::copy_if(erweiterungen_, std::back_inserter(aktive),
                         [&](const Erweiterung& e) { return e.Angebot && (!id || *id == e.Angaben.Id); });
    return aktive;
}

std::u16string Erweiterungshost::Ordner() const {
    std::lock_guard halt(sperre_);
    return bereich_.Ordner.value_or(u"");
}

Fuellwerte Erweiterungshost::Grundwerte(const Erweiterung& erweiterung, const std::u16string& ordner) {
    return {{u"ordner", ordner},
            {u"erweiterung", erweiterung.Angaben.Ordner},
            {u"studio", Pfad::Voll(Pfad::Verbinde(Programmordner(), u".."))},
            {u"name", Pfad::Name(Pfad::OhneEndtrenner(ordner))},
            {u"unterpfad", Pfad::Name(Pfad::OhneEndtrenner(ordner))}};
}

void Erweiterungshost::Notiere(std::u16string_view text) const {
    studio_->Melde(u"ausgabe/schreiben", AusgabeParameter{u"Erweiterungen", Verbinde(text, u"\r\n")});
}

// Turns the offer into JSON, collects the names in its texts, asks the studio for those that have
// no value yet, and turns the filled JSON back into the same type. This way it works for any type
// that converts both ways.
template <typename T>
Aufgabe<T> Erweiterungshost::Ausgefuellt(T angebot, Fuellwerte werte) {
    const Ref ich(this);
    const Json json = NachJson(angebot);
    for (const std::u16string& name : Namen(json)) {
        // Given values go before settings with the same key, and cost no question.
        if (werte.contains(name))
            continue;
        const EinstellungParameter parameter{name};
        const auto wert = co_await studio_->FrageAsync<TextErgebnis>(u"einstellung/lesen", parameter);
        // A setting without a value isn't entered, so it remains unknown to Fuelle rather than
        // becoming empty text.
        if (wert.Text)
            werte.emplace(name, *wert.Text);
    }
    co_return VonJson<T>(Fuelle(json, werte));
}

Aufgabe<AufgabenErgebnis> Erweiterungshost::Aufgaben(ListeParameter parameter) {
    const Ref ich(this);
    AufgabenErgebnis ergebnis;
    const std::u16string ordner = Ordner();
    for (const Erweiterung& e : Aktive(parameter.Erweiterung))
        for (const Aufgabenangebot& a : e.Angebot->Aufgaben)
            for (const Fuellwerte& werte : Faelle(a.Wo, ordner, Grundwerte(e, ordner))) {
                const StudioAufgabe aufgabe = co_await Ausgefuellt(a.Aufgabe, werte);
                ergebnis.Aufgaben.push_back({e.Angaben.Id, aufgabe});
            }
    co_return ergebnis;
}

Aufgabe<StartprofilErgebnis> Erweiterungshost::Startprofile(ListeParameter parameter) {
    const Ref ich(this);
    StartprofilErgebnis ergebnis;
    const std::u16string ordner = Ordner();
    for (const Erweiterung& e : Aktive(parameter.Erweiterung)) {
        std::vector<StartprofilEintrag> vermutete; // what may be no program stands behind what surely runs
        for (const Profilangebot& p : e.Angebot->Startprofile)
            for (const Fuellwerte& werte : Faelle(p.Wo, ordner, Grundwerte(e, ordner))) {
                Startprofil profil = co_await Ausgefuellt(p.Profil, werte);
                // Starts again from the offer's own text, as Ausgefuellt has already put the
                // settings into `profil`. What isn't known here is left to DebugAdapter.
                if (profil.Debuggen) // is filled in again at its start, and gets the settings then
                    profil.Debuggen = Fuelle(*p.Profil.Debuggen, werte);
                (werte.contains(u"vermutet") ? vermutete : ergebnis.Profile)
                    .push_back({e.Angaben.Id, std::move(profil)});
            }
        // Moved behind per extension: guesses of the first still stand before the sure profiles of
        // the second.
        std::ranges::move(vermutete, std::back_inserter(ergebnis.Profile));
    }
    co_return ergebnis;
}

// Debuggers ----------------------------------------------------------------------------

Aufgabe<DebugAdapterErgebnis> Erweiterungshost::DebugAdapter(DebugAdapterParameter parameter) {
    // An answer without a start but with the reason for it.
    const auto ohne = [](std::u16string_view grund) {
        return DebugAdapterErgebnis{{}, std::u16string(grund)};
    };
    // If several offers have this type, the last one is taken, together with the values of its
    // extension.
    std::optional<Debuggerangebot> angebot;
    Fuellwerte werte;
    const std::u16string ordner = Ordner();
    for (const Erweiterung& e : Aktive(parameter.Erweiterung))
        for (const Debuggerangebot& d : e.Angebot->Debugger)
            if (d.Typ == parameter.Typ)
                angebot = d, werte = Grundwerte(e, ordner);
    if (!angebot)
        co_return DebugAdapterErgebnis();
    if (!HatEines(angebot->Braucht))
        co_return ohne(angebot->Hinweis);

    DebugKonfiguration konfiguration = parameter.Konfiguration;
    // Programs are searched only if the configuration asks for one, so attaching to a process also
    // works in a folder without any.
    if (Nennt(konfiguration.Argumente, u"programm")) {
        const auto programme = Programmsuche::InOrdner(ordner);
        if (programme.empty())
            co_return ohne(u"Im Ordner ist kein Programm. Ist es schon erstellt?");
        // Takes the first in the order in which Programmsuche lists them.
        werte[u"programm"] = programme[0];
    }
    if (Nennt(konfiguration.Argumente, u"prozess")) {
        const Json prozess = co_await FragePid(ordner);
        // The three failures are kept apart: null is the user's own cancelling, undefined a
        // process that wasn't found, and a foreign one is refused before any debugger is started.
        if (prozess.IstNull())
            co_return ohne(DebugAdapterErgebnis::Abgebrochen);
        if (!prozess.IstDa())
            co_return ohne(u"Diesen Prozess gibt es nicht.");
        if (Programmsuche::IstFremd(prozess.AlsGanzzahl<int32_t>().value_or(0)))
            co_return ohne(u"Der Zugriff auf diesen Prozess wurde verweigert.");
        werte[u"prozess"] = prozess;
    }
    konfiguration.Argumente = co_await Ausgefuellt(konfiguration.Argumente, werte);
    const std::u16string programm(konfiguration.Argumente[u"program"].AlsText().value_or(u""));
    // If it can't be told whether there is debug information, it counts as present, and no warning
    // appears. The same goes for configurations without a program.
    const bool ohneDebug = !programm.empty() && !Programmsuche::HatDebugInformation(programm).value_or(true);
    if (ohneDebug)
        MeldeOhneDebugInformation(programm);
    DebugAdapterStart start = co_await Ausgefuellt(angebot->Start, werte);
    if (ohneDebug)
        start.OhneHalt =
            Verbinde(u"„", Pfad::Name(programm), u"“ ist ohne Debug-Information übersetzt (ohne „-g“).");
    // Makes sure that the arguments exist, if only as an empty list.
    if (!start.Argumente)
        start.Argumente.emplace();
    start.Konfiguration = std::move(konfiguration);
    co_return DebugAdapterErgebnis{std::move(start), {}};
}

/// Undefined if there is no such process, null if the user wants none.
Aufgabe<Json> Erweiterungshost::FragePid(std::u16string ordner) {
    FrageParameter frage{u"An welchen Prozess? (Nummer oder Name)", {}};
    for (const std::u16string& programm : Programmsuche::InOrdner(ordner)) {
        const std::u16string name(Pfad::Name(programm));
        // Suggests the first of the folder's programs that is running and belongs to the user.
        // Once one is found, the others are no longer looked up.
        const auto prozess = frage.Vorgabe.empty() ? Programmsuche::Prozess(name) : std::nullopt;
        if (prozess && !Programmsuche::IstFremd(*prozess))
            frage.Vorgabe = name;
    }
    const auto antwort = co_await studio_->FrageAsync<TextErgebnis>(u"eingabe/frage", frage);
    if (!antwort.Text)
        co_return nullptr;
    // Takes a number as well as a name. No match becomes an undefined value, which DebugAdapter
    // tells apart from the null above.
    const auto prozess = Programmsuche::Prozess(*antwort.Text);
    co_return prozess;
}

/// Once for each program.
void Erweiterungshost::MeldeOhneDebugInformation(std::u16string_view programm) {
    {
        std::lock_guard halt(sperre_);
        // Inserting and asking are one step under the lock, so two sessions that start together
        // warn just once. The key is the whole path: Debug/app and Release/app each get their own
        // warning.
        if (!ohneDebugInformation_.emplace(programm).second)
            return;
    }
    const MeldungParameter meldung{
        MeldungsArt::Warnung,
        Verbinde(u"„", Pfad::Name(programm),
                 u"“ ist ohne Debug-Information übersetzt. Haltepunkte und Variablen gibt es darin nicht.\n\n"
                 u"Der Übersetzer fügt sie mit „-g“ ein, oft durch „make clean“ und „make CFLAGS=-g "
                 u"CXXFLAGS=-g“."),
        {}};
    // Not awaited, so the debugger starts while the message is still open.
    [[maybe_unused]] const auto gelesen = studio_->FrageAsync<TextErgebnis>(u"meldung/zeigen", meldung);
}

} // namespace Tervan::Studio
