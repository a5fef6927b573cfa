/*
 * Drives building and starting through a whole window instead of calling the class by itself. Each
 * test writes a manifest and a p.dll, whose JSON says which tasks and start profiles the extension
 * offers, and only then opens the window. Commands are then run by their id, as a menu would do
 * it. As they end later, the tests wait for an effect: a sentence that is read out, the chosen
 * profile, or a file that a task has written.
 */
#include "app/fenster/Studioprobe.h"
#include "basis/text/Text.h"

#include <filesystem>

namespace Tervan::Studio::App {

class AufgabenwerkTest : public Studioprobe {
protected:
    // Looks again and again until the sentence is somewhere in what was read out. On failure it
    // shows all that was said instead, which usually tells what went wrong.
    testing::AssertionResult Sagt(std::string_view text) {
        if (Warte([&] { return bild->Vorgelesen().find(text) != std::string::npos; }))
            return testing::AssertionSuccess();
        return testing::AssertionFailure() << "not said: " << text << "\n" << bild->Vorgelesen();
    }
};

// The build renews "eins" every time, but "zwei" only when it is missing. Both are there at first,
// so after the build only "eins" is new, and yet "zwei" has to start, as it is the one chosen.
TEST_F(AufgabenwerkTest, StartetWasAufDemKnopfSteht) {
    Schreibe(u"e/p/erweiterung.json",
             R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"]})");
    Schreibe(u"e/p/p.dll", R"({"aufgaben":[
        {"aufgabe":{"id":"bau","titel":"Bau","gruppe":"erstellen","programm":"sh",
            "argumente":["-c","cp -f /bin/true eins; [ -e zwei ] || cp /bin/true zwei"]}},
        {"aufgabe":{"id":"t","titel":"T","gruppe":"testen","programm":"sh","argumente":["-c","exit 5"],"ohneTests":5}}],
        "startprofile":[{"wo":{"jeProgramm":true},"profil":{"id":"${name}","titel":"${name}",
            "programm":"${programm}","vorherAufgabe":"bau"}}]})");
    std::filesystem::create_directory(NachUtf8(In(u"w")));
    const std::string eins = NachUtf8(In(u"w/eins")), zwei = NachUtf8(In(u"w/zwei"));
    for (const std::string& programm : {eins, zwei})
        std::filesystem::copy("/bin/true", programm);
    const auto fenster = StarteMitErweiterungen();
    auto& leiste = *fenster->Aufgaben().Leiste;
    EXPECT_EQ(leiste.Gewaehlt()->Profil->Id, u"zwei");
    fenster->FuehreAus(u"starten.ohneDebuggen");
    EXPECT_TRUE(Sagt("„zwei“ gestartet")) << "though only the other one is new";

    const auto& alle = leiste.Profile(); // where it stands depends on whether they have come anew
    // The profile is sought by its id, and its distance from the beginning is the index that the
    // bar wants.
    leiste.Waehle(
        int32_t(std::ranges::find(alle, u"eins", [](const auto& p) { return p.Profil->Id; }) - alle.begin()));
    // Without the two programs the choice falls to a profile with the id "w". The next start
    // builds first, which brings back both files, since "zwei" is missing now too. That "eins"
    // starts then can only come from the earlier choice.
    std::filesystem::remove(eins);
    std::filesystem::remove(zwei);
    EXPECT_TRUE(Warte([&] { return leiste.Gewaehlt()->Profil->Id == u"w"; })) << "there is none";
    fenster->FuehreAus(u"starten.ohneDebuggen");
    EXPECT_TRUE(Sagt("„eins“ gestartet")) << "it is remembered";

    // The test task ends with 5, the very code that it names under "ohneTests", so this is told as
    // a run without tests and not as a failure.
    fenster->FuehreAus(u"test.alle");
    EXPECT_TRUE(Sagt("Es lief kein Test."));
}

TEST_F(AufgabenwerkTest, SagtWasAusProgrammenWird) {
    Schreibe(u"e/p/erweiterung.json",
             R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"]})");
    // Profiles a and b are shells that send a signal to themselves, one in the terminal and one
    // outside it; d and e name a program that doesn't exist, again both ways. The last one wants
    // to attach, which needs a debugger.
    Schreibe(u"e/p/p.dll", R"({"startprofile":[
        {"profil":{"id":"a","titel":"A","programm":"sh","argumente":["-c","kill -SEGV $$"],"imTerminal":true}},
        {"profil":{"id":"b","titel":"B","programm":"sh","argumente":["-c","kill -ABRT $$"]}},
        {"profil":{"id":"d","titel":"D","programm":"/gibt/es/nicht","imTerminal":true}},
        {"profil":{"id":"e","titel":"E","programm":"/gibt/es/nicht"}},
        {"profil":{"id":"c","titel":"C","programm":"true","debuggen":{"typ":"x","anfrage":"attach","argumente":{}}}}]})");
    Schreibe(u"w/a", "");
    const auto fenster = StarteMitErweiterungen();
    // In the order of the profiles above: the sentence at i belongs to the profile that is chosen
    // with i.
    constexpr std::string_view Meldungen[] = {
        "„A“ ist abgestürzt (SIGSEGV).", "„B“ ist abgestürzt (SIGABRT).", "„D“ liess sich nicht starten.",
        "„E“ liess sich nicht starten.", "„C“ geht nur mit Debugger"};
    for (int32_t i = 0; i < 5; i++) {
        fenster->Aufgaben().Leiste->Waehle(i);
        fenster->FuehreAus(u"starten.ohneDebuggen");
        EXPECT_TRUE(Sagt(Meldungen[i]));
    }
}

// Every run of the task appends one line to "bauten", so the file counts the builds. Three presses
// in a row have to give one line, and three more after that a second one.
TEST_F(AufgabenwerkTest, BautEinmalWieOftManAuchDrueckt) {
    Schreibe(u"e/p/erweiterung.json",
             R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"]})");
    Schreibe(u"e/p/p.dll", R"({"startprofile":[{"profil":{"id":"a","titel":"A","programm":"true"}}],
        "aufgaben":[{"aufgabe":{"id":"bau","titel":"Bau","gruppe":"erstellen","programm":"sh",
                                "argumente":["-c","echo x >>bauten"]}}]})");
    Schreibe(u"w/a", "");
    const auto fenster = StarteMitErweiterungen();
    for (const std::string_view bauten : {"x\n", "x\nx\n"}) {
        std::vector<Aufgabe<std::exception_ptr>> laeufe;
        for (int i = 0; i < 3; i++)
            laeufe.push_back(fenster->Befehle().AusfuehrenAsync(u"erstellen.erstellen"));
        // All three have to be finished before the next round; otherwise its presses could still
        // join the build of this one.
        EXPECT_TRUE(Warte(
            [&] { return std::ranges::all_of(laeufe, [](const auto& lauf) { return lauf.IstFertig(); }); }));
        EXPECT_EQ(Lies(u"w/bauten"), bauten);
    }
}

/// By the time that the user has chosen, a build may have brought others.
TEST_F(AufgabenwerkTest, WaehltWasDerBenutzerSah) {
    Schreibe(u"e/p/erweiterung.json",
             R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"]})");
    Schreibe(u"e/p/p.dll", R"({"startprofile":[{"profil":{"id":"a","titel":"A","programm":"true"}},
        {"profil":{"id":"b","titel":"B","programm":"true"}}]})");
    Schreibe(u"w/a", "");
    const auto fenster = StarteMitErweiterungen();
    auto& leiste = *fenster->Aufgaben().Leiste;
    fenster->FuehreAus(u"starten.profilWaehlen");
    // The second window is the dialog with the profiles.
    ASSERT_TRUE(Warte([&] { return host->Fenster().size() == 2; }));
    auto profile = leiste.Profile();
    // Turns a, b into b, a behind the open dialog. The user still sees b in the second row, where
    // Down and Enter take him; a choice by mere position would now give a.
    std::ranges::reverse(profile);
    leiste.Setze(profile, {});
    const auto dialog = host->Fenster().back();
    dialog->Bilder();
    dialog->Taste(UI::Eingabe::Key::Down);
    dialog->Taste(UI::Eingabe::Key::Enter);
    EXPECT_TRUE(Warte([&] { return dispatcher->Anzahl() == 0; }));
    EXPECT_EQ(leiste.Gewaehlt()->Profil->Id, u"b");
    // The setting is written some time after the choice, so first the file has to exist, and then
    // to contain the extension's id and the profile's, as "p/b".
    EXPECT_TRUE(Warte([&] {
        return ArtVon(In(u"w/.tstudio/einstellungen.json")) == Dateiart::Datei &&
               Lies(u"w/.tstudio/einstellungen.json").find("p/b") != std::string::npos;
    })) << "it is remembered";
}

} // namespace Tervan::Studio::App
