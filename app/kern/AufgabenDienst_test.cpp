/*
 * Runs real shell commands through the service and checks what arrives in the output, in the
 * result and in the collected diagnostics. It covers failed starts, processes left behind,
 * cancellation and output that is no valid path, and finally the throttle alone with a clock set
 * by hand. Tasks made by Shell share the id "a", so each run replaces the findings of the one
 * before.
 */
#include "app/kern/AufgabenDienst.h"

#include "app/kern/Drossel.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

// Lines come from two threads, hence the lock. Tests read zeilen directly only after a run has
// ended, and use Anzahl while it goes on.
class Probeausgabe : public IAufgabenAusgabe {
public:
    void Zeile(std::u16string_view text) override {
        std::lock_guard halt(sperre_);
        zeilen.emplace_back(text);
    }
    void Fertig(const AufgabenLauf&) override { fertig = true; }

    size_t Anzahl() {
        std::lock_guard halt(sperre_);
        return zeilen.size();
    }

    std::vector<std::u16string> zeilen;
    bool fertig = false;

private:
    std::mutex sperre_;
};

class AufgabenDienstTest : public testing::Test {
protected:
    // With this pattern, "f: e 1" is an error in file "f" with the message "1", and "f: w 2" a
    // warning.
    static StudioAufgabe Shell(std::u16string befehl) {
        return {.Id = u"a",
                .Programm = u"sh",
                .Argumente = {u"-c", befehl},
                .Fehlermuster = {{u"(?<datei>f): (?<schwere>e|w) (?<meldung>.*)"}}};
    }
    AufgabenLauf Lauf(const StudioAufgabe& aufgabe) {
        return dienst->FuehreAusAsync(aufgabe, ausgabe).Ergebnis();
    }

    Ref<DiagnosenSammlung> diagnosen = Neu<DiagnosenSammlung>();
    Ref<AufgabenDienst> dienst = Neu<AufgabenDienst>(diagnosen, [] { return u"/"; });
    std::shared_ptr<Probeausgabe> ausgabe = std::make_shared<Probeausgabe>();
};

TEST_F(AufgabenDienstTest, SammeltUndZaehlt) {
    // "read x" returns only because the input is closed. The error goes to both streams and counts
    // once, the warning is found despite its colours, and "Ende" arrives without a line break.
    auto aufgabe = Shell(u"read x; pwd; echo \"$W\"; echo f: e 1; echo f: e 1 >&2; printf "
                         u"'\\033[1mf\\033[m\\033[K: w 2\\nEnde'; exit 3");
    aufgabe.Umgebung = Umgebungswerte{{u"W", u"ä=b"}};
    EXPECT_EQ(Lauf(aufgabe), (AufgabenLauf{3, false, 1, 1}));
    // The order between the two streams isn't fixed.
    std::ranges::sort(ausgabe->zeilen);
    EXPECT_EQ(ausgabe->zeilen,
              (std::vector<std::u16string>{u"/", u"Ende", u"f: e 1", u"f: e 1", u"f: w 2", u"ä=b"}));
    EXPECT_EQ(diagnosen->Von(u"file:///f").size(), 2u);

    auto neubau = Shell(u"echo f: e 3"); // mends all but one
    neubau.Id = u"neu";
    neubau.BautWie = aufgabe.Id;
    Lauf(neubau);
    EXPECT_EQ(diagnosen->Von(u"file:///f").size(), 1u);

    dienst->BehalteFunde({{u"", neubau}});
    EXPECT_EQ(diagnosen->Von(u"file:///f").size(), 1u);
    // Its source is now "erstellen:neu", so nobody in the list stands for "erstellen:a" any more
    // and those findings go.
    neubau.BautWie.reset();
    dienst->BehalteFunde({{u"", neubau}}); // there is a Makefile now, say
    EXPECT_TRUE(diagnosen->Alle().empty());
    Lauf(aufgabe);

    aufgabe.Programm = u"/gibt/es/nicht";
    ausgabe->zeilen.clear();
    EXPECT_EQ(Lauf(aufgabe), AufgabenLauf());
    ASSERT_EQ(ausgabe->zeilen.size(), 1u);
    EXPECT_TRUE(ausgabe->zeilen[0].starts_with(u"„/gibt/es/nicht“ liess sich nicht starten: ") &&
                ausgabe->fertig);
    // The run before had left findings; the failed start has removed them.
    EXPECT_TRUE(diagnosen->Alle().empty());

    aufgabe = Shell(u"true");
    // A name with "=" in it can't be set, so the start fails although the program exists.
    aufgabe.Umgebung = Umgebungswerte{{u"A=B", u""}};
    EXPECT_EQ(Lauf(aufgabe), AufgabenLauf());
    EXPECT_TRUE(ausgabe->zeilen.back().starts_with(u"„sh“ liess sich nicht starten: "));
}

TEST_F(AufgabenDienstTest, WasKeinEndeHat) {
    int64_t beginn = JetztMs();
    // The loop in the background holds the output open after the shell has ended. Without the two
    // seconds' limit this run would never end.
    EXPECT_EQ(Lauf(Shell(u"(while :; do echo noch; sleep 0.1; done) & echo e")).Code,
              0); // leaves a child behind
    EXPECT_LT(JetztMs() - beginn, 30'000);

    ausgabe->zeilen.clear();
    CancellationTokenSource quelle;
    auto lauf =
        dienst->FuehreAusAsync(Shell(u"yes 'f: e immer' & yes 'f: w immer' >&2"), ausgabe, quelle.Token());
    // Goes on until the note about omitted lines has arrived too.
    while (ausgabe->Anzahl() <= Drossel::MaxZeilen)
        ASSERT_FALSE(lauf.Warte(50));
    quelle.BrichAb();
    EXPECT_TRUE(lauf.Warte(30'000));
    EXPECT_TRUE(lauf.Ergebnis().Abgebrochen && !lauf.Ergebnis().Erfolgreich());
    // One error and one warning, however often each is repeated.
    EXPECT_EQ(lauf.Ergebnis().Fehler + lauf.Ergebnis().Warnungen, 2);
    // The 10,000 lines that the throttle lets through, and its note.
    EXPECT_EQ(ausgabe->zeilen.size(), 10'001u);

    auto eine = dienst->FuehreAusAsync(Shell(u"sleep 100"), ausgabe),
         andere = dienst->FuehreAusAsync(Shell(u"sleep 100"), ausgabe);
    // No run has this id, so both go on; "a" then ends both, as they share it.
    dienst->Breche(u"b");
    EXPECT_FALSE(eine.Warte(50));
    dienst->Breche(u"a");
    EXPECT_TRUE(eine.Warte(30'000) && andere.Warte(30'000));
}

/// What a program prints may be anything, and there need be no folder.
TEST_F(AufgabenDienstTest, LiestWasKeinPfadSeinKann) {
    dienst = Neu<AufgabenDienst>(diagnosen, [] { return u""; });
    // The null character is dropped from the path, "/" is a folder and not a file, and "x" is
    // relative while no folder is open. None of this may stop the reading threads.
    auto aufgabe =
        Shell(u"printf 'gcc -c a\\0b.c\\n'; echo '/:3: error: e'; echo \"make: Entering directory 'x'\"");
    aufgabe.Arbeitsordner = u"/";
    aufgabe.Fehlermuster = {{u"$cc"}};
    EXPECT_EQ(Lauf(aufgabe), (AufgabenLauf{0, false, 1, 0}));
    EXPECT_EQ(diagnosen->Von(u"file:///").size(), 1u);
}

TEST(Drossel, GiltJeMinute) {
    // The minute begins with the first line, at 5, so it ends at 60,005: one millisecond earlier
    // the line is still held back. The note is due once in each minute.
    int64_t zeit = 5;
    Drossel drossel([&] { return zeit; });
    for (int i = 0; i < Drossel::MaxZeilen; i++)
        EXPECT_TRUE(drossel.Durch());
    EXPECT_TRUE(!drossel.Durch() && drossel.HinweisFaellig() && !drossel.HinweisFaellig());
    zeit = 60'004;
    EXPECT_FALSE(drossel.Durch());
    zeit = 60'005;
    EXPECT_TRUE(drossel.Durch() && drossel.HinweisFaellig());
}

} // namespace Tervan::Studio
