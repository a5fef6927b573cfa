/*
 * Tries EditorDokument against real files in a scratch folder, where other programs write, delete,
 * lock or reformat a file while it is open. Saving and following are tasks whose ends come back
 * through the dispatcher, so nothing finishes until a test pumps it. The tests use that: between a
 * call and the wait for it they type or change the disk, which fixes the order of events. What
 * counts afterwards is the text in the editor, the bytes on disk and whether the document calls
 * itself changed.
 */
#include "app/fenster/EditorDokument.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "ui/core/Dispatcher.h"

#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Tervan::Studio::App {
namespace {

class EditorDokumentTest : public Probeordner {
protected:
    ~EditorDokumentTest() override { dispatcher->Dispose(); }

    Ref<EditorDokument> Oeffne(std::u16string_view name) const {
        auto dokument = Neu<EditorDokument>(In(name));
        dokument->Zeige(Dateitext::Lies(In(name)));
        return dokument;
    }
    // Pumps the dispatcher by hand, since nobody else does. Each wait is bounded so that the task
    // is looked at again, but the loop as a whole has no time limit. A task that ends with an
    // error fails the test, so whoever expects an error needs a loop of their own.
    void Warte(const Aufgabe<>& auf) const {
        while (!auf.IstFertig()) {
            dispatcher->Wartegriff().Warte(10);
            dispatcher->Abarbeiten();
        }
        EXPECT_FALSE(auf.Fehler());
    }

    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
};

TEST_F(EditorDokumentTest, GetipptesUeberlebtWasUnterdessenGeschieht) {
    Schreibe(u"a.txt", "eins\n");
    const auto dokument = Oeffne(u"a.txt");
    dokument->Editor().ReplaceSelection(u"x");
    const auto speicherung = dokument->SpeichereAsync();
    // Comes after the call but before the dispatcher runs again. The file gets the text as it was
    // at the call, "xeins", while the editor already holds "xyeins".
    dokument->Editor().ReplaceSelection(u"y");
    Warte(speicherung);
    EXPECT_EQ(Lies(u"a.txt"), "xeins\n");
    EXPECT_TRUE(dokument->Geaendert()) << "typed while it was saved";

    Schreibe(u"a.txt", "fremd, und länger\n");
    Warte(dokument->FolgeDateiAsync());
    EXPECT_EQ(dokument->Text(), u"xyeins\n");
    Loesche(In(u"a.txt"));
    Warte(dokument->FolgeDateiAsync());
    EXPECT_EQ(dokument->Text(), u"xyeins\n");
    EXPECT_TRUE(dokument->Geaendert());
}

TEST_F(EditorDokumentTest, ZeigtWasZuletztGeschriebenWurde) {
    Schreibe(u"a.txt", "eins\n");
    const auto dokument = Oeffne(u"a.txt");
    Schreibe(u"a.txt", "fremd\n");
    // Starts following and stops where the dispatcher has something to do but hasn't done it: the
    // disk has been read, the result isn't shown yet. The queue has to be emptied first, or the
    // wait would end at once on older work.
    const auto liesOhneZuZeigen = [&] {
        while (dispatcher->Wartegriff().Warte(0)) // of what was before
            dispatcher->Abarbeiten();
        auto lauf = dokument->FolgeDateiAsync();
        if (!lauf.IstFertig())
            dispatcher->Wartegriff().Warte(60'000);
        return lauf;
    };
    const auto erstes = liesOhneZuZeigen();
    Schreibe(u"a.txt", "noch neuer\n");
    // The first run has read "fremd" by now. This call comes while that run is still open, and
    // must nevertheless lead to the newer text.
    Warte(dokument->FolgeDateiAsync());
    Warte(erstes);
    EXPECT_EQ(dokument->Text(), u"noch neuer\n");

    Schreibe(u"a.txt", "zu spät\n");
    const auto letztes = liesOhneZuZeigen();
    Warte(dokument->SpeichereAsync());
    Warte(letztes);
    // Compared with the file instead of a fixed text: whichever of the two wins, the editor and
    // the disk must agree in the end.
    EXPECT_EQ(dokument->Text(), VonUtf8(Lies(u"a.txt")));
}

TEST_F(EditorDokumentTest, WasInDerDateiStehtEntscheidet) {
    Schreibe(u"a.txt", "alt");
    const std::string pfad = Pfad::FuerSystem(In(u"a.txt"));
    ASSERT_EQ(chmod(pfad.c_str(), 0600), 0);
    const auto setzeZeit = [&] {
        // "alt" and "neu" have the same length, and with the same time as well, neither size nor
        // time tells them apart. Only the contents do.
        constexpr timespec Zeiten[2] = {{1'700'000'000, 0}, {1'700'000'000, 0}};
        ASSERT_EQ(utimensat(AT_FDCWD, pfad.c_str(), Zeiten, 0), 0);
    };
    setzeZeit();
    const auto dokument = Oeffne(u"a.txt");
    Schreibe(u"a.txt", "neu");
    setzeZeit(); // as copies have it
    Warte(dokument->FolgeDateiAsync());
    EXPECT_EQ(dokument->Text(), u"neu");

    const auto istFremd = [&] {
        return dokument->IstFremd(Dateistand::Von(In(u"a.txt"), dokument->Bekannt()));
    };
    dokument->Editor().ReplaceSelection(u"x");
    // Written again, but with the same contents: a newer time alone makes nobody a stranger.
    Schreibe(u"a.txt", "neu");
    EXPECT_FALSE(istFremd());
    Schreibe(u"a.txt", "alt");
    EXPECT_TRUE(istFremd());

    // Has the time and size of the file that holds "alt", but the sum of "neu". Looking at the
    // file again must not take over that sum just because the rest matches.
    Dateistand gleichzeitiger = Dateistand::Von(In(u"a.txt"), Dateistand::Mit("neu"));
    gleichzeitiger.Summe = Dateistand::Mit("neu").Summe; // as on disks whose times are whole seconds
    EXPECT_FALSE(Dateistand::Von(In(u"a.txt"), gleichzeitiger).HaeltDasselbe(gleichzeitiger));

    Loesche(In(u"a.txt"));
    // The file is created anew here, so its mode can only come from what the document remembers of
    // the old one.
    Warte(dokument->SpeichereAsync());
    struct stat stand;
    ASSERT_EQ(stat(pfad.c_str(), &stand), 0);
    EXPECT_EQ(stand.st_mode & 0777, 0600u) << "others can't read it now, either";

    chmod(pfad.c_str(), 0444);
    Warte(dokument->FolgeDateiAsync());
    Loesche(In(u"a.txt"));
    Warte(dokument->SpeichereAsync()); // nobody protects what has gone
    ASSERT_EQ(stat(pfad.c_str(), &stand), 0);
    EXPECT_EQ(stand.st_mode & 0777, 0444u);
}

TEST_F(EditorDokumentTest, GespeichertWirdEinsNachDemAndern) {
    Schreibe(u"a.txt", "");
    const auto dokument = Oeffne(u"a.txt");
    const std::string pfad = Pfad::FuerSystem(In(u"a.txt"));
    ASSERT_EQ(link(pfad.c_str(), (pfad + ".zweiter").c_str()), 0); // so that the file itself is written
    Deskriptor sperre(open(pfad.c_str(), O_RDONLY | O_CLOEXEC));
    ASSERT_EQ(flock(sperre.Nummer(), LOCK_EX), 0);
    dokument->Editor().ReplaceSelection(u"x");
    // The lock holds up the first save, and the second waits for the first. The second is asked
    // for before "y" is typed, yet "xy" is expected: a waiting save takes the text when its turn
    // comes.
    const auto erste = dokument->SpeichereAsync(), zweite = dokument->SpeichereAsync();
    dokument->Editor().ReplaceSelection(u"y");
    // Closing the descriptor gives up the lock. This has to happen before the waits, which would
    // otherwise have no end.
    sperre = Deskriptor();
    Warte(erste);
    Warte(zweite);
    EXPECT_EQ(Lies(u"a.txt"), "xy");
}

/// Looking at a file and writing it are two steps, and others don't wait between them.
TEST_F(EditorDokumentTest, ErsetztNurWasGesehenWurde) {
    Schreibe(u"a.txt", "alt");
    const auto dokument = Oeffne(u"a.txt");
    dokument->Editor().ReplaceSelection(u"x");
    // Tells whether saving succeeded. An empty state is not the same as no state: it means that no
    // file was seen, so one that is there now must not be replaced.
    const auto speichere = [&](const Dateistand& ueber) {
        const auto speicherung = dokument->SpeichereAsync(Schreibschutz::Achten, ueber);
        while (!speicherung.IstFertig()) {
            dispatcher->Wartegriff().Warte(10);
            dispatcher->Abarbeiten();
        }
        return !speicherung.Fehler();
    };
    const Dateistand gesehen = dokument->Bekannt();
    Schreibe(u"a.txt", "neu");
    EXPECT_FALSE(speichere(gesehen));
    EXPECT_EQ(Lies(u"a.txt"), "neu");
    EXPECT_FALSE(speichere({})) << "it has come back";
    Loesche(In(u"a.txt"));
    // The reverse case: a file was seen and is gone. Saving must refuse and must not create it,
    // either.
    EXPECT_FALSE(speichere(gesehen));
    EXPECT_EQ(ArtVon(In(u"a.txt")), Dateiart::Fehlt);
    EXPECT_TRUE(speichere({}));
    // Saving has to renew the known state, or this second save would be refused over the
    // document's own writing.
    EXPECT_TRUE(speichere(dokument->Bekannt()));
    EXPECT_EQ(Lies(u"a.txt"), "xalt");
}

TEST_F(EditorDokumentTest, ZuLangesWirdNurGezeigt) {
    const auto dokument = Neu<EditorDokument>(In(u"a.txt"));
    dokument->Zeige({.Text = std::u16string(UI::Controls::TextPuffer::HoechsteLaenge + 1, u'a')});
    EXPECT_TRUE(dokument->NurLesend());
}

/// Such as what only a debugger has.
TEST_F(EditorDokumentTest, WasInKeinerDateiStehtFehltNicht) {
    const auto dokument = Neu<EditorDokument>(u"quelle:7/a.c");
    dokument->Zeige({.Text = u"eins"});
    // The function passed in runs where the disk is read, so it fails the test as soon as anybody
    // looks for this name there.
    Warte(dokument->FolgeDateiAsync([] { ADD_FAILURE() << "looks for it"; }));
    EXPECT_FALSE(dokument->Geaendert()) << "would ask whether to save it";
}

/// Some programs write a file as soon as it is saved. Mostly they are quicker than whoever looks at it then.
TEST_F(EditorDokumentTest, WasBeimSpeichernFormatiertWirdIstFremd) {
    // Which thread is quicker is left to chance, hence several rounds, each with a fresh file and
    // document.
    for (int i = 0; i < 10; i++) {
        Schreibe(u"a.txt", "eins\n");
        const auto dokument = Oeffne(u"a.txt");
        const Deskriptor ereignisse(inotify_init1(IN_CLOEXEC));
        // Watches the folder before anything is saved, so the event can't be missed. It comes when
        // the finished file is moved to its name.
        inotify_add_watch(ereignisse.Nummer(), NachUtf8(ordner).c_str(), IN_MOVED_TO);
        std::thread formatierer([&] {
            char puffer[4096];
            EXPECT_GT(read(ereignisse.Nummer(), puffer, sizeof puffer), 0);
            Schreibe(u"a.txt", "formatiert\n");
        });
        dokument->Editor().ReplaceSelection(u"x");
        Warte(dokument->SpeichereAsync());
        // Joined before following, so that "formatiert" is on disk by then. If the save had
        // remembered what it found afterwards instead of what it wrote, following would see no
        // difference and keep "xeins". The ASSERT below may leave the function, which a thread not
        // yet joined wouldn't survive.
        formatierer.join();
        Warte(dokument->FolgeDateiAsync());
        ASSERT_EQ(dokument->Text(), u"formatiert\n");
    }
}

} // namespace
} // namespace Tervan::Studio::App
