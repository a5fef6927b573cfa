/*
 * Runs the whole main window on a headless host, inside a test folder with sample files and an
 * extension. SetUp lays out environment and files once; after that each seed gets its own
 * dispatcher, host and studio in Spiele, while the folder is shared, so a later seed starts with
 * what an earlier one left. Spiele mixes commands from Befiehl, input from Nutzer, frames and
 * dispatcher work. Then it ends the studio and compares the unsaved texts, noted just before, with
 * what Notablage holds. Meldungen stands around all seeds and turns unexpected exceptions into
 * failures.
 */
#include "app/affe/Meldungen.h"
#include "app/affe/Nutzer.h"
#include "app/fenster/Hauptfenster.h"
#include "app/kern/Arbeitsbereich.h"

#include "basis/dateien/Notablage.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Warten.h"
#include "basis/text/Text.h"
#include "ui/core/Nebenbei.h"

// The monkey in the studio: it opens files and folders, runs every command, types, clicks and drags, and
// talks to whatever window has just opened. The studio must have nothing to report, must end when it is told
// to, and must keep what isn't saved for the next one, which finds all that this one has left.

namespace Tervan::Affen {
namespace {

using namespace Studio::App;

class StudioAffe : public Probeordner {
protected:
    // SetUp writes no file called fehlt, so opening one that doesn't exist is tried as well.
    static constexpr std::u16string_view Dateien[] = {u"a.cs",     u"b.cpp",      u"seite.larix",
                                                      u"text.txt", u"daten.json", u"fehlt"};
    void SetUp() override {
        Probeordner::SetUp();
        // Must happen before a studio starts. What it looks up through these variables then lies
        // in the test's folder, not with whoever runs the test.
        for (const char* name : {"HOME", "XDG_STATE_HOME", "XDG_CONFIG_HOME"})
            setenv(name, Pfad::FuerSystem(In(u"heim")).c_str(), 1);
        setenv("SHELL", "/bin/cat", 1); // whatever is typed there does nothing
        Schreibe(u"a.cs", "namespace N {\n    class A {\n        int b = 5; // fünf\n    }\n}\n");
        Schreibe(u"b.cpp", "#include <vector>\nint main() {\n    return 0;\n}\n");
        Schreibe(u"seite.larix",
                 "<StackPanel xmlns=\"urn:tervan:larix\">\n    <Button>Ja</Button>\n</StackPanel>\n");
        // One line of 3000 characters, then one with a tab and no line break at its end.
        std::string text(3000, 'x');
        text += "\n\tEnde ohne Zeilenende";
        Schreibe(u"text.txt", text);
        Schreibe(u"daten.json", "{\"a\": [1, 2, {\"b\": null}]}\n");
        // A second folder with settings of its own, which Befiehl opens now and then.
        Schreibe(u"fremd/.tstudio/einstellungen.json", R"({"debuggen.ueberwachen": ["fremdes"]})");
        LegeErweiterungAn();
    }

    /// With all that there is, such as a program that leaves its terminal in disorder.
    void LegeErweiterungAn() {
        // The ids here and in p.dll must agree: p.lauf, for one, is announced here and gets its
        // program there, and p.baum gets its nodes there.
        Schreibe(u"erweiterungen/p/erweiterung.json",
                 R"({"id": "p", "name": "P", "version": "1", "einstieg": "p.dll", "aktivierung": ["*"],
            "beitraege": {"debugger": [{"typ": "probe", "titel": "Probe"}],
                "sprachen": [{"id": "p", "name": "P", "endungen": ["txt"]}],
                "befehle": [{"id": "p.lauf", "titel": "Lauf"}, {"id": "p.blatt.auf", "titel": "Blatt"}],
                "menues": [{"ort": "kontext/ansicht/p.baum", "befehl": "p.lauf"}],
                "ansichten": [{"id": "p.baum", "titel": "Baum", "ort": "links", "art": "baum"},
                    {"id": "p.seite", "titel": "Seite", "ort": "rechts", "art": "larix"},
                    {"id": "p.blatt", "titel": "Blatt", "ort": "dokument", "art": "larix"}]}})");
        // The helper programs are looked for below Programmordner, so they have to be built for
        // the language server and the debugger to start.
        const auto programm = [](std::u16string_view name) {
            return NachUtf8(Pfad::Verbinde(Programmordner(), name));
        };
        Schreibe(u"erweiterungen/p/p.dll", R"({"aufgaben": [
            {"aufgabe": {"id": "a", "titel": "A", "gruppe": "erstellen", "programm": "echo", "argumente":
                ["a.cs:2:3: error: Fehler"], "fehlermuster": [{"regex": "$cc"}]}},
            {"aufgabe": {"id": "b", "titel": "B", "gruppe": "erstellen", "programm": "sleep", "argumente": ["9"]}}],
            "knoten": [{"ansicht": "p.baum", "knoten": {"id": "w", "text": "Wurzel", "hatKinder": true}},
                {"ansicht": "p.baum", "unter": "w", "knoten": {"id": "a", "text": "Ast", "befehl": "p.lauf"}}],
            "ansichten": [{"ansicht": "p.seite", "handler": [{"name": "los", "befehl": {"befehl": "p.lauf"}}],
                "inhalt": {"daten": {"an": false}, "larix": "<StackPanel xmlns='urn:tervan:larix'><Button Click='los'>Los</Button><CheckBox IsChecked='{Binding an, Mode=TwoWay}'>An</CheckBox></StackPanel>"}},
                {"ansicht": "p.blatt", "inhalt": {"larix": "<Button xmlns='urn:tervan:larix'>Blatt</Button>"}}],
            "befehle": [{"befehl": "p.lauf", "programm": "echo"}, {"befehl": "p.blatt.auf", "ansicht": "p.blatt"}],
            "startprofile": [
            {"profil": {"id": "a", "titel": "A", "programm": "a", "debuggen": {"typ": "probe",
                "anfrage": "launch", "argumente": {"datei": "${ordner}/text.txt"}}}},
            {"profil": {"id": "b", "titel": "B", "programm": "printf",
                "argumente": ["\\033[?1049h\\033[?1003h\\033[5;9r"]}}],
            "sprachserver": [{"sprache": "p", "programm": ")" +
                                               programm(u"kern/Probesprachserver") + R"("}],
            "debugger": [{"typ": "probe", "start": {"argumente": [], "programm": ")" +
                                               programm(u"debuggen/Probeadapter") + R"("}}]})");
    }

    void Spiele(uint32_t samen, int schritte) {
        Los los(samen);
        const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
        const auto host = Neu<Hosts::HeadlessHost>();
        // On a small screen there is less to draw.
        host->FensterErzeugt += [](Hosts::HeadlessFenster& f) {
            // The handler is hung on before Show, so the first window gets this size too.
            f.Bildschirm = {1000, 700};
            f.Eilig = true;
        };
        StudioOptionen optionen;
        optionen.Konfiguration = In(u"einstellungen");
        optionen.Erweiterungsordner = {In(u"erweiterungen")};
        optionen.Host = Studio::StudioOrdner::Host();
        optionen.Arbeitsordner = ordner;
        auto studio = Neu<Hauptfenster>(std::move(optionen));
        studio->Show(host);
        // Nothing waits here, so the monkey is already at work while the extensions start.
        Nebenbei(studio->StarteErweiterungenAsync());
        const int befehle = los.Einmal(2) ? 20 : 3; // some do little else
        // Also ends when the monkey has closed the last window. The body may therefore count on
        // there being one when it picks.
        for (int i = 0, stoss = 0; i < schritte && !host->Fenster().empty(); i++) {
            Lebensbereich bereich;
            // stoss counts the acts up to the next frame. It starts at 0, so the first step draws.
            // If Stoss then gives 2, two steps act while it falls to 0, and the third draws again.
            if (stoss-- == 0) {
                stoss = los.Stoss();
                // Goes through a copy, because drawing may open or close windows and so change the
                // host's list.
                for (const auto& fenster : std::vector(host->Fenster()))
                    fenster->Bild(fenster->Zeit() + 16);
                continue;
            }
            if (los.Einmal(befehle))
                Befiehl(los, *studio);
            else // mostly in front
                Nutzer(los, *(los.Einmal(8) ? los.Eines(host->Fenster()) : host->Fenster().back())).Handle();
            // Only one step in four on average, so posted work piles up and is done after later
            // input has arrived.
            if (los.Einmal(4))
                dispatcher->Abarbeiten();
            if (los.Einmal(10)) // others need time for their answers
                dispatcher->Wartegriff().Warte(los.Zahl(20));
        }
        // Has to be read before the end, while the editors are still there to ask.
        const Texte ungespeichert = Ungespeichertes(*studio);
        studio->BeendeSofort();
        // Closing may need several turns of dispatcher work and frames. The limit makes a studio
        // that never closes fail the test instead of hanging it.
        for (int i = 0; i < 1000 && !host->Fenster().empty(); i++) {
            dispatcher->Abarbeiten();
            for (const auto& fenster : std::vector(host->Fenster()))
                fenster->Bilder(3);
            if (!host->Fenster().empty())
                dispatcher->Wartegriff().Warte(10);
        }
        EXPECT_TRUE(host->Fenster().empty()) << "the studio does not end";
        // The studio is let go before the search for its texts. The dispatcher has to stay until
        // that is over, since WarteBis keeps working it off.
        studio = nullptr;
        EXPECT_TRUE(WarteBis([&] { return IstGerettet(ungespeichert); }, [&] { dispatcher->Abarbeiten(); }))
            << "lost what wasn't saved";
        dispatcher->Dispose();
    }

private:
    using Texte = std::map<std::u16string, std::string>;
    /// Nothing once the user has said what becomes of it.
    static Texte Ungespeichertes(const Hauptfenster& studio) {
        Texte texte;
        // Disabled content is the sign that the question about unsaved files is settled; the map
        // then stays empty and IstGerettet is true at once. Two documents with the same path share
        // one entry, and the later one counts.
        if (Als<UIElement>(studio.Content())->IsEnabled())
            for (const auto& dokument : studio.Editoren())
                if (dokument->Geaendert())
                    texte[dokument->Pfad()] = dokument->Inhalt();
        return texte;
    }
    // Takes the map by value, as it strikes out what it finds and WarteBis asks again with the
    // full one. Path and content must both match, so an older text for the same path doesn't
    // count. Entries in the Notablage that nobody expects are passed over.
    static bool IstGerettet(Texte texte) {
        for (const Notablage& ablage : Notablage::Verwaiste())
            if (const auto text = texte.find(ablage.Pfad());
                text != texte.end() && text->second == AlsZeichen(ablage.Inhalt()))
                texte.erase(text);
        return texte.empty();
    }

    void Befiehl(Los& los, Hauptfenster& studio) {
        // A third of the calls open a file, two in fifteen a folder, and the other eight in
        // fifteen run any command.
        if (los.Einmal(3))
            return Nebenbei(studio.OeffneDateiAsync(In(los.Eines(Dateien))));
        if (los.Einmal(5))
            return Nebenbei(studio.Befehle().AusfuehrenAsync(u"studio.ordnerOeffnen",
                                                             {los.Einmal(2) ? ordner : In(u"fremd")}));
        // Asked anew each time, so the draw follows what is registered by then.
        const auto befehle = studio.Befehle().Alle();
        studio.FuehreAus(los.Eines(befehle)->Id);
    }
};

// 600 steps at 300 each make two seeds by default, the fewest with which a second studio finds
// what the first one left.
TEST_F(StudioAffe, BringtDasStudioNichtUm) {
    const Meldungen meldungen;
    const Spielplan plan(600);
    plan.Spiele([&](uint32_t samen, int) { Spiele(samen, plan.Schritte); });
}

} // namespace
} // namespace Tervan::Affen
