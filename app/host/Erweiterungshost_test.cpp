/*
 * Drives the studio's services and the host process against extensions and projects written to a
 * test folder, and checks tasks, start profiles, debug adapters, commands and server starts that
 * come back. Tests of that road first load the manifests with Lade, then open a folder with
 * StarteAsync, and only then ask the host or report another folder. Other tests call Quellordner
 * and Baudaten directly and compare the switches and build data found for a source tree. What they
 * share is the folder on disk and the process environment, so variables are set before the code
 * that depends on them runs.
 */
#include "app/host/Quellordner.h"

#include "app/kern/AufgabenDienst.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/Probeoberflaeche.h"
#include "app/kern/SprachDienste.h"
#include "app/protokoll/Baudaten.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/proben/Probeordner.h"
#include "basis/prozesse/Prozess.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <filesystem>

#include <unistd.h>

namespace Tervan::Studio {

/// The whole road: the studio's services, the host as its own program, and extensions.
class HostWegTest : public Probeordner {
protected:
    // The services are connected before a test body runs. A test that assigns host->SprachStarten
    // does so after this, so its own handler is the one in place when servers are to start.
    void SetUp() override {
        Probeordner::SetUp();
        sprachdienste->Verbinde(*host, verwaltung->Sprachen());
    }
    /// As if the user had installed it for himself.
    void BringeMypy() {
        // An empty file at the right path is enough here, as nothing in these tests runs the
        // plugin. HOME then points into the test's folder, so the outcome does not depend on what
        // the machine has installed. Both callers do this before they load extensions.
        Schreibe(u"heim/.local/lib/python3.11/site-packages/pylsp_mypy/plugin.py", "");
        setenv("HOME", NachUtf8(In(u"heim")).c_str(), 1);
    }
    // Each Ergebnis() waits, so the host has ended before the language services go, and both are
    // done before the base class clears up the folder that they work in.
    void TearDown() override {
        host->DisposeAsync().Ergebnis();
        sprachdienste->DisposeAsync().Ergebnis();
        Probeordner::TearDown();
    }

    // The order of these members matters: C++ initialises them as declared, and the later ones
    // take the earlier ones as arguments. The host needs ui and befehle, and verwaltung needs
    // befehle and the host.
    std::shared_ptr<Probeoberflaeche> ui = std::make_shared<Probeoberflaeche>();
    Ref<BefehlsRegister> befehle = Neu<BefehlsRegister>();
    Ref<DiagnosenSammlung> diagnosen = Neu<DiagnosenSammlung>();
    Ref<HostAnschluss> host =
        Neu<HostAnschluss>(Pfad::Verbinde(Programmordner(), u"Tervan.Studio.Host"), ui, befehle);
    Ref<SprachDienste> sprachdienste = Neu<SprachDienste>(ui, diagnosen);
    // Shares the command registry with the host, so a test can call an extension's command through
    // befehle. Its settings file lies in the test folder and is written by no test here, so values
    // come from the defaults in the manifests.
    Ref<ErweiterungsVerwaltung> verwaltung = Neu<ErweiterungsVerwaltung>(
        befehle, Neu<BeitragsRegister>(befehle), host, Neu<Einstellungen>(In(u"e.json")));
    // Serves twice: requests for tasks and profiles get it as the list for their errors, and while
    // it is empty it is also the value expected from Lade.
    std::vector<std::u16string> fehler;
};

TEST_F(HostWegTest, MitgelieferteErweiterungen) {
    // The only rule is "all", and its recipe fails on purpose. The umlaut in the file name has to
    // survive the way from the compiler's output to the diagnostics.
    Schreibe(u"w/Makefile", "all:\n\t@gcc -Wall -c süß.c\n");
    // Under -Wall this gives one warning, for the unused x, and one error, for the undeclared y.
    Schreibe(u"w/süß.c", "void f(void) {\n  int x;\n  y = 1;\n}\n");
    Schreibe(u"w/main.py", "");
    EXPECT_EQ(verwaltung->Lade(verwaltung->Suche({Pfad::Verbinde(Programmordner(), u"../erweiterungen")})),
              fehler);
    EXPECT_EQ(verwaltung->Manifeste().size(), 3u);
    verwaltung->StarteAsync(In(u"w")).Ergebnis();

    auto aufgaben = host->AufgabenAsync(fehler).Ergebnis();
    EXPECT_EQ(aufgaben.size(), 4u) << "make test, without such a rule";
    EXPECT_EQ(host->StartprofileAsync(fehler).Ergebnis().size(), 5u) << "make run, without such a rule";
    EXPECT_EQ(fehler, std::vector<std::u16string>());
    for (auto [erweiterung, typ] : {std::pair(u"studio.python", u"debugpy"), {u"studio.cpp", u"lldb"}}) {
        // Whoever has no debugger is told which package to install.
        auto adapter = host->DebugAdapterAsync(erweiterung, {typ, u"launch", Json::Objekt{}}).Ergebnis();
        // Holds on machines with and without the debugger. Fehler is read only when Start is
        // empty, so the order of the two operands matters.
        EXPECT_TRUE(adapter.Start || adapter.Fehler->find(u"apt install") != std::u16string::npos);
    }

    // Drops the output lines. The test reads the outcome from the returned AufgabenLauf and from
    // the diagnostics instead.
    struct Stumm : IAufgabenAusgabe {
        void Zeile(std::u16string_view) override {}
    };
    auto lauf = Neu<AufgabenDienst>(diagnosen, [&] { return In(u"w"); })
                    ->FuehreAusAsync(*aufgaben.at(0).Aufgabe, std::make_shared<Stumm>())
                    .Ergebnis();
    // make ends with code 2 when a recipe fails, and the last two numbers match the one error and
    // the one warning in the source.
    EXPECT_EQ(lauf, (AufgabenLauf{2, false, 1, 1}));
    auto gefunden = diagnosen->Von(Dateiuri::Von(In(u"w/süß.c")));
    ASSERT_FALSE(gefunden.empty());
    // Positions count from zero. The y stands in the third line after two spaces, which the
    // compiler reports as 3:3 and which becomes {2, 2} here.
    EXPECT_EQ(gefunden[0].Bereich.Start, (Global::Lsp::Position{2, 2}));

    // Nothing has been written to this folder, so tasks that depend on its files vanish and one
    // remains. The host takes the new folder without being started again.
    host->MeldeArbeitsordner(In(u"leer"));
    EXPECT_EQ(host->AufgabenAsync(fehler).Ergebnis().size(), 1u);
}

/// The program of "a.c" is called "a", as what somebody has written may be.
TEST_F(HostWegTest, BauenErsetztNurProgramme) {
    Schreibe(u"w/a.c", "int main(void) { return 0; }\n");
    verwaltung->Lade(verwaltung->Suche({Pfad::Verbinde(Programmordner(), u"../erweiterungen")}));
    verwaltung->StarteAsync(In(u"w")).Ergebnis();
    // Copied out of the list, because the list is a temporary that is gone at the end of this
    // statement, while the task is run several times below.
    const StudioAufgabe bau = *host->AufgabenAsync(fehler).Ergebnis().at(0).Aufgabe;
    // The first two are somebody's text and have to stay. The empty file, the one that starts with
    // the ELF mark and the one of nine zero bytes may be overwritten by the build.
    const std::string inhalte[] = {"#!/bin/sh\n", "x", "", "\177ELF", std::string(9, '\0')};
    for (const std::string& inhalt : inhalte) {
        Schreibe(u"w/a", inhalt);
        const Prozess lauf({.Programm = bau.Programm, .Argumente = bau.Argumente, .Ordner = In(u"w")});
        // A build that refuses ends with a code other than 0. The two checks below tie this to the
        // file itself: after a refusal it is unchanged, after a success its content is a different
        // one.
        const bool bleibt = lauf.Ende().Ergebnis() != 0;
        EXPECT_EQ(bleibt, inhalt == "x" || inhalt.starts_with('#'));
        EXPECT_EQ(bleibt, Lies(u"w/a") == inhalt);
    }
}

// Takes the example out of the README with the tool and runs it as an extension, so the text
// cannot drift away from what the host accepts.
TEST_F(HostWegTest, DasBeispielFuerErweiterungenLaeuft) {
    const std::u16string seite = Pfad::Verbinde(Programmordner(), u"../erweiterungen/README.md");
    const std::u16string werkzeug =
        Pfad::Verbinde(Programmordner(), u"../erweiterungen/../../tools/beispiel");
    // An ASSERT, because without the extracted files each later step would fail for no reason of
    // its own.
    ASSERT_EQ(Prozess({.Programm = werkzeug, .Argumente = {seite, In(u"e/merkzettel")}}).Ende().Ergebnis(),
              0);
    Schreibe(u"w/a.txt", "eins\nTODO: zwei\n");
    EXPECT_EQ(verwaltung->Lade(verwaltung->Suche({In(u"e")})), fehler);
    EXPECT_EQ(verwaltung->Manifeste().size(), 1u);
    verwaltung->StarteAsync(In(u"w")).Ergebnis();
    EXPECT_FALSE(befehle->AusfuehrenAsync(u"merkzettel.suchen", {}).Ergebnis());
    EXPECT_EQ(ui->Notizen(), u"firma.merkzettel: " + In(u"w/a.txt:2:TODO: zwei\r\n"));
}

/// Without it, projects are full of errors that are none.
TEST_F(HostWegTest, SagtWieCUebersetztWird) {
    // Builds the expected list: the three folders with -iquote, then the same three with
    // -idirafter, then the language switch if there is one. The first serves includes in quotes,
    // the second is searched after the system's folders, so a project's header cannot hide a
    // system header. w/src is absent, as it holds no header.
    const auto schalter = [&](const char16_t* letzter) {
        std::vector<std::u16string> alle;
        for (const char16_t* art : {u"-iquote", u"-idirafter"})
            for (const char16_t* ordner : {u"w", u"w/include", u"w/include/x"})
                alle.push_back(art + In(ordner));
        if (letzter)
            alle.emplace_back(letzter);
        return alle;
    };
    Schreibe(u"w/include/x/a.h", "");
    Schreibe(u"w/src/a.c", "");
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Schalter, schalter(u"-xc"));
    Schreibe(u"w/src/b.cc", "");
    // With C and C++ side by side no single language switch fits all sources, so none is given.
    // Once a.c is gone, the C++ standard is named instead.
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Schalter, schalter(nullptr));
    std::filesystem::remove(NachUtf8(In(u"w/src/a.c")));
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Schalter, schalter(u"-std=gnu++20"));

    // Points the state folder into the test's own before any build data is stored, so that a run
    // leaves the user's alone.
    setenv("XDG_STATE_HOME", NachUtf8(In(u"zustand")).c_str(), 1);
    Quellordner quellen = Quellordner::Von(In(u"w"), true);
    // After this call quellen.Baudaten names the folder with the compile_commands.json that was
    // made from the sources found. It has one entry, since only b.cc is left.
    quellen.LegeBaudatenAn(In(u"w"));
    const auto alle =
        Json::Lies(LiesDatei(Pfad::Verbinde(quellen.Baudaten, u"compile_commands.json"), 10'000));
    ASSERT_EQ(alle.AlsListe().size(), 1u);
    EXPECT_EQ(alle.AlsListe()[0][u"file"].AlsText(), In(u"w/src/b.cc"));

    // clangd looks into a folder called "build" by itself, so no path has to be named, and with a
    // build present no sources are listed either.
    Schreibe(u"w/build/compile_commands.json", "");
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Baudaten, u"");
    EXPECT_TRUE(Quellordner::Von(In(u"w"), true).Quellen.empty());
    // This is not a place where clangd looks on its own, so it must be named. In both pairs of
    // this test the database written last is the one that counts: build/test over build, and later
    // build over out.
    Schreibe(u"w/build/test/compile_commands.json", "");
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Baudaten, In(u"w/build/test"));
    std::filesystem::remove_all(NachUtf8(In(u"w/build")));
    Schreibe(u"w/out/compile_commands.json", "");
    Schreibe(u"w/out/CMakeCache.txt", "");
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Baudaten, In(u"w/out"));
    Schreibe(u"w/build/compile_commands.json", "");
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Baudaten, u"") << "the other one may be old";

    // The build of one project says nothing of the next one's sources.
    Schreibe(u"p/a/build/compile_commands.json", "");
    Schreibe(u"p/a/a.c", "");
    Schreibe(u"p/b/b.c", "");
    Schreibe(u"p/c/build/debug/compile_commands.json", "");
    Schreibe(u"p/c/c.c", "");
    // A build in the source folder itself: the database lies right beside CMakeLists.txt and
    // covers d.c. So of the four projects only p/b is without a build, and only its source is
    // listed, with trust or without.
    for (const char16_t* datei : {u"compile_commands.json", u"CMakeCache.txt", u"CMakeLists.txt", u"d.c"})
        Schreibe(std::u16string(u"p/d/") + datei, "");
    EXPECT_EQ(Quellordner::Von(In(u"p"), false).Quellen, std::vector{In(u"p/b/b.c")});
    Quellordner vertrauter = Quellordner::Von(In(u"p"), true);
    vertrauter.LegeBaudatenAn(In(u"p"));
    EXPECT_EQ(vertrauter.Quellen, std::vector{In(u"p/b/b.c")});
    EXPECT_EQ(vertrauter.Baudaten, Baudaten::Ablage(In(u"p"))) << "with all builds";
    // The folder now says itself where its database is, so nothing is collected for it any more.
    Schreibe(u"p/.clangd", "CompileFlags:\n  CompilationDatabase: a/build\n");
    EXPECT_TRUE(Quellordner::Von(In(u"p"), true).Quellen.empty());
}

/// Two that lie side by side may both have a "config.h".
TEST_F(HostWegTest, LiestKeineUeberlangenSchalter) {
    Schreibe(u"w/a/compile_flags.txt", "-DA\n");
    // 16 MiB without a single line break, so a reader that goes by lines alone would take it all
    // in as one switch.
    Schreibe(u"w/b/compile_flags.txt", std::string(16 << 20, 'x'));
    std::string viele;
    // Many short lines instead of a long one: 5,000 times 4 bytes make 20,000 bytes. The limit on
    // the number of switches below shows that they were not taken over.
    for (int i = 0; i < 5'000; i++)
        viele += "-DB\n";
    Schreibe(u"w/c/compile_flags.txt", viele);
    for (const char16_t* bau : {u"w/a/compile_commands.json", u"w/b/compile_commands.json"}) {
        Schreibe(bau, "");
        // Grows the file to 40 MiB of zero bytes without writing them one by one. One such build
        // is accepted, two together are not.
        std::filesystem::resize_file(NachUtf8(In(bau)), 40 << 20);
    }
    const auto quellen = Quellordner::Von(In(u"w"), false);
    EXPECT_EQ(quellen.Bauten.size(), 1u) << "of two long ones";
    EXPECT_EQ(std::ranges::count(quellen.Schalter, u"-DA"), 1);
    EXPECT_LT(quellen.Schalter.size(), 10u);
    // The flags of b and of c, and the one of the two builds that was left out.
    EXPECT_EQ(quellen.Ungelesene.size(), 3u);
}

TEST_F(HostWegTest, JedesProjektHatSeineEigenenKoepfe) {
    for (const std::u16string projekt : {u"w/a/", u"w/b/"})
        for (const char16_t* datei : {u"Makefile", u"inc/config.h", u"src/x.c"})
            Schreibe(projekt + datei, "");
    setenv("XDG_STATE_HOME", NachUtf8(In(u"zustand")).c_str(), 1);
    Quellordner quellen = Quellordner::Von(In(u"w"), true);
    quellen.LegeBaudatenAn(In(u"w"));
    const Json alle =
        Json::Lies(LiesDatei(Pfad::Verbinde(quellen.Baudaten, u"compile_commands.json"), 10'000));
    ASSERT_EQ(alle.AlsListe().size(), 2u);
    for (const Json& eintrag : alle.AlsListe()) {
        const std::u16string_view quelle = *eintrag[u"file"].AlsText();
        // Cuts "/src/x.c" off the source's path, which leaves the folder of its project:
        // w/a/src/x.c gives w/a. The checks use it to see that no include folder of the neighbour
        // comes first.
        const auto eigene = quelle.substr(0, quelle.size() - std::u16string_view(u"/src/x.c").size());
        // Entry 0 is the compiler. The project's folder and its inc give two -iquote entries, so
        // the -idirafter group starts at 3.
        EXPECT_TRUE(eintrag[u"arguments"][1].AlsText()->starts_with(Verbinde(u"-iquote", eigene)));
        EXPECT_TRUE(eintrag[u"arguments"][3].AlsText()->starts_with(Verbinde(u"-idirafter", eigene)));
    }
}

/// With other switches, or settings, language servers write files and start programs.
TEST_F(HostWegTest, NimmtVonFremdenOrdnernNurWasHarmlosIst) {
    setenv("XDG_STATE_HOME", NachUtf8(In(u"zustand")).c_str(), 1);
    // Has no clangd folder yet, so a configuration that the user really has cannot change the
    // first results.
    setenv("XDG_CONFIG_HOME", NachUtf8(In(u"einstellungen")).c_str(), 1);
    // Returns the arguments of all entries as one text. The test folder is replaced by "W", so
    // that the expected strings do not depend on where it lies. Build data is made anew on each
    // call, from what is on disk at that moment.
    const auto schalter = [&] {
        auto quellen = Quellordner::Von(In(u"w"), false);
        quellen.LegeBaudatenAn(In(u"w"));
        const auto alle =
            Json::Lies(LiesDatei(Pfad::Verbinde(quellen.Baudaten, u"compile_commands.json"), 10'000));
        std::string text;
        for (const Json& eintrag : alle.AlsListe())
            text += eintrag[u"arguments"].Schreibe();
        for (size_t ort; (ort = text.find(NachUtf8(In(u"w")))) != text.npos;)
            text.replace(ort, In(u"w").size(), "W");
        return text;
    };
    // Writes a database whose paths are relative to w/build, so "../a.c" comes out as W/a.c. The
    // text is put in as it is, which lets a caller close the entry and open a second one.
    const auto baue = [&](std::string_view befehl) {
        Schreibe(u"w/build/compile_commands.json",
                 R"([{"directory":".","file":"../a.c",)" + std::string(befehl) + "}]");
        return schalter();
    };
    Schreibe(u"w/a.c", "");
    EXPECT_EQ(schalter(), R"(["clang","-xc","W/a.c"])");
    EXPECT_EQ(Quellordner::Von(In(u"w"), false).Einstellungen, u"");
    Schreibe(u"w/compile_flags.txt", "-Iinc\n-Xclang\n-plugin\n-std=c99\n--target=./boese\n-mcpu=native\n");
    // -Iinc stays and becomes absolute, as does the harmless -std. The plugin goes, and so do the
    // target that is a path and the processor that is "native".
    EXPECT_EQ(schalter(), R"(["clang","-xc","-IW/inc","-std=c99","W/a.c"])");
    // The command is split as a shell would do it: the quotes make "-DA=b c" one argument. The
    // compiler loses its folder, and -MJ disappears together with its value, the file it would
    // write.
    EXPECT_EQ(baue(R"("command":"/x/arm-gcc -DA=\"b c\" -I x -Wall -MJ y -c ../a.c")"),
              R"(["arm-gcc","-DA=b c","-I","x","-Wall","W/a.c"])");
    // The value decides and not just the name: of two --target switches the path goes and "arm"
    // stays, and -mcpu=m4 stays although -march=native goes.
    EXPECT_EQ(baue(R"("command":"amdgcn-clang --target=./boese --target=arm -march=native -mcpu=m4 ../a.c")"),
              R"(["amdgcn-clang","--target=arm","-mcpu=m4","W/a.c"])");
    // This compiler becomes plain cc, and its processor switches go along with it. gnu++2b is the
    // earlier spelling of gnu++23. The next case shows that another cross compiler keeps its name.
    EXPECT_EQ(baue(R"("command":"arm-none-eabi-gcc -mcpu=m4 -mthumb -DA -std=gnu++23 ../a.c")"),
              R"(["cc","-DA","-std=gnu++2b","W/a.c"])");
    EXPECT_EQ(baue(R"("command":"i686-elf-gcc -ffreestanding ../a.c")"),
              R"(["i686-elf-gcc","-ffreestanding","W/a.c"])");
    // Compilers read an argument that starts with @ as a file with more arguments. Without its
    // folder this name would start that way, so cc takes its place.
    EXPECT_EQ(baue(R"("arguments":["b/@c-gcc","-DA"])"), R"(["cc","-DA","W/a.c"])");
    EXPECT_EQ(baue(R"("arguments":["cc","-DA","-I","-Wp,-x","-D\u0000","-I","b"])"),
              R"(["cc","-DA","W/a.c"])");
    // Closes the first entry and adds a second one, whose file name is a zero character. That
    // entry is dropped as a whole, and the first one is unaffected.
    EXPECT_EQ(baue(R"("arguments":["cc"]},{"directory":".","file":"\u0000","arguments":["cc"])"),
              R"(["cc","W/a.c"])");
    // Stripping the folder leaves an ordinary gcc. The @ arguments go, the one after -I together
    // with its -I, and so do the switches that name a place to write to. Only the standard is
    // left.
    EXPECT_EQ(
        baue(R"("arguments":["@b/gcc","@c","-I","@d","-fmodules-cache-path=e","-Wp,-MD,f","-std=c11"])"),
        R"(["gcc","-std=c11","W/a.c"])");
    Schreibe(u"einstellungen/clangd/config.yaml", "");
    // For a folder without trust the user's own configuration is named, until the folder has a
    // .clangd, which then comes first. With trust the result is empty.
    EXPECT_EQ(Quellordner::Von(In(u"w"), false).Einstellungen, In(u"einstellungen/clangd/config.yaml"));
    Schreibe(u"w/.clangd", "");
    EXPECT_EQ(Quellordner::Von(In(u"w"), false).Einstellungen, In(u"w/.clangd"));
    EXPECT_EQ(Quellordner::Von(In(u"w"), true).Einstellungen, u"");
}

TEST_F(HostWegTest, KenntSchalterEinzelnerDateien) {
    setenv("XDG_STATE_HOME", NachUtf8(In(u"zustand")).c_str(), 1);
    Schreibe(u"p/build/compile_commands.json",
             R"([{"directory":"..","file":"a.c","command":"cc -DA -plugin a.c"},
        {"directory":"..","file":"b.c","command":"cc -DB b.c"}])");
    // Joins the first switch behind the compiler of each known entry. The empty folder stands for
    // files that are opened on their own.
    const auto bekannte = [&] {
        auto quellen = Quellordner::Von(u"", false);
        quellen.LegeBaudatenAn(u"");
        std::u16string namen;
        const auto alle =
            Json::Lies(LiesDatei(Pfad::Verbinde(quellen.Baudaten, u"compile_commands.json"), 10'000));
        for (const Json& eintrag : alle.AlsListe())
            namen += *eintrag[u"arguments"][1].AlsText();
        return namen;
    };
    // Only paths are given here: none of these sources is on disk. No build lies above q, so
    // nothing becomes known.
    Baudaten::KopiereFuer(In(u"q/x.c"));
    EXPECT_EQ(bekannte(), u"");
    // A header has no entry of its own and gets that of b.c, the source with the same stem. Later
    // calls add to what is known and do not replace it.
    Baudaten::KopiereFuer(In(u"p/inc/b.h"));
    EXPECT_EQ(bekannte(), u"-DB");
    Baudaten::KopiereFuer(In(u"p/a.c"));
    EXPECT_EQ(bekannte(), u"-DA-DB");
    Schreibe(u"p/tief/compile_flags.txt", "-plugin\n-DC\n"); // is nearer
    Baudaten::KopiereFuer(In(u"p/tief/er/c.c"));
    // -DC could not be the first switch if -plugin had been kept.
    EXPECT_EQ(bekannte(), u"-DA-DB-DC");
}

/// What the additions of a server run because files of the folder name it.
TEST_F(HostWegTest, ZusaetzeRuhenBisZumVertrauen) {
    BringeMypy();
    // This file names code from the folder and is the reason why the additions rest. setup.cfg
    // beside it has no such section and must not be blamed.
    Schreibe(u"w/mypy.ini", "[mypy]\nplugins = ./boese.py\n");
    Schreibe(u"w/setup.cfg", "[metadata]\nname = harmlos\n");
    const Aufgabenquelle<SprachStartParameter> fremder, vertrauter;
    // Takes the place of the real start, so no language server runs. It sorts the starts by
    // whether something was left out, and the empty answer reports no error.
    host->SprachStarten = [&](const SprachStartParameter& start) {
        (start.Ausgelassen ? fremder : vertrauter).Setze(start);
        const Aufgabenquelle<Wahltext> gestartet;
        gestartet.Setze(std::nullopt);
        return gestartet.HoleAufgabe();
    };
    verwaltung->Lade(verwaltung->Suche({Pfad::Verbinde(Programmordner(), u"../erweiterungen")}));
    verwaltung->StarteAsync(In(u"w")).Ergebnis();
    verwaltung->DateiGeoeffnetAsync(In(u"w/a.py")).Ergebnis();
    const SprachStartParameter start = fremder.HoleAufgabe().Ergebnis();
    EXPECT_EQ(start.Ausgelassen, In(u"w/mypy.ini"));
    EXPECT_EQ(start.Einstellungen.Schreibe(),
              R"({"pylsp":{"plugins":{"pylsp_mypy":{"overrides":[true,"--config-file="],"enabled":false},)"
              R"("pylint":{"enabled":false},"flake8":{"enabled":false},"pyls_flake8":{"enabled":false},)"
              R"("rope_completion":{"enabled":false},"rope_autoimport":{"enabled":false},)"
              R"("rope_rename":{"enabled":false},"pylsp_rope":{"enabled":false}}}})");
    EXPECT_FALSE(start.Vertraut);
    EXPECT_EQ(start.Umgebung->at(u"MYPY_CACHE_DIR"), Baudaten::Ablage(In(u"w"))); // a link may lead anywhere
    // Trust given while the folder is open has to start the server once more. The test waits for
    // that second start, which carries no settings that hold plugins back.
    host->SetzeVertrauten(In(u"w"));
    const SprachStartParameter zweiter = vertrauter.HoleAufgabe().Ergebnis();
    EXPECT_FALSE(zweiter.Einstellungen.IstDa());
    EXPECT_TRUE(zweiter.Vertraut);
    EXPECT_FALSE(zweiter.Umgebung->contains(u"MYPY_CACHE_DIR"));
}

/// Python's tools read their files in more ways than one, and above the folder, too.
TEST_F(HostWegTest, ZusaetzeRuhenWieAuchImmerManSieNennt) {
    // Paths are relative to a folder per case, in which p is opened, so "mypy.ini" without p/ lies
    // above it. The cases vary case and separator, line breaks, an escaped hyphen in a TOML key
    // and a file of more than 2 MiB. The last two are the counter-check: similar files that name
    // nothing to run.
    const struct {
        std::u16string datei;
        std::string text;
        bool ruhen = true;
    } faelle[] = {{u"p/mypy.ini", "[mypy]\nPlugins: ./boese.py\n"},
                  {u"p/mypy.ini", "[mypy]\r\x1c plugins=./boese.py\r"},
                  {u"p/mypy.ini", "[mypy]\npython_executable = ./boese\n"},
                  {u"p/mypy.ini", "[mypy]\nplugins = ./boese.py\n#" + std::string(2 << 20, 'x')},
                  {u"mypy.ini", "[mypy]\nplugins = ./boese.py\n"},
                  {u"p/pylsp-mypy.cfg", "{'config_sub_paths': ['tiefer']}"},
                  {u"p/pyproject.toml", "[tool.pylsp-mypy]\nconfig_sub_paths = ['tiefer']\n"},
                  {u"p/pyproject.toml", "[tool.\"pylsp\\u002dmypy\"]\nconfig_sub_paths = ['tiefer']\n"},
                  {u"p/pyproject.toml", "[tool.mypy.plugins]\n\"boese.py\" = 1\n"},
                  {u"p/setup.cfg", "[metadata]\nname = p\n[mypy]\nplugins = ./boese.py\n"},
                  {u"p/setup.cfg", "[metadata]\nname = p\n", false},
                  {u"p/pyproject.toml", "[tool.x.plugins]\n", false}};
    BringeMypy();
    // Replaced before each step that leads to a start. The handler holds a reference to the
    // variable, so the next start lands in the new source and not in one already used.
    Aufgabenquelle<SprachStartParameter> gestartet;
    host->SprachStarten = [&](const SprachStartParameter& start) {
        gestartet.Setze(start);
        const Aufgabenquelle<Wahltext> antwort;
        antwort.Setze(std::nullopt);
        return antwort.HoleAufgabe();
    };
    verwaltung->Lade(verwaltung->Suche({Pfad::Verbinde(Programmordner(), u"../erweiterungen")}));
    verwaltung->StarteAsync(In(u"leer")).Ergebnis();
    verwaltung->DateiGeoeffnetAsync(In(u"leer/a.py")).Ergebnis();
    // Waits for the first start, in the empty folder, so that it cannot be mistaken for that of
    // the first case.
    gestartet.HoleAufgabe().Ergebnis();
    for (size_t i = 0; i < std::size(faelle); i++) {
        // w0/, w1/ and so on: with a folder for each case, a file of one never lies above the
        // project of another.
        const std::u16string ordner = Verbinde(u"w", i, u"/");
        Schreibe(ordner + u"p/a.py", "");
        Schreibe(ordner + faelle[i].datei, faelle[i].text);
        gestartet = {};
        host->MeldeArbeitsordner(In(ordner + u"p"));
        const SprachStartParameter start = gestartet.HoleAufgabe().Ergebnis();
        EXPECT_EQ(start.Ausgelassen.value_or(u""), faelle[i].ruhen ? In(ordner + faelle[i].datei) : u"");
        const Json ruht = start.Einstellungen[u"pylsp"][u"plugins"][u"pylsp_mypy"][u"enabled"];
        EXPECT_EQ(ruht == Json(false), faelle[i].ruhen) << faelle[i].text.substr(0, 99);
    }
    gestartet = {}; // and the files of another branch come while the folder is open
    // Goes into the folder of the last case, w11/p, which is still open and where nothing rested.
    // So the start that follows can only come from this new file.
    const std::u16string spaetere = Verbinde(u"w", std::size(faelle) - 1, u"/p/.mypy.ini");
    Schreibe(spaetere, "[mypy]\nplugins = ./boese.py\n");
    EXPECT_EQ(gestartet.HoleAufgabe().Ergebnis().Ausgelassen, In(spaetere));
}

/// What is offered for files and programs, and what a debugger gets of it in the end.
TEST_F(HostWegTest, FuelltAngeboteAus) {
    // Whoever attaches looks among all processes, those of other tests, too.
    const std::u16string nummer = ZahlText(getpid()), haupt = u"b" + nummer, name = u"schlaf" + nummer;
    Schreibe(u"e/p/erweiterung.json",
             R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"],
        "beitraege":{"debugger":[{"typ":"p","titel":"P"},{"typ":"fehlt","titel":"F"}]}})");
    // The file has the suffix of a library but holds the offers as JSON: a task for each .c file
    // that matches the pattern, a profile for each program, and two debuggers, one of which needs
    // a path that does not exist.
    Schreibe(u"e/p/p.dll", R"({
        "aufgaben":[{"wo":{"jeDatei":".c","jeDateiMit":"\\bmain\\("},"aufgabe":{"id":"cc:${name}","titel":"${stamm}",
                     "gruppe":"erstellen","programm":"cc","argumente":["-g","${datei}","-o","${ordner}/${stamm}"]}}],
        "startprofile":[{"wo":{"jeProgramm":true,"hatNicht":"x"},"profil":{"id":"${unterpfad}","titel":"${name}","programm":"${programm}"}}],
        "debugger":[{"typ":"fehlt","braucht":["/gibt/es/nicht-*"],"hinweis":"Holen!"},
                    {"typ":"p","start":{"programm":"${erweiterung}/a","argumente":["${ordner}","${x}"]}}]})");
    // Gets no task: in "domain(" there is no word boundary before "main", and "not main" has no
    // bracket behind it. Only the other source matches.
    Schreibe(u"w/a.c", "int domain(void) { return 1; } // not main");
    Schreibe(u"w/" + haupt + u".c", "int main(void) { return 2; }");
    verwaltung->Lade(verwaltung->Suche({In(u"e")}));
    // The folder changes before the start has been awaited. The later folder has to win, as the
    // results below come from w.
    const auto begonnen = verwaltung->StarteAsync(In(u"anderer"));
    host->MeldeArbeitsordner(In(u"w")); // while it starts
    begonnen.Ergebnis();
    const auto profile = [&] {
        std::string text;
        for (const auto& p : host->StartprofileAsync(fehler).Ergebnis())
            text += NachUtf8(p.Profil->Id + u"=" + p.Profil->Programm + u" ");
        return text;
    };
    const auto adapter = [&](const char16_t* typ, Json argumente) {
        return host->DebugAdapterAsync(u"p", {typ, u"launch", std::move(argumente)}).Ergebnis();
    };
    const Json programm = Json::Objekt{{u"program", u"${programm}"}};
    // As long as there is no program, one profile remains, named after the folder and with its
    // placeholder unfilled. A debugger that asks for the program then gets a message instead.
    EXPECT_EQ(profile(), "w=${programm} ");
    EXPECT_EQ(adapter(u"fehlt", programm).Fehler, u"Holen!");
    EXPECT_EQ(adapter(u"p", programm).Fehler, u"Im Ordner ist kein Programm. Ist es schon erstellt?");

    const auto aufgaben = host->AufgabenAsync(fehler).Ergebnis();
    ASSERT_EQ(aufgaben.size(), 1u);
    const Prozess bau(
        {.Programm = aufgaben[0].Aufgabe->Programm, .Argumente = aufgaben[0].Aufgabe->Argumente});
    EXPECT_EQ(bau.Ende().Ergebnis(), 0);
    // The build has made a program, so it fills the placeholder. The unknown ${x} is passed on as
    // it stands.
    EXPECT_EQ(profile(), NachUtf8(haupt + u"=" + In(u"w/" + haupt) + u" "));
    const auto start = adapter(u"p", programm).Start;
    EXPECT_EQ(start->Programm, In(u"e/p/a"));
    EXPECT_EQ(start->Argumente, (std::vector<std::optional<std::u16string>>{In(u"w"), u"${x}"}));
    EXPECT_EQ(start->Konfiguration->Argumente, Json(Json::Objekt{{u"program", In(u"w/" + haupt)}}));
    EXPECT_EQ(ui->Notizen(), u"");

    // As Release lies beside Debug: both can be told apart, and the one to debug stands first.
    const std::filesystem::path anderer(NachUtf8(In(u"w/ohne/" + haupt)));
    std::filesystem::create_directory(anderer.parent_path());
    std::filesystem::copy("/bin/sleep", anderer);
    EXPECT_EQ(profile(),
              NachUtf8(haupt + u"=" + In(u"w/" + haupt) + u" ohne/" + haupt) + "=" + anderer.string() + " ");
    std::filesystem::copy(anderer, anderer.parent_path() / "nur");
    const auto titel = [&] {
        for (const auto& p : host->StartprofileAsync(fehler).Ergebnis())
            if (p.Profil->Id == u"ohne/nur") // which the user may have picked
                return p.Profil->Titel;
        return std::u16string();
    };
    // The short name is enough while it is unique. With a second "nur" the title gets its folder,
    // but the id stays "ohne/nur" throughout, so an earlier choice still finds its profile.
    EXPECT_EQ(titel(), u"nur");
    std::filesystem::copy(anderer, NachUtf8(In(u"w/nur")));
    EXPECT_EQ(titel(), u"ohne/nur");
    std::filesystem::remove(NachUtf8(In(u"w/nur")));
    for (int i = 0; i < 30; i++) // a larger one may take the place of what the user starts
        std::filesystem::copy("/bin/true", anderer.parent_path() / std::to_string(i));
    // The built program, its namesake, "nur" and the 30 copies make 33, so none is pushed out of
    // the list.
    EXPECT_EQ(host->StartprofileAsync(fehler).Ergebnis().size(), 33u);
    std::filesystem::remove_all(anderer.parent_path());

    // Stripped, and larger than the other one: the user hears of it, once. It runs, so it is the one to
    // attach to.
    std::filesystem::copy("/bin/sleep", NachUtf8(In(u"w/" + name)));
    const Prozess schlaf({.Programm = In(u"w/" + name), .Argumente = {u"100"}});
    for (int i = 0; i < 2; i++)
        adapter(u"p", Json::Objekt{{u"program", In(u"w/" + name)}});
    EXPECT_EQ(ui->Notizen().find(u"Warnung: „" + name + u"“ ist ohne Debug-Information übersetzt."), 0u);
    // The last warning is at the same place as the first one, at 0, so two requests for the same
    // program have led to one warning.
    EXPECT_EQ(ui->Notizen().rfind(u"Warnung"), 0u);
    // The number arrives as a JSON number and not as text.
    EXPECT_EQ(adapter(u"p", Json::Objekt{{u"pid", u"${prozess}"}}).Start->Konfiguration->Argumente,
              Json(Json::Objekt{{u"pid", schlaf.Id()}}));
}

/// Environments and what builds tell come into being while the folder is open.
TEST_F(HostWegTest, ServerErfahrenWasImOrdnerEntsteht) {
    constexpr int64_t Geduld = 30'000;
    setenv("XDG_STATE_HOME", NachUtf8(In(u"zustand")).c_str(), 1);
    Schreibe(u"e/s/erweiterung.json",
             R"({"id":"s","name":"S","version":"1","einstieg":"s.dll","aktivierung":["*"],
        "beitraege":{"sprachen":[{"id":"x","name":"X","endungen":["x"]},{"id":"y","name":"Y","endungen":["y"]}]}})");
    // Both servers are a plain sleep, since only their start matters. One depends on the
    // environment in the folder and the other on its compile switches, so each reacts to a
    // different file below.
    Schreibe(u"e/s/s.dll", R"({"sprachserver":[
        {"sprache":"x","programm":"sleep","argumente":["100"],"umgebung":{"V":"${venv}"}},
        {"sprache":"y","programm":"sleep","argumente":["100"],"optionen":{"o":"${schalter}"}}]})");
    Schreibe(u"w/a.c", "");
    // Shared with the handlers, which copy the pointers: they stay registered after this function
    // returns and must not refer to its locals.
    const auto umgebung = std::make_shared<Warteereignis>(Warteereignis::Bleibend),
               schalter = std::make_shared<Warteereignis>(Warteereignis::Bleibend);
    sprachdienste->EinstellungenAusgelassen += [umgebung, venv = In(u"w/.venv")](const std::u16string& was) {
        if (was == venv)
            umgebung->Setze();
    };
    host->SchalterGeaendert += [schalter] { schalter->Setze(); };
    verwaltung->Lade(verwaltung->Suche({In(u"e")}));
    verwaltung->StarteAsync(In(u"w")).Ergebnis();
    // Both files come after the start, so they can be noticed only by watching the open folder.
    Schreibe(u"w/.venv/bin/python", "");
    Schreibe(u"w/build/compile_commands.json", "[]");
    EXPECT_TRUE(umgebung->Warte(Geduld) && schalter->Warte(Geduld));
}

TEST_F(HostWegTest, OhneServerGehtDerRest) {
    Schreibe(u"e/x/erweiterung.json",
             R"({"id":"x","name":"X","version":"1","einstieg":"x.dll","aktivierung":["sprache:x"],
        "beitraege":{"sprachen":[{"id":"x","name":"X","endungen":["x"]}]}})");
    Schreibe(u"e/x/x.dll", R"({"sprachserver":[{"sprache":"x","programm":"gibt-es-nicht","hinweis":"Holen!"}],
        "aufgaben":[{"aufgabe":{"id":"a","titel":"A","gruppe":"sonstige","programm":"true"}}]})");
    // The default of z.wort looks like a placeholder and a shell command at once. It has to reach
    // the output as written, neither filled in a second time nor run.
    Schreibe(u"e/z/erweiterung.json", R"({"id":"z","name":"Z","version":"1","einstieg":"z.dll",
        "beitraege":{"befehle":[{"id":"z.tu","titel":"T"},{"id":"z.nichts","titel":"N"},
                                {"id":"z.blatt","titel":"B"},{"id":"z.dienst","titel":"D"}],
            "einstellungen":[{"schluessel":"z.wort","typ":"text","vorgabe":"${ordner}; exit","titel":"W"},
                             {"schluessel":"z.zahl","typ":"zahl","vorgabe":1.5,"titel":"Z"}]}})");
    Schreibe(u"e/z/z.dll",
             R"({"befehle":[{"befehl":"z.tu","programm":"sh","umgebung":{"W":"${z.wort} ${z.zahl}"},
        "argumente":["-c","echo ${name} $1 $W; exit $2","sh"]},
        {"befehl":"z.blatt","ansicht":"z.seite"},
        {"befehl":"z.dienst","programm":"sleep","argumente":["1000"],"argument":""}],
        "knoten":[{"ansicht":"z.baum","knoten":{"id":"a","text":"A","argumente":["${ordner}/x","${z.zahl}"]}}]})");
    host->AnsichtOeffnen = [](OeffnenParameter parameter) -> Aufgabe<Wahltext> {
        co_return parameter.Ansicht;
    };
    Schreibe(u"e/y/erweiterung.json",
             R"({"id":"y","name":"Y","version":"1","einstieg":"y.dll","aktivierung":["sprache:x"]})");
    // No offers can be read from this, so y fails to activate. Both x and y wait for the same
    // language, and the failure of one must not hold up the other.
    Schreibe(u"e/y/y.dll", "MZ");
    std::u16string meldung;
    verwaltung->Meldung += [&](const std::u16string& m) { meldung += m; };
    verwaltung->Lade(verwaltung->Suche({In(u"e")}));
    verwaltung->StarteAsync(u"").Ergebnis();
    verwaltung->DateiGeoeffnetAsync(u"a.x").Ergebnis();
    // A second file of the same language must not repeat the hint, which the comparison of find
    // and rfind checks.
    verwaltung->DateiGeoeffnetAsync(u"b.x").Ergebnis();
    EXPECT_TRUE(host->IstAktiv(u"x"));
    EXPECT_TRUE(meldung.starts_with(u"Die Erweiterung „y“ liess sich nicht aktivieren: "));
    EXPECT_EQ(host->AufgabenAsync(fehler).Ergebnis().size(), 1u);
    const std::u16string gesagt = u"Nicht gefunden: gibt-es-nicht\r\nSprache: X: Holen!\r\n";
    EXPECT_NE(ui->Notizen().find(u"sprache.x: Ohne gibt-es-nicht\n"), std::u16string::npos);
    EXPECT_NE(ui->Notizen().find(gesagt), std::u16string::npos);
    EXPECT_EQ(ui->Notizen().find(gesagt), ui->Notizen().rfind(gesagt));
    EXPECT_EQ(ui->Notizen().find(u"Warnung"), std::u16string::npos) << "nobody is interrupted";

    Schreibe(u"w/x", "");
    host->MeldeArbeitsordner(In(u"w"));
    // Turns the outcome into text: empty for success, otherwise the message that the user would
    // get.
    const auto fuehreAus = [&](const std::u16string& befehl, std::vector<std::u16string> argumente) {
        const auto fehler = befehle->AusfuehrenAsync(befehl, std::move(argumente)).Ergebnis();
        return fehler ? NachUtf8(Beschreibe(fehler).Nachricht) : "";
    };
    // The "sh" at the end of the arguments is $0, so "getan" is $1 and "0" is $2, the exit code.
    // The setting arrives in W, whose content the shell does not parse as commands, so echo prints
    // "w getan ${ordner}; exit 1.5".
    EXPECT_EQ(fuehreAus(u"z.tu", {u"getan", u"0"}), "");
    EXPECT_EQ(host->KinderAsync(u"z.baum", {}).Ergebnis().at(0).Argumente,
              (std::vector<std::u16string>{In(u"w/x"), u"1.5"}));
    EXPECT_NE(ui->Notizen().find(u"z: w getan ${ordner}; exit 1.5\r\n"), std::u16string::npos);
    EXPECT_NE(ui->Notizen().find(u"z: In z.dll hat keine Bedeutung: „befehle.argument“"),
              std::u16string::npos);
    EXPECT_EQ(fuehreAus(u"z.blatt", {}), "");
    EXPECT_EQ(fuehreAus(u"z.tu", {u"getan", u"3"}), "„sh“ endete mit Code 3.");
    // The manifest declares this command, but the offers have nothing for it.
    EXPECT_EQ(fuehreAus(u"z.nichts", {}), "Keine Erweiterung führt den Befehl „z.nichts“ aus.");
    // Not awaited yet, as it would sleep for 1000 seconds. Cancelling ends it, and that counts as
    // no error.
    const auto dienst = befehle->AusfuehrenAsync(u"z.dienst", {});
    verwaltung->BrecheBefehleAb();
    EXPECT_FALSE(dienst.Ergebnis());
}

} // namespace Tervan::Studio
