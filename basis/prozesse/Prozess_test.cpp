#include "basis/prozesse/Prozess.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/proben/Testfehler.h"
#include "basis/speicher/Bytes.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>

#include <unistd.h>

namespace Tervan {

namespace {

std::string LiesAlles(Strom& strom) {
    std::string text;
    std::vector<uint8_t> puffer(1 << 16);
    while (size_t n = strom.Lies(puffer))
        text.append(reinterpret_cast<char*>(puffer.data()), n);
    return text;
}

Prozessstart Schale(std::u16string befehl) {
    return {.Programm = u"sh", .Argumente = {u"-c", std::move(befehl)}};
}

} // namespace

TEST(Prozess, StroemeArgumenteUmgebungUndEnde) {
    auto start = Schale(u"cat; echo \"$0|$1|$Z|$PWD\" >&2; for f in 0 1 2 3 4 5 6 7; do [ -e /proc/$$/fd/$f "
                        u"] && echo $f; done; exit 7");
    start.Argumente.insert(start.Argumente.end(), {u"a b", u"$HOME *ä"});
    start.Umgebung = {{u"Z", u"1=2"}};
    start.Ordner = u"/usr";
    auto prozess = Neu<Prozess>(start);
    EXPECT_TRUE(prozess->Eingabe().Schreibe(AlsBytes("hallo\n")));
    prozess->Eingabe().Schliesse();
    EXPECT_EQ(LiesAlles(prozess->Ausgabe()), "hallo\n0\n1\n2\n");
    EXPECT_EQ(LiesAlles(prozess->Fehlerausgabe()), "a b|$HOME *ä|1=2|/usr\n");
    EXPECT_EQ(prozess->Ende().Ergebnis(), 7);
    prozess->Toete();
}

TEST(Prozess, WasSichNichtStartenLaesst) {
    EXPECT_EQ(Fehlertext([] { Neu<Prozess>(Prozessstart{.Programm = u"gibt-es-nicht"}); }),
              "FileNotFoundException: Nicht gefunden: gibt-es-nicht");
    EXPECT_EQ(Fehlertext([] { Neu<Prozess>(Prozessstart{.Programm = u"sh", .Ordner = u"/gibt-es-nicht"}); }),
              "DirectoryNotFoundException: Der Ordner wurde nicht gefunden: /gibt-es-nicht");
    EXPECT_EQ(Fehlertext([] { Neu<Prozess>(Prozessstart{.Programm = u"/etc/passwd"}); }),
              "UnauthorizedAccessException: Der Zugriff wurde verweigert: /etc/passwd");
    for (auto name : {u"", u"A=B"})
        EXPECT_THROW(Neu<Prozess>(Prozessstart{.Programm = u"sh", .Umgebung = {{name, u"x"}}}),
                     ArgumentException);
}

TEST(Prozess, SuchtNichtWoErArbeitet) {
    char ordner[] = "/tmp/tervan-XXXXXX";
    ASSERT_TRUE(mkdtemp(ordner));
    const std::string falle = std::string(ordner) + "/falle", suchpfad = getenv("PATH");
    std::filesystem::copy("/bin/true", falle);
    setenv("PATH", (suchpfad + "::.").c_str(), 1);
    EXPECT_THROW(Neu<Prozess>(Prozessstart{.Programm = u"falle", .Ordner = VonUtf8(ordner)}),
                 FileNotFoundException);
    setenv("PATH", suchpfad.c_str(), 1);
    std::filesystem::remove_all(ordner);
}

TEST(Prozess, SuchpfadeFuehrenNichtInDenOrdner) {
    struct Fall {
        const char *Name, *Wert, *Volle;
    };
    for (const Fall& fall : {Fall{"PYTHONPATH", ":/a::lib:/b:", "/a:/b"},
                             {"PYTHONPATH", ":", "keiner"},
                             {"LD_LIBRARY_PATH", "/a;.;/b", "/a:/b"}}) {
        setenv(fall.Name, fall.Wert, 1);
        auto start = Schale(u"echo ${" + VonUtf8(fall.Name) + u"-keiner}");
        EXPECT_EQ(LiesAlles(Neu<Prozess>(start)->Ausgabe()), std::string(fall.Wert) + "\n");
        start.NurVolleSuchpfade = true;
        EXPECT_EQ(LiesAlles(Neu<Prozess>(start)->Ausgabe()), std::string(fall.Volle) + "\n");
        unsetenv(fall.Name);
    }
}

TEST(Prozess, ToetenTrifftAlleNachkommen) {
    // One child stays in the group, one leaves it.
    auto prozess = Neu<Prozess>(Schale(u"sleep 100 & echo $!; setsid sh -c 'echo $$; sleep 100; :' & wait"));
    std::string ids;
    std::vector<uint8_t> puffer(100);
    while (std::ranges::count(ids, '\n') < 2) {
        size_t n = prozess->Ausgabe().Lies(puffer);
        ASSERT_GT(n, 0u);
        ids.append(reinterpret_cast<char*>(puffer.data()), n);
    }
    prozess->Toete();
    EXPECT_EQ(prozess->Ende().Ergebnis(), 128 + SIGKILL);
    EXPECT_EQ(LiesAlles(prozess->Ausgabe()), ""); // ends when nobody is left who could write
}

TEST(Strom, WerNichtLiestHaeltNiemandenAuf) {
    Rohr rohr;
    std::vector<uint8_t> block(1 << 20);
    for (size_t i = 0; i < block.size(); i++)
        block[i] = static_cast<uint8_t>(i * 7 >> 3);
    for (int i = 0; i < 20; i++)
        ASSERT_TRUE(rohr.Eingang->Schreibe(block));
    rohr.Eingang->Schliesse();
    EXPECT_FALSE(rohr.Eingang->Schreibe(block));
    std::string gelesen = LiesAlles(*rohr.Ausgang); // what was written before the end still comes
    ASSERT_EQ(gelesen.size(), 20 * block.size());
    for (int i = 0; i < 20; i++)
        EXPECT_TRUE(std::ranges::equal(AlsBytes(gelesen).subspan(i * block.size(), block.size()), block));

    Rohr voll;
    int geschrieben = 0;
    while (voll.Eingang->Schreibe(block))
        ASSERT_LT(++geschrieben, 100);
    EXPECT_EQ(geschrieben, 64);
    voll.Eingang->Schliesse();
}

TEST(Strom, SchliessenWecktDenLeser) {
    Rohr rohr;
    Aufgabenquelle<size_t> quelle;
    StarteFaden("Leser", [strom = rohr.Ausgang, quelle] {
        uint8_t byte;
        quelle.Setze(strom->Lies({&byte, 1}));
    });
    EXPECT_FALSE(quelle.HoleAufgabe().Warte(20));
    rohr.Ausgang->Schliesse();
    EXPECT_EQ(quelle.HoleAufgabe().Ergebnis(), 0u);
    // Nobody can read any more.
    EXPECT_FALSE(rohr.Eingang->Schreibe(AlsBytes("x")));
    rohr.Eingang->Schliesse();
}

} // namespace Tervan
