/*
 * Runs the debug service against real processes: a small extension is written into the test's
 * folder, and the service starts the probe adapter that it names. The adapter and the programs it
 * asks for carry that folder in their environment, so a test can count in /proc what is left of
 * them. Lade has to come before a profile is started, because only then is the extension known.
 * The tests go through refused starts, restarts, aborts, adapters that misbehave and a connection
 * over a port.
 */
#include "app/debuggen/DebugDienst.h"

#include "app/kern/Probeoberflaeche.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Warten.h"
#include "basis/text/Text.h"

#include <filesystem>
#include <fstream>

namespace Tervan::Studio {

namespace {

/// Programs started for a test have its folder in their environment.
int Zurueckgebliebene(const std::string& ordner) {
    // An entry of /proc that is no process, or that may not be read, gives an empty text and so
    // counts as nothing.
    int zahl = 0;
    std::error_code egal;
    for (const auto& prozess : std::filesystem::directory_iterator("/proc", egal)) {
        std::ifstream datei(prozess.path() / "environ");
        const std::string umgebung{std::istreambuf_iterator<char>(datei), {}};
        zahl += umgebung.find("PROBE=" + ordner) != umgebung.npos;
    }
    return zahl;
}

// Starts the requested program as a plain child process instead of opening a terminal. The lock is
// needed because the request comes from the adapter's side while the test polls Gestartete. An
// empty command throws at `at(0)`.
struct Terminal : Probeoberflaeche {
    Aufgabe<std::optional<int32_t>>
    StarteImTerminalAsync(std::u16string, std::vector<std::u16string> befehl, std::u16string,
                          std::map<std::u16string, std::optional<std::u16string>>) override {
        Prozessstart start{.Programm = befehl.at(0), .Argumente = {befehl.begin() + 1, befehl.end()}};
        // Without this mark Zurueckgebliebene would not see the program, and one left running
        // would go unnoticed.
        start.Umgebung.emplace_back(u"PROBE", Ordner);
        std::lock_guard halt(sperre);
        programme.push_back(Neu<Prozess>(start));
        co_return programme.back()->Id();
    }
    size_t Gestartete() {
        std::lock_guard halt(sperre);
        return programme.size();
    }
    std::u16string Ordner;
    std::mutex sperre;
    std::vector<Ref<Prozess>> programme;
};

} // namespace

/// The whole road: from a start profile over the extension host to an adapter that is a program of its own.
class Dienst : public Probeordner {
protected:
    void SetUp() override {
        Probeordner::SetUp();
        ui->Ordner = ordner;
        Schreibe(u"e/p/erweiterung.json", R"({"id":"p","name":"P","version":"1","einstieg":"p.dll",
            "aktivierung":["debuggen:probe"],"beitraege":{"debugger":[{"typ":"probe","titel":"Probe"}]}})");
    }
    // The service goes first and is waited for, so that its sessions have ended before the host
    // and the folder go.
    void TearDown() override {
        dienst->DisposeAsync().Ergebnis();
        ui->programme.clear();
        host->DisposeAsync().Ergebnis();
        Probeordner::TearDown();
    }
    /// The adapter is started with these arguments.
    void Lade(const std::string& argumente, const std::string& rest = "") {
        // `argumente` is pasted in as raw JSON. `rest` lands inside the "start" object behind
        // "umgebung", so it has to begin with a comma, as `,"port":45871` does.
        const std::string programm = NachUtf8(Pfad::Verbinde(Programmordner(), u"Probeadapter"));
        Schreibe(u"e/p/p.dll", R"({"debugger":[{"typ":"probe","start":{"programm":")" + programm +
                                   R"(","argumente":)" + argumente + R"(,"umgebung":{"PROBE":")" +
                                   NachUtf8(ordner) + "\"}" + rest + "}}]}");
        // The search reads what lies in the folder, so p.dll has to be written before it.
        verwaltung->Lade(verwaltung->Suche({In(u"e")}));
        verwaltung->StarteAsync(u"").Ergebnis();
    }
    StartprofilEintrag Profil(std::u16string typ = u"probe", const char16_t* art = u"") {
        return {u"p", Startprofil{.Id = u"a",
                                  .Titel = u"A",
                                  .Programm = u"a",
                                  .Debuggen = DebugKonfiguration{std::move(typ), u"launch",
                                                                 Json::Objekt{{u"art", art}}}}};
    }
    template <typename F>
    void Warte(F&& bis) {
        // An expectation, not an assertion: after a timeout the test goes on and still ends its
        // session.
        EXPECT_TRUE(WarteBis(bis));
    }
    int Prozesse() { return Zurueckgebliebene(NachUtf8(ordner)); }

    // The members are built in this order and each takes earlier ones, so `dienst` has to stay
    // last.
    std::shared_ptr<Terminal> ui = std::make_shared<Terminal>();
    Ref<BefehlsRegister> befehle = Neu<BefehlsRegister>();
    Ref<HostAnschluss> host =
        Neu<HostAnschluss>(Pfad::Verbinde(Programmordner(), u"../host/Tervan.Studio.Host"), ui, befehle);
    Ref<ErweiterungsVerwaltung> verwaltung = Neu<ErweiterungsVerwaltung>(
        befehle, Neu<BeitragsRegister>(befehle), host, Neu<Einstellungen>(In(u"e.json")));
    Ref<Haltepunkte> punkte = Neu<Haltepunkte>();
    Ref<DebugDienst> dienst = Neu<DebugDienst>(verwaltung, punkte, ui);
};

TEST_F(Dienst, StartetEinProgrammNachDemAnderen) {
    Lade("[]");
    // Set before there is any session; the start below has to carry it to the adapter, which then
    // confirms it.
    punkte->Schalte(u"/a.c", 1);
    StartprofilEintrag ohne = Profil();
    ohne.Profil->Debuggen.reset();
    EXPECT_EQ(dienst->StarteAsync(ohne).Ergebnis(), u"Das Startprofil „A“ kann nicht debuggen.");
    EXPECT_EQ(dienst->NeuStartenAsync().Ergebnis(), u"Es wurde noch nichts gestartet.");
    EXPECT_EQ(dienst->StarteAsync(Profil(u"x")).Ergebnis(), u"Keine Erweiterung meldet den Debugger „x“ an.");

    // Not waited for, so that the second start meets one that is still under way.
    const auto start = dienst->StarteAsync(Profil());
    EXPECT_EQ(dienst->StarteAsync(Profil()).Ergebnis(), u"Eine Debug-Sitzung läuft schon.");
    EXPECT_EQ(start.Ergebnis(), std::nullopt);
    Warte([&] { return dienst->Aktive()->IstAngehalten(); });
    EXPECT_EQ(punkte->Stand(u"/a.c", 1), HaltepunktStand::Bestaetigt);
    for (int i = 0; i < 20; i++) {
        EXPECT_EQ(dienst->NeuStartenAsync().Ergebnis(), std::nullopt);
        EXPECT_EQ(dienst->Sitzungen().size(), 1u);
    }
    // The second restart overtakes the first, which has to report the abort while the second one
    // succeeds.
    const auto erster = dienst->NeuStartenAsync(), zweiter = dienst->NeuStartenAsync();
    EXPECT_EQ(erster.Ergebnis(), u"Der Start wurde abgebrochen.");
    EXPECT_EQ(zweiter.Ergebnis(), std::nullopt) << "who presses the key twice has his program";
    const auto dritter = dienst->NeuStartenAsync();
    dienst->BeendenAsync().Ergebnis();
    EXPECT_EQ(dritter.Ergebnis(), u"Der Start wurde abgebrochen.");
    EXPECT_EQ(dienst->Aktive(), nullptr);
    EXPECT_EQ(Prozesse(), 0);
}

TEST_F(Dienst, WasVorherKommtKannAbbrechen) {
    Lade("[]");
    dienst->VorStart = [](StartprofilEintrag&, CancellationToken) -> Aufgabe<DebugDienst::Wahltext> {
        co_return u"Erstellen fehlgeschlagen";
    };
    EXPECT_EQ(dienst->StarteAsync(Profil()).Ergebnis(), u"Erstellen fehlgeschlagen");
    Aufgabenquelle<> gebaut;
    // The coroutine reaches `gebaut` through the lambda object, so VorStart must not be replaced
    // while it still waits.
    dienst->VorStart = [gebaut](StartprofilEintrag&, CancellationToken) -> Aufgabe<DebugDienst::Wahltext> {
        co_await gebaut.HoleAufgabe();
        co_return std::nullopt;
    };
    const auto start = dienst->StarteAsync(Profil());
    // The end is asked for while the hook still waits. Although the hook then reports no error,
    // the start has to count as aborted.
    const auto ende = dienst->BeendenAsync();
    gebaut.Setze();
    ende.Ergebnis();
    EXPECT_EQ(start.Ergebnis(), u"Der Start wurde abgebrochen.");
    EXPECT_EQ(Prozesse(), 0);
}

TEST_F(Dienst, NichtsBleibtZurueck) {
    Lade("[]");
    for (const char16_t* art : {u"taub", u"stumm", u"stirbt", u"flut", u"fragt"}) {
        SCOPED_TRACE(NachUtf8(art));
        const auto start = dienst->StarteAsync(Profil(u"probe", art));
        // Makes sure that the end below meets a running adapter and not one that has yet to be
        // started.
        Warte([&] { return Prozesse() > 0; });
        // The start is left pending here, so this round ends a session that has not finished
        // starting. The view makes it a comparison of text, not of pointers.
        if (art != std::u16string_view(u"stumm")) {
            EXPECT_EQ(start.Ergebnis(), std::nullopt);
        }
        if (art == std::u16string_view(u"flut"))
            Warte([&] { return ui->Notizen().find(u"Zeile\n") != std::u16string::npos; });
        if (art == std::u16string_view(u"fragt"))
            Warte([&] { return ui->Gestartete() > 0; });
        if (art == std::u16string_view(u"stirbt"))
            dienst->Sitzungen().at(0)->ThreadsAsync().Ergebnis();
        const int64_t beginn = JetztMs();
        dienst->BeendenAsync().Ergebnis();
        // A generous bound: by the deadlines of DebugSitzung an end takes about 3 s for
        // "terminate", 3 s for "disconnect" and 1 s for the processes.
        EXPECT_LT(JetztMs() - beginn, 30'000);
        EXPECT_TRUE(dienst->Sitzungen().empty());
        // A program may be killed without waiting for it, so it can show up in /proc for a moment
        // longer.
        Warte([&] { return Prozesse() == 0; });
    }
}

TEST_F(Dienst, UeberEinenPort) {
    // The port stands twice, as the adapter's argument and in the start description, and both have
    // to agree.
    Lade(R"(["45871"])", R"(,"port":45871)");
    EXPECT_EQ(dienst->StarteAsync(Profil()).Ergebnis(), std::nullopt);
    Warte([&] { return ui->Notizen().find(u"Debuggen: horcht\n") != std::u16string::npos; });
    dienst->BeendenAsync().Ergebnis();
    EXPECT_EQ(Prozesse(), 0);
}

} // namespace Tervan::Studio
