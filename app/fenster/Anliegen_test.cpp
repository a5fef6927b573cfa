/*
 * Types random letters into six places of a studio without a screen while answers, builds,
 * debugging, changed files and questions break in, and expects the text to stay whole and no
 * question to open before the typing stops. SetUp writes the files, the settings and an extension
 * first and starts the studio with them. The test then moves a clock by hand, so that the pauses
 * between keys are exact, and gives the other programs a little real time at each step.
 */
#include "app/fenster/Dialoge.h"
#include "app/fenster/Studioprobe.h"
#include "basis/proben/Probeuhr.h"
#include "basis/text/Text.h"
#include "ui/controls/andocken/DockManager.h"

#include <random>
#include <thread>

namespace Tervan::Studio::App {
namespace {

using UI::Eingabe::Key;
using UI::Eingabe::ModifierKeys;

/// The studio without a screen, with a language server, a build that fails, and a program that can be
/// debugged.
class AnliegenTest : public Studioprobe {
protected:
    void SetUp() override {
        Studioprobe::SetUp();
        for (const char16_t* name : {u"w/a.p", u"w/b.txt", u"w/halt.txt", u"w/fremd.txt"})
            Schreibe(name, "eins\nzwei\n");
        // cat in place of a shell gives no prompt and runs nothing of what is typed into it.
        Schreibe(u"k/einstellungen.json", R"({"terminal.shell": "/bin/cat"})");
        Schreibe(u"e/p/erweiterung.json",
                 R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"],
            "beitraege":{"debugger":[{"typ":"probe","titel":"Probe"}],
                         "sprachen":[{"id":"p","name":"P","endungen":["p"]}]}})");
        const auto programm = [](std::u16string_view name) {
            return Json(Pfad::Verbinde(Programmordner(), name)).Schreibe();
        };
        Schreibe(u"e/p/p.dll", R"({"aufgaben":[{"aufgabe":{"id":"bau","titel":"Bau","gruppe":"erstellen",
                "programm":"sh","argumente":["-c","echo 'b.txt:1:1: error: kaputt'; false"],
                "fehlermuster":[{"regex":"^(?<datei>[^:]+):(?<zeile>\\d+):(?<spalte>\\d+): (?<schwere>error): (?<meldung>.*)$"}]}},
                {"aufgabe":{"id":"vor","titel":"Vor","gruppe":"sonstige","programm":"true"}}],
            "startprofile":[{"profil":{"id":"a","titel":"A","programm":"/bin/cat","imTerminal":true,
                "vorherAufgabe":"vor",
                "debuggen":{"typ":"probe","anfrage":"launch","argumente":{"datei":"${ordner}/halt.txt"}}}}],
            "sprachserver":[{"sprache":"p","programm":)" +
                                   programm(u"kern/Probesprachserver") + R"(}],
            "debugger":[{"typ":"probe","start":{"programm":)" +
                                   programm(u"debuggen/Probeadapter") + R"(,"argumente":[]}}]})");
        fenster = StarteMitErweiterungen();
    }
    Ref<EditorDokument> Oeffne(std::u16string_view name) { return Studioprobe::Oeffne(*fenster, name); }

    Ref<Hauptfenster> fenster;
};

/// Somebody writes on without a pause, wherever he is, whatever the studio has to say meanwhile.
TEST_F(AnliegenTest, WerSchreibtBehaeltDieTastatur) {
    const auto a = Oeffne(u"w/a.p");
    Oeffne(u"w/fremd.txt");
    const auto b = Oeffne(u"w/b.txt");
    ASSERT_TRUE(Warte([&] { return a->Anbindung && a->Anbindung->Kunde(); }));
    // The answer leads to the very start of a.p; following it would move the caret away from the
    // text being typed.
    const Json anfang =
        Json::Lies(R"({"start": {"line": 0, "character": 0}, "end": {"line": 0, "character": 0}})");
    const auto antworte = [&](const Json& wert) {
        a->Anbindung->Kunde()->Melde(
            u"probe/antwort", Json(Json::Objekt{{u"methode", u"textDocument/definition"}, {u"wert", wert}}));
    };
    // id is copied, as the parameter is gone by the time the inner function runs.
    const auto befehl = [&](const char16_t* id) { return [&, id] { fenster->FuehreAus(id); }; };
    int zahl = 0;
    const std::function<void()> ereignisse[] = {
        [&] {
            antworte(u"schweig");
            fenster->FuehreAus(u"editor.gzDefinition");
        },
        [&] {
            antworte(Json::Objekt{{u"uri", a->Anbindung->Uri()}, {u"range", anfang}});
        },
        befehl(u"erstellen.erstellen"),
        befehl(u"starten.ohneDebuggen"),
        befehl(u"debuggen.starten"), // and on to the end
        befehl(u"debuggen.prozedurschritt"),
        [&] { Schreibe(u"w/fremd.txt", std::to_string(zahl++)); },
        [&] { Nebenbei(Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, u"Noch da?", {u"Ja"})); },
    };
    const auto zeige = [&](const char16_t* id) {
        return [&, id] { fenster->Zeige(Ref(fenster->Andockung().Find(id))); };
    };
    const std::pair<const char*, std::function<void()>> orte[] = {
        {"in the text that the server knows", [&] { fenster->Zeige(a); }},
        {"in another one", [&] { fenster->Zeige(b); }},
        {"in a terminal", befehl(u"terminal.neu")},
        {"in a watched expression", zeige(u"debuggen.ueberwachen")},
        {"in an expression", zeige(u"debuggen.direkt")},
        {"in the palette", [&] { bild->Taste(Key::P, ModifierKeys::Control | ModifierKeys::Shift); }},
    };
    std::optional<Probeuhr> uhr(std::in_place);
    const auto sieh = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(2)); // for the other programs
        dispatcher->Abarbeiten();
        bild->Bilder();
    };
    // One letter every 100 ms stays far below the 1050 ms that RuheAsync waits for, so no question
    // may open.
    const auto lebe = [&] {
        uhr->Gehe(100);
        sieh();
        sieh();
    };
    // The fixed seed gives the same letters and events in each run.
    std::minstd_rand zufall(7);
    for (const auto& [ort, betritt] : orte) {
        betritt();
        bild->Bilder();
        std::string text;
        for (int i = 0; i < 48; i++) {
            // Twelve events for each place, at i = 1, 5 and so on to 45; the first letter comes
            // before them, so the typing has begun.
            if (i % 4 == 1) {
                ereignisse[zufall() % std::size(ereignisse)]();
                // Tippt asks for a later time, not an equal one, so the next key has to fall after
                // the event.
                uhr->Gehe(1);
            }
            text += char('a' + zufall() % 26);
            bild->Tippe(VonUtf8(text.substr(text.size() - 1)));
            lebe();
        }
        EXPECT_EQ(host->Fenster().size(), 1u) << ort << ": a question";
        const auto steht = [&] { return bild->Vorgelesen().find(text) != std::string::npos; };
        // Waits with sieh, which leaves the clock alone: with lebe the quiet second would pass
        // here and let the questions in.
        EXPECT_TRUE(WarteBis(steht, sieh)) << ort << ": " << text << "\n" << bild->Vorgelesen();
    }
    // Here lebe moves the clock on without a key, until RuheAsync ends.
    EXPECT_TRUE(WarteBis([&] { return host->Fenster().size() > 1; }, lebe)) << "the questions come now";
    uhr.reset();
    bild->Tippe(u"x"); // what was typed last isn't in the future any more
}

} // namespace
} // namespace Tervan::Studio::App
