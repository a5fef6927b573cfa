#include "app/affe/Meldungen.h"
#include "app/affe/Nutzer.h"
#include "app/fenster/Hauptfenster.h"

#include "basis/proben/Probeordner.h"
#include "ui/core/Nebenbei.h"

// The monkey in the studio: it opens files, runs every command, types, clicks and drags, and talks to
// whatever window has just opened. The studio must have nothing to report, and must end when it is told to.

namespace Tervan::Affen {
namespace {

using namespace Studio::App;

class StudioAffe : public Probeordner {
protected:
    static constexpr std::u16string_view Dateien[] = {u"a.cs",     u"b.cpp",      u"seite.larix",
                                                      u"text.txt", u"daten.json", u"fehlt"};
    void SetUp() override {
        Probeordner::SetUp();
        for (const char* name : {"HOME", "XDG_STATE_HOME", "XDG_CONFIG_HOME"})
            setenv(name, Pfad::FuerSystem(In(u"heim")).c_str(), 1);
        setenv("SHELL", "/bin/cat", 1); // whatever is typed there does nothing
        Schreibe(u"a.cs", "namespace N {\n    class A {\n        int b = 5; // fünf\n    }\n}\n");
        Schreibe(u"b.cpp", "#include <vector>\nint main() {\n    return 0;\n}\n");
        Schreibe(u"seite.larix",
                 "<StackPanel xmlns=\"urn:tervan:larix\">\n    <Button>Ja</Button>\n</StackPanel>\n");
        std::string text(3000, 'x');
        text += "\n\tEnde ohne Zeilenende";
        Schreibe(u"text.txt", text);
        Schreibe(u"daten.json", "{\"a\": [1, 2, {\"b\": null}]}\n");
    }

    void Spiele(uint32_t samen, int schritte) {
        Los los(samen);
        const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
        const auto host = Neu<Hosts::HeadlessHost>();
        // On a small screen there is less to draw.
        host->FensterErzeugt += [](Hosts::HeadlessFenster& f) {
            f.Bildschirm = {1000, 700};
            f.Eilig = true;
        };
        StudioOptionen optionen;
        optionen.Konfiguration = In(u"einstellungen");
        optionen.Arbeitsordner = ordner;
        auto studio = Neu<Hauptfenster>(std::move(optionen));
        studio->Show(host);
        for (int i = 0, stoss = 0; i < schritte && !host->Fenster().empty(); i++) {
            Lebensbereich bereich;
            if (stoss-- == 0) {
                stoss = los.Stoss();
                for (const auto& fenster : std::vector(host->Fenster()))
                    fenster->Bild(fenster->Zeit() + 16);
                continue;
            }
            if (los.Einmal(20))
                Befiehl(los, *studio);
            else // mostly in front
                Nutzer(los, *(los.Einmal(8) ? los.Eines(host->Fenster()) : host->Fenster().back())).Handle();
            if (los.Einmal(4))
                dispatcher->Abarbeiten();
        }
        studio->BeendeSofort();
        for (int i = 0; i < 1000 && !host->Fenster().empty(); i++) {
            dispatcher->Abarbeiten();
            for (const auto& fenster : std::vector(host->Fenster()))
                fenster->Bilder(3);
            if (!host->Fenster().empty())
                dispatcher->Wartegriff().Warte(10);
        }
        EXPECT_TRUE(host->Fenster().empty()) << "the studio does not end";
        dispatcher->Dispose();
    }

private:
    void Befiehl(Los& los, Hauptfenster& studio) {
        if (los.Einmal(3))
            return Nebenbei(studio.OeffneDateiAsync(In(los.Eines(Dateien))));
        const auto befehle = studio.Befehle().Alle();
        studio.FuehreAus(los.Eines(befehle)->Id);
    }
};

TEST_F(StudioAffe, BringtDasStudioNichtUm) {
    const Meldungen meldungen;
    const Spielplan plan(600);
    plan.Spiele([&](uint32_t samen, int) { Spiele(samen, plan.Schritte); });
}

} // namespace
} // namespace Tervan::Affen
