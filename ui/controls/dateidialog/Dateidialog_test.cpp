/*
 * Drives the dialog as a user would, with keys and typed text, in a window without a screen and on
 * real files in a folder made for each test. Frage opens the dialog and waits until the folder is
 * listed, ErwarteListe compares the rows, and Antwort waits for the chosen paths. What is shown is
 * read from the text for assistive programs. Because the folder is read on other threads, the
 * tests wait for a state before they go on instead of checking it at once.
 */
#include "ui/controls/dateidialog/Dateidialog.h"

#include "basis/proben/Probeordner.h"
#include "basis/proben/Testfehler.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/Fensterwarten.h"
#include "ui/hosts/HeadlessHost.h"

#include <sys/stat.h>

#include <unistd.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Pfade = std::vector<std::u16string>;

/// A dialog over a window, on a small folder.
class DateidialogTest : public Probeordner {
protected:
    // The names cover the cases that matter for order and filters: numbers of one and two digits,
    // an umlaut, a hidden file, and a folder with a file in it.
    void SetUp() override {
        Probeordner::SetUp();
        for (const auto* name :
             {u"Bild 10.png", u"Bild 9.png", u"ähre.txt", u".verborgen", u"Unten/tief.txt"})
            Schreibe(name, "1234");
        besitzer->Show(host);
    }
    // The reverse of SetUp: the window goes before the dispatcher it runs on, and the folder goes
    // last.
    void TearDown() override {
        besitzer->Close();
        dispatcher->Dispose();
        Probeordner::TearDown();
    }

    // Starts in the test's folder unless the plan names another.
    void Frage(Dialogplan plan) {
        if (plan.Startpfad.empty())
            plan.Startpfad = ordner;
        antwort = Dateidialog::FrageAsync(besitzer, std::move(plan), abbruch.Token());
        // Waits for the count of entries. The space and the capital letter keep it apart from
        // "Listeneintrag", and the word stops before the letter in which Eintrag and Einträge
        // differ.
        Warte([this] { return Fenster().Vorgelesen().find(" Eintr") != std::string::npos; });
    }
    // Cuts the test's folder off each path: a file directly in it gives "/Bild 10.png", the folder
    // itself gives "". The paths must therefore begin with that folder.
    Pfade Antwort() {
        Warte([this] { return antwort->IstFertig(); });
        // A failed ASSERT leaves only Warte, not its caller, so this has to be asked here before
        // the result is fetched.
        if (HasFatalFailure())
            return {}; // nobody would answer
        Pfade pfade = antwort->Ergebnis();
        for (auto& pfad : pfade)
            pfad = pfad.substr(ordner.size());
        return pfade;
    }

    // The window shown last, which is the dialog while it is open and the owner once it has
    // closed.
    Hosts::HeadlessFenster& Fenster() { return *host->Fenster().back(); }
    void Taste(Key taste, ModifierKeys dazu = ModifierKeys::None) { Fenster().Taste(taste, dazu); }
    /// Other threads read the folder.
    void Warte(const std::function<bool()>& bis) {
        ASSERT_TRUE(Hosts::WarteBis(Fenster(), bis)) << Fenster().Vorgelesen();
    }
    void ErwarteListe(const std::string& soll) {
        Warte([&] { return Liste() == soll; });
    }
    /// The names in the list, as assistive programs read them; selected ones with a star. Empty before it is
    /// there.
    std::string Liste() {
        // Goes through the text line by line. A line for a list switches hier on or off, and a
        // line for a row puts the ending, " " or "* ", into ende. The next line gives the name,
        // and emptying ende makes the other texts of that row, such as the size, fall through.
        std::istringstream zeilen(Fenster().Vorgelesen());
        std::string liste, ende;
        bool hier = false;
        for (std::string zeile; std::getline(zeilen, zeile);) {
            if (zeile.starts_with("  Liste "))
                hier = zeile.find("Dateien") != zeile.npos;
            else if (hier && zeile.starts_with("    Listeneintrag"))
                ende = zeile.find("Ausgewaehlt") == zeile.npos ? " " : "* ";
            else if (hier && !ende.empty()) // the first text of a row
                liste += zeile.substr(12, zeile.size() - 13) + std::exchange(ende, "");
        }
        return liste;
    }

    // Declared first, so it exists before the host and the window are made and is destroyed after
    // them.
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    const Ref<Hosts::HeadlessHost> host = Neu<Hosts::HeadlessHost>();
    const Ref<Window> besitzer = Neu<Window>();
    const CancellationTokenSource abbruch;
    std::optional<Aufgabe<Pfade>> antwort;
};

// Folders come first, ä sorts like a, and 9 comes before 10.
TEST_F(DateidialogTest, MitDerTastatur) {
    Frage({});
    ErwarteListe("Unten ähre.txt Bild 9.png Bild 10.png ");
    Taste(Key::Down);
    ErwarteListe("Unten* ähre.txt Bild 9.png Bild 10.png ");
    Taste(Key::Enter);
    ErwarteListe("tief.txt ");
    // Going up selects the folder that was just left.
    Taste(Key::Back);
    ErwarteListe("Unten* ähre.txt Bild 9.png Bild 10.png ");
    Taste(Key::H, ModifierKeys::Control);
    ErwarteListe("Unten* .verborgen ähre.txt Bild 9.png Bild 10.png ");
    // Capitals do not matter, and the whole text counts: "bild 1" passes over "Bild 9.png" and
    // finds "Bild 10.png".
    Fenster().Tippe(u"bild 1");
    ErwarteListe("Unten .verborgen ähre.txt Bild 9.png Bild 10.png* ");
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u"/Bild 10.png"}));
}

// Typed letters are forgotten when the folder changes. Otherwise "tief" would be added to "unten",
// and "untentief" matches nothing.
TEST_F(DateidialogTest, GetippteNamenGeltenJeOrdner) {
    Frage({});
    ErwarteListe("Unten ähre.txt Bild 9.png Bild 10.png ");
    Fenster().Tippe(u"unten");
    ErwarteListe("Unten* ähre.txt Bild 9.png Bild 10.png ");
    Taste(Key::Enter);
    ErwarteListe("tief.txt ");
    Fenster().Tippe(u"tief");
    ErwarteListe("tief.txt* ");
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u"/Unten/tief.txt"}));
}

// The pattern "*.PNG" also lets .png through, and folders stay visible whatever the type. The
// selection grows upwards from the last row, yet the answer follows the order of the list.
TEST_F(DateidialogTest, MehrereUndNurEinTyp) {
    Frage({.Mehrfach = true, .Dateitypen = {{u"Bilder", {u"*.PNG", u"*.jpg"}}, {u"Alle Dateien", {u"*"}}}});
    ErwarteListe("Unten Bild 9.png Bild 10.png ");
    Taste(Key::End);
    Taste(Key::Up, ModifierKeys::Shift);
    ErwarteListe("Unten Bild 9.png* Bild 10.png* ");
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u"/Bild 9.png", u"/Bild 10.png"}));
}

// Tab completes "unt" to the folder's name without waiting for suggestions. A name that does not
// exist brings a message and leaves the dialog open. The last path counts from the folder shown by
// then, Unten.
TEST_F(DateidialogTest, GetippterPfad) {
    Frage({});
    Taste(Key::L, ModifierKeys::Control);
    Fenster().Tippe(ordner + u"/unt");
    Taste(Key::Tab); // before anything is suggested
    Taste(Key::Enter);
    ErwarteListe("tief.txt ");
    Taste(Key::L, ModifierKeys::Control);
    Fenster().Tippe(u"gibtsnicht");
    Taste(Key::Enter);
    Warte([&] { return Fenster().Vorgelesen().find("Das gibt es nicht.") != std::string::npos; });
    Taste(Key::L, ModifierKeys::Control);
    Fenster().Tippe(u"../ähre.txt");
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u"/ähre.txt"}));
}

// The text is typed while the list has the focus, so it begins like a search for a name and still
// has to end up as a path.
TEST_F(DateidialogTest, PfadeBeginnenWieNamen) {
    for (const char16_t* pfad : {u"Unten/tief.txt", u"Unten/../ähre.txt", u"./ähre.txt"}) {
        Frage({});
        Fenster().Tippe(pfad);
        Taste(Key::Enter);
        EXPECT_EQ(Antwort(), (Pfade{std::u16string_view(pfad).ends_with(u"tief.txt") ? u"/Unten/tief.txt"
                                                                                     : u"/ähre.txt"}));
    }
}

// The link leads to Fern/Tief, but ".." must lead to the folder in which the link stands. Seen
// from the target it would be Fern, which has no ähre.txt.
TEST_F(DateidialogTest, AusVerweisenGehtEsZurueckWoSieStehen) {
    Schreibe(u"Fern/Tief/x", "");
    ASSERT_EQ(symlink("Fern/Tief", Pfad::FuerSystem(In(u"Verweis")).c_str()), 0);
    Frage({.Startpfad = In(u"Verweis")});
    Taste(Key::L, ModifierKeys::Control);
    Fenster().Tippe(u"../ähre.txt");
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u"/ähre.txt"}));
}

// Does not use Frage, which would wait for the list. The arriving list must leave the focus and
// the typed text alone, so that "äh" and "re.txt" join to one name.
TEST_F(DateidialogTest, GetipptBevorDerOrdnerGelesenIst) {
    antwort = Dateidialog::FrageAsync(besitzer, {.Startpfad = ordner}, abbruch.Token());
    Taste(Key::L, ModifierKeys::Control);
    Fenster().Tippe(u"äh");
    ErwarteListe("Unten ähre.txt Bild 9.png Bild 10.png ");
    Fenster().Tippe(u"re.txt");
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u"/ähre.txt"}));
}

// The first Enter comes right after opening, before the list is known to be there, and must not
// count as an answer. The second one, with nothing selected, chooses the shown folder.
TEST_F(DateidialogTest, NiemandWaehltWasErNichtSieht) {
    antwort = Dateidialog::FrageAsync(besitzer, {.Ordner = true, .Startpfad = ordner}, abbruch.Token());
    Taste(Key::Enter);
    ErwarteListe("Unten ");
    EXPECT_FALSE(antwort->IstFertig());
    Taste(Key::Enter);
    EXPECT_EQ(Antwort(), (Pfade{u""})); // the folder itself
}

// Existence is checked again on Enter, for a selected file and for the folder that is shown. Files
// come first: the missing ähre.txt does not disturb the second round, which lists only folders.
TEST_F(DateidialogTest, NiemandBekommtWasInzwischenWegIst) {
    for (const bool nurOrdner : {false, true}) {
        Frage({.Ordner = nurOrdner});
        Fenster().Tippe(nurOrdner ? u"unten" : u"ähre");
        ErwarteListe(nurOrdner ? "Unten* " : "Unten ähre.txt* Bild 9.png Bild 10.png ");
        if (nurOrdner) {
            Taste(Key::Enter); // goes there
            Warte([&] { return Fenster().Vorgelesen().find("nichts Passendes.") != std::string::npos; });
        }
        Loesche(In(nurOrdner ? u"Unten" : u"ähre.txt"));
        Taste(Key::Enter);
        Warte([&] { return Fenster().Vorgelesen().find("Das gibt es nicht.") != std::string::npos; });
        Taste(Key::Escape);
        EXPECT_EQ(Antwort(), Pfade());
    }
}

// Of 301 names, 300 begin with "ab" and one with "ac", so only "a" is common. A completion that
// looked at just the first few hundred would wrongly give "ab".
TEST_F(DateidialogTest, ErgaenztWasAlleGemeinsamHaben) {
    for (int i = 100; i < 400; i++)
        Schreibe(u"Viele/ab" + VonUtf8(std::to_string(i)), "");
    Schreibe(u"Viele/ac", "");
    Frage({});
    Taste(Key::L, ModifierKeys::Control);
    Fenster().Tippe(u"Viele/");
    Taste(Key::Tab);
    Warte([&] { return Fenster().Vorgelesen().find("= \"Viele/a\"") != std::string::npos; });
    Taste(Key::Tab); // there is no more to add
    Warte([&] { return Fenster().Vorgelesen().find("Listeneintrag Fokussiert") != std::string::npos; });
    Taste(Key::Escape);
    EXPECT_EQ(Antwort(), Pfade());
}

// The refused names leave the input open, so Ctrl+A and the next name replace them. The new folder
// is then listed and selected; the first Enter goes into it, the next one chooses it.
TEST_F(DateidialogTest, OrdnerAuchNeue) {
    Frage({.Ordner = true});
    ErwarteListe("Unten ");
    Taste(Key::N, ModifierKeys::Control | ModifierKeys::Shift);
    Fenster().Bilder();
    for (const auto* falsch : {u"..", u"a/b", u" "}) {
        Taste(Key::A, ModifierKeys::Control);
        Fenster().Tippe(falsch);
        Taste(Key::Enter); // does nothing
    }
    Taste(Key::A, ModifierKeys::Control);
    Fenster().Tippe(u"Neu hier");
    Taste(Key::Enter);
    ErwarteListe("Neu hier* Unten ");
    Taste(Key::Enter);
    Warte([&] { return Fenster().Vorgelesen().find("Dieser Ordner ist leer.") != std::string::npos; });
    Taste(Key::Enter); // nothing is selected: the folder that is shown
    EXPECT_EQ(Antwort(), (Pfade{u"/Neu hier"}));
}

// Escape ends the task normally with no paths, whereas the token ends it as cancelled. The second
// part therefore looks at the state and does not ask for a result; the one window left is the
// owner.
TEST_F(DateidialogTest, OhneAntwort) {
    Frage({});
    Taste(Key::Escape);
    EXPECT_EQ(Antwort(), Pfade());
    EXPECT_TRUE(besitzer->IsActive());

    Frage({.Startpfad = u"/gibt es nicht"}); // at home instead
    abbruch.BrichAb();
    Warte([this] { return antwort->IstFertig(); });
    EXPECT_EQ(antwort->Stand(), Aufgabenstand::Abgebrochen);
    EXPECT_EQ(host->Fenster().size(), 1u);
}

} // namespace
} // namespace Tervan::UI::Controls
