/*
 * Leads one debug session from the greeting to the end of adapter and program. Starte hooks up the
 * adapter's events and sends the greeting and the launch or attach request, while the event
 * "initialized" sets off Konfiguriere in parallel and Wache gives up on a start that hangs. Every
 * way to the end goes through EndeAsync, which lets Ende run once: children first, then the
 * farewell, then the processes. The coroutines hold a reference to the session, so it outlives
 * their waits. Events, callers and coroutines meet in the state under `sperre_`, which has to be
 * free before Melde is called.
 */
#include "app/debuggen/DebugSitzung.h"

#include "app/debuggen/DebugDienst.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Meldung.h"
#include "global/dap/Dap.h"

#include <csignal>

extern "C" { // the header forgets it
#include <sys/pidfd.h>
}

namespace Tervan::Studio {

using namespace Global::Dap;

namespace {

// All in milliseconds. The first holds for each farewell request, the second for all processes
// together after a farewell that was answered.
constexpr int64_t Antwortfrist = 3'000, Prozessfrist = 1'000;
constexpr int64_t EiligeFrist = 1'000;  // while the studio closes, for programs that end anyway
constexpr int64_t Startstille = 20'000; // so long may an adapter be busy with a large program

/// Readable once the process has ended.
bool IstZuEnde(const Deskriptor& prozess, int64_t frist) {
    // The result is the index of the descriptor that became ready, so 0 means this one. A `frist`
    // of 0 only looks and doesn't wait.
    return WarteAufEinen(std::array{prozess.Nummer()}, frist) == 0;
}

// A descriptor keeps meaning the same process, whereas a process number could by now belong to
// another one. If the process has ended, the signal just fails.
void Toete(const Deskriptor& prozess) { pidfd_send_signal(prozess.Nummer(), SIGKILL, nullptr, 0); }

} // namespace

// A child takes over from its parent whether the program is to be ended: one that attaches below a
// launched session still ends its program, while a session of its own does so only for "launch".
// The members are initialised in the order of the header, so the later ones may use `dienst_`,
// `adapter_` and `Konfiguration`, but no longer the parameters that were moved from.
DebugSitzung::DebugSitzung(Ref<DebugDienst> dienst, std::u16string name, DebugKonfiguration konfiguration,
                           DebugAdapterStart start, Ref<DapGegenstelle> adapter, Ref<Prozess> prozess,
                           const Ref<DebugSitzung>& eltern, Ref<Zeilenverlaeufe> verlaeufe)
    : Name(std::move(name)), Konfiguration(std::move(konfiguration)), AdapterStart(std::move(start)),
      dienst_(std::move(dienst)), adapter_(std::move(adapter)), prozess_(std::move(prozess)),
      beendetProgramm_(eltern ? eltern->beendetProgramm_ : Konfiguration.Anfrage == u"launch"),
      haltepunkte_(Neu<Haltepunktabgleich>(
          dienst_->Punkte(), adapter_,
          [dienst = dienst_, typ = Konfiguration.Typ](const auto& datei) {
              // Captures the service and the type instead of the session, so the breakpoint object
              // doesn't keep its own owner alive.
              return dienst->GiltFuer(typ, datei);
          },
          std::move(verlaeufe), AdapterStart.OhneHalt.value_or(u""))) {}

// State --------------------------------------------------------------------------------------

Sitzungszustand DebugSitzung::Zustand() const {
    std::lock_guard halt(sperre_);
    return zustand_;
}

DapFaehigkeiten DebugSitzung::Faehigkeiten() const {
    std::lock_guard halt(sperre_);
    return faehigkeiten_;
}

std::optional<DapHalt> DebugSitzung::Halt() const {
    std::lock_guard halt(sperre_);
    return halt_;
}

DebugSitzung::Wahlzahl DebugSitzung::Thread() const {
    std::lock_guard halt(sperre_);
    return thread_;
}

// Must be called without `sperre_`: a handler may well ask for Zustand, which takes that lock.
// Exceptions are caught for each handler, so that the others still hear of the change and Ende
// gets as far as `beendet_`.
void DebugSitzung::Melde() {
    Geaendert.FuerJeden([this](const auto& handler) {
        try {
            handler(*this);
        } catch (...) {
            SchreibeZeile(u"Fehler beim Melden: " + Beschreibe(std::current_exception()).Nachricht);
        }
    });
}

void DebugSitzung::SchreibeZeile(std::u16string_view text) const {
    dienst_->Schreibe(nullptr, Verbinde(text, u"\n"));
}

// Start ----------------------------------------------------------------------------------------

Aufgabe<DebugSitzung::Wahltext> DebugSitzung::Starte(Selbst ich, CancellationToken abbruch) {
    // The handlers have to be in place before the adapter starts, or its first events could be
    // lost.
    ich->MeldeAn();
    ich->adapter_->Starte();
    // A source of its own, so that Wache can break off the start without touching the caller's
    // token. `anmeldung` passes the caller's abort on and has to live as long as the start.
    const CancellationTokenSource start;
    const auto anmeldung = abbruch.BeiAbbruch([start] { start.BrichAb(); });
    const auto wache [[maybe_unused]] = Wache(ich, start);
    try {
        co_await Begruesse(ich, start.Token());
    } catch (const DapFehler& e) {
        co_return e.IstGetrennt() ? u"Der Debug-Adapter hat sich vor dem Start beendet." : e.Nachricht();
    } catch (const OperationCanceledException&) {
        std::lock_guard halt(ich->sperre_);
        // Either the default text for an abort or the reason that Wache stored before it broke off
        // the start.
        co_return ich->startfehler_;
    }
    co_return std::nullopt;
}

Aufgabe<> DebugSitzung::Begruesse(Selbst ich, CancellationToken abbruch) {
    const InitializeRequestArguments angaben{.ClientID = u"tervan.studio",
                                             .ClientName = u"Tervan.Studio",
                                             .AdapterID = ich->Konfiguration.Typ,
                                             .Locale = u"de-CH",
                                             .PathFormat = u"path",
                                             .SupportsVariableType = true,
                                             .SupportsVariablePaging = true,
                                             .SupportsRunInTerminalRequest = true,
                                             .SupportsStartDebuggingRequest = true};
    const Json antwort = co_await ich->adapter_->FrageAsync(u"initialize", NachJson(angaben), abbruch);
    {
        std::lock_guard halt(ich->sperre_);
        // Has to be stored before `begruesst_` is set, since Konfiguriere reads it right after.
        ich->faehigkeiten_ = DapLeser::Faehigkeiten(antwort);
    }
    ich->begruesst_.Setze();
    // Many adapters answer this only after "configurationDone". Konfiguriere therefore has to run
    // during this wait; called after it, both sides would wait for each other.
    co_await ich->adapter_->FrageAsync(ich->Konfiguration.Anfrage, ich->Konfiguration.Argumente, abbruch);
    {
        std::lock_guard halt(ich->sperre_);
        // A stop or the end may have come before the answer, and must not be overwritten.
        if (ich->zustand_ == Sitzungszustand::Startet)
            ich->zustand_ = Sitzungszustand::Laeuft;
    }
    ich->Melde();
}

/// Adapters can leave a start unanswered for good: when the program has ended before they found it, and for
/// reasons of their own.
Aufgabe<> DebugSitzung::Wache(Selbst ich, CancellationTokenSource start) {
    constexpr int64_t Runde = 500;
    const int64_t beginn = JetztMs();
    for (int ohneProgramm = 0;;) {
        co_await Verzoegerung(Runde);
        std::lock_guard halt(ich->sperre_);
        if (ich->zustand_ != Sitzungszustand::Startet)
            co_return;
        // Counts from the last message: an adapter last heard 5 s after the beginning is given up
        // in the first round from 25 s on. `beginn` covers one that has not said anything yet.
        const bool still = JetztMs() - std::max(beginn, ich->adapter_->ZuletztGehoert()) >= Startstille;
        const auto& programme = ich->programme_;
        // Counts the rounds in which some program was found ended. The third one gives up, 1 to
        // 1.5 s after the end, which leaves the adapter time to answer after all.
        ohneProgramm += std::ranges::any_of(programme, [](const auto& p) { return IstZuEnde(p, 0); });
        if (still)
            ich->startfehler_ = u"Der Debug-Adapter antwortet nicht.";
        else if (ohneProgramm > 2)
            ich->startfehler_ = u"Das Programm war zu Ende, bevor der Debug-Adapter es erreichte.";
        else
            continue;
        break;
    }
    // Only here, where the lock of the loop is released: Starte takes `sperre_` when the abort
    // reaches it.
    start.BrichAb();
}

/// May come before the answer that it builds on has been read.
Aufgabe<> DebugSitzung::Konfiguriere(Selbst ich) {
    // Ende breaks this wait off if the greeting never comes.
    co_await ich->begruesst_.HoleAufgabe();
    const DapFaehigkeiten faehigkeiten = ich->Faehigkeiten();
    {
        std::lock_guard halt(ich->sperre_);
        // Only the first "initialized" configures. From here on SendeHaltepunkte sends changes
        // itself.
        if (!ich->Lebt() || std::exchange(ich->konfiguriert_, true))
            co_return;
    }
    // The empty text stands for all files. This has to precede "configurationDone", after which
    // the program may run past its breakpoints.
    co_await ich->haltepunkte_->SendeAsync(u"", faehigkeiten.Protokollpunkte);
    // An empty list turns the adapter's exception filters off.
    const Json filter = Json::Objekt{{u"filters", Json::Liste()}};
    co_await Frage(ich, u"setExceptionBreakpoints", filter);
    if (faehigkeiten.ConfigurationDone)
        co_await Frage(ich, u"configurationDone");
}

void DebugSitzung::SendeHaltepunkte(const std::u16string& datei) {
    bool kannProtokoll;
    {
        std::lock_guard halt(sperre_);
        // Nothing is lost by returning early: Konfiguriere sends the breakpoints of all files
        // later.
        if (!Lebt() || !konfiguriert_)
            return;
        kannProtokoll = faehigkeiten_.Protokollpunkte;
    }
    [[maybe_unused]] const auto gesendet = haltepunkte_->SendeAsync(datei, kannProtokoll);
}

// End --------------------------------------------------------------------------------------------

bool DebugSitzung::FuegeKind(Ref<DebugSitzung> kind) {
    // Ende changes the state and takes the children under the same lock, so a child is either
    // ended with the others or refused here. Zustand locks the child while this session is locked;
    // a child must therefore never lock its parent while it holds its own lock.
    std::lock_guard halt(sperre_);
    if (!Lebt())
        return false;
    std::erase_if(kinder_, [](const auto& k) { return k->Zustand() == Sitzungszustand::Beendet; });
    kinder_.push_back(std::move(kind));
    return true;
}

Aufgabe<> DebugSitzung::EndeAsync(bool ordentlich, std::u16string meldung) {
    // The first call decides on order and message; later ones just wait for the same end. In the
    // background, because the caller is often a handler of adapter events and should not be held
    // up by the end.
    if (!endet_.exchange(true))
        ImHintergrund([ich = Ref(this), ordentlich, meldung = std::move(meldung)] {
            [[maybe_unused]] const auto ende = Ende(ich, ordentlich, meldung);
        });
    return beendet_.HoleAufgabe();
}

Aufgabe<> DebugSitzung::Ende(Selbst ich, bool ordentlich, std::u16string meldung) {
    bool lief;
    std::vector<Ref<DebugSitzung>> kinder;
    {
        std::lock_guard halt(ich->sperre_);
        // Read before the state is overwritten, as it decides below whether there is a farewell.
        lief = ich->zustand_ != Sitzungszustand::Startet;
        ich->zustand_ = Sitzungszustand::Endet;
        kinder.swap(ich->kinder_);
    }
    ich->Melde();
    std::vector<Aufgabe<>> enden;
    // All children begin to end before the first is waited for, so their deadlines run side by
    // side and don't add up.
    for (const auto& kind : kinder)
        enden.push_back(kind->EndeAsync(ordentlich));
    for (const auto& ende : enden)
        co_await ende;

    // Whoever could not start a program waits for something, and has nothing to take leave of. One that the
    // user only wanted to look into has to be let go in any case.
    bool geht = ordentlich && !ich->adapter_->IstGetrennt() && (lief || !ich->beendetProgramm_);
    // A launch that is broken off while starting gets no farewell and its processes no time. An
    // attach in the same state does get one, so that its program is released.
    if (geht)
        geht = co_await Verabschiede(ich);
    else if (!meldung.empty())
        ich->SchreibeZeile(meldung);
    ich->adapter_->Dispose();
    // Wakes a Konfiguriere that still waits for the greeting.
    ich->begruesst_.BrichAb();
    ich->BeendeProzesse(geht ? Prozessfrist : 0);
    {
        std::lock_guard halt(ich->sperre_);
        ich->zustand_ = Sitzungszustand::Beendet;
        ich->rahmen_.clear();
        ich->referenzen_.clear();
        // Gives back as many places as StarteImTerminal took. The exchange leaves 0, so none is
        // returned twice.
        ich->dienst_->GibTerminals(std::exchange(ich->terminals_, 0));
    }
    ich->Melde(); // before those go on who wait for the end: for them, it is over
    ich->beendet_.Setze();
}

/// False when the adapter doesn't answer any more: there is no use in asking again.
Aufgabe<bool> DebugSitzung::Verabschiede(Selbst ich) {
    // The short deadline needs both conditions: a program that was only attached to is to live on,
    // and its adapter gets the full 3 s to let go even while the studio closes.
    const int64_t frist =
        ich->beendetProgramm_ && ich->dienst_->IstGeschlossen() ? EiligeFrist : Antwortfrist;
    if (ich->beendetProgramm_ && ich->Faehigkeiten().Beenden) {
        const Json argumente = NachJson(TerminateArguments());
        if (!co_await FrageMitFrist(ich, u"terminate", argumente, frist))
            co_return false;
    }
    // False for a program that was running before the session, so that the adapter detaches and
    // leaves it alone.
    const Json argumente = NachJson(DisconnectArguments{.TerminateDebuggee = ich->beendetProgramm_});
    co_return co_await FrageMitFrist(ich, u"disconnect", argumente, frist);
}

/// Waits for them, but not longer than `frist`.
void DebugSitzung::BeendeProzesse(int64_t frist) {
    // One deadline for all: if the adapter takes 700 ms of 1000, the programs share the remaining
    // 300. `rest` never falls below 0.
    const int64_t bis = JetztMs() + frist;
    const auto rest = [&] { return std::max<int64_t>(0, bis - JetztMs()); };
    // There is no process when somebody else started the adapter. With a `frist` of 0 it is killed
    // whatever the wait says.
    if (prozess_ && (!prozess_->Ende().Warte(rest()) || frist == 0))
        prozess_->Toete();
    std::vector<Deskriptor> programme;
    {
        std::lock_guard halt(sperre_);
        // Taken out so that the waiting happens without the lock. Nothing is added afterwards,
        // because MerkeProgramm finds the session no longer alive.
        programme.swap(programme_);
    }
    for (const Deskriptor& programm : programme)
        if (beendetProgramm_ && !IstZuEnde(programm, rest()))
            Toete(programm);
}

// What the adapter tells ------------------------------------------------------------------------------

void DebugSitzung::MeldeAn() {
    // The session owns the adapter and the adapter its handlers. A strong reference in them would
    // close the circle and neither would ever be freed.
    const Schwach<DebugSitzung> schwach = this;
    const auto bei = [&](const char16_t* name, void (DebugSitzung::*tu)(const Json&)) {
        adapter_->BeiEreignis(name, [=](const Json& inhalt) {
            if (const auto ich = schwach.Hole())
                (ich.get()->*tu)(inhalt);
        });
    };
    bei(u"initialized", &DebugSitzung::BeiInitialisiert);
    bei(u"stopped", &DebugSitzung::BeiHalt);
    bei(u"continued", &DebugSitzung::BeiFortsetzung);
    bei(u"output", &DebugSitzung::BeiAusgabe);
    bei(u"exited", &DebugSitzung::BeiProgrammende);
    bei(u"breakpoint", &DebugSitzung::BeiHaltepunkt);
    bei(u"debugpyAttach", &DebugSitzung::BeiKindprozess);
    bei(u"terminated", &DebugSitzung::BeiSitzungsende);
    // Without order, since nobody is left to answer a farewell. If an end is already under way,
    // this call changes nothing and its message is dropped.
    adapter_->Getrennt += [schwach] {
        if (const auto ich = schwach.Hole()) [[maybe_unused]]
            const auto geendet = ich->EndeAsync(false, u"Der Debug-Adapter ist beendet.");
    };

    const auto auf = [&](const char16_t* befehl, Aufgabe<Json> (*antworte)(Selbst, Json)) {
        adapter_->Behandle(befehl, [=](Json argumente, CancellationToken) {
            const auto ich = schwach.Hole();
            if (!ich)
                throw OperationCanceledException();
            return antworte(ich, std::move(argumente));
        });
    };
    auf(u"runInTerminal", &DebugSitzung::StarteImTerminal);
    auf(u"startDebugging", &DebugSitzung::StarteKind);
}

void DebugSitzung::BeiInitialisiert(const Json&) {
    // Not waited for: Konfiguriere needs answers from the adapter, and a handler that blocked here
    // could keep them from being read.
    [[maybe_unused]] const auto konfiguriert = Konfiguriere(this);
}

void DebugSitzung::BeiHalt(const Json& inhalt) {
    DapHalt neuer = DapLeser::Halt(inhalt);
    {
        std::lock_guard halt(sperre_);
        if (!Lebt())
            return;
        // Any stop uses up the wish to pause. If a breakpoint comes first, a later exception is
        // still shown as one.
        if (std::exchange(pausiert_, false) && neuer.Grund == u"exception") { // the signal that stops it
            neuer.Grund = u"pause";
            neuer.Text = std::nullopt;
        }
        // An incidental stop doesn't displace the one already shown, but it still raises
        // `haltnummer_`. A stop that names no thread leaves the previous one in place.
        if (zustand_ != Sitzungszustand::Angehalten || !neuer.Nebenbei) {
            if (neuer.Thread)
                thread_ = neuer.Thread;
            halt_ = std::move(neuer);
        }
        zustand_ = Sitzungszustand::Angehalten;
        haltnummer_++;
    }
    Melde();
}

void DebugSitzung::BeiAusgabe(const Json& inhalt) {
    const DapAusgabe ausgabe = DapLeser::Ausgabe(inhalt);
    if (ausgabe.Kategorie != u"telemetry")
        dienst_->Schreibe(this, ausgabe.Text);
}

/// How the program ended may come only now.
void DebugSitzung::BeiSitzungsende(const Json&) {
    // Has to come before EndeAsync, which sets `endet_`. Only an end that the adapter announced
    // itself lets a late exit code through.
    if (!endet_)
        wartetAufCode_ = !kenntCode_;
    [[maybe_unused]] const auto geendet = EndeAsync();
}

/// How a program ended that was made to end tells nothing.
void DebugSitzung::BeiProgrammende(const Json& inhalt) {
    kenntCode_ = true;
    // With "exited" before "terminated", `endet_` is still false and the code is written. In the
    // other order `wartetAufCode_` lets it through once. After an end that the user asked for,
    // both fail and nothing is written.
    if (endet_ && !std::exchange(wartetAufCode_, false))
        return;
    const auto code = inhalt[u"exitCode"].AlsGanzzahl();
    SchreibeZeile(
        Verbinde(u"Das Programm „", Name, u"“ wurde mit Code ", code ? WertText(*code) : u"?", u" beendet."));
}

void DebugSitzung::BeiHaltepunkt(const Json& inhalt) { haltepunkte_->BeiAenderung(inhalt[u"breakpoint"]); }

// What it wants ------------------------------------------------------------------------------------------

Aufgabe<Json> DebugSitzung::StarteImTerminal(Selbst ich, Json argumente) {
    const std::u16string befehl = u"runInTerminal";
    const auto anfrage = DapLeser::TerminalAnfrage(argumente);
    if (!anfrage)
        throw DapFehler(befehl, u"Die Argumente fehlen.");
    {
        std::lock_guard halt(ich->sperre_);
        // A session that is ending takes no place, as Lebt is asked first. Place and counter
        // change under one lock, so Ende returns exactly what was taken. If the program then fails
        // to start, the place stays taken until the session ends.
        if (!ich->Lebt() || !ich->dienst_->NimmTerminal())
            throw DapFehler(befehl, u"Mehr Programme startet Tervan.Studio nicht.");
        ich->terminals_++;
    }
    const auto id = co_await ich->dienst_->Oberflaeche()->StarteImTerminalAsync(
        anfrage->Titel.value_or(ich->Name), anfrage->Argumente, anfrage->Ordner, anfrage->Umgebung);
    if (!id)
        throw DapFehler(befehl, u"Im Terminal liess sich das Programm nicht starten.");
    ich->MerkeProgramm(*id);
    co_return NachJson(RunInTerminalResponse{*id});
}

void DebugSitzung::MerkeProgramm(int32_t id) {
    Deskriptor programm(pidfd_open(id, 0));
    if (!programm)
        return; // has ended already
    // The session may have ended while the terminal was starting the program. Ende has then
    // already emptied the list, so the program has to be killed here, unless the session only
    // attached.
    std::lock_guard halt(sperre_);
    if (Lebt())
        programme_.push_back(std::move(programm));
    else if (beendetProgramm_)
        Toete(programm);
}

Aufgabe<Json> DebugSitzung::StarteKind(Selbst ich, Json argumente) {
    auto anfrage = DapLeser::StartAnfrage(argumente);
    if (!anfrage)
        throw DapFehler(u"startDebugging", u"Die Konfiguration fehlt.");
    // The adapter gets its empty answer without waiting for the child to start.
    ich->dienst_->StarteKind(ich, *std::move(anfrage));
    co_return Json();
}

/// Older debuggers for Python ask for a child session like this.
void DebugSitzung::BeiKindprozess(const Json& inhalt) {
    // The whole body of the event serves as the arguments of the child's attach request.
    if (inhalt.IstObjekt())
        dienst_->StarteKind(this, {u"attach", inhalt});
}

} // namespace Tervan::Studio
