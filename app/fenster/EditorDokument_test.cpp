#include "app/fenster/EditorDokument.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "ui/core/Dispatcher.h"

#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/inotify.h>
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
    Warte(dokument->FolgeDateiAsync());
    Warte(erstes);
    EXPECT_EQ(dokument->Text(), u"noch neuer\n");

    Schreibe(u"a.txt", "zu spät\n");
    const auto letztes = liesOhneZuZeigen();
    Warte(dokument->SpeichereAsync());
    Warte(letztes);
    EXPECT_EQ(dokument->Text(), VonUtf8(Lies(u"a.txt")));
}

TEST_F(EditorDokumentTest, GespeichertWirdEinsNachDemAndern) {
    Schreibe(u"a.txt", "");
    const auto dokument = Oeffne(u"a.txt");
    const std::string pfad = Pfad::FuerSystem(In(u"a.txt"));
    ASSERT_EQ(link(pfad.c_str(), (pfad + ".zweiter").c_str()), 0); // so that the file itself is written
    Deskriptor sperre(open(pfad.c_str(), O_RDONLY | O_CLOEXEC));
    ASSERT_EQ(flock(sperre.Nummer(), LOCK_EX), 0);
    dokument->Editor().ReplaceSelection(u"x");
    const auto erste = dokument->SpeichereAsync(), zweite = dokument->SpeichereAsync();
    dokument->Editor().ReplaceSelection(u"y");
    sperre = Deskriptor();
    Warte(erste);
    Warte(zweite);
    EXPECT_EQ(Lies(u"a.txt"), "xy");
}

TEST_F(EditorDokumentTest, ZuLangesWirdNurGezeigt) {
    const auto dokument = Neu<EditorDokument>(In(u"a.txt"));
    dokument->Zeige({.Text = std::u16string(UI::Controls::TextPuffer::HoechsteLaenge + 1, u'a')});
    EXPECT_TRUE(dokument->NurLesend());
}

/// Some programs write a file as soon as it is saved. Mostly they are quicker than whoever looks at it then.
TEST_F(EditorDokumentTest, WasBeimSpeichernFormatiertWirdIstFremd) {
    for (int i = 0; i < 10; i++) {
        Schreibe(u"a.txt", "eins\n");
        const auto dokument = Oeffne(u"a.txt");
        const Deskriptor ereignisse(inotify_init1(IN_CLOEXEC));
        inotify_add_watch(ereignisse.Nummer(), NachUtf8(ordner).c_str(), IN_MOVED_TO);
        std::thread formatierer([&] {
            char puffer[4096];
            EXPECT_GT(read(ereignisse.Nummer(), puffer, sizeof puffer), 0);
            Schreibe(u"a.txt", "formatiert\n");
        });
        dokument->Editor().ReplaceSelection(u"x");
        Warte(dokument->SpeichereAsync());
        formatierer.join();
        Warte(dokument->FolgeDateiAsync());
        ASSERT_EQ(dokument->Text(), u"formatiert\n");
    }
}

} // namespace
} // namespace Tervan::Studio::App
