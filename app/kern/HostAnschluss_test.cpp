/*
 * Runs a HostAnschluss against the program Probehost and checks both directions: requests to the
 * host, and what the studio answers when the host asks. The fixture wires the host to a test
 * surface, an empty command register and a clock the tests can move. Its event handlers note
 * restarts and the final stop, and Toete waits on these notes after killing the host. Tests write
 * small files into the test folder before the step they are meant to influence.
 */
#include "app/kern/HostAnschluss.h"

#include "app/kern/Probeoberflaeche.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Testfehler.h"
#include "basis/proben/Warten.h"
#include "basis/zahlen/Zahl.h"

#include <thread>

namespace Tervan::Studio {

class HostTest : public Probeordner {
protected:
    // The handlers are attached before Starte, so no restart can slip past them.
    // StirbtAuchBeimWiederbeleben calls this again by hand for a new host.
    void SetUp() override {
        Probeordner::SetUp();
        host->Neugestartet += [this](int32_t n) { neustarts = n; };
        host->HostAngehalten += [this] { angehalten = true; };
    }
    void TearDown() override {
        host->DisposeAsync().Ergebnis();
        Probeordner::TearDown();
    }

    void Starte() { host->StarteAsync({{.Id = u"a"}}, ordner).Ergebnis(); }
    /// What the studio answers to the host.
    std::string Frage(std::u16string methode, std::string_view parameter) {
        // KinderAsync carries the question, and the studio's answer is the text of the first
        // child; without a child, at(0) throws and the test fails.
        return NachUtf8(host->KinderAsync(std::move(methode), VonUtf8(parameter)).Ergebnis().at(0).Text);
    }
    void Melde(std::u16string methode, std::string_view parameter) {
        host->KinderAsync(u"!" + methode, VonUtf8(parameter)).Ergebnis();
    }
    template <typename F>
    static bool Bald(F bedingung) {
        return WarteBis(bedingung);
    }
    // Reads the counter before the kill, since a quick restart could otherwise be over before the
    // wait begins. The wait relies on each restart reporting a larger number than the last; a host
    // that has given up ends it through angehalten.
    void Toete() {
        int32_t vorher = neustarts;
        EXPECT_THROW(host->FuehreAusAsync(u"stirb", {}).Ergebnis(), Global::JsonRpcFehler);
        EXPECT_TRUE(Bald([&] { return neustarts > vorher || angehalten; }));
    }

    std::shared_ptr<Probeoberflaeche> ui = std::make_shared<Probeoberflaeche>();
    Ref<BefehlsRegister> befehle = Neu<BefehlsRegister>();
    // The clock given to host adds takt at each reading: with 0 time stands still until a test
    // sets zeit, with 40'000 each reading is 40 seconds after the one before.
    std::atomic<int64_t> zeit = 0, takt = 0;
    std::atomic<int32_t> neustarts = 0;
    std::atomic<bool> angehalten = false;
    // Declared last because it is built from ui and befehle, and so that it is destroyed before
    // them and before the clock.
    Ref<HostAnschluss> host = Neu<HostAnschluss>(Pfad::Verbinde(Programmordner(), u"Probehost"), ui, befehle,
                                                 [this] { return zeit += takt; });
};

TEST_F(HostTest, AnfragenWartenAufDenStart) {
    // Asked before the start, the request must stay open and not fail; Starte then lets it finish.
    auto aktiv = host->AktiviereAsync(u"a");
    EXPECT_FALSE(aktiv.IstFertig());
    Starte();
    EXPECT_TRUE(aktiv.Ergebnis().Ok && host->IstAktiv(u"a"));
    // A refused activation is a normal result with Fehler set, while a failing command throws.
    EXPECT_EQ(host->AktiviereAsync(u"nein").Ergebnis().Fehler, u"mag nicht");
    host->FuehreAusAsync(u"gut", {}).Ergebnis();
    EXPECT_EQ(Fehlertext([&] { host->FuehreAusAsync(u"x", {}).Ergebnis(); }),
              "InvalidOperationException: schlecht");
    EXPECT_TRUE(Bald([&] { return ui->Notizen() == u"Erweiterungs-Host: geladen: 1\r\n"; }));
}

TEST_F(HostTest, LebtWeiterNachAbstuerzen) {
    Starte();
    host->AktiviereAsync(u"a").Ergebnis();
    host->AktiviereAsync(u"b").Ergebnis();
    // Attached after the first two activations, so it sees those repeated after a crash. Even for
    // the last of them the host must not yet count as complete; that is expected once the restart
    // has been reported.
    host->Aktiviert += [this](const std::u16string& id) {
        EXPECT_FALSE(host->IstVollstaendig()) << "who asks now gets only what " << NachUtf8(id) << " knows";
    };
    Toete();
    EXPECT_TRUE(host->IstAktiv(u"a") && host->IstAktiv(u"b") && host->IstVollstaendig());
    zeit = 30'000;
    Toete();
    // The crash at 0 is now 60'001 ms old and no longer counts, which leaves two.
    zeit = 60'001; // the first one is forgotten
    Toete();
    EXPECT_FALSE(host->IstAngehalten());
    EXPECT_TRUE(host->IstAktiv(u"a") && host->IstAktiv(u"b"));
    // The crash at 30'000 is exactly 60'000 ms old and still counts; with those at 60'001 and
    // 90'000 that makes three, and the host stays down.
    zeit = 90'000;
    Toete();
    EXPECT_TRUE(host->IstAngehalten());
    std::u16string text = u"Der Erweiterungs-Host wurde nach 3 Abstürzen angehalten.";
    EXPECT_EQ(Fehlertext([&] { host->AktiviereAsync(u"a").Ergebnis(); }), "JsonRpcFehler: " + NachUtf8(text));
    // Asking a stopped host for content gives nothing instead of throwing as AktiviereAsync does.
    EXPECT_EQ(host->InhaltAsync(u"v", u"i", {}).Ergebnis(), std::nullopt);
    EXPECT_TRUE(ui->Notizen().ends_with(u"Fehler: " + text + u"\n"));
}

TEST_F(HostTest, StirbtAuchBeimWiederbeleben) {
    for (std::u16string wann : {u"laden1", u"b1"}) {
        Starte();
        for (auto id : {u"a", u"b", u"c"})
            host->AktiviereAsync(id).Ergebnis();
        // Written after the three activations, so it can affect the revival but not the first
        // start. One restart must be reported all the same, with all three active again.
        Schreibe(wann, "");
        Toete();
        EXPECT_EQ(neustarts, 1);
        for (auto id : {u"a", u"b", u"c"})
            EXPECT_TRUE(host->IstAktiv(id));
        TearDown();
        neustarts = 0;
        // A disposed host can't serve the next round. The new one must be in place before SetUp,
        // which attaches the handlers to it; after the last round it is never started, just
        // disposed by the final TearDown.
        host = Neu<HostAnschluss>(Pfad::Verbinde(Programmordner(), u"Probehost"), ui, befehle);
        SetUp();
    }
}

TEST_F(HostTest, StirbtIrgendwann) {
    // The fixed seed repeats the same numbers in each run, though the timing of threads still
    // varies.
    std::minstd_rand zufall(7);
    takt = 40'000; // never three in a minute
    Schreibe(u"dauer", "1");
    auto start = host->StarteAsync({{.Id = u"a"}}, ordner);
    std::vector<Aufgabe<Ergebnis>> aktivierungen;
    for (int i = 0; i < 100; i++) {
        Schreibe(u"dauer", std::to_string(zufall() % 3000));
        // Ten ids take turns, so each is asked for ten times, often while earlier requests are
        // still open.
        aktivierungen.push_back(host->AktiviereAsync(u"e" + ZahlText(i % 10)));
        std::this_thread::sleep_for(std::chrono::microseconds(zufall() % 3000));
    }
    Loesche(In(u"dauer"));
    // Fulfilled or failed, each activation has to end; none may hang because the host died under
    // it.
    EXPECT_TRUE(
        Bald([&] { return std::ranges::all_of(aktivierungen, [](auto& a) { return a.IstFertig(); }); }));
    EXPECT_TRUE(Bald([&] { // the last deaths may still come
        auto a = host->AktiviereAsync(u"a");
        // Warte and Stand are used because Ergebnis would throw on a failed attempt, and here a
        // failure just means trying again.
        a.Warte();
        return a.Stand() == Aufgabenstand::Erfuellt;
    }));
    ASSERT_FALSE(host->IstAngehalten());
    // An activation once reported as fulfilled must outlast later crashes; failed ones promise
    // nothing.
    for (int i = 0; i < 100; i++)
        if (aktivierungen[i].Stand() == Aufgabenstand::Erfuellt) {
            EXPECT_TRUE(Bald([&] { return host->IstAktiv(u"e" + ZahlText(i % 10)); })) << i;
        }
    EXPECT_EQ(start.Stand(), Aufgabenstand::Erfuellt);
}

TEST_F(HostTest, StartFehler) {
    auto fehlt = Neu<HostAnschluss>(u"/gibt/es/nicht", ui, befehle);
    // This request waits for a start that fails, and must get the same kind of error as the start
    // itself.
    auto wartet = fehlt->AktiviereAsync(u"a");
    EXPECT_THROW(fehlt->StarteAsync({}, u"").Ergebnis(), IOException);
    EXPECT_THROW(wartet.Ergebnis(), IOException);
    // TearDown disposes just the fixture's host, so this one is ended here.
    fehlt->DisposeAsync().Ergebnis();
}

TEST_F(HostTest, AntwortetDemHost) {
    // Hands the value back unchanged, so the differing answers to hover and executeCommand below
    // come from the host connection and not from this handler.
    host->SprachFragen = [](SprachFrageParameter p, CancellationToken) -> Aufgabe<Json> { co_return p.Wert; };
    host->EinstellungLesen = [](const std::u16string& s) { return Wahltext(s); };
    // The co_return is never reached but makes the lambda a coroutine, so the exception ends up in
    // the task and is not thrown at the call.
    befehle->Registriere({u"kaputt", u"", u"", u"", [](auto) -> Aufgabe<> {
                              throw IOException(u"weg");
                              co_return;
                          }});
    Starte();
    EXPECT_EQ(Frage(u"sprache/starten", R"({"sprache":"c"})"),
              R"({"text":"Tervan.Studio startet keine Sprachserver."})");
    EXPECT_EQ(Frage(u"sprache/fragen", R"({"methode":"textDocument/hover","wert":1})"), "{}");
    EXPECT_EQ(Frage(u"sprache/fragen", R"({"methode":"workspace/executeCommand","wert":1})"),
              R"({"wert":1})");
    EXPECT_EQ(Frage(u"einstellung/lesen", R"({"schluessel":"s"})"), R"({"text":"s"})");
    // With 257 characters the key is refused before the handler, which would have echoed it.
    EXPECT_EQ(Frage(u"einstellung/lesen", R"({"schluessel":")" + std::string(257, 'x') + "\"}"), "{}");
    EXPECT_EQ(Frage(u"meldung/zeigen", R"({"art":2,"text":"T","knoepfe":["A","B"]})"), R"({"text":"B"})");
    EXPECT_EQ(Frage(u"meldung/zeigen", R"({"art":"Fehler","text":"T"})"), "{}");
    // An empty input is still an answer and differs from "{}", which stands for none.
    EXPECT_EQ(Frage(u"eingabe/frage", R"({"titel":"T"})"), R"({"text":""})");
    EXPECT_EQ(Frage(u"ansicht/oeffnen", "{}"), "{}");
    EXPECT_EQ(Frage(u"ide/befehl", R"({"befehl":"x"})"),
              R"({"ok":false,"fehler":"Der Befehl „x“ ist unbekannt."})");
    // An unknown command is answered with ok false, but one that throws reaches the asker as an
    // error.
    EXPECT_TRUE(Fehlertext([&] { Frage(u"ide/befehl", R"({"befehl":"kaputt"})"); }).find("weg") !=
                std::string::npos);
    EXPECT_TRUE(ui->Notizen().ends_with(u"Fehler: T\nFehler: T\n"));
}

TEST_F(HostTest, HoertDenHost) {
    std::vector<Kontextwert> werte;
    host->KontextGesetzt += [&](const std::u16string&, const Kontextwert& wert) { werte.push_back(wert); };
    Starte();
    // Of seven values five arrive: null as the empty value, while the list and the object are
    // dropped, as is the empty key after the loop.
    for (auto wert : {"null", "1.5", "2", "\"t\"", "true", "[]", "{}"})
        Melde(u"kontext/setzen", std::string(R"({"schluessel":"k","wert":)") + wert + "}");
    Melde(u"kontext/setzen", R"({"schluessel":"","wert":1})");
    Melde(u"status/setzen", R"({"id":"s","text":"T"})");
    Melde(u"baum/geaendert", R"({"ansicht":"b"})");
    // Compared without polling, which relies on Melde returning after its message was handled.
    EXPECT_EQ(werte, (std::vector<Kontextwert>{{}, 1.5, 2, u"t", true}));
    EXPECT_NE(ui->Notizen().find(u"s: T\nb: alles\n"), std::u16string::npos); // stderr may come behind it
}

TEST_F(HostTest, PrueftWasErweiterungenAnbieten) {
    // Five entries give two tasks and one error: x and y may use the same id, the repeat within x
    // is refused, and the two incomplete entries drop out silently.
    Schreibe(u"liste", R"({"aufgaben":[
        {"erweiterung":"x","aufgabe":{"id":"a","titel":"A","gruppe":"testen","programm":"p","argumente":[]}},
        {"erweiterung":"y","aufgabe":{"id":"a","titel":"A","gruppe":"testen","programm":"p"}},
        {"erweiterung":"x","aufgabe":{"id":"a","titel":"A","gruppe":"testen","programm":"p"}},
        {"erweiterung":"x"}, {"aufgabe":{"id":"b"}}], "profile":[{"erweiterung":"x","profil":{"id":"p","titel":"P","programm":"p"}}]})");
    Starte();
    std::vector<std::u16string> fehler;
    EXPECT_EQ(host->AufgabenAsync(fehler, u"liste").Ergebnis().size(), 2u);
    ASSERT_EQ(fehler.size(), 1u);
    EXPECT_TRUE(fehler[0].starts_with(u"x: Aufgabe „a“ ist unbrauchbar"));
    EXPECT_EQ(host->StartprofileAsync(fehler, u"liste").Ergebnis().size(), 1u);
    // A command that fails throws; fehler is for single unusable entries.
    EXPECT_THROW(host->AufgabenAsync(fehler, u"fehlt").Ergebnis(), Global::JsonRpcFehler);

    // The answer wanted from the extension travels in the request's own JSON, so each check below
    // picks what the studio has to judge.
    auto adapter = [&](std::string_view antwort) {
        return host->DebugAdapterAsync(u"x", {u"clr", u"launch", Json::Lies(antwort)}).Ergebnis();
    };
    EXPECT_EQ(adapter(R"({"start":{"programm":"gdb","argumente":[]}})").Start->Programm, u"gdb");
    EXPECT_EQ(adapter(R"({"start":{"port":0}})").Fehler,
              u"Der Adapter der Erweiterung ist unbrauchbar: ungültiger Port");
    // An empty error text is replaced by a general one, so the user doesn't face a blank message.
    EXPECT_EQ(adapter(R"({"fehler":""})").Fehler, u"Kein Debug-Adapter.");
}

} // namespace Tervan::Studio
