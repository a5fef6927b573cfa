/*
 * Runs real sh commands in a terminal tab inside a probe window and compares what the screen shows
 * in the end. The fixture owns dispatcher, tab and window; its helpers keep the window running
 * until a condition holds, since output arrives from a reading thread. The tests cover input sent
 * too early, pasting, the size, a failed start and a program that floods the terminal.
 */
#include "app/terminal/TerminalReiter.h"

#include "basis/text/Text.h"
#include "ui/hosts/Fensterwarten.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

#include <csignal>

namespace Tervan::Studio::App {
namespace {

using UI::Dispatcher;
using UI::Eingabe::Key;

class TerminalReiterTest : public testing::Test {
protected:
    ~TerminalReiterTest() override { dispatcher->Dispose(); }

    /// Runs the window until it is so, or gives up.
    template <typename F>
    bool Warte(F&& bis) {
        return UI::Hosts::WarteBis(*fenster.operator->(), bis);
    }
    bool Zeigt(std::u16string_view text) {
        return Warte([&] { return Bildschirm().find(text) != std::u16string::npos; });
    }
    std::u16string Bildschirm() {
        auto& puffer = reiter->Ansicht().Puffer();
        UI::Controls::TerminalPuffer::Zugriff zugriff(puffer);
        std::u16string text;
        for (int i = 0; i < puffer.Zeilen(); i++) {
            text += puffer.Bildschirmzeile(i)->Text();
            // Drops the blanks that pad the row. In an empty row the search stops at the line
            // break before it, and in an empty first row npos + 1 gives 0, so just this row's
            // blanks go.
            text.erase(text.find_last_not_of(u' ') + 1);
            text += u'\n';
        }
        return text;
    }
    static Prozessstart Schale(std::u16string befehl) {
        return {.Programm = u"sh", .Argumente = {u"-c", std::move(befehl)}};
    }

    Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    Ref<TerminalReiter> reiter = Neu<TerminalReiter>(u"Probe");
    UI::Hosts::Probefenster fenster{Ref(&reiter->Ansicht()), 600, 300};
};

} // namespace

TEST_F(TerminalReiterTest, EinProgrammLaeuft) {
    fenster->Bilder();
    const auto ende = reiter->Starte(Schale(u"printf 'Name: '; read name; echo \"Hallo $name\"; stty size; "
                                            u"printf '\\033(0'; exit 3")); // and leaves line drawing on
    reiter->Ansicht().Focus();
    fenster->Tippe(u"J"); // before it runs
    EXPECT_TRUE(Zeigt(u"Name:"));
    // Pasted text is held until the program turns bracketed paste on or a second has passed. This
    // program doesn't, so the markers are cut out; the Enter that follows queues behind the text
    // in wartendes_ and the order holds.
    reiter->Ansicht().FuegeEin(u"örg");
    fenster->Taste(Key::Enter);
    EXPECT_TRUE(Warte([&] { return ende.IstFertig(); }));
    auto& puffer = reiter->Ansicht().Puffer();
    const auto groesse = VonUtf8(std::to_string(puffer.Zeilen()) + " " + std::to_string(puffer.Spalten()));
    EXPECT_TRUE(Bildschirm().starts_with(u"Name: Jörg\nHallo Jörg\n" + groesse +
                                         u"\n\n[Prozess beendet (Code 3)]\n"));
    EXPECT_EQ(reiter->Kopf(), u"Probe (beendet)");
    EXPECT_EQ(reiter->Exitcode(), 3);
    const pid_t id = *reiter->ProzessIdAsync().Ergebnis();
    // Signal 0 sends nothing and just asks whether the process exists. The reading thread has its
    // own reference to the console, so the process may go a little later than ende.
    EXPECT_TRUE(Warte([&] { return kill(id, 0) < 0; })) << "the tab stays, the process doesn't";
}

/// A shell may greet before its prompt, and only then can it take several lines without running them.
TEST_F(TerminalReiterTest, EingefuegtesWartetAufDieEingabezeile) {
    fenster->Bilder();
    // The first head takes the typed x, and only then is bracketed paste turned on. The second
    // waits for 16 bytes: 6 for the opening marker, 4 for rm, the line break and x, 6 for the
    // closing marker.
    const auto ende =
        reiter->Starte(Schale(u"stty raw -echo; echo Guten Tag; head -c 1; printf '\\033[?2004h'; "
                              u"head -c 16 | cat -v"));
    EXPECT_TRUE(Zeigt(u"Guten Tag"));
    reiter->Ansicht().Focus();
    fenster->Tippe(u"x");
    reiter->Ansicht().FuegeEin(u"rm\nx");
    EXPECT_TRUE(Zeigt(u"x^[[200~rm^Mx^[[201~")) << NachUtf8(Bildschirm());
    EXPECT_TRUE(Warte([&] { return ende.IstFertig(); }));
}

TEST_F(TerminalReiterTest, EinProgrammHatVonAnfangAnSeineGroesse) {
    // Laufe waits up to 100 ms for a size and passes the screen's current one on again after the
    // start, so stty must report what the buffer has at the end.
    const auto ende = reiter->Starte(Schale(u"stty size")); // before the view has one
    EXPECT_TRUE(Warte([&] { return ende.IstFertig(); }));
    auto& puffer = reiter->Ansicht().Puffer();
    EXPECT_TRUE(Bildschirm().starts_with(
        VonUtf8(std::to_string(puffer.Zeilen()) + " " + std::to_string(puffer.Spalten()) + "\n")))
        << NachUtf8(Bildschirm());
}

TEST_F(TerminalReiterTest, WasEsNichtGibt) {
    const auto ende = reiter->Starte({.Programm = u"gibt-es-nicht"});
    EXPECT_TRUE(Warte([&] { return ende.IstFertig(); }));
    EXPECT_TRUE(Zeigt(u"„gibt-es-nicht“ liess sich nicht starten: Programm nicht gefunden"));
    EXPECT_EQ(reiter->Kopf(), u"Probe (nicht gestartet)");
}

/// Whatever a program writes and doesn't read, the window goes on.
TEST_F(TerminalReiterTest, EinUnartigesProgrammHaeltDasFensterNichtAuf) {
    // Both sequences ask the terminal for an answer that the program doesn't read, and %08000d
    // without an argument prints 8000 zeros, so input and output are flooded at once.
    const auto ende =
        reiter->Starte(Schale(u"stty raw -echo; while :; do printf '\\033[6n\\033[c%08000d'; done"));
    EXPECT_TRUE(Zeigt(u"00000000"));
    for (int i = 0; i < 20; i++) {
        reiter->Ansicht().FuegeEin(std::u16string(100'000, u'x'));
        fenster->SetzeGroesse({300.0 + i * 10, 200});
        fenster->Bilder();
    }
    const auto beendet = reiter->BeendeAsync();
    EXPECT_TRUE(Warte([&] { return ende.IstFertig() && beendet.IstFertig(); }));
    EXPECT_TRUE(reiter->Beendet());
}

} // namespace Tervan::Studio::App
