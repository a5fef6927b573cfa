/*
 * Finds extensions in folders, registers what their manifests contribute, and activates them in
 * the host when an event asks for it. Suche yields manifests and errors, Lade sorts out duplicates
 * and switched-off ones, and StarteAsync then hands the accepted manifests to the host and raises
 * the first events. Commands, opened files and views all lead to AktiviereAsync, which does
 * nothing for an extension that is already active. What goes wrong with one extension is mostly
 * reported as a message, and the others carry on.
 */
#include "app/kern/ErweiterungsVerwaltung.h"

#include "app/kern/Arbeitsbereich.h"
#include "app/protokoll/Ausfuellen.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::Studio {

// Counts for each searched folder, not for all of them together.
constexpr size_t MaxErweiterungen = 1000;

ErweiterungsVerwaltung::ErweiterungsVerwaltung(Ref<BefehlsRegister> befehle, Ref<BeitragsRegister> beitraege,
                                               Ref<HostAnschluss> host, Ref<Einstellungen> einstellungen)
    : befehle_(std::move(befehle)), beitraege_(std::move(beitraege)), host_(std::move(host)),
      einstellungen_(std::move(einstellungen)) {}

void ErweiterungsVerwaltung::Aufbau() {
    Objekt::Aufbau();
    // A reader that is already set is kept. The new one holds the host by bare pointer because it
    // is stored in the host itself; a Ref would keep the host alive through its own member.
    if (!host_->EinstellungLesen) // what the folder says may name programs
        host_->EinstellungLesen = [e = einstellungen_,
                                   host = host_.get()](const std::u16string& schluessel) -> Wahltext {
            const Json wert = e->Roh(schluessel, host->IstVertraut());
            return wert.IstDa() ? Wahltext(AlsTeil(wert)) : std::nullopt;
        };
    // Passes the default of each contributed setting on to the settings, so that a value exists
    // before anybody writes one.
    beitraege_->NeueEinstellung += [e = einstellungen_](const EinstellungsBeitrag& beitrag) {
        e->SetzeVorgabe(beitrag.Schluessel, beitrag.Vorgabe);
    };
}

// Loading ----------------------------------------------------------------------------

/// Side by side: there may be many, on a slow disk.
static void SucheIn(const std::u16string& ordner, std::vector<ManifestErgebnis>& gefundene) {
    auto eintraege = LiesOrdner(ordner);
    std::erase_if(eintraege, [](const Ordnereintrag& e) { return !e.istOrdner; });
    // Taken before the list is cut. With 1003 folders the first 1000 are considered, and the
    // message at the end tells of the rest.
    const bool zuViele = eintraege.size() > MaxErweiterungen;
    eintraege.resize(std::min(eintraege.size(), MaxErweiterungen));
    std::vector<Aufgabe<ManifestErgebnis>> lesungen;
    // Names with a dot include the .neu- and .alt- folders that an installation uses or may leave
    // behind.
    for (const Ordnereintrag& eintrag : eintraege)
        if (!Pfad::Name(eintrag.pfad).starts_with(u'.'))
            lesungen.push_back(ImHintergrundAsync([pfad = eintrag.pfad] {
                // A folder without a manifest file gives a result with neither manifest nor error,
                // which Lade passes over silently; a broken manifest does give errors.
                const bool istEine =
                    ArtVon(Pfad::Verbinde(pfad, ManifestLeser::Dateiname)) == Dateiart::Datei;
                return istEine ? ManifestLeser::LiesOrdner(pfad) : ManifestErgebnis();
            }));
    // Collected in the order of the entries, not in that of completion, so which of two duplicates
    // comes first doesn't depend on the disk.
    for (const auto& lesung : lesungen)
        gefundene.push_back(lesung.Ergebnis());
    if (zuViele)
        gefundene.push_back({.Fehler = {Verbinde(ordner, u": mehr als ", MaxErweiterungen,
                                                 u" Erweiterungen, der Rest ist übergangen.")}});
}

std::vector<ManifestErgebnis> ErweiterungsVerwaltung::Suche(const std::vector<std::u16string>& ordner) {
    std::vector<ManifestErgebnis> gefundene;
    for (const std::u16string& o : ordner) {
        // Caught for each folder, so one that can't be read costs a message and not the results of
        // the others. A missing one is skipped without a word.
        try {
            if (ArtVon(o) == Dateiart::Ordner)
                SucheIn(o, gefundene);
        } catch (const Ausnahme& e) {
            gefundene.push_back({.Fehler = {Verbinde(o, u": ", e.Nachricht())}});
        }
    }
    return gefundene;
}

std::vector<std::u16string> ErweiterungsVerwaltung::Lade(std::vector<ManifestErgebnis> gefundene,
                                                         const ErweiterungsSchalter* schalter) {
    Meldungen meldungen;
    for (auto& [manifest, fehler] : gefundene) {
        meldungen.insert(meldungen.end(), fehler.begin(), fehler.end());
        if (!manifest)
            continue;
        // Without a schalter everything is on.
        const bool an = !schalter || !schalter->IstAus(manifest->Id);
        if (an)
            Fuege(*manifest, meldungen);
        // Switched-off extensions are recorded as well, though they contribute nothing. Of several
        // with the same id the first is kept. The manifest is moved from here, so Fuege has to
        // come before.
        if (std::ranges::none_of(gefundene_, [&](auto& g) { return g.Manifest.Id == manifest->Id; }))
            gefundene_.push_back({std::move(*manifest), an});
    }
    for (const std::u16string& meldung : meldungen)
        Meldung(meldung);
    return meldungen;
}

void ErweiterungsVerwaltung::Fuege(const Manifest& manifest, Meldungen& meldungen) {
    const std::u16string& id = manifest.Id;
    // The first one wins, so the order of the folders given to Suche decides. Nothing of the
    // second is registered.
    if (std::ranges::find(manifeste_, id, &Manifest::Id) != manifeste_.end()) {
        meldungen.push_back(Verbinde(u"Die Erweiterung „", id, u"“ ist doppelt vorhanden; ", manifest.Ordner,
                                     u" wird übergangen."));
        return;
    }
    manifeste_.push_back(manifest);
    for (const Meldungen& neue : {beitraege_->Fuege(manifest), sprachen_->Trage(manifest)})
        meldungen.insert(meldungen.end(), neue.begin(), neue.end());
    for (const DebuggerBeitrag& d : manifest.Beitraege.Debugger)
        if (auto [art, neu] = debugger_.emplace(d.Typ, Debuggerart{id, d}); !neu)
            meldungen.push_back(Verbinde(u"Den Debugger „", d.Typ, u"“ meldet schon „",
                                         art->second.Erweiterung, u"“ an; der von „", id,
                                         u"“ wird übergangen."));
    // The handler holds this object weakly, because it is kept in the register that this object
    // itself holds; a strong reference would close a circle and neither would be freed. During a
    // call, ich keeps it alive.
    for (const BefehlsBeitrag& b : manifest.Beitraege.Befehle)
        befehle_->Registriere(
            {b.Id, b.Titel, b.Kategorie, b.Symbol,
             [schwach = Schwach<ErweiterungsVerwaltung>(this), id, befehl = b.Id](auto argumente) {
                 auto ich = schwach.Hole();
                 if (!ich)
                     throw ObjectDisposedException(u"ErweiterungsVerwaltung");
                 return ich->FuehreAus(id, befehl, std::move(argumente));
             }});
}

// Events -------------------------------------------------------------------------------

Aufgabe<> ErweiterungsVerwaltung::FuehreAus(std::u16string erweiterung, std::u16string befehl,
                                            std::vector<std::u16string> argumente) {
    // Keeps the object alive while the coroutine is suspended; the other coroutines here do the
    // same.
    const Ref ich(this);
    // AktiviereAsync has already reported the reason, so the command ends quietly.
    if (!co_await AktiviereAsync(erweiterung))
        co_return;
    const CancellationTokenSource abbruch;
    // Registered before the command starts, so that BrecheBefehleAb reaches it from the beginning.
    laufende_.push_back(abbruch);
    BefehlGewechselt(erweiterung, befehl, u"läuft…");
    const auto lauf = host_->FuehreAusAsync(befehl, std::move(argumente), abbruch.Token());
    // Waits for the end but leaves a failure inside lauf. That way the entry in laufende_ is
    // removed and the new state reported in every case, before the last co_await passes the
    // failure on to the caller.
    co_await Erste(lauf);
    std::erase(laufende_, abbruch);
    // Asked before the failure: a command that was cancelled counts as cancelled, however it
    // ended, and the caller gets no exception.
    if (abbruch.Token().IstAbgebrochen()) {
        BefehlGewechselt(erweiterung, befehl, u"ist abgebrochen");
        co_return;
    }
    BefehlGewechselt(erweiterung, befehl,
                     lauf.Fehler() ? Verbinde(u"ist fehlgeschlagen: ", Beschreibe(lauf.Fehler()).Nachricht)
                                   : u"ist fertig");
    co_await lauf;
}

void ErweiterungsVerwaltung::BrecheBefehleAb() const {
    // Goes through a copy, since a cancelled command removes its entry from laufende_ and could do
    // so during the loop.
    for (const auto& abbruch : std::vector(laufende_))
        abbruch.BrichAb();
}

Aufgabe<> ErweiterungsVerwaltung::StarteAsync(std::u16string arbeitsordner) {
    const Ref ich(this);
    // The host must be running and know the manifests before an event can activate anything.
    co_await host_->StarteAsync(manifeste_, arbeitsordner);
    co_await LoeseAusAsync(u"beimStart");
    co_await ArbeitsordnerGeoeffnetAsync(arbeitsordner);
}

Aufgabe<> ErweiterungsVerwaltung::ArbeitsordnerGeoeffnetAsync(std::u16string ordner) {
    const Ref ich(this);
    std::vector<std::u16string> ereignisse;
    for (const Manifest& m : manifeste_)
        std::ranges::copy_if(m.Aktivierung, std::back_inserter(ereignisse),
                             [](auto& e) { return e.starts_with(AufgabenGrenzen::Arbeitsbereich); });
    // Without a folder, or when no extension waits for such an event, the search through the
    // folder is spared.
    if (ordner.empty() || ereignisse.empty())
        co_return;
    // Captures copies, because it runs in the background.
    const auto suche = [=] { return FindeArbeitsbereichsereignisse(ordner, ereignisse); };
    for (const std::u16string& ereignis : co_await ImHintergrundAsync(suche)) // big folders take their time
        co_await LoeseAusAsync(ereignis);
}

Aufgabe<const SprachBeitrag*> ErweiterungsVerwaltung::DateiGeoeffnetAsync(std::u16string pfad) {
    const Ref ich(this);
    const SprachBeitrag* sprache = sprachen_->NachPfad(pfad);
    // insert succeeds only for the first file of a language, so its event is raised once. The id
    // is entered before the wait, so a second file opened meanwhile doesn't raise it again.
    if (sprache && gemeldeteSprachen_.insert(sprache->Id).second)
        co_await LoeseAusAsync(u"sprache:" + sprache->Id);
    co_return sprache;
}

Aufgabe<> ErweiterungsVerwaltung::LoeseAusAsync(std::u16string ereignis) {
    const Ref ich(this);
    // All activations are started first and awaited afterwards. "*" in a manifest matches whatever
    // event is raised.
    std::vector<Aufgabe<bool>> aktivierungen; // one that takes its time doesn't hold up the next
    for (const Manifest& m : manifeste_)
        if (std::ranges::any_of(m.Aktivierung, [&](auto& a) { return a == ereignis || a == u"*"; }))
            aktivierungen.push_back(AktiviereAsync(m.Id));
    for (const auto& aktivierung : aktivierungen)
        co_await aktivierung;
}

Aufgabe<bool> ErweiterungsVerwaltung::AktiviereAsync(std::u16string erweiterung) {
    const Ref ich(this);
    if (host_->IstAktiv(erweiterung))
        co_return true;
    Ergebnis ergebnis;
    // An error reported over JSON-RPC is turned into a result and ends in the message below; other
    // exceptions go on to the caller.
    try {
        ergebnis = co_await host_->AktiviereAsync(erweiterung);
    } catch (const Global::JsonRpcFehler& e) {
        ergebnis.Fehler = e.Nachricht();
    }
    if (!ergebnis.Ok)
        Meldung(Verbinde(u"Die Erweiterung „", erweiterung, u"“ liess sich nicht aktivieren: ",
                         ergebnis.Fehler.value_or(u"")));
    co_return ergebnis.Ok;
}

Aufgabe<std::optional<InhaltErgebnis>> ErweiterungsVerwaltung::InhaltAsync(std::u16string ansicht,
                                                                           std::u16string instanz,
                                                                           Wahltext argument,
                                                                           CancellationToken abbruch) {
    const Ref ich(this);
    auto& ansichten = beitraege_->Ansichten();
    auto gefunden = std::ranges::find_if(
        ansichten, [&](auto& a) { return a.Beitrag.Id == ansicht && a.Beitrag.Art == u"larix"; });
    if (gefunden == ansichten.end())
        co_return std::nullopt;
    // Copied before the first wait, because the list of views may change meanwhile and gefunden
    // would no longer be valid.
    std::u16string erweiterung = gefunden->Erweiterung;
    (void)LoeseAusAsync(u"ansicht:" + ansicht); // who else wants to know of it isn't waited for
    // The extension that owns the view is activated directly, whether or not its manifest lists
    // the event. If that fails there is no content, just as for an unknown view.
    if (!co_await AktiviereAsync(erweiterung))
        co_return std::nullopt;
    co_return co_await host_->InhaltAsync(ansicht, instanz, argument, abbruch);
}

} // namespace Tervan::Studio
