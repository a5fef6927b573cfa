/*
 * Sends breakpoints to a debug adapter file by file with setBreakpoints and carries its verdicts
 * back to the store. A send translates the store's lines into those of the text that the program
 * was made from, compares them with what was last noted as sent, and asks the adapter if they
 * differ. The answer is taken over unless the breakpoints have changed while it was under way;
 * later events find their breakpoint by the adapter's id. What was sent, the ids and the file
 * names are shared under one mutex, while a separate lock keeps the sends in sequence.
 */
#include "app/debuggen/Haltepunktabgleich.h"

#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "global/dap/Dap.h"

namespace Tervan::Studio {

using namespace Global::Dap;

namespace {

std::optional<int32_t> Zeile(const DapHaltepunkt& punkt) {
    // The adapter's lines count from 1, the store's from 0: 12 becomes 11, and a missing line, 0
    // or less gives nothing.
    return punkt.Zeile.value_or(0) > 0 ? std::optional(*punkt.Zeile - 1) : std::nullopt;
}

/// As the store keeps them: by line, one for each.
void Ordne(std::vector<Haltepunkt>& punkte) {
    // Stable, so that of several on one line the first in the list is the one that stays.
    std::ranges::stable_sort(punkte, {}, &Haltepunkt::Zeile);
    const auto rest = std::ranges::unique(punkte, {}, &Haltepunkt::Zeile);
    punkte.erase(rest.begin(), rest.end());
}

} // namespace

// Sending ------------------------------------------------------------------------------------

Aufgabe<> Haltepunktabgleich::Sende(Selbst ich, std::u16string datei, bool kannProtokoll) {
    // Held until the last file is through, so that two sends can't mix their requests or overtake
    // each other.
    const auto halt = co_await ich->sperreZumSenden_.Nimm();
    std::vector<std::u16string> dateien{datei};
    if (datei.empty())
        dateien = ich->Dateien();
    for (const std::u16string& eine : dateien)
        if (!co_await SendeDatei(ich, eine, kannProtokoll))
            co_return;
}

/// Those of the store, and those that the adapter has still.
std::vector<std::u16string> Haltepunktabgleich::Dateien() const {
    std::vector<std::u16string> dateien = punkte_->Dateien();
    std::lock_guard halt(sperre_);
    // A file whose last breakpoint was taken away is found here alone; without it the adapter
    // would keep the old ones.
    for (const auto& [datei, punkte] : gesendete_)
        if (std::ranges::find(dateien, datei) == dateien.end())
            dateien.push_back(datei);
    return dateien;
}

/// Those that are on, and the user's own. Lines that the program doesn't have yet can't stop it.
std::vector<Haltepunkt> Haltepunktabgleich::Laufende(const std::u16string& datei) {
    const Zeilenverlauf verlauf = verlaeufe_->Von(datei);
    std::vector<Haltepunkt> laufende;
    for (Haltepunkt& p : punkte_->InDatei(datei)) {
        if (!p.Aktiv)
            continue;
        if (punkte_->IstFremd(p)) {
            punkte_->Bestaetige(datei, p.Zeile, false, {},
                                std::u16string(FremdeAusdruecke::HaltepunktHinweis));
            continue;
        }
        if (const auto damals = verlauf.Damals(p.Zeile)) {
            p.Zeile = *damals;
            laufende.push_back(std::move(p));
        } else {
            punkte_->Bestaetige(datei, p.Zeile, false, {},
                                u"Diese Zeile hat das laufende Programm noch nicht.");
        }
    }
    // Lines that have changed places since come out of order above; sorted, the list can be
    // compared with what gesendete_ holds.
    Ordne(laufende);
    return laufende;
}

/// Notes what is to be sent; false if the adapter has it.
bool Haltepunktabgleich::IstNeu(const std::u16string& datei, const std::vector<Haltepunkt>& punkte) {
    std::lock_guard halt(sperre_);
    const auto bisherige = gesendete_.find(datei);
    // A file without an entry needs no request while it has no breakpoints. With one, an empty
    // list is a change too, as it takes the old ones away.
    if (bisherige == gesendete_.end() ? punkte.empty() : bisherige->second == punkte)
        return false;
    gesendete_[datei] = punkte;
    // The new request replaces the file's breakpoints as a whole, so the former ids go;
    // BeiAenderung then ignores events that still name them.
    std::erase_if(orte_, [&](const auto& ort) { return ort.second.Datei == datei; });
    return true;
}

/// False when the adapter is gone.
Aufgabe<bool> Haltepunktabgleich::SendeDatei(Selbst ich, std::u16string datei, bool kannProtokoll) {
    if (!ich->gilt_(datei))
        co_return true;
    std::vector<Haltepunkt> punkte = ich->Laufende(datei);
    if (!ich->IstNeu(datei, punkte))
        co_return true;
    const std::u16string pfad = ich->NimmNamen(datei, punkte);
    std::vector<Haltepunkt> zurueckgehaltene;
    if (!kannProtokoll) { // the program would stop there
        // Stable, so both parts stay ordered by line. IstNeu has already noted the held-back ones,
        // and Uebernimm reports them as unconfirmed.
        const auto rest = std::ranges::stable_partition(punkte, [](const auto& p) { return !p.Protokoll; });
        zurueckgehaltene.assign(rest.begin(), rest.end());
        punkte.erase(rest.begin(), rest.end());
    }
    Antwort antwort = co_await Setze(ich, pfad, punkte);
    // True for an empty list, so taking breakpoints away doesn't lead to a second try.
    const bool bestaetigt = std::ranges::all_of(antwort.Punkte, &DapHaltepunkt::Bestaetigt);
    if (!antwort.Getrennt && !bestaetigt && pfad != datei) { // it may know the file by its real name
        const std::vector<Haltepunkt> keine;
        // Cleared under the first name before the other is tried, or the adapter could hold the
        // breakpoints under both. Later sends use the new name at once.
        co_await Setze(ich, pfad, keine);
        {
            std::lock_guard halt(ich->sperre_);
            ich->namen_[datei].DesAdapters = datei;
        }
        antwort = co_await Setze(ich, datei, punkte);
    }
    if (antwort.Getrennt)
        co_return false;
    ich->Uebernimm(datei, std::move(punkte), antwort, zurueckgehaltene);
    co_return true;
}

Aufgabe<Haltepunktabgleich::Antwort> Haltepunktabgleich::Setze(Selbst ich, std::u16string pfad,
                                                               std::vector<Haltepunkt> punkte) {
    SetBreakpointsArguments argumente{Source{std::u16string(Pfad::Name(pfad)), pfad}, {{}}};
    for (const Haltepunkt& p : punkte)
        argumente.Breakpoints->push_back({p.Zeile + 1, p.Bedingung, p.Trefferzahl, p.Protokoll});
    Antwort antwort;
    std::u16string fehler = u"Der Adapter hat ihn nicht bestätigt.";
    try {
        antwort.Punkte =
            DapLeser::Haltepunkte(co_await ich->adapter_->FrageAsync(u"setBreakpoints", NachJson(argumente)));
    } catch (const DapFehler& e) {
        antwort.Getrennt = e.IstGetrennt();
        fehler = e.Nachricht();
    }
    // Uebernimm reads the answers by the index of what was sent, so there must be exactly as many.
    // Missing ones carry the error text, after an exception all of them; surplus ones are dropped.
    antwort.Punkte.resize(punkte.size(), {.Meldung = fehler});
    co_return antwort;
}

// What the adapter says ------------------------------------------------------------------------

/// What is said of breakpoints that have changed meanwhile is worth nothing; they are on their way already.
void Haltepunktabgleich::Uebernimm(const std::u16string& datei, std::vector<Haltepunkt> punkte,
                                   const Antwort& antwort, const std::vector<Haltepunkt>& zurueckgehaltene) {
    for (const Haltepunkt& p : zurueckgehaltene)
        Bestaetige(datei, p.Zeile, false, {}, u"Dieser Debugger kann nichts protokollieren.");
    const auto jetzige = Laufende(datei);
    const auto stehtNoch = [&](const Haltepunkt& p) {
        return std::ranges::find(jetzige, p) != jetzige.end();
    };
    // Compared whole, so a changed condition makes the answer stale just as a moved line does.
    if (!std::ranges::all_of(punkte, stehtNoch))
        return;
    std::vector<int32_t> zeilen;
    for (size_t i = 0; i < punkte.size(); i++) {
        // The store still has the breakpoint on this line when it is told below, so the line is
        // kept before it moves.
        zeilen.push_back(punkte[i].Zeile);
        const int32_t neue = NeueZeile({datei, punkte[i].Zeile}, antwort.Punkte[i]);
        // The list already holds the moves of earlier rounds. If the adapter puts both 4 and 5 on
        // 7, the first goes to 7 and the second stays on 5.
        if (std::ranges::find(punkte, neue, &Haltepunkt::Zeile) == punkte.end())
            punkte[i].Zeile = neue;
    }
    {
        std::lock_guard halt(sperre_);
        for (size_t i = 0; i < punkte.size(); i++)
            if (antwort.Punkte[i].Id)
                orte_[*antwort.Punkte[i].Id] = {datei, punkte[i].Zeile};
        // Where the adapter put them, they need not be sent again.
        auto& gesendete = gesendete_[datei] = punkte;
        // Laufende returns these too, so without them the next comparison would find a difference
        // and send again.
        gesendete.insert(gesendete.end(), zurueckgehaltene.begin(), zurueckgehaltene.end());
        Ordne(gesendete);
    }
    // After gesendete_ is up to date, because the store raises its event in here and a listener
    // may start the next send.
    for (size_t i = 0; i < punkte.size(); i++) {
        const DapHaltepunkt& urteil = antwort.Punkte[i];
        Bestaetige(datei, zeilen[i], urteil.Bestaetigt, Zeile(urteil), urteil.Meldung.value_or(u""));
    }
}

void Haltepunktabgleich::BeiAenderung(const Json& haltepunkt) {
    const auto urteil = DapLeser::Haltepunkt(haltepunkt);
    if (!urteil || !urteil->Id)
        return;
    Ort vorher;
    {
        std::lock_guard halt(sperre_);
        const auto ort = orte_.find(*urteil->Id);
        if (ort == orte_.end())
            return;
        // Copied, so that the lock is free while NeueZeile asks the store.
        vorher = ort->second;
    }
    if (const int32_t zeile = NeueZeile(vorher, *urteil); zeile != vorher.Zeile) {
        std::lock_guard halt(sperre_);
        orte_[*urteil->Id].Zeile = zeile;
        auto& gesendete = gesendete_[vorher.Datei];
        for (Haltepunkt& p : gesendete)
            if (p.Zeile == vorher.Zeile)
                p.Zeile = zeile;
        Ordne(gesendete);
    }
    // Still the old line, since the store moves its breakpoint in this call.
    Bestaetige(vorher.Datei, vorher.Zeile, urteil->Bestaetigt, Zeile(*urteil), urteil->Meldung.value_or(u""));
}

/// Where the store will have it then.
int32_t Haltepunktabgleich::NeueZeile(const Ort& ort, const DapHaltepunkt& urteil) const {
    const auto zeile = Zeile(urteil);
    const bool zieht = zeile && verlaeufe_->Von(ort.Datei).IstLeer() && !punkte_->Stand(ort.Datei, *zeile);
    return zieht ? *zeile : ort.Zeile;
}

/// The adapter speaks of the text that runs. Once the user has changed it, his lines are his own.
void Haltepunktabgleich::Bestaetige(const std::u16string& datei, int32_t zeile, bool bestaetigt,
                                    std::optional<int32_t> neue, std::u16string meldung) {
    const Zeilenverlauf verlauf = verlaeufe_->Von(datei);
    if (!bestaetigt && meldung.empty())
        meldung = ohneHalt_;
    // A line that is gone from today's text has no breakpoint to report on, so the verdict is
    // dropped.
    if (const auto jetzt = verlauf.Jetzt(zeile))
        punkte_->Bestaetige(datei, *jetzt, bestaetigt, verlauf.IstLeer() ? neue : std::nullopt,
                            std::move(meldung));
}

// Lines --------------------------------------------------------------------------------------------

void Zeilenverlaeufe::Folge(const std::u16string& datei, const Zeilenschritt& schritt) {
    std::lock_guard halt(sperre_);
    verlaeufe_[datei].Nimm(schritt);
}

Zeilenverlauf Zeilenverlaeufe::Von(const std::u16string& datei) const {
    std::lock_guard halt(sperre_);
    const auto verlauf = verlaeufe_.find(datei);
    // A copy, so that callers can ask it several times without the lock; a file that hasn't moved
    // gets an empty one.
    return verlauf == verlaeufe_.end() ? Zeilenverlauf() : verlauf->second;
}

int32_t Haltepunktabgleich::ZeileDesBenutzers(std::u16string_view pfad, int32_t zeile) const {
    // A line that the user has deleted since comes back with its old number.
    return verlaeufe_->Von(Haltepunkte::Normalisiere(pfad)).Jetzt(zeile).value_or(zeile);
}

// Names --------------------------------------------------------------------------------------------

/// Debug information holds the name by which the compiler was called, which is often the one that the user
/// has for the file.
std::u16string Haltepunktabgleich::NimmNamen(const std::u16string& datei,
                                             const std::vector<Haltepunkt>& punkte) {
    const std::u16string genannter = punkte.empty() ? datei : punkte[0].Datei;
    std::lock_guard halt(sperre_);
    // The first name stays, whatever later breakpoints call the file, so that changes and removals
    // reach the adapter under the name it was given.
    return namen_.try_emplace(datei, Name{genannter, genannter}).first->second.DesAdapters;
}

std::u16string Haltepunktabgleich::PfadDesBenutzers(const std::u16string& pfad) const {
    std::lock_guard halt(sperre_);
    const auto name = namen_.find(pfad);
    // Found by the file's key; a path without an entry comes back as it is.
    return name == namen_.end() ? pfad : name->second.DesBenutzers;
}

} // namespace Tervan::Studio
