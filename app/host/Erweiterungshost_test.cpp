#include "app/kern/AufgabenDienst.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/Probeoberflaeche.h"
#include "app/kern/SprachDienste.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/proben/Probeordner.h"

namespace Tervan::Studio {

/// The whole road: the studio's services, the host as its own program, and extensions.
class HostWegTest : public Probeordner {
protected:
    void SetUp() override {
        Probeordner::SetUp();
        sprachdienste->Verbinde(*host, verwaltung->Sprachen());
    }
    void TearDown() override {
        host->DisposeAsync().Ergebnis();
        sprachdienste->DisposeAsync().Ergebnis();
        Probeordner::TearDown();
    }

    std::shared_ptr<Probeoberflaeche> ui = std::make_shared<Probeoberflaeche>();
    Ref<BefehlsRegister> befehle = Neu<BefehlsRegister>();
    Ref<DiagnosenSammlung> diagnosen = Neu<DiagnosenSammlung>();
    Ref<HostAnschluss> host =
        Neu<HostAnschluss>(Pfad::Verbinde(Programmordner(), u"Tervan.Studio.Host"), ui, befehle);
    Ref<SprachDienste> sprachdienste = Neu<SprachDienste>(ui, diagnosen);
    Ref<ErweiterungsVerwaltung> verwaltung = Neu<ErweiterungsVerwaltung>(
        befehle, Neu<BeitragsRegister>(befehle), host, Neu<Einstellungen>(In(u"e.json")));
    std::vector<std::u16string> fehler;
};

TEST_F(HostWegTest, MitgelieferteErweiterungen) {
    Schreibe(u"w/Makefile", "all:\n\t@gcc -Wall -c süß.c\n");
    Schreibe(u"w/süß.c", "void f(void) {\n  int x;\n  y = 1;\n}\n");
    Schreibe(u"w/main.py", "");
    EXPECT_EQ(verwaltung->Lade({Pfad::Verbinde(Programmordner(), u"../erweiterungen")}), fehler);
    EXPECT_EQ(verwaltung->Manifeste().size(), 2u);
    verwaltung->StarteAsync(In(u"w")).Ergebnis();

    auto aufgaben = host->AufgabenAsync(fehler).Ergebnis();
    EXPECT_EQ(aufgaben.size(), 5u);
    EXPECT_EQ(host->StartprofileAsync(fehler).Ergebnis().size(), 2u);
    EXPECT_EQ(fehler, std::vector<std::u16string>());
    auto adapter =
        host->DebugAdapterAsync(u"studio.python", {u"debugpy", u"launch", Json::Objekt{}}).Ergebnis();
    EXPECT_EQ(adapter.Start->Programm, u"python3");

    struct Stumm : IAufgabenAusgabe {
        void Zeile(std::u16string_view) override {}
    };
    auto lauf = Neu<AufgabenDienst>(diagnosen, [&] { return In(u"w"); })
                    ->FuehreAusAsync(*aufgaben.at(0).Aufgabe, std::make_shared<Stumm>())
                    .Ergebnis();
    EXPECT_EQ(lauf, (AufgabenLauf{2, false, 1, 1}));
    auto gefunden = diagnosen->Von(Dateiuri::Von(In(u"w/süß.c")));
    ASSERT_FALSE(gefunden.empty());
    EXPECT_EQ(gefunden[0].Bereich.Start, (Global::Lsp::Position{2, 2}));

    host->MeldeArbeitsordner(In(u"leer"));
    EXPECT_EQ(host->AufgabenAsync(fehler).Ergebnis().size(), 1u);
}

TEST_F(HostWegTest, OhneServerGehtDerRest) {
    Schreibe(u"e/x/erweiterung.json",
             R"({"id":"x","name":"X","version":"1","einstieg":"x.dll","aktivierung":["sprache:x"],
        "beitraege":{"sprachen":[{"id":"x","name":"X","endungen":["x"]}]}})");
    Schreibe(u"e/x/x.dll", R"({"sprachserver":[{"sprache":"x","programm":"gibt-es-nicht","hinweis":"Holen!"}],
        "aufgaben":[{"aufgabe":{"id":"a","titel":"A","gruppe":"sonstige","programm":"true"}}]})");
    Schreibe(u"e/y/erweiterung.json",
             R"({"id":"y","name":"Y","version":"1","einstieg":"y.dll","aktivierung":["sprache:x"]})");
    Schreibe(u"e/y/y.dll", "MZ");
    std::u16string meldung;
    verwaltung->Meldung += [&](const std::u16string& m) { meldung += m; };
    verwaltung->Lade({In(u"e")});
    verwaltung->StarteAsync(u"").Ergebnis();
    verwaltung->DateiGeoeffnetAsync(u"a.x").Ergebnis();
    verwaltung->DateiGeoeffnetAsync(u"b.x").Ergebnis();
    EXPECT_TRUE(host->IstAktiv(u"x"));
    EXPECT_TRUE(meldung.starts_with(u"Die Erweiterung „y“ liess sich nicht aktivieren: "));
    EXPECT_EQ(host->AufgabenAsync(fehler).Ergebnis().size(), 1u);
    std::u16string gesagt = u"Warnung: Der Sprachserver liess sich nicht starten (gibt-es-nicht)";
    EXPECT_NE(ui->Notizen().find(gesagt), std::u16string::npos);
    EXPECT_EQ(ui->Notizen().find(gesagt), ui->Notizen().rfind(gesagt));
}

} // namespace Tervan::Studio
