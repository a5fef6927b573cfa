/*
 * Tests the language service against a helper server that runs as a real process. The fixture
 * builds the service with a clock that the tests set, a UI double and one document, and it records
 * state changes and server messages. Starte launches the server; Melde then makes it send a
 * notification to the studio, and Frage makes it send a request and returns the studio's answer.
 * Results come in asynchronously, so the records are guarded by sperre and the tests poll them
 * with Bald. Helpers that talk to the server use Kunde(u"p") without a check and need a running
 * server.
 */
#include "app/kern/SprachDienste.h"

#include "app/kern/HostAnschluss.h"
#include "app/kern/Probeoberflaeche.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Warten.h"
#include "basis/prozesse/Umgebung.h"

#include <gtest/gtest.h>

#include <random>
#include <thread>

namespace Tervan::Studio {

class SprachTest : public Probeordner {
protected:
    SprachTest() {
        // Subscribed before any test body runs, so that no state of the first start is missed.
        dienste->ZustandGeaendert +=
            [this](const std::u16string& sprache, const std::u16string& zustand, auto&) {
                std::lock_guard halt(sperre);
                zustaende += sprache + u" " + zustand + u"\n";
            };
        dienste->Gemeldet += [this](const std::u16string&, const std::u16string& methode, const Json& wert) {
            std::lock_guard halt(sperre);
            gemeldet.push_back({methode, wert});
        };
    }
    // Waits for the end, because the handlers capture this fixture and may not run once its
    // members are gone. One test has already disposed of the service by then, so a second call has
    // to do no harm.
    ~SprachTest() override { dienste->DisposeAsync().Ergebnis(); }

    // The condition may run many times before it holds, so it has to bear repetition. False means
    // that the waiting was given up.
    template <typename F>
    static bool Bald(F bedingung) {
        return WarteBis(bedingung);
    }
    SprachStartParameter Angaben(std::vector<std::u16string> argumente = {}) {
        return {.Erweiterung = u"e",
                .Sprache = u"p",
                .Programm = Pfad::Verbinde(Programmordner(), u"Probesprachserver"),
                .Argumente = std::move(argumente)};
    }
    void Starte(std::vector<std::u16string> argumente = {}) {
        // No value means that the start was accepted. The client may appear only later, hence the
        // second wait.
        EXPECT_EQ(dienste->StarteAsync(Angaben(std::move(argumente))).Ergebnis(), std::nullopt);
        EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
    }
    // Compares the whole history since the fixture was built, so each expectation repeats the
    // earlier lines, and an extra change fails the test as well.
    bool HatZustaende(std::u16string_view erwartet) {
        return Bald([&] {
            std::lock_guard halt(sperre);
            return zustaende == erwartet;
        });
    }
    /// The document as the server has it.
    std::u16string TextBeimServer() {
        // The server answers with a notification of its own, which the subscription in the
        // constructor puts into gemeldet.
        dienste->Kunde(u"p")->Melde(u"probe/text", Json(Json::Objekt{{u"uri", dokument->Uri}}));
        std::u16string text;
        EXPECT_TRUE(Bald([&] {
            std::lock_guard halt(sperre);
            if (gemeldet.empty())
                return false;
            // The question mark tells an answer without text from an empty document.
            text = gemeldet.back().Wert[u"text"].AlsText().value_or(u"?");
            // Emptied, so that the next call waits for a new answer. An entry left by something
            // else would be taken for the answer here, which is why some tests clear the list
            // before they call this.
            gemeldet.clear();
            return true;
        }));
        return text;
    }
    /// What the studio answers to the server.
    std::string Frage(const char16_t* methode, std::string_view wert) {
        // The helper server sends the named request to the studio and returns what it was answered
        // as the result of its command.
        Json frage = Json::Objekt{{u"methode", methode}, {u"wert", Json::Lies(wert)}};
        return dienste->Kunde(u"p")
            ->FrageRohAsync(u"workspace/executeCommand", frage, {})
            .Ergebnis()
            .Schreibe();
    }
    void Melde(const char16_t* methode, Json wert) {
        dienste->Kunde(u"p")->Melde(u"probe/melde",
                                    Json(Json::Objekt{{u"methode", methode}, {u"wert", wert}}));
    }

    std::mutex sperre;
    std::u16string zustaende;
    std::vector<Json::Mitglied> gemeldet;
    // In milliseconds. Atomic, since the service may read the clock on another thread while a test
    // sets it.
    std::atomic<int64_t> zeit = 0;
    std::shared_ptr<Probeoberflaeche> ui = std::make_shared<Probeoberflaeche>();
    Ref<DiagnosenSammlung> diagnosen = Neu<DiagnosenSammlung>();
    // Stands after zeit, ui and diagnosen because it is built with them. Members are destroyed in
    // reverse, so they also outlast it.
    Ref<SprachDienste> dienste = Neu<SprachDienste>(ui, diagnosen, [this] { return zeit.load(); });
    Ref<LspDokument> dokument = Neu<LspDokument>(u"file:///a.p", u"p", u"ab\r\ncd");
};

TEST_F(SprachTest, SagtObDerOrdnerGelesenIst) {
    Starte();
    auto melde = [&](const char16_t* vorgang, std::string_view stand) {
        Melde(u"$/progress", Json::Objekt{{u"token", vorgang}, {u"value", Json::Lies(stand)}});
    };
    melde(u"i", R"({"kind":"begin","title":"indexing"})");
    EXPECT_TRUE(Bald([&] { return dienste->LiestOrdner(u"p"); }));
    // A second piece of work begins and ends while the first still runs. Its title doesn't start
    // with "index", so its end must not finish the reading.
    melde(u"l", R"({"kind":"begin","title":"lint"})");
    melde(u"l", R"({"kind":"end"})");
    melde(u"i", R"({"kind":"report","percentage":40})");
    // The 40 % were sent after the lint messages, so once they show, those have been dealt with
    // and the next line needs no waiting.
    EXPECT_TRUE(Bald([&] { return ui->Notizen().ends_with(u"Ordner wird gelesen: 40 %\n"); }));
    EXPECT_TRUE(dienste->LiestOrdner(u"p"));
    melde(u"i", R"({"kind":"end"})");
    EXPECT_TRUE(Bald([&] { return !dienste->LiestOrdner(u"p"); }));
}

TEST_F(SprachTest, DokumenteUeberlebenAbstuerze) {
    // Opened while no server runs: the service has to remember the document and hand it over at
    // the start.
    dienste->Oeffne(dokument);
    Starte();
    EXPECT_EQ(TextBeimServer(), u"ab\r\ncd");
    // The text "stirb" makes the helper server crash. The clock is set first, so the crash falls
    // at the given time. Taking the five characters out again restores "ab\r\ncd", which the next
    // server has to receive.
    auto toete = [&](int64_t wann) {
        zeit = wann;
        dokument->Aendere(0, 0, u"stirb");
        dienste->Aendere(dokument);
        dokument->Aendere(0, 5, u""); // sent with the next opening, and not once more
    };
    toete(0);
    EXPECT_TRUE(HatZustaende(u"p startet\np bereit\np startet\np neugestartet\n"));
    // The removal already went out with the opening, so this call has nothing left to send. Sent
    // twice, it would cut five more characters from the server's text.
    dienste->Aendere(dokument);
    EXPECT_EQ(TextBeimServer(), u"ab\r\ncd");
    toete(1'000);
    EXPECT_TRUE(HatZustaende(u"p startet\np bereit\np startet\np neugestartet\np startet\np neugestartet\n"));
    // Crashes at 0, 1,000 and 60,000 ms are three within 60 s, with the boundary included, so the
    // server stays halted instead of being started a third time.
    toete(60'000); // the first one counts still
    EXPECT_TRUE(HatZustaende(
        u"p startet\np bereit\np startet\np neugestartet\np startet\np neugestartet\np angehalten\n"));
    EXPECT_EQ(dienste->Kunde(u"p"), nullptr);
    const std::u16string absturz = u"Sprache: p: Der Sprachserver ist abgestürzt und wird neu gestartet.\r\n";
    EXPECT_EQ(ui->Notizen(),
              absturz + absturz +
                  u"Sprache: p: Der Sprachserver ist 3-mal in 60 s abgestürzt und bleibt angehalten.\r\n");
    // A restart by hand works even after the halt, and the document is opened again with it.
    dienste->NeuStartenAsync(u"p").Ergebnis();
    EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
    EXPECT_EQ(TextBeimServer(), u"ab\r\ncd");
}

/// What was written beside the editors is opened for the server until it has read it, unless the user does
/// so.
TEST_F(SprachTest, LaesstGeschriebeneDateienLesen) {
    Schreibe(u"b.p", "neu");
    auto host = Neu<HostAnschluss>(u"/gibt-es-nicht", ui, Neu<BefehlsRegister>());
    auto sprachen = Neu<SprachRegister>();
    Manifest manifest{.Id = u"e"};
    // The ending is what ties b.p to the language. Nobody claims "txt", so b.txt is passed over
    // below.
    manifest.Beitraege.Sprachen = {{.Id = u"p", .Name = u"Probe", .Endungen = {u"p"}}};
    sprachen->Trage(manifest);
    dienste->Verbinde(*host, sprachen);
    Starte();
    // Sets what the helper server answers to a hover question from now on; "schweig" makes it give
    // no answer.
    const auto antworte = [&](const Json& wert) {
        dienste->Kunde(u"p")->Melde(u"probe/antwort",
                                    Json(Json::Objekt{{u"methode", u"textDocument/hover"}, {u"wert", wert}}));
    };
    // Asks again at each poll and compares the latest answer. The list holds the texts of all
    // openings so far in order, including documents that were closed since.
    const auto kennt = [&](const Json& texte) {
        return Bald([&] {
            dienste->Kunde(u"p")->Melde(u"probe/geoeffnete", Json());
            std::lock_guard halt(sperre);
            return !gemeldet.empty() && gemeldet.back().Wert == texte;
        });
    };
    // Only the first of the three can show up: the second doesn't exist and the third has no
    // language.
    dienste->MerkeGeschriebene({In(u"b.p"), In(u"gibt-es-nicht.p"), In(u"b.txt")});
    dienste->LasseLesenAsync(u"p").Ergebnis();
    EXPECT_TRUE(kennt(Json::Liste{u"neu"}));

    antworte(u"schweig");
    Schreibe(u"b.p", "neuer");
    dienste->MerkeGeschriebene({In(u"b.p")});
    // The second call comes while the first still waits for the silent server. Both have to stay
    // unfinished, yet "neuer" may be opened only once.
    const auto gelesen = dienste->LasseLesenAsync(u"p"), spaeter = dienste->LasseLesenAsync(u"p");
    EXPECT_TRUE(kennt(Json::Liste{u"neu", u"neuer"}));
    EXPECT_FALSE(gelesen.IstFertig() || spaeter.IstFertig());
    // The user opens the same file while the service has it open for reading. The server has to
    // end up with the typed text, not with the one on disk.
    dokument = Neu<LspDokument>(Dateiuri::Von(In(u"b.p")), u"p", u"getippt");
    dienste->Oeffne(dokument);
    antworte(Json());
    spaeter.Ergebnis();
    EXPECT_TRUE(kennt(Json::Liste{u"neu", u"neuer", u"getippt"}));
    // TextBeimServer takes the last entry, which would still be a list from the polling above.
    gemeldet.clear();
    EXPECT_EQ(TextBeimServer(), u"getippt");
}

/// Settings and build data let clangd start programs: those of another folder need trust of their own.
TEST_F(SprachTest, VertrauenGiltNurEinemOrdner) {
    const auto in = [this](std::u16string_view name) { // without links
        return EchterPfad(ordner) + u"/" + std::u16string(name);
    };
    // One .clangd lies above all the folders. Besides it, eigen and gebaut have build data and
    // fremd has settings, while leer has nothing of its own.
    Schreibe(u"w/.clangd", "");
    Schreibe(u"w/eigen/compile_flags.txt", "");
    Schreibe(u"w/fremd/.clangd", "");
    Schreibe(u"w/gebaut/build/compile_commands.json", "");
    // True if the server would read nothing foreign for this file. Each call replaces the
    // document, since the settings and build data around it are looked up when it is created.
    const auto erfaehrt = [&](std::u16string_view datei) {
        dienste->Schliesse(dokument);
        dokument = Neu<LspDokument>(Dateiuri::Von(in(datei)), u"p", u"", Baudaten::SucheUmfeld(in(datei)));
        dienste->Oeffne(dokument);
        return dienste->Kunde(u"p")->LiestFremdes(*dokument).empty();
    };
    const auto starte = [&](std::u16string argument, const Json& optionen) {
        SprachStartParameter angaben = Angaben({std::move(argument)});
        angaben.Optionen = optionen;
        EXPECT_EQ(dienste->StarteAsync(angaben).Ergebnis(), std::nullopt);
        EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
    };
    dienste->SetzeArbeitsordner(in(u"w/eigen"));
    starte(u"--enable-config=true", {});
    EXPECT_TRUE(erfaehrt(u"w/eigen/tief/a.c"));
    // Only w/.clangd applies to w/leer, and it lies above the working folder w/eigen too, so it
    // isn't foreign.
    EXPECT_TRUE(erfaehrt(u"w/leer/a.c"));
    // The build data in w/gebaut/build and the settings in w/fremd apply to these files but not to
    // w/eigen, so both count as foreign.
    EXPECT_FALSE(erfaehrt(u"w/gebaut/a.c"));
    EXPECT_FALSE(erfaehrt(u"w/fremd/tief/a.c"));
    gemeldet.clear();
    dienste->Kunde(u"p")->Melde(u"probe/geoeffnete", Json());
    EXPECT_TRUE(Bald([&] {
        std::lock_guard halt(sperre);
        return !gemeldet.empty();
    }));
    // Four documents were opened, but only those under eigen and leer reached the server. The
    // other two were held back altogether.
    EXPECT_EQ(gemeldet.back().Wert.AlsListe().size(), 2u);

    EXPECT_TRUE(erfaehrt(u"w/leer/b.c"));
    // Changes the surroundings of a document that is already open and tells whether a later edit
    // is still accepted for the server.
    const auto erfaehrtMit = [&](const Baudaten::Umfeld& umfeld) {
        const auto kunde = dienste->Kunde(u"p");
        dokument->SetzeUmfeld(umfeld);
        kunde->Geoeffnet(*dokument);
        dokument->Aendere(0, 0, u"x");
        return kunde->Geaendert(*dokument);
    };
    // The settings are now said to lie in w/leer itself instead of above it, which makes them
    // foreign to w/eigen although the file stayed the same.
    EXPECT_FALSE(erfaehrtMit({.Einstellungen = in(u"w/leer"), .Bau = {}}))
        << "which came with another branch";
    EXPECT_TRUE(erfaehrtMit({}));

    dienste->SetzeArbeitsordner(in(u"w/fremd"));
    EXPECT_EQ(dienste->Kunde(u"p"), nullptr) << "what was started for the other folder";
    // The fixed path for the build data stands in the options, so the data found beside
    // w/gebaut/b.c no longer count as foreign.
    starte(u"--enable-config=true", Json::Objekt{{u"compilationDatabasePath", u"/x"}});
    EXPECT_TRUE(erfaehrt(u"w/fremd/tief/b.c"));
    EXPECT_TRUE(erfaehrt(u"w/gebaut/b.c"));
    starte(u"--enable-config=false", {});
    EXPECT_TRUE(erfaehrt(u"w/gebaut/c.c"));
}

/// What it loads from the folder while it starts can't be switched off by settings that come later.
TEST_F(SprachTest, ErstDieEinstellungenDannDerOrdner) {
    // Starts a server and returns what it was told at its beginning, as JSON text. The list is
    // cleared just before the question, so the entry that is awaited is the answer.
    const auto beginn = [&](const Json& einstellungen) {
        SprachStartParameter angaben = Angaben();
        angaben.Einstellungen = einstellungen;
        EXPECT_EQ(dienste->StarteAsync(angaben).Ergebnis(), std::nullopt);
        EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
        gemeldet.clear();
        dienste->Kunde(u"p")->Melde(u"probe/beginn", Json());
        EXPECT_TRUE(Bald([&] {
            std::lock_guard halt(sperre);
            return !gemeldet.empty();
        }));
        return gemeldet.back().Wert.Schreibe();
    };
    dienste->SetzeArbeitsordner(u"/w/p");
    // Without settings there is nothing to wait for, so the server gets the folder at once.
    EXPECT_EQ(beginn({}), R"(["file:///w/p"])");
    const std::string heim = NachUtf8(Dateiuri::Von(Heimordner()));
    const std::string name = NachUtf8(Pfad::Name(Heimordner()));
    // With settings, the server starts in the home folder, then receives the settings, and only
    // then an event that swaps the home folder for /w/p.
    EXPECT_EQ(beginn(Json::Objekt{{u"a", false}}),
              "[\"" + heim + R"(",{"settings":{"a":false}},{"event":{"removed":[{"uri":")" + heim +
                  R"(","name":")" + name + R"("}],"added":[{"uri":"file:///w/p","name":"p"}]}}])");
}

/// The old server may take its time to end, and the user opens another folder meanwhile.
TEST_F(SprachTest, SpaeterStartGiltNurFuerSeinenOrdner) {
    // The argument yields a server that is slow to end, so the next start is still waiting for it
    // when the folder changes.
    Starte({u"stumm"});
    dienste->Oeffne(dokument);
    const auto spaeter = dienste->StarteAsync(Angaben());
    dienste->SetzeArbeitsordner(u"/w/fremd");
    // The waiting start has to finish without launching anything, since it was meant for the
    // previous folder.
    spaeter.Ergebnis();
    // A restart has nothing to bring back either: the history still shows only the first start.
    dienste->NeuStartenAsync(u"p").Ergebnis();
    EXPECT_TRUE(HatZustaende(u"p startet\np bereit\n"));
    Starte();
    EXPECT_TRUE(HatZustaende(u"p startet\np bereit\np startet\np bereit\n"));
}

TEST_F(SprachTest, NachVielenAenderungenHatDerServerDenselbenText) {
    // A fixed seed gives the same edits in each run, so a failure can be repeated.
    std::mt19937 zufall(7);
    // Picked to upset positions: each kind of line end, halves that may join into \r\n, a
    // character of two UTF-16 units, and an empty text that only deletes.
    const std::u16string_view texte[] = {
        u"x", u"\r\n", u"\n", u"\r", u"\U0001F600", u"", u"lang\nund\r\nbreit"};
    for (auto argument : {u"", u"ganz"}) {
        Starte({argument});
        dienste->Oeffne(dokument);
        std::vector<Aufgabe<>> neustarts;
        for (int i = 0; i < 2000; i++) {
            std::u16string text = dokument->Text();
            // Start may lie at the very end, for appending. At most three units are replaced, cut
            // off at the end: with 6 units, start 5 and length 3, ende is 6.
            size_t start = zufall() % (text.size() + 1), ende = std::min(start + zufall() % 4, text.size());
            // A position between the two units of a pair moves outwards, the start back by one and
            // the end on by one, so that the whole character is replaced.
            start -= IstImPaar(text, start); // half a character can't be sent
            ende += IstImPaar(text, ende);
            dokument->Aendere(start, ende - start, texte[zufall() % std::size(texte)]);
            // About one edit in five is announced, so the service has to send on several edits at
            // once.
            if (zufall() % 5 == 0)
                dienste->Aendere(dokument);
            // Restarts at 250, 750, 1250 and 1750, without waiting, so that edits go on while
            // servers end and start.
            if (i % 500 == 250)
                neustarts.push_back(dienste->NeuStartenAsync(u"p"));
        }
        // All restarts have to be over before the texts are compared; otherwise the server asked
        // could be one that is about to be replaced.
        for (auto& neustart : neustarts)
            neustart.Ergebnis();
        EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
        dienste->Oeffne(dokument); // twice does no harm
        // Sends the edits since the last announcement. Without it the server could lag behind.
        dienste->Aendere(dokument);
        EXPECT_TRUE(TextBeimServer() == dokument->Text());
    }
    dienste->Schliesse(dokument);
    EXPECT_EQ(ui->Notizen(), u""); // the server would complain about documents that it doesn't know
}

TEST_F(SprachTest, WasServerFragenUndMelden) {
    // Only "a" has a value. It comes back as 1.50 and not as 1.5, so numbers keep the way they
    // were written.
    dienste->Einstellung = [](std::u16string_view s) {
        return s == u"a" ? Json(Json::Lies("1.50")) : Json();
    };
    Starte();
    EXPECT_EQ(Frage(u"workspace/configuration", R"({"items":[{"section":"a"},{},{"section":"b"}]})"),
              "[1.50,null,null]");
    Json viele = Json::Objekt{{u"items", Json::Liste(300, Json::Objekt())}};
    const Json antworten = Json::Lies(Frage(u"workspace/configuration", viele.Schreibe()));
    EXPECT_EQ(antworten.AlsListe().size(), 256u);
    EXPECT_THROW(Frage(u"workspace/configuration", "{}"), Global::JsonRpcFehler);
    EXPECT_EQ(Frage(u"window/showMessageRequest", "{}"), "null");

    // No acceptor is set yet, but the file operation is named as the reason because it is checked
    // first.
    EXPECT_EQ(Frage(u"workspace/applyEdit", R"({"edit":{"documentChanges":[{"kind":"rename"}]}})"),
              R"({"applied":false,"failureReason":"Dateien anlegen, umbenennen oder löschen geht nicht."})");
    EXPECT_EQ(Frage(u"workspace/applyEdit", R"({"edit":{}})"),
              R"({"applied":false,"failureReason":"Niemand nimmt Bearbeitungen an."})");
    dienste->BearbeitungenAnwenden =
        [](Global::Lsp::LspBearbeitung b) -> Aufgabe<std::optional<std::u16string>> {
        if (b.Aenderungen.empty())
            co_return u"Nichts zu tun.";
        co_return std::nullopt;
    };
    EXPECT_EQ(Frage(u"workspace/applyEdit", R"({"edit":{}})"),
              R"({"applied":false,"failureReason":"Nichts zu tun."})");
    // A success leaves the reason out of the answer instead of sending null.
    EXPECT_EQ(Frage(u"workspace/applyEdit", R"({"edit":{"changes":{"file:///a":[]}}})"),
              R"({"applied":true})");

    Json diagnose = Json::Lies(
        R"({"message":"m","range":{"start":{"line":0,"character":0},"end":{"line":0,"character":1}}})");
    // Two more than the limit, so that exactly 2 are reported as dropped.
    Melde(u"textDocument/publishDiagnostics",
          Json::Objekt{{u"uri", u"file:///a"}, {u"diagnostics", Json::Liste(10'002, diagnose)}});
    Melde(u"window/showMessage", Json::Objekt{{u"type", 1}, {u"message", u"Hilfe"}});
    // Progress without a token has to pass without effect, and it must not turn up among the
    // messages in gemeldet.
    Melde(u"$/progress", Json());
    // Sent last: once it has arrived, the messages before it have been dealt with, and the checks
    // below can read their results directly.
    Melde(u"eigenes", Json(3));
    EXPECT_TRUE(Bald([&] {
        std::lock_guard halt(sperre);
        return gemeldet == std::vector<Json::Mitglied>{{u"eigenes", 3}};
    }));
    EXPECT_EQ(diagnosen->Von(u"file:///a").size(), 10'000u);
    EXPECT_EQ(ui->Notizen(), u"Sprache: p: Diagnosen gekürzt: 2 über den Grenzen verworfen.\r\n"
                             u"Sprache: p: Hilfe\r\nsprache.p: p: Hilfe\n");
}

TEST_F(SprachTest, DiagnosenWerdenGeholtWennDerServerSieNichtSchickt) {
    Starte({u"pull"});
    dienste->Oeffne(dokument);
    // The edit makes the answer to the first question stale, so the service has to ask again and
    // end with exactly one diagnostic.
    dokument->Aendere(0, 1, u"y"); // the question after the opening is out of date
    dienste->Aendere(dokument);
    EXPECT_TRUE(Bald([&] { return diagnosen->Von(dokument->Uri).size() == 1; }));
}

TEST_F(SprachTest, NurDieEigeneErweiterungKommtAnDenServer) {
    auto host = Neu<HostAnschluss>(u"/gibt-es-nicht", ui, Neu<BefehlsRegister>());
    auto sprachen = Neu<SprachRegister>();
    Manifest manifest{.Id = u"e"};
    manifest.Beitraege.Sprachen = {{.Id = u"p", .Name = u"Probe"}};
    sprachen->Trage(manifest);
    dienste->Verbinde(*host, sprachen);

    auto angaben = Angaben();
    // Extension "f" names a language that "e" declared, so the start is refused before a process
    // is launched.
    angaben.Erweiterung = u"f";
    EXPECT_EQ(host->SprachStarten(angaben).Ergebnis(), u"Die Sprache „p“ gehört nicht zur Erweiterung „f“.");
    EXPECT_EQ(host->SprachStarten(Angaben(std::vector<std::u16string>(257))).Ergebnis(),
              u"Zu viele Argumente oder Umgebungsvariablen.");
    angaben = Angaben();
    angaben.Programm = u"/gibt-es-nicht";
    const std::u16string grund =
        u"Der Sprachserver liess sich nicht starten (/gibt-es-nicht): Nicht gefunden: /gibt-es-nicht";
    // The reason goes both to the extension that asked and to the notes, there with the display
    // name "Probe" from the manifest. The history shows only "angehalten", since the server never
    // ran.
    EXPECT_EQ(host->SprachStarten(angaben).Ergebnis(), grund);
    EXPECT_EQ(ui->Notizen(), u"Sprache: Probe: " + grund + u"\r\n");
    EXPECT_TRUE(HatZustaende(u"p angehalten\n"));

    EXPECT_EQ(host->SprachStarten(Angaben()).Ergebnis(), std::nullopt);
    EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
    Json frage = Json::Lies(R"({"methode":"window/showMessageRequest"})");
    // The rightful extension gets the server's own null. The two questions after it get no value
    // at all, one for the wrong extension and one for a method that isn't open to extensions.
    EXPECT_TRUE(
        host->SprachFragen({u"e", u"p", u"workspace/executeCommand", frage}, {}).Ergebnis().IstNull());
    EXPECT_FALSE(host->SprachFragen({u"f", u"p", u"workspace/executeCommand", frage}, {}).Ergebnis().IstDa());
    EXPECT_FALSE(host->SprachFragen({u"e", u"p", u"textDocument/hover", frage}, {}).Ergebnis().IstDa());
    // If "exit" got through, the server would end and the message after it would not come back.
    host->SprachMelden({u"e", u"p", u"exit", Json()}); // not theirs
    host->SprachMelden({u"e", u"p", u"probe/melde", Json::Lies(R"({"methode":"x"})")});
    EXPECT_TRUE(Bald([&] {
        std::lock_guard halt(sperre);
        return gemeldet.size() == 1;
    }));

    dienste->DisposeAsync().Ergebnis();
    // After the end, a start is answered with a reason instead of launching another server.
    EXPECT_EQ(host->SprachStarten(Angaben()).Ergebnis(), u"Tervan.Studio wird beendet.");
}

/// A server begins without what it would need for more, and mentions that by the way.
TEST_F(SprachTest, SagtWasDemServerFehlt) {
    // Shared with the handler, which stays subscribed until the fixture is gone and may still run
    // after this function has returned.
    const auto gesagt = std::make_shared<Warteereignis>(Warteereignis::Bleibend);
    dienste->ZustandGeaendert += [gesagt](auto&, auto& zustand, auto& grund) {
        if (zustand == u"bereit" && grund == u"ohne Probe")
            gesagt->Setze();
    };
    SprachStartParameter angaben = Angaben();
    // The shell writes the line to its error output and is then replaced by the server. The
    // exchange puts the real program into the arguments, where the shell sees it as $0, and makes
    // "sh" the program to start.
    angaben.Argumente = {u"-c", u"echo 'Fehlt: Probe' >&2; exec \"$0\"",
                         std::exchange(angaben.Programm, u"sh")};
    // The first text is looked for in the error output; the second is the reason that arrives with
    // the state "bereit".
    angaben.Luecken = {{u"Fehlt: Probe", u"ohne Probe", u"Holen!"}};
    EXPECT_EQ(dienste->StarteAsync(angaben).Ergebnis(), std::nullopt);
    EXPECT_TRUE(gesagt->Warte(30'000));
}

/// The studio may have been called in a stranger's folder, with one file of it.
TEST_F(SprachTest, OhneOrdnerLaeuftDerServerBeimBenutzer) {
    SprachStartParameter angaben = Angaben();
    // The shell compares its folder with the one that a bare cd leads to, the home folder. If they
    // differ, the server isn't executed and no client appears.
    angaben.Argumente = {u"-c", u"[ \"$(pwd -P)\" = \"$(cd && pwd -P)\" ] && exec \"$0\"",
                         std::exchange(angaben.Programm, u"sh")};
    EXPECT_EQ(dienste->StarteAsync(angaben).Ergebnis(), std::nullopt);
    EXPECT_TRUE(Bald([&] { return dienste->Kunde(u"p") != nullptr; }));
}

} // namespace Tervan::Studio
