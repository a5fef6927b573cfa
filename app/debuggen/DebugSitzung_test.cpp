/*
 * Whole debug sessions are played against a scripted adapter that runs on its own thread and is
 * joined to the session by two pipes. Tests check both ends: the messages the adapter received,
 * and the states, breakpoints and notes on this side. An entry in Bei replaces the adapter's
 * answer to one command, and Band hands out what has arrived since it was last called. As two
 * threads take part, states that follow from events are waited for. The last test needs no adapter
 * and checks the limit on output with a clock of its own.
 */
#include "app/debuggen/DebugDienst.h"
#include "app/debuggen/Probeadapter.h"
#include "app/kern/Probeoberflaeche.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Testdaten.h"
#include "basis/proben/Warten.h"
#include "basis/speicher/Bytes.h"

#include <filesystem>

namespace Tervan::Studio {

using namespace Global::Dap;

/// A session whose adapter is at hand.
class Sitzung : public Probeordner {
protected:
    void SetUp() override {
        Probeordner::SetUp();
        faden = std::thread([this] { adapter.Laufe(); });
        // This link makes changes to breakpoints reach the session; the tests just change the list
        // and watch the adapter.
        punkte->Geaendert += [this](const std::u16string& datei) { sitzung->SendeHaltepunkte(datei); };
    }
    void TearDown() override {
        // The session ends first, since join waits until the adapter's loop returns. A thread that
        // is still joinable when destroyed would end the whole test program.
        sitzung->EndeAsync().Ergebnis();
        faden.join();
        Probeordner::TearDown();
    }
    void Starte() {
        EXPECT_EQ(sitzung->StarteAsync().Ergebnis(), std::nullopt);
        // The first stop must be there before the tape is emptied, or messages from the start
        // would turn up in the test's own comparison.
        Warte([&] { return sitzung->Haltnummer() == 1; });
        adapter.Band();
    }
    template <typename F>
    void Warte(F&& bis) {
        // A wait in vain is noted as a failure, but the test goes on.
        EXPECT_TRUE(WarteBis(bis));
    }
    std::string Stand(std::u16string_view datei, int32_t zeile) {
        const auto stand = punkte->Stand(datei, zeile);
        // The dash means that no breakpoint is on this line, which differs from one that is
        // unconfirmed.
        return stand ? NachUtf8(AufzaehlungsText(*stand)) : "-";
    }

    std::shared_ptr<Probeoberflaeche> ui = std::make_shared<Probeoberflaeche>();
    Ref<BefehlsRegister> befehle = Neu<BefehlsRegister>();
    Ref<Haltepunkte> punkte = Neu<Haltepunkte>();
    Ref<DebugDienst> dienst =
        Neu<DebugDienst>(Neu<ErweiterungsVerwaltung>(befehle, Neu<BeitragsRegister>(befehle),
                                                     Neu<HostAnschluss>(u"nichts", ui, befehle),
                                                     Neu<Einstellungen>(In(u"e.json"))),
                         punkte, ui);
    // Declared before adapter and session, which take their ends crosswise: what the session
    // writes into one pipe the adapter reads from it, and the other way round.
    Rohr hin, her;
    Probeadapter adapter{hin.Ausgang, her.Eingang};
    Ref<DebugSitzung> sitzung = Neu<DebugSitzung>(
        dienst, u"Probe", DebugKonfiguration{u"probe", u"launch", Json::Objekt{{u"a", 1}}},
        DebugAdapterStart(), Neu<DapGegenstelle>(her.Ausgang, hin.Eingang), nullptr, nullptr);
    // Started only in SetUp, when all the members it uses exist.
    std::thread faden;
};

TEST_F(Sitzung, BeginntHaeltUndEndet) {
    punkte->Schalte(u"/a.c", 4);
    punkte->Setze({.Datei = u"/b.c", .Aktiv = false});
    EXPECT_EQ(sitzung->StarteAsync().Ergebnis(), std::nullopt);
    Warte([&] { return sitzung->IstAngehalten(); });
    // The order is part of what is checked: breakpoints go out after the launch but before
    // configurationDone, which lets the program begin.
    EXPECT_EQ(
        adapter.Band(),
        "initialize {\"clientID\":\"tervan.studio\",\"clientName\":\"Tervan.Studio\",\"adapterID\":\"probe\","
        "\"locale\":\"de-CH\",\"linesStartAt1\":true,\"columnsStartAt1\":true,\"pathFormat\":\"path\","
        "\"supportsVariableType\":true,\"supportsVariablePaging\":true,\"supportsRunInTerminalRequest\":true,"
        "\"supportsStartDebuggingRequest\":true}\n"
        "launch {\"a\":1}\n"
        "setBreakpoints {\"source\":{\"name\":\"a.c\",\"path\":\"/a.c\"},\"breakpoints\":[{\"line\":5}]}\n"
        "setExceptionBreakpoints {\"filters\":[]}\n"
        "configurationDone\n");
    EXPECT_EQ(sitzung->Halt()->Grund, u"entry");

    sitzung->LaufeAsync(u"continue").Ergebnis();
    Warte([&] { return sitzung->Zustand() == Sitzungszustand::Beendet; });
    // The end of the program still brings both farewells, first the polite one and then the
    // disconnect.
    EXPECT_EQ(adapter.Band(), "continue {\"threadId\":1}\nterminate {\"restart\":false}\n"
                              "disconnect {\"restart\":false,\"terminateDebuggee\":true}\n");
    EXPECT_EQ(ui->Notizen(), u"Debuggen: Das Programm „Probe“ wurde mit Code 3 beendet.\n");
}

TEST_F(Sitzung, WasDerOrdnerAuswertenWillWartet) {
    const std::u16string a = In(u"a.c");
    Schreibe(u".tstudio/haltepunkte.json", R"({"haltepunkte":[{"datei":"a.c","zeile":1,"bedingung":"x"},
        {"datei":"a.c","zeile":2,"protokoll":"{x}"}, {"datei":"a.c","zeile":3,"trefferzahl":"x"},
        {"datei":"a.c","zeile":4}]})");
    punkte->Lade(ordner);
    EXPECT_EQ(sitzung->StarteAsync().Ergebnis(), std::nullopt);
    EXPECT_TRUE(adapter.Warte("configurationDone"));
    const std::string band = adapter.Band();
    EXPECT_NE(band.find(R"("breakpoints":[{"line":5}]})"), std::string::npos) << band;
    EXPECT_EQ(punkte->Meldung(a, 1), FremdeAusdruecke::HaltepunktHinweis);

    // This strikes the text x from the waiting ones, which frees the condition and the hit count
    // alike. It doesn't report changed breakpoints, so the next line does that by hand.
    punkte->Fremde->NimmEingabe(u"x"); // by the user
    punkte->Geaendert(u"");
    EXPECT_TRUE(
        adapter.Warte("setBreakpoints {\"source\":{\"name\":\"a.c\",\"path\":\"" + NachUtf8(a) +
                      R"("},"breakpoints":[{"line":2,"condition":"x"},{"line":4,"hitCondition":"x"})"));
}

TEST_F(Sitzung, HaltepunkteGehenAlleinWennSieNeuSind) {
    const std::u16string a = In(u"a.c");
    adapter.Bei[u"setBreakpoints"] = [](const Json& argumente) {
        // Lines 10 and 11 have no code; nothing is said of the others.
        Json::Liste antwort;
        for (const Json& p : argumente[u"breakpoints"].AlsListe())
            if (const int zeile = *p[u"line"].AlsGanzzahl<int>(); zeile <= 12)
                antwort.push_back(
                    Json::Objekt{{u"id", zeile}, {u"verified", true}, {u"line", std::max(zeile, 12)}});
        return Json(Json::Objekt{{u"breakpoints", antwort}});
    };
    punkte->Schalte(a, 9);
    punkte->Schalte(a, 20);
    Starte();
    EXPECT_EQ(Stand(a, 9) + " " + Stand(a, 11) + " " + Stand(a, 20), "- Bestaetigt Unbestaetigt");
    EXPECT_EQ(adapter.Band(), ""); // although one has moved

    punkte->Setze({.Datei = a, .Zeile = 20, .Bedingung = u"x", .Trefferzahl = u"2"});
    const std::string anfang =
        "setBreakpoints {\"source\":{\"name\":\"a.c\",\"path\":\"" + NachUtf8(a) + "\"},\"breakpoints\":[";
    EXPECT_TRUE(adapter.Warte(anfang + R"({"line":12},{"line":21,"condition":"x","hitCondition":"2"}]})"));
    punkte->Setze({.Datei = a, .Zeile = 20, .Protokoll = u"hier"});
    EXPECT_TRUE(adapter.Warte(anfang + R"({"line":12}]})")); // it would stop at the other one
    const Json geaendert =
        Json::Lies(R"({"reason":"changed","breakpoint":{"id":12,"verified":false,"line":14}})");
    Warte([&] { // it knows the id once it has read the answer
        adapter.Melde(u"breakpoint", geaendert);
        return Stand(a, 13) == "Unbestaetigt";
    });
    // Empties the tape, so that the wait below can't be met by an older message.
    adapter.Band();
    punkte->EntferneAlle();
    // An empty list has to be sent too, or the adapter would keep the breakpoints it has.
    EXPECT_TRUE(adapter.Warte(anfang + "]}"));
}

/// The program runs on with the old text, which the adapter speaks of.
TEST_F(Sitzung, WerWeiterschreibtBehaeltSeineHaltepunkte) {
    const std::u16string a = In(u"a.c");
    for (int zeile : {4, 5, 6})
        punkte->Schalte(a, zeile);
    Starte();
    adapter.Bei[u"setBreakpoints"] = [](const Json& argumente) {
        Json::Liste antwort(argumente[u"breakpoints"].AlsListe().size(),
                            Json::Objekt{{u"verified", true}, {u"line", 99}});
        return Json(Json::Objekt{{u"breakpoints", antwort}});
    };
    punkte->Verschiebe(a, 4, 1);
    punkte->Verschiebe(a, 5, 1);
    punkte->Schalte(a, 20);
    const std::string anfang =
        "setBreakpoints {\"source\":{\"name\":\"a.c\",\"path\":\"" + NachUtf8(a) + "\"},\"breakpoints\":[";
    EXPECT_TRUE(adapter.Warte(anfang + R"({"line":5},{"line":6},{"line":7},{"line":19}]})"));
    Warte([&] { return Stand(a, 20) == "Bestaetigt"; });
    adapter.Band();
    punkte->Schalte(a, 5);
    Warte([&] { return Stand(a, 5) == "Unbestaetigt"; });
    EXPECT_EQ(punkte->Meldung(a, 5), u"Diese Zeile hat das laufende Programm noch nicht.");
    std::vector<int32_t> zeilen;
    for (const Haltepunkt& p : punkte->InDatei(a))
        zeilen.push_back(p.Zeile);
    EXPECT_EQ(zeilen, (std::vector<int32_t>{5, 6, 7, 8, 20}));
    EXPECT_EQ(adapter.Band(), "");
}

TEST_F(Sitzung, VerweiseHaltenHaltepunkteNichtAuf) {
    Schreibe(u"wahr/a.c", "");
    std::filesystem::create_directory_symlink(NachUtf8(In(u"wahr")), NachUtf8(In(u"verweis")));
    const std::u16string wahrer = In(u"wahr/a.c"), verweis = In(u"verweis/a.c");
    // Only the real path is confirmed, so the state checked below shows that the session resolved
    // the link before sending.
    adapter.Bei[u"setBreakpoints"] = [&](const Json& argumente) {
        const bool kennt = argumente[u"source"][u"path"].AlsText() == wahrer;
        return Json(Json::Objekt{{u"breakpoints", Json::Liste{Json::Objekt{{u"verified", kennt}}}}});
    };
    // The frame names the real path as well, but the session must give back the one through the
    // link, under which the user set the breakpoint.
    adapter.Bei[u"stackTrace"] = [&](const Json&) {
        return Json(Json::Objekt{
            {u"stackFrames",
             Json::Liste{Json::Objekt{{u"id", 1}, {u"source", Json::Objekt{{u"path", wahrer}}}}}}});
    };
    punkte->Schalte(verweis, 1);
    Starte();
    EXPECT_EQ(Stand(verweis, 1), "Bestaetigt");
    EXPECT_EQ(sitzung->RahmenAsync({}, 0, 1).Ergebnis().at(0).Datei, verweis);
}

TEST_F(Sitzung, FragenGeltenDemJetzigenHalt) {
    // Each variable leads to reference 7 and each value to 9, so the test can tell from which
    // answer a reference became known.
    adapter.Bei[u"variables"] = [](const Json&) {
        return Json::Lies(R"({"variables":[{"name":"a","variablesReference":7}]})");
    };
    adapter.Bei[u"evaluate"] = [](const Json& argumente) {
        if (argumente[u"expression"] == Json(u"falsch"))
            throw Probeadapter::Lehntab{u"Das gibt es nicht."};
        return argumente[u"expression"] == Json(u"leer")
                   ? Json()
                   : Json::Lies(R"({"result":"r","variablesReference":9})");
    };
    Starte();
    const auto bereiche = [&](int rahmen) { return sitzung->BereicheAsync(rahmen).Ergebnis().size(); };
    const auto variablen = [&](int referenz, int von, int zahl) {
        return sitzung->VariablenAsync(referenz, von, zahl).Ergebnis().size();
    };
    // Asked in vain: frame 1 becomes known only through RahmenAsync below. The tape shows a single
    // scopes message, so this one was never sent.
    EXPECT_EQ(bereiche(1), 0u); // not known yet
    EXPECT_EQ(sitzung->RahmenAsync({}, -5, 5000).Ergebnis(),
              (std::vector<DebugRahmen>{{.Id = 1, .Name = u"main"}}));
    EXPECT_EQ(bereiche(1), 1u);
    // Reference 7 is unknown until the variables of 1 have been fetched; the same question after
    // the loop succeeds.
    EXPECT_EQ(variablen(7, 0, 0), 0u);
    // The four ranges are everything, a count alone, a start alone and a count above the limit of
    // 10'000. The tape below shows which fields each of them sends.
    for (auto [von, zahl] : {std::pair(0, 0), {0, 50}, {20, 0}, {0, 20'000}})
        EXPECT_EQ(variablen(1, von, zahl), 1u);
    EXPECT_EQ(variablen(7, 0, 0), 1u);
    EXPECT_EQ(adapter.Band(),
              "stackTrace {\"threadId\":1,\"startFrame\":0,\"levels\":1000}\nscopes {\"frameId\":1}\n"
              "variables {\"variablesReference\":1}\n"
              "variables {\"variablesReference\":1,\"start\":0,\"count\":50}\n"
              "variables {\"variablesReference\":1,\"start\":20}\n"
              "variables {\"variablesReference\":1,\"start\":0,\"count\":10000}\n"
              "variables {\"variablesReference\":7}\n");

    const auto werte = [&](const char16_t* ausdruck) {
        const auto e = sitzung->AuswertenAsync(ausdruck, 1, u"watch").Ergebnis();
        return e.Wert ? e.Wert->Wert : *e.Fehler;
    };
    EXPECT_EQ(werte(u"falsch"), u"Das gibt es nicht.");
    EXPECT_EQ(werte(u"leer"), u"Der Adapter liefert keinen Wert.");
    EXPECT_EQ(werte(u"gut"), u"r");
    // Reference 9 came with a value and not with a scope, yet it can be opened in the same way.
    EXPECT_EQ(variablen(9, 0, 0), 1u);

    sitzung->LaufeAsync(u"next").Ergebnis();
    Warte([&] { return sitzung->Haltnummer() == 2; });
    // The step has made all references unknown, even though the adapter would still answer for 9.
    EXPECT_EQ(variablen(9, 0, 0), 0u);
    EXPECT_EQ(*sitzung->SetzeVariableAsync(1, u"a", u"2").Ergebnis().Fehler,
              u"Das Programm ist weitergelaufen.");
    // The new stop has frames of its own, and the count 0 is raised to 1. The line is 1 here and
    // thus 2 for the adapter.
    EXPECT_EQ(sitzung->RahmenAsync({}, 0, 0).Ergebnis().at(0).Zeile, 1);
}

TEST_F(Sitzung, WerNichtWeiterkommtStehtNoch) {
    adapter.Bei[u"next"] = [](const Json&) -> Json { throw Probeadapter::Lehntab{u"Jetzt nicht."}; };
    Starte();
    sitzung->LaufeAsync(u"next").Ergebnis();
    // No waiting is needed: the refusal is taken back within LaufeAsync, before its result is
    // there.
    EXPECT_TRUE(sitzung->IstAngehalten());
    // The first stop was 1; the refused step counts as another, so that views fetch everything
    // anew.
    EXPECT_EQ(sitzung->Haltnummer(), 2);
    EXPECT_EQ(ui->Notizen(), u"Debuggen: Jetzt nicht.\n");
    // A signal stops the program; the user wanted it.
    adapter.Melde(u"continued");
    Warte([&] { return !sitzung->IstAngehalten(); });
    sitzung->AnhaltenAsync().Ergebnis();
    Warte([&] { return sitzung->IstAngehalten(); });
    // The session puts the user's wish in place of the signal as the reason for the stop.
    EXPECT_EQ(sitzung->Halt()->Grund, u"pause");

    // A refused pause must not leave its mark behind, or the exception that follows would be
    // reported as the user's pause.
    adapter.Bei[u"pause"] = [](const Json&) -> Json { throw Probeadapter::Lehntab{u"nicht jetzt"}; };
    adapter.Melde(u"continued");
    Warte([&] { return !sitzung->IstAngehalten(); });
    sitzung->AnhaltenAsync().Ergebnis();
    adapter.Halte(u"exception");
    Warte([&] { return sitzung->IstAngehalten(); });
    EXPECT_EQ(sitzung->Halt()->Grund, u"exception") << "a fault of the program";
}

TEST_F(Sitzung, OhneAdapterIstSchluss) {
    Starte();
    auto offene = sitzung->AuswertenAsync(u"x", {}, u"repl");
    // The adapter's end falls silent while a question may still be open.
    her.Eingang->Schliesse();
    Warte([&] { return sitzung->Zustand() == Sitzungszustand::Beendet; });
    EXPECT_EQ(ui->Notizen(), u"Debuggen: Der Debug-Adapter ist beendet.\n");
    // The adapter may have answered before the pipe closed, so both outcomes are right. What
    // counts is that the task ends at all and nobody waits forever.
    EXPECT_TRUE(offene.Ergebnis().Fehler || offene.Ergebnis().Wert);
    EXPECT_EQ(sitzung->AuswertenAsync(u"x", {}, u"repl").Ergebnis().Fehler, u"Keine Debug-Sitzung.");
    // Questions that go through Frage give an empty list instead of a reason.
    EXPECT_TRUE(sitzung->ThreadsAsync().Ergebnis().empty());
}

TEST_F(Sitzung, EinStartKannScheitern) {
    adapter.Bei[u"launch"] = [](const Json&) -> Json { throw Probeadapter::Lehntab{u"Kein Programm."}; };
    EXPECT_EQ(sitzung->StarteAsync().Ergebnis(), u"Kein Programm.");
    // After a failed launch there is nothing to part from, so no disconnect may be on the tape.
    // TearDown ends the session once more, which must do no harm.
    sitzung->EndeAsync().Ergebnis();
    EXPECT_EQ(adapter.Band().find("disconnect"), std::string::npos);
}

TEST_F(Sitzung, AusgabeKommtInStuecken) {
    adapter.Bei[u"terminate"] = [&](const Json&) {
        adapter.Melde(u"exited");
        return Json();
    };
    Starte();
    // The doubled backslash leaves the escape for the JSON reader, which turns it into the line
    // break.
    for (const char* text : {"Hallo", " 5\\n", "a\\n\\nb\\n", "Eingabe: "})
        adapter.Melde(u"output",
                      Json::Lies(std::string(R"({"category":"stdout","output":")") + text + "\"}"));
    // In the protocol telemetry isn't meant for the user, so this text must be missing from the
    // notes.
    adapter.Melde(u"output", Json::Lies(R"({"category":"telemetry","output":"geheim"})"));
    adapter.Melde(u"terminated"); // some say this first
    Warte([&] { return ui->Notizen().find(u"mit Code ?") != std::u16string::npos; });
    // The prompt has left its line open, so the closing message begins with a line break of its
    // own. No event names an exit code, hence the question mark.
    EXPECT_EQ(ui->Notizen(), u"Debuggen: Hallo\nDebuggen:  5\nDebuggen: a\n\nb\nDebuggen: Eingabe: \n"
                             u"Debuggen: \nDas Programm „Probe“ wurde mit Code ? beendet.\n");
}

/// Debian's lldb and a program that crashes within the standard library.
TEST_F(Sitzung, WieAufgenommen) {
    const Bytes aufnahme = LiesDatei(VonUtf8(Testdaten) + u"absturz.jsonl", 1 << 20);
    const std::u16string text = VonUtf8(AlsZeichen(aufnahme));
    for (std::u16string_view zeile : Teile(text, u'\n'))
        if (!zeile.empty())
            adapter.Aufnahme.push_back(Json::Lies(NachUtf8(zeile)));
    Starte();
    EXPECT_EQ(sitzung->Halt()->Grund, u"exception");
    EXPECT_EQ(sitzung->AusnahmeAsync().Ergebnis(), u"signal SIGSEGV: invalid address (fault address: 0x28)");
    const auto rahmen = sitzung->RahmenAsync({}, 0, 1000).Ergebnis();
    // Stops the test here if the number is wrong, because the lines below reach for frames by
    // index.
    ASSERT_EQ(rahmen.size(), 8u);
    EXPECT_EQ(rahmen[0].Datei, u"/usr/include/c++/12/bits/stl_vector.h");
    EXPECT_EQ(rahmen[0].Zeile, 987);
    EXPECT_EQ(rahmen[5].Datei, std::nullopt) << "relative for whoever compiled the library";
    // Must come before the variables: only this answer makes reference 1 known to the session.
    EXPECT_EQ(sitzung->BereicheAsync(rahmen[0].Id).Ergebnis().size(), 3u);
    EXPECT_EQ(sitzung->VariablenAsync(1, 0, 500).Ergebnis().at(0).Name, u"this");
    sitzung->LaufeAsync(u"continue").Ergebnis();
    Warte([&] { return sitzung->Zustand() == Sitzungszustand::Beendet; });
    EXPECT_EQ(ui->Notizen(), u"Debuggen: Das Programm „Probe“ wurde mit Code 11 beendet.\n");
}

TEST(DebugAusgabe, HatEinEnde) {
    // The output reads its time from here, so the test moves a minute on without waiting.
    int64_t zeit = 0;
    auto ui = std::make_shared<Probeoberflaeche>();
    DebugAusgabe ausgabe(ui, [&] { return zeit; });
    for (int i = 0; i < 10'500; i++)
        ausgabe.Schreibe(nullptr, u"x\n");
    const std::u16string bisher = ui->Notizen();
    // All 10'500 lines fall at time 0, so 500 are too many. The notice stands at the end, after
    // the last line let through.
    EXPECT_TRUE(bisher.ends_with(u"x\nDebuggen: … Ausgabe gekürzt (mehr als 10000 Zeilen je Minute).\n"));
    zeit = 60'000;
    ausgabe.Schreibe(nullptr, u"y\n");
    // After 60'000 milliseconds output goes on. Only the new line is added, so the dropped ones
    // don't follow later.
    EXPECT_EQ(ui->Notizen(), bisher + u"Debuggen: y\n");
}

} // namespace Tervan::Studio
