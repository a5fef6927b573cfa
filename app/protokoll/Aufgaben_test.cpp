/*
 * Tries the limits for tasks, profiles, file patterns and debugger starts, mostly with one value
 * just beyond each. The tests begin with something good, spoil it and compare the messages word
 * for word, so a changed text or a changed order of the checks shows here.
 */
#include "app/protokoll/Aufgaben.h"

#include "basis/zahlen/Zahl.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

using Texte = std::vector<std::u16string>;

// Has just what a task needs to pass; whatever is added or changed in a test is then the reason
// for its failure.
static StudioAufgabe Gute() {
    return {.Id = u"a", .Titel = u"A", .Gruppe = u"erstellen", .Programm = u"make"};
}

TEST(AufgabenGrenzen, NurBrauchbareAufgaben) {
    // Eleven copies, ten of them with the id "a". Numbers 0 to 8 are spoilt below; 9 stays good
    // although bad ones with its id came before it, and 10 fails as its double.
    std::vector<StudioAufgabe> schlechte(11, Gute());
    schlechte[0].Id = u"a\n";
    schlechte[1].Titel = u" ";
    schlechte[2].Gruppe = u"Erstellen";
    schlechte[3].Programm = u"";
    schlechte[4].Programm = std::u16string(4097, u'x');
    schlechte[5].Argumente.resize(65);
    schlechte[6].Argumente = {std::u16string(1, u'\0')};
    schlechte[7].Argumente = {std::u16string(32'769, u'x')};
    schlechte[8].Umgebung.emplace();
    // 257 different names, one more than allowed.
    for (int i = 0; i < 257; i++)
        (*schlechte[8].Umgebung)[ZahlText(i)] = u"";
    schlechte[9].Argumente.resize(64); // good
    Texte fehler;
    EXPECT_EQ(AufgabenGrenzen::Pruefe(schlechte, fehler).size(), 1u);
    EXPECT_EQ(fehler.size(), 10u); // the last one has the id of the good one
    EXPECT_EQ(fehler[9],
              u"Aufgabe „a“ ist unbrauchbar (Kennung, Titel, Gruppe, Programm, Argumente oder doppelt).");
}

TEST(AufgabenGrenzen, MusterFallenEinzelnWeg) {
    StudioAufgabe a = Gute();
    a.Fehlermuster = {{u"$tsc"},          {u""}, {u"$MSBUILD"}, {u"(x)\\1"}, {std::u16string(2001, u'x')},
                      {u"(?<datei>\\w+)"}};
    // Sixteen patterns are looked at: the six above and ten times "$nein". Those ten and three of
    // the six make 13 messages; the empty one is dropped silently.
    a.Fehlermuster.resize(30, {u"$nein"});
    Texte fehler;
    auto gute = AufgabenGrenzen::Pruefe({a}, fehler);
    EXPECT_EQ(gute.at(0).Fehlermuster, (std::vector<Fehlermuster>{{u"$tsc"}, {u"(?<datei>\\w+)"}}));
    ASSERT_EQ(fehler.size(), 13u);
    EXPECT_EQ(fehler[0], u"Aufgabe „a“: Das eingebaute Muster „$MSBUILD“ gibt es nicht.");
    EXPECT_TRUE(fehler[1].starts_with(u"Aufgabe „a“: Fehlermuster unbrauchbar ("));
    EXPECT_EQ(fehler[2], u"Aufgabe „a“: Fehlermuster unbrauchbar (leer oder länger als 2000 Zeichen).");
}

TEST(AufgabenGrenzen, Startprofile) {
    std::vector<Startprofil> profile;
    // Profile 1 is refused, so the 200th good one is number 200, and number 201 sets off the
    // message about the rest.
    for (int i = 0; i < 202; i++)
        profile.push_back({.Id = ZahlText(i), .Titel = u"P", .Programm = u"p"});
    profile[0].Debuggen = {u"clr", u"Launch", Json::Objekt{}};
    // Set but empty, which is not the same as missing.
    profile[1].VorherAufgabe = u"";
    profile[2].Debuggen = {u"clr", u"attach", Json::Objekt{}};
    Texte fehler;
    auto gute = AufgabenGrenzen::Pruefe(profile, fehler);
    EXPECT_EQ(gute.size(), 200u);
    // Profile 1 is gone, so gute[1] is profile 2, whose "attach" is accepted. Profile 0 has lost
    // just its debugger's part because of the capital in "Launch".
    EXPECT_TRUE(!gute[0].Debuggen && gute[1].Debuggen);
    EXPECT_EQ(fehler, (Texte{u"Startprofil „0“: Debuggen fällt weg („anfrage“ muss launch oder attach sein).",
                             u"Startprofil „1“ ist unbrauchbar.",
                             u"Mehr als 200 Startprofile; der Rest fällt weg."}));
}

TEST(AufgabenGrenzen, Arbeitsbereichsmuster) {
    auto gut = [](std::u16string_view e) { return AufgabenGrenzen::IstArbeitsbereichMuster(e); };
    for (auto e : {u"arbeitsbereich:*.cs", u"arbeitsbereich:**/süß-?_1.x"})
        EXPECT_TRUE(gut(e));
    // In turn: nothing after the prefix, a leading slash, "..", a space, a prefix with a capital,
    // and no prefix.
    for (auto e : {u"arbeitsbereich:", u"arbeitsbereich:/x", u"arbeitsbereich:a/../b", u"arbeitsbereich:a b",
                   u"Arbeitsbereich:x", u"x"})
        EXPECT_FALSE(gut(e));
}

TEST(DebugGrenzen, Startangaben) {
    DebugAdapterStart gut{.Programm = u"gdb", .Argumente = {}};
    // `{}` above leaves no list at all, which the check refuses; an empty list is good.
    gut.Argumente.emplace();
    struct {
        std::function<void(DebugAdapterStart&)> aendere;
        std::u16string grund;
    } faelle[] = {
        {[](auto& s) {
             // The highest port there is. With a port, the program may be missing.
             s.Port = 65'535;
             s.Programm = {};
         },
         u""},
        {[](auto& s) { s.Port = 65'536; }, u"ungültiger Port"},
        {[](auto& s) { s.Programm = u""; }, u"weder Programm noch Port"},
        {[](auto& s) { s.Programm = std::u16string(4097, u'x'); }, u"ungültiges Programm"},
        {[](auto& s) { s.Argumente = std::nullopt; }, u"ungültige Argumente"},
        {[](auto& s) {
             // A list in which the second argument has no value.
             s.Argumente = {{u"a", std::nullopt}};
         },
         u"ungültige Argumente"},
        {[](auto& s) {
             s.Konfiguration = {u"X", u"launch", Json::Objekt{}};
         },
         u"ungültige Debugger-Art"},
        {[](auto& s) {
             // This is JSON's null and so no object.
             s.Konfiguration = {u"x", u"launch", nullptr};
         },
         u"die Argumente müssen ein JSON-Objekt sein"},
    };
    for (auto& f : faelle) {
        // Every case gets a fresh copy, so that no change reaches the next one.
        DebugAdapterStart start = gut;
        f.aendere(start);
        EXPECT_EQ(DebugGrenzen::Pruefe(start), f.grund);
    }
    // The last one has nothing but allowed letters and fails by its length.
    for (auto typ :
         {u"", u"Node", u"2node", u"-node", u"my_type", u"aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa"})
        EXPECT_FALSE(DebugGrenzen::IstTyp(typ));
}

} // namespace Tervan::Studio
