/*
 * Drives Arbeitsbereich with real files in a test folder and a fake project source. The fake
 * decides which sources and pages a project has and counts the questions, which shows whether an
 * answer came from memory. Changes on disk take effect only after DateiGeaendert or SiehNach, so
 * most tests write first and then report.
 */
#include "larix/projekt/Arbeitsbereich.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Aufwand.h"

#include <functional>

#include <unistd.h>

namespace Tervan::UI::Larix {
namespace {

class Probequelle final : public IProjektQuelle {
    TERVAN_KLASSE(Probequelle, IProjektQuelle, u"Test")
public:
    Projektantwort Lade(const std::u16string& projektDatei, const CancellationToken& ct) override {
        // Counted before the cancellation check, so a cancelled load counts as a question too.
        Fragen++;
        ct.Pruefe();
        if (!Fehler.empty())
            return {{}, Fehler};
        ProjektInfo info{.ProjektDatei = projektDatei,
                         .AssemblyName = u"Probe",
                         .Quellen = Quellen,
                         .LarixDateien = Seiten};
        return {info, {}};
    }
    int Fragen = 0;
    std::u16string Fehler;
    std::vector<std::u16string> Quellen, Seiten;
};

class ArbeitsbereichTest : public Probeordner {
protected:
    // Gives the project file relative to the test folder, or the message if there is no state.
    // Each call goes through Fuer and can therefore trigger a load.
    std::string Projekt(std::u16string_view datei) {
        auto antwort = bereich.Fuer(In(datei), {});
        return antwort.Stand ? NachUtf8(antwort.Stand->Info.ProjektDatei.substr(ordner.size() + 1))
                             : NachUtf8(antwort.Meldung);
    }
    /// With the folder where the search has ended.
    std::string KeinProjekt(std::u16string_view geoeffnet) {
        return "Zu dieser Datei gibt es kein C#-Projekt (*.csproj) von ihrem Ordner hinauf bis „" +
               NachUtf8(Pfad::OhneEndtrenner(In(geoeffnet))) +
               "“, dem geöffneten Ordner; nur die Form wird geprüft. Liegt das Projekt darüber, hilft es, "
               "dessen Ordner zu öffnen.";
    }
    // Needs a project that loads, since it uses the state without a check. It asks Fuer again each
    // time and so sees the newest compilation.
    CSharp::INamedTypeSymbol Typ(std::u16string_view name) {
        return bereich.Fuer(In(u"a.larix"), {}).Stand->Kompilation->GetTypeByMetadataName(name);
    }

    const Ref<Probequelle> quelle = Neu<Probequelle>();
    Arbeitsbereich bereich{quelle};
};

TEST_F(ArbeitsbereichTest, FindetDasNaechsteProjekt) {
    // Written in the opposite order, so that the expected a.CSPROJ can't come from the order of
    // creation. The capital letters show that the case of the ending doesn't matter.
    Schreibe(u"b.csproj", "");
    Schreibe(u"a.CSPROJ", "");
    Schreibe(u"tief/unten/x.larix", "");
    Schreibe(u"anders/c.csproj", "");
    EXPECT_EQ(Projekt(u"tief/unten/x.larix"), "a.CSPROJ");
    EXPECT_EQ(Projekt(u"anders/x.larix"), "anders/c.csproj");

    // The limits overlap, one has a trailing slash and one is just a space. The nearer "tief"
    // wins, so the projects above it are out of reach.
    bereich.SetzeGrenzen({In(u""), In(u"tief/"), u" "});
    EXPECT_EQ(Projekt(u"tief/unten/x.larix"), KeinProjekt(u"tief")); // the narrowest root ends the search
    Schreibe(u"tief/d.csproj", "");
    EXPECT_EQ(Projekt(u"tief/unten/x.larix"), KeinProjekt(u"tief")); // until somebody says that there is one
    bereich.DateiGeaendert(In(u"tief/d.csproj"), DateiAenderung::Erzeugt);
    EXPECT_EQ(Projekt(u"tief/unten/x.larix"), "tief/d.csproj");
}

TEST_F(ArbeitsbereichTest, FragtNurNachAenderungenNeu) {
    Schreibe(u"a.csproj", "");
    int projekte = 0;
    bereich.ProjektGeaendert += [&] { projekte++; };
    quelle->Fehler = u"kaputt.";
    EXPECT_EQ(Projekt(u"x.larix"), "Das Projekt a.csproj liess sich nicht laden: kaputt.");
    // Another page of the same folder gets the remembered error: still one question and one event.
    EXPECT_EQ(Projekt(u"y.larix"), "Das Projekt a.csproj liess sich nicht laden: kaputt.");
    EXPECT_EQ(quelle->Fragen, 1);
    EXPECT_EQ(projekte, 1);

    quelle->Fehler.clear();
    bereich.DateiGeaendert(In(u"obj/project.assets.json"), DateiAenderung::Geaendert);
    EXPECT_EQ(projekte, 2);
    CancellationTokenSource abbruch;
    abbruch.BrichAb();
    // The cancelled load is the second question. It leaves no error behind, so the next call asks
    // a third time and succeeds, and the last one is answered from the state.
    EXPECT_THROW(bereich.Fuer(In(u"x.larix"), abbruch.Token()), OperationCanceledException);
    EXPECT_EQ(Projekt(u"x.larix"), "a.csproj");
    EXPECT_EQ(Projekt(u"x.larix"), "a.csproj");
    EXPECT_EQ(quelle->Fragen, 3);
}

TEST_F(ArbeitsbereichTest, FindetGeaenderteProjektdateienSelbst) {
    Schreibe(u"tief/x.larix", "");
    bereich.SetzeGrenzen({ordner});
    EXPECT_EQ(Projekt(u"tief/x.larix"), KeinProjekt(u""));
    quelle->Fehler = u"kaputt.";
    int fragen = 0;
    // Each round changes something else: a project appears, its size changes, a props file joins,
    // a nearer project appears, and that one gets its packages. The load fails each time, which
    // leaves just the remembered error to be dropped.
    for (const char16_t* datei : {u"a.csproj", u"a.csproj", u"Directory.Build.props", u"tief/b.csproj",
                                  u"tief/obj/project.assets.json"}) {
        // The size grows from 1 to 5 with each round, so the second a.csproj differs from the
        // first even if the clock hasn't moved on.
        Schreibe(datei, std::string(size_t(++fragen), ' '));
        bereich.SiehNach();
        Projekt(u"tief/x.larix");
        EXPECT_EQ(quelle->Fragen, fragen) << NachUtf8(datei);
    }
    bereich.SiehNach();
    Projekt(u"tief/x.larix");
    EXPECT_EQ(quelle->Fragen, fragen) << "nothing new";
}

TEST_F(ArbeitsbereichTest, HaeltQuellenAktuell) {
    Schreibe(u"a.csproj", "");
    Schreibe(u"A.cs", "class A { }");
    Schreibe(u"a.cs", "class B { }"); // another file, whatever its name looks like
    // A.cs stands here twice and fehlt.cs doesn't exist. Three trees result: the double one counts
    // once, and the missing one still has its place.
    quelle->Quellen = {In(u"A.cs"), In(u"A.cs"), In(u"a.cs"), In(u"fehlt.cs")};
    int aenderungen = 0;
    bereich.Geaendert += [&](Projektstand& stand) {
        aenderungen++;
        // Version and events run in step, starting with 1 for the load itself.
        EXPECT_EQ(stand.Version, aenderungen);
    };
    EXPECT_TRUE(Typ(u"A") && Typ(u"B"));
    EXPECT_EQ(bereich.Fuer(In(u"a.larix"), {}).Stand->Baeume.size(), 3u);

    Schreibe(u"A.cs", "class C { }");
    bereich.DateiGeaendert(In(u"A.cs"), DateiAenderung::Geaendert);
    EXPECT_TRUE(!Typ(u"A") && Typ(u"B") && Typ(u"C"));
    Schreibe(u"neu/D.cs", "class D { }");
    bereich.DateiGeaendert(In(u"neu/D.cs"), DateiAenderung::Geaendert); // of which nobody has told
    EXPECT_FALSE(Typ(u"D"));
    Schreibe(u"obj/E.cs", "class E { }");
    bereich.DateiGeaendert(In(u"obj/E.cs"), DateiAenderung::Erzeugt);
    bereich.DateiGeaendert(In(u"obj/E.cs"), DateiAenderung::Geloescht);
    // The length is given because the text would otherwise end at the null character.
    bereich.DateiGeaendert(std::u16string(u"/x\0.cs", 6), DateiAenderung::Erzeugt);
    EXPECT_FALSE(Typ(u"E"));
    bereich.DateiGeaendert(In(u"a.cs"), DateiAenderung::Geloescht);
    EXPECT_FALSE(Typ(u"B"));
    // The load, the changed A.cs and the deleted a.cs. The reports for neu/D.cs, obj/E.cs and the
    // path with the null character raise nothing.
    EXPECT_EQ(aenderungen, 3);
}

TEST_F(ArbeitsbereichTest, LaesstAusWasZuVielKostet) {
    Schreibe(u"a.csproj", "");
    Schreibe(u"A.cs", "class A : B { int a, b, c; }");
    Schreibe(u"B.cs", "class B { }");
    quelle->Quellen = {In(u"A.cs"), In(u"B.cs")};
    const CSharp::INamedTypeSymbol a = Typ(u"A");
    {
        // The small allowance holds for this block only, so reading the members of A fails here
        // while the lookups afterwards work normally.
        const CSharp::Aufwand wenig(100);
        EXPECT_THROW(a.GetMembers(), CSharp::ZuAufwendig);
    }
    EXPECT_TRUE(!Typ(u"A") && Typ(u"B")) << "the rest of the project goes on";
    const Ref<Projektstand> stand = bereich.Fuer(In(u"a.larix"), {}).Stand;
    EXPECT_EQ(stand->ZuAufwendige, std::set{In(u"A.cs")});
    Schreibe(u"A.cs", "class A { }");
    // New text gives the file another chance: it is back in the compilation and off the list, in
    // the same state object.
    bereich.DateiGeaendert(In(u"A.cs"), DateiAenderung::Geaendert);
    EXPECT_TRUE(Typ(u"A") && stand->ZuAufwendige.empty());

    // Nothing is marked as too expensive at this point, so no single file can be left out and the
    // whole project is given up.
    bereich.LassAus(stand); // and nobody knows why
    EXPECT_EQ(Projekt(u"a.larix"),
              "Das C# des Projekts a.csproj zu lesen dauert zu lange; nur die Form wird geprüft.");
    Schreibe(u"B.cs", "class C { }");
    // B.cs is among the sources noted when the project was given up. That drops the error, and the
    // next Fuer loads everything anew.
    bereich.DateiGeaendert(In(u"B.cs"), DateiAenderung::Geaendert);
    EXPECT_TRUE(Typ(u"A") && !Typ(u"B") && Typ(u"C"));
}

TEST_F(ArbeitsbereichTest, NimmtNeueQuellenWieDasProjekt) {
    Schreibe(u"a.csproj", "");
    EXPECT_FALSE(Typ(u"D"));
    Schreibe(u"neu/D.cs", "class D { }");
    Schreibe(u"alt/E.cs", "class E { }");
    // Only D.cs is wanted by the project, although both files are reported. The first report makes
    // the state outdated, and the reload then takes the list as the source gives it.
    quelle->Quellen = {In(u"neu/D.cs")};
    for (const char16_t* datei : {u"neu/D.cs", u"alt/E.cs"})
        bereich.DateiGeaendert(In(datei), DateiAenderung::Erzeugt);
    EXPECT_TRUE(Typ(u"D") && !Typ(u"E"));
}

TEST_F(ArbeitsbereichTest, KenntDieSeitenDesProjekts) {
    Schreibe(u"a.csproj", "");
    quelle->Seiten = {In(u"B.LARIX"), In(u"b.larix")};
    const auto seiten = [&] { return bereich.Fuer(In(u"x.larix"), {}).Stand->Info.LarixDateien; };
    EXPECT_EQ(seiten(), quelle->Seiten);
    // Only the page with exactly this spelling goes; b.larix stays in the list.
    bereich.DateiGeaendert(In(u"B.LARIX"), DateiAenderung::Geloescht);
    EXPECT_EQ(seiten(), std::vector{In(u"b.larix")});
    // One page is already known and the other lies in bin, so neither leads to a reload and the
    // count stays at one.
    for (const char16_t* datei : {u"b.larix", u"bin/c.larix"})
        bereich.DateiGeaendert(In(datei), DateiAenderung::Erzeugt);
    EXPECT_EQ(quelle->Fragen, 1);
    bereich.DateiGeaendert(In(u"neu.larix"), DateiAenderung::Erzeugt);
    // The reload takes the project's own list again, which also brings back B.LARIX, removed
    // before only in the state.
    EXPECT_EQ(seiten(), quelle->Seiten) << "the project doesn't want the new one";
}

TEST_F(ArbeitsbereichTest, FuehrtNichtsVonAnderenAus) {
    if (geteuid() != 0)
        GTEST_SKIP() << "only root can give files away";
    Schreibe(u"a/a.csproj", "");
    Schreibe(u"b/b.csproj", "");
    Schreibe(u"Directory.Build.props", "");
    auto verschenke = [&](std::u16string_view datei) {
        // The assertion leaves only this lambda; the test itself would go on.
        ASSERT_EQ(chown(Pfad::FuerSystem(In(datei)).c_str(), 12345, 12345), 0);
    };
    verschenke(u"a/a.csproj");
    EXPECT_EQ(Projekt(u"a/x.larix"),
              "Das Projekt a.csproj liess sich nicht laden: „" + NachUtf8(In(u"a/a.csproj")) +
                  "“ gehört einem anderen Benutzer, und was dort steht, würde beim Auswerten "
                  "ausgeführt.");
    // The neighbouring project loads, as none of the files that decide about it has been given
    // away yet.
    EXPECT_EQ(Projekt(u"b/x.larix"), "b/b.csproj");
    verschenke(u"Directory.Build.props");
    // The finished state of b would otherwise be returned without another look at the owners.
    bereich.DateiGeaendert(In(u"Directory.Build.props"), DateiAenderung::Geaendert);
    EXPECT_NE(Projekt(u"b/x.larix").find("Directory.Build.props“ gehört einem anderen Benutzer"),
              std::string::npos);
    // Only the first load of b reached the source; both refusals came before it was asked.
    EXPECT_EQ(quelle->Fragen, 1);
}

} // namespace
} // namespace Tervan::UI::Larix
