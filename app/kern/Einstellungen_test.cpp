#include "app/kern/Einstellungen.h"

#include "basis/proben/Probeordner.h"

namespace Tervan::Studio {

class EinstellungenTest : public Probeordner {};

TEST_F(EinstellungenTest, WerGewinnt) {
    Schreibe(u"b.json", "{ // comment\n \"a\": \"benutzer\", \"b\": 1.50, \"terminal.shell\": \"fish\", }");
    Schreibe(u"w/e.json", R"({"a": "ordner", "terminal.shell": "./boese.sh"})");
    auto e = Neu<Einstellungen>(In(u"b.json"), In(u"w/e.json"));
    e->SetzeVorgabe(u"c", true);
    e->SetzeVorgabe(u"a", u"vorgabe");
    EXPECT_EQ(e->LiesText(u"a"), u"ordner");
    EXPECT_EQ(e->LiesText(u"terminal.shell"), u"fish"); // no folder chooses a program
    EXPECT_EQ(e->Roh(u"b"), Json::Lies("1.50"));
    EXPECT_EQ(e->LiesText(u"b"), std::nullopt);
    EXPECT_EQ(e->Roh(u"c"), Json(true));
    EXPECT_FALSE(e->Roh(u"d").IstDa());

    std::vector<std::u16string> gemeldet;
    e->Geaendert += [&](const std::u16string& schluessel) { gemeldet.push_back(schluessel); };
    e->Setze(u"a", u"neu", true);
    e->WechsleArbeitsbereich(In(u"leer/e.json"));
    e->WechsleArbeitsbereich(In(u"leer/e.json"));
    EXPECT_EQ(e->LiesText(u"a"), u"benutzer");
    e->WechsleArbeitsbereich(u"");
    EXPECT_EQ(ArtVon(In(u"leer")), Dateiart::Fehlt);
    EXPECT_EQ(gemeldet, (std::vector<std::u16string>{u"a", u"", u""}));
    EXPECT_EQ(Json::Lies(Lies(u"w/e.json"))[u"a"], Json(u"neu"));
    EXPECT_TRUE(e->Meldungen().empty());
}

TEST_F(EinstellungenTest, UeberschreibtNurWasSieLasUndAenderte) {
    std::string mitKommentar = "{\"z\": 1, /* mine */ \"B\": 2}", kaputt = "{\"a\": 1 \"b\": 2}";
    Schreibe(u"b.json", mitKommentar);
    Schreibe(u"w.json", kaputt);
    auto e = Neu<Einstellungen>(In(u"b.json"), In(u"w.json"));
    ASSERT_EQ(e->Meldungen().size(), 1u);
    EXPECT_TRUE(e->Meldungen()[0].starts_with(In(u"w.json: ")));
    e->Speichere();
    EXPECT_EQ(Lies(u"b.json"), mitKommentar);
    EXPECT_EQ(Lies(u"w.json"), kaputt);

    Schreibe(u"b.json", R"({"z": 1, "hand": 3})"); // by the user, while the studio runs
    e->Setze(u"a", Json::Liste{1});
    e->Setze(u"c", u"x", true);
    e->Speichere();
    EXPECT_EQ(Lies(u"b.json"), "{\n  \"a\": [\n    1\n  ],\n  \"hand\": 3,\n  \"z\": 1\n}");
    EXPECT_EQ(Lies(u"w.json.unlesbar"), kaputt);
    EXPECT_EQ(Json::Lies(Lies(u"w.json")), Json(Json::Objekt{{u"c", u"x"}}));
}

TEST_F(EinstellungenTest, Grenzen) {
    std::string genau = "{}" + std::string((4 << 20) - 2, ' ');
    Schreibe(u"b.json", genau);
    Schreibe(u"w.json", "[]");
    EXPECT_EQ(Neu<Einstellungen>(In(u"b.json"), In(u"w.json"))->Meldungen(),
              std::vector{In(u"w.json: kein JSON-Objekt, nicht gelesen.")});
    Schreibe(u"b.json", genau + " ");
    auto e = Neu<Einstellungen>(In(u"b.json"));
    EXPECT_EQ(e->Meldungen(), std::vector{In(u"b.json: grösser als 4194304 Bytes, nicht gelesen.")});
    auto neu = Neu<Einstellungen>(In(u"neu/e.json"));
    neu->Speichere();
    EXPECT_EQ(Lies(u"neu/e.json"), "{}");
}

} // namespace Tervan::Studio
