/*
 * Runs real shells in pseudoterminals and checks what arrives, which size and keys they see, and
 * how they end. Starte opens a terminal of 70 columns and 20 rows, LiesBis collects output, Tippe
 * plays the keyboard and Lebt looks a process up in /proc. The tests often wait for a word the
 * shell prints, so that they act only once it has come that far.
 */
#include "plattform/konsole/Pseudokonsole.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/proben/Testfehler.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <sstream>

#include <unistd.h>

namespace Tervan::Global::Terminal {
namespace {

Ref<Pseudokonsole> Starte(std::u16string befehl) {
    return Neu<Pseudokonsole>(Prozessstart{.Programm = u"sh", .Argumente = {u"-c", std::move(befehl)}}, 70,
                              20);
}

/// Reads until the text appears, or to the end.
std::string LiesBis(Strom& strom, std::string_view ende) {
    // The search covers all that has been read, so a text split over two reads is found too. Tests
    // that want everything pass a word that doesn't occur.
    std::string text;
    std::vector<uint8_t> puffer(4096);
    while (text.find(ende) == text.npos) {
        size_t n = strom.Lies(puffer);
        if (n == 0)
            break;
        text.append(reinterpret_cast<char*>(puffer.data()), n);
    }
    return text;
}

void Tippe(Pseudokonsole& konsole, std::string_view text) { konsole.Eingabe().Schreibe(AlsBytes(text)); }

/// Dead ones may wait for somebody to bury them.
bool Lebt(pid_t id) {
    auto stand = [id] {
        std::string text;
        std::getline(std::ifstream("/proc/" + std::to_string(id) + "/stat"), text);
        // The state letter stands two places after the last closing parenthesis; the name before
        // it may contain parentheses itself. "12 (sh) S 1" gives S, and a process without a file
        // counts as X.
        return text.empty() ? 'X' : text[text.rfind(')') + 2];
    };
    // Gives a process up to 100 times 10 ms, about a second, to disappear.
    for (int i = 0; i < 100 && stand() != 'X' && stand() != 'Z'; i++)
        usleep(10'000);
    return stand() != 'X' && stand() != 'Z';
}

} // namespace

TEST(Pseudokonsole, DasProgrammHatEinTerminal) {
    auto konsole = Starte(u"stty size; echo $TERM; read zeile; echo \"[$zeile]\"; stty size; exit 7");
    EXPECT_EQ(LiesBis(konsole->Ausgabe(), "color\r\n"), "20 70\r\nxterm-256color\r\n");
    konsole->SetzeGroesse(5000, 0);
    // Two backspaces take back "e" and "ß", which leaves "grö"; with "öße" that makes "grööße". If
    // bytes were erased, half a character would remain.
    Tippe(*konsole, "größe\x7F\x7Föße\n");
    std::string rest = LiesBis(konsole->Ausgabe(), "nie");
    // The size asked for, 5000 by 0, has been limited to 2000 columns and 1 row; stty names the
    // rows first.
    EXPECT_TRUE(rest.ends_with("[grööße]\r\n1 2000\r\n")) << rest;
    EXPECT_EQ(konsole->Ende().Ergebnis(), 7);
}

TEST(Pseudokonsole, AllesWasGeschriebenWurdeKommtAn) {
    auto konsole = Starte(u"seq 1 100000");
    std::string text = LiesBis(konsole->Ausgabe(), "nie");
    // The numbers have 488,895 digits together, and each of the 100,000 lines ends in two
    // characters, as the terminal turns \n into \r\n.
    EXPECT_EQ(text.size(), 688'895u);
    EXPECT_TRUE(text.ends_with("\r\n100000\r\n"));
    EXPECT_EQ(konsole->Ende().Ergebnis(), 0);
}

TEST(Pseudokonsole, NachDemSchliessenIstNiemandMehrDa) {
    // A shell that hears nothing, a job in a group of its own, one whose parent has gone.
    auto konsole = Starte(
        u"trap '' HUP TERM; set -m; sleep 100 & echo $!; (sleep 100 & echo $!); echo $$.; wait; sleep 100");
    std::istringstream ids(LiesBis(konsole->Ausgabe(), "."));
    konsole->DisposeAsync().Ergebnis();
    int anzahl = 0;
    for (pid_t id; ids >> id; ids.ignore(1, '.'))
        EXPECT_FALSE(Lebt(id)) << ++anzahl;
    // The shell ignores the hangup, so only SIGKILL can have ended it.
    EXPECT_EQ(konsole->Ende().Ergebnis(), 128 + SIGKILL);
    EXPECT_EQ(LiesBis(konsole->Ausgabe(), "nie"), "");

    // A shell that has ended before its job.
    konsole = Starte(u"trap '' HUP; sleep 100 & echo $!");
    pid_t id = std::stoi(LiesBis(konsole->Ausgabe(), "\n"));
    EXPECT_EQ(konsole->Ende().Ergebnis(), 0);
    konsole->DisposeAsync().Ergebnis();
    EXPECT_FALSE(Lebt(id));
}

TEST(Pseudokonsole, AuflegenLaesstZeitZumAufraeumen) {
    auto konsole = Starte(u"trap 'echo auf; exit 3' HUP; echo da; sleep 100 & wait");
    LiesBis(konsole->Ausgabe(), "da");
    konsole->Beende();
    // The trap's own exit code shows that the shell got to run it before it was killed.
    EXPECT_EQ(konsole->Ende().Ergebnis(), 3);
}

TEST(Pseudokonsole, WerNichtLiestHaeltNiemandenAuf) {
    auto konsole = Starte(u"stty raw; echo da; sleep 100");
    LiesBis(konsole->Ausgabe(), "da");
    // Far more than a terminal holds, while sleep reads none of it: neither writing nor closing
    // may hang on that.
    Tippe(*konsole, std::string(1'000'000, 'x'));
    konsole->DisposeAsync().Ergebnis();
}

TEST(Pseudokonsole, WasSichNichtStartenLaesst) {
    auto starte = [](std::u16string programm, std::u16string ordner) {
        return Fehlertext(
            [&] { Neu<Pseudokonsole>(Prozessstart{.Programm = programm, .Ordner = ordner}, 80, 24); });
    };
    EXPECT_EQ(starte(u" ", u""), "ArgumentException programm: Es ist kein Programm angegeben.");
    EXPECT_EQ(starte(u"sh", u"/nirgends"),
              "DirectoryNotFoundException: Arbeitsordner nicht gefunden: /nirgends");
    EXPECT_EQ(starte(u"nichts-da", u""), "FileNotFoundException: Programm nicht gefunden: nichts-da");
}

} // namespace Tervan::Global::Terminal
