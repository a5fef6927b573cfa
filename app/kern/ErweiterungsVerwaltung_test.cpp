/*
 * Loads small extensions from a folder made for the test and checks the messages, manifests and
 * activations that follow. SetUp ties the events of the manager and the host to two fields, which
 * the tests compare after their calls. One test covers loading when ids, settings and debuggers
 * clash, the other covers waking by events and running commands. Both write their manifests before
 * they call Suche and Lade, which work on what lies on the disk.
 */
#include "app/kern/ErweiterungsVerwaltung.h"

#include "app/kern/Probeoberflaeche.h"
#include "basis/proben/Probeordner.h"

namespace Tervan::Studio {

// The fields are built from the top down, so the registries, the settings and the host must stay
// above the manager that is given them.
class VerwaltungTest : public Probeordner {
protected:
    void SetUp() override {
        Probeordner::SetUp();
        verwaltung->Meldung += [this](const std::u16string& m) { meldungen.push_back(m); };
        // The ids are joined in the order of waking, so "alles b " also proves that "alles" came
        // first.
        host->Aktiviert += [this](const std::u16string& id) { aktivierte += id + u" "; };
    }
    void TearDown() override {
        // The host goes first, while the fields that its events write to still exist.
        host->DisposeAsync().Ergebnis();
        Probeordner::TearDown();
    }
    // `rest` is raw JSON behind the id, so it must begin with a comma and leave the last brace to
    // this method.
    void Lege(std::u16string_view ort, const std::string& id, const std::string& rest = "") {
        Schreibe(Verbinde(ort, u"/erweiterung.json"),
                 R"({"name":"N","version":"1","einstieg":"a.dll","id":")" + id + "\"" + rest + "}");
    }

    Ref<BefehlsRegister> befehle = Neu<BefehlsRegister>();
    Ref<BeitragsRegister> beitraege = Neu<BeitragsRegister>(befehle);
    Ref<Einstellungen> einstellungen = Neu<Einstellungen>(In(u"e.json"));
    Ref<HostAnschluss> host = Neu<HostAnschluss>(Pfad::Verbinde(Programmordner(), u"Probehost"),
                                                 std::make_shared<Probeoberflaeche>(), befehle);
    Ref<ErweiterungsVerwaltung> verwaltung =
        Neu<ErweiterungsVerwaltung>(befehle, beitraege, host, einstellungen);
    std::vector<std::u16string> meldungen;
    std::u16string aktivierte;
};

TEST_F(VerwaltungTest, Laedt) {
    std::string debugger =
        R"(,"beitraege":{"debugger":[{"typ":"d","titel":"D"}],"einstellungen":[{"schluessel":"s","typ":"text","titel":"S","vorgabe":"v"}]})";
    Lege(u"1/b", "x", debugger);
    Lege(u"1/a", "aus");
    Lege(u"1/.neu", "y");
    Lege(u"2/a", "x");
    Lege(u"2/b", "aus");
    // The same contributions as "x" but with another default. The search includes the quotes, so
    // it can't hit the "v" in "vorgabe".
    Lege(u"2/c", "z", std::string(debugger).replace(debugger.find("\"v\""), 3, "\"neu\""));
    Schreibe(u"2/d/erweiterung.json", "{");
    Schreibe(u"2/e/anderes", "");
    ErweiterungsSchalter schalter(In(u"schalter.json"));
    schalter.Setze(u"aus", false);
    // `meldungen` is passed by reference and compared after Lade has returned, so it already holds
    // what the event raised meanwhile.
    EXPECT_EQ(verwaltung->Lade(verwaltung->Suche({In(u"fehlt"), In(u"1"), In(u"2")}), &schalter), meldungen);
    ASSERT_EQ(meldungen.size(), 4u);
    EXPECT_EQ(meldungen[0],
              u"Die Erweiterung „x“ ist doppelt vorhanden; " + In(u"2/a") + u" wird übergangen.");
    EXPECT_EQ(meldungen[1], u"z: Die Einstellung „s“ ist schon belegt.");
    EXPECT_EQ(meldungen[2], u"Den Debugger „d“ meldet schon „x“ an; der von „z“ wird übergangen.");
    EXPECT_EQ(verwaltung->Manifeste().size(), 2u);
    // These are "aus", "x" and "z": doubles aren't counted again, and neither is "y" in the folder
    // with the dot.
    EXPECT_EQ(verwaltung->Gefundene().size(), 3u);
    EXPECT_FALSE(verwaltung->Gefundene()[0].An);
    // The setting of "z" was refused above, yet its default is the one that is read, not the "v"
    // of "x".
    EXPECT_EQ(host->EinstellungLesen(u"s"), u"neu");
}

TEST_F(VerwaltungTest, WecktWerWartet) {
    Lege(u"e/a", "alles", R"(,"aktivierung":["*"])");
    Lege(
        u"e/b", "b",
        R"(,"aktivierung":["arbeitsbereich:*.c"],"beitraege":{"befehle":[{"id":"gut","titel":"G"},{"id":"schlecht","titel":"S"}]})");
    Lege(u"e/c", "c",
         R"(,"aktivierung":["sprache:c"],"beitraege":{"sprachen":[{"id":"c","name":"C","endungen":["c"]}]})");
    Lege(u"e/d", "nein", R"(,"aktivierung":["sprache:c"],"beitraege":{"befehle":[{"id":"x","titel":"X"}]})");
    // Must exist before the start, as "b" waits for a folder with a file that fits *.c.
    Schreibe(u"w/a.c", "");
    verwaltung->Lade(verwaltung->Suche({In(u"e")}));
    verwaltung->StarteAsync(In(u"w")).Ergebnis();
    EXPECT_EQ(aktivierte, u"alles b ");
    EXPECT_EQ(verwaltung->DateiGeoeffnetAsync(u"x/y.C").Ergebnis()->Name, u"C");
    // A second file of the same language wakes nobody again and doesn't repeat the refusal of
    // "nein".
    verwaltung->DateiGeoeffnetAsync(u"z.c").Ergebnis();
    EXPECT_EQ(verwaltung->DateiGeoeffnetAsync(u"z.d").Ergebnis(), nullptr);
    EXPECT_EQ(aktivierte, u"alles b c ");
    std::u16string weigerung = u"Die Erweiterung „nein“ liess sich nicht aktivieren: mag nicht";
    EXPECT_EQ(meldungen, std::vector{weigerung});

    EXPECT_FALSE(befehle->AusfuehrenAsync(u"gut").Ergebnis());
    EXPECT_EQ(Beschreibe(befehle->AusfuehrenAsync(u"schlecht").Ergebnis()).Nachricht, u"schlecht");
    // The command belongs to "nein", so running it tries the activation anew. The reason comes as
    // a second message and not as the result, unlike the error of "schlecht".
    EXPECT_FALSE(befehle->AusfuehrenAsync(u"x").Ergebnis());
    EXPECT_EQ(meldungen, (std::vector{weigerung, weigerung}));
}

} // namespace Tervan::Studio
