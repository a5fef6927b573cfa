/*
 * Starts debug adapters, keeps the list of their sessions and ends them. A start by the user
 * reserves start_ in Starte, is prepared in StarteProfil and goes on in the pool with Verbinde,
 * which opens the connection, enters the session and starts it; child sessions come to Verbinde by
 * way of StarteKind. BeiAenderung hears of the sessions' changes, takes ended ones out and picks
 * the active one. The list, the active session and start_ change under sperre_, while listeners
 * are called after it is released. Beende cancels a start on its way, ends the sessions and waits
 * for both.
 */
#include "app/debuggen/DebugDienst.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/ImKontext.h"
#include "basis/dateien/Datei.h"
#include "basis/fehler/Meldung.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/text/Zeilenleser.h"

#include <cerrno>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace Tervan::Studio {

using namespace Global::Dap;

namespace {

constexpr size_t MaxSitzungen = 64; // debuggers may want any number beside theirs

/// Begins the work on a thread of the pool, where it goes on, too.
template <typename F>
std::invoke_result_t<F&> ImPool(F beginne) {
    // decltype doesn't run beginne; it only finds the source that fits its task. The task has to
    // be taken before quelle moves into the closure.
    decltype(QuelleFuer(beginne())) quelle;
    auto aufgabe = quelle.HoleAufgabe();
    ImHintergrund([quelle = std::move(quelle), beginne = std::move(beginne)]() mutable {
        LeiteWeiter(beginne(), quelle);
    });
    return aufgabe;
}

/// Nothing if nobody listens there.
std::optional<Deskriptor> VersucheTcp(int32_t port) {
    Deskriptor dose(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    const sockaddr_in ort{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const timeval frist{.tv_sec = 1}; // for connecting, too
    setsockopt(dose.Nummer(), SOL_SOCKET, SO_SNDTIMEO, &frist, sizeof frist);
    if (connect(dose.Nummer(), reinterpret_cast<const sockaddr*>(&ort), sizeof ort) != 0)
        return std::nullopt;
    const int ja = 1;
    setsockopt(dose.Nummer(), IPPROTO_TCP, TCP_NODELAY, &ja, sizeof ja);
    return dose;
}

/// An adapter that has just been started takes a while until it listens.
Aufgabe<Ref<Strom>> VerbindeTcp(int32_t port, Ref<Prozess> adapter, CancellationToken abbruch) {
    constexpr int64_t Geduld = 10'000, Pause = 100;
    // Tries again every 100 ms for up to 10 s. The time is checked after an attempt, so there is
    // at least one, and a started adapter that has ended cuts the waiting short.
    const int64_t bis = JetztMs() + Geduld;
    for (;;) {
        abbruch.Pruefe();
        if (auto dose = VersucheTcp(port))
            co_return Neu<Strom>(*std::move(dose));
        // errno is kept first, before the other calls in the condition can change it.
        if (const int fehler = errno; JetztMs() >= bis || (adapter && adapter->Ende().IstFertig()))
            WirfSystemfehler(fehler);
        co_await Verzoegerung(Pause);
    }
}

} // namespace

DebugDienst::DebugDienst(Ref<ErweiterungsVerwaltung> verwaltung, Ref<Haltepunkte> punkte,
                         std::shared_ptr<IStudioOberflaeche> oberflaeche, std::function<int64_t()> uhr)
    : verwaltung_(std::move(verwaltung)), punkte_(std::move(punkte)), oberflaeche_(std::move(oberflaeche)),
      ausgabe_(oberflaeche_, std::move(uhr)) {}

void DebugDienst::Aufbau() { punkte_->Geaendert += {this, &DebugDienst::BeiHaltepunkten}; }

// Start ----------------------------------------------------------------------------------------

/// Ends also when nobody goes on with the start, because its thread takes no more work.
struct DebugDienst::Startbereich {
    Selbst ich;
    ~Startbereich() {
        std::unique_lock halt(ich->sperre_);
        // Copied out before start_ goes, because Ende is set last: whoever waits for it in Beende
        // then finds start_ empty and can start anew.
        const Aufgabenquelle<> ende = ich->start_->Ende;
        ich->start_.reset();
        // SetzeStandAlle(true) falls to whoever comes last: here if no session is left, else to
        // BeiAenderung, which in turn leaves it to this as long as start_ is set.
        const bool laeuftNichts = ich->sitzungen_.empty();
        halt.unlock();
        if (laeuftNichts)
            ich->punkte_->SetzeStandAlle(true);
        ende.Setze();
    }
};

Aufgabe<DebugDienst::Wahltext> DebugDienst::Starte(Selbst ich, StartprofilEintrag eintrag,
                                                   CancellationToken abbruch) {
    if (!eintrag.Profil->Debuggen)
        co_return Tervan::Verbinde(u"Das Startprofil „", eintrag.Profil->Titel, u"“ kann nicht debuggen.");
    const Start start;
    {
        std::lock_guard halt(ich->sperre_);
        // Checked and reserved under one lock, so that of two starts at once the second is
        // refused.
        if (ich->start_ || !ich->sitzungen_.empty() || ich->geschlossen_)
            co_return u"Eine Debug-Sitzung läuft schon.";
        ich->start_ = start;
        ich->letzter_ = eintrag;
    }
    // Only after the reservation: a refused start must not clear the start_ of another.
    const Startbereich bereich{ich};
    const auto anmeldung = abbruch.BeiAbbruch([start] { start.Abbruch.BrichAb(); });
    try {
        co_return co_await StarteProfil(ich, std::move(eintrag), start.Abbruch.Token());
    } catch (const OperationCanceledException&) {
        co_return std::u16string(DebugAdapterErgebnis::Abgebrochen);
    }
}

Aufgabe<DebugDienst::Wahltext> DebugDienst::StarteProfil(Selbst ich, StartprofilEintrag eintrag,
                                                         CancellationToken abbruch) {
    const auto verlaeufe = Neu<Zeilenverlaeufe>(ich->punkte_); // the user types on while it is built
    Wahltext grund;
    if (ich->VorStart)
        grund = co_await ich->VorStart(eintrag, abbruch);
    abbruch.Pruefe();
    if (grund)
        co_return grund;
    ErweiterungsVerwaltung& verwaltung = *ich->verwaltung_;
    // Looked up only now, since VorStart gets the entry by reference and may have changed it.
    const DebugKonfiguration& konfiguration = *eintrag.Profil->Debuggen;
    const auto art = verwaltung.DebuggerArten().find(konfiguration.Typ);
    if (art == verwaltung.DebuggerArten().end())
        co_return Tervan::Verbinde(u"Keine Erweiterung meldet den Debugger „", konfiguration.Typ, u"“ an.");
    // A copy, because the map may change during the waits below and art with it.
    const std::u16string erweiterung = art->second.Erweiterung;
    co_await verwaltung.LoeseAusAsync(u"debuggen:" + konfiguration.Typ);
    if (!co_await verwaltung.AktiviereAsync(erweiterung))
        co_return Tervan::Verbinde(u"Die Erweiterung „", erweiterung, u"“ liess sich nicht aktivieren.");
    const DebugAdapterErgebnis antwort =
        co_await verwaltung.Host()->DebugAdapterAsync(erweiterung, konfiguration, abbruch);
    if (!antwort.Start)
        co_return antwort.Fehler;
    Ziel ziel{eintrag.Profil->Titel,
              antwort.Start->Konfiguration.value_or(konfiguration),
              *antwort.Start,
              {},
              verlaeufe};
    const auto verbinde = [ich, ziel, abbruch] { return Verbinde(ich, ziel, abbruch); };
    // From here on Startbereich or BeiAenderung sets it back to true, also when connecting fails.
    ich->punkte_->SetzeStandAlle(false);
    co_return co_await ImPool(verbinde);
}

Aufgabe<DebugDienst::Wahltext> DebugDienst::Verbinde(Selbst ich, Ziel ziel, CancellationToken abbruch) {
    if (ziel.Eltern && ziel.Eltern->Endet())
        co_return std::nullopt;
    Ref<Prozess> prozess;
    Ref<DapGegenstelle> adapter;
    try {
        if (!ziel.Start.Programm.value_or(u"").empty())
            prozess = ich->StarteProzess(ziel.Start);
        // With a port the adapter is reached over TCP, whether it was started here or runs
        // already; without one, over the output and input of the process.
        if (ziel.Start.Port) {
            const Ref<Strom> dose = co_await VerbindeTcp(*ziel.Start.Port, prozess, abbruch);
            adapter = Neu<DapGegenstelle>(dose, dose);
        } else {
            adapter = Neu<DapGegenstelle>(Ref<Strom>(&prozess->Ausgabe()), Ref<Strom>(&prozess->Eingabe()));
        }
    } catch (const Ausnahme& e) { // the process ends with its last reference
        co_return Tervan::Verbinde(u"Der Debug-Adapter liess sich nicht starten: ", e.Nachricht());
    }
    const auto sitzung = Neu<DebugSitzung>(ich, ziel.Name, ziel.Konfiguration, ziel.Start, adapter, prozess,
                                           ziel.Eltern, ziel.Verlaeufe);
    sitzung->Geaendert += {ich.get(), &DebugDienst::BeiAenderung};
    // Entered before it starts, so that Beende finds it however early it comes. Nimm refuses once
    // the service is closed; a child must also be taken by its parent.
    if (!ich->Nimm(sitzung) || (ziel.Eltern && !ziel.Eltern->FuegeKind(sitzung))) {
        co_await sitzung->EndeAsync(false); // whom it was for is gone
        co_return std::nullopt;
    }
    ich->Melde();
    const Wahltext grund = co_await sitzung->StarteAsync(std::move(abbruch));
    if (grund)
        co_await sitzung->EndeAsync();
    co_return grund;
}

Ref<Prozess> DebugDienst::StarteProzess(const DebugAdapterStart& start) {
    Prozessstart angaben{.Programm = *start.Programm};
    if (start.Argumente)
        for (const auto& argument : *start.Argumente)
            angaben.Argumente.push_back(argument.value_or(u""));
    if (start.Arbeitsordner && ArtVon(*start.Arbeitsordner) == Dateiart::Ordner)
        angaben.Ordner = *start.Arbeitsordner;
    if (start.Umgebung)
        angaben.Umgebung.assign(start.Umgebung->begin(), start.Umgebung->end());
    const auto prozess = Neu<Prozess>(angaben);
    const auto zeige = [&](Strom& strom) {
        StarteFaden("Adapter-Ausgabe", [ich = Ref(this), strom = Ref(&strom)] {
            Zeilenleser::LiesAlles(*strom, [&](std::u16string_view zeile) {
                ich->Schreibe(nullptr, Tervan::Verbinde(zeile, u"\n"));
            });
        });
    };
    zeige(prozess->Fehlerausgabe());
    // Without a port the standard output carries the protocol, and a second reader would take
    // bytes away from it.
    if (start.Port)
        zeige(prozess->Ausgabe());
    return prozess;
}

/// False when the studio closes.
bool DebugDienst::Nimm(const Ref<DebugSitzung>& sitzung) {
    // DisposeAsync sets geschlossen_ under the same lock before it asks for the sessions, so a
    // session is either refused here or found by Beende.
    std::lock_guard halt(sperre_);
    if (geschlossen_)
        return false;
    sitzungen_.push_back(sitzung);
    if (!aktive_)
        aktive_ = sitzung;
    return true;
}

// Child sessions ----------------------------------------------------------------------------------

void DebugDienst::StarteKind(Ref<DebugSitzung> eltern, DapStartAnfrage anfrage) {
    {
        std::lock_guard halt(sperre_);
        // Those still connecting count, too: with 60 sessions and 4 on their way the next is
        // dropped without a word.
        if (eltern->Endet() || sitzungen_.size() + size_t(verbindende_) >= MaxSitzungen)
            return;
        verbindende_++;
    }
    DebugAdapterStart start = eltern->AdapterStart;
    // Some adapters wait for their child at a port that they name.
    const auto port = anfrage.Konfiguration[u"connect"][u"port"].AlsGanzzahl<uint16_t>();
    // 0 or no number leaves the parent's port. With a port the child only connects; without one it
    // starts the parent's program once more.
    if (port.value_or(0) > 0)
        start.Port = *port;
    if (start.Port)
        start.Programm = std::nullopt;
    Ziel ziel{eltern->Name,
              {eltern->Konfiguration.Typ, std::move(anfrage.Anfrage), std::move(anfrage.Konfiguration)},
              std::move(start),
              eltern};
    ImHintergrund([ich = Ref(this), ziel = std::move(ziel)] {
        [[maybe_unused]] const auto verbunden = VerbindeKind(ich, ziel);
    });
}

bool DebugDienst::NimmTerminal() {
    constexpr int32_t MaxTerminals = 16;
    // Counts first and takes back after, so threads don't need a lock: at 15, two callers get 16
    // and 17, and the second is refused and subtracts its 1.
    const bool frei = ++terminals_ <= MaxTerminals;
    terminals_ -= !frei;
    return frei;
}

Aufgabe<> DebugDienst::VerbindeKind(Selbst ich, Ziel ziel) {
    // No token cancels a child; Beende reaches it as a session, once Nimm has entered it.
    const CancellationToken nie;
    const Wahltext grund = co_await Verbinde(ich, std::move(ziel), nie);
    {
        std::lock_guard halt(ich->sperre_);
        ich->verbindende_--;
    }
    if (grund)
        ich->Schreibe(nullptr,
                      Tervan::Verbinde(u"Die Kind-Sitzung liess sich nicht starten: ", *grund, u"\n"));
}

// End ------------------------------------------------------------------------------------------------

Aufgabe<> DebugDienst::Beende(Selbst ich) {
    std::optional<Start> start;
    {
        std::lock_guard halt(ich->sperre_);
        start = ich->start_;
    }
    if (start)
        start->Abbruch.BrichAb();
    // Some may have joined while the others ended.
    for (auto sitzungen = ich->Sitzungen(); !sitzungen.empty(); sitzungen = ich->Sitzungen()) {
        std::vector<Aufgabe<>> enden;
        // All are asked before the first is waited for, so they end side by side.
        for (const auto& sitzung : sitzungen)
            enden.push_back(sitzung->EndeAsync());
        for (const auto& ende : enden)
            co_await ende;
    }
    // Only when Startbereich is through is start_ free for the next start.
    if (start)
        co_await start->Ende.HoleAufgabe();
}

Aufgabe<> DebugDienst::DisposeAsync() {
    {
        std::lock_guard halt(sperre_);
        geschlossen_ = true;
    }
    return BeendenAsync();
}

Aufgabe<DebugDienst::Wahltext> DebugDienst::StarteNeu(Selbst ich) {
    std::optional<StartprofilEintrag> letzter;
    {
        std::lock_guard halt(ich->sperre_);
        letzter = ich->letzter_;
    }
    if (!letzter)
        co_return u"Es wurde noch nichts gestartet.";
    // BeendenAsync raises enden_ at once, and the number is noted before waiting. If it was 3,
    // ende is 4; another restart or end meanwhile makes it 5, and this one gives up, so that only
    // the last request counts.
    const auto beendet = ich->BeendenAsync();
    const int32_t ende = ich->enden_;
    co_await beendet;
    if (ende != ich->enden_)
        co_return std::u16string(DebugAdapterErgebnis::Abgebrochen);
    co_return co_await ich->StarteAsync(*letzter);
}

// Changes ----------------------------------------------------------------------------------------------

Ref<DebugSitzung> DebugDienst::Aktive() const {
    std::lock_guard halt(sperre_);
    return aktive_;
}

bool DebugDienst::WendeZuStehender() {
    std::lock_guard halt(sperre_);
    const Ref<DebugSitzung> steht = Stehende();
    // The active one keeps its place if it stands itself.
    if (!steht || (aktive_ && aktive_->IstAngehalten()))
        return false;
    aktive_ = steht;
    return true;
}

/// Under the lock. Null if all run.
Ref<DebugSitzung> DebugDienst::Stehende() const {
    const auto ort = std::ranges::find_if(
        sitzungen_, &DebugSitzung::IstAngehalten, [](auto& s) -> auto& { return *s; });
    return ort == sitzungen_.end() ? nullptr : *ort;
}

std::vector<Ref<DebugSitzung>> DebugDienst::Sitzungen() const {
    std::lock_guard halt(sperre_);
    return sitzungen_;
}

bool DebugDienst::IstGeschlossen() const {
    std::lock_guard halt(sperre_);
    return geschlossen_;
}

void DebugDienst::BeiHaltepunkten(const std::u16string& datei) {
    // Goes over a copy, so the lock is free while the sessions are called.
    for (const auto& sitzung : Sitzungen())
        sitzung->SendeHaltepunkte(datei);
}

void DebugDienst::BeiAenderung(DebugSitzung& sitzung) {
    const Sitzungszustand zustand = sitzung.Zustand();
    bool letzte = false;
    {
        std::lock_guard halt(sperre_);
        if (zustand == Sitzungszustand::Beendet) {
            std::erase(sitzungen_, &sitzung);
            if (aktive_ == &sitzung)
                aktive_ = nullptr;
            letzte = sitzungen_.empty() && !start_;
        } else if (zustand == Sitzungszustand::Angehalten) {
            aktive_ = &sitzung;
        }
        // Reached when the active one has ended: a standing session is preferred, else the oldest
        // takes over. If 3 ends while 1 runs and 2 stands, 2 becomes active.
        if (!aktive_ && !sitzungen_.empty()) {
            const Ref<DebugSitzung> steht = Stehende();
            aktive_ = steht ? steht : sitzungen_.front();
        }
    }
    if (letzte)
        punkte_->SetzeStandAlle(true);
    Melde();
}

void DebugDienst::Melde() {
    Geaendert.FuerJeden([this](const auto& handler) {
        // Each handler is caught by itself, so a failing one neither keeps the others from hearing
        // of it nor breaks off the caller's work.
        try {
            handler();
        } catch (...) {
            Schreibe(nullptr, Tervan::Verbinde(u"Fehler beim Melden: ",
                                               Beschreibe(std::current_exception()).Nachricht, u"\n"));
        }
    });
}

bool DebugDienst::GiltFuer(const std::u16string& typ, std::u16string_view datei) const {
    const auto art = verwaltung_->DebuggerArten().find(typ);
    // A debugger that is unknown or names no languages takes every file; otherwise the file's
    // language must be known and on its list.
    if (art == verwaltung_->DebuggerArten().end() || art->second.Beitrag.Sprachen.empty())
        return true;
    const SprachBeitrag* sprache = verwaltung_->Sprachen()->NachPfad(datei);
    const auto& sprachen = art->second.Beitrag.Sprachen;
    return sprache && std::ranges::find(sprachen, sprache->Id) != sprachen.end();
}

} // namespace Tervan::Studio
