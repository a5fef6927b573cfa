/*
 * Keeps one extension host process alive and talks JSON-RPC with it over its standard streams. A
 * start goes through Versuche and StarteHost, which keeps the promise in verbindung_ that requests
 * wait for. When the current connection is lost, BeiTrennung puts a new promise in its place,
 * counts the crash and either gives up or starts again and reactivates what was active. The state
 * that threads share lies under sperre_, which is released before a coroutine waits. After
 * DisposeAsync has set beendet_, a start that is still under way throws its process away.
 */
#include "app/kern/HostAnschluss.h"

#include "app/protokoll/DatenWerte.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/ImKontext.h"
#include "basis/dateien/Datei.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Zeilenleser.h"

namespace Tervan::Studio {

using Global::JsonRpcFehler;

namespace {

constexpr std::u16string_view Kanal = u"Erweiterungs-Host";
constexpr size_t MaxAbstuerze = 3, MaxSchluessel = 256;
// Both are milliseconds, so the clock handed to the constructor has to count in them, too.
constexpr int64_t Zeitfenster = 60'000, Gnadenfrist = 1'500; // the studio may be waiting to end

JsonRpcFehler Angehalten() {
    return {JsonRpcFehler::Getrennt,
            Verbinde(u"Der Erweiterungs-Host wurde nach ", MaxAbstuerze, u" Abstürzen angehalten.")};
}

// For keys and extension ids that come from the host. The length counts UTF-16 units: 256 pass,
// 257 don't.
bool IstSchluessel(const std::u16string& text) { return !text.empty() && text.size() <= MaxSchluessel; }

// Lets a missing folder or reason travel as no value instead of as an empty text.
Wahltext WennNichtLeer(const std::u16string& text) { return text.empty() ? std::nullopt : Wahltext(text); }

/// Nobody waits for these; what they have to say of failures, they said.
template <typename T>
void Vergiss(const Aufgabe<T>&) {}

// Whichever comes first, the end of the process or 1.5 seconds, Toete is called afterwards in both
// cases. The reference is taken by value, so the process object lives as long as the wait.
Aufgabe<> BeendeNachFrist(Ref<Prozess> prozess) {
    co_await Erste(prozess->Ende(), Verzoegerung(Gnadenfrist));
    prozess->Toete();
}

} // namespace

HostAnschluss::HostAnschluss(std::u16string hostPfad, std::shared_ptr<IStudioOberflaeche> ui,
                             Ref<BefehlsRegister> befehle, std::function<int64_t()> uhr)
    : hostPfad_(std::move(hostPfad)), ui_(std::move(ui)), befehle_(std::move(befehle)), uhr_(std::move(uhr)) {
}

void HostAnschluss::Notiere(std::u16string_view text) { ui_->Schreibe(Kanal, Verbinde(text, u"\r\n")); }

// Start and end --------------------------------------------------------------------

Aufgabe<> HostAnschluss::StarteAsync(std::vector<Manifest> erweiterungen, std::u16string arbeitsordner) {
    // A suspended coroutine holds only the bare this pointer; this reference keeps the object
    // until the coroutine is done.
    const Ref ich(this);
    Verbindung verbindung;
    {
        std::lock_guard halt(sperre_);
        erweiterungen_ = std::move(erweiterungen);
        arbeitsordner_ = std::move(arbeitsordner);
        // A copy of the handle to the same promise, because BeiTrennung may put another one into
        // verbindung_ while this start goes on.
        verbindung = verbindung_;
    }
    co_await Versuche(verbindung, false);
    // Versuche leaves the reason for a failed start in the promise, so it is this wait that brings
    // it to the caller.
    co_await verbindung.HoleAufgabe();
}

/// Starts a host and keeps the promise once it knows the extensions.
Aufgabe<> HostAnschluss::StarteHost(Verbindung verbindung) {
    const Ref ich(this);
    Ref<Prozess> prozess = StarteProzess();
    auto gegenstelle =
        Neu<Global::RpcGegenstelle>(Ref<Strom>(&prozess->Ausgabe()), Ref<Strom>(&prozess->Eingabe()));
    // The handlers have to be in place before Starte below, since the host may ask as soon as the
    // connection reads.
    Behandle(*gegenstelle);
    // Both captures are weak: the connection owns this handler, and this object owns the
    // connection, so strong ones would keep each other alive in a circle.
    gegenstelle->Getrennt +=
        [schwach = Schwach<HostAnschluss>(this), g = Schwach<Global::RpcGegenstelle>(gegenstelle)] {
            if (auto ich = schwach.Hole())
                ich->BeiTrennung(g.Hole());
        };
    LadenParameter laden;
    {
        std::lock_guard halt(sperre_);
        if (beendet_) // meanwhile; the new process goes with its last reference
            throw ObjectDisposedException(u"HostAnschluss");
        // Known before the host has loaded anything, so that DisposeAsync can also end a host that
        // is still loading.
        prozess_ = prozess;
        for (const Manifest& m : erweiterungen_)
            laden.Erweiterungen.push_back({m.Id, m.Ordner, m.Einstieg});
        laden.Arbeitsordner = Bereich().Ordner;
        laden.Vertraut = Bereich().Vertraut;
    }
    gegenstelle->Starte();
    try {
        co_await gegenstelle->FrageAsync<Ergebnis>(u"host/laden", laden);
    } catch (...) {
        // This connection never got into gegenstelle_, so BeiTrennung ignores its end and the
        // process must be cleared away here. The error goes on to Versuche, which decides whether
        // to try again.
        gegenstelle->Dispose();
        prozess->Toete();
        throw;
    }
    ArbeitsbereichParameter bekannter{laden.Arbeitsordner, laden.Vertraut};
    // Comparing and publishing happen under one lock: a change of folder is either seen here or
    // comes later, finds gegenstelle_ set and is reported by MeldeArbeitsordner. If A was sent
    // with host/laden and B was opened meanwhile, the first round reports B and the second finds
    // both equal and publishes.
    for (;;) {
        std::unique_lock halt(sperre_);
        const auto jetziger = Bereich();
        if (jetziger == bekannter) {
            gegenstelle_ = gegenstelle;
            break;
        }
        halt.unlock(); // another folder was opened meanwhile
        gegenstelle->Melde(u"arbeitsbereich/geaendert", jetziger);
        bekannter = jetziger;
    }
    // Only after gegenstelle_ is set: whoever this wakes may call AktiviereUeber, which discards
    // an answer when its connection isn't the current one.
    verbindung.Setze(gegenstelle);
    // It may have died between its answer and the lock; then nobody has counted that yet.
    if (gegenstelle->IstGetrennt())
        BeiTrennung(gegenstelle);
}

Ref<Prozess> HostAnschluss::StarteProzess() {
    Prozessstart start{.Programm = hostPfad_};
    // A .dll isn't a program of its own, so it becomes the argument of the dotnet starter: the one
    // that DOTNET_HOST_PATH names if that is a file, otherwise the one from the search path.
    if (Endet(hostPfad_, u".dll", GrossKlein::EgalAscii)) {
        std::u16string starter = Umgebungsvariable(u"DOTNET_HOST_PATH").value_or(u"");
        start = {.Programm = ArtVon(starter) == Dateiart::Datei ? starter : u"dotnet",
                 .Argumente = {hostPfad_}};
    }
    start.NurVolleSuchpfade = true; // the studio may have been started in the folder that it shows
    Ref<Prozess> prozess = Neu<Prozess>(start);
    // The error output needs a reader of its own, or the host would block once the pipe is full.
    // The thread holds the stream and the surface but not this object, and so doesn't prolong its
    // life.
    StarteFaden("Host-Ausgabe", [strom = Ref<Strom>(&prozess->Fehlerausgabe()), ui = ui_] {
        Zeilenleser::LiesAlles(
            *strom, [&](std::u16string_view zeile) { ui->Schreibe(Kanal, Verbinde(zeile, u"\r\n")); });
    });
    return prozess;
}

Aufgabe<> HostAnschluss::DisposeAsync() {
    Ref<Prozess> prozess;
    Verbindung verbindung;
    {
        std::lock_guard halt(sperre_);
        // Set under the same lock that takes the process: a StarteHost running now has either
        // stored its process already, and it is ended below, or it sees the flag and throws.
        beendet_ = true;
        prozess = std::exchange(prozess_, nullptr);
        verbindung = verbindung_;
    }
    verbindung.SetzeFehler(std::make_exception_ptr(JsonRpcFehler(
        JsonRpcFehler::Getrennt, u"Der Erweiterungs-Host ist beendet."))); // for those who still wait
    // Nothing was started yet, or a crash has taken the process out, and then BeiTrennung sees to
    // its end.
    if (!prozess)
        co_return;
    prozess->Eingabe().Schliesse(); // the host sees it, and the connection ends, even one that just begins
    prozess->Ausgabe().Schliesse();
    co_await BeendeNachFrist(prozess);
}

// Crashes ------------------------------------------------------------------------------

void HostAnschluss::BeiTrennung(const Gegenstelle& gegenstelle) {
    Verbindung neue;
    Ref<Prozess> prozess;
    bool angehalten;
    {
        std::lock_guard halt(sperre_);
        // The null test is needed because a reference that is gone would otherwise equal an empty
        // gegenstelle_. A loss that is reported twice counts once, since the first call clears
        // gegenstelle_ and the second no longer matches.
        if (beendet_ || !gegenstelle || gegenstelle_ != gegenstelle)
            return; // of a host that never became the current one
        gegenstelle_ = nullptr;
        // The old promise is already kept, with the connection that has just died. Requests from
        // now on wait for the next host.
        verbindung_ = neue;
        prozess = std::exchange(prozess_, nullptr);
        // Adds to those that an earlier crash left waiting. An id can be in both sets, when the
        // host dies between its activation and its removal from the waiting ones; merge leaves
        // such an id behind, so aktive_ is cleared as well.
        wiederzubelebende_.merge(aktive_);
        aktive_.clear();
        angehalten = ZaehleAbsturz();
    }
    gegenstelle->Dispose();
    if (prozess) // it may have closed its output and live on
        Vergiss(BeendeNachFrist(prozess));
    // Both ways run without the lock. A restart goes to the background, so the thread that
    // reported the loss needn't wait for it, and the captured reference keeps this object until
    // then.
    if (angehalten)
        HalteAn(neue);
    else
        ImHintergrund([ich = Ref<HostAnschluss>(this), neue] { Vergiss(ich->StarteNeu(neue)); });
}

/// True when it was one too many. Under the lock.
bool HostAnschluss::ZaehleAbsturz() {
    int64_t jetzt = uhr_();
    abstuerze_.push_back(jetzt);
    // A crash exactly 60 seconds old still counts. Crashes at 0, 30000 and 60000 make three and
    // stop the host; with the last at 60001 the first drops out and two remain.
    std::erase_if(abstuerze_, [&](int64_t zeit) { return jetzt - zeit > Zeitfenster; });
    return angehalten_ = abstuerze_.size() >= MaxAbstuerze;
}

// To be called without the lock, as it wakes waiting requests, the surface and listeners. The
// failed promise stays in verbindung_, so later requests fail with the same error instead of
// waiting.
void HostAnschluss::HalteAn(const Verbindung& verbindung) {
    JsonRpcFehler fehler = Angehalten();
    verbindung.SetzeFehler(std::make_exception_ptr(fehler));
    Vergiss(ui_->ZeigeMeldungAsync(MeldungsArt::Fehler, fehler.Nachricht(), {}));
    HostAngehalten();
}

/// Whether a host runs in the end; if not, the reason is in the promise. Dying while it starts is a crash
/// like any other.
Aufgabe<bool> HostAnschluss::Versuche(Verbindung verbindung, bool nachAbsturz) {
    const Ref ich(this);
    // Every round works on the same promise, so those who wait notice nothing of a failed try in
    // between, only how it ends.
    for (;; nachAbsturz = true) {
        if (nachAbsturz)
            Notiere(u"Der Erweiterungs-Host ist abgestürzt und wird neu gestartet.");
        std::exception_ptr fehler;
        bool gestorben = false;
        try {
            co_await StarteHost(verbindung);
            co_return true;
        } catch (const JsonRpcFehler& e) {
            fehler = std::current_exception();
            // Getrennt means that the host went away while it was loading. Any other error, such
            // as a refusal or a program that can't be started, isn't tried again.
            gestorben = e.Code() == JsonRpcFehler::Getrennt;
        } catch (...) {
            fehler = std::current_exception();
        }
        std::unique_lock halt(sperre_);
        // The order matters, because ZaehleAbsturz changes the list of crashes: it may run only
        // for a real death, and not for one that DisposeAsync has caused.
        bool beendet = beendet_, genug = gestorben && !beendet && ZaehleAbsturz();
        halt.unlock();
        if (genug) {
            HalteAn(verbindung);
            co_return false;
        }
        if (beendet || !gestorben) {
            // A failed first start reaches the caller of StarteAsync. Nobody awaits a restart, so
            // its failure is also written to the channel.
            if (nachAbsturz && !beendet)
                Notiere(Verbinde(u"Neustart gescheitert: ", Beschreibe(fehler).Nachricht));
            verbindung.SetzeFehler(fehler);
            co_return false;
        }
    }
}

Aufgabe<> HostAnschluss::StarteNeu(Verbindung verbindung) {
    const Ref ich(this);
    // The object may have been disposed between the crash and this background call. Without a
    // running host nothing is reactivated, and the ids stay in wiederzubelebende_.
    if (!IstBeendet() && co_await Versuche(verbindung, true)) {
        Gegenstelle gegenstelle = co_await verbindung.HoleAufgabe();
        co_await AktiviereWieder(gegenstelle);
    }
}

Aufgabe<> HostAnschluss::AktiviereWieder(Gegenstelle gegenstelle) {
    const Ref ich(this);
    // One id after the other, and each is removed only after its answer. If the host dies in
    // between, that id and the rest are still there for the next restart.
    for (;;) {
        std::u16string id;
        {
            std::lock_guard halt(sperre_);
            if (gegenstelle_ != gegenstelle)
                co_return; // the next restart takes care of those that are left
            if (wiederzubelebende_.empty())
                break;
            id = *wiederzubelebende_.begin();
        }
        std::optional<Ergebnis> ergebnis;
        try {
            ergebnis = co_await AktiviereUeber(gegenstelle, id);
        } catch (const Ausnahme& e) {
            // With the connection still up, the failure belongs to this extension and is treated
            // like a negative answer. With the connection lost, the result stays empty and this
            // run ends below, without touching the id.
            if (!gegenstelle->IstGetrennt())
                ergebnis = {false, e.Nachricht()};
        }
        if (!ergebnis)
            co_return;
        if (!ergebnis->Ok)
            Notiere(Verbinde(u"„", id, u"“ liess sich nach dem Neustart nicht aktivieren: ",
                             ergebnis->Fehler.value_or(u"")));
        std::lock_guard halt(sperre_);
        // Removed after a failed activation, too; otherwise the loop would fetch the same first id
        // again and again.
        if (gegenstelle_ == gegenstelle)
            wiederzubelebende_.erase(id);
    }
    int32_t neustarts;
    {
        std::lock_guard halt(sperre_);
        // Reached only when no id is left, so a restart that itself ended in a crash isn't
        // counted. The number is copied under the lock, and the event is raised without it.
        neustarts = ++neustarts_;
    }
    Neugestartet(neustarts);
}

// Requests ---------------------------------------------------------------------------------

bool HostAnschluss::IstAngehalten() const {
    std::lock_guard halt(sperre_);
    return angehalten_;
}

bool HostAnschluss::IstBeendet() const {
    std::lock_guard halt(sperre_);
    return beendet_;
}

bool HostAnschluss::IstAktiv(std::u16string_view erweiterung) const {
    std::lock_guard halt(sperre_);
    return aktive_.contains(erweiterung);
}

bool HostAnschluss::IstVollstaendig() const {
    std::lock_guard halt(sperre_);
    return wiederzubelebende_.empty();
}

HostAnschluss::Gegenstelle HostAnschluss::Verbundene() const {
    std::lock_guard halt(sperre_);
    return gegenstelle_;
}

Aufgabe<HostAnschluss::Gegenstelle> HostAnschluss::VerbindungAsync() const {
    // This is no coroutine: the lock covers only the fetching of the task, and the caller waits
    // for it when the lock is gone.
    std::lock_guard halt(sperre_);
    return verbindung_.HoleAufgabe();
}

Aufgabe<Ergebnis> HostAnschluss::AktiviereAsync(std::u16string erweiterung) {
    const Ref ich(this);
    // Another round comes only when the host died right after its answer; BeiTrennung has then
    // replaced the promise, and the wait is for the next host. A request that fails before it is
    // answered throws and leaves the loop.
    for (;;) {
        Gegenstelle gegenstelle = co_await VerbindungAsync();
        if (auto ergebnis = co_await AktiviereUeber(gegenstelle, erweiterung))
            co_return *ergebnis;
    }
}

/// Nothing when the host died right after its answer: then that is worth nothing.
Aufgabe<std::optional<Ergebnis>> HostAnschluss::AktiviereUeber(Gegenstelle gegenstelle,
                                                               std::u16string erweiterung) {
    const Ref ich(this);
    AktivierenParameter parameter{erweiterung};
    auto ergebnis = co_await gegenstelle->FrageAsync<Ergebnis>(u"host/aktivieren", parameter);
    bool neu = false;
    {
        std::lock_guard halt(sperre_);
        // What was activated in a host that is gone has gone with it, so it must not get into
        // aktive_.
        if (gegenstelle_ != gegenstelle)
            co_return std::nullopt;
        // Only a new entry leads to the event: activating twice raises it once. After a crash
        // aktive_ is empty, so the reactivation raises it again.
        if (ergebnis.Ok)
            neu = aktive_.insert(erweiterung).second;
    }
    if (neu)
        Aktiviert(erweiterung);
    co_return ergebnis;
}

Aufgabe<> HostAnschluss::FuehreAusAsync(std::u16string befehl, std::vector<std::u16string> argumente,
                                        CancellationToken abbruch) {
    // Nothing of this object is used after this wait, so the coroutine needs no reference to it.
    auto gegenstelle = co_await VerbindungAsync();
    BefehlParameter parameter{std::move(befehl), std::move(argumente)};
    auto ergebnis = co_await gegenstelle->FrageAsync<Ergebnis>(u"befehl/ausfuehren", parameter, abbruch);
    // Here the request was answered and the command itself has failed. Trouble with the connection
    // arrives as a JsonRpcFehler from the lines above instead.
    if (!ergebnis.Ok)
        throw InvalidOperationException(ergebnis.Fehler.value_or(u"Der Befehl ist fehlgeschlagen."));
}

namespace {

/// The usable entries: each extension has its own limits and ids.
template <typename Eintrag, typename T>
std::vector<Eintrag> PruefeJeErweiterung(std::vector<Eintrag> eintraege, std::optional<T> Eintrag::*inhalt,
                                         std::vector<std::u16string>& fehler) {
    // A list of pairs keeps the extensions in the order of their first entry. The entries a1, b1,
    // a2 become the groups a with a1 and a2, and b with b1, so a2 comes before b1 in the result.
    std::vector<std::pair<std::u16string, std::vector<T>>> gruppen;
    for (Eintrag& e : eintraege) {
        // Without an extension there is nobody to name, and without content nothing to check; such
        // entries drop out with no word in fehler.
        if (e.Erweiterung.empty() || !(e.*inhalt))
            continue;
        auto gruppe = std::ranges::find_if(gruppen, [&](auto& g) { return g.first == e.Erweiterung; });
        // Inserting may move the vector's storage, so the iterator has to be the one that insert
        // returns.
        if (gruppe == gruppen.end())
            gruppe = gruppen.insert(gruppe, {e.Erweiterung, {}});
        gruppe->second.push_back(std::move(*(e.*inhalt)));
    }
    std::vector<Eintrag> gute;
    for (auto& [erweiterung, liste] : gruppen) {
        std::vector<std::u16string> gruende;
        for (T& gut : AufgabenGrenzen::Pruefe(std::move(liste), gruende))
            gute.push_back({erweiterung, std::move(gut)});
        // Reasons are appended behind what the caller already has there, each with its extension
        // in front.
        for (const std::u16string& grund : gruende)
            fehler.push_back(Verbinde(erweiterung, u": ", grund));
    }
    return gute;
}

} // namespace

Aufgabe<std::vector<AufgabenEintrag>> HostAnschluss::AufgabenAsync(std::vector<std::u16string>& fehler,
                                                                   Wahltext erweiterung,
                                                                   CancellationToken abbruch) {
    auto gegenstelle = co_await VerbindungAsync();
    ListeParameter parameter{std::move(erweiterung)};
    auto antwort = co_await gegenstelle->FrageAsync<AufgabenErgebnis>(u"aufgaben/liste", parameter, abbruch);
    // The member pointer tells the shared check where this kind of entry keeps its content; the
    // start profiles below pass theirs.
    co_return PruefeJeErweiterung(std::move(antwort.Aufgaben), &AufgabenEintrag::Aufgabe, fehler);
}

Aufgabe<std::vector<StartprofilEintrag>> HostAnschluss::StartprofileAsync(std::vector<std::u16string>& fehler,
                                                                          Wahltext erweiterung,
                                                                          CancellationToken abbruch) {
    auto gegenstelle = co_await VerbindungAsync();
    ListeParameter parameter{std::move(erweiterung)};
    auto antwort =
        co_await gegenstelle->FrageAsync<StartprofilErgebnis>(u"startprofile/liste", parameter, abbruch);
    co_return PruefeJeErweiterung(std::move(antwort.Profile), &StartprofilEintrag::Profil, fehler);
}

Aufgabe<DebugAdapterErgebnis> HostAnschluss::DebugAdapterAsync(std::u16string erweiterung,
                                                               DebugKonfiguration konfiguration,
                                                               CancellationToken abbruch) {
    DebugAdapterErgebnis ergebnis;
    // The wait for the connection is inside as well, so a host that was stopped for good also
    // yields a reason instead of an exception. Exceptions of other kinds pass through.
    try {
        auto gegenstelle = co_await VerbindungAsync();
        DebugAdapterParameter parameter{std::move(erweiterung), konfiguration.Typ, konfiguration};
        ergebnis =
            co_await gegenstelle->FrageAsync<DebugAdapterErgebnis>(u"debug/adapter", parameter, abbruch);
    } catch (const JsonRpcFehler& e) {
        co_return DebugAdapterErgebnis{{}, e.Nachricht()};
    }
    // An empty error text counts as none and is replaced by the general one, so the caller never
    // gets an empty reason here.
    if (!ergebnis.Start)
        co_return DebugAdapterErgebnis{
            {}, WennNichtLeer(ergebnis.Fehler.value_or(u"")).value_or(u"Kein Debug-Adapter.")};
    if (auto grund = DebugGrenzen::Pruefe(*ergebnis.Start); !grund.empty())
        co_return DebugAdapterErgebnis{{}, u"Der Adapter der Erweiterung ist unbrauchbar: " + grund};
    co_return ergebnis;
}

Aufgabe<std::vector<BaumKnoten>> HostAnschluss::KinderAsync(std::u16string ansicht, Wahltext knoten,
                                                            CancellationToken abbruch) {
    auto gegenstelle = co_await VerbindungAsync();
    KinderParameter parameter{std::move(ansicht), std::move(knoten)};
    co_return (co_await gegenstelle->FrageAsync<KinderErgebnis>(u"baum/kinder", parameter, abbruch)).Knoten;
}

Aufgabe<std::optional<InhaltErgebnis>> HostAnschluss::InhaltAsync(std::u16string ansicht,
                                                                  std::u16string instanz, Wahltext argument,
                                                                  CancellationToken abbruch) {
    try {
        auto gegenstelle = co_await VerbindungAsync();
        InhaltParameter parameter{std::move(ansicht), std::move(instanz), std::move(argument)};
        co_return co_await gegenstelle->FrageAsync<InhaltErgebnis>(u"ansicht/inhalt", parameter, abbruch);
    } catch (const JsonRpcFehler& e) {
        // A promise that DisposeAsync or HalteAn has failed carries the same code, so an ended or
        // stopped host also gives nothing. Errors that the host itself answers with go on to the
        // caller.
        if (e.Code() != JsonRpcFehler::Getrennt)
            throw;
    }
    co_return std::nullopt;
}

// Two empty texts are equal; without the first test, no open folder together with no trusted one
// would count as trusted. The folders are compared as plain text.
ArbeitsbereichParameter HostAnschluss::Bereich() const {
    return {WennNichtLeer(arbeitsordner_), !arbeitsordner_.empty() && arbeitsordner_ == vertrauter_};
}

void HostAnschluss::MeldeArbeitsordner(const std::u16string& ordner) {
    std::unique_lock halt(sperre_);
    arbeitsordner_ = ordner;
    // Taken under the lock, sent without it. While no host is connected the message is dropped,
    // and StarteHost passes the folder on when it starts one.
    const auto neuer = Bereich();
    halt.unlock();
    Melde(u"arbeitsbereich/geaendert", neuer);
}

void HostAnschluss::SetzeVertrauten(const std::u16string& ordner) {
    std::unique_lock halt(sperre_);
    // The state before and after is compared, as trusting a folder that isn't open changes nothing
    // for the host: with A open, going from none to B gives no message, going to A gives one.
    const auto alter = Bereich();
    vertrauter_ = ordner;
    const auto neuer = Bereich();
    halt.unlock();
    if (neuer != alter)
        Melde(u"arbeitsbereich/geaendert", neuer);
}

bool HostAnschluss::IstVertraut() const {
    std::lock_guard halt(sperre_);
    return Bereich().Vertraut;
}

// What the host asks and tells ---------------------------------------------------------------

void HostAnschluss::Behandle(Global::RpcGegenstelle& gegenstelle) {
    // The handlers live in the connection, which this object holds, so they refer back weakly.
    Schwach<HostAnschluss> schwach = this;
    auto frage = [&]<typename TP, typename TE>(
                     const char16_t* methode, Aufgabe<TE> (HostAnschluss::*antworte)(TP, CancellationToken)) {
        // Copies the weak reference and the member pointer, because the handler outlives this
        // call.
        gegenstelle.Behandle<TP, TE>(methode, [=](TP parameter, CancellationToken abbruch) {
            auto ich = schwach.Hole();
            if (!ich)
                throw ObjectDisposedException(u"HostAnschluss");
            // The reference ich ends with this return, while the task may go on; that is why
            // several of the handlers take one of their own.
            return (ich.get()->*antworte)(std::move(parameter), std::move(abbruch));
        });
    };
    // A notification has no answer, so when the object is gone it is simply dropped, where a
    // question throws.
    auto meldung = [&]<typename TP>(const char16_t* methode, void (*nimm)(HostAnschluss&, TP)) {
        gegenstelle.BeiMeldung<TP>(methode, [=](TP parameter) {
            if (auto ich = schwach.Hole())
                nimm(*ich, std::move(parameter));
        });
    };
    using Ich = HostAnschluss;
    frage(u"sprache/starten", &Ich::BeiSpracheStarten);
    frage(u"sprache/fragen", &Ich::BeiSpracheFragen);
    frage(u"einstellung/lesen", &Ich::BeiEinstellungLesen);
    frage(u"meldung/zeigen", &Ich::BeiMeldungZeigen);
    frage(u"ordner/waehlen", &Ich::BeiOrdnerWaehlen);
    frage(u"eingabe/frage", &Ich::BeiEingabeFrage);
    frage(u"ansicht/oeffnen", &Ich::BeiAnsichtOeffnen);
    frage(u"ide/befehl", &Ich::BeiIdeBefehl);
    // The plus turns the lambda into a plain function pointer, from which the parameter type can
    // be deduced; a lambda object wouldn't match. The same holds for those below.
    meldung(
        u"sprache/melden", +[](Ich& ich, SprachMeldungParameter p) {
            if (ich.SprachMelden)
                ich.SprachMelden(std::move(p));
        });
    meldung(
        u"ausgabe/schreiben", +[](Ich& ich, AusgabeParameter p) { ich.ui_->Schreibe(p.Kanal, p.Text); });
    meldung(
        u"baum/geaendert",
        +[](Ich& ich, BaumGeaendertParameter p) { ich.ui_->BaumGeaendert(p.Ansicht, p.Knoten); });
    meldung(
        u"status/setzen", +[](Ich& ich, StatusParameter p) { ich.ui_->SetzeStatus(p.Id, p.Text); });
    meldung(
        u"aufgaben/geaendert", +[](Ich& ich, AktivierenParameter p) {
            if (IstSchluessel(p.Id))
                ich.AufgabenGeaendert(p.Id);
        });
    meldung(
        u"schalter/geaendert", +[](Ich& ich, AktivierenParameter) { ich.SchalterGeaendert(); });
    meldung(
        u"ansicht/daten", +[](Ich& ich, DatenParameter p) { ich.DatenGesetzt(p); });
    meldung(
        u"kontext/setzen", +[](Ich& ich, KontextParameter p) { ich.BeiKontextSetzen(std::move(p)); });
}

Aufgabe<TextErgebnis> HostAnschluss::BeiSpracheStarten(SprachStartParameter parameter, CancellationToken) {
    const Ref ich(this);
    // The text says why the server didn't start, so the missing handler has to be reported as a
    // reason; an empty answer would mean success.
    if (!SprachStarten)
        co_return TextErgebnis{u"Tervan.Studio startet keine Sprachserver."};
    auto text = co_await SprachStarten(std::move(parameter));
    co_return TextErgebnis{text};
}

Aufgabe<JsonErgebnis> HostAnschluss::BeiSpracheFragen(SprachFrageParameter parameter,
                                                      CancellationToken abbruch) {
    const Ref ich(this);
    // Of all methods only workspace/executeCommand is passed on to a language server; the others
    // get an empty answer and no error.
    if (!SprachFragen || parameter.Methode != u"workspace/executeCommand")
        co_return JsonErgebnis();
    auto wert = co_await SprachFragen(std::move(parameter), abbruch);
    co_return JsonErgebnis{wert};
}

Aufgabe<TextErgebnis> HostAnschluss::BeiEinstellungLesen(EinstellungParameter parameter, CancellationToken) {
    // A key that is empty or too long is answered like a setting that nobody can read, with no
    // text.
    if (!EinstellungLesen || !IstSchluessel(parameter.Schluessel))
        co_return TextErgebnis();
    co_return TextErgebnis{EinstellungLesen(parameter.Schluessel)};
}

Aufgabe<TextErgebnis> HostAnschluss::BeiMeldungZeigen(MeldungParameter parameter, CancellationToken) {
    auto text = co_await ui_->ZeigeMeldungAsync(parameter.Art, parameter.Text, parameter.Knoepfe);
    co_return TextErgebnis{text};
}

Aufgabe<TextErgebnis> HostAnschluss::BeiOrdnerWaehlen(FrageParameter parameter, CancellationToken) {
    auto text = co_await ui_->WaehleOrdnerAsync(parameter.Titel);
    co_return TextErgebnis{text};
}

Aufgabe<TextErgebnis> HostAnschluss::BeiEingabeFrage(FrageParameter parameter, CancellationToken) {
    auto text = co_await ui_->FrageAsync(parameter.Titel, parameter.Vorgabe);
    co_return TextErgebnis{text};
}

Aufgabe<TextErgebnis> HostAnschluss::BeiAnsichtOeffnen(OeffnenParameter parameter, CancellationToken) {
    const Ref ich(this);
    if (!AnsichtOeffnen)
        co_return TextErgebnis();
    auto text = co_await AnsichtOeffnen(std::move(parameter));
    co_return TextErgebnis{text};
}

Aufgabe<Ergebnis> HostAnschluss::BeiIdeBefehl(BefehlParameter parameter, CancellationToken) {
    // An unknown command is an ordinary negative answer, whereas a known one that throws makes the
    // request itself fail, further below.
    if (!befehle_->Finde(parameter.Befehl))
        co_return Ergebnis{false, Verbinde(u"Der Befehl „", parameter.Befehl, u"“ ist unbekannt.")};
    auto beginne = [befehle = befehle_, parameter] {
        return befehle->AusfuehrenAsync(parameter.Befehl, parameter.Argumente);
    };
    // The command has to run in the context where this object was made, not on the thread that
    // brought the request. Its exception comes back as a value and is thrown again here, so that
    // it reaches the host.
    std::exception_ptr fehler = co_await ImKontext(heimat_, beginne);
    if (fehler)
        std::rethrow_exception(fehler);
    co_return Ergebnis{true, {}};
}

void HostAnschluss::BeiKontextSetzen(KontextParameter parameter) {
    const Json& wert = parameter.Wert;
    // Lists and objects are refused even where DatenWerte accepts them, because a context value is
    // a single one. A missing value is checked as null. What is refused is dropped silently, as a
    // notification can't be answered.
    if (!IstSchluessel(parameter.Schluessel) ||
        !DatenWerte::Pruefe(wert.IstDa() ? wert : Json(nullptr)).empty() || wert.IstListe() ||
        wert.IstObjekt())
        return;
    Kontextwert neu;
    // Whole numbers are asked for before other numbers, so 3 is stored as an integer. Null matches
    // none of the branches and leaves the value as it was constructed.
    if (auto text = wert.AlsText())
        neu = std::u16string(*text);
    else if (auto wahr = wert.AlsWahrheitswert())
        neu = *wahr;
    else if (auto ganz = wert.AlsGanzzahl())
        neu = *ganz;
    else if (auto zahl = wert.AlsZahl())
        neu = *zahl;
    KontextGesetzt(parameter.Schluessel, neu);
}

} // namespace Tervan::Studio
