/*
 * Drives the studio's main window in a headless window system and checks what reaches the text,
 * the disk, the dialogs and the words the window reads out. HauptfensterTest adds helpers to
 * Studioprobe: a test writes files into its own folder, calls Zeige, opens documents with Oeffne
 * and feeds keys and clicks to bild. Loading, saving and questions finish later, so checks on
 * their results go through Warte. A question turns up as a second window of host, which Dialogtext
 * reads and Beantworte answers. Tests that start the studio anew wait until bild is closed first,
 * because settings, sessions and rescued copies pass from one window to the next through the
 * test's folder.
 */
#include "app/designer/Bildflaeche.h"
#include "app/designer/Werkzeugkiste.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/Dialoge.h"
#include "app/fenster/Studioprobe.h"
#include "app/werkzeuge/AusgabeFenster.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/Warteereignis.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/eigenschaften/PropertyGridItem.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/reiter/TabItem.h"
#include "ui/controls/terminal/TerminalView.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <random>
#include <set>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Tervan::Studio::App {
namespace {

using UI::Eingabe::Key;
using UI::Eingabe::ModifierKeys;

// The tests work with bild, the main window as the window system sees it, host, which lists the
// windows that are open, and dispatcher, the queue of work still to run. None of them is declared
// here, they come from the base. An empty queue together with a visible effect is the usual sign
// that an action has come to its end.
class HauptfensterTest : public Studioprobe {
protected:
    // Hides the base's method of the same name, so the call inside has to be qualified. Whatever
    // Konfiguration the caller gives is overwritten with a folder of the test: that is why a test
    // can put down einstellungen/einstellungen.json before the call, and why a second window in
    // the same test finds what the first one left.
    Ref<Hauptfenster> Zeige(StudioOptionen optionen = {}) {
        optionen.Konfiguration = In(u"einstellungen");
        auto fenster = Studioprobe::Zeige(std::move(optionen));
        bild->Bilder();
        return fenster;
    }

    /// An extension whose server for files "*.p" says what the test wants.
    StudioOptionen MitSprachserver(const std::string& sprache = "p") {
        // The language goes into the JSON as it stands, so it must contain nothing that would need
        // escaping. It has to be the same id that the server entry below names, since that is what
        // ties the server to files ending in p.
        Schreibe(u"erweiterungen/probe/erweiterung.json", R"({"id": "probe", "name": "Probe", "version": "1",
        "einstieg": "angebot.dll", "aktivierung": ["*"],
        "beitraege": {"sprachen": [{"id": ")" + sprache + R"(", "name": "P", "endungen": ["p"]}]}})");
        // Built as a Json object rather than pasted together as text, so that the path of the
        // program is escaped whatever folder the tests run in.
        const Json server =
            Json::Objekt{{u"sprache", VonUtf8(sprache)},
                         {u"programm", Pfad::Verbinde(Programmordner(), u"kern/Probesprachserver")}};
        // Despite its ending this file holds JSON: the offer of the extension, here one language
        // server.
        Schreibe(u"erweiterungen/probe/angebot.dll",
                 Json(Json::Objekt{{u"sprachserver", Json::Liste{server}}}).Schreibe());
        // Leaves the working folder open. Tests that need one set Arbeitsordner on the result
        // before they hand it to Zeige.
        return {.Erweiterungsordner = {In(u"erweiterungen")}, .Host = StudioOrdner::Host()};
    }

    // Ctrl+S goes to whatever has the keyboard, the document given is merely watched. It must
    // therefore be in front, or this saves another one and waits in vain. No question may come up
    // on the way either, as nobody answers it here.
    void Speichere(const EditorDokument& dokument) {
        bild->Taste(Key::S, ModifierKeys::Control);
        EXPECT_TRUE(Warte([&] { return !dokument.Geaendert(); }));
    }
    /// Whoever saves the file waits for the end of this, for two seconds at most.
    Deskriptor HalteAuf(std::u16string_view name) const {
        // link fails when the second name exists already. A test that holds up the same file twice
        // has to delete the one ending in .zweiter in between.
        const std::string pfad = Pfad::FuerSystem(In(name));
        EXPECT_EQ(link(pfad.c_str(), (pfad + ".zweiter").c_str()), 0);
        Deskriptor sperre(open(pfad.c_str(), O_RDONLY | O_CLOEXEC));
        // The lock belongs to the open file, so it lasts exactly as long as the descriptor that is
        // returned. Tests let the save go on by assigning an empty Deskriptor to theirs.
        EXPECT_EQ(flock(sperre.Nummer(), LOCK_EX), 0);
        return sperre;
    }
    /// The user comes back from another program.
    void KehreZurueck() {
        // Both messages are needed, in this order: a window that has not lost the keyboard can't
        // get it back, and coming back is what makes it look at its files again.
        bild->Melde(UI::Hosts::FensterAenderungsArt::Deaktiviert);
        bild->Melde(UI::Hosts::FensterAenderungsArt::Aktiviert);
    }

    // Waits until there are exactly two windows, the main one and the dialog, and reads the last.
    // If none comes, the result of the wait is dropped and the text is that of the main window, so
    // a search for the question finds nothing and the test fails there.
    std::string Dialogtext() {
        Warte([&] { return host->Fenster().size() == 2; });
        return host->Fenster().back()->Vorgelesen();
    }
    /// Presses a button of the dialog that is open or comes in a moment, and waits for what follows.
    void Beantworte(std::string_view knopf) {
        // Called for its waiting, the text isn't needed.
        Dialogtext();
        const Ref<UI::Hosts::HeadlessFenster> dialog = host->Fenster().back();
        // ASSERT leaves this method and not the test that called it. Without it the keys below
        // would go to the main window and type into the document.
        ASSERT_TRUE(dialog != bild) << "no dialog";
        // The window reads out the element with the focus as its text in quotes followed by this
        // word, which is how the loop below knows that Tab has arrived.
        const std::string gesucht = "\"" + std::string(knopf) + "\" Fokussiert";
        // Order matters: first the time has to pass, then the click tells the dialog that it is
        // meant. A click at once or keys without a click go nowhere, as
        // FragenVonSelbstNehmenWederTastenNochKlicks shows.
        dialog->Bild(dialog->Zeit() + 1'000); // to read the question
        dialog->Klicke({1, 1});               // what has opened by itself takes no keys before
        // Looks before each Tab, so a button that has the focus from the start is pressed without
        // moving. The limit of ten ends the walk when no button has that name.
        for (int i = 0; i < 10 && dialog->Vorgelesen().find(gesucht) == std::string::npos; i++)
            dialog->Taste(Key::Tab);
        dialog->Taste(Key::Space);
        // Closing alone isn't enough: what the answer sets off, such as a save, is still in the
        // queue then. Tests look at the result right after this call.
        EXPECT_TRUE(Warte([&] { return dialog->IstGeschlossen() && dispatcher->Anzahl() == 0; })) << knopf;
    }

    /// The button, or another kind of element, with that text.
    template <typename T = UI::Controls::Button>
    static const UI::UIElement* Knopf(std::u16string_view text, const UI::Visual& unter) {
        // Goes through the tree in depth, testing a child before what lies below it, so the first
        // match in the order of the tree wins. The element given as root is not compared itself.
        // The result is a plain pointer into the tree and good as long as the element stays there.
        for (auto& kind : unter.Kinder<UI::Visual>()) {
            const auto* knopf = Als<T>(&kind);
            if (knopf && knopf->Content() && knopf->Content()->ToString() == text)
                return knopf;
            if (const auto* gefundener = Knopf<T>(text, kind))
                return gefundener;
        }
        return nullptr;
    }

    // The same walk as in Knopf, but by type alone. Where several elements of the type exist, the
    // first one in the order of the tree comes back, and null where there is none.
    template <typename T>
    static T* Finde(const UI::Visual& unter) {
        for (auto& kind : unter.Kinder<UI::Visual>())
            if (T* gefunden = Als<T>(&kind) ? Als<T>(&kind) : Finde<T>(kind))
                return gefunden;
        return nullptr;
    }
};

/// What isn't typed stays as it is: mark, line ends, the missing one at the end, rights, links.
TEST_F(HauptfensterTest, GeschriebenWirdNurWasGetipptIst) {
    // Has all that an editor likes to lose: a byte order mark, a line end of CR and LF, and a last
    // line without one. The literal is in two pieces because the c of class is a hexadecimal digit
    // and would otherwise become part of the escape before it.
    Schreibe(u"a.cs", "\xEF\xBB\xBF"
                      "class A {}\r\n// ende");
    const std::string pfad = Pfad::FuerSystem(In(u"a.cs"));
    // Rights that no new file gets by itself, so a save that makes the file anew and forgets them
    // is noticed.
    ASSERT_EQ(chmod(pfad.c_str(), 0751), 0);
    ASSERT_EQ(symlink("a.cs", Pfad::FuerSystem(In(u"verweis.cs")).c_str()), 0);
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"verweis.cs");
    // Lands behind the byte order mark: the caret stands at the start of the text, and the mark
    // isn't part of that.
    bild->Tippe(u"ä");
    EXPECT_EQ(dokument->Title(), u"verweis.cs *");
    Speichere(*dokument);
    EXPECT_EQ(dokument->Title(), u"verweis.cs");
    EXPECT_EQ(Lies(u"a.cs"), "\xEF\xBB\xBF"
                             "äclass A {}\r\n// ende");
    // lstat doesn't follow links, and st_mode holds the kind of file next to the rights. One
    // comparison therefore proves that a.cs is still a regular file and still has 0751.
    struct stat stand;
    ASSERT_EQ(lstat(pfad.c_str(), &stand), 0);
    EXPECT_EQ(stand.st_mode, S_IFREG | 0751);
    // A second way to the same file has to lead to the document that is open, or two editors would
    // overwrite each other's text.
    ASSERT_EQ(symlink("a.cs", Pfad::FuerSystem(In(u"zweiter.cs")).c_str()), 0);
    EXPECT_EQ(Oeffne(*fenster, u"zweiter.cs"), dokument) << "two texts of one file";
}

TEST_F(HauptfensterTest, TabTutWasDerTextZeigtOderDerBenutzerWill) {
    // Written before the window exists, so that it starts with these values.
    Schreibe(u"einstellungen/einstellungen.json", R"({"editor.tabweite":3,"editor.leerzeichen":true})");
    Schreibe(u"leer.txt", "");
    Schreibe(u"tabs.c", "{\n\ta;\n}\n");
    auto fenster = Zeige();
    // The order of the two matters: tabs.c is opened last and has the keyboard for the first Tab.
    const auto leer = Oeffne(*fenster, u"leer.txt"), tabs = Oeffne(*fenster, u"tabs.c");
    bild->Taste(Key::Tab);
    // The file is indented with tabs already, and that counts more than the setting that asks for
    // spaces.
    EXPECT_EQ(tabs->Text(), u"\t{\n\ta;\n}\n");
    Oeffne(*fenster, u"leer.txt");
    bild->Taste(Key::Tab);
    // An empty file shows no habit, so the settings decide: spaces, three of them.
    EXPECT_EQ(leer->Text(), u"   ");
    fenster->Einstellung().Setze(u"editor.tabweite", 5.0);
    // Tab goes to the next stop and doesn't add a fixed number. From column 3 with a width of 5
    // the stop is column 5, so two spaces are added and the line has five, not eight.
    bild->Taste(Key::Tab);
    EXPECT_EQ(leer->Text(), u"     ");
}

TEST_F(HauptfensterTest, SchreibgeschuetztesNurAufWunsch) {
    Schreibe(u"fest.txt", "alt");
    const std::string pfad = Pfad::FuerSystem(In(u"fest.txt"));
    ASSERT_EQ(chmod(pfad.c_str(), 0444), 0);
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"fest.txt");
    bild->Tippe(u"neu, nicht ");
    // Two rounds on the same unsaved text. Abbrechen leaves the file at its old content and the
    // document changed, so the next Ctrl+S asks again, and Überschreiben then writes what was
    // typed in front of it.
    for (const auto& [antwort, inhalt] :
         {std::pair("Abbrechen", "alt"), {"Überschreiben", "neu, nicht alt"}}) {
        bild->Taste(Key::S, ModifierKeys::Control);
        EXPECT_NE(Dialogtext().find("fest.txt ist schreibgeschützt."), std::string::npos);
        Beantworte(antwort);
        EXPECT_TRUE(Warte([&] { return Lies(u"fest.txt") == inhalt; }));
    }
    EXPECT_TRUE(Warte([&] { return !dokument->Geaendert(); }));
    struct stat stand;
    // Agreeing to overwrite was meant for the content. The file must be as read-only afterwards as
    // it was before.
    ASSERT_EQ(stat(pfad.c_str(), &stand), 0);
    EXPECT_EQ(stand.st_mode, S_IFREG | 0444);
}

TEST_F(HauptfensterTest, WasKeinTextIstWirdNurGezeigt) {
    // The bytes FC and DF stand for ü and ß in Latin-1 but form no valid UTF-8, so the file can't
    // be turned into text and back without loss. The literal is split because the e after DF would
    // be read as one more hexadecimal digit.
    const std::string latin1 = "Gr\xFC\xDF"
                               "e\n";
    Schreibe(u"alt.txt", latin1);
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"alt.txt");
    // Neither the key nor Ctrl+S may have an effect, which the unchanged bytes below prove.
    bild->Tippe(u"x");
    bild->Taste(Key::S, ModifierKeys::Control);
    EXPECT_TRUE(dokument->NurLesend());
    EXPECT_EQ(dokument->Title(), u"alt.txt [schreibgeschützt]");
    EXPECT_NE(bild->Vorgelesen().find("nicht in UTF-8 geschrieben"), std::string::npos);
    EXPECT_EQ(Lies(u"alt.txt"), latin1);

    // With the file gone, the document is all that is left of it, so closing asks even though
    // nothing could be typed.
    Loesche(In(u"alt.txt"));
    KehreZurueck();
    EXPECT_TRUE(Warte([&] { return dokument->Fehlt(); }));
    dokument->Close();
    // The question must not promise to create the file again, since choosing Speichern ends in the
    // refusal that is checked next.
    EXPECT_EQ(Dialogtext().find("legt wieder an"), std::string::npos);
    Beantworte("Speichern");
    EXPECT_NE(Dialogtext().find("nicht in UTF-8 geschrieben"), std::string::npos);
    Beantworte("OK");

    // The same name, now in UTF-8. Coming back to the window loads it, and the document takes keys
    // again.
    Schreibe(u"alt.txt", "Grüsse\n");
    KehreZurueck();
    EXPECT_TRUE(Warte([&] { return dokument->Title() == u"alt.txt"; }));
    EXPECT_FALSE(dokument->NurLesend());
}

TEST_F(HauptfensterTest, WasAndereSchreibenGehtNichtVerloren) {
    Schreibe(u"a.txt", "eins\nzwei\n");
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"a.txt");
    // Index 6 lies behind the z of zwei, since eins and its line end take 0 to 4. The five
    // characters that come in above, null and a line end, must move the caret along to 11, so that
    // it stays at the same letter.
    dokument->Editor().SetCaretIndex(6);
    Schreibe(u"a.txt", "null\neins\nzwei\n");
    EXPECT_TRUE(Warte([&] { return dokument->Editor().Text() == u"null\neins\nzwei\n"; }));
    EXPECT_EQ(dokument->Editor().CaretIndex(), 11);
    EXPECT_FALSE(dokument->Geaendert());

    // Makes a conflict each time it is called: one more x at the caret, then other content on
    // disk, then a save. The x is added to what earlier calls have left, and the expectations
    // below count on that.
    auto speichere = [&](std::string_view antwort) {
        dokument->Editor().ReplaceSelection(u"x");
        Schreibe(u"a.txt", "fremd");
        bild->Taste(Key::S, ModifierKeys::Control);
        Beantworte(antwort);
    };
    speichere("Abbrechen");
    EXPECT_EQ(Lies(u"a.txt"), "fremd");
    EXPECT_TRUE(dokument->Geaendert());
    bild->Taste(Key::S, ModifierKeys::Control);
    Dialogtext();
    const Ref<UI::Hosts::HeadlessFenster> frage = host->Fenster().back();
    // Comes right after the question has opened, while the user may still be writing in the text.
    // It must not choose anything.
    frage->Taste(Key::Enter); // typed on
    EXPECT_FALSE(frage->IstGeschlossen());
    frage->Bild(frage->Zeit() + 1'000);
    // Now the time to read has passed and Enter takes the proposal. That mustn't be the answer
    // that destroys something, so the other program's text is still there afterwards.
    frage->Taste(Key::Enter);
    EXPECT_TRUE(Warte([&] { return frage->IstGeschlossen() && dispatcher->Anzahl() == 0; }));
    EXPECT_EQ(Lies(u"a.txt"), "fremd");
    speichere("Überschreiben");
    EXPECT_TRUE(Warte([&] { return !dokument->Geaendert(); }));
    // Two x behind the z: one from the call that was cancelled, one from this one.
    EXPECT_EQ(Lies(u"a.txt"), "null\neins\nzxxwei\n");
    speichere("Neu laden");
    EXPECT_TRUE(Warte([&] { return !dokument->Geaendert(); }));
    // The third x is given up together with the rest of the user's text, as the answer says.
    EXPECT_EQ(dokument->Editor().Text(), u"fremd");
}

/// Another branch may have a link in the place of a file: what the user writes isn't meant for wherever that
/// leads.
TEST_F(HauptfensterTest, SpeichernFragtWoEinVerweisHinfuehrt) {
    // The document is opened and changed while a.sh is a plain file. Only then does a link to a
    // file that doesn't exist take its place.
    Schreibe(u"a.sh", "eins");
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"a.sh");
    bild->Tippe(u"x");
    Loesche(In(u"a.sh"));
    ASSERT_EQ(symlink("anderswo", Pfad::FuerSystem(In(u"a.sh")).c_str()), 0);
    bild->Taste(Key::S, ModifierKeys::Control);
    EXPECT_NE(Dialogtext().find("/anderswo"), std::string::npos);
    Beantworte("Abbrechen");
    // Cancelling must not have created the target of the link.
    EXPECT_EQ(ArtVon(In(u"anderswo")), Dateiart::Fehlt);
    bild->Taste(Key::S, ModifierKeys::Control);
    Beantworte("Überschreiben");
    EXPECT_TRUE(Warte([&] { return !dokument->Geaendert(); }));
    EXPECT_EQ(Lies(u"anderswo"), "xeins");
    // The second save goes through the same link. Speichere answers no question, so it succeeds
    // only if the consent given before still holds.
    bild->Tippe(u"y");
    Speichere(*dokument);
    EXPECT_EQ(Lies(u"anderswo"), "xyeins");
}

/// The editor has the last copy.
TEST_F(HauptfensterTest, EineGeloeschteDateiIstNichtGespeichert) {
    Schreibe(u"p/a.txt", "nur hier");
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"p/a.txt");
    // Deletes the whole folder and waits for the star in the title: the text counts as unsaved
    // though nobody has typed anything.
    const auto loesche = [&] {
        Loesche(In(u"p"));
        EXPECT_TRUE(Warte([&] { return dokument->Title() == u"a.txt *"; }));
    };
    loesche();
    // What comes back may differ from what was deleted. As the user has typed nothing, the
    // document follows the file, first to this text and then to the next one.
    Schreibe(u"p/a.txt", "wieder da");
    EXPECT_TRUE(Warte([&] { return dokument->Text() == u"wieder da"; }));
    Schreibe(u"p/a.txt", "nur hier");
    EXPECT_TRUE(Warte([&] { return dokument->Text() == u"nur hier"; }));
    loesche();
    // Closing has to ask now, and Speichern has to create the folder along with the file. A
    // document without a group is one that has been closed.
    bild->Taste(Key::F4, ModifierKeys::Control);
    Beantworte("Speichern");
    EXPECT_TRUE(Warte([&] { return !dokument->Gruppe(); }));
    EXPECT_EQ(Lies(u"p/a.txt"), "nur hier");
}

/// The watcher tells nothing of it.
TEST_F(HauptfensterTest, WasEbenNochDaWarFehlt) {
    Schreibe(u"a.txt", "");
    auto fenster = Zeige();
    Oeffne(*fenster, u"a.txt");
    // Created, opened and deleted in a row while the window already shows another file of the same
    // folder. The document has to notice the loss all the same.
    Schreibe(u"kurz.txt", "nur hier");
    const auto dokument = Oeffne(*fenster, u"kurz.txt");
    Loesche(In(u"kurz.txt"));
    EXPECT_TRUE(Warte([&] { return dokument->Fehlt(); }));
}

/// Such as those that another branch doesn't have.
TEST_F(HauptfensterTest, GeloeschtesKommtNurAufWunschWieder) {
    // One file for each case: gelesen.txt is opened and deleted, getippt.txt is changed and
    // deleted, da.txt is changed and stays.
    for (const char16_t* name : {u"gelesen.txt", u"getippt.txt", u"da.txt"})
        Schreibe(name, "alt");
    auto fenster = Zeige();
    for (const char16_t* name : {u"gelesen.txt", u"getippt.txt", u"da.txt"}) {
        Oeffne(*fenster, name);
        // Compares the characters. Two pointers to equal literals need not be equal.
        if (name != std::u16string_view(u"gelesen.txt"))
            bild->Tippe(u"neu, nicht ");
    }
    Loesche(In(u"gelesen.txt"));
    Loesche(In(u"getippt.txt"));
    // Saving in the background reports success although getippt.txt is not written: a missing file
    // doesn't count as a failure, but it isn't created again either. The command to save all,
    // which follows, keeps to the same rule.
    const auto gespeichert = fenster->SpeichereBearbeiteteAsync(); // before anybody has seen it
    EXPECT_TRUE(Warte([&] { return gespeichert.IstFertig(); }) && gespeichert.Ergebnis());
    fenster->FuehreAus(u"studio.alleSpeichern");
    const auto getippt = fenster->OffenesDokument(In(u"getippt.txt"));
    EXPECT_TRUE(Warte([&] { return getippt->Fehlt() && dispatcher->Anzahl() == 0; }));
    EXPECT_EQ(Lies(u"da.txt"), "neu, nicht alt");
    EXPECT_EQ(ArtVon(In(u"gelesen.txt")), Dateiart::Fehlt);
    EXPECT_EQ(ArtVon(In(u"getippt.txt")), Dateiart::Fehlt);
    // The colon right before the name and the quote right after it show that the notice names
    // getippt.txt alone. The loss of gelesen.txt costs the user nothing he has typed.
    EXPECT_NE(bild->Vorgelesen().find("gelöscht oder verschoben: getippt.txt\""), std::string::npos);

    getippt->Close();
    EXPECT_NE(Dialogtext().find("wieder an: getippt.txt"), std::string::npos);
    const Ref<UI::Hosts::HeadlessFenster> frage = host->Fenster().back();
    frage->Bild(frage->Zeit() + 1'000); // to read the question
    // The proposal under Enter must not bring the file back.
    frage->Taste(Key::Enter);
    EXPECT_TRUE(Warte([&] { return frage->IstGeschlossen() && dispatcher->Anzahl() == 0; }));
    EXPECT_EQ(ArtVon(In(u"getippt.txt")), Dateiart::Fehlt);
    // Ctrl+S goes to the document in front, so it has to be brought there first. This explicit
    // save is the wish that the name of the test speaks of, and it creates the file without a
    // further question.
    fenster->Zeige(getippt);
    Speichere(*getippt);
    EXPECT_EQ(Lies(u"getippt.txt"), "neu, nicht alt");
    EXPECT_TRUE(Warte([&] { return bild->Vorgelesen().find("verschoben") == std::string::npos; }));
}

TEST_F(HauptfensterTest, EinSitzungsendeKostetKeinenText) {
    Schreibe(u"a.txt", "alt");
    auto fenster = Zeige();
    Oeffne(*fenster, u"a.txt");
    bild->Tippe(u"neu, nicht ");
    fenster->BeendeSofort();
    // Typed after the end has begun. The text that is restored below has no x in it, so this key
    // must have no effect.
    bild->Tippe(u"x");
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    EXPECT_EQ(Lies(u"a.txt"), "alt");
    // As long as the window lives, its copy belongs to a running studio and isn't offered to
    // another. The queue has to be worked off while waiting, as the rest of the window's work is
    // in there.
    fenster = nullptr;
    const auto istVerwaist = [] {
        return !Notablage::Verwaiste().empty();
    }; // its studio has let go of the copy
    EXPECT_TRUE(WarteBis(istVerwaist, [&] { dispatcher->Abarbeiten(); }));

    // A copy for a file that isn't valid UTF-8. Such a file can't be edited, so the rescued text
    // must not replace what the file shows.
    Schreibe(u"fest.txt", "nicht in \xFCTF-8");
    Notablage::Lege(In(u"fest.txt"), AlsBytes(std::string_view("gerettet")));
    fenster = Zeige();
    // The question about rescued copies comes after this call and not with the window itself.
    const auto start = fenster->StarteErweiterungenAsync();
    EXPECT_NE(Dialogtext().find("a.txt"), std::string::npos);
    Beantworte("Wiederherstellen");
    EXPECT_TRUE(Warte([&] { return fenster->Editoren().size() == 2 && dispatcher->Anzahl() == 0; }));
    const auto dokument = fenster->OffenesDokument(In(u"a.txt")),
               fest = fenster->OffenesDokument(In(u"fest.txt"));
    EXPECT_TRUE(Warte([&] { return dokument->Editor().Text() == u"neu, nicht alt"; }));
    EXPECT_TRUE(dokument->Geaendert());
    EXPECT_NE(fest->Text(), u"gerettet") << "which could never be saved";
    fenster->Zeige(dokument);
    Speichere(*dokument);
    // Two copies were there. Saving a.txt removes its own, while that of fest.txt remains because
    // its text has not reached any file.
    const auto ablage = [&] { return LiesOrdner(In(u"zustand/Tervan/Notablage")).size(); };
    EXPECT_TRUE(Warte([&] { return ablage() == 1; })) << "that of the other one stays";
}

TEST_F(HauptfensterTest, NeueresGehtGerettetemVor) {
    Schreibe(u"a.txt", "ein Tag Arbeit");
    Schreibe(u"b.txt", "doch gespeichert");
    // Gives each copy the mark of a file whose content was alt. Both files hold something else by
    // now, so they have been written since the copy was made.
    const auto lege = [&](const char16_t* name, std::string_view text) {
        Notablage::Lege(In(name), AlsBytes(text), Dateistand::Mit("alt").Kennung());
    };
    lege(u"a.txt", "halber Satz");
    // This copy is equal to its file, so there is nothing to rescue and no reason to mention it.
    lege(u"b.txt", "doch gespeichert");
    auto fenster = Zeige();
    auto start = fenster->StarteErweiterungenAsync();
    const std::string frage = Dialogtext();
    EXPECT_NE(frage.find("inzwischen eine andere"), std::string::npos);
    EXPECT_EQ(frage.find("b.txt"), std::string::npos) << "which is safe";
    const Ref<UI::Hosts::HeadlessFenster> dialog = host->Fenster().back();
    // The dialog has come by itself, so it gets the keyboard only after a while. Enter has to wait
    // for that and for the time to read.
    EXPECT_TRUE(Warte([&] { return dialog->IstAktiv(); }));
    dialog->Bild(dialog->Zeit() + 1'000); // to read the question
    dialog->Taste(Key::Enter);
    EXPECT_TRUE(Warte([&] { return dialog->IstGeschlossen() && dispatcher->Anzahl() == 0; }));
    // The proposal restores nothing, because the file may hold the better text.
    EXPECT_TRUE(fenster->Editoren().empty());
    fenster->BeendeSofort();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));

    // Declining by Enter must not have thrown the copy away: the next start asks again.
    fenster = Zeige();
    start = fenster->StarteErweiterungenAsync();
    Beantworte("Wiederherstellen");
    EXPECT_TRUE(Warte([&] { return !fenster->Editoren().empty() && fenster->Editoren()[0]->Geaendert(); }));
    // The restored text is based on an older state of the file, so the save runs into the same
    // question as any other conflict, and a.txt keeps its content until that is answered.
    bild->Taste(Key::S, ModifierKeys::Control);
    EXPECT_NE(Dialogtext().find("von einem anderen Programm"), std::string::npos);
    EXPECT_EQ(Lies(u"a.txt"), "ein Tag Arbeit");
}

/// Also where it led through a link before: who has always had that isn't asked.
TEST_F(HauptfensterTest, GerettetesFolgtKeinemNeuenVerweis) {
    const auto verweise = [&](std::u16string_view name, const char* ziel) {
        ASSERT_EQ(symlink(ziel, Pfad::FuerSystem(In(name)).c_str()), 0);
    };
    // Two cases side by side: b.sh is a link from the start, while p/a.sh is reached through a
    // real folder for now.
    Schreibe(u"eigen.sh", "eins");
    verweise(u"b.sh", "eigen.sh");
    Schreibe(u"p/a.sh", "eins");
    auto fenster = Zeige();
    for (const char16_t* name : {u"b.sh", u"p/a.sh"}) {
        Oeffne(*fenster, name);
        bild->Tippe(u"x");
    }
    fenster->BeendeSofort();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    fenster = nullptr;
    EXPECT_TRUE(
        WarteBis([] { return Notablage::Verwaiste().size() == 2; }, [&] { dispatcher->Abarbeiten(); }));
    // The path p/a.sh still leads to a file with the same content, but by way of a link that
    // wasn't there when the copy was made.
    Verschiebe(In(u"p"), In(u"anderswo"));
    verweise(u"p", "anderswo");

    fenster = Zeige();
    const auto start = fenster->StarteErweiterungenAsync();
    Beantworte("Wiederherstellen");
    const auto geaendert = [&](std::u16string_view name) {
        const auto dokument = fenster->OffenesDokument(In(name));
        return dokument && dokument->Geaendert();
    };
    EXPECT_TRUE(
        Warte([&] { return geaendert(u"b.sh") && geaendert(u"p/a.sh") && dispatcher->Anzahl() == 0; }));
    // Speichere would hang at a question, so this proves that none comes, and the text goes
    // through the old link into eigen.sh.
    fenster->Zeige(fenster->OffenesDokument(In(u"b.sh")));
    Speichere(*fenster->OffenesDokument(In(u"b.sh")));
    EXPECT_EQ(Lies(u"eigen.sh"), "xeins");
    fenster->Zeige(fenster->OffenesDokument(In(u"p/a.sh")));
    // Here the save has to stop and say where it would lead. The file behind the new link is
    // untouched as long as nobody has agreed.
    bild->Taste(Key::S, ModifierKeys::Control);
    EXPECT_NE(Dialogtext().find("/anderswo"), std::string::npos);
    EXPECT_EQ(Lies(u"anderswo/a.sh"), "eins");
}

TEST_F(HauptfensterTest, GerettetesKenntSeinenOrdnerNichtMehr) {
    // Neither the folder nor the file exists, there is just a copy that names them.
    Notablage::Lege(In(u"fort/a.txt"), AlsBytes(std::string_view("gerettet")));
    auto fenster = Zeige();
    const auto start = fenster->StarteErweiterungenAsync();
    EXPECT_NE(Dialogtext().find("Diesen Ordner gibt es nicht mehr"), std::string::npos);
    Beantworte("Wiederherstellen");
    EXPECT_TRUE(
        Warte([&] { return fenster->Editoren().size() == 1 && fenster->Editoren()[0]->Bearbeitet(); }));
    // Saving in the background must not bring the folder back to life, while Ctrl+S further down
    // does so because the user has asked for it.
    const auto gespeichert = fenster->SpeichereBearbeiteteAsync();
    EXPECT_TRUE(Warte([&] { return gespeichert.IstFertig(); }));
    EXPECT_EQ(ArtVon(In(u"fort")), Dateiart::Fehlt) << "somebody has given it another name";
    Speichere(*fenster->Editoren()[0]);
    EXPECT_EQ(Lies(u"fort/a.txt"), "gerettet");
}

/// What an end in a hurry brings back lies ready before it, too: a crash leaves no time.
TEST_F(HauptfensterTest, EinAbsturzKostetNurSekunden) {
    Schreibe(u"a.txt", "alt");
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"a.txt");
    const auto bereit = [&] { return dokument->IstGerettet(); };
    bild->Tippe(u"neu, nicht ");
    // Right after the key the copy is not there yet. It is made a little later, not with each
    // character.
    EXPECT_FALSE(bereit());
    // The second wait doubles the patience, as the copy takes its time on purpose and may come
    // after the first wait has given up.
    EXPECT_TRUE(Warte(bereit) || Warte(bereit));
    // The list of open files must be on disk while the window still runs, or a crash would lose it
    // along with the window.
    const std::u16string sitzungen = In(u"einstellungen/sitzungen.json");
    EXPECT_TRUE(Warte([&] { return ArtVon(sitzungen) == Dateiart::Datei; }));
    EXPECT_NE(Lies(u"einstellungen/sitzungen.json").find("a.txt"), std::string::npos) << "it was open";
    const auto kopien = LiesOrdner(In(u"zustand/Tervan/Notablage"));
    ASSERT_EQ(kopien.size(), 1u);
    const Bytes kopie = LiesDatei(kopien[0].pfad, 1'000);
    // In the copy the text comes last, behind a zero byte. The length of 15 is that byte and the
    // 14 characters of the text. It has to be given, since a string_view made from the pointer
    // alone would end at the zero byte and be empty, and every content ends with nothing.
    EXPECT_TRUE(AlsZeichen(kopie).ends_with(std::string_view("\0neu, nicht alt", 15)));
    Speichere(*dokument);
    EXPECT_TRUE(Warte([&] { return LiesOrdner(In(u"zustand/Tervan/Notablage")).empty(); }));

    // What is typed while a slow disk saves is only in the copy.
    Deskriptor sperre = HalteAuf(u"a.txt");
    // The x is on its way to the disk and held up by the lock, the y comes on top of it and
    // belongs to no save.
    bild->Tippe(u"x");
    bild->Taste(Key::S, ModifierKeys::Control);
    EXPECT_TRUE(Warte([&] { return dokument->Speichert(); }));
    bild->Tippe(u"y");
    // Rettung gives back something to call, and calling it makes the copy now instead of later, in
    // the middle of the save.
    dokument->Rettung()();
    sperre = Deskriptor();
    EXPECT_TRUE(Warte([&] { return !dokument->Speichert() && dispatcher->Anzahl() == 0; }));
    EXPECT_TRUE(dokument->Geaendert());
    // The end of the save must not clear away this copy as it does after an undisturbed one,
    // because the y is in no other place on disk.
    EXPECT_TRUE(bereit());
}

TEST_F(HauptfensterTest, OffeneDateienKommenWieder) {
    // Each file contains its own path, which is long enough for the caret position 3 that is set
    // below.
    for (const char16_t* name : {u"p/a.txt", u"p/b.txt", u"p/fort.txt", u"q/c.txt"})
        Schreibe(name, NachUtf8(name));
    auto fenster = Zeige({.Arbeitsordner = In(u"p")});
    // Ends the window properly and lets go of it, so that the next one finds what this one has
    // written down.
    const auto beende = [&] {
        fenster->Close();
        EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
        fenster = nullptr;
    };
    // Starts with a folder and expects exactly two documents, with the given one in front. The
    // first wait may fail without a word, since the check behind it then fails and shows what the
    // window says.
    const auto beginne = [&](std::u16string_view ordner, std::u16string_view vorn) {
        fenster = Zeige({.Arbeitsordner = In(ordner)});
        const auto start = fenster->StarteErweiterungenAsync();
        Warte([&] { return start.IstFertig() && dispatcher->Anzahl() == 0; });
        EXPECT_TRUE(Warte([&] {
            return fenster->Editoren().size() == 2 && fenster->AktiverEditor() &&
                   fenster->AktiverEditor()->Pfad() == In(vorn);
        })) << bild->Vorgelesen();
    };
    // Opened in the order b, fort, a. Then b moves into a group of its own on the right, so the
    // layout has two groups that must come back as such.
    const auto b = Oeffne(*fenster, u"p/b.txt"), fort = Oeffne(*fenster, u"p/fort.txt"),
               a = Oeffne(*fenster, u"p/a.txt");
    fenster->Andockung().MoveTo(b, b->Gruppe(), UI::Layout::Dock::Right);
    fenster->Zeige(a);
    // Start and end are the same, so this selects nothing and puts the caret at 3.
    a->Editor().Waehle(3, 3, false);
    beende();
    Loesche(In(u"p/fort.txt"));

    beginne(u"p", u"p/a.txt");
    ASSERT_EQ(fenster->Editoren().size(), 2u) << "what is gone stays away";
    EXPECT_NE(fenster->Editoren()[0]->Gruppe(), fenster->Editoren()[1]->Gruppe());
    EXPECT_TRUE(fenster->AktiverEditor()->Editor().IsFocused());
    EXPECT_EQ(fenster->AktiverEditor()->Editor().CaretIndex(), 3);
    EXPECT_EQ(host->Fenster().size(), 1u) << "nobody is told";
    beende();

    // Goes to p and leaves it at once, before its list has been read. The call of beginne further
    // down shows that this hasn't replaced the list of p with an empty one.
    fenster = Zeige({.Arbeitsordner = In(u"q")});
    OeffneOrdner(*fenster, u"p");
    OeffneOrdner(*fenster, u"q"); // before anybody knows what was open there
    beende();
    fenster = Zeige({.Arbeitsordner = In(u"q")});
    Oeffne(*fenster, u"q/c.txt");
    EXPECT_EQ(fenster->Editoren().size(), 1u) << "each folder has its own";
    OeffneOrdner(*fenster, u"p");
    // The two documents of p join the one that is open from q, which makes three.
    EXPECT_TRUE(Warte([&] { return fenster->Editoren().size() == 3; })) << "what is open stays open";
    beende();
    // The file from q was open when the window closed with folder p, and still p comes back with
    // its own two alone.
    beginne(u"p", u"p/a.txt");
    EXPECT_EQ(fenster->Editoren().size(), 2u);
    beende();

    fenster = Zeige({.Arbeitsordner = In(u"p")});
    const auto start = fenster->StarteErweiterungenAsync();
    // Opened while the start is still running, so the restored documents arrive around it. They
    // may join it but not take its place in front.
    const auto c = Oeffne(*fenster, u"q/c.txt");
    EXPECT_TRUE(Warte([&] { return start.IstFertig() && fenster->Editoren().size() == 3; }));
    EXPECT_EQ(fenster->AktiverEditor(), c) << "what the user has named is in front";
}

TEST_F(HauptfensterTest, DerOrdnerbaumBleibtZu) {
    LegeOrdnerAn(In(u"p"));
    LegeOrdnerAn(In(u"q"));
    {
        // Closing the tree while no folder is open must not be remembered. The first round of the
        // loop relies on that when it expects the tree to be there.
        auto fenster = Zeige(); // without a folder, it only takes room
        fenster->Andockung().Find(u"studio.ordner")->Close();
        fenster->Close();
        EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    }
    // Round one finds the tree and closes it. Round two starts with the same folder, finds it
    // closed still, and opens another folder, which brings it back.
    for (const bool wieder : {false, true}) {
        auto fenster = Zeige({.Arbeitsordner = In(u"p")});
        auto* baum = fenster->Andockung().Find(u"studio.ordner");
        EXPECT_EQ(baum == nullptr, wieder);
        if (baum)
            baum->Close();
        else
            OeffneOrdner(*fenster, u"q");
        EXPECT_EQ(fenster->Andockung().Find(u"studio.ordner") != nullptr, wieder) << "who opens one sees it";
        fenster->Close();
        EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    }
}

TEST_F(HauptfensterTest, GleicheNamenUnterscheidenSich) {
    for (const char16_t* name : {u"p/a/main.c", u"p/b/main.c", u"p/b/neben.c"})
        Schreibe(name, "");
    auto fenster = Zeige();
    const auto a = Oeffne(*fenster, u"p/a/main.c"), b = Oeffne(*fenster, u"p/b/main.c"),
               c = Oeffne(*fenster, u"p/b/neben.c");
    // The folder is added just to names that occur twice, neben.c stays as it is. Once b is
    // closed, the name of the other main.c is unique again and loses the addition.
    EXPECT_EQ(a->Title() + u", " + b->Title() + u", " + c->Title(), u"main.c – a, main.c – b, neben.c");
    b->Close();
    EXPECT_EQ(a->Title(), u"main.c");
}

TEST_F(HauptfensterTest, VorDemEndeWirdGefragt) {
    Schreibe(u"a.txt", "a");
    Schreibe(u"b.txt", "b");
    auto fenster = Zeige();
    Oeffne(*fenster, u"a.txt")->Editor().ReplaceSelection(u"1");
    Oeffne(*fenster, u"b.txt");
    bild->Tippe(u"2");
    // One question for the whole window, naming both changed documents, rather than one for each.
    fenster->Close();
    EXPECT_NE(Dialogtext().find("Änderungen speichern an: a.txt, b.txt?"), std::string::npos);
    Beantworte("Abbrechen");
    EXPECT_FALSE(bild->IstGeschlossen());

    bild->Taste(Key::F4, ModifierKeys::Control); // b alone
    Beantworte("Nicht speichern");
    fenster->Close();
    Beantworte("Speichern");
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    // a.txt was saved as 1a, while b.txt kept its b because its change was thrown away before.
    EXPECT_EQ(Lies(u"a.txt") + Lies(u"b.txt"), "1ab");
}

/// Until it takes no more keys.
TEST_F(HauptfensterTest, GefragtWirdBisZuletzt) {
    // Each round types at a later moment of the closing. The condition in Warte counts its own
    // calls: with schritte at 2 it sees 0, 1 and 2 and lets the test go on at the third look,
    // unless the window has closed before.
    for (int schritte = 0; schritte < 4; schritte++) {
        Schreibe(u"a.txt", "alt");
        auto fenster = Zeige();
        const auto dokument = Oeffne(*fenster, u"a.txt");
        fenster->Close();
        int schritt = 0;
        Warte([&] { return schritt++ == schritte || bild->IstGeschlossen(); });
        if (!bild->IstGeschlossen())
            bild->Tippe(u"x");
        // Two ends are right. Either the window closes and hasn't taken the key, or it has taken
        // it and asks. Closing with the x in the text and no question would be a loss.
        Warte([&] { return bild->IstGeschlossen() || host->Fenster().size() == 2; });
        if (bild->IstGeschlossen())
            EXPECT_EQ(dokument->Text(), u"alt") << schritte;
        else
            Beantworte("Nicht speichern");
        EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    }
}

TEST_F(HauptfensterTest, WasNichtGespeichertIstBleibtOffen) {
    Schreibe(u"a.txt", "alt");
    auto fenster = Zeige();
    const auto dokument = Oeffne(*fenster, u"a.txt");
    bild->Tippe(u"x");
    // The save that the answer starts waits for this lock, which leaves time to type into a
    // document that is already being saved.
    Deskriptor sperre = HalteAuf(u"a.txt");
    fenster->Close();
    Beantworte("Speichern");
    EXPECT_TRUE(Warte([&] { return dokument->Speichert(); }));
    bild->Tippe(u"y");
    // With the lock gone the save ends, but the y isn't in it. The window must ask once more
    // instead of closing.
    sperre = Deskriptor();
    EXPECT_NE(Dialogtext().find("Änderungen speichern an: a.txt?"), std::string::npos);
    Beantworte("Abbrechen");

    // HalteAuf creates this second name and fails if it is still there from the first time.
    Loesche(In(u"a.txt.zweiter"));
    sperre = HalteAuf(u"a.txt");
    // The same race with the document alone. Here no second question comes, the document simply
    // stays open with its changes.
    dokument->Close();
    Beantworte("Speichern");
    EXPECT_TRUE(Warte([&] { return dokument->Speichert(); }));
    bild->Tippe(u"z");
    sperre = Deskriptor();
    EXPECT_TRUE(Warte([&] { return !dokument->Speichert() && dispatcher->Anzahl() == 0; }));
    EXPECT_TRUE(dokument->Gruppe() && dokument->Geaendert()) << "typed while it was saved";

    // A folder in the place of the file makes each attempt to write fail, whichever way the save
    // is started.
    Loesche(In(u"a.txt"));
    LegeOrdnerAn(In(u"a.txt"));
    // First the document is closed, then the whole window. In both cases a failed save must end
    // the closing, or the text would be gone.
    for (const bool ganz : {false, true}) {
        if (ganz)
            fenster->Close();
        else
            dokument->Close();
        Beantworte("Speichern");
        EXPECT_NE(Dialogtext().find("liess sich nicht speichern"), std::string::npos);
        Beantworte("OK");
        EXPECT_TRUE(dokument->Gruppe() && !bild->IstGeschlossen());
    }
}

/// Such as on a display that has no room for another window.
TEST_F(HauptfensterTest, EineFrageDieScheitertKommtWieder) {
    Schreibe(u"a.txt", "a");
    auto fenster = Zeige();
    Oeffne(*fenster, u"a.txt");
    bild->Tippe(u"x");
    // Without foreign content on disk Ctrl+S would save in silence, and there would be no question
    // that could fail.
    Schreibe(u"a.txt", "fremd");
    int gescheiterte = 0;
    // Gets rid of the new window and throws, so whoever wanted to show the question gets an
    // exception instead of a dialog. It is kept in a variable because the same object is needed
    // again to take it off the event.
    const Rueckruf<UI::Hosts::HeadlessFenster&> scheitere([&](UI::Hosts::HeadlessFenster& neues) {
        neues.Dispose();
        gescheiterte++;
        throw InvalidOperationException(u"Kein Fenster");
    });
    const auto speichere = [&] { bild->Taste(Key::S, ModifierKeys::Control); };
    const auto schliesse = [&] { fenster->Close(); };
    // Both ways of getting a question are tried. After the failure the handler goes and the same
    // action is repeated: if the first attempt had left a mark that a question is open already,
    // the second would bring nothing.
    for (const std::function<void()>& tu : {std::function<void()>(speichere), {schliesse}}) {
        gescheiterte = 0;
        host->FensterErzeugt += scheitere;
        tu();
        EXPECT_TRUE(Warte([&] { return gescheiterte > 0 && dispatcher->Anzahl() == 0; }));
        host->FensterErzeugt -= scheitere;
        tu();
        ASSERT_TRUE(Warte([&] { return host->Fenster().size() == 2; }));
        Beantworte("Abbrechen");
    }
}

TEST_F(HauptfensterTest, AuchLangeMeldungenHabenIhreKnoepfe) {
    auto fenster = Zeige();
    // From one line to far more than fit on a screen. The height must stay under the limit for all
    // three, so long texts can't push the button out of the window.
    for (const int zeilen : {1, 8, 500}) {
        std::u16string text;
        for (int i = 0; i < zeilen; i++)
            text += u"noch eine Zeile\n";
        const auto antwort = Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler, text, {u"Gut"});
        Dialogtext();
        const Ref<UI::Hosts::HeadlessFenster> dialog = host->Fenster().back();
        const auto [breite, hoehe] = dialog->Groesse();
        EXPECT_LT(hoehe, 450);
        dialog->Bild(dialog->Zeit() + 1'000);      // to read it
        // Measured from the lower right corner, as the size of the dialog changes with the text.
        // The click hits the button only if it stays there for each length.
        dialog->Klicke({breite - 60, hoehe - 30}); // right at the bottom
        ASSERT_TRUE(Warte([&] { return antwort.IstFertig(); })) << zeilen;
        EXPECT_EQ(antwort.Ergebnis(), u"Gut");
    }
}

/// What is meant for the text answers no question that has come meanwhile.
TEST_F(HauptfensterTest, FragenVonSelbstNehmenWederTastenNochKlicks) {
    auto fenster = Zeige();
    // There are two ways for such a question to get the user's attention: he clicks on it, or he
    // does nothing for a while and it takes the keyboard itself.
    for (const bool geklickt : {true, false}) {
        const auto antwort =
            Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, u"Sicher?", {u"Nein", u"Ja"});
        Dialogtext();
        const Ref<UI::Hosts::HeadlessFenster> dialog = host->Fenster().back();
        // Nein has the focus at first, Tab leads to Ja and Enter presses it.
        const auto waehleJa = [&] {
            dialog->Taste(Key::Tab);
            dialog->Taste(Key::Enter);
        };
        const auto [breite, hoehe] = dialog->Groesse();
        dialog->Klicke({breite - 60, hoehe - 30}); // on what was there before
        EXPECT_FALSE(dialog->IstGeschlossen());
        dialog->Bild(dialog->Zeit() + 1'000);
        // Even when the time to read is over, the dialog has not taken the keyboard from the main
        // window.
        EXPECT_FALSE(dialog->IstAktiv());
        waehleJa(); // a window manager has given it the keyboard nevertheless
        EXPECT_FALSE(dialog->IstGeschlossen());
        if (geklickt) {
            dialog->Klicke({1, 1});
            waehleJa();
        } else {
            // Once active, the dialog takes Tab but not yet Enter. That is why a single Enter is
            // enough after the pause: the focus already stands on Ja from the keys before.
            EXPECT_TRUE(Warte([&] { return dialog->IstAktiv(); })) << "nobody has typed for a while";
            waehleJa();
            EXPECT_FALSE(dialog->IstGeschlossen()) << "he goes on where he was, and takes a proposal";
            dialog->Bild(dialog->Zeit() + 1'000);
            dialog->Taste(Key::Enter);
        }
        ASSERT_TRUE(Warte([&] { return antwort.IstFertig(); }));
        EXPECT_EQ(antwort.Ergebnis(), u"Ja");
    }
}

TEST_F(HauptfensterTest, FragenVonErweiterungenHabenDieTastatur) {
    auto fenster = Zeige();
    // Goes through the bridge that extensions use. Such a question is active from the start, in
    // contrast to those of the test before.
    const auto antwort =
        fenster->Bruecke()->ZeigeMeldungAsync(MeldungsArt::Warnung, u"Überschreiben?", {u"Ja", u"Nein"});
    Dialogtext();
    EXPECT_TRUE(host->Fenster().back()->IstAktiv());
    Beantworte("Ja");
    EXPECT_EQ(antwort.Ergebnis(), u"Ja");
}

TEST_F(HauptfensterTest, NachDemEndeFragtNiemandMehr) {
    auto fenster = Zeige();
    bild->Dispose();
    // Ergebnis is asked for without any waiting, so the task must be finished when the call
    // returns. With no window left there is nobody who could answer, hence no value instead of a
    // task that stays open.
    EXPECT_EQ(Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, u"Löschen?", {u"Ja"}).Ergebnis(),
              std::nullopt);
    EXPECT_EQ(Dialoge::EingabeAsync(fenster, u"Name?", u"a").Ergebnis(), std::nullopt);
}

/// A language server that talks without end takes neither the memory nor the keyboard.
TEST_F(HauptfensterTest, DerLetzteStandWirdNochGeschrieben) {
    const auto fenster = Zeige();
    // Holds up the writing until all three states have been handed over under the same name. What
    // comes in between may be left out, the last one may not.
    Warteereignis platte(Warteereignis::Bleibend);
    int geschriebener = 0;
    for (const int stand : {1, 2, 3})
        fenster->SchreibeNebenher(u"Probe", [&, stand] { platte.Warte(), geschriebener = stand; });
    platte.Setze();
    // Has to wait until the last state is written. The closures refer to variables of this test,
    // so they must also have run before it ends.
    fenster->SchreibeRest();
    EXPECT_EQ(geschriebener, 3);
}

TEST_F(HauptfensterTest, WerOhneEndeRedetWartetAufDasFenster) {
    constexpr int Viele = 2'000;
    auto fenster = Zeige();
    int gelaufene = 0;
    // The thread gets its own handle of the bridge, not a reference to the local window. It sends
    // 2000 messages for the status and then as many calls.
    const auto flut = StarteFadenAsync("Flut", [&, ui = fenster->Bruecke()] {
        for (int i = 1; i <= Viele; i++)
            ui->SetzeStatus(u"probe", VonUtf8("Stand " + std::to_string(i)));
        for (int i = 0; i < Viele; i++)
            ui->Auf([&](IStudio&) { gelaufene++; });
    });
    // The test stands still in this line and works off nothing, so the flood must be held back:
    // the thread isn't done, and the queue stays short although thousands of entries want to get
    // in.
    EXPECT_FALSE(flut.Warte(50));
    EXPECT_LT(dispatcher->Anzahl(), 200);
    // Held back doesn't mean dropped: each of the calls runs in the end, and the last status is
    // the one that shows.
    EXPECT_TRUE(Warte([&] { return flut.IstFertig() && gelaufene == Viele; }));
    EXPECT_NE(bild->Vorgelesen().find("Stand 2000"), std::string::npos);
}

TEST_F(HauptfensterTest, TastenAusZweiAnschlaegen) {
    Schreibe(u"ordner/a.txt", "a");
    auto fenster = Zeige();
    // The answer for the folder dialog is laid ready, since no real one opens here.
    bild->Ordnerantwort = {Neu<UI::Dienste::Pfadordner>(In(u"ordner"))};
    bild->Taste(Key::K, ModifierKeys::Control);
    EXPECT_NE(bild->Vorgelesen().find("(Strg+K) wurde gedrückt. Warten auf zweite Taste…"),
              std::string::npos);
    bild->Taste(Key::O, ModifierKeys::Control);
    EXPECT_TRUE(Warte([&] { return fenster->Title() == u"ordner – Tervan.Studio"; }));
    EXPECT_TRUE(Warte([&] { return bild->Vorgelesen().find("a.txt") != std::string::npos; }));

    Schreibe(u"a.sql", "eins\n");
    const auto& editor = Oeffne(*fenster, u"a.sql")->Editor();
    bild->Taste(Key::K, ModifierKeys::Control);
    // No command begins with Ctrl+K and goes on with X. The second key is used up all the same and
    // must not appear in the text.
    bild->Taste(Key::X);
    EXPECT_NE(bild->Vorgelesen().find("Die Tastenkombination ist kein Befehl."), std::string::npos);
    EXPECT_EQ(editor.Text(), u"eins\n") << "and types nothing";
    // Pressed without being let go, so the K that follows stands for the same first stroke. It
    // must not count as the second one, or Ctrl+C would find no combination to complete. The
    // result is a comment sign in the manner of SQL, which goes by the ending of the file.
    bild->Druecke(Key::K, ModifierKeys::Control); // held a little longer
    bild->Taste(Key::K, ModifierKeys::Control);
    bild->Taste(Key::C, ModifierKeys::Control);
    EXPECT_EQ(editor.Text(), u"--eins\n") << "the editor's own";
    EXPECT_EQ(bild->Vorgelesen().find("Warten auf zweite Taste"), std::string::npos);
}

/// A build with an error: what the compiler says stands in the list and leads to its place.
TEST_F(HauptfensterTest, ErstelltUndFuehrtZumFehler) {
    Schreibe(u"erweiterungen/probe/erweiterung.json", R"({"id": "probe.eins", "name": "Probe",
        "version": "1.0.0", "einstieg": "angebot.dll", "aktivierung": ["*"]})");
    // Stands in for a compiler: the shell prints a message with file, line and column, creates
    // neu.txt, and ends with false so that the build counts as failed. The backslashes are doubled
    // because the raw string passes them on to JSON, which makes one of two. The start profile
    // applies only where the folder has a Makefile.
    Schreibe(u"erweiterungen/probe/angebot.dll", R"({"aufgaben": [{"aufgabe": {"id": "bau",
        "titel": "Bau", "gruppe": "erstellen", "programm": "sh",
        "argumente": ["-c", "echo 'a.txt:2:5: error: kaputt'; touch neu.txt; false"],
        "fehlermuster": [{"regex":
            "^(?<datei>[^:]+):(?<zeile>\\d+):(?<spalte>\\d+): (?<schwere>error): (?<meldung>.*)$"}]}}],
        "startprofile": [{"wo": {"hat": "Makefile"},
            "profil": {"id": "los", "titel": "Los", "programm": "true"}}]})");
    Schreibe(u"ordner/a.txt", "int a;\nint b;\n");
    auto fenster = Zeige({.Erweiterungsordner = {In(u"erweiterungen")},
                          .Host = StudioOrdner::Host(),
                          .Arbeitsordner = In(u"ordner")});
    const auto start = fenster->StarteErweiterungenAsync();
    // Waits for a text in what the window reads out and tells whether it came.
    auto zeigt = [&](std::string_view text) {
        return Warte([&] { return bild->Vorgelesen().find(text) != std::string::npos; });
    };
    EXPECT_TRUE(Warte([&] { return start.IstFertig() && dispatcher->Anzahl() == 0; }));
    EXPECT_TRUE(zeigt("\"a.txt\""));
    // The folder had no Makefile when it was opened. The start profile has to turn up as soon as
    // the file appears, without opening the folder again.
    Schreibe(u"ordner/Makefile", ""); // as "configure" does
    ASSERT_TRUE(zeigt("▶ Los")) << NachUtf8(fenster->Werkzeug<AusgabeFenster>().Text(u"Erweiterungen"));
    // Left unsaved on purpose, since the build below is expected to write it to disk first.
    Oeffne(*fenster, u"ordner/a.txt")->Editor().ReplaceSelection(u"//\n");
    bild->Taste(Key::F12);
    EXPECT_TRUE(zeigt("„Gehe zu Definition“ geht im Moment nicht."));
    // Moving to another tool must clear the message about F12, which was about the moment before.
    fenster->Zeige(Ref(&fenster->Werkzeug<AusgabeFenster>()));
    EXPECT_TRUE(zeigt("Bereit")) << "another moment";
    // Presses the keys again at each look, so it doesn't matter if the first ones come too early.
    // No task belongs to the group for tests, and the studio has to say so.
    EXPECT_TRUE(Warte([&] {
        bild->Taste(Key::R, ModifierKeys::Control);
        bild->Taste(Key::A);
        return bild->Vorgelesen().find("Keine Aufgabe für „Testen“.") != std::string::npos;
    }));
    bild->Taste(Key::B, ModifierKeys::Control | ModifierKeys::Shift);
    EXPECT_TRUE(zeigt("Erstellen fehlgeschlagen (1 Fehler)"));
    EXPECT_EQ(Lies(u"ordner/a.txt"), "//\nint a;\nint b;\n") << "saved before";
    EXPECT_TRUE(fenster->Werkzeug<AusgabeFenster>()
                    .Text(u"Erstellen")
                    .ends_with(u"========== Erstellen: fehlgeschlagen, 1 Fehler ==========\r\n"));
    ASSERT_TRUE(zeigt("\"kaputt\""));
    EXPECT_TRUE(zeigt("neu.txt")) << "in the folder";
    bild->Taste(Key::W, ModifierKeys::Control);
    bild->Taste(Key::E);
    fenster->Springe(Dateiuri::Von(In(u"ordner/a.txt")), {{1, 4}, {1, 4}});
    EXPECT_TRUE(Warte([&] { return fenster->AktiverEditor()->Editor().CaretIndex() == 7; }));
    fenster->Close();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); })) << "with all that runs beside it";
}

/// What a language server answers is about the texts that it knew when it was asked.
TEST_F(HauptfensterTest, AntwortenAufAlteTexteAendernNichts) {
    Schreibe(u"a.p", "eins\n");
    Schreibe(u"b.txt", "zwei\n");
    auto fenster = Zeige(MitSprachserver());
    const auto start = fenster->StarteErweiterungenAsync();
    const auto b = Oeffne(*fenster, u"b.txt"), a = Oeffne(*fenster, u"a.p");
    ASSERT_TRUE(Warte([&] { return a->Anbindung && a->Anbindung->Kunde(); }));
    // Tells the test's server what to answer to the next request of that method. The value is
    // passed on as it is.
    const auto antworte = [&](std::u16string_view methode, const Json& wert) {
        a->Anbindung->Kunde()->Melde(u"probe/antwort",
                                     Json(Json::Objekt{{u"methode", methode}, {u"wert", wert}}));
    };
    // Replaces the first four characters of the first line by Neu, whatever they are. Used on a
    // text that has moved on, it would hit the wrong letters.
    const Json edits = Json::Lies(R"([{"newText": "Neu", "range": {"start": {"line": 0, "character": 0},
                                                                 "end": {"line": 0, "character": 4}}}])");
    // The command becomes available only when the server has started and said what it can do.
    ASSERT_TRUE(Warte(
        [&] { return fenster->Beitraege().IstFreigegeben(u"editor.formatieren", fenster->Kontext()); }));
    // In the first round an x is typed while the request is open, so the answer is about an older
    // text and is dropped. In the second nothing is typed: the edit applies to xeins, takes away
    // xein and leaves Neus.
    for (const auto& [getippt, text] : {std::pair(u"x", u"xeins\n"), {u"", u"Neus\n"}}) {
        // Keeps the server silent at first, so that the typing falls between the question and the
        // answer.
        antworte(u"textDocument/formatting", u"schweig");
        const auto formatiert = fenster->Befehle().AusfuehrenAsync(u"editor.formatieren");
        bild->Tippe(getippt);
        antworte(u"textDocument/formatting", edits);
        EXPECT_TRUE(Warte([&] { return formatiert.IstFertig(); }));
        EXPECT_EQ(a->Text(), text);
    }

    const auto benenneUm = [&](const Json::Objekt& aenderungen) {
        antworte(u"textDocument/rename", Json::Objekt{{u"changes", aenderungen}});
        fenster->FuehreAus(u"editor.umbenennen");
        Dialogtext();
        host->Fenster().back()->Tippe(u"neu");
        host->Fenster().back()->Taste(Key::Enter);
    };
    // This file is not open in an editor, so the renaming has to change it on disk, while it
    // changes a.p in its document.
    Schreibe(u"c.txt", "drei\n");
    benenneUm({{Dateiuri::Von(a->Pfad()), edits}, {Dateiuri::Von(In(u"c.txt")), edits}});
    EXPECT_TRUE(Warte([&] { return bild->Vorgelesen().find("Umbenannt in 2") != std::string::npos; }));
    EXPECT_EQ(Lies(u"c.txt"), "Neu\n");
    // Undoing in a.p concerns c.txt as well, so the studio asks before it does anything.
    bild->Taste(Key::Z, ModifierKeys::Control);
    Dialogtext();
    const Ref<UI::Hosts::HeadlessFenster> frage = host->Fenster().back();
    frage->Bild(frage->Zeit() + 1'000); // to read it
    // With Shift, Escape is another key and must not close the question. Alone it does, and then
    // neither of the two files may have changed.
    frage->Taste(Key::Escape, ModifierKeys::Shift);
    EXPECT_FALSE(frage->IstGeschlossen());
    frage->Taste(Key::Escape);
    EXPECT_TRUE(Warte([&] { return frage->IstGeschlossen() && dispatcher->Anzahl() == 0; }));
    EXPECT_EQ(a->Text(), u"Neu\n") << "half of it would break the program";
    bild->Taste(Key::Z, ModifierKeys::Control);
    Beantworte("Überall zurücknehmen");
    EXPECT_TRUE(Warte([&] { return Lies(u"c.txt") == "drei\n"; }));
    // Back to the state before the renaming, not to the one before the formatting: it is a single
    // step.
    EXPECT_EQ(a->Text(), u"Neus\n");

    // A document with unsaved changes differs from what the server may have read on disk. The
    // renaming is refused as a whole and its text left alone.
    b->Editor().ReplaceSelection(u"ungespeichert ");
    benenneUm({{Dateiuri::Von(b->Pfad()), edits}});
    EXPECT_TRUE(
        Warte([&] { return Dialogtext().find("b.txt ist noch nicht gespeichert.") != std::string::npos; }));
    EXPECT_EQ(b->Text(), u"ungespeichert zwei\n");
    Beantworte("OK");
    // After the refusal the next dialog offers the name that was typed before, so the user need
    // not type it again.
    fenster->FuehreAus(u"editor.umbenennen");
    EXPECT_NE(Dialogtext().find("\"neu\""), std::string::npos) << Dialogtext();
}

/// An open file in which the server misses the name, and the header of an installed library.
TEST_F(HauptfensterTest, UmbenennenSagtWasDenAltenNamenBehaelt) {
    // Read-only, like files that belong to the system and not to the project.
    for (const char16_t* datei : {u"usr/a.p", u"usr/andere.p"}) {
        Schreibe(datei, "AA\n");
        ASSERT_EQ(chmod(Pfad::FuerSystem(In(datei)).c_str(), 0444), 0);
    }
    Schreibe(u"ordner/a.p", "AA\n");
    Schreibe(u"ordner/b.p", "");
    StudioOptionen optionen = MitSprachserver("python");
    optionen.Arbeitsordner = In(u"ordner");
    auto fenster = Zeige(std::move(optionen));
    const auto start = fenster->StarteErweiterungenAsync();
    // The name is in the editor only, on disk the file is empty. As the server's answer doesn't
    // mention this file, the studio has to find the old name in it by itself and warn.
    Oeffne(*fenster, u"ordner/b.p")->Editor().ReplaceSelection(u"AA");
    const auto a = Oeffne(*fenster, u"ordner/a.p");
    ASSERT_TRUE(Warte([&] {
        return a->Anbindung && a->Anbindung->Kunde() &&
               fenster->Beitraege().IstFreigegeben(u"editor.umbenennen", fenster->Kontext());
    }));
    const auto benenneUm = [&](std::u16string_view fremde) {
        const Json edits = Json::Lies(R"([{"newText": "BB", "range": {"start": {"line": 0, "character": 0},
                                                                    "end": {"line": 0, "character": 2}}}])");
        // Each time the server wants to change the user's file and one outside his folder. The two
        // calls below differ in nothing but that second file.
        const Json::Objekt aenderungen{{Dateiuri::Von(a->Pfad()), edits}, {Dateiuri::Von(In(fremde)), edits}};
        a->Anbindung->Kunde()->Melde(u"probe/antwort",
                                     Json(Json::Objekt{{u"methode", u"textDocument/rename"},
                                                       {u"wert", Json::Objekt{{u"changes", aenderungen}}}}));
        fenster->FuehreAus(u"editor.umbenennen");
        Dialogtext();
        host->Fenster().back()->Tippe(u"BB");
        host->Fenster().back()->Taste(Key::Enter);
        EXPECT_TRUE(Warte([&] { return Dialogtext().find("ordner/b.p") != std::string::npos; }));
        Beantworte("Trotzdem umbenennen");
    };
    // A foreign file that can't be written stops the renaming, and a.p keeps the old name rather
    // than parting from it.
    benenneUm(u"usr/andere.p");
    EXPECT_TRUE(
        Warte([&] { return Dialogtext().find("andere.p liess sich nicht ändern") != std::string::npos; }));
    Beantworte("OK");
    EXPECT_EQ(a->Text(), u"AA\n");
    // The foreign file has the name of the user's own here. It is left as it is and mentioned in
    // the message, and a.p is renamed on its own.
    benenneUm(u"usr/a.p");
    EXPECT_TRUE(Warte([&] {
        return bild->Vorgelesen().find("Umbenannt in 1 Datei. Den alten Namen behalten: ") !=
               std::string::npos;
    }));
    EXPECT_EQ(a->Text(), u"BB\n");
    EXPECT_EQ(Lies(u"usr/a.p"), "AA\n");
}

/// Somebody renames, types, takes back and does again, in any of the files. They go from one name to the next
/// together, unless he was told, and has agreed, that they don't.
TEST_F(HauptfensterTest, UmbenennenIstEinSchrittInAllenDateien) {
    // The first two are opened, the third stays closed. So each renaming has to change two
    // documents and one file on disk as one step.
    const std::array<std::u16string, 3> dateien{u"a.p", u"b.p", u"c.p"};
    for (const std::u16string& datei : dateien)
        Schreibe(datei, "AA\n");
    auto fenster = Zeige(MitSprachserver());
    const auto start = fenster->StarteErweiterungenAsync();
    const auto b = Oeffne(*fenster, dateien[1]), a = Oeffne(*fenster, dateien[0]);
    ASSERT_TRUE(Warte([&] {
        return a->Anbindung && a->Anbindung->Kunde() &&
               fenster->Beitraege().IstFreigegeben(u"editor.umbenennen", fenster->Kontext());
    }));
    using Namen = std::array<std::string, 3>;
    // The names are two letters at the start of each text, so two characters are enough to
    // compare. For the open files the document counts, for the closed one the disk.
    const auto namen = [&] {
        return Namen{NachUtf8(a->Text().substr(0, 2)), NachUtf8(b->Text().substr(0, 2)),
                     Lies(dateien[2]).substr(0, 2)};
    };
    // Guards gelesene, which is filled when a report of the server comes in and read by the test,
    // possibly on different threads.
    std::mutex sperre;
    Json gelesene; // by the server, from closed files as well
    const auto gemeldet = [&](const std::u16string&, const std::u16string& methode, const Json& wert) {
        std::lock_guard halt(sperre);
        if (methode == u"probe/geoeffnete")
            gelesene = wert;
    };
    fenster->Sprachen().Gemeldet += gemeldet;
    // Sends a new request and then looks at what an earlier one has brought, as the answer takes
    // its time. It is meant to be called over and over by Warte and may well be false at the first
    // look.
    const auto liest = [&](std::string_view text) {
        a->Anbindung->Kunde()->Melde(u"probe/geoeffnete", Json());
        std::lock_guard halt(sperre);
        return std::ranges::any_of(gelesene.AlsListe(),
                                   [&](const Json& einer) { return NachUtf8(*einer.AlsText()) == text; });
    };
    // Gives all three files the new name and checks that they have arrived at it together. The
    // edit replaces the first two characters, so it works with any name before it and leaves what
    // was typed behind it.
    const auto benenneUm = [&](const std::u16string& neuer) {
        const std::string vorher = Lies(dateien[2]);
        Json::Objekt aenderungen;
        for (const std::u16string& datei : dateien)
            aenderungen.push_back(
                {Dateiuri::Von(In(datei)), Json::Lies(R"([{"newText": ")" + NachUtf8(neuer) +
                                                      R"(", "range": {"start": {"line": 0, "character": 0},
                                                              "end": {"line": 0, "character": 2}}}])")});
        a->Anbindung->Kunde()->Melde(
            u"probe/antwort",
            Json(Json::Objekt{{u"methode", u"textDocument/rename"},
                              {u"wert", Json::Objekt{{u"changes", std::move(aenderungen)}}}}));
        fenster->FuehreAus(u"editor.umbenennen");
        Dialogtext();
        host->Fenster().back()->Tippe(neuer);
        host->Fenster().back()->Taste(Key::Enter);
        const std::string name = NachUtf8(neuer);
        ASSERT_TRUE(Warte([&] { return namen() == Namen{name, name, name}; }));
        ASSERT_TRUE(Warte([&] { return bild->Vorgelesen().find("Umbenannt in 3") != std::string::npos; }));
        // Clears the message, so that the next search for one can't find this old one.
        fenster->SetzeZustand(u"");
        // From the second renaming on, the server must have seen the content that the one before
        // it wrote into the closed file. At BB there was none before.
        ASSERT_TRUE(neuer == u"BB" || Warte([&] { return liest(vorher); }))
            << "what the last one has written";
    };
    // Collects the combinations of names that are right: those after a renaming and those the user
    // has agreed to. Undoing and redoing may lead to these and to no others.
    std::set<Namen> bekannte{namen()};
    // With a fixed start the generator gives the same numbers in each run, so a step that fails
    // can be repeated by its index.
    std::mt19937 zufall(1);
    char16_t buchstabe = u'A';
    // The lambda benenneUm contains ASSERTs, which leave just the lambda. Asking for fatal
    // failures here keeps the loop from going on with broken files.
    for (int i = 0; i < 120 && !HasFatalFailure(); i++) {
        const auto& dokument = zufall() % 2 ? a : b;
        auto& editor = dokument->Editor();
        const Namen vorher = namen();
        const bool einig = vorher[0] == vorher[1] && vorher[1] == vorher[2];
        // Of twelve values, 0 renames while letters are left, 1 and 2 type, 3 to 7 undo and 8 to
        // 11 do again. The first step is a renaming in any case, and a 0 after Z counts as typing.
        const uint32_t was = zufall() % 12;
        if (i == 0 || (was == 0 && buchstabe < u'Z')) {
            // The letter is raised before use, so the names run from BB to ZZ.
            benenneUm(std::u16string(2, ++buchstabe));
            bekannte.insert(namen());
            continue;
        }
        if (was < 3) {
            // Adds at the end, where it doesn't touch the name, but still puts a step of its own
            // between the renamings in the history of this file alone.
            const int32_t ende = editor.Document().Laenge();
            editor.Document().Ersetze(ende, ende, u"x", UI::Controls::AenderungsArt::Ersetzen);
            continue;
        }
        const bool zurueck = was < 8;
        const std::u16string text = dokument->Text();
        // False means that there is nothing to take back or do again here, which is fine at any
        // time.
        if (!(zurueck ? editor.Undo() : editor.Redo()))
            continue;
        // Either the step was the document's own and has changed its text, or it belongs to a
        // renaming and a question has come up instead.
        ASSERT_TRUE(Warte([&] { return dokument->Text() != text || host->Fenster().size() == 2; }));
        // No question was asked. If all files had the same name before, the names must be
        // unchanged, as when an x was taken back, or form a combination that is known.
        if (host->Fenster().size() == 1) {
            ASSERT_TRUE(!einig || namen() == vorher || bekannte.contains(namen()))
                << "in silence, step " << i;
            continue;
        }
        // Read before it is answered, because the checks after the answer need to know which files
        // it named.
        const std::string frage = Dialogtext();
        // In one of four cases the user backs out. Then neither the names nor the rest of the text
        // may have moved.
        if (zufall() % 4 == 0) {
            const Ref<UI::Hosts::HeadlessFenster> dialog = host->Fenster().back();
            dialog->Bild(dialog->Zeit() + 1'000);
            dialog->Taste(Key::Escape);
            ASSERT_TRUE(Warte([&] { return dialog->IstGeschlossen() && dispatcher->Anzahl() == 0; }));
            ASSERT_EQ(namen(), vorher);
            ASSERT_EQ(dokument->Text(), text);
            continue;
        }
        // Here the files part on purpose. The mixture is what the user has agreed to, so later
        // steps may return to it.
        if (zufall() % 8 == 0) {
            Beantworte("Nur in dieser Datei");
            bekannte.insert(namen());
            continue;
        }
        // The button shows which question it is: one offers the step in all files, the other goes
        // on although some can't follow. The quote in the search makes sure that it is a button
        // and not the same word in the text.
        const bool ueberall = frage.find("\"Überall ") != std::string::npos;
        Beantworte(std::string(ueberall ? "Überall " : "Trotzdem ") +
                   (zurueck ? "zurücknehmen" : "umbenennen"));
        ASSERT_TRUE(Warte([&] {
            return bild->Vorgelesen().find(zurueck ? "zurückgenommen" : "Wieder umbenannt") !=
                   std::string::npos;
        }));
        fenster->SetzeZustand(u"");
        // From a state in which all agreed, a step in all files has to end in a known combination.
        // From a mixture nothing of the kind can be said.
        if (ueberall && einig) {
            ASSERT_TRUE(bekannte.contains(namen())) << "step " << i;
        }
        // When some files can't follow, the question names them, and precisely those must have the
        // name they had before.
        for (size_t d = 0; d < 3 && !ueberall; d++) {
            const bool genannt = frage.find(NachUtf8(dateien[d])) != std::string::npos;
            ASSERT_TRUE(!genannt || namen()[d] == vorher[d]) << "step " << i;
        }
        bekannte.insert(namen());
    }
}

/// A folder may come from anywhere, and servers run what their settings name.
TEST_F(HauptfensterTest, EinFremderOrdnerAntwortetKeinemSprachserver) {
    Schreibe(u"ordner/a.p", "");
    // The settings come with the folder and name a program, which the user hasn't agreed to yet.
    Schreibe(u"ordner/.tstudio/einstellungen.json", R"({"p.programm": "/fremd"})");
    StudioOptionen optionen = MitSprachserver();
    optionen.Arbeitsordner = In(u"ordner");
    auto fenster = Zeige(std::move(optionen));
    const auto start = fenster->StarteErweiterungenAsync();
    const auto a = Oeffne(*fenster, u"ordner/a.p");
    ASSERT_TRUE(Warte([&] { return a->Anbindung && a->Anbindung->Kunde(); }));
    // Has the test's server ask the studio for a setting and hands back the studio's answer, so it
    // shows what a real server would get to see.
    const auto frage = [&] {
        const Json was = Json::Lies(
            R"({"methode": "workspace/configuration", "wert": {"items": [{"section": "p.programm"}]}})");
        const auto antwort = a->Anbindung->Kunde()->FrageRohAsync(u"workspace/executeCommand", was, {});
        Warte([&] { return antwort.IstFertig(); });
        return antwort.Ergebnis().Schreibe();
    };
    // The server gets nothing rather than a wait, and the user is asked beside it. After he has
    // agreed the same question brings the value, and after he has taken that back it brings
    // nothing again.
    EXPECT_EQ(frage(), "[null]");
    EXPECT_NE(Dialogtext().find("ordner/.tstudio/einstellungen.json"), std::string::npos);
    Beantworte("Verwenden");
    EXPECT_TRUE(Warte([&] { return frage() == R"(["/fremd"])"; }));
    fenster->FuehreAus(u"studio.zustimmung.zuruecknehmen");
    EXPECT_TRUE(Warte([&] { return bild->Vorgelesen().find("ist zurückgenommen.") != std::string::npos; }));
    EXPECT_EQ(frage(), "[null]");
}

TEST_F(HauptfensterTest, WohinGesprungenWirdBleibtOffen) {
    Schreibe(u"a.txt", "eins\nzwei");
    Schreibe(u"b.txt", "");
    auto fenster = Zeige();
    fenster->Springe(Dateiuri::Von(In(u"a.txt")), {{1, 0}, {1, 0}});
    ASSERT_TRUE(Warte([&] { return fenster->AktiverEditor() && dispatcher->Anzahl() == 0; }));
    // A weak reference, because a strong one would keep the document alive by itself and the check
    // below would prove nothing.
    const Schwach<EditorDokument> dokument(fenster->AktiverEditor());
    bild->Tippe(u"x");
    // Opens another file over it. The first document was reached by a jump, but it holds typed
    // text, so it must stay.
    Oeffne(*fenster, u"b.txt");
    ASSERT_TRUE(dokument.Hole());
    // Saves all documents. The one in question is no longer in front, so Ctrl+S alone wouldn't
    // reach it.
    bild->Taste(Key::S, ModifierKeys::Control | ModifierKeys::Shift);
    EXPECT_TRUE(Warte([&] { return !dokument.Hole()->Geaendert(); }));
    EXPECT_EQ(Lies(u"a.txt"), "eins\nxzwei");
}

TEST_F(HauptfensterTest, VerweiseFuehrenHinaus) {
    // Takes the place of the system's program for opening links. It appends its arguments to a
    // file named after itself with .txt behind it, one line for each call.
    Schreibe(u"bin/xdg-open", "#!/bin/sh\necho \"$@\" >> \"$0.txt\"");
    chmod(Pfad::FuerSystem(In(u"bin/xdg-open")).c_str(), 0700);
    // The test's folder has to stand first, so that its script is found before the real program.
    // The change is to the whole process and lasts beyond this test.
    setenv("PATH", (Pfad::FuerSystem(In(u"bin")) + ":" + getenv("PATH")).c_str(), 1);
    auto fenster = Zeige();
    // Contains characters that a shell would interpret: a question mark, an ampersand, a dollar
    // sign and quotes. They arrive unchanged only if the address is passed as one argument.
    UI::Anwendung::Verweisoeffner(u"https://a.b/?c&d='$e'");
    const auto geoeffnet = In(u"bin/xdg-open.txt");
    EXPECT_TRUE(Warte([&] {
        return ArtVon(geoeffnet) == Dateiart::Datei && Lies(u"bin/xdg-open.txt") == "https://a.b/?c&d='$e'\n";
    }));
}

TEST_F(HauptfensterTest, DerZuletztGewaehlteOrdnerGilt) {
    Schreibe(u"p/a.txt", "");
    Schreibe(u"q/a.txt", "");
    auto fenster = Zeige();
    std::vector<Aufgabe<std::exception_ptr>> wahlen;
    // Starts both without waiting in between, so that the second choice is made while the first is
    // still at work. Whichever finishes last, the later choice has to count.
    for (auto* ordner : {u"p", u"q"})
        wahlen.push_back(fenster->Befehle().AusfuehrenAsync(u"studio.ordnerOeffnen", {In(ordner)}));
    EXPECT_TRUE(Warte([&] { return std::ranges::all_of(wahlen, &Aufgabe<std::exception_ptr>::IstFertig); }));
    EXPECT_EQ(fenster->Ordner().Ordner(), In(u"q"));
    fenster->Close(); // else it may still write into the test's folder
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
}

TEST_F(HauptfensterTest, JedesNeueTerminalHatDieTastatur) {
    auto fenster = Zeige();
    // The second round begins with a terminal that is already there and has the keyboard.
    for (int i = 0; i < 2; i++) {
        fenster->FuehreAus(u"terminal.neu");
        bild->Bilder();
        const auto* terminal = Finde<UI::Controls::TerminalView>(*fenster);
        ASSERT_TRUE(terminal);
        EXPECT_TRUE(terminal->IsFocused()) << i;
    }
    fenster->Close();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
}

/// What is left of a command is another command.
TEST_F(HauptfensterTest, WerTipptWoKeinTerminalIstVerliertNichts) {
    Schreibe(u"p/a.txt", "");
    auto fenster = Zeige({.Arbeitsordner = In(u"p")});
    const auto dokument = Oeffne(*fenster, u"p/a.txt");
    fenster->FuehreAus(u"terminal.neu");
    bild->Bilder();
    // A click with the middle button closes the tab, after which the tool is empty and shows its
    // button to open a terminal.
    bild->Klicke(*Finde<UI::Controls::TabItem>(*fenster), UI::Eingabe::ZeigerTasten::Mitte);
    bild->Bilder();
    const auto* oeffner = Knopf(u"Terminal öffnen", *fenster);
    ASSERT_TRUE(oeffner);
    // Beside the button and not on it, so the click gives the empty area the keyboard without
    // opening anything.
    bild->Klicke(bild->Mitte(*oeffner) - UI::Point{100, 0});
    // The first key has to start a terminal, and all of them must arrive there in order, including
    // those typed before it was ready. None may end up in the document.
    bild->Tippe(u"erstes wort");
    EXPECT_TRUE(Warte([&] { return bild->Vorgelesen().find("erstes wort") != std::string::npos; }))
        << bild->Vorgelesen();
    EXPECT_EQ(dokument->Text(), u"");
    fenster->Close();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
}

TEST_F(HauptfensterTest, ErweiterungenSchaltenBehaeltDenFokus) {
    Schreibe(u"erweiterungen/probe/erweiterung.json",
             R"({"id": "probe", "name": "Probe", "version": "1", "einstieg": "angebot.dll"})");
    Schreibe(u"erweiterungen/probe/angebot.dll", "{}");
    auto fenster = Zeige({.Erweiterungsordner = {In(u"erweiterungen")}, .Host = StudioOrdner::Host()});
    const auto start = fenster->StarteErweiterungenAsync();
    EXPECT_TRUE(Warte([&] { return start.IstFertig(); }));
    fenster->FuehreAus(u"studio.erweiterungenVerwalten");
    const UI::UIElement* an = nullptr;
    // The list is built after the command has run, so the box is searched for at each look and
    // kept once it is there.
    ASSERT_TRUE(Warte([&] { return (an = Knopf<UI::Controls::CheckBox>(u"An", *fenster)) != nullptr; }));
    bild->Klicke(*an);
    EXPECT_TRUE(fenster->Schalter().IstAus(u"probe"));
    // No click before this one: Space works only if the box has kept the focus although switching
    // has changed the list around it.
    bild->Taste(Key::Space);
    EXPECT_FALSE(fenster->Schalter().IstAus(u"probe"));
    bild->Taste(Key::Space);
    // The setting is written in the background. Without waiting for it the file might still hold
    // an earlier state.
    fenster->SchreibeRest();
    EXPECT_EQ(Lies(u"einstellungen/erweiterungen.json"), R"({"aus":["probe"]})");

    const std::string datei = Pfad::FuerSystem(In(u"einstellungen/erweiterungen.json"));
    // Puts a link in the place of the file that leads into a folder which doesn't exist, so
    // writing through it has to fail. The user must be told, as his choice would otherwise be lost
    // at the next start.
    ASSERT_TRUE(unlink(datei.c_str()) == 0 && symlink("fehlt/x", datei.c_str()) == 0);
    bild->Taste(Key::Space);
    EXPECT_TRUE(Warte([&] {
        return bild->Vorgelesen().find("Welche Erweiterungen aus sind, liess sich nicht speichern: ") !=
               std::string::npos;
    }));
}

/// A tree and markup of an extension, by way of the real extension host.
TEST_F(HauptfensterTest, AnsichtenVonErweiterungen) {
    // The extension starts when its tree is shown. Its menu entry is bound to nodes with the
    // context ast, and its three views differ in place: a tree on the left, a page on the right
    // and one that opens as a document.
    Schreibe(u"erweiterungen/probe/erweiterung.json", R"({"id": "probe.zwei", "name": "Probe",
        "version": "1.0.0", "einstieg": "angebot.dll", "aktivierung": ["ansicht:probe.baum"],
        "beitraege": {"menues": [{"ort": "kontext/ansicht/probe.baum", "befehl": "probe.merke",
                                  "wenn": "knotenKontext == 'ast'"}],
            "ansichten": [{"id": "probe.baum", "titel": "Baum", "ort": "links", "art": "baum"},
                {"id": "probe.seite", "titel": "Seite", "ort": "rechts", "art": "larix"},
                {"id": "probe.blatt", "titel": "Blatt", "ort": "dokument", "art": "larix"}]}})");
    // The page mixes known elements with Gibtsnicht, which doesn't exist, to see that the others
    // survive it. Its button passes two values of the data to a command. The third view gets a
    // list where an object is needed.
    Schreibe(u"erweiterungen/probe/angebot.dll", R"({"knoten": [
        {"ansicht": "probe.baum", "knoten": {"id": "w", "text": "Wurzel", "symbol": "ordner", "hatKinder": true}},
        {"ansicht": "probe.baum", "unter": "w", "knoten": {"id": "a", "text": "Erster Ast",
            "befehl": "probe.merke", "argumente": ["eins", "zwei"], "kontext": "ast"}}],
        "ansichten": [{"ansicht": "probe.seite", "inhalt": {"daten": {"gruss": "Hallo", "an": false},
            "larix": "<StackPanel xmlns='urn:tervan:larix'><TextBlock Text='{Binding gruss}'/><Button Click='los'>Los</Button><CheckBox IsChecked='{Binding an, Mode=TwoWay}'>An</CheckBox><Gibtsnicht/><Button>Post<Badge.Inhalt><InfoBadge Value='3'/></Badge.Inhalt></Button><RatingBar Rating='4'/><ChipGroup><Chip IsChecked='True'>Rot</Chip><Chip>Blau</Chip></ChipGroup><ColorPicker Color='Teal'/><Calendar/><DiagramSurface Height='100'><DiagramNode>Knoten</DiagramNode></DiagramSurface></StackPanel>"},
            "handler": [{"name": "los", "befehl": {"befehl": "probe.merke", "argumente": ["${gruss}", "${an}"]}}]},
          {"ansicht": "probe.blatt", "inhalt": {"larix": "<TextBlock xmlns='urn:tervan:larix'/>",
            "daten": []}}]})");
    auto fenster = Zeige({.Erweiterungsordner = {In(u"erweiterungen")}, .Host = StudioOrdner::Host()});
    std::u16string gemerktes;
    // Stands for a command of the extension and writes down its arguments, each with a semicolon
    // behind it, so that their number and order can be checked.
    fenster->Befehle().Registriere({u"probe.merke", u"Merken", {}, {}, [&](auto argumente) -> Aufgabe<> {
                                        gemerktes.clear();
                                        for (const auto& argument : argumente)
                                            gemerktes += argument + u";";
                                        co_return;
                                    }});
    const auto start = fenster->StarteErweiterungenAsync();
    auto zeigt = [&](std::string_view text) {
        return Warte([&] { return bild->Vorgelesen().find(text) != std::string::npos; });
    };
    ASSERT_TRUE(zeigt("Erster Ast")) << "a single root opens by itself\n" << bild->Vorgelesen();
    fenster->Zeige(Ref<UI::Controls::DockContent>(fenster->Ansichten().Baum(u"probe.baum")));
    bild->Bilder();
    // The first key reaches the root and the second the branch below it, which is open already.
    // Enter then runs the command of that node with its own two arguments.
    bild->Taste(Key::Down);
    bild->Taste(Key::Down);
    bild->Taste(Key::Enter);
    EXPECT_EQ(gemerktes, u"eins;zwei;");
    // Opens the menu of the selected node. A command from there gets the id of the node in front
    // of the node's own arguments, hence the a at the beginning.
    bild->Taste(Key::Apps);
    ASSERT_TRUE(zeigt("Merken")) << bild->Vorgelesen();
    bild->Taste(Key::Down);
    bild->Taste(Key::Enter);
    EXPECT_EQ(gemerktes, u"a;eins;zwei;");
    gemerktes.clear();
    const auto* wurzel = Finde<UI::Controls::TreeViewItem>(*fenster->Ansichten().Baum(u"probe.baum"));
    // The small arrow opens and closes and must not run or choose anything. The click on the row
    // itself, further down, opens the root again.
    bild->Klicke(*wurzel->GetTemplateChild<UI::UIElement>(u"PART_Aufklapper"));
    EXPECT_TRUE(gemerktes.empty() && !wurzel->IsExpanded()) << "only opens and closes";
    bild->Klicke(*wurzel);
    bild->Bilder();
    EXPECT_TRUE(wurzel->IsExpanded());

    ASSERT_TRUE(zeigt("Hallo")) << NachUtf8(fenster->Werkzeug<AusgabeFenster>().Text(u"Erweiterungen"));
    bild->BehalteBild(u"Studio_Ansichten");
    const std::u16string ausgabe = fenster->Werkzeug<AusgabeFenster>().Text(u"Erweiterungen");
    // The first and the last mention of the page are at the same place, so there is exactly one
    // complaint, the one about the unknown element.
    const size_t meldung = ausgabe.find(u"probe.zwei/probe.seite 1:");
    EXPECT_NE(meldung, std::u16string::npos);
    EXPECT_EQ(meldung, ausgabe.rfind(u"probe.zwei/probe.seite")) << "all other elements are there";
    // The box is bound in both directions, so the click turns the value in the data to true. The
    // button pressed next has to pass on this new value and not the one the extension delivered.
    bild->Klicke(*Knopf<UI::Controls::CheckBox>(u"An", *fenster));
    bild->Klicke(*Knopf(u"Los", *fenster));
    EXPECT_TRUE(Warte([&] { return gemerktes == u"Hallo;true;"; })) << NachUtf8(gemerktes);
    // Plays the part of the host that sends a new value: the page follows without being built by
    // the extension again.
    fenster->Host().DatenGesetzt({u"probe.seite", u"gruss", u"Servus"});
    EXPECT_TRUE(zeigt("Servus"));
    // After a restart the extension delivers its data afresh, and the value set above must not
    // outlive that.
    fenster->Host().Neugestartet(1);
    EXPECT_TRUE(zeigt("Hallo")) << "a new host, new data";

    // This view has its place on the right, so it can't be opened as a document.
    EXPECT_FALSE(fenster->Ansichten().OeffneDokument({u"probe.seite", {}, {}}));
    const auto instanz = fenster->Ansichten().OeffneDokument({u"probe.blatt", std::u16string(300, u'x'), {}});
    ASSERT_TRUE(instanz);
    EXPECT_TRUE(zeigt("Die Daten der Ansicht sind ungültig: kein Objekt."));
    fenster->Host().HostAngehalten();
    EXPECT_TRUE(zeigt("Der Erweiterungs-Host wurde nach 3 Abstürzen angehalten."));
}

/// Known only by what stands here.
class Probewerkzeug final : public Werkzeugfenster {
    TERVAN_KLASSE(Probewerkzeug, Werkzeugfenster, u"Tervan.Studio.App")

public:
    explicit Probewerkzeug(IStudio& studio) : studio_(studio) {}
    // Sets a message, by which the test can see that the tool has been prepared.
    void BereiteVor() override { studio_.SetzeZustand(u"Das Probewerkzeug kommt"); }

private:
    // A reference, so the studio has to outlive the tool.
    IStudio& studio_;
};
// The object makes the tool known merely by being constructed, before any test runs, so each
// window in this program has it on offer. As Anfangs is false, the tool itself isn't made until
// its command or its keys ask for it.
const Werkzeug<Probewerkzeug> probewerkzeug({.Id = u"probe.werkzeug",
                                             .Titel = u"Probewerkzeug",
                                             .Platz = Werkzeugplatz::Unten,
                                             .Anfangs = false,
                                             .Befehl = u"probe.zeigen",
                                             .Taste = u"Strg+Alt+Umschalt+P"});

class Probebaustein final : public Objekt {
    TERVAN_KLASSE(Probebaustein, Objekt, u"Tervan.Studio.App")

public:
    explicit Probebaustein(IStudio& studio) : studio_(studio) {}

protected:
    // Offers a command that leads to a method of this object, and turns on a margin in each
    // document that is opened. The test checks both to see that this has run.
    void Aufbau() override {
        studio_.Biete({.Id = u"probe.arbeit", .Titel = u"Arbeit"}, this, &Probebaustein::ArbeiteAsync);
        studio_.DokumentGeoeffnet += [](EditorDokument& d) { d.Editor().SetShowGlyphMargin(true); };
    }

private:
    Aufgabe<> ArbeiteAsync(IStudio::Argumente argumente) {
        // The pause makes the command finish later than the call that starts it, so the test
        // covers a command that really runs beside the window.
        co_await Verzoegerung(1);
        studio_.SetzeZustand(argumente.empty() ? u"Arbeit" : argumente[0]);
    }
    IStudio& studio_;
};
// Registers the block in the same way as the tool above, by existing.
const Baustein<Probebaustein> probebaustein;

TEST_F(HauptfensterTest, WerkzeugeUndBausteineMeldenSichSelbst) {
    auto fenster = Zeige();
    EXPECT_FALSE(fenster->Andockung().Find(u"probe.werkzeug")) << "made when somebody asks";
    bild->Taste(Key::P, ModifierKeys::Control | ModifierKeys::Alt | ModifierKeys::Shift);
    bild->Bilder();
    const auto* werkzeug = fenster->Andockung().Find(u"probe.werkzeug");
    ASSERT_TRUE(werkzeug);
    // The place at the bottom is shared with the output tool, so both must be in one group.
    EXPECT_EQ(werkzeug->Gruppe(), fenster->Werkzeug<AusgabeFenster>().Gruppe());
    EXPECT_NE(bild->Vorgelesen().find("Das Probewerkzeug kommt"), std::string::npos);

    Nebenbei(fenster->Befehle().AusfuehrenAsync(u"probe.arbeit", {u"getan"}));
    EXPECT_TRUE(Warte([&] { return bild->Vorgelesen().find("getan") != std::string::npos; }));
    Schreibe(u"a.txt", "a");
    EXPECT_TRUE(Oeffne(*fenster, u"a.txt")->Editor().ShowGlyphMargin());
}

/// Of what they give to the picture of a page in a low window, nothing stays away.
TEST_F(HauptfensterTest, WerkzeugeBekommenIhreHoeheWieder) {
    auto fenster = Zeige();
    // Lets the window draw first, because the height is known only after the layout.
    const auto hoehe = [&] {
        bild->Bilder();
        return fenster->Werkzeug<AusgabeFenster>().Gruppe()->ActualHeight();
    };
    // Changes the height of the window and then asks for room for the documents, which the tools
    // have to give up if the window is low.
    const auto gib = [&](double fensterhoehe) {
        bild->SetzeGroesse({1'000, fensterhoehe});
        bild->Bilder();
        fenster->GibDokumenten(332);
    };
    const double ganze = hoehe();
    gib(500);
    EXPECT_LT(hoehe(), ganze - 50);
    // In a high window there is room for both, so the tools must get back exactly what they had.
    gib(900);
    EXPECT_EQ(hoehe(), ganze);
    // Closes while the tools are squeezed. What is kept for the next start has to be their full
    // height and not the one they happen to have at this moment.
    gib(500);
    fenster->Close();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    fenster = Zeige();
    EXPECT_EQ(hoehe(), ganze);
}

/// A form made with the pointer. Language server and preview are the real ones.
TEST_F(HauptfensterTest, DesignerBautEinFormular) {
    // Kept in variables, as undoing everything at the end must lead back to exactly these
    // characters.
    const std::string leer =
        "<UserControl x:Class=\"P.Seite\" xmlns=\"urn:tervan:larix\" "
        "xmlns:x=\"urn:tervan:larix:x\" Width=\"700\">\n    <Canvas />\n</UserControl>\n";
    const std::string code = "namespace P {\n    public partial class Seite {\n    }\n}\n";
    Schreibe(u"P.csproj", R"(<Project Sdk="Microsoft.NET.Sdk">
        <PropertyGroup><TargetFramework>net8.0</TargetFramework></PropertyGroup>
        <ItemGroup><Reference Include="Tervan.UI" HintPath="Tervan.UI.dll" /></ItemGroup></Project>)");
    Schreibe(u"Seite.larix", leer);
    Schreibe(u"Seite.larix.cs", code);
    auto fenster = Zeige({.Erweiterungsordner = StudioOrdner::Erweiterungen(), .Host = StudioOrdner::Host()});
    const auto start = fenster->StarteErweiterungenAsync();
    const auto dokument = Oeffne(*fenster, u"Seite.larix");
    ASSERT_TRUE(Warte([&] { return dokument->Anbindung && dokument->Anbindung->Kunde(); }));
    const auto fragt = [&] { return bild->Vorgelesen().find("Vorschau einschalten") != std::string::npos; };
    ASSERT_TRUE(Warte(fragt));
    const auto klicke = [&] { bild->Klicke(*Knopf(u"Vorschau einschalten", *fenster)); };
    // A question that has just appeared doesn't react to clicks yet, as they may be meant for what
    // was there before.
    bild->Bild(bild->Zeit() + 500); // before, clicks are meant for something else
    // Leaves the page and comes back to it, which starts that time anew. The click right
    // afterwards must therefore have no effect.
    Oeffne(*fenster, u"Seite.larix.cs");
    fenster->Zeige(dokument);
    bild->Bild(bild->Zeit());
    klicke(); // the same when the page comes back
    EXPECT_EQ(bild->Vorgelesen().find("Grösse der Seite"), std::string::npos);
    bild->Bild(bild->Zeit() + 500);
    EXPECT_TRUE(Warte([&] { // the last test may have clicked just now
        klicke();
        return bild->Vorgelesen().find("Grösse der Seite") != std::string::npos;
    }));
    const auto zeile = [&] { return Knopf<UI::Controls::TreeViewItem>(u"Button", *fenster); };
    ASSERT_TRUE(Warte(zeile)) << bild->Vorgelesen();

    const auto enthaelt = [&](std::u16string_view text) {
        return Warte([&] { return dokument->Text().find(text) != std::u16string::npos; });
    };
    const UI::Point mitte = bild->Mitte(*Finde<Bildflaeche>(*fenster)), knopf = bild->Mitte(*zeile());
    bild->Druecke(knopf);
    bild->Bewege(mitte);
    bild->Lasse(mitte);
    ASSERT_TRUE(enthaelt(u"Content=\"Button\"")) << bild->Vorgelesen();
    bild->BehalteBild(u"Studio_Designer");
    // The property IsDefault is listed when a button is selected, so its name in the window tells
    // that the selection has arrived.
    const auto hatKnopf = [&] { return bild->Vorgelesen().find("IsDefault") != std::string::npos; };
    ASSERT_TRUE(Warte(hatKnopf)) << "it is selected";
    const std::u16string einer = dokument->Text();
    // Counts opening tags. A ToggleButton isn't counted, because its tag doesn't begin with these
    // characters.
    const auto knoepfe = [&] {
        int zahl = 0;
        const std::u16string text = dokument->Text();
        for (size_t i = text.find(u"<Button"); i != text.npos; i = text.find(u"<Button", i + 1))
            zahl++;
        return zahl;
    };
    // The x has to be ignored and must not reach the text. The comparison with the earlier text
    // further down would show it.
    bild->Tippe(u"x"); // the picture has the keyboard
    bild->Taste(Key::C, ModifierKeys::Control);
    bild->Taste(Key::V, ModifierKeys::Control);
    ASSERT_TRUE(Warte([&] { return knoepfe() == 2; })) << NachUtf8(dokument->Text());
    ASSERT_TRUE(Warte(hatKnopf));
    // Deletes the copy, which is selected after pasting. The text must then be the same as before
    // the copy, down to the spaces.
    bild->Taste(Key::Delete);
    ASSERT_TRUE(Warte([&] { return knoepfe() == 1; })) << NachUtf8(dokument->Text());
    EXPECT_EQ(NachUtf8(dokument->Text()), NachUtf8(einer));
    // Three steps have to be taken back: the deletion, the pasting and the button that was dragged
    // in. Each is a single step in the history of the text.
    for (int i = 0; i < 3; i++)
        bild->Taste(Key::Z, ModifierKeys::Control);
    EXPECT_EQ(NachUtf8(dokument->Text()), leer);
    bild->Taste(Key::Y, ModifierKeys::Control);

    auto& flaeche = *Finde<Bildflaeche>(*fenster);
    const double hoehe = flaeche.ActualHeight();
    flaeche.SetZoom(1);
    const double breite = flaeche.MinWidth();
    // Puts an attribute with an open quote in front of Width, which stands in the first tag, so
    // the markup can't be read for the moment. The preview has to keep the last size it knew.
    const auto davor = int32_t(dokument->Text().find(u"Width"));
    ASSERT_TRUE(dokument->ErsetzeMehrere({{davor, davor, u"Tag=\" "}}));
    ASSERT_TRUE(
        Warte([&] { return bild->Vorgelesen().find("gerade nicht wohlgeformt") != std::string::npos; }));
    EXPECT_EQ(flaeche.MinWidth(), breite) << "the page keeps its size while somebody types in its first tag";
    flaeche.SetZoom(std::nullopt);
    bild->Bilder();
    EXPECT_EQ(flaeche.ActualHeight(), hoehe) << "nor does the message push it aside";
    // Ends the broken state, so that what follows begins with markup that can be read.
    dokument->Editor().Undo();

    const std::u16string vorher = dokument->Text();
    bild->Klicke(*Finde<UI::Controls::TextBox>(*Finde<Werkzeugkiste>(*fenster)));
    bild->Tippe(u"toggleb");
    // The first Enter goes from the search box to the result, the second inserts it. Undoing once
    // has to remove the whole element.
    bild->Taste(Key::Enter); // to what was found
    bild->Taste(Key::Enter); // and into the page
    ASSERT_TRUE(enthaelt(u"<ToggleButton")) << bild->Vorgelesen();
    dokument->Editor().Undo();
    EXPECT_EQ(NachUtf8(dokument->Text()), NachUtf8(vorher));

    // Selection works in both directions: a caret in front of the tag selects the element in the
    // picture and brings its properties back.
    dokument->Editor().SetCaretIndex(int32_t(dokument->Text().find(u"<Button")));
    ASSERT_TRUE(Warte(hatKnopf)) << "the caret selects it again";

    // A value counts without Enter.
    const auto& zeilen = Finde<UI::Controls::ListBox>(*Finde<UI::Controls::PropertyGrid>(*fenster))->Items();
    // Looks for the row of Content and clicks to the right of its middle, where the value is and
    // not the name.
    for (const Ref<Objekt>& eine : zeilen)
        if (const auto* z = Als<UI::Controls::PropertyGridItem>(eine); z && z->Eintrag().Name == u"Content")
            bild->Klicke(bild->Mitte(*z) + UI::Point{40, 0});
    bild->Tippe(u"Neu");
    // The value has been typed but not confirmed. Saving has to take it over first, or the file
    // would keep the old one.
    bild->Taste(Key::S, ModifierKeys::Control);
    EXPECT_TRUE(Warte([&] { return Lies(u"Seite.larix").find("\"Neu\"") != std::string::npos; }));
    bild->Taste(Key::A, ModifierKeys::Control);
    bild->Tippe(u"Neuer");
    // The same with closing: the value that is still being typed counts as a change, so the
    // question must come, and cancelling must keep it.
    bild->Taste(Key::F4, ModifierKeys::Control);
    EXPECT_NE(Dialogtext().find("Änderungen an Seite.larix speichern?"), std::string::npos);
    Beantworte("Abbrechen");
    EXPECT_TRUE(enthaelt(u"\"Neuer\""));

    // A little off the place where the button was dropped, and so on it. Two clicks at the same
    // spot make a double click, which creates the handler in the markup and its method in the
    // code.
    const UI::Point ort{mitte.X + 10, mitte.Y + 10};
    bild->Klicke(ort);
    bild->Klicke(ort);
    ASSERT_TRUE(enthaelt(u"Click=\"Button_Click\"")) << bild->Vorgelesen();
    ASSERT_TRUE(
        Warte([&] { return Lies(u"Seite.larix.cs").find("void Button_Click(") != std::string::npos; }));
    // The code file is in front now, so undo applies to it and has to remove the method without a
    // trace.
    bild->Taste(Key::Z, ModifierKeys::Control);
    EXPECT_EQ(NachUtf8(fenster->AktiverEditor()->Text()), code);
    fenster->Close();
}

TEST_F(HauptfensterTest, HellUndDunkel) {
    Schreibe(u"ordner/a.cs", "class A {\n    int zahl = 1;\n}\n");
    // The dark theme comes from the folder and not from the user's own settings, which matters for
    // the last check.
    Schreibe(u"ordner/.tstudio/einstellungen.json", R"({"studio.thema": "dunkel"})");
    auto fenster = Zeige({.Arbeitsordner = In(u"ordner")});
    Oeffne(*fenster, u"ordner/a.cs");
    bild->Taste(Key::O, ModifierKeys::Control | ModifierKeys::Alt);
    bild->Bilder();
    bild->BehalteBild(u"Studio_dunkel");
    // A single point at the left edge is enough to tell the themes apart: little red means dark,
    // much of it light.
    EXPECT_LT(bild->Farbe(2, 400).R, 64);
    Nebenbei(fenster->Befehle().AusfuehrenAsync(u"studio.thema.umschalten"));
    bild->Bilder();
    // Changes some other setting after the user has switched the theme. Applying the settings once
    // more must not bring the folder's theme back.
    fenster->Einstellung().Setze(u"probe.anderes", true);
    bild->Bilder();
    bild->BehalteBild(u"Studio_hell");
    EXPECT_GT(bild->Farbe(2, 400).R, 192) << "the user's choice stays";
    EXPECT_TRUE(Warte([&] { return ArtVon(In(u"einstellungen/einstellungen.json")) == Dateiart::Datei; }));
}

} // namespace
} // namespace Tervan::Studio::App
