/*
 * Questions to the debug adapter go out here as coroutines, and their answers become lists of
 * threads, frames, scopes and variables. The ids in one answer are noted, and frames and
 * references must have been noted before scopes or variables are asked for. A run number ties such
 * lists to one stop: letting the program run raises it and forgets the ids, so a list that arrives
 * late meets another number and is dropped. Pausing and running use the same adapter but change
 * the session's state as well, and take the change back on a refusal.
 */
#include "app/debuggen/DebugSitzung.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "global/dap/Dap.h"

/// What a session asks its adapter while the program stands, and how it lets the program run.
namespace Tervan::Studio {

using namespace Global::Dap;

// All questions ------------------------------------------------------------------------------

/// Nothing when the adapter refuses, or is gone.
Aufgabe<std::optional<Json>> DebugSitzung::Frage(Selbst ich, std::u16string befehl, Json argumente,
                                                 CancellationToken abbruch) {
    try {
        co_return co_await ich->adapter_->FrageAsync(std::move(befehl), std::move(argumente),
                                                     std::move(abbruch));
    } catch (const DapFehler&) {
    } catch (const OperationCanceledException&) {
    }
    // Refused, gone and cancelled look the same to the caller. Werte has to name the reason, so it
    // asks the adapter itself.
    co_return std::nullopt;
}

/// For those who can't wait for an adapter that may be deaf. Whether it has answered.
Aufgabe<bool> DebugSitzung::FrageMitFrist(Selbst ich, std::u16string befehl, Json argumente, int64_t dauer) {
    const CancellationTokenSource frist;
    frist.BrichAbNach(dauer);
    co_await Frage(ich, std::move(befehl), std::move(argumente), frist.Token());
    // A refusal within the time counts as an answer too, because Frage turns it into nothing
    // instead of throwing. Only the deadline cancels this token.
    co_return !frist.Token().IstAbgebrochen();
}

/// Notes which ids the adapter gave. What it says of an earlier stop is nothing.
template <typename T>
std::vector<T> DebugSitzung::Merke(int32_t laufnummer, std::set<int32_t>& ids, int32_t T::*id,
                                   std::vector<T> liste) {
    // Comparing and inserting share one lock, or Fortsetzen could clear the ids in between and old
    // ones would land in the new run.
    std::lock_guard halt(sperre_);
    // A question asked in run 3 whose answer comes after Fortsetzen finds 4 here: the caller gets
    // an empty list and no id is noted.
    if (laufnummer != laufnummer_ || !Lebt())
        return {};
    for (const T& eintrag : liste)
        ids.insert(eintrag.*id);
    return liste;
}

bool DebugSitzung::Kennt(const std::set<int32_t>& ids, int32_t id) const {
    std::lock_guard halt(sperre_);
    return ids.contains(id);
}

// The stack ------------------------------------------------------------------------------------

Aufgabe<std::vector<DapThread>> DebugSitzung::HoleThreads(Selbst ich, CancellationToken abbruch) {
    const auto antwort = co_await Frage(ich, u"threads", {}, std::move(abbruch));
    co_return antwort ? DapLeser::Threads(*antwort) : std::vector<DapThread>();
}

/// The one that stopped last, or any.
Aufgabe<DebugSitzung::Wahlzahl> DebugSitzung::WaehleThread(Selbst ich) {
    if (const Wahlzahl thread = ich->Thread())
        co_return thread;
    const auto threads = co_await HoleThreads(ich, {});
    // Without a stopped thread the first one listed will do; an empty list means that nobody can
    // be asked.
    co_return threads.empty() ? std::nullopt : Wahlzahl(threads[0].Id);
}

Aufgabe<std::vector<DebugRahmen>> DebugSitzung::HoleRahmen(Selbst ich, Wahlzahl thread, int32_t anfang,
                                                           int32_t anzahl, CancellationToken abbruch) {
    constexpr int32_t MaxRahmen = 1'000;
    // Read before the first wait. Read after it, the number could already belong to the next run,
    // and Merke would take an old answer for a new one.
    const int32_t laufnummer = ich->laufnummer_;
    if (!thread)
        thread = co_await WaehleThread(ich);
    if (!thread)
        co_return {};
    // From -5 and 5000 this makes 0 and 1000. The count is at least 1, since 0 asks for all frames
    // in the protocol.
    const Json argumente =
        NachJson(StackTraceArguments{*thread, std::max(anfang, 0), std::clamp(anzahl, 1, MaxRahmen)});
    const auto antwort = co_await Frage(ich, u"stackTrace", argumente, std::move(abbruch));
    std::vector<DebugRahmen> rahmen;
    if (antwort) {
        const auto uebersetze = [ich, gelesene = DapLeser::Rahmen(*antwort)] {
            std::vector<DebugRahmen> alle;
            for (const DapRahmen& einer : gelesene)
                alle.push_back(ich->Uebersetze(einer));
            return alle;
        };
        rahmen = co_await ImHintergrundAsync(uebersetze); // looks at the disk for each file
    }
    co_return ich->Merke(laufnummer, ich->rahmen_, &DebugRahmen::Id, std::move(rahmen));
}

// The adapter counts lines and columns from 1, the program here from 0: 988 becomes 987, and a
// missing 0 stays 0 instead of becoming -1. With a file, the breakpoints then translate path and
// line into those the user sees; without one there is nothing to translate by.
DebugRahmen DebugSitzung::Uebersetze(DapRahmen rahmen) const {
    DapQuelle quelle = std::move(rahmen.Quelle).value_or(DapQuelle());
    const Wahltext datei = Pfad(quelle.Pfad);
    const int32_t zeile = std::max(rahmen.Zeile, 1) - 1;
    return {.Id = rahmen.Id,
            .Name = std::move(rahmen.Name),
            .Datei = datei ? haltepunkte_->PfadDesBenutzers(*datei) : datei,
            .Quellreferenz = quelle.Referenz,
            .Quellname = std::move(quelle.Name),
            .Zeile = datei ? haltepunkte_->ZeileDesBenutzers(*datei, zeile) : zeile,
            .Spalte = std::max(rahmen.Spalte, 1) - 1};
}

/// What is relative is so for whoever compiled it.
DebugSitzung::Wahltext DebugSitzung::Pfad(const Wahltext& text) {
    if (!text)
        return std::nullopt;
    // The scheme of a URI may be written in capitals as well.
    if (Beginnt(*text, u"file:", GrossKlein::EgalAscii))
        return Dateiuri::Pfad(*text);
    // Before the double colon only types and namespaces are looked up, so this is the class Pfad
    // and not this function calling itself.
    return Pfad::IstVoll(*text) ? Wahltext(Pfad::Voll(*text)) : std::nullopt;
}

Aufgabe<DebugSitzung::Wahltext> DebugSitzung::HoleQuelle(Selbst ich, int32_t referenz,
                                                         CancellationToken abbruch) {
    // The protocol has the number twice, within the source and beside it, and both must be the
    // same.
    const Json argumente = NachJson(SourceArguments{Source{.SourceReference = referenz}, referenz});
    const auto antwort = co_await Frage(ich, u"source", argumente, std::move(abbruch));
    co_return antwort ? DapLeser::Quelltext(*antwort) : std::nullopt;
}

Aufgabe<DebugSitzung::Wahltext> DebugSitzung::HoleAusnahme(Selbst ich) {
    const Wahlzahl thread = ich->Thread();
    // No other thread steps in here as it does in WaehleThread: an exception belongs to the thread
    // that stopped. Adapters that don't announce the ability aren't asked.
    if (!thread || !ich->Faehigkeiten().Ausnahmeangaben)
        co_return std::nullopt;
    const Json argumente = NachJson(ThreadArguments{*thread});
    const auto antwort = co_await Frage(ich, u"exceptionInfo", argumente);
    if (!antwort)
        co_return std::nullopt;
    const auto text = (*antwort)[u"description"].AlsText();
    co_return text ? Wahltext(DapGrenzen::Kuerze(*text)) : std::nullopt;
}

// Values -----------------------------------------------------------------------------------------

Aufgabe<std::vector<DapBereich>> DebugSitzung::HoleBereiche(Selbst ich, int32_t rahmen,
                                                            CancellationToken abbruch) {
    // Noted before Kennt looks. The other way round, the program could run on between the two, and
    // the answer for an old frame would pass as one of the new run.
    const int32_t laufnummer = ich->laufnummer_;
    if (!ich->Kennt(ich->rahmen_, rahmen))
        co_return {};
    const Json argumente = NachJson(ScopesArguments{rahmen});
    const auto antwort = co_await Frage(ich, u"scopes", argumente, std::move(abbruch));
    std::vector<DapBereich> bereiche;
    if (antwort)
        bereiche = DapLeser::Bereiche(*antwort);
    // Scopes and variables share one set of references, so HoleVariablen can open either.
    co_return ich->Merke(laufnummer, ich->referenzen_, &DapBereich::Referenz, std::move(bereiche));
}

Aufgabe<std::vector<DapVariable>> DebugSitzung::HoleVariablen(Selbst ich, int32_t referenz, int32_t anfang,
                                                              int32_t anzahl, CancellationToken abbruch) {
    constexpr int32_t MaxVariablen = 10'000;
    const int32_t laufnummer = ich->laufnummer_;
    // Merke also notes the 0 of values that have nothing inside, so being known isn't enough to be
    // asked for.
    if (referenz < 1 || !ich->Kennt(ich->referenzen_, referenz))
        co_return {};
    VariablesArguments argumente{referenz};
    // Without a range neither field is sent, and the adapter gives everything. From 20 with count
    // 0 sends only the start; from 0 with count 20'000 sends start 0 and count 10'000.
    if (anfang > 0 || anzahl > 0)
        argumente.Start = std::max(anfang, 0);
    if (anzahl > 0)
        argumente.Count = std::min(anzahl, MaxVariablen);
    const auto antwort = co_await Frage(ich, u"variables", NachJson(argumente), std::move(abbruch));
    std::vector<DapVariable> variablen;
    if (antwort)
        variablen = DapLeser::Variablen(*antwort);
    co_return ich->Merke(laufnummer, ich->referenzen_, &DapVariable::Referenz, std::move(variablen));
}

Aufgabe<DebugAuswertung> DebugSitzung::AuswertenAsync(std::u16string ausdruck, Wahlzahl rahmen,
                                                      std::u16string kontext, CancellationToken abbruch) {
    return Werte(this, u"evaluate",
                 NachJson(EvaluateArguments{std::move(ausdruck), rahmen, std::move(kontext)}),
                 std::move(abbruch));
}

/// References are used again after each stop: an old one may hold another variable.
Aufgabe<DebugAuswertung> DebugSitzung::SetzeVariableAsync(int32_t referenz, std::u16string name,
                                                          std::u16string wert, CancellationToken abbruch) {
    if (!Kennt(referenzen_, referenz)) {
        // This method is no coroutine, so the refusal travels in a task that is finished already.
        // The adapter hears nothing of it.
        Aufgabenquelle<DebugAuswertung> antwort;
        antwort.Setze(DebugAuswertung{{}, u"Das Programm ist weitergelaufen."});
        return antwort.HoleAufgabe();
    }
    return Werte(this, u"setVariable",
                 NachJson(SetVariableArguments{referenz, std::move(name), std::move(wert)}),
                 std::move(abbruch));
}

// Evaluating and setting share this path. Every known failure becomes a sentence in the result, so
// callers needn't catch what the adapter throws.
Aufgabe<DebugAuswertung> DebugSitzung::Werte(Selbst ich, std::u16string befehl, Json argumente,
                                             CancellationToken abbruch) {
    const int32_t laufnummer = ich->laufnummer_;
    const auto ohne = [](const std::u16string& grund) { return DebugAuswertung{{}, grund}; };
    if (ich->adapter_->IstGetrennt())
        co_return ohne(u"Keine Debug-Sitzung.");
    try {
        const Json antwort =
            co_await ich->adapter_->FrageAsync(std::move(befehl), std::move(argumente), std::move(abbruch));
        const auto wert = DapLeser::Auswertung(antwort);
        if (!wert)
            co_return ohne(u"Der Adapter liefert keinen Wert.");
        // The returned list isn't needed, only the noted reference, so that HoleVariablen can open
        // the value. If the program has run on meanwhile, the value is still returned, but its
        // reference stays unknown.
        ich->Merke(laufnummer, ich->referenzen_, &DapVariable::Referenz, std::vector{*wert});
        co_return DebugAuswertung{wert, {}};
    } catch (const DapFehler& e) {
        co_return ohne(e.Nachricht());
    } catch (const OperationCanceledException&) {
        co_return ohne(u"Abgebrochen.");
    }
}

// Running ------------------------------------------------------------------------------------------

Aufgabe<> DebugSitzung::HalteAn(Selbst ich) {
    const Wahlzahl thread = co_await WaehleThread(ich);
    if (!thread)
        co_return;
    {
        std::lock_guard halt(ich->sperre_);
        // Set before asking, because the stop may be reported before the answer to the question.
        // It stays false if the program already stands, or a later stop would pass for the user's.
        ich->pausiert_ = ich->zustand_ == Sitzungszustand::Laeuft;
    }
    const Json argumente = NachJson(ThreadArguments{*thread});
    const auto antwort = co_await Frage(ich, u"pause", argumente);
    if (!antwort) { // refused: what stops it next isn't the user
        std::lock_guard halt(ich->sperre_);
        ich->pausiert_ = false;
    }
}

Aufgabe<> DebugSitzung::Laufe(Selbst ich, std::u16string befehl) {
    // Two calls at the same stop both note 3, say. The first one raises it to 4, and the second
    // then gives up after its waits instead of sending another step.
    const int32_t vorher = ich->laufnummer_;
    const Wahlzahl thread = co_await WaehleThread(ich);
    if (!thread)
        co_return;
    co_await ich->haltepunkte_->WarteAsync(); // or it would run past new ones
    if (ich->laufnummer_ != vorher)
        co_return; // somebody was faster
    // Comes before the question: a short step may have stopped again before its answer is read,
    // and a later Fortsetzen would wipe out that new stop.
    ich->Fortsetzen();
    const int32_t laufnummer = ich->laufnummer_;
    try {
        const Json argumente = NachJson(ThreadArguments{*thread});
        co_await ich->adapter_->FrageAsync(std::move(befehl), argumente);
    } catch (const DapFehler& e) {
        // A lost connection isn't a refusal, so the program isn't shown as standing again.
        if (!e.IstGetrennt())
            ich->NimmZurueck(laufnummer, e.Nachricht());
    }
}

void DebugSitzung::Fortsetzen() {
    {
        std::lock_guard halt(sperre_);
        if (!Lebt())
            return;
        // The number and both sets change together under the lock that Merke and Kennt take, so
        // neither sees new ids with an old number.
        laufnummer_++;
        rahmen_.clear();
        referenzen_.clear();
        zustand_ = Sitzungszustand::Laeuft;
    }
    // Called without the lock, so that listeners can ask the session again at once.
    Melde();
}

/// The adapter refused: the program stands where it was.
void DebugSitzung::NimmZurueck(int32_t laufnummer, const std::u16string& grund) {
    {
        std::lock_guard halt(sperre_);
        // The refusal counts only for its own run and while that still goes on; after another
        // start, a stop or the end it is out of date.
        if (laufnummer_ != laufnummer || zustand_ != Sitzungszustand::Laeuft)
            return;
        zustand_ = Sitzungszustand::Angehalten;
        // Counts as a new stop although the program hasn't moved: Fortsetzen has forgotten all
        // ids, so frames and variables must be fetched again.
        haltnummer_++;
    }
    SchreibeZeile(grund);
    Melde();
}

} // namespace Tervan::Studio
