/*
 * Checks, on real files in a probe folder, how defaults, the user's file and the folder's file are
 * layered, and what saving does to them. A value given to Setze counts at once but reaches the
 * disk only when Speichere() or the function from Speicherung() runs, so the tests compare file
 * contents around that step. Unreadable files, kept comments, two writers of one file, links and
 * the size limit are covered too.
 */
#include "app/kern/Einstellungen.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

#include <filesystem>

namespace Tervan::Studio {

class EinstellungenTest : public Probeordner {};

TEST_F(EinstellungenTest, WerGewinnt) {
    // The comment and the trailing comma belong to the case: the user's values are found below
    // only if the reader accepts both.
    Schreibe(u"b.json", "{ // comment\n \"a\": \"benutzer\", \"b\": 1.50, \"terminal.shell\": \"fish\", }");
    Schreibe(u"w/e.json", R"({"a": "ordner", "terminal.shell": "./boese.sh"})");
    auto e = Neu<Einstellungen>(In(u"b.json"), In(u"w/e.json"));
    e->SetzeVorgabe(u"c", true);
    e->SetzeVorgabe(u"a", u"vorgabe");
    EXPECT_EQ(e->LiesText(u"a"), u"ordner");
    EXPECT_EQ(e->LiesText(u"terminal.shell"), u"fish"); // no folder chooses a program
    EXPECT_EQ(e->Roh(u"b"), Json::Lies("1.50"));
    // "b" holds a number, and LiesText yields nothing for it rather than its digits.
    EXPECT_EQ(e->LiesText(u"b"), std::nullopt);
    EXPECT_EQ(e->Roh(u"c"), Json(true));
    EXPECT_FALSE(e->Roh(u"d").IstDa());

    std::vector<std::u16string> gemeldet;
    e->Geaendert += [&](const std::u16string& schluessel) { gemeldet.push_back(schluessel); };
    // With true as third argument the value goes to the folder's file, not the user's: "neu" turns
    // up in w/e.json once that is saved.
    e->Setze(u"a", u"neu", true);
    // The switch hands back the file of the previous folder with "neu" still unsaved in it; it
    // gets to disk only because alte is saved further down.
    const auto alte = e->WechsleArbeitsbereich(Einstellungen::LiesOrdner(In(u"leer/e.json")));
    EXPECT_FALSE(e->WechsleArbeitsbereich(Einstellungen::LiesOrdner(In(u"leer/e.json"))));
    EXPECT_EQ(e->LiesText(u"a"), u"benutzer");
    // Nothing was set for this folder, so saving its file doesn't even create the folder.
    e->WechsleArbeitsbereich({})->Speichere();
    EXPECT_EQ(ArtVon(In(u"leer")), Dateiart::Fehlt);
    // Setze reports its key, a real switch the empty string. The second switch to the same path
    // returns nothing and reports nothing, hence three entries and not four.
    EXPECT_EQ(gemeldet, (std::vector<std::u16string>{u"a", u"", u""}));
    alte->Speichere();
    EXPECT_EQ(Json::Lies(Lies(u"w/e.json"))[u"a"], Json(u"neu"));
    EXPECT_TRUE(e->Meldungen().empty());
}

TEST_F(EinstellungenTest, UeberschreibtNurWasSieLasUndAenderte) {
    // In kaputt the comma between the two members is missing, which makes it unreadable.
    std::string mitKommentar = "{\"z\": 1, /* mine */ \"B\": 2}", kaputt = "{\"a\": 1 \"b\": 2}";
    Schreibe(u"b.json", mitKommentar);
    Schreibe(u"w.json", kaputt);
    auto e = Neu<Einstellungen>(In(u"b.json"), In(u"w.json"));
    ASSERT_EQ(e->Meldungen().size(), 1u);
    EXPECT_TRUE(e->Meldungen()[0].starts_with(In(u"w.json: ")));
    e->Speicherung()();
    EXPECT_EQ(Lies(u"b.json"), mitKommentar);
    EXPECT_EQ(Lies(u"w.json"), kaputt);

    Schreibe(u"b.json", R"({"z": 1, "hand": 3})"); // by the user, while the studio runs
    e->Setze(u"a", Json::Liste{1});
    e->Setze(u"c", u"x", true);
    // The folder's file is still broken, so saving throws, yet the user's file has been written by
    // then: "a" is merged with what was added by hand. "c" stays in memory and goes out with the
    // next save.
    EXPECT_THROW(e->Speicherung()(), IOException);
    EXPECT_EQ(Lies(u"b.json"), "{\n  \"a\": [\n    1\n  ],\n  \"hand\": 3,\n  \"z\": 1\n}");
    EXPECT_EQ(Lies(u"w.json"), kaputt);
    EXPECT_EQ(e->LiesText(u"c"), u"x");
    Schreibe(u"w.json", "{\"a\": 1}"); // the user has mended it
    e->Speicherung()();
    EXPECT_EQ(Json::Lies(Lies(u"w.json")), Json(Json::Objekt{{u"a", 1}, {u"c", u"x"}}));
}

TEST_F(EinstellungenTest, KommentareBleiben) {
    Schreibe(u"b.json", "{\n  // never below 4\n  \"z\": 4,\n  \"B\": 1.50\n}\n");
    const auto e = Neu<Einstellungen>(In(u"b.json"));
    e->Setze(u"B", 2);
    e->Setze(u"a", u"x");
    // An empty value for a key that isn't there leaves no trace in the file.
    e->Setze(u"c", {});
    e->Speicherung()();
    EXPECT_EQ(Lies(u"b.json"), "{\n  // never below 4\n  \"z\": 4,\n  \"B\": 2,\n  \"a\": \"x\"\n}\n");
}

TEST_F(EinstellungenTest, ZweiStudiosVerlierenNichts) {
    Schreibe(u"s.json", "<<<<<<<");
    Einstellungsdatei eins(In(u"s.json")), zwei(In(u"s.json"));
    // Passing the value seen before lets a save merge lists by difference. [a, b] is there when
    // zwei goes from [] to [c], which adds c; eins then goes from [a, b] to [b], which takes away
    // only a, and [b, c] remains.
    const auto setze = [](Einstellungsdatei& datei, const char16_t* name, Json wert, const Json& vorher) {
        datei.Setze(name, std::move(wert), vorher);
        datei.Speichere();
    };
    setze(eins, u"liste", Json::Liste{u"a", u"b"}, Json::Liste());
    EXPECT_EQ(Lies(u"s.json.unlesbar"), "<<<<<<<"); // nobody is going to mend what only studios write
    setze(zwei, u"liste", Json::Liste{u"c"}, Json::Liste());
    setze(zwei, u"anderes", 1, {});
    setze(eins, u"liste", Json::Liste{u"b"}, Json::Liste{u"a", u"b"});
    EXPECT_EQ(Json::Lies(Lies(u"s.json")), Json::Lies(R"({"anderes": 1, "liste": ["b", "c"]})"));
    EXPECT_TRUE(zwei.LiesNeu());
    EXPECT_EQ(zwei.Finde(u"liste"), Json(Json::Liste{u"b", u"c"}));
}

/// The user's own file may be a link; whoever made a folder may have put one into it.
TEST_F(EinstellungenTest, VerweiseGeltenNurBeimBenutzer) {
    Schreibe(u"fremd", R"({"a": 1})");
    for (const char* name : {"b.json", "w.json"})
        std::filesystem::create_symlink("fremd", NachUtf8(In(VonUtf8(name))));
    auto e = Neu<Einstellungen>(In(u"b.json"), In(u"w.json"));
    // Had the folder's link been followed, its value would win and the origin would be the folder.
    EXPECT_EQ(e->Von(u"a"), Einstellungen::Herkunft::Benutzer);
    e->Setze(u"b", 2, true);
    e->Setze(u"c", 3);
    e->Speicherung()();
    EXPECT_EQ(Json::Lies(Lies(u"fremd")), Json(Json::Objekt{{u"a", 1}, {u"c", 3}}));
    // The link is replaced by a file of its own; "b" doesn't reach the file it pointed to.
    EXPECT_EQ(Json::Lies(Lies(u"w.json")), Json(Json::Objekt{{u"b", 2}}));
}

TEST_F(EinstellungenTest, Grenzen) {
    // The braces take 2 bytes and spaces the rest, 4194304 in all: exactly the limit is read, one
    // byte more is refused.
    std::string genau = "{}" + std::string((4 << 20) - 2, ' ');
    Schreibe(u"b.json", genau);
    Schreibe(u"w.json", "[]");
    EXPECT_EQ(Neu<Einstellungen>(In(u"b.json"), In(u"w.json"))->Meldungen(),
              std::vector{In(u"w.json: kein JSON-Objekt, nicht gelesen.")});
    Schreibe(u"b.json", genau + " ");
    auto e = Neu<Einstellungen>(In(u"b.json"));
    EXPECT_EQ(e->Meldungen(), std::vector{In(u"b.json: grösser als 4194304 Bytes, nicht gelesen.")});
    auto neu = Neu<Einstellungen>(In(u"neu/e.json"));
    // The user's file is created along with its folder even when nothing was set.
    neu->Speicherung()();
    EXPECT_EQ(Lies(u"neu/e.json"), "{}");
}

} // namespace Tervan::Studio
